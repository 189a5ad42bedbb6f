// Sound files, and reading them without a seam.
#pragma once

#include <sndfile.hh>
#include <string>
#include <vector>

struct SoundFile {
    std::string name, path;
    int channels, rate;
    int64_t frames; // of a sample for every channel

    static const SoundFile* Find(std::string_view name); // none when there is no such file
};

// Gives sounds that follow each other as one unbroken line of samples; the last one loops when
// asked to. All of them have the channels and the rate of the first.
class SoundReader {
public:
    SoundReader(std::vector<const SoundFile*> files, bool loop) : files(std::move(files)), loop(loop) {}

    const SoundFile& First() const { return *files[0]; }
    size_t Read(float* samples, size_t frames); // fewer only at the end

private:
    bool GoOn();

    std::vector<const SoundFile*> files;
    size_t current = 0;
    SndfileHandle stream; // opened when it is first read
    bool loop;
};
