/*
 * Loads, converts and writes the two saved records: the account and the hero being played.
 * GetStateFromLocalSave turns the stored texts into Records, LoadLocalData installs them through
 * LoadState and then converts old accounts. From then on GameState and playerStateData are the
 * shared state that the other methods change. SaveGameState gathers the requests of one frame into
 * a single write, while WriteNow writes at once. Texts that can't be taken over whole are first
 * put aside by BackUp, because the next write replaces them.
 */
#include "core/save_manager.h"

#include <set>
#include <sstream>

#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/seed_manager.h"
#include "engine/device.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "items/item_data.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "services/crash_report_context.h"

namespace {

// Which version has written the account last, and the date that it gave it. The first ones wrote the date alone.
constexpr const char* lastWriter = "AccountWritten";

// Ties the version of the game to the date of the account. Once another game saves the account
// with a new date, the stored signature no longer matches.
std::string SignatureOn(const GameState& account) {
    return std::string(SaveManager::CURRENT_STATE_VERSION) + " " + account.lastUpdateDate;
}

struct RetiredSkin {
    std::string_view id;
    const char* mainSkin;
    int style;
};
// Several retired skins may lead to one main skin and differ by style: warrior_helmet_01 becomes
// style 0 of warrior_helmet_00, warrior_helmet_03 its style 1.
constexpr RetiredSkin retiredSkins[]{
    {"face_accesory_Beard_old", "face_accesory_Beard", 0},
    {"face_accesory_Moustach_old", "face_accesory_Moustach", 0},
    {"face_accesory_Moustach_brush_old", "face_accesory_Moustach_brush", 0},
    {"face_accesory_Moustach_small_old", "face_accesory_Moustach_small", 0},
    {"face_accesory_Moustache_chinese_clear", "face_accesory_Moustache_chinese_dark", 0},
    {"face_accesory_black_glasses", "face_accesory_red_glasses", 0},
    {"headgear_accesory_common_hood_black", "headgear_accesory_common_hood", 0},
    {"headgear_accesory_common_hood_green", "headgear_accesory_common_hood", 1},
    {"warrior_helmet_01", "warrior_helmet_00", 0},
    {"warrior_helmet_03", "warrior_helmet_00", 1},
    {"berserker_skin_1_white", "berserker_skin_1_black", 0},
    {"berserker_skin_2_white", "berserker_skin_2_black", 1},
    {"berserker_skin_3_white", "berserker_skin_3_black", 0},
    {"berserker_skin_4_white", "berserker_skin_4_black", 1},
};

// "0.0.10" comes after "0.0.9"; an account without a version is older than any.
bool IsOlder(const std::string& version, const std::string& other) {
    // Parts are compared as numbers from the left, so {0,0,9} comes before {0,0,10}, which a
    // comparison of texts would turn round. An empty text gives no parts and sorts before every
    // list that has some.
    auto numbers = [](const std::string& text) {
        std::vector<int> parts;
        std::istringstream in(text);
        for (std::string part; std::getline(in, part, '.');) parts.push_back(std::atoi(part.c_str()));
        return parts;
    };
    return numbers(version) < numbers(other);
}

// Tells the makers in the parser's words why a text can't be read.
void ReportMistake(const std::string& key, const std::string& text) {
    // Discards each value as it is parsed: only the exception is wanted, not the document. A text
    // that is valid JSON therefore ends without a report.
    auto keepNothing = [](int, Json::parse_event_t, const Json&) { return false; };
    try {
        std::ignore = Json::parse(text, keepNothing);
    } catch (const Json::exception& error) {
        auto problem = key + ": " + error.what();
        Log::Error(problem);
        CrashReportContext::LogException(problem);
    }
}

} // namespace

// Looks for the first free number, starting at 1. A pair that is already kept ends the search, so
// starting again and again with the same damaged texts doesn't pile up copies.
void SaveManager::BackUp(const std::string& account, const std::string& hero) {
    for (int number = 1;; number++) {
        auto suffix = ".backup" + std::to_string(number);
        auto accountKey = GAME_SAVE_PATH + suffix, heroKey = CHARACTER_SAVE_PATH + suffix;
        // Only the account's key marks a number as taken. A hero left alone by an interrupted
        // backup is overwritten by the next one.
        if (Preferences::Has(accountKey)) {
            if (LoadPref(accountKey) == account && LoadPref(heroKey) == hero) return;
            continue;
        }
        Log::Error("a saved record cannot be taken over whole; it is kept as " + accountKey);
        // The account last: its key says that the pair is complete.
        SavePref(heroKey, hero);
        SavePref(accountKey, account);
        return;
    }
}

