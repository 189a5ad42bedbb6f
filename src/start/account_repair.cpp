/*
 * Brings a loaded account into a state that the rest of the game can work with, and then saves it.
 * Run goes from the heroes to the plain values, lets the managers set up their own parts, and
 * fills in looks, seeds and ally counts last. Heroes that can't be kept are collected first and
 * dropped together, after a copy of the save was made. Old values in Preferences are moved into
 * the account and their keys deleted, so that a later run doesn't bring them in again.
 */
#include "start/account_repair.h"

#include <charconv>
#include <numeric>

#include "arena/arena_leaderboard_manager.h"
#include "bestiary/bestiary_manager.h"
#include "city/pets_manager.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "gifts/daily_reward_manager.h"
#include "gifts/gifts_messages_manager.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "modes/daily_challenge_manager.h"
#include "quests/quest_manager.h"
#include "run/run_result.h"
#include "start/hero_repair.h"
#include "zones/zone_manager.h"

namespace {

constexpr const char *arenaShopKey = "ARENA_KEY_SHOP_ITEMS", *arenaFrozenKey = "ARENA_KEY_FROZEN_ITEMS";

// Empty parts are kept, so positions hold: "a,,b" gives three parts, and an empty text gives one
// empty part, never none. After the last comma the length is far too large, and substr cuts it at
// the end of the text.
std::vector<std::string> Split(const std::string& text) {
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        size_t comma = text.find(',', from);
        parts.push_back(text.substr(from, comma - from));
        if (comma == std::string::npos) return parts;
        from = comma + 1;
    }
}

// Every part gives one item, so the places in the row stay as they were. The whole part must be a
// number: "12" gives 12, while "12x" and an empty part give -1.
std::vector<ArenaItemData> ParseArenaItems(const std::vector<std::string>& parts) {
    std::vector<ArenaItemData> items;
    for (auto& part : parts) {
        int id = 0;
        auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), id);
        items.push_back({.ItemID = error == std::errc() && end == part.data() + part.size() ? id : -1});
    }
    return items;
}

} // namespace

// A manager that fails leaves the others and the game going.
template <class Manager> static void Tell(void (Manager::*aboutAccount)()) {
    if (auto* manager = Manager::Instance()) Log::Guard(Manager::Type().name, [&] { (manager->*aboutAccount)(); });
}

AccountRepair::AccountRepair(SaveManager& saves) : saves(saves), account(*saves.GameState) {}

// The order matters. ValidatePlayerState comes first because it drops heroes of unknown classes,
// and UpdateSummonsStats later looks up each hero's class without asking whether it exists. Saving
// comes last, so that it takes in all the changes.
void AccountRepair::Run() {
    ValidatePlayerState();
    SanitizeValues();
    Tell(&PlayerSkinItemManager::InitSkinsState);
    saves.SanitizeSkinState();
    Tell(&BestiaryManager::SanitizeBestiaryState);
    Tell(&PetsManager::SanitizePetsState);

    Tell(&DailyRewardManager::ChooseDefinition);
    Tell(&QuestManager::Setup);
    Tell(&ArenaLeaderboardManager::Setup);
    Tell(&DailyChallengeManager::Setup);
    CheckFreeGifts();

    InitializeCosmeticsState();
    MigrateSeedStates();
    UpdateSummonsStats();
    saves.SaveGameState();
}

// A copy waits for a game that knows them: they may be of a later version.
void AccountRepair::Drop(const std::vector<PlayerStateData*>& heroes) {
    if (heroes.empty()) return;
    // Must come before the classes are cleared, or the copy would already lack them.
    saves.KeepCopy();
    // An empty class is the mark by which AfterRead knows whom to forget.
    for (auto* hero : heroes) hero->Class.clear();
    account.AfterRead(); // forgets who is of no class
    account.arenaState.AfterRead();
    // The hero played last is held by the SaveManager and not only by the account, so he is looked
    // at separately.
    if (saves.playerStateData && saves.playerStateData->Class.empty()) saves.DeletePlayerState();
}

// Heroes of a class that this game doesn't know can't be played, nor shown.
void AccountRepair::DropStrangers() {
    std::vector<PlayerStateData*> strangers;
    for (auto* hero : AllHeroes())
        if (!Game().GetDeravClass(hero->Class)) strangers.push_back(hero);
    // Dropped after the loop in one go, so that one copy is kept for all of them and the set isn't
    // left with heroes already forgotten.
    Drop(strangers);
}

