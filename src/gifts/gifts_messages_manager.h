// Gifts that wait to be fetched at the Basin: from the server, and from the game itself on holidays. Each has an id,
// and nobody gets the same one twice.
#pragma once

#include "engine/scenes.h"
#include "gifts/giftable_item_definition.h"

struct GiftMessage;

class GiftsMessagesManager : public Component, public Single<GiftsMessagesManager> {
public:
    REFLECTED_TYPE(GiftsMessagesManager)

    Event<> OnGiftsChanged;

    bool HasMessageGifts() const { return GetMessageGiftCount() > 0; }
    int GetMessageGiftCount() const;
    bool TryAddMessageGift(const GiftMessage& giftMessage); // false for one that waits already, or was claimed
    std::vector<GiftableItemDefinition> ClaimGifts();       // all of them

    void CheckForMessageGiftIfNecessary(); // asks the server, at most every five minutes
    void CheckForGiftMessages() { StartTask(AskServer()); }
    static void ClearLastInvokeTime();

protected:
    void Awake() override;

private:
    static std::vector<GiftMessage> MessagesToGift();
    void Add(const std::vector<GiftMessage>& messages);
    Task<> AskServer();
};