void SaveManager::KeepCopy() const {
    BackUp(ToSaveText(*GameState), playerStateData ? ToSaveText(*playerStateData) : "");
}

std::unique_ptr<GameState> SaveManager::GetNewGameState() {
    auto account = std::make_unique<::GameState>();
    account->createdFromDeviceUID = Device::Identifier();
    account->lastUpdateDate = account->stateCreationDate = DateText(Calendar::UtcNow());
    account->currentElo = 10;
    account->arenaState.seed = SeedManager::GenerateRandomRunKey();
    // With the current version on it, CheckStateVersions finds nothing to convert in a new
    // account.
    account->stateVersion = CURRENT_STATE_VERSION;
    return account;
}

// False means that there is no account to go on with, and the records stay empty. True may still
// come with a damaged record; isWhole tells the difference.
bool SaveManager::GetStateFromLocalSave(Records& records) {
    records = {};
    auto accountText = LoadPref(GAME_SAVE_PATH), heroText = LoadPref(CHARACTER_SAVE_PATH);
    if (accountText.empty()) {
        // A hero can't be loaded without its account, but its text is kept before a new account is
        // saved over it.
        if (!heroText.empty()) BackUp(accountText, heroText);
        return false;
    }
    auto account = std::make_unique<::GameState>();
    auto accountReadable = FromSaveText(accountText, *account);
    if (accountReadable == Readable::No) {
        ReportMistake(GAME_SAVE_PATH, accountText);
        BackUp(accountText, heroText);
        return false;
    }
    // A version lost by damage must not make the account an old one, which would reset its arena.
    if (accountReadable == Readable::Partly && account->stateVersion.empty())
        account->stateVersion = CURRENT_STATE_VERSION;

    // Whole needs a version too: an account without one is loaded, but its texts are also backed
    // up below.
    bool whole = accountReadable == Readable::Whole && !account->stateVersion.empty();
    if (!heroText.empty()) {
        auto hero = std::make_shared<PlayerStateData>();
        if (!account->stateVersion.empty()) { // else so old that its hero cannot go on
            auto heroReadable = FromSaveText(heroText, *hero);
            if (heroReadable == Readable::No) ReportMistake(CHARACTER_SAVE_PATH, heroText);
            whole &= heroReadable == Readable::Whole && !hero->Class.empty();
            // A hero without a class is unusable, so the account's own copy of the story hero
            // steps in, if it has one.
            records.playerStateData = hero->Class.empty() ? account->currentDeravState : hero;
        }
    }
    // What only a newer game knows lives on nowhere else.
    auto writer = LoadPref(lastWriter);
    // CheckStateVersions leaves a newer version number standing, so the account looks newer at
    // every later start as well. The signature, or the bare date in its early form, shows that its
    // last writer was already a game like this one, and no further backup is made.
    bool knowsMore = IsOlder(CURRENT_STATE_VERSION, account->stateVersion) && writer != SignatureOn(*account) &&
                     writer != account->lastUpdateDate;
    if (!whole || knowsMore) BackUp(accountText, heroText);
    records.GameState = std::move(account);
    records.isWhole = whole;
    return true;
}

// Needs an account in the records, so call it only after GetStateFromLocalSave has returned true
// or with a new account. The conversion works on the installed GameState and has to follow
// LoadState.
void SaveManager::LoadLocalData(Records records) {
    records.GameState->lastUpdateDate = DateText(Calendar::UtcNow());
    LoadState(std::move(records));
    CheckStateVersions();
}

void SaveManager::LoadState(Records records) {
    GameState = std::move(records.GameState);
    playerStateData = std::move(records.playerStateData);
    auto& hero = playerStateData;
    // Older versions of the game saved the account's copy of a hero less often than the hero.
    if (hero && !hero->id.empty())
        for (auto* copy : GameState->HeroesUnderWay())
            if ((*copy)->id == hero->id) *copy = hero;

    // The hero and the account's copies may now be one record under several pointers. The set sees
    // to it that each record is rebuilt once.
    std::set<PlayerStateData*> heroes;
    if (hero) heroes.insert(hero.get());
    for (auto* each : GameState->AllHeroes()) heroes.insert(each->get());
    for (auto* each : heroes) ReInitializeStateCharacterStats(*each);
}

