/*
 * Turns the JSON of an animation into a Clip, and finds clips by path. Clip::Read takes the
 * settings and events itself and treats the other keys as part names, whose properties become one
 * track per channel, or a discrete track for a picture or active flag. Tracks name their part by
 * its index in clip.parts, which the animator maps to its own parts. Mistakes go to the Reader and
 * reading continues, so one pass can report several.
 */
#include "platform/animation/clip.h"

#include "platform/animation/state_machine.h"

namespace engine {

namespace {

// A property that a clip can animate, by its JSON key.
struct Property {
    const char* name;
    MotionFormat format;
    Channel first;   // first of format.count consecutive channels
};
// Several keys may cover one channel: "scale" makes a track each for ScaleX and ScaleY, and
// "scaleX" makes just the first.
constexpr Property properties[] = {
    {"at", {.count = 2}, Channel::X},
    {"x", {}, Channel::X},
    {"y", {}, Channel::Y},
    {"turn", {}, Channel::Rotation},
    {"scale", {.count = 2, .neutral = 1}, Channel::ScaleX},
    {"scaleX", {.neutral = 1}, Channel::ScaleX},
    {"scaleY", {.neutral = 1}, Channel::ScaleY},
    {"color", {.count = 3, .isColor = true}, Channel::Red},
    {"alpha", {.needsRange = true}, Channel::Alpha},
    {"flash", {}, Channel::Flash},
};

// Steps through the channels of one property, which therefore have to be neighbours in the enum.
Channel operator+(Channel first, size_t offset) { return static_cast<Channel>(static_cast<size_t>(first) + offset); }

struct PartName {
    std::string name;
    float sign = 1;
};

// Expands "wing-*" to wing-left and a mirrored wing-right, and splits lists such as "leg-1, leg-4".
std::vector<PartName> ExpandPartNames(std::string_view text) {
    std::vector<PartName> parts;
    while (!text.empty()) {
        // Without a further comma, find returns npos and the minimum makes the rest of the text
        // the last name.
        size_t end = std::min(text.find(','), text.size());
        std::string name(text.substr(0, end));
        // Skips the comma as well, but stays within the text after the last name, where there is
        // none.
        text.remove_prefix(std::min(end + 1, text.size()));
        name.erase(0, name.find_first_not_of(' '));
        size_t star = name.find('*');
        if (star == std::string::npos) {
            parts.push_back({name});
            continue;
        }
        // Match the name's case: "wing-*" gives wing-left, "*Wing" gives LeftWing.
        bool isCapital = star == 0 || (name[star - 1] != '-' && name[star - 1] != '/');
        for (bool right : {false, true}) {
            std::string side = right ? "right" : "left";
            if (isCapital) side[0] -= 'a' - 'A';
            // Replaces the star in a copy, since the second side needs it again. The sign of -1
            // has ReadProperty mirror the right side.
            parts.push_back({std::string(name).replace(star, 1, side), right ? -1.0f : 1.0f});
        }
    }
    return parts;
}

// Reads a single value, a flipbook [seconds per frame, value, value, ...] or keys [[time, value], ...].
Clip::DiscreteTrack ReadDiscreteTrack(const Json& from, bool isPicture, Reader& reader) {
    Clip::DiscreteTrack track{.isPicture = isPicture};
    auto add = [&](double time, const Json& value) {
        track.times.push_back(static_cast<float>(time));
        if (isPicture) ReadValue(value, track.pictures.emplace_back(), reader);
        else {
            bool active = false;
            ReadValue(value, active, reader);
            track.active.push_back(active);
        }
    };
    if (!from.IsArray()) add(0, from);
    else if (from[0].IsArray()) {
        for (const Json& key : from.Items()) add(key[0].AsNumber(), key[1]);
    } else {
        for (size_t index = 1; index < from.Size(); ++index) {
            add(from[0].AsNumber() * static_cast<double>(index - 1), from[index]);
        }
        // A flipbook of 0.1 s with three values has the times 0, 0.1 and 0.2 and a length of 0.3,
        // so the last value is shown as long as the others.
        track.length = static_cast<float>(from[0].AsNumber() * static_cast<double>(track.times.size()));
    }
    // At least one value must exist, since the line below takes the last time and the animator
    // uses whatever index IndexAt returns.
    if (track.times.empty()) add(0, isPicture ? Json("") : Json(false));
    track.length = std::max(track.length, track.times.back());
    return track;
}

class ClipReader {
public:
    ClipReader(Clip& clip, Reader& reader) : clip(clip), reader(reader) {}

    void ReadPart(const std::string& names, const Json& from) {
        if (!from.IsObject()) return reader.Error("should be an object");
        // The same JSON is read once for each name, so both sides of a mirrored pair get tracks of
        // their own.
        for (const PartName& part : ExpandPartNames(names)) {
            for (size_t index = 0; index < from.Size(); ++index) {
                Reader::Scope scope(reader, from.Key(index));
                ReadProperty(part, from.Key(index), from[index]);
            }
        }
    }

