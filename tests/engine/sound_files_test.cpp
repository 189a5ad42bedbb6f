/*
 * Measures the baked sounds by decoding them to samples and checking length, peak, loudness and
 * the joint of loops. The constructor decodes a whole file, and the two methods work on what it
 * has stored, so a test must assert that there are samples before it calls them. One test takes
 * its names from a list of effects, the other from the music sources, whose text also tells how a
 * piece is to be played.
 */
#include <sndfile.h>

#include <fstream>

#include "engine/assets.h"

namespace {

struct Sound {
    std::vector<float> samples; // left and right in turns
    int channels = 0;
    float seconds = 0, peak = 0, loudness = 0; // peak and average from 0 to 1

    // Leaves everything at zero and the samples empty if the file can't be opened.
    explicit Sound(const std::string& name) {
        SF_INFO info{};
        auto* file = sf_open((BakedFolder() / "sounds" / (name + ".ogg")).c_str(), SFM_READ, &info);
        if (!file) return;
        channels = info.channels;
        // A frame holds one sample for each channel, so 1000 stereo frames need 2000 floats.
        samples.resize(size_t(info.frames * info.channels));
        sf_readf_float(file, samples.data(), info.frames);
        sf_close(file);
        seconds = float(info.frames) / float(info.samplerate);
        // Summed in double, since a float would lose the small squares once the sum has grown.
        double sum = 0;
        for (float sample : samples) peak = std::max(peak, std::abs(sample)), sum += double(sample) * double(sample);
        loudness = float(std::sqrt(sum / double(samples.size())));
    }

    // What a phone's speaker leaves of it: it has no bass.
    float ShareOnAPhone() const {
        constexpr float steepness = 0.93f; // takes away what lies below 500 Hz
        double all = 0, left = 0;
        float once = 0, twice = 0;
        // Starts at the second frame, as each step needs the one before, and strides by whole
        // frames, so it hears only the first channel.
        for (size_t i = size_t(channels); i < samples.size(); i += size_t(channels)) {
            float before = once;
            // A steady level fades by the factor at each step while a sudden change passes: a jump
            // from 0 to 1 gives 0.93, then 0.865.
            once = steepness * (once + samples[i] - samples[i - size_t(channels)]);
            // The same filter again on the first one's output, to cut the bass more steeply; it
            // needs the old output, saved before it was overwritten.
            twice = steepness * (twice + once - before);
            all += double(samples[i]) * double(samples[i]);
            left += double(twice) * double(twice);
        }
        return float(left / all);
    }

    // How far the sound jumps from its end to its beginning, against the steps around there.
    float JointJump() const {
        // Not zero, so that silence at both ends doesn't divide by zero.
        float jump = 0, usual = 1e-4f;
        // Looks at 200 frames at either end; the sound must be longer than that, as the loops
        // don't check it.
        size_t step = size_t(channels), around = step * 200;
        for (size_t i = 0; i < step; i++)
            jump = std::max(jump, std::abs(samples[i] - samples[samples.size() - step + i]));
        for (size_t i = step; i < around; i++) {
            usual = std::max(usual, std::abs(samples[i] - samples[i - step]));
            size_t late = samples.size() - i;
            usual = std::max(usual, std::abs(samples[late] - samples[late - step]));
        }
        return jump / usual;
    }
};

} // namespace

TEST(SoundFiles, EffectsAreShortAndNeitherSilentNorTooLoud) {
    std::ifstream list(AssetFolder() / "sound/effects.txt");
    int count = 0;
    for (std::string line; std::getline(list, line);) {
        if (line.empty() || !std::isupper(line[0])) continue;
        // Without a space, find gives npos and the whole line is the name.
        auto name = line.substr(0, line.find(' '));
        bool loops = line.starts_with(name + " loop");
        Sound sound(name);
        ASSERT_FALSE(sound.samples.empty()) << name;
        EXPECT_LT(sound.seconds, 7) << name;
        EXPECT_GT(sound.peak, 0.02f) << name;
        EXPECT_LT(sound.peak, 0.98f) << name;
        EXPECT_GT(sound.ShareOnAPhone(), 0.12f) << name;
        if (loops) {
            EXPECT_LT(sound.JointJump(), 2) << name;
        }
        count++;
    }
    // Without this, a list that can't be read would pass with no sound checked.
    EXPECT_GT(count, 100);
}

TEST(SoundFiles, MusicLoopsWithoutAClickAndAtOneLoudness) {
    std::map<bool, std::pair<float, float>> loudness; // of the softest and the loudest, by whether it is for a rest
    for (auto& entry : std::filesystem::directory_iterator(AssetFolder() / "sound/music")) {
        auto name = entry.path().stem().string();
        std::ifstream file(entry.path());
        std::string text(std::istreambuf_iterator<char>(file), {});
        Sound sound(name);
        ASSERT_FALSE(sound.samples.empty()) << name;
        EXPECT_LT(sound.peak, 0.98f) << name;
        // The line break before it makes it match only at the start of a line.
        if (text.find("\nN:once") != text.npos) {
            EXPECT_LT(sound.seconds, 12) << name;
            continue;
        }
        bool rests = text.find("\nN:loop rest") != text.npos;
        EXPECT_GT(sound.seconds, rests ? 20 : 60) << name;
        EXPECT_LT(sound.JointJump(), 2) << name;
        // The first piece of its kind sets both ends of the range; later ones get the stored pair
        // and widen it below.
        auto& [softest, loudest] = loudness.try_emplace(rests, sound.loudness, sound.loudness).first->second;
        softest = std::min(softest, sound.loudness), loudest = std::max(loudest, sound.loudness);
    }
    // If there were no piece of a kind, this would be 0 / 0, and a comparison with NaN fails too.
    EXPECT_LT(loudness[false].second / loudness[false].first, 2);
    EXPECT_LT(loudness[true].second / loudness[true].first, 2);
    EXPECT_LT(loudness[true].second, loudness[false].first);
}
