// Cloud save in the game's own save file.
#pragma once

#include "platform/cloud_save.h"

class LocalCloudSave : public CloudSave {
public:
    bool IsLocal() const override { return true; }
    Task<> Save(std::map<std::string, std::string> values) override;
    Task<std::map<std::string, CloudItem>> Load(std::vector<std::string> keys) override;
    Task<> Delete(std::string key) override;

    // What any player has saved; also how a service or a test puts something there.
    static std::optional<CloudItem> Read(const std::string& playerId, const std::string& key);
    static void Write(const std::string& playerId, const std::string& key, const std::string& value);
};
