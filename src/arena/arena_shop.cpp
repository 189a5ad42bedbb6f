/*
 * Works out what the arena sells, at what price, and what a purchase does to the current hero.
 * Open rebuilds the offers from the account's ArenaState, with new ones from Fill where a round
 * begins, and Keep writes them back after a change. A purchase pays from the run's purse before it
 * changes hero or offers, so a refusal leaves both as they were.
 */
#include "arena/arena_shop.h"

#include "arena/arena_economy_so.h"
#include "battle/combatants/enemy_ai_base.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/purse.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "engine/log.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

namespace {

constexpr int lastTier = 5; // of levels that change what is offered

bool Pay(int gold) { return Purse::OfRun().Pay({.gold = float(gold)}); }

std::vector<ArenaItemData> ToRecords(const std::vector<ArenaShop::Offer>& offers, bool onlyFrozen) {
    std::vector<ArenaItemData> records;
    for (auto& offer : offers)
        if (offer.isFrozen || !onlyFrozen) records.push_back({offer.item->ItemID, offer.metadata});
    return records;
}

// An invitation for one of the guests that are known in the arena.
std::vector<ArenaShop::Offer> Invitations(int tier, Rarity rarity) {
    auto& economy = ArenaEconomySO::Get();
    std::vector<ArenaShop::Offer> all;
    for (auto& enemy : economy.allEnemiesForNecro) {
        auto item = AssetDataManager::Instance()->GetNecronomiconItemByEnemy(*enemy);
        if (item->rarity != rarity) continue;
        // Tier and enemy go into the metadata, so invitations with the same ItemID can still
        // differ. Open therefore compares both when it looks for locks.
        NecronomiconCapturedSoulData soul{item->ItemID, tier, enemy->enemyID, "Arena_Zone", economy.soulsExtraHealth};
        all.push_back({item, ToSaveText(soul)});
    }
    return all;
}

} // namespace

int ArenaShop::Offer::Price() const { return ArenaEconomySO::Get().GetItemCost(item->rarity); }
WholeCard ArenaShop::Offer::Card() const { return {.id = item->ItemID, .metadata = metadata}; }

// ---- The offers

Shared<ItemScriptable> ArenaShop::FindItem(int id) {
    auto item = ItemManager::GetClone(id);
    if (!item) Log::Error("the arena's shop offers an item that doesn't exist: " + std::to_string(id));
    return item;
}

void ArenaShop::Open(SeededRandom& random) {
    auto& arena = Account().arenaState;
    bool goesOn = arena.savedShopData.size() > 1;
    // A copy, because wasLocked strikes out each lock it has used. When goesOn is false, the loop
    // below runs over frozenItemsData itself, which must not shrink meanwhile.
    auto locked = arena.frozenItemsData;
    auto wasLocked = [&](const ArenaItemData& card) {
        auto lock = std::ranges::find_if(locked, [&](auto& each) {
            return each.ItemID == card.ItemID && each.PersistantMetadata == card.PersistantMetadata;
        });
        // With two equal cards and one lock, the first record takes the lock and the second ends
        // here, unfrozen.
        if (lock == locked.end()) return false;
        locked.erase(lock); // of two equal cards each has its own
        return true;
    };
    offers.clear();
    for (auto& record : goesOn ? arena.savedShopData : arena.frozenItemsData)
        if (auto item = FindItem(record.ItemID)) offers.push_back({item, record.PersistantMetadata, wasLocked(record)});
    if (!goesOn) Fill(offers, Hero().playerClass, Hero().baseStats.Level, random);
    Keep();
}

void ArenaShop::Fill(std::vector<Offer>& offers, std::string_view playerClass, int level, SeededRandom& random) {
    auto& economy = ArenaEconomySO::Get();
    // Level 1 gives tier 0 and level 6 gives tier 5, where higher levels stay too.
    int tier = std::clamp(level - 1, 0, lastTier);
    while (offers.size() < size) {
        auto rarity = economy.GetRarityWeightedList(tier).Get(&random)->rarity;
        // For this class the sixth place, index 5, becomes an invitation, whatever the first five
        // hold. The rarity is drawn before this is known, so the stream is used in the same way
        // for other classes.
        bool invites = playerClass == NameOf(PlayerClass::NECROMANCER) && offers.size() == size - 1;
        if (invites && rarity == Rarity::EPIC) rarity = Rarity::UNCOMMON;
        std::vector<Offer> candidates;
        if (invites) candidates = Invitations(tier, rarity);
        else
            for (auto& item : economy.allItemsInArena)
                if (item->rarity == rarity) candidates.push_back({item, ""});
        if (candidates.empty()) throw std::logic_error("the arena has nothing of that rarity");
        offers.push_back(Chance::Of(candidates));
    }
}

