// The game's own server, played by the game.
#pragma once

#include <functional>
#include <map>

#include "platform/backend.h"

class LocalBackend : public Backend {
public:
    LocalBackend();

    Task<Json> Call(std::string function, Json arguments) override;
    Task<std::string> DailySeed() override;

    // The modes that need a server bring their functions with them.
    using Function = std::function<Json(const std::string& playerId, const Json& arguments)>;
    void Provide(std::string name, Function function) { functions[std::move(name)] = std::move(function); }

    // "ClaimGifts" delivers it once.
    static void SendGift(const std::string& playerId, const Json& giftMessage);

private:
    std::map<std::string, Function> functions;
};
