#include "quests/quest_reward.h"

#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/class_unlocks.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "core/save_manager.h"
#include "cosmetics/gift_popup.h"
#include "engine/text/letter_case.h"
#include "items/item_scriptable.h"

REFLECTION(QuestReward, void, description)
REFLECTION_TYPE(QuestCoinsReward, QuestReward, goldToAdd)
REFLECTION(QuestClassUnlockReward, QuestReward)
REFLECTION_TYPE(QuestStylistReward, QuestReward, styleItemID)

namespace {

void SaveAccount() { Game().saveManager->SaveGameState(); }

void ShowGift(std::string type, std::string id, int amount, SpriteRef sprite) {
    auto gift = std::make_shared<GiftableItemDefinition>();
    gift->rewardType = std::move(type);
    gift->itemId = std::move(id);
    gift->amount = amount;
    gift->sprite = std::move(sprite);
    GiftPopup::Show({std::move(gift)});
}

bool& UnlockFlag(PlayerClass unlocked) { return *ClassUnlockFlag(Account(), unlocked); }

#define UNLOCKS(Reward, unlocked)                                   \
    class Reward : public QuestClassUnlockReward {                  \
        REFLECT_TYPE(Reward, QuestClassUnlockReward)                \
        Reward() : QuestClassUnlockReward(PlayerClass::unlocked) {} \
    };

UNLOCKS(QuestThiefUnlockReward, THIEF)
UNLOCKS(QuestAlchemistUnlockReward, ALCHEMIST)
UNLOCKS(QuestBerserkerUnlockReward, BERSERKER)
UNLOCKS(QuestBardUnlockReward, BARD)
UNLOCKS(QuestPaladinUnlockReward, PALADIN)
UNLOCKS(QuestNecromancerUnlockReward, NECROMANCER)

// For the hero of the run: it waits for one.
class QuestItemReward : public QuestReward {
    REFLECT_TYPE(QuestItemReward, QuestReward, item)

    Shared<ItemScriptable> item;

    bool CanBePaid() const override { return bool(Game().playerState); }
    void Claim() override {
        auto& game = Game();
        game.playerState->AddItem(*item, true, true);
        game.SavePlayerState();
    }
};

} // namespace

void QuestCoinsReward::Claim() {
    Purse::OfAccount().Earn({float(goldToAdd), {}});
    SaveAccount();
    ShowGift("coin", "coin", goldToAdd, ResourcesManager::Instance()->coinSprite);
    LiveScene::Tell(LiveScene::Kind::City, OnStateModificatedEvent{});
}

void QuestClassUnlockReward::Claim() {
    UnlockFlag(unlocks) = true;
    auto id = LowerCase(std::string(NameOf(unlocks)));
    ShowGift("character", id, 1, Game().GetDeravClass(unlocks)->classShopIcon);
    SaveAccount();
    LiveScene::Tell(LiveScene::Kind::City, OnClassUnlockedEvent{});
    LiveScene::Tell(LiveScene::Kind::City, OnStateModificatedEvent{});
}
void QuestClassUnlockReward::ClaimCheck() {
    if (!UnlockFlag(unlocks)) Claim();
}

void QuestStylistReward::Claim() {
    auto& skins = Account().unlockedSkinDictonary;
    if (skins.Contains(styleItemID)) return;
    skins[styleItemID] = {};
    SaveAccount();
    ShowGift("stylist", styleItemID, 1, {});
    LiveScene::Tell(LiveScene::Kind::City, OnStateModificatedEvent{});
}
