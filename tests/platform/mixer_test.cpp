/*
 * Tests the mixer by rendering sound into buffers and measuring peaks, loudness and sample steps.
 * Without a device the rendered length serves as the clock, so minutes of sound need no real
 * waiting. Buffers are interleaved stereo: rendering n frames gives 2n samples. Tests with an
 * AudioDevice choose the SDL driver through the environment before creating it, then either call
 * Advance or wait for the device thread. Corrupt and missing files are covered at the end.
 */
#include "platform/audio/mixer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "harness/fresh_profile.h"
#include "platform/audio/audio_device.h"
#include "platform/audio/music_stream.h"
#include "platform/audio/ogg_file.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/io/resources.h"

namespace {

// Full scale is 1. A result of exactly 0 means that each sample is zero, which the silence checks
// rely on.
float Peak(const std::vector<float>& samples) {
    float peak = 0;
    for (float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

// Loudness in dB of each 200 ms window, high-pass filtered like a phone speaker.
std::vector<float> WindowLoudness(const std::vector<float>& samples) {
    // Counts the samples of both channels: 2 * 44,100 / 5 = 17,640. An incomplete last window is
    // dropped.
    constexpr size_t length = 2 * sampleRate / 5;
    constexpr float coefficient = 0.965f;   // one-pole high-pass at 250 Hz
    std::vector<float> levels;
    // The filter keeps separate state for left and right, chosen by `index % 2`, while the energy
    // is summed over both.
    float before[2] = {}, high[2] = {}, energy = 0;
    for (size_t index = 0; index < samples.size(); ++index) {
        float& filtered = high[index % 2];
        // std::exchange hands back the channel's previous sample and stores the current one for
        // the next round.
        filtered = coefficient * (filtered + samples[index] - std::exchange(before[index % 2], samples[index]));
        energy += filtered * filtered;
        // The small constant puts silence at -120 dB, where the logarithm of zero would be minus
        // infinity.
        if ((index + 1) % length == 0) levels.push_back(10 * std::log10(std::exchange(energy, 0.0f) / length + 1e-12f));
    }
    return levels;
}

// Needs at least one full window, since the maximum of an empty range is undefined. The 0.2 second
// measurement further down gives exactly one.
float Loudest(const std::vector<float>& samples) { return std::ranges::max(WindowLoudness(samples)); }

const std::vector<std::string> battleSounds = {"enemy_shoot",       "enemy_die",
                                               "elite_shoot",       "enemy_dive",
                                               "get_item_gold",     "miniboss_shoot_small",
                                               "miniboss_die",      "boss_bullet_medium",
                                               "boss_part_explode", "fizard_missile",
                                               "cryOIce",           "tempest_lightning",
                                               "rocket_launch"};

// Renders ten seconds of music with forty random effects.
std::vector<float> RenderBattle(Mixer& mixer) {
    // A fixed seed keeps the choice of effects the same from run to run.
    Random random(7);
    mixer.Play(SoundGroup::Music, "soundTracks", {.volume = 0.7f, .loop = true});
    std::vector<float> all;
    for (int event = 0; event < 40; ++event) {
        mixer.Play(SoundGroup::Effects, random.Pick(battleSounds), {.volume = 0.7f});
        std::vector<float> part = mixer.Render(sampleRate / 4);
        all.insert(all.end(), part.begin(), part.end());
    }
    return all;
}

}   // namespace

TEST(Mixer, FortySoundsDoNotClip) {
    Mixer mixer;
    Random random(3);
    mixer.Play(SoundGroup::Music, "soundTracks", {.volume = 0.7f, .loop = true});
    // Gets the music well under way before all forty effects start at the same moment.
    mixer.Render(4 * sampleRate);
    for (int count = 0; count < 40; ++count) mixer.Play(SoundGroup::Effects, random.Pick(battleSounds), {});
    std::vector<float> samples = mixer.Render(2 * sampleRate);
    // Without this lower bound, a mixer that turned everything down would pass.
    EXPECT_GT(Peak(samples), 0.7f);
    EXPECT_LE(Peak(samples), 1);
    // A limiter that merely flattened the peaks just below 1 would leave many samples up here.
    auto nearClipping = std::ranges::count_if(samples, [](float sample) { return std::abs(sample) > 0.9f; });
    EXPECT_LT(nearClipping, 50);   // of 176,400
}

// Ten coins in one frame play the same waveform in phase, which would add 20 dB.
TEST(Mixer, IdenticalSoundsAreAttenuated) {
    auto loudness = [](int count) {
        Mixer mixer;
        for (int coin = 0; coin < count; ++coin) mixer.Play(SoundGroup::Effects, "button_click", {});
        return Loudest(mixer.Render(sampleRate));
    };
    float one = loudness(1), ten = loudness(10);
    // Ten must be clearly louder than one, yet stay at least 10 dB below their plain sum.
    EXPECT_GT(ten, one + 3);
    EXPECT_LT(ten, one + 10);
}

TEST(Mixer, KeySoundsStandOut) {
    Mixer full;
    std::vector<float> levels = WindowLoudness(RenderBattle(full));
    std::ranges::sort(levels);
    // Ten seconds make 50 windows, so this is number 45 in rising order, which at most four
    // exceed. A single spike cannot shift it as it would the maximum.
    float typical = levels[levels.size() * 9 / 10];
    for (const char* name : {"boss_warning", "ship_explode", "boss_explode_dead"}) {
        Mixer alone;
        alone.Play(SoundGroup::Effects, name, {});
        // 6 dB is about twice the amplitude.
        EXPECT_GT(Loudest(alone.Render(6 * sampleRate)), typical + 6) << name;
    }
}

// The sample step at the loop point is no larger than elsewhere, and the second pass repeats the first.
TEST(Mixer, LoopsAreSeamless) {
    auto check = [&](SoundGroup group, const std::string& folder, const std::string& name) {
        SCOPED_TRACE(name);
        OggFile file(FindResource(folder + name + ".ogg"));
        // Loop points are in frames, as is the length given to Render, so `end + loopLength`
        // covers the sound up to the loop's end and exactly one more pass.
        const size_t start = file.LoopStart(), end = file.LoopEnd(), loopLength = end - start;
        Mixer mixer;
        mixer.Play(group, name, {.volume = 0.5f, .loop = true});
        std::vector<float> samples = mixer.Render(end + loopLength), left;
        // Keeps the even samples, which are the left channel, so that an index into `left` is a
        // frame position.
        for (size_t index = 0; index < samples.size(); index += 2) left.push_back(samples[index]);

        auto largestStep = [&](size_t from, size_t to) {
            float largest = 0;
            // Reads one sample beyond `at`, so `to` must be less than the size of `left`.
            for (size_t at = from; at < to; ++at) largest = std::max(largest, std::abs(left[at + 1] - left[at]));
            return largest;
        };
        // Compares the eight steps around the seam with those inside the loop, staying 8 frames
        // away from its ends so that the seam is not measured against itself.
        EXPECT_LE(largestStep(end - 4, end + 4), 1.3f * largestStep(start + 8, end - 8));
        // Compares with the samples one loop length later, which run exactly to the end of `left`.
        // The first four frames after the loop point are left out.
        EXPECT_TRUE(std::equal(left.begin() + start + 4, left.begin() + end, left.begin() + start + 4 + loopLength));
    };
    for (const char* name :
         {"ambience_winds", "boss_bullet_small", "boss_laser", "boss_warning", "elite_charge", "laser", "elite_dive",
          "elite_laser", "item_effect_overload", "redtailLaser", "ship_engine"}) {
        check(SoundGroup::Effects, "Sounds/", name);
    }
    check(SoundGroup::Music, "Music/", "soundtrack_victory");
}

TEST(Mixer, VolumeFadeAndPause) {
    Mixer mixer;
    // Measuring renders, and so moves the sound and its fades on by the same time.
    auto loudness = [&](float seconds) { return Loudest(mixer.Render(static_cast<size_t>(seconds * sampleRate))); };
    auto engine = mixer.Play(SoundGroup::Effects, "ship_engine", {.volume = 1, .loop = true});
    float full = loudness(1);
    engine->SetVolume(6);   // clamped to 1
    EXPECT_NEAR(loudness(1), full, 0.5f);

    // Falling evenly from 1 to 0.1, the gain is 0.55 after half a second and about 0.46 in the
    // middle of the next 200 ms, or 6.7 dB down. A fade even in decibels would be 12 dB down there
    // and fail.
    engine->SetVolume(0.1f, 1);
    mixer.Render(sampleRate / 2);
    EXPECT_NEAR(loudness(0.2f), full - 6, 2.5f);
    // Brings the time to 1.2 seconds, past the end of the fade; a gain of 0.1 is 20 dB down.
    mixer.Render(sampleRate / 2);
    EXPECT_NEAR(loudness(1), full - 20, 0.5f);
    engine->SetVolume(1);

    engine->Pause();
    // Leaves 100 ms for the sound to die away before exact silence is required, as do the other
    // short renders below.
    mixer.Render(sampleRate / 10);
    EXPECT_EQ(Peak(mixer.Render(sampleRate)), 0);
    EXPECT_TRUE(engine->IsActive());
    engine->Resume();
    EXPECT_NEAR(loudness(1), full, 0.5f);

    // Group volumes are in decibels, with 0 for unchanged, unlike the linear factor of a single
    // sound. The engine is an effect, so muting the music must not touch it.
    mixer.SetVolume(SoundGroup::Music, -80);
    EXPECT_NEAR(loudness(1), full, 0.5f);
    // -80 dB alone would leave a ten-thousandth of the signal, but the check below demands exact
    // zeros.
    mixer.SetVolume(SoundGroup::Effects, -80);
    mixer.Render(sampleRate / 10);
    EXPECT_EQ(Peak(mixer.Render(sampleRate)), 0);
    mixer.SetVolume(SoundGroup::Effects, 0);
    EXPECT_NEAR(loudness(1), full, 0.5f);

    engine->Stop();
    EXPECT_FALSE(engine->IsActive());
    mixer.Render(sampleRate / 10);
    EXPECT_EQ(Peak(mixer.Render(sampleRate)), 0);
}

// As when the player minimises the game for five minutes.
TEST(Mixer, MusicStandsStillWhileInaudible) {
    Mixer mixer;
    auto music = mixer.Play(SoundGroup::Music, "soundTracks", {});
    auto effect = mixer.Play(SoundGroup::Effects, "button_click", {});
    mixer.SetAudible(false);
    mixer.Render(sampleRate);
    for (int part = 0; part < 30; ++part) ASSERT_EQ(Peak(mixer.Render(10 * sampleRate)), 0);
    // The effect runs out unheard, whereas the music, which is not looped either, has to keep its
    // place.
    EXPECT_FALSE(effect->IsActive());
    EXPECT_TRUE(music->IsActive());
    mixer.SetAudible(true);
    EXPECT_GT(Peak(mixer.Render(2 * sampleRate)), 0.1f);
}

TEST(Mixer, PitchChangesLength) {
    for (float pitch : {0.5f, 1.0f, 2.0f}) {
        Mixer mixer;
        auto sound = mixer.Play(SoundGroup::Effects, "boss_roar", {.pitch = pitch});
        float seconds = 0;
        // Advances in steps of 10 ms, which at pitch 2 stand for 20 ms of the file and so stay
        // within the tolerance of 0.03.
        for (; sound->IsActive(); seconds += 0.01f) mixer.Render(sampleRate / 100);
        EXPECT_NEAR(seconds * pitch,
                    static_cast<float>(OggFile(FindResource("Sounds/boss_roar.ogg")).Length()) / sampleRate, 0.03f);
    }
}

TEST(Mixer, SoundsEndWithoutDevice) {
    // No driver has this name, so no device asks for sound and only Advance can bring the sounds
    // to their end.
    setenv("SDL_AUDIODRIVER", "none such", 1);
    Mixer mixer;
    AudioDevice device(mixer);
    auto click = mixer.Play(SoundGroup::Effects, "button_click", {});
    auto defeat = mixer.Play(SoundGroup::Music, "soundtrack_defeat", {});
    auto home = mixer.Play(SoundGroup::Music, "trackHome", {.loop = true});
    EXPECT_TRUE(click->IsActive());
    for (int frame = 0; frame < 60; ++frame) mixer.Advance(1 / 60.0f);
    EXPECT_FALSE(click->IsActive());
    EXPECT_TRUE(defeat->IsActive());
    // Twenty more seconds outlast the defeat music, while the looped track must go on.
    for (int frame = 0; frame < 60 * 20; ++frame) mixer.Advance(1 / 60.0f);
    EXPECT_FALSE(defeat->IsActive());
    EXPECT_TRUE(home->IsActive());
}

// The audio, decoder and game threads all use the same sounds.
TEST(Mixer, DeviceThreadPlaysSounds) {
    // SDL's dummy driver takes sound without any hardware.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Mixer mixer;
    AudioDevice device(mixer);
    std::vector<std::shared_ptr<Playback>> sounds;
    for (int count = 0; count < 30; ++count) {
        // Stopped at once, so that the music may be dropped while another thread is still working
        // on it.
        mixer.Play(SoundGroup::Music, "trackHome", {.loop = true})->Stop();
        sounds.push_back(mixer.Play(SoundGroup::Effects, "button_click", {}));
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        mixer.Advance(0.005f);
    }
    auto playing = [&] { return std::ranges::any_of(sounds, [](auto& sound) { return sound->IsActive(); }); };
    // Waits 5 seconds at most. Advance is no longer called, so the device has to finish the sounds
    // by itself.
    for (int wait = 0; wait < 500 && playing(); ++wait) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(playing());
}

// Xlib ends the program like this when the display goes away.
TEST(AudioDeviceDeathTest, PlaysWhileTheProgramEnds) {
    // Runs the child as a newly started process and not as a bare fork, which would copy only the
    // calling thread.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto exitWhilePlaying = [] {
        // Exit handlers run in reverse order, so this one, registered first, holds the process
        // open after later ones and gives the audio thread time to touch whatever they destroyed.
        std::atexit([] { std::this_thread::sleep_for(std::chrono::milliseconds(100)); });   // called last
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        AudioDevice device(Mixer::Instance());
        for (int count = 0; count < 30; ++count)
            Mixer::Instance().Play(SoundGroup::Effects, "button_click", {.loop = true});
        // std::exit does not unwind the stack, so `device` is not destroyed and can go on playing
        // during the exit. The code 7 tells a proper end from a crash.
        std::exit(7);
    };
    EXPECT_EXIT(exitWhilePlaying(), testing::ExitedWithCode(7), "");
}

TEST(Mixer, MissingSoundIsLoggedOnce) {
    Mixer mixer;
    // The count covers the whole process, so only the difference matters.
    int before = ErrorCount();
    for (int count = 0; count < 3; ++count) {
        // A failed Play still returns an object that can be asked whether it is active.
        EXPECT_FALSE(mixer.Play(SoundGroup::Effects, "no such sound", {.loop = true})->IsActive());
    }
    EXPECT_EQ(ErrorCount(), before + 1);
    EXPECT_NE(LastError().find("Sounds/no such sound.ogg"), std::string::npos);
}

TEST(Mixer, RejectsCorruptFiles) {
    FreshProfile profile;
    std::filesystem::path path = profile.folder + "/broken.ogg";
    std::ifstream sound(FindResource("Sounds/boss_roar.ogg"), std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(sound), {});
    // Nothing at all, plain text, a file cut short, and one without its beginning, where the Ogg
    // headers stand. The sound must be longer than 5,000 bytes, or substr itself would throw.
    for (const std::string& content :
         {std::string(), std::string("no sound"), bytes.substr(0, 2000), bytes.substr(5000)}) {
        // The temporary stream closes at the end of this statement, so the content is on disk
        // before it is read.
        std::ofstream(path, std::ios::binary) << content;
        EXPECT_THROW(SoundEffect{path}, std::runtime_error) << content.size();
        // Unlike SoundEffect, a stream does not throw: it yields no samples and keeps the message
        // for Error().
        MusicStream stream(path, true);
        stream.DecodeAhead();
        StereoSample sample;
        EXPECT_EQ(stream.Read(&sample, 1), 0);
        EXPECT_FALSE(stream.Error().empty());
    }
}
