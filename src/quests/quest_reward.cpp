/*
 * Pays rewards in two ways: gifts go to the account through GiftManager and are shown in a popup,
 * items go to the hero of the current run, whose state is then saved. Gift() describes what a gift
 * reward gives, and both the test of ownership and the payment start from it.
 */
#include "quests/quest_reward.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/text/letter_case.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "items/item_scriptable.h"

REFLECTION(QuestReward, void, description)
REFLECTION(QuestGiftReward, QuestReward)
REFLECTION_TYPE(QuestCoinsReward, QuestGiftReward, goldToAdd)
REFLECTION(QuestClassUnlockReward, QuestGiftReward)
REFLECTION_TYPE(QuestStylistReward, QuestGiftReward, styleItemID)

namespace {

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

    // Without a run ClaimQuest stops here and the quest stays unclaimed; Claim relies on this when
    // it uses playerState.
    bool CanBePaid() const override { return bool(Game().playerState); }
    void Claim() override {
        auto& game = Game();
        game.playerState->AddItem(*item, true, true);
        game.SavePlayerState();
    }
};

} // namespace

bool QuestGiftReward::IsOwned() const { return GiftManager::IsOwned(Gift()); }
void QuestGiftReward::Claim() { GiftPopup::Show({GiftManager::Gift(Gift())}); }

GiftableItemDefinition QuestClassUnlockReward::Gift() const {
    // The id is the enum's name in lower case, so THIEF gives "thief".
    return {"character", LowerCase(std::string(NameOf(unlocks)))};
}
// Coins and items keep the empty ClaimCheck, or they would be paid again at each check.
void QuestClassUnlockReward::ClaimCheck() {
    if (!IsOwned()) Claim();
}

void QuestStylistReward::ClaimCheck() {
    if (!IsOwned()) Claim();
}