// Rebuilds the perk objects from the saved ids. The list is cleared first, so that a second call
// doesn't double it. Ids that the registry doesn't know are passed over but stay in the record.
// Without a registry nothing is touched.
void SaveManager::ReInitializeStateCharacterStats(PlayerStateData& state) {
    auto* registry = AssetDataManager::Instance();
    if (!registry) return;
    auto& stats = state.currentStats;
    stats.allCurrentPerks.clear();
    for (int id : state.CurrentPerks)
        if (auto perk = registry->AllPerksByID().find(id); perk != registry->AllPerksByID().end())
            stats.allCurrentPerks.push_back(perk->second);
    std::vector<Shared<Perk>> perksOfCurses;
    for (int id : state.CurrentModifiers) {
        auto found = registry->AllModifiersByID().find(id);
        if (found == registry->AllModifiersByID().end()) continue;
        // Modifiers of other kinds give null here and add no perks.
        if (auto* curse = dynamic_cast<const BattleModifier*>(found->second.get()))
            perksOfCurses.insert(perksOfCurses.end(), curse->perksToApplyToAllies.begin(),
                                 curse->perksToApplyToAllies.end());
    }
    stats.AddTemporalPerks(perksOfCurses);
}

// Makes a fresh record from the class and its optional starting items. It is neither installed nor
// saved here; InitBaseState does both.
HeroRecord SaveManager::CreateStateData(const ClassScriptable& classScriptable) {
    auto hero = std::make_shared<PlayerStateData>();
    hero->id = NewGuid();
    hero->Class = NameOf(classScriptable.Class);
    hero->currentStats = classScriptable.baseStats.Clone();
    hero->playerTileIndex = -1;
    hero->lastPopupOpened.emplace();
    if (classScriptable.startingInventory) {
        hero->Inventory = classScriptable.startingInventory->itemData;
        hero->ItemPriorityOrder = classScriptable.startingInventory->OrderSlots;
    }
    if (classScriptable.startingBackpack) hero->backPack = classScriptable.startingBackpack->itemData;
    // Runs after both lists are filled, since it adds one entry for each item, with the slot as
    // the link between them.
    for (auto* items : {&hero->Inventory, &hero->backPack})
        for (auto& item : *items) hero->itemPersistantData.push_back({.slot = item.slot});
    // Only ids are stored; the perk objects come from ReInitializeStateCharacterStats.
    for (auto& perk : classScriptable.startingPerks) hero->CurrentPerks.push_back(perk->ID);
    hero->playerDeravSkinSelection = classScriptable.playerDeravSkinSelection;
    return hero;
}

void SaveManager::SaveGameState(bool alsoSaveCloudState) {
    // Once asked for, the online copy stays asked for until the next write, even if later calls in
    // the frame pass false.
    saveOnline |= alsoSaveCloudState;
    if (!IsRunning(writing)) writing = Tasks::Start(this, WriteAtEndOfFrame());
}

Task<> SaveManager::WriteAtEndOfFrame() {
    co_await EndOfFrame();
    WriteNow();
}

void SaveManager::WriteNow(SaveFile::Changes preferences) {
    // A write that still waits for the end of the frame would only repeat this one.
    StopTask(writing);
    if (!GameState) return; // the game may be paused while it still starts
    auto* game = GameManager::Instance();
    // The live player writes its objects into the record before the texts are made. One that
    // belongs to another record is left out.
    if (game && game->playerState && game->playerState->record == playerStateData) game->playerState->WriteObjects();
    // Has to come before the account's text and the signature, as both contain the new date.
    SaveGameStateDates();
    GameState->createdFromDeviceUID = Device::Identifier();
    CrashReportContext::UpdatePlayerGameStateKeyMetadata(GameState.get());
    CrashReportContext::UpdatePlayerStateKeyMetadata(playerStateData.get());

    auto account = ToSaveText(*GameState), hero = playerStateData ? ToSaveText(*playerStateData) : "";
    auto changes = std::move(preferences);
    // These keys are set after the caller's own changes and win over them. All of it goes to
    // Preferences in one call, so account, hero and signature belong together.
    changes[GAME_SAVE_PATH] = account;
    changes[CHARACTER_SAVE_PATH] = hero;
    changes[lastWriter] = SignatureOn(*GameState);
    // After a deletion the hero's key is removed instead of being left with an empty text. The
    // mark holds until a hero is written again.
    if (playerStateData) heroIsDeleted = false;
    else if (heroIsDeleted) changes[CHARACTER_SAVE_PATH].reset();
    Preferences::Change(std::move(changes));
    // The request is used up even when writing online isn't allowed at the moment. The texts can
    // be moved because the local changes hold copies.
    if (std::exchange(saveOnline, false) && MayWriteOnline())
        SaveOnline({{CLOUD_GAME_SAVE_PATH, std::move(account)}, {CLOUD_CHARACTER_SAVE_PATH, std::move(hero)}});
}

