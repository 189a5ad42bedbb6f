// Reads a save file that can't be opened as usual: damaged, or where nothing may be written.
#pragma once

#include <filesystem>

#include "engine/storage/stored_values.h"

// Never writes. What is damaged is missing; throws when the system doesn't let the file or its log be read.
StoredValues ReadDamaged(const std::filesystem::path& file);