    void ReadEvents(const Json& from) {
        for (const Json& event : from.Items()) {
            // The value may be left out. A malformed event is reported and skipped, and the others
            // are kept.
            if (!event[0].IsNumber() || !event[1].IsString() || event.Size() > 3) {
                reader.Error("should be [time, method, value]");
                continue;
            }
            clip.events.push_back({static_cast<float>(event[0].AsNumber()), event[1].AsString(), event[2]});
        }
        // The animator walks the events once in order of time, and ComputeLength takes the last as
        // the latest. The stable sort keeps events of equal time in the order of the file.
        std::stable_sort(clip.events.begin(), clip.events.end(),
                         [](const auto& first, const auto& second) { return first.time < second.time; });
    }

private:
    // Adds the name if it is new, so that the tracks of one part share an index and the animator
    // binds it once.
    size_t PartIndex(const std::string& name) {
        auto known = std::find(clip.parts.begin(), clip.parts.end(), name);
        if (known != clip.parts.end()) return static_cast<size_t>(known - clip.parts.begin());
        clip.parts.push_back(name);
        return clip.parts.size() - 1;
    }

    void ReadProperty(const PartName& part, const std::string& key, const Json& from) {
        bool isPicture = key == "picture";
        if (isPicture || key == "active") {
            clip.discreteTracks.push_back(ReadDiscreteTrack(from, isPicture, reader));
            clip.discreteTracks.back().part = PartIndex(part.name);
            return;
        }
        auto property = std::find_if(std::begin(properties), std::end(properties),
                                     [&](const Property& property) { return key == property.name; });
        if (property == std::end(properties)) return reader.Error("is unknown");
        // The channels before Red are the transform. Colour, alpha, flash, pictures and the active
        // flag stay open to the animator's own node.
        if (part.name == "." && property->first < Channel::Red) {
            return reader.Error("can't be moved: the transform of the animator's own node belongs to game code");
        }
        std::vector<Motion> motions = ReadMotions(from, property->format, reader);
        for (size_t index = 0; index < motions.size(); ++index) {
            Channel channel = property->first + index;
            // Mirroring flips sideways movement and rotation but not height or scale: "at" with 5,
            // 2 puts the left part at 5, 2 and the right one at -5, 2.
            bool isMirrored = channel == Channel::X || channel == Channel::Rotation;
            clip.tracks.push_back(
                {PartIndex(part.name), channel, isMirrored ? part.sign : 1, std::move(motions[index])});
        }
    }

    Clip& clip;
    Reader& reader;
};

// By default a clip ends at its last key or event; one with only waves loops over its longest period.
void ComputeLength(Clip& clip, const Json& from, Reader& reader) {
    float keyed = 0, wave = 0;
    for (const Clip::Track& track : clip.tracks) {
        keyed = std::max(keyed, track.motion.Length());
        if (track.motion.IsWave()) wave = std::max(wave, track.motion.period);
    }
    for (const Clip::DiscreteTrack& track : clip.discreteTracks) keyed = std::max(keyed, track.length);
    if (!clip.events.empty()) keyed = std::max(keyed, clip.events.back().time);
    // Keys up to 1.5 s beside a wave of 4 s give 1.5 s without a loop. Waves of 2 and 3 s alone
    // give a loop of 3 s.
    clip.length = keyed > 0 ? keyed : wave;
    clip.loop = keyed == 0 && wave > 0;
    // Explicit settings are read after the defaults so that they win, and the checks below see the
    // final values.
    if (const Json* length = from.Find("length")) ReadValue(*length, clip.length, reader);
    if (const Json* loop = from.Find("loop")) ReadValue(*loop, clip.loop, reader);
    if (!clip.events.empty() && clip.events.back().time > clip.length)
        reader.Error("an event is past the end of the clip");
    if (clip.loop && clip.length <= 0) reader.Error("a looping clip needs a length above 0");
}

}   // namespace

size_t Clip::DiscreteTrack::IndexAt(float time) const {
    // With the times 0, 0.5 and 1, a time of 0.7 gives index 1. A time before the first key gives
    // 0, and one past the end stays at the last.
    size_t index = 0;
    while (index + 1 < times.size() && times[index + 1] <= time) ++index;
    return index;
}

Clip Clip::Read(const Json& from, std::string name, Reader& reader) {
    Clip clip;
    clip.name = std::move(name);
    if (!from.IsObject()) reader.Error("should be an object");
    ClipReader parts(clip, reader);
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        Reader::Scope scope(reader, key);
        if (key == "events") parts.ReadEvents(value);
        else if (key == "then") ReadValue(value, clip.then, reader);
        else if (key == "fade") ReadValue(value, clip.fade, reader);
        else if (key == "alone") ReadValue(value, clip.alone, reader);
        else if (key != "length" && key != "loop") parts.ReadPart(key, value);
    }
    // Must follow the loop, as the default length depends on the tracks and events read there.
    ComputeLength(clip, from, reader);
    return clip;
}

const Clip* Clip::Find(std::string_view path) {
    // The last slash parts file and clip: "a/b/c" is clip "c" of file "a/b". Without a slash the
    // end is the whole path, and the result is null.
    size_t end = std::min(path.rfind('/'), path.size());
    const StateMachine* file = StateMachine::Load(path.substr(0, end));
    return file && end < path.size() ? file->FindClip(path.substr(end + 1)) : nullptr;
}

void ReadValue(const Json& from, const Clip*& value, Reader& reader) {
    value = nullptr;
    // Null and an empty string mean no clip and are no error, unlike a name that isn't found.
    if (from.IsNull() || (from.IsString() && from.AsString().empty())) return;
    value = Clip::Find(from.AsString());
    if (!value) reader.Error("there is no clip \"" + from.AsString() + "\"");
}

}   // namespace engine
