/*
 * Works off the choices that a run still owes its player. The table of rows pairs a test of the
 * pending state with a function that opens the matching dialog; Ask waits until no popup is in the
 * way, opens the first one that is owed, and starts over until none is left. The pending state is
 * the only memory of what is due, so each dialog or its callbacks must clear it, or the same
 * question comes again.
 */
#include "run/owed_choices.h"

#include "app/popup_manager.h"
#include "arena/arena_economy_so.h"
#include "battle/flow/battle_manager.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "engine/log.h"
#include "events/necronomicon_captured_souls_popup.h"
#include "events/no_space_popup.h"
#include "events/pick_item_popup.h"
#include "events/pick_reward_popup.h"
#include "events/upgrade_popup.h"
#include "items/item_manager.h"
#include "map/map.h"
#include "perks/dialogs/curse_popups.h"
#include "perks/dialogs/level_up_dialog.h"
#include "perks/dialogs/pick_modifier_popup.h"
#include "perks/dialogs/pick_perk_popup.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "run/run.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"

namespace {

template <class Dialog> Dialog* Open(const char* name) { return PopupManager::Instance()->OpenPopup<Dialog>(name); }

// The curse goes, its price comes, and both are saved together.
void OnCurseChosen(BasePopUp* closed) {
    auto& record = Record();
    // One removal is used up even if the popup closes without a curse selected, and the count
    // never falls below 0.
    record.pendingModifiersToRemove = std::max(0, record.pendingModifiersToRemove - 1);
    if (auto& curse = static_cast<RemoveModifierPopup*>(closed)->currentModifierSelected) {
        // The price is worked out while the hero still has the curse, before it is removed.
        Purse::OfRun().Earn({.gold = RemoveModifierPopup::GoldFor(*curse)});
        Hero().RemoveModifier(curse->ID);
        CrashReportContext::TrackActionRemoveCurse(curse.get(), "Remove Modifier Popup");
    }
    Game().SavePlayerState();
    LiveScene::Tell(LiveScene::Kind::Map, OnModifiersUpdatedEvent());
}

BasePopUp* AskWhichCurseGoes() {
    auto* popup = Open<RemoveModifierPopup>("RemoveModifierPopup");
    popup->Setup();
    popup->OnBeforeClose.Add(popup, OnCurseChosen);
    return popup;
}

BasePopUp* AskForSouls() {
    auto* popup = Open<NecronomiconCapturedSoulsPopup>("NecronomiconCapturedSoulsPopup");
    auto* battle = BattleManager::Instance();
    // During a battle the battle keeps the chosen souls, otherwise the map does. One of the two
    // must exist.
    popup->Setup(battle ? battle->ChosenCapturedSouls : Map::Instance()->ChosenCapturedSouls);
    return popup;
}

BasePopUp* AskForItem() {
    auto* popup = Open<PickItemPopup>("PickItemPopup");
    std::vector<std::shared_ptr<ItemScriptable>> items;
    // IDs that give no item are skipped, so fewer items may be offered than were stored.
    for (int id : Hero().PendingBattleRewardsPickItemOptions)
        if (auto item = ItemManager::GetClone(id)) items.push_back(item);
    // The reward of the battle was left empty when the choice was granted; the pick fills it in.
    // Outside a battle there is no such reward to set.
    if (auto* battle = BattleManager::Instance())
        popup->OnItemPicked.Add(battle, [battle](auto item) { battle->rewards.rewardItem = item; });
    popup->Setup(items, Hero());
    return popup;
}

// Arena runs draw from one common pool, others from that of the hero's class. Without class data
// the pool is empty.
std::vector<Shared<Perk>> PerkPool() {
    if (Record().Kind() == RunKind::Arena) return ArenaEconomySO::Get().allArenaPerks;
    auto definition = Hero().currentClassData();
    return definition ? definition->allPosiblePerks : std::vector<Shared<Perk>>();
}

// Keeps and saves what the player does in the dialog of a new level.
void OfferLevelUp(LevelUpDialog& dialog) {
    auto& game = Game();
    // Kept, so that closing the game changes nothing about the offer.
    dialog.OnLevelPopupOptionPopulated.Add(&game, [](auto& perks, auto& energies) {
        auto& hero = Hero();
        // The earlier offer is replaced, not added to, and only IDs and numbers are kept, which
        // can be saved.
        hero.PendingLevelUpPerkOptions.clear();
        hero.PendingLevelUpEnergyOptions.clear();
        for (auto& perk : perks) hero.PendingLevelUpPerkOptions.push_back(perk->ID);
        for (auto energy : energies) hero.PendingLevelUpEnergyOptions.push_back(int(energy));
        Game().SavePlayerState();
    });
    dialog.OnEnergiesUpdated.Add(&game, &GameManager::SavePlayerState);
    dialog.OnPerksUpdated.Add(&game, &GameManager::SavePlayerState);
    dialog.OnLevelUpConfirmed.Add(&game, [] {
        auto& hero = Hero();
        hero.PendingLevelUpPerkOptions.clear();
        hero.PendingLevelUpEnergyOptions.clear();
        // The reroll flags are reset along with the offer, so the next level starts with fresh
        // ones. The count drops by one, so of two owed levels one remains.
        hero.PendingLevelUpSelection = hero.HasReRolledPerksOnLevelUp = hero.HasRerolledEnergiesOnLevelUp = false;
        hero.PendingLevelUpSelectionCount = std::max(hero.PendingLevelUpSelectionCount - 1, 0);
        auto& arena = Account().arenaState;
        auto& perks = hero.baseStats.allCurrentPerks;
        // Only ranked arena runs are reported. The check for an empty list protects the access to
        // the last perk below.
        if (hero.Rules().kind == RunKind::Arena && arena.isRanked && !perks.empty())
            GameAnalyticsManager::TriggerArenaLevelUp(hero.baseStats.Level, hero.playerClass, arena.arenaLevel,
                                                      perks.back()->PerkName);
        Game().SavePlayerState();
    });
    // Comes after the listeners are attached, so that an offer made during the setup is already
    // kept and saved.
    dialog.Setup(Hero(), game.CurrentPlayerState(), PerkPool());
}

LevelUpDialog* AskForLevelUp(const char* dialog) {
    auto* popup = Open<LevelUpDialog>(dialog);
    OfferLevelUp(*popup);
    return popup;
}

BasePopUp* AskForRoom() {
    // There must be at least one waiting card. Only the first is handled; Ask comes back for the
    // others.
    auto card = Record().CardsWithoutRoom().front();
    if (!card.MakeItem()) {
        Record().StopWaitingForRoom(card); // the game no longer knows it
        return nullptr;
    }
    auto* popup = Open<NoSpacePopup>("NoSpacePopup");
    popup->SetupItem(card, Hero());
    return popup;
}

BasePopUp* AskForUpgrade() {
    UpgradePopup::OpenForOwed("UpgradePopup No Ignore", 1);
    // Ask needs the popup itself to note its name, so it is fetched from the manager after
    // opening.
    return PopupManager::Instance()->CurrentActivePopup();
}

BasePopUp* AskForReward() {
    // A reward may be marked as pending with no options to pick from. Nothing is opened then, and
    // Ask looks again.
    if (Hero().PendingPickItemRewardOptions.empty()) {
        PickRewardPopup::Forget();
        return nullptr;
    }
    auto* popup = Open<PickRewardPopup>("PickRewardPopup");
    if (auto* map = Map::Instance()) popup->SetupRandomSeed(map->currentPlayerTile->Seed());
    // Both are handed over as copies, so the popup's input doesn't hang on the lists of the hero
    // and the run.
    popup->Setup(std::vector(Hero().PendingPickItemRewardOptions), std::string(Record().pendingRewardListType));
    return popup;
}

} // namespace

