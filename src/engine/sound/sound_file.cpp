#include "engine/sound/sound_file.h"

#include <map>
#include <memory>

#include "engine/assets.h"

const SoundFile* SoundFile::Find(std::string_view name) {
    static std::map<std::string, std::unique_ptr<SoundFile>, std::less<>> known;
    if (name.empty()) return nullptr;
    if (auto found = known.find(name); found != known.end()) return found->second.get();

    auto path = (BakedFolder() / "sounds" / name).string() + ".ogg";
    std::unique_ptr<SoundFile> file(std::filesystem::exists(path) ? new SoundFile(name, path) : nullptr);
    return known.emplace(name, std::move(file)).first->second.get();
}

const SoundFile::Facts& SoundFile::Look() const {
    if (!facts) {
        SndfileHandle file(path);
        facts = file.error() ? Facts{} : Facts{{file.channels(), file.samplerate()}, file.frames()};
    }
    return *facts;
}

size_t SoundReader::Read(float* samples, size_t frames) {
    size_t done = 0;
    for (bool fresh = false; done < frames;) {
        if (!stream) stream = SndfileHandle(files[current]->path);
        auto count = stream.readf(samples + done * size_t(GetFormat().channels), sf_count_t(frames - done));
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
