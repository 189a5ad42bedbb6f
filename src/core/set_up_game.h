// SetUpGame: registers Gelmark's scenes with the engine and creates the GameManager.
#pragma once

#include <string>

std::string SetUpGame(); // answers the first scene
