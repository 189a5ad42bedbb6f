// The signed-in player's texts by key, kept online for all their devices.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/date.h"
#include "engine/task.h"

struct CloudItem {
    std::string value;
    std::optional<Date> created, modified; // UTC
};

class CloudSave {
public:
    virtual ~CloudSave() = default;

    virtual bool IsLocal() const { return false; } // on this device: the game promises no safety then

    virtual Task<> Save(std::map<std::string, std::string> values) = 0;
    // A key that holds nothing is missing in the answer; a read that failed throws.
    virtual Task<std::map<std::string, CloudItem>> Load(std::vector<std::string> keys) = 0;
    virtual Task<> Delete(std::string key) = 0;
};