// The order is the priority, since Ask takes the first row that is owed: a curse to remove comes
// before a new perk, and that before a level-up.
const OwedChoices::Row OwedChoices::rows[] = {
    {[] { return Record().pendingModifiersToRemove > 0 && !Hero().AllModifiers.empty(); }, AskWhichCurseGoes},
    {[] { return !Hero().PendingNecronomiconTrappedSouls.empty(); }, AskForSouls, When::BeforeVictory},
    {[] { return !Hero().PendingPickPerkOptions.empty(); },
     []() -> BasePopUp* { return Open<PickPerkPopup>("PickPerkPopup"); }},
    {[] { return !Record().PendingModifiersToSelect.empty() || Record().PendingNoCursesToSelect; },
     []() -> BasePopUp* {
         auto* popup = Open<PickModifierPopup>("PickModifierPopup");
         popup->Setup(Record().PendingModifiersToSelect, Record().PendingModifiersListFrom);
         return popup;
     }},
    {[] { return !Hero().PendingBattleRewardsPickItemOptions.empty(); }, AskForItem, When::BeforeVictory},
    {[] { return Hero().HasPendingLevelUpSelection(); },
     []() -> BasePopUp* { return AskForLevelUp("LevelUpPopupV2"); }},
    {[] { return Record().noSpacePendingItem != 0; }, AskForRoom, When::AfterVictory},
    {[] { return Hero().PendingPerkSmithsHammerUpgradePopupCount > 0; }, AskForUpgrade},
    {[] { return Hero().PendingPickItemReward; }, AskForReward},
};

Task<> OwedChoices::Ask(When when) {
    auto& popups = *PopupManager::Instance();
    auto isFree = [&] {
        return !popups.ArePopupsOpen() && !popups.IsAnyPopupBeingClosed() && !Game().run->IsHeroDown();
    };
    // Those that come while the map is open are shown by whoever grants them, and may be put off until the next one.
    bool upgradesAreDue = Hero().PendingPerkSmithsHammerUpgradePopupCount > 0;
    int asked = 0;
    for (;;) {
        if (!isFree()) co_await Until(isFree); // the question whether a fallen hero gets up, say
        // Checked after each wait, because the run may have ended or the hero may have died in the
        // meantime.
        if (!Game().CurrentPlayerState() || !Game().playerState || Hero().baseStats.CurrentHP <= 0) co_return;
        // With no curse left the debt lapses; otherwise it would strike a curse that the hero gets
        // later.
        if (Hero().AllModifiers.empty()) Record().pendingModifiersToRemove = 0;
        // On the map every row is considered, at other times only those meant for that moment.
        auto owed = std::find_if(std::begin(rows), std::end(rows), [&](auto& row) {
            return (when == When::OnMap || when == row.when) && row.isOwed() &&
                   (upgradesAreDue || row.ask != AskForUpgrade);
        });
        if (owed == std::end(rows)) co_return;
        // Counts each attempt, including those that open nothing. Fifty are allowed; the next one
        // ends the loop.
        if (++asked > 50) { // a choice that can't be made must not hold the run for ever
            Log::Error("a choice of this run doesn't end");
            co_return;
        }
        // The name is noted for crash reports only if a dialog was really opened.
        if (auto* popup = owed->ask()) CrashReportContext::TrackActionPendingPopupOpened(popup->GetObject().name);
    }
}

LevelUpDialog* OwedChoices::AskForNewLevel(const char* dialog) {
    // Without class data there would be no perk pool to offer from, so no dialog is opened.
    return Hero().currentClassData() ? AskForLevelUp(dialog) : nullptr;
}
