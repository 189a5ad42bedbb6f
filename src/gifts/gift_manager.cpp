/*
 * Turns a gift description into something the player owns, and tells how it looks. The rewardType
 * picks one of five stateless givers, which looks the itemId up and changes a purse or the
 * account. Gift adds what they have in common: the choice of purse, the error log, analytics,
 * saving and the event. IsOwned and Look go through the same table, so a new kind needs one giver
 * and one entry there.
 */
#include "gifts/gift_manager.h"

#include "battle/combatants/pet_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/class_unlocks.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "core/save_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/text/letter_case.h"
#include "services/analytics_manager.h"

REFLECTION(GiftableItemDefinition, void, rewardType, itemId, amount)

namespace {

using View = GiftableItemDefinition::View;

// Gives a copy, or an empty value for an unknown id. The maps here hold pointers, so callers test
// the result for null.
template <class Map> auto FindIn(const Map& map, const typename Map::key_type& id) {
    auto found = map.find(id);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

// There is no item to look up, so the itemId is ignored and giving can't fail.
class CoinsGiver : public IGiver {
    bool Give(const GiftableItemDefinition& gift, Purse purse) const override {
        purse.Earn({float(gift.amount), {}});
        return true;
    }
    View Look(const std::string&) const override {
        return {ResourcesManager::Instance()->coinSprite, {}, {"Popups", "gold"}};
    }
};

class ResourceGiver : public IGiver {
    static Shared<ResourceDefinition> Find(const std::string& id) {
        return FindIn(ResourcesManager::Instance()->ResourcesMap, id);
    }

    bool Give(const GiftableItemDefinition& gift, Purse purse) const override {
        auto resource = Find(gift.itemId);
        // The amount goes to whichever purse Gift has chosen, the account's or that of the hero in
        // the run. An unknown id earns nothing and is reported as false.
        if (resource) purse.Earn({0, {{resource, float(gift.amount)}}});
        return bool(resource);
    }
    View Look(const std::string& id) const override {
        auto resource = Find(id);
        return resource ? View{resource->image, resource->imageTint, resource->resourceName} : View();
    }
};

// The purse is ignored: a skin belongs to the account, even when it is given during a run. Classes
// and pets below do the same.
class StylistGiver : public IGiver {
    static const SkinItem* Find(const std::string& id) { return PlayerSkinItemManager::Instance()->GetSkinById(id); }

    bool Give(const GiftableItemDefinition& gift, Purse) const override {
        auto* skin = Find(gift.itemId);
        if (skin) Account().unlockedSkinDictonary[skin->itemID]; // one that is owned keeps its colours
        return skin;
    }
    bool IsOwned(const std::string& id) const override { return Account().unlockedSkinDictonary.Contains(id); }
    View Look(const std::string& id) const override {
        auto* skin = Find(id);
        return skin ? View{skin->sprite, skin->color, skin->Name()} : View();
    }
};

class ClassGiver : public IGiver {
    static Shared<ClassScriptable> Find(const std::string& id) {
        // The id is matched in upper case, so "sorcerer" finds SORCERER. A class without an unlock
        // flag in the account counts as unknown, which is why Flag may dereference the pointer for
        // whatever Find returns.
        auto playerClass = FromName<PlayerClass>(UpperCase(id));
        return playerClass && ClassUnlockFlag(Account(), *playerClass) ? Game().GetDeravClass(*playerClass) : nullptr;
    }
    static bool& Flag(const ClassScriptable& playerClass) { return *ClassUnlockFlag(Account(), playerClass.Class); }

    bool Give(const GiftableItemDefinition& gift, Purse) const override {
        auto playerClass = Find(gift.itemId);
        if (!playerClass) return false;
        Flag(*playerClass) = true;
        // Sent on each successful gift, even if the class was unlocked before.
        LiveScene::Tell(LiveScene::Kind::City, OnClassUnlockedEvent{});
        return true;
    }
    bool IsOwned(const std::string& id) const override {
        auto playerClass = Find(id);
        return playerClass && Flag(*playerClass);
    }
    View Look(const std::string& id) const override {
        auto playerClass = Find(id);
        return playerClass ? View{playerClass->classShopIcon, {}, playerClass->localizedClassName} : View();
    }
};

class PetGiver : public IGiver {
    static Shared<PetScriptable> Find(const std::string& id) {
        return FindIn(AssetDataManager::Instance()->AllPetsByID(), id);
    }

    bool Give(const GiftableItemDefinition& gift, Purse) const override {
        if (!Find(gift.itemId)) return false;
        // The pets are kept in a plain list, so the check prevents a second entry. A pet that is
        // owned already still counts as given.
        if (!IsOwned(gift.itemId)) Account().PetsState.AllUnlockedPetsIDs.push_back(gift.itemId);
        return true;
    }
    bool IsOwned(const std::string& id) const override {
        return std::ranges::count(Account().PetsState.AllUnlockedPetsIDs, id) > 0;
    }
    View Look(const std::string& id) const override {
        auto pet = Find(id);
        return pet ? View{SpriteRef("pet-" + pet->deravName), {}, pet->localizedName} : View();
    }
};

} // namespace

// The answer for kinds that are counted rather than owned, such as coins and resources.
bool IGiver::IsOwned(const std::string&) const { return false; }

// The givers are made at the first call and live until the program ends, so the pointer stays
// valid and the caller must not delete it.
const IGiver* GiftManager::GiverOf(std::string_view rewardType) {
    static const CoinsGiver coins;
    static const ResourceGiver resources;
    static const StylistGiver skins;
    static const ClassGiver classes;
    static const PetGiver pets;
    static const std::map<std::string_view, const IGiver*> giftMap{
        {"coin", &coins}, {"resource", &resources}, {"stylist", &skins}, {"character", &classes}, {"pets", &pets}};
    return FindIn(giftMap, rewardType);
}

// The result is the argument itself, so one made from a temporary must be copied or used within
// the same expression, as ClaimGifts does with push_back.
const GiftableItemDefinition& GiftManager::Gift(const GiftableItemDefinition& gift, bool gameState) {
    auto* giver = GiverOf(gift.rewardType);
    auto& story = Account().currentDeravState;
    // With gameState false the purse is the hero's only during a run; without a run it falls back
    // to the account.
    bool toAccount = gameState || !story;
    // On failure nothing is saved and no event is sent. The gift is returned all the same, so the
    // caller can't tell from the result; only the log shows it.
    if (!giver || !giver->Give(gift, toAccount ? Purse::OfAccount() : Purse::Of(*story))) {
        Log::Error("Resource Gift not found. ID: " + gift.itemId);
        return gift;
    }
    AnalyticsManager::SendCustomData(
        "gift_reward_claimed",
        {{"rewardType", gift.rewardType}, {"itemId", gift.itemId}, {"amount", gift.amount}, {"gameState", toAccount}});
    // Comes after Give, so the save holds the gift together with whatever the caller changed in
    // the account before, such as the daily index or a claimed id.
    Game().saveManager->SaveGameState();
    LiveScene::Tell(OnStateModificatedEvent{});
    return gift;
}

bool GiftManager::IsOwned(const GiftableItemDefinition& gift) {
    auto* giver = GiverOf(gift.rewardType);
    return giver && giver->IsOwned(gift.itemId);
}

GiftableItemDefinition::View GiftableItemDefinition::Look() const {
    auto* giver = GiftManager::GiverOf(rewardType);
    // An unknown kind gives an empty view. Its missing name is what makes GiftPopup pass over the
    // gift.
    return giver ? giver->Look(itemId) : View();
}
