/*
 * Plays a rival's visit to the shop. Shop collects what the bot could do now, draws one option by
 * weight, takes its cost and runs its callback, until the gold is spent. The options are built
 * anew after each step, because every purchase may change the gold, the store, the cards or the
 * prices. Options that can't be paid or make no sense return nothing and are left out of the draw.
 */
#include "arena/arena_bot.h"

#include "arena/arena_economy_so.h"
#include "classes/class_scriptable.h"
#include "core/player_state.h"
#include "core/weighted_list.h"
#include "engine/numbers.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/perk_offer.h"

using Option = std::optional<ArenaBotWeight>;

namespace {

// The lowest rarity, 0, weighs 5, and each step above it adds 5 more.
float WeightOf(Rarity rarity) { return 5 * float(rarity) + 5; }

} // namespace

void ArenaBot::Shop(int gold, int round) {
    currentGold += gold;
    FillStore();
    // Reroll is in the list whatever else is missing, and costs 1, so the draw has at least one
    // option.
    while (currentGold > 0) {
        auto options = Options(round);
        std::vector<float> weights;
        for (auto& option : options) weights.push_back(option.weight);
        auto& chosen = options[size_t(GetRandomRouletteWheelSelection(weights, &random))];
        // A sale has a negative cost, so this line pays the bot instead.
        currentGold -= chosen.GoldCost;
        // The callback may hold indices and slots that were taken when the options were built, so
        // only one of them may run before the list is made again.
        chosen.callback();
    }
}

std::vector<ArenaBotWeight> ArenaBot::Options(int round) {
    std::vector<ArenaBotWeight> options;
    for (auto& option : {Buy(), LevelUp(round), Upgrade(), CheckForEnergyUpgrade(EnergyType::RedEnergy),
                         CheckForEnergyUpgrade(EnergyType::BlueEnergy), CheckForEnergyUpgrade(EnergyType::GreenEnergy),
                         GetHealthier(round), Sell(), Option(Reroll())})
        if (option) options.push_back(*option);
    return options;
}

// ---- Cards

void ArenaBot::FillStore() { ArenaShop::Fill(itemsInStore, hero.playerClass, hero.baseStats.Level, random); }

Option ArenaBot::Buy() {
    constexpr size_t leastCards = 2;
    constexpr float taste = 5; // in gold: the cheapest isn't always the best
    size_t best = itemsInStore.size();
    float bestPrice = 0;
    for (size_t i = 0; i < itemsInStore.size(); i++) {
        auto& offer = itemsInStore[i];
        vec2 slot;
        // Cards that cost too much or find no room in the inventory are passed over.
        if (offer.Price() > currentGold || !PlayerState::CheckIfCanAddItem(*offer.item, *hero.currentInventory, slot))
            continue;
        // The added 0 to 5 can turn the order round: a card for 10 with 4.5 added loses to one for
        // 13 with 1 added.
        float price = float(offer.Price()) + Chance::Range(0.f, taste);
        // While best equals the size of the store nothing was found yet, and the first fitting
        // offer is taken at any price.
        if (best < itemsInStore.size() && price >= bestPrice) continue;
        best = i;
        bestPrice = price;
    }
    if (best == itemsInStore.size()) return {};

    // A copy, since the callback erases the offer from the store before it adds the card.
    auto offer = itemsInStore[best];
    // With fewer than two cards, 1000 more makes buying nearly certain; otherwise rarity alone
    // decides.
    float need = hero.currentInventory->itemData.size() < leastCards ? 1000 : 0;
    auto buy = [this, best, offer] {
        itemsInStore.erase(itemsInStore.begin() + long(best));
        FillStore();
        hero.AddItem(offer.Card(), false, false);
    };
    return ArenaBotWeight{WeightOf(offer.item->rarity) + need, buy, offer.Price()};
}

// The better card takes the cells of the old one. A rival pays by the better card's rarity, a player by the old one's.
Option ArenaBot::Upgrade() {
    // The candidates are copies that end with this method, so the callback keeps just the slot of
    // the card.
    std::vector<ItemSerializableData> candidates;
    for (auto& item : hero.currentInventory->itemData)
        if (ArenaShop::UpgradePrice(*item.itemInfo)) candidates.push_back(item);
    if (candidates.empty()) return {};

    auto& item = Chance::Of(candidates);
    auto better = item.itemInfo->Upgrade;
    int price = ArenaEconomySO::Get().GetUpgradeValue(better->rarity);
    if (price > currentGold) return {};
    auto upgrade = [this, slot = item.slot] {
        hero.UpgradeItem(*hero.currentInventory, slot, PlayerState::UpgradeGoes::ToSameCells);
    };
    return ArenaBotWeight{WeightOf(item.itemInfo->rarity), upgrade, price};
}

