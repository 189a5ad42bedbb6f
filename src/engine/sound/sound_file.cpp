#include "engine/sound/sound_file.h"

#include <map>
#include <memory>

#include "engine/assets.h"

const SoundFile* SoundFile::Find(std::string_view name) {
    static std::map<std::string, std::unique_ptr<SoundFile>, std::less<>> known;
    if (name.empty()) return nullptr;
    if (auto found = known.find(name); found != known.end()) return found->second.get();

    auto path = (BakedFolder() / "sounds" / name).string() + ".ogg";
    SndfileHandle file(path);
    std::unique_ptr<SoundFile> sound;
    if (file && file.frames() > 0)
        sound.reset(new SoundFile{std::string(name), path, file.channels(), file.samplerate(), file.frames()});
    return known.emplace(name, std::move(sound)).first->second.get();
}

size_t SoundReader::Read(float* samples, size_t frames) {
    size_t done = 0;
    for (bool fresh = false; done < frames;) {
        if (!stream) stream = SndfileHandle(files[current]->path);
        auto count = stream.readf(samples + done * size_t(First().channels), sf_count_t(frames - done));
        done += size_t(count);
        if (count > 0) fresh = false;
        else if (fresh || !GoOn()) break; // nothing even at its beginning: the file has become unreadable
        else fresh = true;
    }
    return done;
}

bool SoundReader::GoOn() {
    if (current + 1 == files.size()) return loop && stream.seek(0, SEEK_SET) == 0;
    stream = {};
    current++;
    return true;
}
