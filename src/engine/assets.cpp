/*
 * Finds the game's folders from where the program itself lies, and reads files from them. Reading
 * throws when it fails, whereas asking for existence just answers no.
 */
#include "engine/assets.h"

#include <algorithm>
#include <fstream>

namespace fs = std::filesystem;

static fs::path Home() {
    static const auto home = [] {
        // Linux names the running program here. Without "baked" beside it, a program in /usr/bin
        // looks in /usr/share/gelmark.
        auto program = fs::canonical("/proc/self/exe").parent_path();
        auto installed = program.parent_path() / "share/gelmark";
        return fs::exists(program / "baked") ? program : installed;
    }();
    return home;
}

fs::path AssetFolder() { return Home() / "assets"; }
fs::path BakedFolder() { return Home() / "baked"; }

bool GameFiles::Exists(const fs::path& file) {
    std::error_code none;
    return fs::exists(file, none);
}

std::string GameFiles::Read(const fs::path& file) { return Read(file, 0, SIZE_MAX); }

std::string GameFiles::Read(const fs::path& file, size_t from, size_t count) {
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    // The file was opened at its end, so the position is its size, or -1 if opening failed.
    auto size = in.tellg();
    if (size < 0) throw std::runtime_error("cannot read " + file.string());
    from = std::min(from, size_t(size));
    // Cuts the request to what is there: of 100 bytes, 50 from 90 on give 10, and a start beyond
    // the end gives none.
    std::string bytes(std::min(count, size_t(size) - from), 0);
    in.seekg(std::streamoff(from));
    if (!in.read(bytes.data(), std::streamsize(bytes.size()))) throw std::runtime_error("cannot read " + file.string());
    return bytes;
}

std::vector<std::string> GameFiles::JsonIn(const fs::path& folder) {
    std::vector<std::string> names;
    std::error_code none;
    // A folder that doesn't exist gives an empty list.
    for (auto& file : fs::recursive_directory_iterator(folder, none))
        if (file.path().extension() == ".json")
            names.push_back(file.path().lexically_relative(folder).replace_extension().generic_string());
    // Folders are walked in no fixed order; sorting makes the result the same everywhere.
    std::sort(names.begin(), names.end());
    return names;
}