// The least of its cards, when something better could be had for what it brings.
Option ArenaBot::Sell() {
    constexpr size_t leastCards = 3;
    auto& economy = ArenaEconomySO::Get();
    auto& items = hero.currentInventory->itemData;
    if (items.size() < leastCards) return {};
    auto best = Rarity::COMMON;
    for (auto& offer : itemsInStore) best = std::max(best, offer.item->rarity);

    const ItemSerializableData* least = nullptr;
    int candidates = 0;
    for (auto& item : items) {
        auto rarity = item.itemInfo->rarity;
        // A card qualifies if it is below the best rarity on offer and its price closes the gap:
        // with 4 gold and a card that brings 2, a best rarity that costs 7 is still out of reach.
        if (rarity >= best || currentGold + economy.GetTrashValue(rarity) < economy.GetItemCost(best)) continue;
        candidates++;
        if (!least || rarity < least->itemInfo->rarity) least = &item;
    }
    if (!least) return {};
    auto rarity = least->itemInfo->rarity;
    // Grows with the number of such cards and the distance in rarity: three candidates, the least
    // of them two steps below the best offer, weigh 6.
    return ArenaBotWeight{float(candidates * (int(best) - int(rarity))),
                          [this, slot = least->slot] { hero.RemoveItem(slot, true); }, -economy.GetTrashValue(rarity)};
}

// More tempting when others usually see better cards.
ArenaBotWeight ArenaBot::Reroll() {
    int sum = 0;
    for (auto& offer : itemsInStore) sum += int(offer.item->rarity);
    // One rarity is drawn from the list for the hero's level, to compare the store with. The draw
    // advances the bot's random stream, even if the reroll isn't chosen.
    auto usual = ArenaEconomySO::Get().GetRarityWeightedList(hero.baseStats.Level).Get(&random)->rarity;
    // The average is rounded down: rarities 0, 1 and 1 give 0, which is poor beside a usual 1 and
    // triples the weight. The store must hold an offer here, or this divides by zero.
    bool isPoor = sum / int(itemsInStore.size()) < int(usual);
    auto reroll = [this] {
        itemsInStore.clear();
        FillStore();
    };
    return {float(Chance::Range(3, 5) * (isPoor ? 3 : 1)), reroll, 1};
}

// ---- The hero

int ArenaBot::LevelCost() const {
    auto& lesson = ArenaEconomySO::Get().GetExpCost(hero.baseStats.Level);
    // Counted in whole lessons: 20 experience missing, at 4 a lesson for 3 gold, cost 15.
    return hero.ExperienceToLevelUp() / lesson.Exp * lesson.Cost;
}

Option ArenaBot::LevelUp(int round) {
    if (currentGold < LevelCost()) return {};
    // Level 1 belongs to round 1 and level 6 to round 10. In round 5 the weight is thus 30 at
    // level 1, but only 3 at level 6.
    float reached = float(hero.baseStats.Level - 1) / 5 * 9 + 1; // the round in which others are as far
    return ArenaBotWeight{float(round) / reached * 6, [this] { Learn(); }, LevelCost()};
}

void ArenaBot::Learn() {
    auto& stats = hero.baseStats;
    stats.Level++;
    if (auto& levels = hero.currentClassData()->StatsPerLevel; !levels.empty())
        stats.AddPerk(levels[std::min(size_t(stats.Level) - 2, levels.size() - 1)].perksToAdd);
    // A copy, so that the filter below leaves the shared definition whole.
    auto perks = ArenaEconomySO::Get().allArenaPerks;
    std::erase_if(perks, [&](auto& perk) {
        return perk->MinimunLevel > stats.Level || PerkOffer::Holds(stats.allCurrentPerks, perk->ID);
    });
    if (!perks.empty()) stats.AddPerk(Chance::Of(perks));
}

void ArenaBot::TakeEnergies() {
    auto& colours = hero.currentClassData()->LevelUpEnergyWeights;
    std::vector<float> weights;
    for (auto& colour : colours) weights.push_back(colour.weight);
    // One energy for each level above the first: a hero of level 4 draws three.
    for (int level = 1; level < hero.baseStats.Level; level++) {
        auto drawn = size_t(GetRandomRouletteWheelSelection(weights, &random));
        hero.AddEnergyToDeckState(colours[drawn].energyType, false);
    }
}

// As often as its cards ask for the colour.
Option ArenaBot::CheckForEnergyUpgrade(EnergyType energyType) const {
    if (currentGold < LevelCost()) return {};
    long asked = 0;
    for (auto& item : hero.currentInventory->itemData)
        asked += std::count(item.itemInfo->cost->begin(), item.itemInfo->cost->end(), energyType);
    // A colour that no card asks for isn't offered; otherwise each time it is asked for adds 1.3
    // to the weight.
    if (asked == 0) return {};
    return ArenaBotWeight{float(asked) * 1.3f, [this, energyType] { hero.AddEnergyToDeckState(energyType, false); },
                          ArenaEconomySO::Get().GetEnergyCost(hero, EnergyType::RedEnergy)};
}

Option ArenaBot::GetHealthier(int round) {
    int price = ArenaEconomySO::Get().GetHPUpgradeCost(arenaHpLevel);
    if (!buysHealth || price > currentGold) return {};
    // The wish fades with each upgrade: its upper end is 4 at first, 1 after three, and stays at
    // 0.5 from the fourth on.
    float wish = Chance::Range(0.3f, std::max(0.5f, 4 - float(arenaHpLevel)));
    auto getHealthier = [this] {
        // Raises the price that the next look at this option asks for.
        arenaHpLevel++;
        hero.baseStats.AddPerk(Definitions::Find<Perk>("Perks/Event_HP10")); // perks are kept if the fight is left
    };
    // Rounded to a whole weight: round 4 with a wish of 1.2 gives 2.4, so 2.
    return ArenaBotWeight{std::nearbyint(float(round) / 2 * wish), getHealthier, price};
}
