/*
 * Leads from the falling chest to the choice of a reward. OpenChest draws the items and starts
 * ShowRewards, which waits for the animation, ends the option as done and opens the reward popup.
 * Close is the other way out and ends the option as not done.
 */
#include "events/chest_popup.h"

#include "app/audio_system.h"
#include "core/game_manager.h"
#include "core/random_extensions.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "events/event_run.h"
#include "events/pick_reward_popup.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "map/map_ui.h"

REFLECTION_TYPE(ChestPopup, OptionPopup, confirmButton, ignoreButton, chestAnim, rarityLights, rewardType)

Color ChestPopup::GetColorByRarity(Rarity rarity) {
    switch (rarity) {
    case Rarity::COMMON: return {0.6f, 0.6f, 0.6f, 1};
    case Rarity::UNCOMMON: return {0.4f, 0.8f, 0.4f, 1};
    case Rarity::RARE: return {0.35f, 0.5f, 1, 1};
    case Rarity::EPIC: return {0.8f, 0.4f, 0.8f, 1};
    case Rarity::LEGENDARY: return {0.8f, 0.8f, 0.4f, 1};
    }
    // A value outside the cases above shows as red.
    return {0.8f, 0.2f, 0.2f, 1};
}

void ChestPopup::Start() {
    confirmButton->OnClick.Add(this, &ChestPopup::OpenChest);
    ignoreButton->OnClick.Add(this, &ChestPopup::Close);
    OnOpened.Add(this, &ChestPopup::OnOpen);
    OptionPopup::Start();
}

void ChestPopup::OnOpen(BasePopUp*) { chestAnim->SetTrigger("fall"); }

static void EnableHud(bool enable) {
    auto* map = Map::Instance();
    if (map && map->mapUI) map->mapUI->EnableButtons(enable);
}

void ChestPopup::OpenChest() {
    // Both stay off from here on: a second tap would draw again, and leaving during the wait would
    // end the option twice.
    confirmButton->SetInteractable(false);
    ignoreButton->SetInteractable(false);
    auto items = EventRun::DrawRarity(rewardType, Random);
    // With nothing to offer, the chest counts as left alone.
    if (items.empty()) return Close();
    chestAnim->SetTrigger("open");
    AudioSystem::TriggerEvent("OnOpenMapChest");
    // The map's buttons are off only during the wait; ShowRewards turns them on again.
    EnableHud(false);
    // The first item's rarity colours all the lights, so it speaks for the whole offer only if the
    // list shares one rarity.
    for (auto& light : rarityLights) light->color = GetColorByRarity(items[0]->rarity);
    StartTask(ShowRewards(TakeRandomScriptable(Random, items, 2)));
}

Task<> ChestPopup::ShowRewards(std::vector<std::shared_ptr<ItemScriptable>> offers) {
    co_await Seconds(1.3f);
    EnableHud(true);
    EndOption(true); // the rewards are saved together with the empty tile
    auto* rewards = PopupManager::Instance()->OpenPopup<PickRewardPopup>("PickRewardPopup");
    rewards->SetupRandomSeed(EventRun::Tile().Seed());
    rewards->Setup(std::move(offers), std::string(NameOf(rewardType)), false);
    // The base version, because the own Close would call EndOption(false) after the true above.
    OptionPopup::Close();
}

// Whoever leaves it finds it again.
void ChestPopup::Close() {
    // A second call during closing would end the option again.
    if (IsClosing()) return;
    EndOption(false);
    OptionPopup::Close();
}
