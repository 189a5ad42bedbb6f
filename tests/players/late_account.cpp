/*
 * Fills an account and its heroes with what a long-time player would have gathered, so that tests
 * meet full lists and large numbers. MakeAccountLate writes wealth, classes and zones directly,
 * buys upgrades, raises the quest events for monsters, items and perks, and then adds champions,
 * each of them filled by MakeHeroLate. All random choices draw from the one generator passed in,
 * so an added or moved draw changes every choice after it.
 */
#include "players/late_account.h"

#include <set>

#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "bestiary/bestiary_manager.h"
#include "city/armory_item_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "core/resource_definition.h"
#include "core/save_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "quests/quest_manager.h"
#include "zones/zone_manager.h"

namespace {

// Draws without putting back: the element leaves the vector, so repeated calls never pick the same
// entry twice. Callers pass a copy of a shared list, never the list itself, and it must not be
// empty. The value is copied out first because erase invalidates the iterator.
template <class T> T TakeAny(std::vector<T>& from, SeededRandom& chance) {
    auto picked = from.begin() + chance.Next(int(from.size()));
    T taken = *picked;
    from.erase(picked);
    return taken;
}

void BuyNearlyAll(GameState& account, SeededRandom& chance) {
    auto& upgrades = AssetDataManager::Instance()->townhallUpgradeScriptables;
    // One upgrade, the last in the list, stays unbought, so there is still something on offer.
    for (auto& upgrade : upgrades)
        if (upgrade != upgrades.back()) account.TownHallUpgrades.PurchasedUpgrades.push_back(upgrade->upgradeID);
    account.TownHallUpgrades.isEndlessTowerUnlocked = true;
    account.TownHallUpgrades.maxTowerDifficultyLevelUnlocked = 2;
    for (auto& good : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
        if (!good->WhyLocked() && chance.Next(5) > 0) good->ApplyUpgrade(account.ArmoryUpgrades);
    for (auto* skin : PlayerSkinItemManager::Instance()->AllSkinItems())
        if (!skin->IsOwned() && chance.Next(5) > 0) account.unlockedSkinDictonary[skin->itemID] = {{0}};
    for (auto& pet : AssetDataManager::Instance()->AllPets) account.PetsState.AllUnlockedPetsIDs.push_back(pet->id);
    // Needs at least one pet, since front() on an empty list is undefined.
    account.PetsState.SelectedPetID = account.currentSummonedPetID = account.PetsState.AllUnlockedPetsIDs.front();
}

// Goes through the events instead of writing to the account, so whatever listens to them takes
// part as in play. Each enemy is acknowledged first and then killed twelve times.
void MeetEverybody() {
    auto& moments = *QuestEvents::Instance();
    for (auto& enemy : BestiaryManager::Instance()->AllEnemiesInBestiaryData()) {
        moments.OnMonsterAcknowledged.Raise(enemy->enemyID, Calendar::Now());
        for (int kills = 0; kills < 12; kills++) moments.OnMosterKilled.Raise(enemy->enemyID);
    }
    for (auto& [id, item] : ItemManager::AllItemsByID()) moments.OnItemAcknowledged.Raise(id, Calendar::Now());
    for (auto& perk : AssetDataManager::Instance()->AllPerks)
        moments.OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
}

} // namespace

void MakeAccountLate(SeededRandom& chance) {
    auto& account = Account();
    account.Gold = 987654;
    for (auto& resource : Definitions::Folder<ResourceDefinition>("ResourcesTypes"))
        account.resources.Add(*resource, 4321);
    account.thiefUnlocked = account.sorcererUnlocked = account.alchemistUnlocked = account.berserkerUnlocked =
        account.bardUnlocked = account.PaladinUnlocked = account.NecromancerUnlocked = true;
    for (auto& land : ZoneManager::Instance()->allZones)
        for (auto& zone : land->zones) ZoneManager::CompleteZone(*zone);
    account.totalRuns = account.totalRunsCompleted = 365;
    account.PlayerArenaName = "Wolfgang Wackelmumme"; // as long as it may be
    account.bestEloReached = account.currentElo = 1234;
    BuyNearlyAll(account, chance);
    // Comes before MeetEverybody, so that the quests are set up when its events are raised.
    QuestManager::Instance()->Setup();
    MeetEverybody();

    auto newChampion = [&] {
        auto hero = SaveManager::CreateStateData(*GetRandom(chance, Game().DeravSelecteableClasses()));
        hero->isChampion = true;
        hero->playerTileIndex = -1;
        MakeHeroLate(*hero, chance);
        return hero;
    };
    for (int count = 0; count < 3; count++) account.AllTowerStates.push_back({.Champion = newChampion()});
    // The first two are favourites and the levels cycle through 0, 1 and 2, up to the highest
    // unlocked in BuyNearlyAll. The fifth, with count 4, is no favourite, has level 1 and 4
    // resets.
    for (int count = 0; count < 14; count++)
        account.HallOfFameSlimes.push_back({.Champion = newChampion(),
                                            .favorite = count < 2,
                                            .TowerDifficultyLevel = count % 3,
                                            .TotalResets = count});
}

void MakeHeroLate(PlayerStateData& hero, SeededRandom& chance) {
    auto& registry = *AssetDataManager::Instance();
    hero.Gold = 12345;
    hero.currentStats.Level = 21;
    hero.currentStats.BaseMaxHp = hero.currentStats.CurrentHP = 480; // or his curses would end most visits
    hero.currentStats.SkillLevel = 1;

    auto perks = Game().GetDeravClass(hero.Class)->allPosiblePerks;
    // Perks the hero already has leave the pool, so the draw can't repeat them. Twenty is the
    // total: with 2 at the start, 18 are drawn, and the pool must hold that many.
    std::erase_if(perks, [&](auto& perk) { return std::ranges::count(hero.CurrentPerks, perk->ID) > 0; });
    while (hero.CurrentPerks.size() < 20) hero.CurrentPerks.push_back(TakeAny(perks, chance)->ID);

    std::set<ModifierType> types;
    // Runs until 15 different types are in. A curse whose type is already there is dropped from
    // the copied pool and not added, so the pool needs at least 15 types.
    for (auto curses = registry.AllModifiers; types.size() < 15;)
        if (auto curse = TakeAny(curses, chance); types.insert(curse->modifierType).second)
            hero.CurrentModifiers.push_back(curse->ID);

    // A copy, emptied card by card: the hero gets every chest item, ascended ones too, and chance
    // decides only the order.
    auto cards = registry.ChestItems;
    cards.insert(cards.end(), registry.AscendedChestItems.begin(), registry.AscendedChestItems.end());
    while (!cards.empty()) hero.AddItem(*TakeAny(cards, chance), {});
}