// Runs are found and forgotten by their hero's id.
void AccountRepair::TellHeroesApart() {
    std::set<std::string> ids;
    for (auto* place : account.HeroesUnderWay()) {
        auto& hero = *place;
        // insert answers false in its second part when the id is there already, so the first hero
        // with an id keeps it and later ones get a new one.
        bool isTaken = !ids.insert(hero->id).second;
        // Replaces the pointer in this list only. Without a copy, the new id would also change the
        // record in the other list.
        if (isTaken) hero = std::make_shared<PlayerStateData>(*hero); // one record may lie in two lists
        if (isTaken || hero->id.empty()) hero->id = NewGuid();
    }
}

// Heroes get ids of their own and strangers are dropped before anything is moved into a hero. Old
// tower champions become towers before MendHeroesUnderWay, so that they are mended along with the
// others.
void AccountRepair::ValidatePlayerState() {
    TellHeroesApart();
    DropStrangers();
    // Shop and event go into the story's hero. While there is none, the old keys stay where they
    // are for a later run.
    if (saves.playerStateData && account.currentDeravState) {
        MigrateShop();
        MigrateEvent();
    }
    // Keeps the first of each id and the order: 3, 1, 3 becomes 3, 1.
    std::vector<int> tutorials;
    for (int id : account.TutorialsCompleted)
        if (std::find(tutorials.begin(), tutorials.end(), id) == tutorials.end()) tutorials.push_back(id);
    account.TutorialsCompleted = std::move(tutorials);
    MigrateArenaState();
    MigrateTowerState();
    MendHeroesUnderWay();
    // Older versions kept them whole.
    for (auto* runs :
         {&account.DailyRunState.BestTimeWonDailyRunStatesBySeed, &account.CustomRunStates.CompletedRunsStatesBySeed})
        for (auto& [seed, run] : *runs) run.RunData = RunResult::ForItsTime(*run.RunData);
}

// Turns the old comma-separated names into item ids. A name that no item bears is left out, and a
// shop that the hero already has is replaced.
void AccountRepair::MigrateShop() {
    if (!Preferences::Has("shop")) return;
    auto names = Split(Preferences::GetText("shop"));
    auto& shop = account.currentDeravState->ShopData.emplace();
    auto& items = ItemManager::AllItemsByID();
    // Begins at 1: the first part isn't read as an item, so a text without a comma gives an empty
    // shop.
    for (size_t i = 1; i < names.size(); i++) {
        auto item = std::find_if(items.begin(), items.end(), [&](auto& each) { return each.second->Name == names[i]; });
        if (item != items.end()) shop.allItemIDs.push_back(item->first);
    }
    Preferences::Delete("shop");
}

void AccountRepair::MigrateEvent() {
    if (!Preferences::Has("event")) return;
    account.currentDeravState->SavedEventData = Preferences::GetText("event");
    Preferences::Delete("event");
}

