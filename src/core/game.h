// What makes the engine play Gelmark: the list of its scenes and what lives as long as the application.
#pragma once

#include <string>

std::string SetUpGame(); // answers the first scene
