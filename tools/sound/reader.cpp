#include "reader.h"

#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

#include "platform/io/json.h"

namespace {

using engine::Json;

void Expect(bool isValid, const char* what) {
    if (!isValid) throw std::runtime_error(std::string("expected ") + what);
}

class Reader {
public:
    explicit Reader(const std::filesystem::path& file)
        : instruments(std::filesystem::absolute(file).parent_path().parent_path() / "Instruments") {}

    Json Load(const std::filesystem::path& file) {
        std::string text = ReadFile(file);
        source += text;
        return Json::Parse(text);
    }

    void Read(const Json& from, Patch& patch);
    void Read(const Json& from, Score& score);

    std::string source;

private:
    // Reads an object key by key. Finish() throws for any key that wasn't asked for.
    class Keys {
    public:
        Keys(Reader& reader, const Json& object) : reader(reader), object(object) {
            Expect(object.IsObject(), "an object");
        }

        template <class Value>
        Keys& operator()(const char* key, Value& value) {
            known.insert(key);
            if (const Json* found = object.Find(key)) reader.ReadAt(key, *found, value);
            return *this;
        }

        void Finish() const {
            for (size_t index = 0; index < object.Size(); ++index) {
                const std::string& key = object.Key(index);
                if (!known.contains(key)) throw std::runtime_error("unknown key \"" + key + "\"");
            }
        }

    private:
        Reader& reader;
        const Json& object;
        std::set<std::string> known;
    };

    template <class Value>
    void ReadAt(const std::string& key, const Json& from, Value& value) {
        try {
            Read(from, value);
        } catch (const std::exception& error) {
            throw std::runtime_error(key + ": " + error.what());
        }
    }

    void Read(const Json& from, float& value) {
        Expect(from.IsNumber(), "a number");
        value = static_cast<float>(from.AsNumber());
    }
    void Read(const Json& from, int& value) {
        Expect(from.GetType() == Json::Type::Int, "an integer");
        value = static_cast<int>(from.AsInt());
    }
    void Read(const Json& from, bool& value) {
        Expect(from.GetType() == Json::Type::Bool, "true or false");
        value = from.AsBool();
    }
    void Read(const Json& from, std::string& value) {
        Expect(from.IsString(), "a string");
        value = from.AsString();
    }

    template <class Value>
    void Read(const Json& from, std::optional<Value>& value) {
        Read(from, value.emplace());
    }

    template <class Value>
    void Read(const Json& from, std::vector<Value>& values) {
        Expect(from.IsArray(), "an array");
        for (size_t index = 0; index < from.Size(); ++index) {
            ReadAt(std::to_string(index + 1), from[index], values.emplace_back());
        }
    }

    template <class Value>
    void Read(const Json& from, std::map<std::string, Value>& values) {
        Expect(from.IsObject(), "an object");
        for (size_t index = 0; index < from.Size(); ++index) {
            const std::string& key = from.Key(index);
            ReadAt(key, from[index], values[key]);
        }
    }

    template <class Choice>
    void ReadEnum(const Json& from, Choice& choice, const std::map<std::string, Choice>& names) {
        auto found = names.find(from.AsString());
        if (found == names.end()) throw std::runtime_error("unknown value " + from.Write());
        choice = found->second;
    }

    void Read(const Json& from, Pitch& pitch);
    void Read(const Json& from, Wave& wave);
    void Read(const Json& from, Pass& pass);
    void Read(const Json& from, Envelope& envelope);
    void Read(const Json& from, Lfo& wobble);
    void Read(const Json& from, Slide& slide);
    void Read(const Json& from, Modulator& modulator);
    void Read(const Json& from, Filter& filter);
    void Read(const Json& from, Crush& crush);
    void Read(const Json& from, Voice& voice);
    void Read(const Json& from, Instrument& instrument);
    void Read(const Json& from, Layer& layer);
    void Read(const Json& from, Echo& echo);
    void Read(const Json& from, Reverb& reverb);
    void Read(const Json& from, Variance& variance);
    void Read(const Json& from, Track& track);
    void Read(const Json& from, Pattern& pattern);
    void ReadVoice(Keys& keys, Voice& voice);

