/*
 * Runs the audio system on a small sound table of its own, written to the temporary folder, and
 * drives it by named events, scene changes and direct calls. The fixture writes the table, points
 * the definitions at it, builds the system and then announces a scene, in that order. The tests
 * find the sources by paths of group, container and clip, and move time on with Frame::Step.
 */
#include "app/audio_system.h"

#include <fstream>

#include "app/audio_players.h"
#include "engine/assets.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "engine/templates.h"
#include "engine/ui/button.h"

namespace {

// Several containers share the clip OnHeal, so tests tell them apart by container and not by clip.
// Round and Line play their clips in order; Line has a looping clip in the middle. City belongs to
// scene 5, the one the fixture announces.
constexpr auto sounds = R"({"type": "AudioMaster", "audioGroups": [
    {"name": "SoundEffects", "volume": 1, "audioContainers": [
        {"eventName": "Heal", "volume": 1, "subscribedEvents": ["OnHeal"],
         "audioSfxs": [{"clip": "OnHeal", "volume": 1}]},
        {"eventName": "Click", "volume": 1, "subscribedEvents": ["OnButtonPressed"],
         "audioSfxs": [{"clip": "OnHeal", "volume": 1}]},
        {"eventName": "Round", "volume": 1, "playInSequence": true, "repeats": true, "subscribedEvents": ["OnRound"],
         "audioSfxs": [{"clip": "OnHeal"}, {"clip": "OnBuild"}]},
        {"eventName": "Coin", "volume": 1, "climbs": true, "subscribedEvents": ["OnCoin"],
         "audioSfxs": [{"clip": "OnCoinReached"}]},
        {"eventName": "Line", "volume": 1, "playInSequence": true, "subscribedEvents": ["OnLine"],
         "audioSfxs": [{"clip": "OnHeal", "volume": 1}, {"clip": "PrizeGlow", "volume": 1, "loop": true},
                       {"clip": "OnBuild", "volume": 1}]}
    ]},
    {"name": "Music", "volume": 1, "audioContainers": [
        {"eventName": "City", "volume": 0.8, "playOnAwake": true, "sceneIndex": 5, "goesOn": true,
         "audioSfxs": [{"clip": "city", "volume": 0.5, "loop": true}]}
    ]}
]})";

class AudioSystemTest : public testing::Test {
protected:
    AudioSystemTest() {
        Preferences::Open({});
        // The unnamed stream closes at the end of this statement, so the table is complete on disk
        // before the system asks for it.
        std::ofstream(folder + "AudioMaster.json") << sounds;
        Definitions::SetRoot(folder);
        system = Object::Build({{"name", "Audio"}, {"AudioSystem", {{"audioMaster", "AudioMaster"}}}}, nullptr);
        // Raised after the system exists, so that it can hear it. City's music is therefore
        // playing when a test begins.
        Scenes::OnLoaded.Raise({"City", 5});
    }
    ~AudioSystemTest() override {
        Frame::End();
        // The root is shared by the whole process and has to point at the real data again for
        // later tests.
        Definitions::SetRoot(AssetFolder() / "data");
    }

    void ChangeScene(int index) {
        Scenes::OnUnloaded.Raise({});
        Scenes::OnLoaded.Raise({"", index});
        Frame::Step(0.01f);
    }
    // Counts the playing sources below a path. A path that doesn't exist also gives 0, so a test
    // that cares about the difference asks Find or ChildCount.
    int Playing(std::string_view path) const {
        auto* place = system->Find(path);
        int count = 0;
        for (auto* source : place ? place->GetAllInChildren<AudioSource>() : std::vector<AudioSource*>())
            count += source->IsPlaying();
        return count;
    }

    const std::string folder = testing::TempDir();
    Object* system;
};

TEST_F(AudioSystemTest, SoundsLayerAndEnd) {
    AudioSystem::TriggerEvent("OnHeal");
    AudioSystem::TriggerEvent("OnHeal");
    // An event that no container subscribes to changes nothing: the count below is still that of
    // the two before.
    AudioSystem::TriggerEvent("NoSuchSound");
    EXPECT_EQ(Playing("SoundEffects/Heal"), 2);
    Frame::Step(2);
    Frame::Step(0.01f);
    EXPECT_EQ(Playing("SoundEffects/Heal"), 0);
    EXPECT_EQ(system->Find("SoundEffects/Heal")->ChildCount(), 1) << "the copy is gone";

    ChangeScene(4);
    // After the scene change the container has no object until its event is triggered again.
    EXPECT_FALSE(system->Find("SoundEffects/Heal"));
    AudioSystem::TriggerEvent("OnHeal");
    EXPECT_EQ(Playing("SoundEffects/Heal"), 1);
}

