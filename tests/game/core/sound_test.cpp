/*
 * Checks the sound manager and the two sound catalogues by looking at the audio sources below the
 * manager's node. Sounds start through the manager or a catalogue method, frames are advanced by
 * hand, and the tests then ask which source plays which clip and how loud. The scene is cleared
 * after each test, so the next one gets a new manager.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "game/core/in_game_sound.h"
#include "game/core/out_game_sound.h"
#include "harness/fresh_profile.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"

namespace {

struct SoundTest : testing::Test {
    ~SoundTest() override { Scene::Clear(); }

    // Runs whole frames at 60 per second, so 0.95 s is 57 frames.
    static void Run(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Scene::AdvanceFrame();
    }
    static std::vector<AudioSource*> Sources() {
        return SoundManager::Instance().GetNode()->GetAllInChildren<AudioSource>();
    }
    // Returns the first source that plays this clip, or null if there is none. Paused and stopped
    // sources do not count.
    static AudioSource* Playing(const AudioClip& clip) {
        for (AudioSource* source : Sources()) {
            if (source->clip == clip && source->IsPlaying()) return source;
        }
        return nullptr;
    }
    static float GroupVolume(SoundGroup group) { return Mixer::Instance().Volume(group); }

    // Must come before manager, because members are set up in this order and the manager has to
    // find fresh preferences.
    FreshProfile profile;
    SoundManager& manager = SoundManager::Instance();
};

}   // namespace

TEST_F(SoundTest, MutingSkipsEffectsButNotLoops) {
    manager.SetSoundState(false);
    // A muted effect gives null and does not even take a source, while a loop starts regardless,
    // so that it can be heard once sound is back.
    EXPECT_EQ(manager.PlaySound("button_click", 1, 1), nullptr);
    EXPECT_TRUE(Sources().empty());
    EXPECT_TRUE(manager.PlayLoopSound("ship_engine", 1)->IsPlaying());

    manager.MuteSound(true);   // a popup closes
    // Ending a temporary mute must not override the player's own setting, which is still off.
    EXPECT_EQ(GroupVolume(SoundGroup::Effects), -80);
    manager.SetMusicState(false);
    Scene::Clear();
    // Clearing the scene destroyed the old manager, so the fixture's reference is no longer
    // usable. The new manager has to read both settings from the preferences.
    SoundManager& next = SoundManager::Instance();
    EXPECT_FALSE(next.SoundOn() || next.MusicOn());
    EXPECT_EQ(GroupVolume(SoundGroup::Music), -80);

    next.SetSoundState(true);
    next.SetMusicState(true);
    EXPECT_EQ(GroupVolume(SoundGroup::Effects), 0);
    // Silences the group for a while; false means silent here. The stored setting stays 1, so true
    // brings the sound back.
    next.MuteSound(false);
    EXPECT_EQ(GroupVolume(SoundGroup::Effects), -80);
    EXPECT_EQ(Preferences::Get("SoundOn", 0), 1);
    next.MuteSound(true);
    EXPECT_EQ(GroupVolume(SoundGroup::Effects), 0);
}

TEST_F(SoundTest, SourcesAreReused) {
    for (int round = 0; round < 3; ++round) {
        // Four shots overlap and need four sources. They have ended after 2 s, so later rounds
        // must reuse them instead of reaching twelve.
        for (int shot = 0; shot < 4; ++shot) manager.PlaySound("enemy_shoot", 1, 1);
        Run(2);
    }
    EXPECT_EQ(Sources().size(), 4u);
}

TEST_F(SoundTest, OneMusicTrackAtATime) {
    manager.PlayMusic("trackHome", 0.4f, 1, true);
    // Asking for the track that already plays changes nothing, not even the volume.
    manager.PlayMusic("trackHome", 0.9f, 1, true);
    EXPECT_FLOAT_EQ(Playing("trackHome")->Volume(), 0.4f);
    manager.PlayMusic("soundtrack_boss", 0.6f, 1, true);
    EXPECT_FALSE(Playing("trackHome"));
    EXPECT_TRUE(Playing("soundtrack_boss"));
    manager.StopAllEffectSound();
    EXPECT_TRUE(Playing("soundtrack_boss"));
    manager.StopMusic("soundtrack_boss");
    EXPECT_FALSE(Playing("soundtrack_boss"));
    EXPECT_EQ(Sources().size(), 1u);
}

TEST_F(SoundTest, LoopsAreUniqueAndPausable) {
    AudioSource* warning = manager.PlayLoopSound("boss_warning", 6);
    // The requested volume of 6 is limited to 1.
    EXPECT_EQ(warning->Volume(), 1);
    // A loop that already plays is not started twice: the result is null, but the new volume is
    // applied to the running source.
    EXPECT_EQ(manager.PlayLoopSound("boss_warning", 0.5f), nullptr);
    EXPECT_EQ(warning->Volume(), 0.5f);

    manager.MuteLoopSound();
    EXPECT_FALSE(Playing("boss_warning"));
    manager.PlaySound("button_click", 1, 1);
    EXPECT_EQ(Sources().size(), 2u);   // a paused loop keeps its source
    manager.UnMuteLoopSound();
    EXPECT_EQ(Playing("boss_warning"), warning);

    // Stopping a loop that does not play must not disturb the others.
    manager.StopLoopSound("ship_engine");   // not playing
    manager.StopLoopSound("boss_warning");
    EXPECT_FALSE(Playing("boss_warning"));
    // The source of the stopped loop is free again and is taken for the next one.
    EXPECT_EQ(manager.PlayLoopSound("laser", 1), warning);
    manager.StopAllSoundAndMusic();
    EXPECT_FALSE(Playing("laser"));
}

TEST_F(SoundTest, MusicFadesInGameTime) {
    manager.PlayMusic("trackHome", 0.4f, 1, true);
    AudioSource* source = Playing("trackHome");
    manager.FadeOutMusic("trackHome", 2, "soundtrack_boss");
    Run(0.9f);
    EXPECT_NEAR(source->Volume(), 0.2f, 0.01f);
    // With the time scale at 0 frames still run but game time stands still, and the fade must
    // stand still with it.
    Time::SetScale(0);
    Run(1);
    EXPECT_NEAR(source->Volume(), 0.2f, 0.01f);
    Time::SetScale(1);
    // This makes 1.85 s of game time in a 2 s fade, so the track is almost silent but has not
    // ended. The next 0.2 s end it and start the follow-up at full volume.
    Run(0.95f);
    EXPECT_LE(source->Volume(), 0.02f);
    EXPECT_TRUE(Playing("trackHome"));
    Run(0.2f);
    EXPECT_FALSE(Playing("trackHome"));
    EXPECT_EQ(Playing("soundtrack_boss")->Volume(), 1);

    manager.FadeInMusic("trackHome", 1);
    Run(0.5f);
    EXPECT_NEAR(Playing("trackHome")->Volume(), 0.475f, 0.02f);
    Run(0.6f);
    EXPECT_EQ(Playing("trackHome")->Volume(), 1);
}

// Battle music may start on a source that is still fading.
TEST_F(SoundTest, FadeDoesNotAffectNextTrack) {
    manager.FadeInMusic("trackHome", 1);
    Run(0.2f);
    manager.PlayMusic("soundTracks", 0.7f, 1, true);
    // Longer than the fade, so a fade left running would have changed the volume by now.
    Run(2);
    EXPECT_FLOAT_EQ(Playing("soundTracks")->Volume(), 0.7f);
    manager.FadeOutMusic("soundTracks", 0.9f);
    Run(0.2f);
    manager.PlayMusic("trackHome", 0.4f, 1, true);
    Run(2);
    EXPECT_FLOAT_EQ(Playing("trackHome")->Volume(), 0.4f);
}

TEST_F(SoundTest, FadedLoopReleasesSource) {
    manager.PlayLoopSound("laser", 1);
    manager.FadeOutLoopSound("laser", 0.5f, "ship_engine");
    Run(1);
    EXPECT_FALSE(Playing("laser"));
    EXPECT_TRUE(Playing("ship_engine"));
    // The follow-up loop takes over the source that the faded one released.
    EXPECT_EQ(Sources().size(), 1u);
}

// Both catalogues have default clips. The magnet, enemy charge and fast asteroid are silent on purpose.
TEST_F(SoundTest, CatalogueClipsExist) {
    struct Checker : FieldVisitor {
        void Visit(const char* name, void* value, const ValueType& kind) override {
            // The address of the type descriptor identifies the property's type. The cast below is
            // valid only after this check.
            if (&kind != &ValueTypeOf<AudioClip>() || silent.contains(name)) return;
            ++count;
            EXPECT_TRUE(static_cast<AudioClip*>(value)->Exists()) << name;
        }
        const std::set<std::string> silent{"item_effect_magnet", "enemy_charge", "fastAsteroidClip"};
        int count = 0;
    } checker;
    Node::Create("Battle")->Add<InGameSound>()->VisitProperties(checker);
    Node::Create("Menu")->Add<OutGameSound>()->VisitProperties(checker);
    // Guards against a visitor that finds no clips and so has nothing to fail on.
    EXPECT_GT(checker.count, 80);
}

// Calls each method by name, as animation events and buttons do. A missing clip would otherwise go unnoticed.
TEST_F(SoundTest, CatalogueMethodsPlaySound) {
    const std::set<std::string_view> silent{"MagnetEffect", "EnemyCharge", "FastAsteroid"};
    // Methods get true as their argument unless listed here; GetItemSound needs the name of an
    // item.
    const std::map<std::string_view, Json> arguments{{"GetItemSound", "shield"}};
    int count = 0;
    SoundCatalogue* catalogues[] = {Node::Create("Battle")->Add<InGameSound>(),
                                    Node::Create("Menu")->Add<OutGameSound>()};
    for (SoundCatalogue* catalogue : catalogues) {
        std::vector<std::string_view> methods;
        catalogue->ListMethods(methods);
        for (std::string_view method : methods) {
            // Methods that stop or fade something start no sound of their own to count.
            if (silent.contains(method) || method.find("Stop") != method.npos || method.starts_with("Fade")) {
                continue;
            }
            // Leaves time between calls, since some sounds limit how often they may start.
            Run(0.2f);
            // Silences the previous method's sound, so that exactly one playing source can be
            // expected.
            manager.StopAllSoundAndMusic();
            catalogue->Call(method, arguments.contains(method) ? arguments.at(method) : Json(true));
            EXPECT_EQ(std::ranges::count_if(Sources(), &AudioSource::IsPlaying), 1) << method;
            ++count;
        }
    }
    EXPECT_GT(count, 70);
}

TEST_F(SoundTest, BattleSounds) {
    Node::Create("Battle")->Add<InGameSound>();
    InGameSound& sounds = *InGameSound::Instance();
    // Compared at the end, so a call that merely logs an error fails the test as well.
    int errors = ErrorCount();

    // Item names are case sensitive, and an unknown one is silent.
    sounds.GetItemSound("Gold");
    EXPECT_TRUE(Sources().empty());
    sounds.GetItemSound("gold");
    EXPECT_TRUE(Playing("get_item_gold"));

    sounds.PlayAmbienceWind();
    // With true the wind goes on beside the engine; with false, below, the wind stops.
    sounds.PlayShipEngine(0.3f, true);
    EXPECT_TRUE(Playing("ambience_winds"));
    sounds.PlayShipEngine(1, false);
    EXPECT_FALSE(Playing("ambience_winds"));
    EXPECT_EQ(Playing("ship_engine")->Volume(), 1);

    sounds.PlaySoundTrack();
    EXPECT_FLOAT_EQ(Playing("soundTracks")->Volume(), 0.7f);
    EXPECT_TRUE(sounds.Call("BossRoar"));   // as animation events do
    EXPECT_TRUE(sounds.Call("BossLaser", true));
    EXPECT_TRUE(Playing("boss_roar") && Playing("boss_laser"));

    // The hit sound is limited to ten plays per second.
    auto hit = [&] {
        // Ends the previous hit first, or it would be mistaken for a new one.
        manager.StopSound("miniboss_get_hit");
        sounds.MiniBossGetHit();
        return Playing("miniboss_get_hit") != nullptr;
    };
    Run(0.2f);
    EXPECT_TRUE(hit());
    Run(0.05f);
    EXPECT_FALSE(hit());
    // 0.12 s after the hit that played, past the limit of 0.1 s. The refused hit in between must
    // not restart the wait.
    Run(0.07f);
    EXPECT_TRUE(hit());
    EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(SoundTest, FirstMenuCatalogueWins) {
    EXPECT_EQ(OutGameSound::Instance(), nullptr);
    auto* first = Node::Create("Sounds")->Add<OutGameSound>();
    // The reference turns false once the node is destroyed, which a plain pointer could not show.
    Ref<Node> second = Node::Create("Sounds");
    second->Add<OutGameSound>();
    EXPECT_EQ(OutGameSound::Instance(), first);
    Run(0.1f);
    EXPECT_FALSE(second);
    first->PlaySoundTrackHome();
    first->FadeOutBgMusicsHome();
    Run(1.2f);
    EXPECT_FALSE(Playing("trackHome"));
}
