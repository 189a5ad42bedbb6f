/*
 * Turns the authored numbers of an item into what it is worth to its holder, and also prices and
 * scores it. WorkOutFor runs two steps in a fixed order: UpdateStats rebuilds currentStats from
 * baseStats, then ModifyItemByEnergies adds the energy bonuses to those fresh actions in place.
 * The scores read currentStats and so give 0 before the first rebuild, while the price follows
 * from rarity, the zone and the tower's resets.
 */
#include "items/item_scriptable.h"

#include "core/condition.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/json.h"
#include "items/item_action_effects.h"
#include "items/item_passive.h"
#include "perks/statuses/status_effect.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

REFLECTION(ItemStats, void, actions, Passives, Uses)
REFLECTION_TYPE(ItemScriptable, Definition, ItemID, sprite, spriteTint, itemTemplate, size, ShowsInBestiary,
                familyItems, cost, Name, ExtraDescription, UsesPerTurn, energyInfluenceMultiplier,
                extraEnergyInfluenceMultiplier, baseStats, model, Upgrade, rarity, requirements, category, Points)

const std::map<StatusType, float> ItemScriptable::statusPoints{
    {StatusType::Burn, 3},        {StatusType::Dodge, 10},    {StatusType::Freeze, 6},      {StatusType::HealRegen, 4},
    {StatusType::Petrify, 10},    {StatusType::Poison, 2},    {StatusType::Slow, 5},        {StatusType::Thorn, 2},
    {StatusType::Stun, 8},        {StatusType::Weaken, 5},    {StatusType::AntiPoison, 20}, {StatusType::Bleeding, 5},
    {StatusType::Guarded, 10},    {StatusType::Guarding, 10}, {StatusType::AntiStun, 10},   {StatusType::MegaBurn, 10},
    {StatusType::Camouflage, 15}, {StatusType::Haste, 5}};

// Actions and passives are cloned one by one, so that changing them on the copy leaves the source
// alone. currentStats starts empty, so the copy needs WorkOutFor or UpdateStats before its numbers
// are read.
std::shared_ptr<ItemScriptable> ItemScriptable::Clone() const {
    auto clone = Copy(*this);
    clone->currentStats = {};
    for (auto& action : clone->baseStats.actions) {
        action = action.GetClone();
        action.FromItem = true;
    }
    for (auto& passive : clone->baseStats.Passives) passive = passive->GetClone();
    // Whoever listens to the source must not be told when the copy runs out.
    clone->OnItemDepleted.Clear();
    return clone;
}

void ItemScriptable::WorkOutFor(const CharacterStats* holder, bool canUseShrineUpgrade) {
    UpdateStats(holder);
    if (holder) ModifyItemByEnergies(holder->EnergyDeckStored, canUseShrineUpgrade);
}

// Clones each action so that later bonuses land on currentStats and not on baseStats. The holder
// plays no part here; an override may use it.
void ItemScriptable::UpdateStats(const CharacterStats*) {
    currentStats.Uses = baseStats.Uses;
    currentStats.actions.clear();
    currentStats.actions.reserve(baseStats.actions.size());
    for (auto& action : baseStats.actions) currentStats.actions.push_back(action.GetClone());
    currentStats.Passives = baseStats.Passives; // the same ones: allies know whose they are
}

void ItemScriptable::AfterRead() {
    if (Name.empty()) Name = name;
    bool leavesHand =
        std::ranges::any_of(baseStats.actions, [](auto& action) { return action.motion && action.motion->leavesHand; });
    std::string held = size == vec2(2) ? "Items/HeldLarge" : "Items/Held";
    // A 2 by 2 item with an action that leaves the hand gets Items/HeldLargeOnce; one of another
    // size without such an action gets Items/Held. A model that was authored stays.
    if (category != Category::None && !model) model = {held + (leavesHand ? "Once" : "")};
    static constexpr float influenceByCost[]{0, 0.2f, 0.4f, 0.65f, 0.9f};
    // An authored multiplier other than 0 stays. Two slots give 0.4; four or more stop at the last
    // entry, 0.9, so the index can't run past the table.
    if (energyInfluenceMultiplier == 0)
        energyInfluenceMultiplier = influenceByCost[std::min(cost->size(), std::size(influenceByCost) - 1)];
}

void ItemScriptable::ApplyChallenge(ItemAction&, float) const {}

// On a run that is the same for everybody it always is.
static bool IsShrineUpgraded() {
    auto* game = GameManager::Instance();
    auto* account = game ? game->CurrentGameState() : nullptr;
    if (!account) return false;
    auto& hero = game->CurrentPlayerState();
    return account->TownHallUpgrades.isShrineUpgraded() || (hero && hero->Rules().sameForEverybody);
}

