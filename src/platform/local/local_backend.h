// Local stand-in for the Backend: answers within the process, without a server.
#pragma once

#include <functional>
#include <map>
#include <utility>

#include "platform/backend.h"

class LocalBackend : public Backend {
public:
    LocalBackend();

    Task<Json> Call(std::string function, Json arguments) override;
    Task<std::string> DailySeed() override;

    // The modes that need a server bring their functions with them.
    using Function = std::function<Json(const std::string& playerId, const Json& arguments)>;
    // Answers the one that it replaces, if any.
    Function Provide(const std::string& name, Function function) {
        return std::exchange(functions[name], std::move(function));
    }

    // "ClaimGifts" delivers it once.
    static void SendGift(const std::string& playerId, const Json& giftMessage);

private:
    std::map<std::string, Function> functions;
};
