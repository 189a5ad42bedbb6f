/*
 * Checks sound from the file to the device: reading clips without a gap, playing them through a
 * device that can vanish, and the play times that the game sees. The clips are made on the spot as
 * Ogg Vorbis files. The speaker's tests run in real time on the library's own thread and so wait
 * for a result, while the audio source's tests step the game's clock by hand.
 */
#include <fstream>
#include <mutex>
#include <thread>

#include <gtest/gtest.h>
#include <sndfile.hh>

#include "engine/frame.h"
#include "engine/scenes.h"
#include "engine/sound/audio_source.h"
#include "engine/sound/sound_file.h"
#include "engine/sound/speaker.h"

namespace {

// A rising tone as a file of its own.
AudioClip MakeClip(const char* name, float seconds, int channels = 1) {
    auto path = testing::TempDir() + "gelmark_" + name;
    SndfileHandle file(path + ".ogg", SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, channels, 44100);
    // Samples of all channels stand side by side: 0.1 s in stereo is 4410 frames and 8820 samples,
    // while writef counts in frames.
    std::vector<float> samples(size_t(seconds * 44100) * size_t(channels));
    // The phase grows with the square of i, so the pitch rises steadily and a reader that is off
    // by some samples gives different values.
    for (size_t i = 0; i < samples.size(); i++) samples[i] = std::sin(float(i * i) * 1e-6f) * 0.5f;
    file.writef(samples.data(), sf_count_t(samples.size()) / channels);
    // The end of the file must be written before the clip is looked up by its path, which goes
    // without the ".ogg".
    file = {}; // closes it
    return AudioClip(path);
}

std::vector<float> Samples(std::vector<const SoundFile*> files, bool loop, size_t frames, size_t piece) {
    // Reads piece by piece until enough frames are there or a short piece tells of the end. A
    // looping reader may give more than asked for: 94,815 frames in pieces of 1000 become 95,000.
    SoundReader reader(std::move(files), loop);
    std::vector<float> samples;
    for (size_t done = 0, got = piece; done < frames && got == piece; done += got) {
        samples.resize((done + piece) * size_t(reader.GetFormat().channels));
        got = reader.Read(samples.data() + done * size_t(reader.GetFormat().channels), piece);
    }
    return samples;
}

TEST(SoundReaderTest, JoinsWithoutASeam) {
    auto* tap = SoundFile::Find(MakeClip("tap", 0.05f).Name());
    auto* heal = SoundFile::Find(MakeClip("heal", 0.7f).Name());
    ASSERT_TRUE(tap && heal);
    auto once = Samples({heal}, false, size_t(heal->FrameCount()), size_t(heal->FrameCount()));
    auto joined = Samples({tap, heal}, true, size_t(tap->FrameCount() + heal->FrameCount() * 3), 1000);
    // The tap is heard once and then heal over and over, so behind the tap every sample must equal
    // the one at the same place in a single reading. With pieces of 1000, the joins fall inside a
    // piece.
    for (size_t i = size_t(tap->FrameCount()); i < joined.size(); i++)
        ASSERT_EQ(joined[i], once[(i - size_t(tap->FrameCount())) % once.size()]) << i;
}

// The device writes what it plays into a file, in real time. Without room on the disk it is gone.
class SpeakerTest : public testing::Test {
protected:
    SpeakerTest() {
        static std::once_flag once; // the library looks only once
        std::call_once(once, [] {
            // Since the settings are read once for the whole process, they name a fixed path. That
            // path is a symbolic link, which PlugIn can point to another target for each test.
            auto settings = testing::TempDir() + "gelmark_device.conf";
            std::ofstream(settings) << "[general]\ndrivers=wave\n[wave]\nfile=" << Device() << "\n";
            setenv("ALSOFT_CONF", settings.c_str(), 1);
        });
    }
    ~SpeakerTest() {
        // The speaker has to be closed while its output still has a place to go; after that the
        // link can be removed.
        Speaker::Close();
        std::filesystem::remove(Device());
    }

    static std::string Device() { return testing::TempDir() + "gelmark_device"; }
    static void PlugIn(const std::string& file) {
        // A link can't be created over an existing one.
        std::filesystem::remove(Device());
        std::filesystem::create_symlink(file, Device());
    }
    static bool WaitFor(auto condition) {
        // Gives up after 1000 looks, about five seconds, and then asks a last time.
        for (int i = 0; i < 1000 && !condition(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return condition();
    }
};

TEST_F(SpeakerTest, GoesOnWhenItsDeviceHasGone) {
    // Every write to /dev/full fails for lack of space, which makes the library's device drop out.
    PlugIn("/dev/full");
    Speaker::Open();
    auto music = std::make_shared<Voice>(), tap = std::make_shared<Voice>();
    music->lasting = true;
    Speaker::Play({SoundFile::Find(MakeClip("heal", 0.7f).Name())}, true, music);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));

