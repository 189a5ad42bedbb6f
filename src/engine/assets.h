// Where the game's files are: beside the program after a build, under share/gelmark after an
// installation.
#pragma once

#include <filesystem>

std::filesystem::path AssetFolder(); // what authors write: data, scenes, templates, texts
std::filesystem::path BakedFolder(); // what the build makes of pictures and sounds
