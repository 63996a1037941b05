// The sequencer. Expands each track's patterns into one token per step, turns the tokens into note events, renders each
// track with its effects, and mixes the tracks. Random timing and volume are seeded by the position in the loop, so
// every repetition is identical and the loop is seamless.

#include "perform.h"

#include "effects.h"
#include "filter.h"
#include "finish.h"
#include "random.h"
#include "voice.h"

#include <sstream>
#include <stdexcept>

namespace {

constexpr float tailTime = 4;           // s until earlier notes have died away
constexpr float accentGain = 4;         // dB
constexpr float ghostGain = -6;         // dB
constexpr float musicCeiling = 0.84f;   // headroom for the overshoot of lossy encoding

constexpr float musicQuality = 0.4f;

using Tokens = std::vector<std::string>;   // one per step

struct Event {
    size_t step;
    size_t steps;
    std::string token;
};

Tokens Split(const std::string& line) {
    Tokens tokens;
    std::istringstream stream(line);
    for (std::string token; stream >> token;) {
        if (token == "|") continue;   // bar lines are only for readability
        size_t colon = token.find(':');
        size_t steps = colon == std::string::npos ? 1 : std::stoul(token.substr(colon + 1));
        tokens.push_back(token.substr(0, colon));
        if (steps > 1) tokens.insert(tokens.end(), steps - 1, tokens.back() == "." ? "." : "-");
    }
    return tokens;
}

// A score's patterns laid out in order on a grid of steps.
class Song {
public:
    explicit Song(const Score& score);

    Tokens Line(const std::string& track) const;
    size_t WrapStep(size_t step) const;   // maps a repeated step to its first occurrence
    bool IsLoopStart(size_t step) const {
        return step >= introSteps && WrapStep(step) == introSteps;
    }                                  // the loop starts here
    size_t Start(size_t step) const;   // samples
    float Seconds(size_t steps) const { return static_cast<float>(steps * stepLength) / sampleRate; }

    size_t introSteps = 0, loopSteps = 0, overlapSteps = 0;

private:
    size_t Steps(const std::string& pattern) const;
    Pattern Find(const std::string& pattern, size_t depth = 0) const;

