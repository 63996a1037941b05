// The mixer's output while the game is played.

#include <gtest/gtest.h>

#include <numbers>
#include <set>

#include "game/core/in_game_sound.h"
#include "harness/playthrough.h"

namespace {

// One game frame's worth of samples at 60 frames per second, which keeps the sound in step with
// the game.
constexpr size_t samplesPerFrame = sampleRate / 60;
constexpr float speakerCutoff = 250;   // Hz; a phone's speaker gives little below it
// The share of the distance to the input that a low-pass covers per sample. At 48000 Hz it would
// be about 0.033.
constexpr float smoothing = 2 * std::numbers::pi_v<float> * speakerCutoff / sampleRate;

// Takes the audio device's place, and notes what it hears.
class Listener : public Component {
public:
    // The caller owns the notes, and they must outlive the listener, which writes to them through
    // a pointer.
    struct Notes {
        std::vector<float> framePowers;   // mean square, through a phone's speaker
        std::map<std::string, int> starts;

        // Levels are in dB.
        float Level() const { return Level(0, framePowers.size()); }
        // Of the loudest 0.2 s that begin within these times.
        float Loudest(float from, float to) const {
            constexpr size_t window = 12;   // frames
            float loudest = -120;
            // The times bound where a window starts, not where it ends, so the recording must
            // reach 0.2 s further. Loudest(3.75, 4) starts at frames 225 to 239 and reads up to
            // frame 250.
            for (auto first = static_cast<size_t>(from * 60); first < static_cast<size_t>(to * 60); ++first)
                loudest = std::max(loudest, Level(first, window));
            return loudest;
        }
        // The sound that started most often, and its share of all starts.
        std::pair<std::string, float> Commonest() const {
            // Needs at least one recorded start, for both the maximum and the division.
            int total = 0;
            for (const auto& [_, count] : starts) total += count;
            const auto& [name, count] = *std::ranges::max_element(starts, {}, [](auto& each) { return each.second; });
            return {name, static_cast<float>(count) / static_cast<float>(total)};
        }
        // Averages the powers before taking the logarithm, since decibels cannot be averaged
        // directly.
        float Level(size_t first, size_t count) const {
            // Keeps the logarithm finite in silence: 12 silent frames give about -101 dB.
            float sum = 1e-9f;
            for (size_t frame = first; frame < first + count; ++frame) sum += framePowers.at(frame);
            return 10 * std::log10(sum / static_cast<float>(count));
        }
    };

    static void Attach(Notes& notes) { Node::Create("Listener")->Add<Listener>()->notes = &notes; }

    void OnEnable() override { Mixer::Instance().SetDeviceDriven(true); }
    void OnDisable() override { Mixer::Instance().SetDeviceDriven(false); }
    void LateUpdate() override {
        // Starts are noted before rendering, because a short clip can end within this frame. The
        // comparison set is taken after rendering, so the same clip restarted on the same source
        // counts again.
        for (const auto& sound : Playing()) {
            if (!stillPlaying.contains(sound)) ++notes->starts[sound.second];
        }
        const std::vector<float> stereo = Mixer::Instance().Render(samplesPerFrame);
        stillPlaying = Playing();
        float sum = 0;
        for (size_t index = 0; index < stereo.size(); index += 2) {
            // Left and right alternate in the buffer, and a phone's single speaker is modelled by
            // their average.
            float sample = (stereo[index] + stereo[index + 1]) / 2;
            // Each low-pass follows the slow part of the signal, which is then subtracted, and the
            // rest goes to the next stage. A constant input fades to nothing.
            for (float& low : lowPasses) sample -= low += (sample - low) * smoothing;
            sum += sample * sample;
        }
        notes->framePowers.push_back(sum / samplesPerFrame);
    }

private:
    using Sounds = std::set<std::pair<const AudioSource*, std::string>>;
    // Pairs the source with the clip name, so one clip on two sources is two sounds, and a source
    // that changes its clip counts as a new start.
    static Sounds Playing() {
        Sounds sounds;
        for (const AudioSource* source : SoundManager::Instance().GetNode()->GetAllInChildren<AudioSource>()) {
            if (source->IsPlaying()) sounds.emplace(source, source->clip.name);
        }
        return sounds;
    }