void ArenaShop::Keep() const {
    auto& arena = Account().arenaState;
    // A record doesn't say whether its card is locked: a locked card is one that stands in the
    // second list as well.
    arena.savedShopData = ToRecords(offers, false);
    arena.frozenItemsData = ToRecords(offers, true);
}

bool ArenaShop::BuyCard(size_t index) {
    // Paying comes last in the test, so a wrong index costs nothing. The erase removes the bought
    // offer and moves later ones down by one, so the caller has to take its Card() beforehand.
    if (index >= offers.size() || !Pay(offers[index].Price())) return false;
    offers.erase(offers.begin() + long(index));
    Keep();
    return true;
}

// ---- The hero's own cards

std::optional<int> ArenaShop::UpgradePrice(const ItemScriptable& item) {
    // The better card takes over the same cells, so a different size rules it out. The price goes
    // by the rarity of the present card, not of the better one.
    if (!item.Upgrade || item.Upgrade->size != item.size) return std::nullopt;
    return ArenaEconomySO::Get().GetUpgradeValue(item.rarity);
}

bool ArenaShop::UpgradeCard(const ItemData& grid, vec2 slot) {
    auto price = UpgradePrice(*grid.CardAt(slot).MakeItem());
    if (!price || !Pay(*price)) return false;
    Hero().UpgradeItem(grid, slot, PlayerState::UpgradeGoes::ToSameCells);
    return true;
}

// ---- What there is always

bool ArenaShop::Has(ArenaGoods goods) const {
    return goods != ArenaGoods::Offers || !std::ranges::all_of(offers, &Offer::isFrozen);
}

int ArenaShop::Price(ArenaGoods goods, EnergyType type) {
    auto& economy = ArenaEconomySO::Get();
    auto& arena = Account().arenaState;
    switch (goods) {
    // With reRollTimes at 0 new offers cost 1, with 4 they cost 5.
    case ArenaGoods::Offers: return arena.reRollTimes + 1;
    case ArenaGoods::Experience: return economy.GetExpCost(Hero().baseStats.Level - 1).Cost;
    case ArenaGoods::Health: return economy.GetHPUpgradeCost(arena.arenaHPUpgradeLevel);
    case ArenaGoods::Energy: return economy.GetEnergyCost(Hero(), type);
    }
    throw std::logic_error("nobody sells that");
}

bool ArenaShop::Buy(ArenaGoods goods, EnergyType type, SeededRandom& random) {
    // The price is settled before Give, which raises the counters that the next price depends on.
    if (!Has(goods) || !Pay(Price(goods, type))) return false;
    Give(goods, type, random);
    return true;
}

void ArenaShop::Give(ArenaGoods goods, EnergyType type, SeededRandom& random) {
    auto& arena = Account().arenaState;
    auto& stats = Hero().baseStats;
    switch (goods) {
    case ArenaGoods::Offers:
        // Locked offers close up at the front in their old order; if two are left, Fill adds four.
        std::erase_if(offers, [](auto& offer) { return !offer.isFrozen; });
        Fill(offers, Hero().playerClass, stats.Level, random);
        arena.reRollTimes++;
        return Keep();
    case ArenaGoods::Experience: return GiveExperience();
    case ArenaGoods::Health:
        arena.arenaHPUpgradeLevel++;
        // Maximum and current health rise by the same amount, so a wounded hero lacks as much as
        // before.
        stats.BaseMaxHp += ArenaEconomySO::HPPerUpgrade;
        stats.CurrentHP += ArenaEconomySO::HPPerUpgrade;
        return;
    case ArenaGoods::Energy: return Hero().AddEnergyToDeckState(type, true);
    }
}

void ArenaShop::GiveExperience() {
    auto& hero = Hero();
    // A reference, so the experience is looked up with the old level while the event carries the
    // level after the gain.
    int& level = hero.baseStats.Level;
    if (hero.GainExperience(ArenaEconomySO::Get().GetExpCost(level - 1).Exp))
        QuestEvents::Instance()->OnReachedLevel.Raise(level);
}