void SaveManager::SaveGameStateDates() {
    auto now = DateText(Calendar::UtcNow());
    GameState->lastUpdateDate = now;
    if (ParseDate(GameState->stateCreationDate) == Date()) GameState->stateCreationDate = now;

    // A damaged text may hold any span; half of the longest leaves room to add to.
    auto played = std::min(ParseTimeSpan(GameState->totalPlayTime), TimeSpan::max() / 2);
    // Adds the time since the last save and starts counting anew, so no span counts twice: 10
    // minutes saved and 2 more give 12, and the next save adds only what follows.
    GameState->totalPlayTime = SavedTimeSpan(played + TimeSpentPlayingFromLastSave.Elapsed());
    TimeSpentPlayingFromLastSave.Restart();
}

void SaveManager::InitBaseState(HeroRecord state) {
    playerStateData = std::move(state);
    auto* game = GameManager::Instance();
    // A live player of another record must not outlive the change of hero.
    if (game && game->playerState && game->playerState->record != playerStateData) game->playerState = nullptr;
    SaveGameState();
}

void SaveManager::DeletePlayerState() {
    heroIsDeleted = true;
    // A fallen champion or daily hero leaves the story run alone.
    auto& story = GameState->currentDeravState;
    // Compared by id, so that a separate copy of the same hero counts too. This needs
    // playerStateData and therefore stands before the reset.
    if (story && playerStateData && story->id == playerStateData->id) story = nullptr;
    ResetPlayerState();
    SaveGameState();
}

void SaveManager::AddEnemyPlayerDataRound(ArenaSnapshot data, int round) {
    GameState->arenaRoundEnemies.File(std::move(data), round);
}

void SaveManager::AddPlayerDataRound(const PlayerStateData& data, int round) {
    auto snapshot = std::make_shared<ArenaPlayerStateData>();
    // A snapshot of its own, which is filed under the round; the inventories are saved only if
    // File accepts it.
    snapshot->OverrideState(data);
    if (GameState->arenaRoundPlayerInventories.File(std::move(snapshot), round)) SaveArenaInventories();
}

void SaveManager::DeleteDailyPlayerState(const std::string& seed) {
    // Changes the account in memory and starts no save; the caller has to ask for one.
    GameState->DailyRunState.LatestDailyRunStatesBySeed.Remove(seed);
}

void SaveManager::CheckStateVersions() {
    auto& account = *GameState;
    // A copy, because the account's version is overwritten before the old one is compared with
    // 0.0.8.
    auto version = account.stateVersion;
    if (IsOlder(CURRENT_STATE_VERSION, version)) return; // or the newer game would convert it once more
    account.stateVersion = CURRENT_STATE_VERSION;
    if (account.MigratedArenaState || !IsOlder(version, "0.0.8")) return; // since then its standing has today's form

    // The totals are floats from a saved text. Capped at 1e9 each, they fit an int, and so does
    // their sum of at most 2,000,000,000.
    auto count = [](float total) { return int(std::clamp(total, 0.f, 1e9f)); };
    int wins = count(account.totalWins), losses = count(account.totalLoses);
    account.bestArenaWinRateState.Clear();
    // 12 wins and 8 losses become {20, 12, 8}: battles, wins, losses.
    account.bestArenaWinRateState["NONE"] = {wins + losses, wins, losses};
    account.currentArenaWinRateState.Clear();
    // The old standing is kept as the best one before the current one starts again at 10.
    account.bestEloReached = account.currentElo;
    account.currentElo = 10;
    account.totalWins = account.totalLoses = 0;
    account.MigratedArenaState = true;
}

// Moves the old flat list of ids into the dictionary. The list is emptied at the end, so a second
// call has nothing left to move.
void SaveManager::SanitizeSkinState() {
    auto& skins = GameState->unlockedSkinDictonary;
    for (auto& id : GameState->unlockedSkinIDs) {
        auto retired =
            std::find_if(std::begin(retiredSkins), std::end(retiredSkins), [&](auto& skin) { return skin.id == id; });
        // A skin still in use only needs an entry. A retired one unlocks a style instead:
        // headgear_accesory_common_hood_green adds style 1 to headgear_accesory_common_hood.
        if (retired == std::end(retiredSkins)) skins[id];
        else skins[retired->mainSkin].styleIndexUnlocks.push_back(retired->style);
    }
    GameState->unlockedSkinIDs.clear();
}

std::string SaveManager::LoadPref(std::string_view key) { return Preferences::GetText(key); }
void SaveManager::SavePref(std::string_view key, std::string text) { Preferences::SetText(key, std::move(text)); }
void SaveManager::DeletePref(std::string_view key) { Preferences::Delete(key); }
// Takes the numbered backups and the signature along, as they lie in the same Preferences.
void SaveManager::DeleteAllData() { Preferences::DeleteAll(); }
