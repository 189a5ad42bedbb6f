#include "arena/arena_enemy_repository.h"

#include "arena/arena_economy_so.h"
#include "arena/arena_shop.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/random_extensions.h"
#include "core/save_manager.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/perk_offer.h"

// ---- Others

ArenaSnapshot ArenaCloudEnemyRepository::GetEnemy(int round) {
    auto& rounds = Account().arenaRoundEnemies.arenaRoundMementos;
    if (round < 1 || size_t(round) > rounds.size()) return nullptr;
    auto builds = rounds[size_t(round) - 1].mementos;
    std::erase_if(builds, [](auto& build) { return !build || build->Class.empty(); });
    return builds.empty() ? nullptr : builds[size_t(Chance::Range(0, int(builds.size())))];
}

std::shared_ptr<PlayerState> ArenaCloudEnemyRepository::GeneratePlayerState(const ArenaPlayerStateData& data) {
    auto state = std::make_shared<PlayerState>();
    state->LoadState(data);
    return state;
}

// ---- Somebody made up

ArenaSnapshot ArenaRandomEnemyRepositorySO::GetEnemy(int) {
    auto& classes = Game().ArenaDeravClasses();
    auto chosen = std::next(classes.begin(), Chance::Range(0, int(classes.size())));
    auto snapshot = std::make_shared<ArenaPlayerStateData>();
    snapshot->OverrideState(*SaveManager::CreateStateData(*chosen->second));
    snapshot->Inventory.clear();
    snapshot->itemPersistantData.clear();
    return snapshot;
}

std::shared_ptr<PlayerState> ArenaRandomEnemyRepositorySO::GeneratePlayerState(const ArenaPlayerStateData& data) {
    auto& economy = ArenaEconomySO::Get();
    auto state = std::make_shared<PlayerState>();
    state->LoadState(data);
    auto& stats = state->baseStats;
    SeededRandom random(Chance::Range(0, 100'000'000));
    int gold = economy.GoldPerRound * (Account().arenaState.arenaLevel + 1), healthBought = 0;
    std::vector<ArenaShop::Offer> offers;
    while (gold > 0) {
        ArenaShop::Fill(offers, state->playerClass, stats.Level, random);
        vec2 slot;
        auto offer = std::ranges::find_if(offers, [&](auto& each) {
            return each.Price() <= gold && PlayerState::CheckIfCanAddItem(*each.item, *state->currentInventory, slot);
        });
        auto& lesson = economy.GetExpCost(stats.Level - 1);
        int levelCost = state->ExperienceToLevelUp() / lesson.Exp * lesson.Cost;
        bool hasCards = state->currentInventory->itemData.size() > 1;
        if (offer != offers.end() && (!hasCards || Chance::Range(0, 2) == 0)) {
            gold -= offer->Price();
            state->AddItem(*offer->item, false, false, offer->metadata);
            offers.erase(offer);
        } else if (hasCards && levelCost <= gold) {
            gold -= levelCost;
            stats.Level++;
            auto perks = PerkOffer::NotOwned(*state, economy.allArenaPerks);
            std::erase_if(perks, [&](auto& perk) { return perk->MinimunLevel > stats.Level; });
            if (!perks.empty()) stats.AddPerk(GetRandom(random, perks));
        } else if (int cost = economy.GetHPUpgradeCost(healthBought); hasCards && cost <= gold) {
            gold -= cost;
            healthBought++;
            stats.BaseMaxHp += ArenaEconomySO::HPPerUpgrade;
        } else {
            gold--;
            offers.clear();
        }
    }
    stats.CurrentHP = stats.MaxHP();
    return state;
}
