// All that is given away goes this way: prizes of quests and leagues, what the days bring, what the server sends.
// It is owned when it is given, whatever happens to the dialog that shows it:
//
//     GiftPopup::Show({GiftManager::Gift({"coin", "", 100})});
//
// It is saved with everything else that changes in the same frame.
#pragma once

#include "gifts/giftable_item_definition.h"

class Purse;

// One kind of gift.
class IGiver {
public:
    virtual ~IGiver() = default;

    virtual bool Give(const GiftableItemDefinition& gift, Purse purse) const = 0; // false: there is no such thing
    // Whether the account has it once and for all.
    virtual bool IsOwned(const std::string& itemId) const;
    virtual GiftableItemDefinition::View Look(const std::string& itemId) const = 0;
};

class GiftManager {
public:
    // gameState: to the account; else gold and resources go to the hero of the run, where there is one.
    static const GiftableItemDefinition& Gift(const GiftableItemDefinition& gift, bool gameState = true);
    static bool IsOwned(const GiftableItemDefinition& gift);
    static const IGiver* GiverOf(std::string_view rewardType); // none for a kind that isn't known
};
