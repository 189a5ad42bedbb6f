/*
 * Ties the name of a sound to its SoundFile: a clip is just a pointer, looked up when it is made,
 * and JSON carries the name alone.
 */
#include "engine/sound/audio_clip.h"

#include "engine/json.h"
#include "engine/sound/sound_file.h"

AudioClip::AudioClip(std::string_view name) : file(SoundFile::Find(name)) {}

const std::string& AudioClip::Name() const {
    static const std::string none;
    return file ? file->name : none;
}

float AudioClip::Length() const { return file ? float(double(file->FrameCount()) / file->GetFormat().rate) : 0; }

// Null and an empty name both mean no sound. An unknown name throws only in JsonForm::Data;
// otherwise it leaves an empty clip.
void ReadCustom(const Json& json, AudioClip& value, JsonForm form) {
    auto name = json.is_null() ? "" : json.get<std::string>();
    value = AudioClip(name);
    if (!value && !name.empty() && form == JsonForm::Data) throw std::runtime_error("there is no sound " + name);
}

void WriteCustom(const AudioClip& value, std::string& out, JsonForm) { WriteText(value.Name(), out); }
