/*
 * Turns stored or made-up builds into rivals for the current arena round. Picking and building are
 * two steps: GetEnemy yields a snapshot, and GeneratePlayerState makes a fighting state from it.
 * The cloud source reads the account's fetched rounds and gives null when none of a round's builds
 * passes the check, upon which ArenaManager::ChooseOpponent turns to the random source. That one
 * draws a class and lets a bot spend a budget that grows with the round.
 */
#include "arena/arena_enemy_repository.h"

#include "arena/arena_bot.h"
#include "arena/arena_economy_so.h"
#include "arena/arena_manager.h"
#include "battle/combatants/turn_brains.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

// ---- Others

// Their builds come from other devices, and may be of any version.
static bool IsPlayable(const ArenaPlayerStateData& build) {
    // An item must be known here and lie wholly in the grid: one that is 2 wide at column 3 ends
    // at 5, so the grid needs at least 5 columns.
    auto isInGrid = [](const ItemSerializableData& item) {
        auto known = ItemManager::GetClone(item.id);
        if (!known) return false;
        vec2 end = item.slot + known->size;
        auto room = vec2(PlayerState::inventorySize);
        return item.slot.x >= 0 && item.slot.y >= 0 && end.x <= room.x && end.y <= room.y;
    };
    // None is the exclusive end of the colours, so a deck that holds it is refused.
    auto isColour = [](EnergyType type) { return type >= EnergyType::RedEnergy && type < EnergyType::None; };
    return ArenaManager::FindClass(build.Class) && build.Level >= 1 && !build.EnergyDeckStored.empty() &&
           build.itemPersistantData.size() >= build.Inventory.size() &&
           std::ranges::all_of(build.EnergyDeckStored, isColour) && std::ranges::all_of(build.Inventory, isInGrid);
}

ArenaSnapshot ArenaCloudEnemyRepository::GetEnemy(int round) {
    auto& rounds = Account().arenaRoundEnemies.arenaRoundMementos;
    if (round < 1 || size_t(round) > rounds.size()) return nullptr;
    // A copy, so that sorting out unplayable builds leaves the account's list as it is.
    auto builds = rounds[size_t(round) - 1].mementos;
    std::erase_if(builds, [](auto& build) { return !build || !IsPlayable(*build); });
    return builds.empty() ? nullptr : Chance::Of(builds);
}

std::shared_ptr<PlayerState> ArenaCloudEnemyRepository::GeneratePlayerState(const ArenaPlayerStateData& data) {
    return PlayerState::CopyOf(data);
}

// ---- Somebody made up

ArenaSnapshot ArenaRandomEnemyRepositorySO::GetEnemy(int) {
    auto& classes = Game().ArenaDeravClasses();
    // Needs at least one class, and a Range that leaves out its upper bound.
    auto& heroClass = *std::next(classes.begin(), Chance::Range(0, int(classes.size())))->second;
    auto snapshot = std::make_shared<ArenaPlayerStateData>();
    snapshot->OverrideState(*SaveManager::CreateStateData(heroClass));
    snapshot->playerDeravSkinSelection = PlayerSkinItemManager::Instance()->GetStrangersLook(heroClass);
    return snapshot;
}

void ArenaRandomEnemyRepositorySO::MakePlan(PlayerState& rival) {
    auto& arena = Account().arenaState;
    // Seeded by run and level, so a resumed fight gets the same plan again.
    SeededRandom random(
        SeedManager::ConvertSeedToEightDigitInt(arena.seed + " plan " + std::to_string(arena.arenaLevel)));
    rival.AutoClassSkillData.conditionJson = RandomSkillPlan(rival.playerClass, random);
}

std::shared_ptr<PlayerState> ArenaRandomEnemyRepositorySO::GeneratePlayerState(const ArenaPlayerStateData& data) {
    auto state = PlayerState::CopyOf(data);
    // The bot starts with an empty grid; just the priority order is taken over.
    state->currentInventory->Init(PlayerState::inventorySize, {}, {}, data.ItemPriorityOrder);
    // Draws from the run's item stream, which exists once ArenaManager::ResumeHero has run.
    auto& random = ArenaManager::Instance()->SeedSubSystem->ItemsSeededSystem.Random;
    int round = Account().arenaState.arenaLevel + 1;
    ArenaBot(*state, random).Shop(ArenaEconomySO::Get().GoldPerRound * round, round);
    MakePlan(*state);
    state->InitEnergyDeck();
    // Health is filled last, when the bot can no longer change its maximum.
    state->baseStats.CurrentHP = state->baseStats.MaxHP();
    return state;
}