    Notes* notes = nullptr;
    Sounds stillPlaying;
    // The filter state carries over from frame to frame; a reset would add a jump at each
    // boundary.
    std::array<float, 2> lowPasses{};
    PROPERTIES(Component)
};

Listener::Notes ListenToHome() {
    // Declared before the world, so that it is destroyed after the listener that points to it.
    Listener::Notes notes;
    World world("HomeScene");
    Listener::Attach(notes);
    world.Run(60);
    return notes;
}

Listener::Notes ListenToLevel(Attempt attempt) {
    Listener::Notes notes;
    bool isAttached = false;
    attempt.watch = [&](World&) {
        // watch may be called many times, but a second listener would render the mixer's output
        // twice.
        if (!std::exchange(isAttached, true)) Listener::Attach(notes);
    };
    PlayLevel(attempt);
    return notes;
}

// Starts the sound the given number of times within one frame, then records 7 s, enough for the
// latest window measured below.
Listener::Notes ListenToSound(void (InGameSound::*play)(), int times = 1) {
    Listener::Notes notes;
    World world;
    Listener::Attach(notes);
    auto* sound = Node::Create("Sound")->Add<InGameSound>();
    for (; times > 0; --times) (sound->*play)();
    world.Run(7);
    return notes;
}

}   // namespace

// A fight is little but the guns and their hits, so each may make up about half of it.
TEST(LongMix, NoSoundDominatesABattleAndHomeIsNearlyAsLoud) {
    const float home = ListenToHome().Level();
    struct Case {
        Attempt attempt;
        float maxShare, maxGap;   // of all starts; dB
    };
    const Case cases[] = {{.attempt = {.level = 6}, .maxShare = 0.45f, .maxGap = 5},
                          {.attempt = {.level = 4, .firstWave = 7}, .maxShare = 0.6f, .maxGap = 5},
                          {.attempt = {.level = 8, .firstWave = 7}, .maxShare = 0.6f, .maxGap = 5.5f}};
    for (const auto& [attempt, maxShare, maxGap] : cases) {
        const Listener::Notes battle = ListenToLevel(attempt);
        const auto [name, share] = battle.Commonest();
        // Puts the measured values in the test report even when the test passes, which helps when
        // the limits are adjusted.
        RecordProperty("level" + std::to_string(attempt.level),
                       testing::PrintToString(std::tuple(name, share, battle.Level() - home)));
        EXPECT_LT(share, maxShare) << name << " in level " << attempt.level;
        // The gap is limited in both directions, so a battle may be neither much louder nor much
        // quieter than home.
        EXPECT_NEAR(battle.Level(), home, maxGap) << "level " << attempt.level;
    }
}

TEST(Mix, TheLastBlastIsTheLoudest) {
    const Listener::Notes boss = ListenToSound(&InGameSound::BossExplodeDead);
    const Listener::Notes miniboss = ListenToSound(&InGameSound::MiniBossDie);
    // The final explosions show 3.85 s and 2.5 s after these sounds start.
    EXPECT_GT(boss.Loudest(3.75f, 4), boss.Loudest(0, 3.5f) + 2);
    // The early range stops at 2.2 s because its last window runs on for 0.2 s and must not touch
    // the blast. 2 dB is about 1.6 times the power.
    EXPECT_GT(miniboss.Loudest(2.4f, 2.65f), miniboss.Loudest(0, 2.2f) + 2);
    // Even three part explosions at once must stay below the final one.
    EXPECT_GT(boss.Loudest(3.75f, 4), ListenToSound(&InGameSound::BossPartExplode, 3).Loudest(0, 3) + 2);
}
