#include "perform.h"

#include "effects.h"
#include "filter.h"
#include "finish.h"
#include "random.h"
#include "voice.h"

#include <sstream>
#include <stdexcept>

namespace {

constexpr float settling = 4;           // s until nothing is heard of the notes before
constexpr float accent = 4;             // dB
constexpr float softness = -6;          // dB
constexpr float musicCeiling = 0.84f;   // leaves room for what the compressed file adds to the peaks

constexpr float musicQuality = 0.4f;

using Words = std::vector<std::string>;   // one for each step

struct Event {
    size_t step;
    size_t steps;
    std::string word;
};

Words Split(const std::string& line) {
    Words words;
    std::istringstream stream(line);
    for (std::string word; stream >> word;) {
        if (word == "|") continue;   // bars are there for the eye
        size_t colon = word.find(':');
        size_t steps = colon == std::string::npos ? 1 : std::stoul(word.substr(colon + 1));
        words.push_back(word.substr(0, colon));
        if (steps > 1) words.insert(words.end(), steps - 1, words.back() == "." ? "." : "-");
    }
    return words;
}

// The lines of one track, pattern after pattern, and the grid on which they stand.
class Song {
public:
    explicit Song(const Score& score);

    Words Line(const std::string& track) const;
    size_t Place(size_t step) const;   // the same for a step and its repetition in the loop
    bool Turns(size_t step) const { return step >= introSteps && Place(step) == introSteps; }   // the loop starts here
    size_t Start(size_t step) const;                                                            // samples
    float Seconds(size_t steps) const { return static_cast<float>(steps * stepLength) / sampleRate; }

    size_t introSteps = 0, loopSteps = 0, overlapSteps = 0;

private:
    size_t Steps(const std::string& pattern) const;
    Pattern Find(const std::string& pattern, size_t depth = 0) const;