    const Score& score;
    size_t stepLength;   // whole samples, so that loop repetitions line up exactly
};

Song::Song(const Score& score) : score(score), stepLength(ToSamples(60 / (score.tempo * score.steps))) {
    for (const std::string& pattern : score.intro) introSteps += Steps(pattern);
    for (const std::string& pattern : score.loop) loopSteps += Steps(pattern);
    size_t bar = score.beats * score.steps;
    while (overlapSteps < loopSteps && Seconds(overlapSteps) < tailTime) overlapSteps += bar;
    overlapSteps = std::min(overlapSteps, loopSteps);
}

// Returns a pattern including the lines that it inherits.
Pattern Song::Find(const std::string& name, size_t depth) const {
    auto found = score.patterns.find(name);
    if (found == score.patterns.end()) throw std::runtime_error("unknown pattern \"" + name + "\"");
    if (depth > score.patterns.size()) throw std::runtime_error("pattern " + name + " inherits from itself");
    Pattern pattern = found->second;
    if (!pattern.from.empty()) {
        Pattern other = Find(pattern.from, depth + 1);
        pattern.lines.merge(other.lines);   // its own lines take priority
        if (!pattern.bars) pattern.bars = other.bars;
    }
    return pattern;
}

size_t Song::Steps(const std::string& name) const {
    Pattern pattern = Find(name);
    size_t steps = pattern.bars * score.beats * score.steps;
    for (const auto& [track, line] : pattern.lines) {
        if (!score.tracks.contains(track))
            throw std::runtime_error("pattern " + name + ": unknown track \"" + track + "\"");
        if (!pattern.bars) steps = std::max(steps, Split(line).size());
    }
    for (const auto& [track, line] : pattern.lines) {
        size_t tokens = Split(line).size();
        if (tokens == 0 || steps % tokens != 0) {
            throw std::runtime_error("pattern " + name + ", track " + track + ": " + std::to_string(tokens) +
                                     " steps don't divide the pattern length " + std::to_string(steps));
        }
    }
    return steps;
}

Tokens Song::Line(const std::string& track) const {
    Tokens all;
    auto add = [&](const std::vector<std::string>& patterns) {
        for (const std::string& name : patterns) {
            Pattern pattern = Find(name);
            auto line = pattern.lines.find(track);
            Tokens tokens = line == pattern.lines.end() ? Tokens{"."} : Split(line->second);
            size_t steps = Steps(name);
            for (size_t step = 0; step < steps; ++step) all.push_back(tokens[step % tokens.size()]);
        }
    };
    add(score.intro);
    add(score.loop);
    add(score.loop);
    all.resize(introSteps + loopSteps + overlapSteps);
    return all;
}

size_t Song::WrapStep(size_t step) const { return step < introSteps + loopSteps ? step : step - loopSteps; }

size_t Song::Start(size_t step) const {
    return step * stepLength + (step % 2 ? std::lround(score.swing * stepLength) : 0);
}

std::vector<Event> Events(const Tokens& tokens) {
    std::vector<Event> events;
    bool sounding = false;
    for (size_t step = 0; step < tokens.size(); ++step) {
        const std::string& token = tokens[step];
        if (token == "-") {
            if (sounding) ++events.back().steps;
            continue;
        }
        sounding = token != ".";
        if (sounding) events.push_back({step, 1, token});
    }
    return events;
}

std::vector<std::string> SplitChord(const std::string& token) {
    std::vector<std::string> names;
    std::istringstream stream(token);
    for (std::string name; std::getline(stream, name, '+');) names.push_back(name);
    return names;
}

// Strips trailing "!" and "?" from a token and returns their gain in decibels.
float StripAccent(std::string& token) {
    float volume = 0;
    for (; token.ends_with('!') || token.ends_with('?'); token.pop_back()) {
        volume += token.back() == '!' ? accentGain : ghostGain;
    }
    return volume;
}

bool ContainsNote(Event event, const std::string& name, float volume) {
    if (StripAccent(event.token) != volume) return false;
    std::vector<std::string> names = SplitChord(event.token);
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Returns a note's length in steps, tied through the following chords that contain it, or 0 if it is tied from the
// previous chord.
size_t TiedSteps(const Song& song, const std::vector<Event>& events, size_t index, const std::string& name,
                 float volume) {
    auto follows = [&](size_t next) {
        const Event& event = events[next - 1];
        return event.step + event.steps == events[next].step && !song.IsLoopStart(events[next].step);
    };
    if (index > 0 && follows(index) && ContainsNote(events[index - 1], name, volume)) return 0;
    size_t steps = events[index].steps;
    for (size_t next = index + 1; next < events.size() && follows(next) && ContainsNote(events[next], name, volume);
         ++next) {
        steps += events[next].steps;
    }
    return steps;
}

void RenderEvent(Sound& sound, const Song& song, const Track& track, size_t trackIndex,
                 const std::vector<Event>& events, size_t index) {
    Event event = events[index];
    float volume = StripAccent(event.token);
    uint64_t seed = 100 * song.WrapStep(event.step) + 10000000 * trackIndex;
    Random random(seed);
    float attenuation = track.sway * random.Float();
    size_t start = song.Start(event.step) + ToSamples(track.late + track.scatter * random.Float());
    std::vector<std::string> names = SplitChord(event.token);
    float panStep = names.size() > 1 ? 2 * track.spread / (names.size() - 1) : 0;
    float pan = track.pan - panStep * (names.size() - 1) / 2;
    for (const std::string& name : names) {
        auto drum = track.kit.find(name);
        if (drum == track.kit.end() && track.instrument.empty()) {
            throw std::runtime_error("the kit has no drum \"" + name + "\"");
        }
        bool isDrum = drum != track.kit.end();
        Pitch note = isDrum ? Pitch{} : ParsePitch(name);
        size_t steps = track.tie ? TiedSteps(song, events, index, name, volume) : event.steps;
        float gain = volume - attenuation + track.lift * (note.semitones - Pitch{}.semitones) / 12;
        for (const Voice& voice : isDrum ? drum->second : track.instrument) {
            ++seed;
            if (steps == 0) continue;
            Samples samples = RenderNote(voice, note, isDrum ? 0 : song.Seconds(steps), seed);
            Mix(sound, samples, start, gain, std::clamp(pan, -1.0f, 1.0f));
        }
        pan += panStep;
    }
}

// Sidechain ducking: lowers the track at each hit of a drum and recovers within a beat.
void Duck(Sound& sound, const Song& song, const Score& score, const Track& track) {
    if (track.duck == 0) return;
    size_t release = ToSamples(60 / score.tempo);
    bool known = false;
    for (const auto& [name, other] : score.tracks) {
        if (!other.kit.contains(track.under)) continue;
        known = true;
        for (Event event : Events(song.Line(name))) {
            StripAccent(event.token);
            std::vector<std::string> drums = SplitChord(event.token);
            if (std::find(drums.begin(), drums.end(), track.under) == drums.end()) continue;
            size_t start = song.Start(event.step);
            for (size_t index = start; index < std::min(start + release, sound.Length()); ++index) {
                float amount = 1 - static_cast<float>(index - start) / release;
                for (Samples& channel : sound.channels) channel[index] *= ToGain(-track.duck * amount * amount);
            }
        }
    }
    if (!known) throw std::runtime_error("no kit has the ducking trigger \"" + track.under + "\"");
}

Sound RenderTrack(const Score& score, const Song& song, const std::string& name, size_t length) {
    const Track& track = score.tracks.at(name);
    size_t trackIndex = std::distance(score.tracks.begin(), score.tracks.find(name));
    Sound sound{{Samples(length), Samples(length)}};
    std::vector<Event> events = Events(song.Line(name));
    for (size_t index = 0; index < events.size(); ++index) {
        try {
            RenderEvent(sound, song, track, trackIndex, events, index);
        } catch (const std::exception& error) {
            size_t bar = events[index].step / (score.beats * score.steps) + 1;
            throw std::runtime_error("track " + name + ", bar " + std::to_string(bar) + ": " + error.what());
        }
    }
    for (Samples& channel : sound.channels) Drive(channel, track.drive);
    Echo echo = track.echo;
    echo.time *= 60 / score.tempo;
    Apply(echo, sound);
    Apply(track.reverb, sound);
    Duck(sound, song, score, track);
    return sound;
}

// A broad EQ dip in the band where shots and warnings are clearest.
void CutEffectsBand(Sound& sound, float decibels) {
    if (decibels == 0) return;
    for (Samples& channel : sound.channels) {
        StateVariableFilter filter;
        filter.Tune(3200, 0.5f);
        for (float& sample : channel) sample -= (1 - ToGain(-decibels)) * filter.Next(sample, Pass::Band);
    }
}

}   // namespace

// The loop point is a few bars into the looped part, after the intro's tails have died away. From there on the second
// repetition equals the first, including its tails.
Sound Synthesize(const Score& score, const std::string& solo) {
    Song song(score);
    size_t end = song.Start(song.introSteps + song.loopSteps + song.overlapSteps);
    size_t length = song.loopSteps ? end : end + ToSamples(tailTime);
    Sound music{{Samples(length), Samples(length)}};
    for (const auto& [name, track] : score.tracks) {
        if (!solo.empty() && name != solo) continue;
        Sound sound = RenderTrack(score, song, name, length);
        for (size_t channelIndex = 0; channelIndex < 2; ++channelIndex) {
            float factor = ToGain(track.volume);
            for (size_t index = 0; index < length; ++index) {
                music.channels[channelIndex][index] += factor * sound.channels[channelIndex][index];
            }
        }
    }
    CutRumble(music);
    CutEffectsBand(music, score.room);
    music.quality = musicQuality;
    if (song.loopSteps) {
        music.loopStart = song.Start(song.introSteps + song.overlapSteps);
        music.loopEnd = length;
    } else {
        TrimSilence(music);
    }
    if (solo.empty()) SetLoudness(music, score.loudness, musicCeiling, IntegratedLoudness);
    return music;
}
