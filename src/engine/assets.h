// The game's files: beside the program after a build, under share/gelmark after an installation.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

std::filesystem::path AssetFolder(); // what authors write: data, scenes, templates, texts
std::filesystem::path BakedFolder(); // what the build makes of pictures and sounds

// All that is read of them goes through here, and nothing else does. Where they lie in a phone's package, these
// functions look there.
struct GameFiles {
    static bool Exists(const std::filesystem::path& file);
    static std::string Read(const std::filesystem::path& file);                            // throws when there is none
    static std::string Read(const std::filesystem::path& file, size_t from, size_t count); // fewer where it ends
    static std::vector<std::string> JsonIn(const std::filesystem::path& folder); // "Foes/Ant" for Foes/Ant.json, sorted
};