    const Score& score;
    size_t stepLength;   // whole samples, or the turns of a loop would differ by a fraction of one
};

Song::Song(const Score& score) : score(score), stepLength(ToSamples(60 / (score.tempo * score.steps))) {
    for (const std::string& pattern : score.intro) introSteps += Steps(pattern);
    for (const std::string& pattern : score.loop) loopSteps += Steps(pattern);
    size_t bar = score.beats * score.steps;
    while (overlapSteps < loopSteps && Seconds(overlapSteps) < settling) overlapSteps += bar;
    overlapSteps = std::min(overlapSteps, loopSteps);
}

// A pattern with all the lines that it takes over from others.
Pattern Song::Find(const std::string& name, size_t depth) const {
    auto found = score.patterns.find(name);
    if (found == score.patterns.end()) throw std::runtime_error("there is no pattern \"" + name + "\"");
    if (depth > score.patterns.size()) throw std::runtime_error("pattern " + name + " takes over from itself");
    Pattern pattern = found->second;
    if (!pattern.from.empty()) {
        Pattern other = Find(pattern.from, depth + 1);
        pattern.lines.merge(other.lines);   // keeps its own
        if (!pattern.bars) pattern.bars = other.bars;
    }
    return pattern;
}

size_t Song::Steps(const std::string& name) const {
    Pattern pattern = Find(name);
    size_t steps = pattern.bars * score.beats * score.steps;
    for (const auto& [track, line] : pattern.lines) {
        if (!score.tracks.contains(track)) throw std::runtime_error("pattern " + name + ": no track \"" + track + "\"");
        if (!pattern.bars) steps = std::max(steps, Split(line).size());
    }
    for (const auto& [track, line] : pattern.lines) {
        size_t words = Split(line).size();
        if (words == 0 || steps % words != 0) {
            throw std::runtime_error("pattern " + name + ", track " + track + ": " + std::to_string(words) +
                                     " steps don't fill " + std::to_string(steps));
        }
    }
    return steps;
}

Words Song::Line(const std::string& track) const {
    Words all;
    auto add = [&](const std::vector<std::string>& patterns) {
        for (const std::string& name : patterns) {
            Pattern pattern = Find(name);
            auto line = pattern.lines.find(track);
            Words words = line == pattern.lines.end() ? Words{"."} : Split(line->second);
            size_t steps = Steps(name);
            for (size_t step = 0; step < steps; ++step) all.push_back(words[step % words.size()]);
        }
    };
    add(score.intro);
    add(score.loop);
    add(score.loop);
    all.resize(introSteps + loopSteps + overlapSteps);
    return all;
}

size_t Song::Place(size_t step) const { return step < introSteps + loopSteps ? step : step - loopSteps; }

size_t Song::Start(size_t step) const {
    return step * stepLength + (step % 2 ? std::lround(score.swing * stepLength) : 0);
}

std::vector<Event> Events(const Words& words) {
    std::vector<Event> events;
    bool sounding = false;
    for (size_t step = 0; step < words.size(); ++step) {
        const std::string& word = words[step];
        if (word == "-") {
            if (sounding) ++events.back().steps;
            continue;
        }
        sounding = word != ".";
        if (sounding) events.push_back({step, 1, word});
    }
    return events;
}

std::vector<std::string> Together(const std::string& word) {
    std::vector<std::string> names;
    std::istringstream stream(word);
    for (std::string name; std::getline(stream, name, '+');) names.push_back(name);
    return names;
}

// Takes every "!" and "?" off the end of a word.
float TakeAccent(std::string& word) {
    float volume = 0;
    for (; word.ends_with('!') || word.ends_with('?'); word.pop_back()) {
        volume += word.back() == '!' ? accent : softness;
    }
    return volume;
}

bool Shares(Event event, const std::string& name, float volume) {
    if (TakeAccent(event.word) != volume) return false;
    std::vector<std::string> names = Together(event.word);
    return std::find(names.begin(), names.end(), name) != names.end();
}

// How many steps a note sounds, through the chords behind it that share it; 0: it sounds since the one before.
size_t TiedSteps(const Song& song, const std::vector<Event>& events, size_t index, const std::string& name,
                 float volume) {
    auto follows = [&](size_t next) {
        const Event& event = events[next - 1];
        return event.step + event.steps == events[next].step && !song.Turns(events[next].step);
    };
    if (index > 0 && follows(index) && Shares(events[index - 1], name, volume)) return 0;
    size_t steps = events[index].steps;
    for (size_t next = index + 1; next < events.size() && follows(next) && Shares(events[next], name, volume); ++next) {
        steps += events[next].steps;
    }
    return steps;
}

void PlayEvent(Sound& sound, const Song& song, const Track& track, size_t player, const std::vector<Event>& events,
               size_t index) {
    Event event = events[index];
    float volume = TakeAccent(event.word);
    uint64_t seed = 100 * song.Place(event.step) + 10000000 * player;
    Random hand(seed);
    float softer = track.sway * hand.Share();
    size_t start = song.Start(event.step) + ToSamples(track.late + track.scatter * hand.Share());
    std::vector<std::string> names = Together(event.word);
    float apart = names.size() > 1 ? 2 * track.spread / (names.size() - 1) : 0;
    float pan = track.pan - apart * (names.size() - 1) / 2;
    for (const std::string& name : names) {
        auto drum = track.kit.find(name);
        if (drum == track.kit.end() && track.instrument.empty()) {
            throw std::runtime_error("the kit has no \"" + name + "\"");
        }
        bool struck = drum != track.kit.end();
        Pitch note = struck ? Pitch{} : ReadPitch(name);
        size_t steps = track.tie ? TiedSteps(song, events, index, name, volume) : event.steps;
        float loud = volume - softer + track.lift * (note.semitones - Pitch{}.semitones) / 12;
        for (const Voice& voice : struck ? drum->second : track.instrument) {
            ++seed;
            if (steps == 0) continue;
            Samples samples = PlayNote(voice, note, struck ? 0 : song.Seconds(steps), seed);
            Mix(sound, samples, start, loud, std::clamp(pan, -1.0f, 1.0f));
        }
        pan += apart;
    }
}

// Steps back at each strike of a drum and returns within a beat: the drum gets room, the music breathes.
void Duck(Sound& sound, const Song& song, const Score& score, const Track& track) {
    if (track.duck == 0) return;
    size_t back = ToSamples(60 / score.tempo);
    bool known = false;
    for (const auto& [name, other] : score.tracks) {
        if (!other.kit.contains(track.under)) continue;
        known = true;
        for (Event event : Events(song.Line(name))) {
            TakeAccent(event.word);
            std::vector<std::string> drums = Together(event.word);
            if (std::find(drums.begin(), drums.end(), track.under) == drums.end()) continue;
            size_t start = song.Start(event.step);
            for (size_t index = start; index < std::min(start + back, sound.Length()); ++index) {
                float share = 1 - static_cast<float>(index - start) / back;
                for (Samples& channel : sound.channels) channel[index] *= ToFactor(-track.duck * share * share);
            }
        }
    }
    if (!known) throw std::runtime_error("no kit has the \"" + track.under + "\" under which a track ducks");
}

Sound PlayTrack(const Score& score, const Song& song, const std::string& name, size_t length) {
    const Track& track = score.tracks.at(name);
    size_t player = std::distance(score.tracks.begin(), score.tracks.find(name));
    Sound sound{{Samples(length), Samples(length)}};
    std::vector<Event> events = Events(song.Line(name));
    for (size_t index = 0; index < events.size(); ++index) {
        try {
            PlayEvent(sound, song, track, player, events, index);
        } catch (const std::exception& fault) {
            size_t bar = events[index].step / (score.beats * score.steps) + 1;
            throw std::runtime_error("track " + name + ", bar " + std::to_string(bar) + ": " + fault.what());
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

// A broad dip where shots and warnings are clearest.
void MakeRoom(Sound& sound, float decibels) {
    if (decibels == 0) return;
    for (Samples& channel : sound.channels) {
        StateFilter filter;
        filter.Tune(3200, 0.5f);
        for (float& sample : channel) sample -= (1 - ToFactor(-decibels)) * filter.Next(sample, Pass::Band);
    }
}

}   // namespace

// The loop starts again a little after its first note, when nothing of the intro is left in the air:
// from there on the second turn equals the first, tails and all.
Sound Perform(const Score& score, const std::string& alone) {
    Song song(score);
    size_t end = song.Start(song.introSteps + song.loopSteps + song.overlapSteps);
    size_t length = song.loopSteps ? end : end + ToSamples(settling);
    Sound music{{Samples(length), Samples(length)}};
    for (const auto& [name, track] : score.tracks) {
        if (!alone.empty() && name != alone) continue;
        Sound sound = PlayTrack(score, song, name, length);
        for (size_t side = 0; side < 2; ++side) {
            float factor = ToFactor(track.volume);
            for (size_t index = 0; index < length; ++index) {
                music.channels[side][index] += factor * sound.channels[side][index];
            }
        }
    }
    CutRumble(music);
    MakeRoom(music, score.room);
    music.quality = musicQuality;
    if (song.loopSteps) {
        music.loopStart = song.Start(song.introSteps + song.overlapSteps);
        music.loopEnd = length;
    } else {
        CutSilence(music);
    }
    if (alone.empty()) SetLoudness(music, score.loudness, musicCeiling, WholeLoudness);
    return music;
}
