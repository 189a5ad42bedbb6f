// The lines that play the game: `tap Play`, `wait "Victory" 30`, `shot map.png`. See docs/scripts.md.
#pragma once

#include <istream>
#include <string>

// Runs a script to its end or to `quit`. Answers whether every line succeeded; the first one that
// fails is reported with its number and ends it.
bool RunScript(std::istream& lines, const std::string& name);
