// Sound files, and reading them without a seam.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Looked into only when somebody asks for more than its name.
class SoundFile {
public:
    static const SoundFile* Find(std::string_view name); // none when there is no such file

    struct Format {
        int channels = 1, rate = 44100;
        friend bool operator==(const Format&, const Format&) = default;
    };
    const Format& GetFormat() const { return Look().format; }
    int64_t FrameCount() const { return Look().frames; } // each a sample for every channel; 0: unreadable

    const std::string name, path;

private:
    SoundFile(std::string_view name, std::string path) : name(name), path(std::move(path)) {}
    struct Facts {
        Format format;
        int64_t frames = 0;
    };
    const Facts& Look() const;
    mutable std::optional<Facts> facts;
};

class SoundStream;

// Gives sounds that follow each other as one unbroken line of samples; the last one loops when
// asked to. All of them have the same format.
class SoundReader {
public:
    SoundReader(std::vector<const SoundFile*> files, bool loop, float from = 0); // seconds into the first one
    ~SoundReader();

    const SoundFile::Format& GetFormat() const { return files[0]->GetFormat(); }
    size_t Read(float* samples, size_t frames); // fewer only at the end

private:
    bool GoOn();

    std::vector<const SoundFile*> files;
    size_t current = 0;
    std::unique_ptr<SoundStream> stream; // opened when it is first read
    bool loop;
    float from;
};