// The list that a hero lies in says what kind of run he is on, whatever his own marks say.
void AccountRepair::MendHeroesUnderWay() {
    auto* zones = ZoneManager::Instance();
    // Without lands every run would look lost and its hero would be dropped, so nothing is judged
    // until they are there.
    if (!zones || zones->ZoneDefinitionsMap().empty()) return;
    std::vector<PlayerStateData*> lost;
    // Only notes who is lost. Drop makes the account forget heroes, which must not happen while
    // its lists are being walked through.
    auto mendRun = [&](const HeroRecord& hero, RunKind kind) {
        if (hero && !HeroRepair::MendRunInALand(*hero, kind)) lost.push_back(hero.get());
    };

    // Played last and in no list: he is still choosing his land, or an older version has saved him only here.
    auto& current = saves.playerStateData;
    // The lists are compared by pointer: an equal copy of the record doesn't count as being
    // listed.
    auto listed = account.HeroesUnderWay();
    if (current && std::ranges::none_of(listed, [&](auto* hero) { return *hero == current; })) {
        if (current->zoneLevel.empty() || !current->Rules().countsForStory || current->isChampion)
            saves.DeletePlayerState();
        else mendRun(current, RunKind::Story);
    }
    mendRun(account.currentDeravState, RunKind::Story);
    for (auto [runs, kind] : {std::pair{&account.DailyRunState.LatestDailyRunStatesBySeed, RunKind::Daily},
                              std::pair{&account.CustomRunStates.CustomRunsStatesBySeed, RunKind::Custom}})
        for (auto& [seed, run] : *runs) {
            // The key in the map decides, so a run whose own seed differs from it takes over the
            // key.
            if (run.RunData) run.RunData->GameSeed = seed;
            mendRun(run.RunData, kind);
        }
    for (auto& tower : account.AllTowerStates)
        if (tower.Champion) HeroRepair::MendClimb(tower);
    // A tower has no such answer: MendClimb always finds the champion a place, so no climb is lost
    // here.
    if (auto& arena = account.arenaState; arena.playerStateData && !HeroRepair::MendArenaRun(arena))
        lost.push_back(arena.playerStateData.get());
    Drop(lost);

    // Somebody who has come further only looked at the tutorial again.
    if (account.zonesCompleted.empty()) return;
    // By now Drop may have emptied both places, so each is tested for null again.
    auto isInTutorial = [&](auto& hero) { return hero && hero->zoneLevel == zones->tutorialZoneDefinition->name; };
    // Clears only the account's pointer. The SaveManager may hold the same hero, which is why he
    // is tested once more below.
    if (isInTutorial(account.currentDeravState)) account.currentDeravState = nullptr;
    if (isInTutorial(current)) saves.DeletePlayerState();
}

void AccountRepair::SanitizeValues() {
    // A debt turns into the same amount of gold: -50 becomes 50.
    account.Gold = std::abs(account.Gold);
    auto& armory = account.ArmoryUpgrades;
    for (int* tier : {&armory.WeaponTierWarriorLevel, &armory.WeaponTierThiefLevel, &armory.WeaponTierSorcererLevel,
                      &armory.WeaponTierAlchemistLevel, &armory.WeaponTierBerserkerLevel, &armory.WeaponTierBardLevel})
        *tier = std::clamp(*tier, 0, 1);
}

// Moves seen, claimed and progress marks from three keys a quest into three lists. For a quest X
// these are Quest_X_HasBeenSeen, X_Claimed and X_Progress.
void AccountRepair::MigrateQuests(const std::vector<std::string>& questNames) {
    auto& quests = account.QuestsState;
    // Sets the mark and reads the old one in one step, so the lists are filled once for each
    // account. An empty list of names uses up that one time too.
    if (std::exchange(quests.Migrated, true)) return;
    for (auto& name : questNames) {
        auto seen = "Quest_" + name + "_HasBeenSeen", claimed = name + "_Claimed", progress = name + "_Progress";
        quests.SeenQuests.push_back({name, Preferences::GetInt(seen) == 1});
        quests.ClaimedQuests.push_back({name, Preferences::GetInt(claimed) == 1});
        quests.ProgressQuests.push_back({name, Preferences::GetInt(progress)});
        for (auto& key : {seen, claimed, progress}) Preferences::Delete(key);
    }
}

void AccountRepair::CheckFreeGifts() {
    constexpr const char* santaHat = "headgear_accesory_santa_hat";
    // Asked once, before any gift is offered. Whoever has the hat gets 3 of GachaCoin in the last
    // hat gift instead of a second hat.
    bool hasHat = account.unlockedSkinDictonary.Contains(santaHat);
    const struct {
        const char* until;
        GiftMessage gift;
    } gifts[]{
        {"01/10/2025 00:00:00", {santaHat, "stylist", 1, false, true, "xmas_gift_hat_2024"}},
        {"01/10/2025 00:00:00", {"coin", "coin", 1000, false, true, "xmas_gift_coins_2024"}},
        {"11/10/2025 00:00:00", {"headgear_ghost", "stylist", 1, false, true, "halloween_2025"}},
        {"01/10/2026 00:00:00",
         {hasHat ? "GachaCoin" : santaHat, hasHat ? "resource" : "stylist", hasHat ? 3 : 1, false, true,
          "xmas_gift_hat_2025"}},
        {"01/10/2026 00:00:00", {"coin", "coin", 1000, false, true, "xmas_gift_coins_2025"}},
    };
    // Every gift whose time isn't over is offered on each run. The end is compared in UTC and
    // still counts itself.
    auto* messages = GiftsMessagesManager::Instance();
    for (auto& [until, gift] : gifts)
        if (messages && Calendar::UtcNow() <= ParseDate(until)) messages->TryAddMessageGift(gift);
}

