// Object trees written as data: assets/templates/ and, inside them and scenes, references to
// others: {"template": "Ui/Button", "name": "Play", "children": [{"name": "Text", ...}]}
// What stands beside "template" is laid over it: components field by field, children by name;
// null removes one.
#pragma once

#include <filesystem>

#include "engine/reflect.h"

class Templates {
public:
    static void SetAssets(std::filesystem::path folder); // the folder that holds templates/

    static const Json* Find(std::string_view path); // expanded; none when there is no such file
    static bool Exists(std::string_view path);
    static Json Expand(const Json& tree);
    static std::vector<std::string> All(); // the paths, sorted
    static void Reload();                  // forgets what was read

    // What is wrong with a scene or template is logged, or collected while one checks.
    static void Complain(const std::string& text);
    static std::vector<std::string>* problems;
};

// A JSON file with comments; errors name the file.
Json ReadJsonFile(const std::filesystem::path& file);