// Adds to the actions in currentStats, so it must follow a fresh UpdateStats. For a cost of one
// red and one white, with 3 red, 3 blue and 1 white owned, red gives 0.5 * 3 = 1.5, blue 0, and
// white ((3 + 3 + 0) / 3 + 1) * 0.5 = 1.5.
void ItemScriptable::ModifyItemByEnergies(const std::vector<EnergyType>& energyDeckStored, bool canUseShrineUpgrade) {
    if (!canUseShrineUpgrade || !IsShrineUpgraded()) return;

    auto owned = [&](EnergyType type) {
        return float(std::count(energyDeckStored.begin(), energyDeckStored.end(), type));
    };
    auto share = [&](EnergyType type) {
        // An item without a cost has no share of any colour, which also avoids a division by zero.
        return cost->empty() ? 0 : float(std::count(cost->begin(), cost->end(), type)) / float(cost->size());
    };
    using enum EnergyType;
    RedEffectiveness = share(RedEnergy) * owned(RedEnergy);
    BlueEffectiveness = share(BlueEnergy) * owned(BlueEnergy);
    GreenEffectiveness = share(GreenEnergy) * owned(GreenEnergy);
    // White fits every slot: the colours count for it too, on average.
    WhiteEffectiveness =
        ((owned(RedEnergy) + owned(BlueEnergy) + owned(GreenEnergy)) / 3 + owned(WhiteEnergy)) * share(WhiteEnergy);

    // Green comes before blue here, unlike in the assignments above. The values are all floats, so
    // the compiler wouldn't notice a swap.
    for (auto& action : currentStats.actions)
        action.ModifyStatsByEnergies(RedEffectiveness, GreenEffectiveness, BlueEffectiveness, WhiteEffectiveness,
                                     energyInfluenceMultiplier);
}

bool ItemScriptable::CanBeShown() const { return Condition::AreMet(requirements); }

// A rarity of value 0 gives 20 gold, 1 gives 45 and 2 gives 70.
int ItemScriptable::baseGoldCost() const { return Round((float(rarity) + 0.8f) * 25); }

// extraShopPricePercent is a fraction of the base price, taken once and then once more for each
// reset; both parts are cut to whole gold separately. Base 45, 0.5 and 2 resets give 45 + 22 + 45
// = 112.
int ItemScriptable::goldCost() const {
    int price = baseGoldCost();
    auto* game = GameManager::Instance();
    auto zone = game ? game->CurrentZoneDefinition() : nullptr;
    if (!zone) return price;
    return price + int(zone->extraShopPricePercent * float(baseGoldCost())) +
           int(zone->extraShopPricePercent * float(TowerManager::Resets() * baseGoldCost()));
}

// Fills the list that cost already points to, so the pointer must not be null, and whoever shares
// the list sees the new slots.
void ReadCustom(const Json& json, std::shared_ptr<std::vector<EnergyType>>& cost, JsonForm form) {
    ReadValue(json, *cost, form);
}
void WriteCustom(const std::shared_ptr<std::vector<EnergyType>>& cost, std::string& out, JsonForm form) {
    out += WriteValue(*cost, form);
}

// A status missing from the table adds nothing, and its strength isn't looked at. Burn and Dodge
// together give (3 + 10) * 0.6 = 7.8.
static float PointsOf(const std::vector<std::shared_ptr<StatusEffect>>& statuses) {
    float points = 0;
    for (auto& status : statuses) {
        auto weight = ItemScriptable::statusPoints.find(status->StatusType());
        if (weight != ItemScriptable::statusPoints.end()) points += weight->second * 0.6f;
    }
    return points;
}

float ItemScriptable::OffenceScore() const {
    float score = 0;
    for (auto& action : currentStats.actions) {
        // A piercing action with 10 damage brings 7 + 5 = 12 points before its statuses and
        // effects.
        score += action.Damage() * 0.7f;
        if (action.pierceDamage) score += 5;
        score += PointsOf(action.self ? action.buffs : action.debuffs);
        for (auto& effect : action.CustomEffects) score += effect->OffencePoints();
    }
    return score;
}

float ItemScriptable::DefenseScore() const {
    float score = 0;
    for (auto& action : currentStats.actions) {
        score += PointsOf(action.self ? action.debuffs : action.buffs);
        // Healing counts in full but shield at 0.7: a shield of 10 and a heal of 5 give 12.
        score += action.ShieldAmount() * 0.7f + action.Heal();
        for (auto& effect : action.CustomEffects) score += effect->DefensePoints();
    }
    return score;
}