void AccountRepair::MigrateArenaState() {
    auto& arena = account.arenaState;
    if (Preferences::Has(arenaShopKey)) {
        auto parts = Split(Preferences::GetText(arenaShopKey));
        // A shop text with fewer than two parts holds no row of items, so the frozen ones stand
        // in. This is why the shop is moved before the frozen key is deleted below.
        if (parts.size() < 2) parts = Split(Preferences::GetText(arenaFrozenKey));
        arena.savedShopData = ParseArenaItems(parts);
        Preferences::Delete(arenaShopKey);
    }
    if (Preferences::Has(arenaFrozenKey)) {
        arena.frozenItemsData = ParseArenaItems(Split(Preferences::GetText(arenaFrozenKey)));
        Preferences::Delete(arenaFrozenKey);
    }
}

// Makes a tower out of each old champion, once for each account, and empties the old list. The
// champion himself is shared with the new tower and not copied.
void AccountRepair::MigrateTowerState() {
    if (std::exchange(account.MigratedTowerState, true)) return;
    for (auto& champion : account.champions) {
        if (!champion) continue;
        SaveManager::ReInitializeStateCharacterStats(*champion);
        // Must follow the new stats, since the maximum is worked out from them.
        champion->currentStats.CurrentHP = champion->currentStats.MaxHP();
        champion->lastPopupOpened.reset();
        champion->mapLevel = 0;
        champion->Gold = 0;
        champion->playerDeravSkinSelection.isNPC = false;
        // Encounters are taken off his old map, with their data; other tiles stay.
        for (auto& tile : champion->mapData.tilesData)
            if (tile.type == MapTileType::ENCOUNTER) {
                tile.type = MapTileType::NONE;
                tile.data.clear();
            }
        account.AllTowerStates.push_back(
            {.Champion = champion, .TowerMapGenerationVersion = GameManager::CurrentTowerMapGenerationVersion});
    }
    account.champions.clear();
}

// Fills gaps only: a look that is already stored for a class is never overwritten. For the shrine,
// a summoned hero of the class lends his look before the class's own is used. The arena takes it
// from the class alone.
void AccountRepair::InitializeCosmeticsState() {
    auto& summoned = account.summonedSlimesByClass;
    auto& shrine = account.CosmeticsState.ShrineCosmeticsByClassTypeMap;
    auto& arena = account.CosmeticsState.ArenaCosmeticsByClassTypeMap;
    for (auto& [playerClass, definition] : Game().DeravClasses()) {
        std::string name(NameOf(playerClass));
        if (shrine.Contains(name)) continue;
        auto hero = std::find_if(summoned.begin(), summoned.end(), [&](auto& each) { return each->Class == name; });
        shrine[name] =
            hero == summoned.end() ? definition->playerDeravSkinSelection : (*hero)->playerDeravSkinSelection;
    }
    for (auto& [playerClass, definition] : Game().ArenaDeravClasses()) {
        std::string name(NameOf(playerClass));
        if (!arena.Contains(name)) arena[name] = definition->playerDeravSkinSelection;
    }
}

// A set, because one record may be both the current hero and in the account, and should be handled
// once. The plain pointers own nothing and are good only as long as the records are held
// elsewhere.
std::set<PlayerStateData*> AccountRepair::AllHeroes() const {
    std::set<PlayerStateData*> heroes;
    if (saves.playerStateData) heroes.insert(saves.playerStateData.get());
    for (auto* hero : account.AllHeroes()) heroes.insert(hero->get());
    return heroes;
}

// Only empty seeds are filled, so runs that have one keep it.
void AccountRepair::MigrateSeedStates() {
    for (auto* hero : AllHeroes())
        if (hero->GameSeed.empty()) hero->GameSeed = SeedManager::GenerateRandomRunKey();
    if (account.arenaState.seed.empty()) account.arenaState.seed = SeedManager::GenerateRandomRunKey();
}

void AccountRepair::UpdateSummonsStats() {
    // Always taken anew from the class, so a change there reaches heroes saved long ago.
    for (auto* hero : AllHeroes())
        hero->currentStats.BaseAllyCount = Game().GetDeravClass(hero->Class)->baseStats.BaseAllyCount;
}
