#include "reader.h"

#include <nlohmann/json.hpp>

#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

namespace {

using nlohmann::json;

class Reader {
public:
    explicit Reader(const std::filesystem::path& file)
        : instruments(std::filesystem::absolute(file).parent_path().parent_path() / "Instruments") {}

    json Load(const std::filesystem::path& file) {
        std::string text = ReadFile(file);
        source += text;
        return json::parse(text, nullptr, true, true);
    }

    void Read(const json& from, Patch& patch);
    void Read(const json& from, Score& score);

    std::string source;

private:
    // Reads an object key by key. Finish() throws for any key that wasn't asked for.
    class Keys {
    public:
        Keys(Reader& reader, const json& object) : reader(reader), object(object) {
            if (!object.is_object()) throw std::runtime_error("expected an object");
        }

        template <class Value>
        Keys& operator()(const char* key, Value& value) {
            known.insert(key);
            auto found = object.find(key);
            if (found != object.end()) reader.ReadAt(key, *found, value);
            return *this;
        }

        void Finish() const {
            for (const auto& [key, value] : object.items()) {
                if (!known.contains(key)) throw std::runtime_error("unknown key \"" + key + "\"");
            }
        }

    private:
        Reader& reader;
        const json& object;
        std::set<std::string> known;
    };

    template <class Value>
    void ReadAt(const std::string& key, const json& from, Value& value) {
        try {
            Read(from, value);
        } catch (const std::exception& error) {
            throw std::runtime_error(key + ": " + error.what());
        }
    }

    void Read(const json& from, float& value) { value = from.get<float>(); }
    void Read(const json& from, int& value) { value = from.get<int>(); }
    void Read(const json& from, bool& value) { value = from.get<bool>(); }
    void Read(const json& from, std::string& value) { value = from.get<std::string>(); }

    template <class Value>
    void Read(const json& from, std::optional<Value>& value) {
        Read(from, value.emplace());
    }

    template <class Value>
    void Read(const json& from, std::vector<Value>& values) {
        if (!from.is_array()) throw std::runtime_error("expected an array");
        for (size_t index = 0; index < from.size(); ++index) {
            ReadAt(std::to_string(index + 1), from[index], values.emplace_back());
        }
    }

    template <class Value>
    void Read(const json& from, std::map<std::string, Value>& values) {
        for (const auto& [key, value] : from.items()) ReadAt(key, value, values[key]);
    }

    template <class Choice>
    void ReadEnum(const json& from, Choice& choice, const std::map<std::string, Choice>& names) {
        auto found = names.find(from.get<std::string>());
        if (found == names.end()) throw std::runtime_error("unknown value " + from.dump());
        choice = found->second;
    }

    void Read(const json& from, Pitch& pitch);
    void Read(const json& from, Wave& wave);
    void Read(const json& from, Pass& pass);
    void Read(const json& from, Envelope& envelope);
    void Read(const json& from, Lfo& wobble);
    void Read(const json& from, Slide& slide);
    void Read(const json& from, Modulator& modulator);
    void Read(const json& from, Filter& filter);
    void Read(const json& from, Crush& crush);
    void Read(const json& from, Voice& voice);
    void Read(const json& from, Instrument& instrument);
    void Read(const json& from, Layer& layer);
    void Read(const json& from, Echo& echo);
    void Read(const json& from, Reverb& reverb);
    void Read(const json& from, Variance& variance);
    void Read(const json& from, Track& track);
    void Read(const json& from, Pattern& pattern);
    void ReadVoice(Keys& keys, Voice& voice);