    std::filesystem::path instruments;
};

// A note name or a frequency in Hz.
void Reader::Read(const Json& from, Pitch& pitch) {
    if (from.IsString()) {
        pitch = ParsePitch(from.AsString());
    } else {
        float hertz = 0;
        Read(from, hertz);
        pitch.semitones = 69 + 12 * std::log2(hertz / 440);
    }
}

void Reader::Read(const Json& from, Wave& wave) {
    ReadEnum<Wave>(from, wave,
                   {{"sine", Wave::Sine},
                    {"triangle", Wave::Triangle},
                    {"saw", Wave::Saw},
                    {"pulse", Wave::Pulse},
                    {"white", Wave::White},
                    {"pink", Wave::Pink},
                    {"fm", Wave::Fm}});
}

void Reader::Read(const Json& from, Pass& pass) {
    ReadEnum<Pass>(from, pass, {{"low", Pass::Low}, {"high", Pass::High}, {"band", Pass::Band}});
}

void Reader::Read(const Json& from, Envelope& envelope) {
    Keys keys(*this, from);
    keys("attack", envelope.attack)("hold", envelope.hold)("decay", envelope.decay);
    keys("sustain", envelope.sustain)("release", envelope.release).Finish();
}

void Reader::Read(const Json& from, Lfo& wobble) {
    Keys(*this, from)("rate", wobble.rate)("depth", wobble.depth)("delay", wobble.delay).Finish();
}

void Reader::Read(const Json& from, Slide& slide) {
    Keys(*this, from)("by", slide.by)("over", slide.over)("curve", slide.curve).Finish();
}

void Reader::Read(const Json& from, Modulator& modulator) {
    Keys(*this, from)("ratio", modulator.ratio)("depth", modulator.depth)("fade", modulator.fade).Finish();
}

void Reader::Read(const Json& from, Filter& filter) {
    Keys keys(*this, from);
    keys("pass", filter.pass)("cutoff", filter.cutoff)("peak", filter.peak)("envelope", filter.envelope);
    keys("wobble", filter.wobble)("resonance", filter.resonance)("steep", filter.steep)("follow", filter.follow);
    keys.Finish();
    if (filter.pass == Pass::All) throw std::runtime_error("needs \"pass\"");
}

void Reader::Read(const Json& from, Crush& crush) {
    Keys(*this, from)("bits", crush.bits)("rate", crush.rate).Finish();
}

void Reader::ReadVoice(Keys& keys, Voice& voice) {
    keys("wave", voice.wave)("width", voice.width)("modulator", voice.modulator);
    keys("copies", voice.copies)("detune", voice.detune)("pitch", voice.pitch)("tune", voice.tune);
    keys("slide", voice.slide)("vibrato", voice.vibrato)("tremolo", voice.tremolo)("envelope", voice.envelope);
    keys("filter", voice.filter)("drive", voice.drive)("crush", voice.crush);
}

void Reader::Read(const Json& from, Voice& voice) {
    Keys keys(*this, from);
    ReadVoice(keys, voice);
    keys("volume", voice.volume).Finish();
}

// An instrument name, or an inline list of voices.
void Reader::Read(const Json& from, Instrument& instrument) {
    if (from.IsString()) {
        ReadAt("voices", Load(instruments / (from.AsString() + ".json"))["voices"], instrument);
    } else {
        Expect(from.IsArray(), "an instrument's name or a list of voices");
        for (const Json& voice : from.Items()) Read(voice, instrument.emplace_back());
    }
}

// A layer either names an instrument, whose voice settings it may override, or defines a single voice.
void Reader::Read(const Json& from, Layer& layer) {
    Keys keys(*this, from);
    keys("instrument", layer.instrument);
    if (layer.instrument.empty()) layer.instrument.emplace_back();
    for (Voice& voice : layer.instrument) ReadVoice(keys, voice);
    keys("start", layer.start)("notes", layer.notes)("times", layer.times)("every", layer.every);
    keys("hurry", layer.hurry)("rise", layer.rise)("fade", layer.fade)("scatter", layer.scatter);
    keys("length", layer.length)("shift", layer.shift)("stretch", layer.stretch)("steady", layer.steady);
    keys("volume", layer.volume)("pan", layer.pan).Finish();
}

void Reader::Read(const Json& from, Echo& echo) {
    Keys(*this, from)("time", echo.time)("feedback", echo.feedback)("volume", echo.volume).Finish();
}

void Reader::Read(const Json& from, Reverb& reverb) {
    Keys(*this, from)("time", reverb.time)("volume", reverb.volume)("bright", reverb.bright).Finish();
}

void Reader::Read(const Json& from, Variance& variance) {
    Keys keys(*this, from);
    keys("pitch", variance.pitch)("time", variance.time)("volume", variance.volume);
    keys("transpose", variance.transpose).Finish();
}

void Reader::Read(const Json& from, Patch& patch) {
    Keys keys(*this, from);
    keys("layers", patch.layers)("drive", patch.drive)("echo", patch.echo)("reverb", patch.reverb);
    keys("loop", patch.loop)("loudness", patch.loudness)("variations", patch.variations)("vary", patch.vary);
    keys.Finish();
    if (patch.layers.empty()) throw std::runtime_error("needs \"layers\"");
    for (const Layer& layer : patch.layers) {
        if (layer.steady && patch.loop <= 0) throw std::runtime_error("a steady layer needs a loop");
    }
}

void Reader::Read(const Json& from, Track& track) {
    Keys keys(*this, from);
    keys("instrument", track.instrument)("kit", track.kit)("volume", track.volume)("pan", track.pan);
    keys("spread", track.spread)("late", track.late)("scatter", track.scatter)("sway", track.sway);
    keys("lift", track.lift)("tie", track.tie);
    keys("drive", track.drive)("echo", track.echo)("reverb", track.reverb)("duck", track.duck)("under", track.under);
    keys.Finish();
}

void Reader::Read(const Json& from, Pattern& pattern) {
    Expect(from.IsObject(), "an object");
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        if (key == "bars") ReadAt(key, value, pattern.bars);
        else if (key == "from") ReadAt(key, value, pattern.from);
        else ReadAt(key, value, pattern.lines[key]);
    }
}

void Reader::Read(const Json& from, Score& score) {
    Keys keys(*this, from);
    keys("tempo", score.tempo)("beats", score.beats)("steps", score.steps)("swing", score.swing);
    keys("loudness", score.loudness)("room", score.room)("tracks", score.tracks)("patterns", score.patterns);
    keys("intro", score.intro)("loop", score.loop).Finish();
}

}   // namespace

SoundDefinition ReadDefinition(const std::filesystem::path& file) {
    Reader reader(file);
    const Json from = reader.Load(file);
    SoundDefinition definition;
    if (from.Has("tracks")) reader.Read(from, definition.content.emplace<Score>());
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
