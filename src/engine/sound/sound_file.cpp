/*
 * Finds sound files by name and decodes them into float samples. SoundFile::Find keeps one entry
 * for each name it was asked for, and Look fills in its format and length at the first question.
 * SoundReader::Read opens a SoundStream for the current file, draws frames from it, and lets GoOn
 * rewind it or move on to the next file.
 */
#include "engine/sound/sound_file.h"

#include <cstring>
#include <map>

#include <sndfile.hh>

#include "engine/assets.h"

// Files of sounds are small: one is held in memory while it is played.
class SoundStream {
public:
    explicit SoundStream(const std::string& path) {
        try {
            // The bytes come before the handle, as libsndfile calls back while it is still
            // opening. If they can't be read they stay empty, and the handle reports an error.
            bytes = GameFiles::Read(path);
        } catch (const std::exception&) {} // it stays silent
        SF_VIRTUAL_IO memory{
            [](void* self) { return Of(self).Size(); },
            [](sf_count_t by, int from, void* self) { return Of(self).Seek(by, from); },
            [](void* to, sf_count_t count, void* self) { return Of(self).Read(to, count); },
            nullptr,
            [](void* self) { return Of(self).place; },
        };
        samples = SndfileHandle(memory, this);
    }
    // libsndfile holds this object's address for its callbacks, so it has to stay where it is.
    SoundStream(const SoundStream&) = delete;

private:
    static SoundStream& Of(void* self) { return *static_cast<SoundStream*>(self); }
    sf_count_t Size() const { return sf_count_t(bytes.size()); }
    sf_count_t Seek(sf_count_t by, int from) {
        if (from == SEEK_CUR) by += place;
        if (from == SEEK_END) by += Size();
        return place = std::clamp<sf_count_t>(by, 0, Size());
    }
    sf_count_t Read(void* to, sf_count_t count) {
        // Seek keeps place between 0 and Size(), so this can't become negative; at the end it is
        // 0.
        count = std::min(count, Size() - place);
        std::memcpy(to, bytes.data() + place, size_t(count));
        place += count;
        return count;
    }

    std::string bytes;
    sf_count_t place = 0;

public:
    SndfileHandle samples; // reads the others to its end
};

const SoundFile* SoundFile::Find(std::string_view name) {
    static std::map<std::string, std::unique_ptr<SoundFile>, std::less<>> known;
    if (name.empty()) return nullptr;
    // A name without a file is remembered too, as null, and isn't looked for again.
    if (auto found = known.find(name); found != known.end()) return found->second.get();

    auto path = (BakedFolder() / "sounds" / name).string() + ".ogg";
    std::unique_ptr<SoundFile> file(GameFiles::Exists(path) ? new SoundFile(name, path) : nullptr);
    return known.emplace(name, std::move(file)).first->second.get();
}

const SoundFile::Facts& SoundFile::Look() const {
    if (!facts) {
        SoundStream stream(path);
        auto& file = stream.samples;
        facts = file.error() ? Facts{} : Facts{{file.channels(), file.samplerate()}, file.frames()};
    }
    return *facts;
}

SoundReader::SoundReader(std::vector<const SoundFile*> files, bool loop, float from)
    : files(std::move(files)), loop(loop), from(from) {}
// Defined here because unique_ptr can only delete a SoundStream whose type is complete.
SoundReader::~SoundReader() = default;

size_t SoundReader::Read(float* samples, size_t frames) {
    size_t done = 0;
    for (bool fresh = false; done < frames;) {
        if (!stream) {
            stream = std::make_unique<SoundStream>(files[current]->path);
            // The exchange clears from, so that later files and loops start at 0. At a rate of
            // 44100, 1.5 seconds are frame 66150.
            if (float start = std::exchange(from, 0.f); start > 0)
                stream->samples.seek(sf_count_t(start * float(GetFormat().rate)), SEEK_SET);
        }
        // If 6615 stereo frames are wanted and 1000 are left, the next round writes from samples +
        // 2000 and asks for 5615.
        auto count = stream->samples.readf(samples + done * size_t(GetFormat().channels), sf_count_t(frames - done));
        done += size_t(count);
        if (count > 0) fresh = false;
        else if (fresh || !GoOn()) break; // nothing even at its beginning: the file has become unreadable
        else fresh = true;
    }
    return done;
}

bool SoundReader::GoOn() {
    // Only the last file is rewound; those before it are played once.
    if (current + 1 == files.size()) return loop && stream->samples.seek(0, SEEK_SET) == 0;
    stream = nullptr;
    current++;
    return true;
}