TEST_F(AudioSystemTest, EveryClickIsHeardOnce) {
    auto& button = Object::Build({{"name", "Button"}, {"RectTransform", Json::object()}}, nullptr)->Add<Button>();
    // The five seconds come first, so that the sound of the previous click has ended and isn't
    // counted again.
    auto heard = [&] {
        Frame::Step(5);
        button.Click();
        return std::pair(Playing("SoundEffects/Click"), Playing("SoundEffects/Heal"));
    };
    EXPECT_EQ(heard(), std::pair(1, 0));
    button.sound = "OnHeal";
    EXPECT_EQ(heard(), std::pair(0, 1));
    button.sound = "";
    // Here the sound comes from a listener of the click, and must be heard once with no click
    // sound beside it.
    button.OnClick.Add(&button, [] { AudioSystem::TriggerEvent("OnHeal"); });
    EXPECT_EQ(heard(), std::pair(0, 1));
}

TEST_F(AudioSystemTest, ALoopKeepsItsPlaceInALine) {
    AudioSystem::TriggerEvent("OnLine");
    auto playing = [&](const char* clip) { return Playing("SoundEffects/Line/" + std::string(clip)); };
    EXPECT_TRUE(playing("OnHeal") && !playing("PrizeGlow"));
    // Long enough for the first clip to end. The second one loops, so OnBuild doesn't get its turn
    // until the line is stopped.
    for (int i = 0; i < 20; i++) Frame::Step(1);
    EXPECT_TRUE(!playing("OnHeal") && playing("PrizeGlow") && !playing("OnBuild"));
    AudioSystem::Stop("SoundEffects/Line");
    Frame::Step(1);
    EXPECT_EQ(Playing("SoundEffects/Line"), 0);
}

TEST_F(AudioSystemTest, ALineThatRepeatsBeginsAnew) {
    AudioSystem::TriggerEvent("OnRound");
    int rounds = 0;
    for (int i = 0, was = 0; i < 200; i++, Frame::Step(0.1f)) {
        int is = Playing("SoundEffects/Round/OnHeal");
        // Counts only the change from silent to playing. The first start is seen at i = 0, before
        // time moves, so more than 2 means at least two repeats within 20 seconds.
        rounds += is > was;
        was = is;
    }
    EXPECT_GT(rounds, 2);
}

TEST_F(AudioSystemTest, ALongCountClimbsAndComesDownAgain) {
    std::vector<float> notes;
    for (int i = 0; i < 30; i++, Frame::Step(0.3f)) {
        AudioSystem::TriggerEvent("OnCoin");
        notes.push_back(AudioSystem::GetAllAudioSources("SoundEffects/Coin")[0]->pitch);
    }
    for (size_t i = 1; i < notes.size(); i++) EXPECT_NE(notes[i], notes[i - 1]) << "the same note twice, at " << i;
    EXPECT_LT(*std::max_element(notes.begin(), notes.end()), 3);
    // With the last 0.3 of the loop this makes a pause of 1.3 seconds, after which the count
    // begins at its first note again.
    Frame::Step(1);
    AudioSystem::TriggerEvent("OnCoin");
    EXPECT_EQ(AudioSystem::GetAllAudioSources("SoundEffects/Coin")[0]->pitch, notes[0]);
}

TEST_F(AudioSystemTest, MusicBelongsToItsScene) {
    EXPECT_EQ(Playing("Music/City"), 1);
    ChangeScene(1);
    EXPECT_EQ(Playing("Music"), 0);
    ChangeScene(5);
    EXPECT_EQ(Playing("Music/City"), 1);
    Frame::Step(7);
    float place = system->Find("Music/City")->GetInChildren<AudioSource>()->Position();
    ChangeScene(5);
    // Music that began anew would stand near 0.01, the one step taken by ChangeScene.
    EXPECT_GE(system->Find("Music/City")->GetInChildren<AudioSource>()->Position(), place) << "it goes on";
    AudioSystem::Stop("Music");
    AudioSystem::Stop("Music/Nowhere");
    EXPECT_EQ(Playing("Music"), 0);
}

TEST_F(AudioSystemTest, VolumesMultiplyDownTheTree) {
    auto heard = [&] {
        Frame::Step(0.01f);
        return system->Find("Music/City")->GetInChildren<AudioSource>()->volume;
    };
    // Group 1 times container 0.8 times clip 0.5 gives 0.4. The player's 0.5 halves that to 0.2,
    // and 1.5 is cut to 1, which brings back 0.4.
    EXPECT_FLOAT_EQ(heard(), 0.4f);
    AudioSystem::ChangeBGMVolumen(0.5f);
    EXPECT_FLOAT_EQ(heard(), 0.2f);
    AudioSystem::ChangeBGMVolumen(1.5f);
    EXPECT_FLOAT_EQ(AudioSystem::CurrentBGMVolume(), 1);
    EXPECT_FLOAT_EQ(heard(), 0.4f);
}

TEST_F(AudioSystemTest, DirectSoundsTakeTurns) {
    AudioSystem::ChangeSFXVolumen(0.5f);
    AudioClip heal("OnHeal");
    auto* first = AudioSystem::Play(heal, 0.4f, 2, false);
    EXPECT_FLOAT_EQ(first->volume, 0.2f);
    // Nine calls take other sources and the one after them returns to the first. No frame passes
    // in between, so the first is taken again without having had time to end.
    for (int i = 0; i < 9; i++) EXPECT_NE(AudioSystem::Play(heal, 1, 1, false), first);
    EXPECT_EQ(AudioSystem::Play(heal, 1, 1, false), first);
}
} // namespace
