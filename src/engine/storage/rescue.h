// Reads a save file that can't be opened as usual: damaged, or where nothing may be written.
#pragma once

#include <filesystem>

#include "engine/storage/stored_values.h"

// Never writes, and never fails: what can't be read is missing.
StoredValues ReadDamaged(const std::filesystem::path& file);
