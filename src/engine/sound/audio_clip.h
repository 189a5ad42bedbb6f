// A sound or a piece of music that can be played, by the name of its file.
#pragma once

#include "engine/reflect.h"

class SoundFile;

class AudioClip {
public:
    AudioClip() = default;
    explicit AudioClip(std::string_view name); // none when there is no such sound

    const std::string& Name() const;
    float Length() const; // in seconds; 0 for none
    explicit operator bool() const { return file != nullptr; }
    friend bool operator==(const AudioClip&, const AudioClip&) = default;

private:
    friend class AudioSource;
    const SoundFile* file = nullptr; // stays to the end of the program
};
void ReadCustom(const Json& json, AudioClip& value, JsonForm form); // in data files it must exist
void WriteCustom(const AudioClip& value, std::string& out, JsonForm form);