    std::filesystem::path instruments;
};

// A note name or a frequency in Hz.
void Reader::Read(const json& from, Pitch& pitch) {
    if (from.is_string()) pitch = ParsePitch(from.get<std::string>());
    else pitch.semitones = 69 + 12 * std::log2(from.get<float>() / 440);
}

void Reader::Read(const json& from, Wave& wave) {
    ReadEnum<Wave>(from, wave,
                   {{"sine", Wave::Sine},
                    {"triangle", Wave::Triangle},
                    {"saw", Wave::Saw},
                    {"pulse", Wave::Pulse},
                    {"white", Wave::White},
                    {"pink", Wave::Pink},
                    {"fm", Wave::Fm}});
}

void Reader::Read(const json& from, Pass& pass) {
    ReadEnum<Pass>(from, pass, {{"low", Pass::Low}, {"high", Pass::High}, {"band", Pass::Band}});
}

void Reader::Read(const json& from, Envelope& envelope) {
    Keys keys(*this, from);
    keys("attack", envelope.attack)("hold", envelope.hold)("decay", envelope.decay);
    keys("sustain", envelope.sustain)("release", envelope.release).Finish();
}

void Reader::Read(const json& from, Lfo& wobble) {
    Keys(*this, from)("rate", wobble.rate)("depth", wobble.depth)("delay", wobble.delay).Finish();
}

void Reader::Read(const json& from, Slide& slide) {
    Keys(*this, from)("by", slide.by)("over", slide.over)("curve", slide.curve).Finish();
}

void Reader::Read(const json& from, Modulator& modulator) {
    Keys(*this, from)("ratio", modulator.ratio)("depth", modulator.depth)("fade", modulator.fade).Finish();
}

void Reader::Read(const json& from, Filter& filter) {
    Keys keys(*this, from);
    keys("pass", filter.pass)("cutoff", filter.cutoff)("peak", filter.peak)("envelope", filter.envelope);
    keys("wobble", filter.wobble)("resonance", filter.resonance)("steep", filter.steep)("follow", filter.follow);
    keys.Finish();
    if (filter.pass == Pass::All) throw std::runtime_error("needs \"pass\"");
}

void Reader::Read(const json& from, Crush& crush) {
    Keys(*this, from)("bits", crush.bits)("rate", crush.rate).Finish();
}

void Reader::ReadVoice(Keys& keys, Voice& voice) {
    keys("wave", voice.wave)("width", voice.width)("modulator", voice.modulator);
    keys("copies", voice.copies)("detune", voice.detune)("pitch", voice.pitch)("tune", voice.tune);
    keys("slide", voice.slide)("vibrato", voice.vibrato)("tremolo", voice.tremolo)("envelope", voice.envelope);
    keys("filter", voice.filter)("drive", voice.drive)("crush", voice.crush);
}

void Reader::Read(const json& from, Voice& voice) {
    Keys keys(*this, from);
    ReadVoice(keys, voice);
    keys("volume", voice.volume).Finish();
}

// An instrument name, or an inline list of voices.
void Reader::Read(const json& from, Instrument& instrument) {
    if (from.is_string()) {
        ReadAt("voices", Load(instruments / (from.get<std::string>() + ".json")).at("voices"), instrument);
    } else {
        for (const json& voice : from) Read(voice, instrument.emplace_back());
    }
}

// A layer either names an instrument, whose voice settings it may override, or defines a single voice.
void Reader::Read(const json& from, Layer& layer) {
    Keys keys(*this, from);
    keys("instrument", layer.instrument);
    if (layer.instrument.empty()) layer.instrument.emplace_back();
    for (Voice& voice : layer.instrument) ReadVoice(keys, voice);
    keys("start", layer.start)("notes", layer.notes)("times", layer.times)("every", layer.every);
    keys("hurry", layer.hurry)("rise", layer.rise)("fade", layer.fade)("scatter", layer.scatter);
    keys("length", layer.length)("shift", layer.shift)("stretch", layer.stretch)("steady", layer.steady);
    keys("volume", layer.volume)("pan", layer.pan).Finish();
}

void Reader::Read(const json& from, Echo& echo) {
    Keys(*this, from)("time", echo.time)("feedback", echo.feedback)("volume", echo.volume).Finish();
}

void Reader::Read(const json& from, Reverb& reverb) {
    Keys(*this, from)("time", reverb.time)("volume", reverb.volume)("bright", reverb.bright).Finish();
}

void Reader::Read(const json& from, Variance& variance) {
    Keys keys(*this, from);
    keys("pitch", variance.pitch)("time", variance.time)("volume", variance.volume);
    keys("transpose", variance.transpose).Finish();
}

void Reader::Read(const json& from, Patch& patch) {
    Keys keys(*this, from);
    keys("layers", patch.layers)("drive", patch.drive)("echo", patch.echo)("reverb", patch.reverb);
    keys("loop", patch.loop)("loudness", patch.loudness)("variations", patch.variations)("vary", patch.vary);
    keys.Finish();
    if (patch.layers.empty()) throw std::runtime_error("needs \"layers\"");
    for (const Layer& layer : patch.layers) {
        if (layer.steady && patch.loop <= 0) throw std::runtime_error("a steady layer needs a loop");
    }
}

void Reader::Read(const json& from, Track& track) {
    Keys keys(*this, from);
    keys("instrument", track.instrument)("kit", track.kit)("volume", track.volume)("pan", track.pan);
    keys("spread", track.spread)("late", track.late)("scatter", track.scatter)("sway", track.sway);
    keys("lift", track.lift)("tie", track.tie);
    keys("drive", track.drive)("echo", track.echo)("reverb", track.reverb)("duck", track.duck)("under", track.under);
    keys.Finish();
}

void Reader::Read(const json& from, Pattern& pattern) {
    for (const auto& [key, value] : from.items()) {
        if (key == "bars") ReadAt(key, value, pattern.bars);
        else if (key == "from") ReadAt(key, value, pattern.from);
        else ReadAt(key, value, pattern.lines[key]);
    }
}

void Reader::Read(const json& from, Score& score) {
    Keys keys(*this, from);
    keys("tempo", score.tempo)("beats", score.beats)("steps", score.steps)("swing", score.swing);
    keys("loudness", score.loudness)("room", score.room)("tracks", score.tracks)("patterns", score.patterns);
    keys("intro", score.intro)("loop", score.loop).Finish();
}

}   // namespace

SoundDefinition ReadDefinition(const std::filesystem::path& file) {
    Reader reader(file);
    json from = reader.Load(file);
    SoundDefinition definition;
    if (from.contains("tracks")) reader.Read(from, definition.content.emplace<Score>());
    else reader.Read(from, definition.content.emplace<Patch>());
    definition.source = std::move(reader.source);
    return definition;
}

std::string ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error("can't read " + file.string());
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}
