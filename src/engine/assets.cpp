#include "engine/assets.h"

static std::filesystem::path Home() {
    static const auto home = [] {
        auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
        auto installed = program.parent_path() / "share/gelmark";
        return std::filesystem::exists(program / "baked") ? program : installed;
    }();
    return home;
}

std::filesystem::path AssetFolder() { return Home() / "assets"; }
std::filesystem::path BakedFolder() { return Home() / "baked"; }