    auto heard = testing::TempDir() + "gelmark_heard.wav";
    // Sound left there by an earlier run would satisfy the check below.
    std::filesystem::remove(heard);
    PlugIn(heard);
    EXPECT_TRUE(WaitFor([&] {
        std::ifstream file(heard, std::ios::binary);
        std::vector<char> bytes(std::istreambuf_iterator<char>(file), {});
        // The first 1000 bytes are passed over, because the header isn't zero even when nothing
        // but silence follows.
        return bytes.size() > 1000 && std::any_of(bytes.begin() + 1000, bytes.end(), [](char byte) { return byte; });
    })) << "the music has ended";
    // One owner is the test and the other the speaker, so 2 means it is still playing and 1 that
    // the speaker has let go.
    EXPECT_EQ(music.use_count(), 2);
    Speaker::Play({SoundFile::Find(MakeClip("tap", 0.05f).Name())}, false, tap);
    EXPECT_TRUE(WaitFor([&] { return tap.use_count() == 1; }));
}

TEST_F(SpeakerTest, LetsGoOfWhatHasEnded) {
    PlugIn("/dev/null");
    Speaker::Open();
    std::vector<const SoundFile*> tap{SoundFile::Find(MakeClip("tap", 0.05f).Name())};
    std::vector<std::shared_ptr<Voice>> voices(50);
    for (auto& voice : voices) {
        voice = std::make_shared<Voice>();
        // The first voice alone loops; the other 49 play once and must be given back by
        // themselves.
        voice->lasting = &voice == &voices[0];
        Speaker::Play(tap, voice->lasting, voice);
    }

    EXPECT_TRUE(WaitFor([&] {
        return std::all_of(voices.begin() + 1, voices.end(), [](auto& voice) { return voice.use_count() == 1; });
    }));
    EXPECT_EQ(voices[0].use_count(), 2) << "a loop goes on";
    voices[0]->stopped = true;
    EXPECT_TRUE(WaitFor([&] { return voices[0].use_count() == 1; }));
    Speaker::Play(tap, true, voices[0]);
    Speaker::Close();
    // Closing gives back even a looping voice, and at once, so there is no waiting here.
    EXPECT_EQ(voices[0].use_count(), 1);
}

class AudioSourceTest : public testing::Test {
protected:
    void TearDown() override { Frame::End(); }
    AudioSource& source = Object::Create("Source")->Add<AudioSource>();
    const AudioClip heal = MakeClip("heal", 0.7f), tap = MakeClip("tap", 0.05f);
};

TEST_F(AudioSourceTest, EndsByTheGamesClock) {
    source.clip = heal;
    source.Play();
    Clock::timeScale = 0.1f; // sounds don't follow it
    // Without the exception for sounds, a time scale of 0.1 would let the clip last ten times as
    // long.
    Frame::Step(heal.Length() - 0.01f);
    EXPECT_TRUE(source.IsPlaying());
    Frame::Step(0.02f);
    EXPECT_FALSE(source.IsPlaying());
    // The scale is static and would slow down the tests that follow.
    Clock::timeScale = 1;

    source.pitch = 2;
    source.Play();
    Frame::Step(heal.Length() / 4);
    // At double pitch, a quarter of the length in time covers half of the clip.
    EXPECT_NEAR(source.Position(), heal.Length() / 2, 1e-4f);
    source.Pause();
    // Ten seconds would be far more than the rest of the clip, but a pause keeps the position.
    // After Resume another quarter of the length finishes it.
    Frame::Step(10);
    EXPECT_FALSE(source.IsPlaying());
    source.Resume();
    EXPECT_TRUE(source.IsPlaying());
    Frame::Step(heal.Length() / 4 + 0.01f);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioSourceTest, PlaysAnIntroAndThenItsLoop) {
    source.loop = true;
    source.PlaySequence({tap, heal});
    EXPECT_EQ(source.clip, tap);
    Frame::Step(tap.Length() + heal.Length() * 5.5f);
    EXPECT_EQ(source.clip, heal);
    // Once the intro is over, five and a half rounds leave the source in the middle of the sixth.
    // The clip field has moved on from tap to heal.
    EXPECT_NEAR(source.Position(), heal.Length() / 2, 1e-3f);
    source.GetObject().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioSourceTest, IsSilentWithoutAClip) {
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_FALSE(AudioClip("NoSuchSound"));
    // A sequence is read as one stream, so a mono and a stereo clip can't be joined.
    EXPECT_THROW(source.PlaySequence({heal, MakeClip("stereo", 0.1f, 2)}), std::invalid_argument);
}

} // namespace
