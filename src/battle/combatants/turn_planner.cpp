/*
 * Picks the next energy and card for a combatant by playing out, on copies, how its hand can be
 * spread over its cards, and scoring each outcome in points of damage. Next first measures what
 * each living foe could deal, then runs Try once per foe on cards whose effects were worked out
 * against that foe. Try fills the cards recursively and hands each finished plan to a judge, which
 * remembers the best score. Only the first step of the winning plan is returned, and the character
 * is aimed at the foe that the plan was made for.
 */
#include "battle/combatants/turn_planner.h"

#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "classes/skill_activation_progress.h"
#include "classes/thief_skill.h"
#include "core/character_stats.h"
#include "core/player_state.h"
#include "items/inventory.h"
#include "items/item_action_effects.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/card_status.h"

namespace {

// The search grows as cards to the power of energies: four cards and five energies make 4^5 = 1024
// full plans for each foe. Energies past the fifth are neither placed nor counted as kept.
constexpr size_t mostEnergies = 5; // thought through at once

// What a thief's cards add up to: an energy is stolen whenever the meter is full.
struct Loot {
    float charge = 0, full = 0;
    int usesLeft = 0; // none for other classes
    const Item* last = nullptr;
    int energies = 0;

    static Loot Of(const Character& character) {
        auto* skill = dynamic_cast<const ThiefSkill*>(character.Skill.get());
        if (!skill) return {};
        auto& meter = *character.playerState->skillProgress;
        return {meter.currentDamageProgress, meter.maxDamageProgress, skill->usesPerTurn - skill->CurrentUses(),
                skill->LastCard()};
    }
    // Adds the slots of a card that has fired to the meter; the same card twice in a row starts it
    // from zero. With full at 5, a card of 3 slots and then another of 2 reach 5 and steal an
    // energy, while the first one fired twice only leaves a charge of 3.
    void Use(const Item& card, size_t slots) {
        if (usesLeft <= 0) return;
        charge = (last == &card ? 0 : charge) + float(slots);
        last = &card;
        if (charge < full) return;
        charge = 0;
        usesLeft--;
        energies++;
    }
    // A stolen energy counts 8 and a part-filled meter up to 5, so a charge of 3 out of 5 adds 3.
    // The test of full avoids a division by zero where there is no meter.
    float Worth() const { return 8 * float(energies) + (full > 0 ? 5 * charge / full : 0); }
};

struct Effect {
    float damage = 0, shield = 0, heal = 0, rest = 0;
    float price = 0; // in health
    int kept = 0;    // energies that were not used
    Loot loot;

    // Leaves out kept and loot, which the judge in Next weighs separately.
    float Worth() const { return damage + 0.6f * shield + heal + rest - price; }
};

struct Card {
    struct Slot {
        EnergyType type;
        float fill;
    };
    Item* item;
    Effect effect;
    std::vector<Slot> slots;
    int usesLeft;

    // Whether it fires.
    bool Take(EnergyType colour, float amount) {
        // One pass for each unit, and at least one: a double energy of 2 reaches two slots and,
        // where it fits, fills both, since a fill is capped at 1.
        for (float left = std::max(amount, 1.f); left > 0; left -= 1) {
            Slot* best = nullptr;
            int bestRank = 0;
            for (auto& slot : slots) {
                if (slot.fill >= 1) continue;
                bool own = slot.type == colour, white = slot.type == EnergyType::WhiteEnergy;
                // The added 4 puts any empty slot before a started one: an empty slot of a foreign
                // colour ranks 5, a half-filled one of the same colour 4. On a tie the earlier
                // slot wins.
                int rank = (own ? 4 : white ? 3 : colour == EnergyType::WhiteEnergy ? 2 : 1) + (slot.fill == 0 ? 4 : 0);
                if (rank > bestRank) best = &slot, bestRank = rank;
            }
            if (!best) break;
            // White fits everywhere, in either role. Any other mismatch adds half a slot per pass,
            // so two empty slots of a foreign colour take four single energies, which go to the
            // first, second, first and second.
            bool fits =
                best->type == colour || best->type == EnergyType::WhiteEnergy || colour == EnergyType::WhiteEnergy;
            best->fill = std::min(1.f, best->fill + (fits ? amount : 0.5f));
        }
        // A card without slots passes this test and fires on any energy. Firing empties the slots,
        // so the card can be filled again while it has uses left.
        if (std::any_of(slots.begin(), slots.end(), [](auto& slot) { return slot.fill < 1; })) return false;
        for (auto& slot : slots) slot.fill = 0;
        usesLeft--;
        return true;
    }
    float Filled() const {
        float sum = 0;
        for (auto& slot : slots) sum += slot.fill;
        return slots.empty() ? 0 : sum / float(slots.size());
    }
};

// What lies ahead of who plays.
struct Outlook {
    int others = 0;  // foes beside the target
    float turns = 1; // that it may go on
};

// In points of damage, as measured; what an automatic turn on the screen thinks of them is another matter.
float PointsOf(const StatusEffect& status, const Outlook& outlook) {
    // Only Poison reads its duration and only Strength the turns ahead; the others are flat.
    // Poison for 5 gives 6 points, and so does Strength with 3 turns ahead.
    switch (status.StatusType()) {
    case StatusType::Poison: return 1.2f * float(status.Duration); // it lasts as long as it hurts
    case StatusType::Burn:
    case StatusType::Thorn: return 3;
    case StatusType::Strength: return 2 * outlook.turns;
    case StatusType::MegaBurn: return 5;
    case StatusType::Freeze: return 6;
    case StatusType::Stun: return 8;
    case StatusType::Camouflage: return 9;
    case StatusType::Dodge:
    case StatusType::AntiPoison: return 10;
    default: return 5;
    }
}
// Some lie on several cards, if the bearer has that many.
float PointsOf(const std::vector<std::shared_ptr<StatusEffect>>& statuses, const Character& bearer,
               const Outlook& outlook) {
    float points = 0;
    for (auto& status : statuses) {
        auto* onCards = dynamic_cast<const CardStatus*>(status.get());
        // A status for 3 cards on a bearer with 2 counts twice. The max below lets it count once
        // even for a bearer without cards.
        int cards = onCards ? std::min(onCards->itemsToApply, int(bearer.inventory->currentItems.size())) : 1;
        points += float(std::max(cards, 1)) * PointsOf(*status, outlook);
    }
    return points;
}

// Beyond the damage that they add.
void Add(const ItemActionBaseEffect& custom, float damage, const Character& user, const Outlook& outlook,
         Effect& effect) {
    // The damage passed in is the final hit on the target, or the action's plain figure if it is
    // aimed at its user or there is no target.
    if (dynamic_cast<const ItemActionFlatLifeEffect*>(&custom)) {
        effect.heal += damage;
    } else if (dynamic_cast<const ItemActionFlatShieldEffect*>(&custom)) {
        effect.shield += damage;
    } else if (auto* steal = dynamic_cast<const ItemActionLifeStealEffect*>(&custom)) {
        effect.heal += 0.01f * steal->lifeStealDamagePercent * damage;
    } else if (auto* backfire = dynamic_cast<const ItemActionSelfDamageEffect*>(&custom)) {
        effect.price += backfire->DamageTo(user);
    } else if (auto* draw = dynamic_cast<const ItemActionDrawEnergyEffect*>(&custom)) {
        effect.rest += 5 * float(draw->totalEnergies);
    } else if (dynamic_cast<const ItemActionChanceStanceEffect*>(&custom)) {
        // Counts 4 per turn ahead, or -1 if the user already bears the stance: 12 against -3 with
        // 3 turns ahead.
        bool guards = HasStatus(user.currentStats->statusEffects, StatusType::MamothDefenceStance);
        effect.rest += (guards ? -1.f : 4.f) * outlook.turns;
    } else if (dynamic_cast<const ItemSpawnEnemyEffect*>(&custom)) {
        auto living = std::ranges::count_if(user.Allies, [](auto* ally) { return ally->IsAlive(); });
        if (living < 2) effect.rest += 5 * outlook.turns;
    } else if (custom.ExtraDamage(&user, user.currentStats.get()) == 0) {
        effect.rest += 0.5f * (custom.OffencePoints() + custom.DefensePoints());
    }
}

// Worked out once per card and target. Try adds the same numbers each time the card fires, so a
// buff from a card played earlier in the same plan doesn't raise them.
Effect EffectOf(const Item& item, Character& user, const Character* target, const Outlook& outlook) {
    Effect effect;
    for (auto& written : item.itemInfo->currentStats.actions) {
        auto action = user.Prepared(written);
        float damage = action.Damage();
        // Harm to the user is a cost in health and goes into price. Shield, heal and buffs further
        // down count for both kinds of action.
        if (action.self) {
            effect.price += damage + PointsOf(action.debuffs, user, outlook);
        } else if (target) {
            if (damage > 0) damage = std::nearbyint(user.DamageOf(action) * target->DamageFactor(action.element));
            // The extra from the target's shield is capped at the damage itself, so piercing can
            // at most double a hit.
            if (action.pierceDamage)
                damage += std::min(damage, target->currentStats->CurrentShield / ItemAction::PIERCE_EXTRA_DAMAGE);
            float debuffs = PointsOf(action.debuffs, *target, outlook);
            effect.damage += damage;
            effect.rest += debuffs;
            // Harm to the other foes goes into rest, so it counts neither towards felling the
            // target nor in Threat. 10 damage with two others is worth 16.
            if (action.aoe) effect.rest += 0.8f * float(outlook.others) * (damage + debuffs);
        }
        effect.shield += action.ShieldAmount();
        effect.heal += action.Heal();
        effect.rest += PointsOf(action.buffs, user, outlook);
        for (auto& custom : action.CustomEffects) Add(*custom, damage, user, outlook, effect);
    }
    // The 30% comes off rest and not off damage, so the test whether the target falls still sees
    // the whole hit. A worth of 20 becomes 14.
    if (item.itemInfo->isConsumable()) effect.rest -= 0.3f * effect.Worth(); // there may be a better moment
    for (auto& status : item.statusEffects) effect.rest -= status->isDebuff ? 5 : 0;
    return effect;
}

std::vector<Card> CardsOf(Character& user, const std::vector<Item*>& usable, const Character* target,
                          const Outlook& outlook) {
    std::vector<Card> cards;
    // Keeps one card per item in the same order, because Next uses the index of a card to find its
    // item in usable.
    for (auto* item : usable) {
        auto& info = *item->itemInfo;
        // The 99 means no limit: at most five energies are placed, so it can't run out within a
        // plan.
        Card card{item,
                  EffectOf(*item, user, target, outlook),
                  {},
                  info.UsesPerTurn > 0 ? info.UsesPerTurn - info.currentTurnUses : 99};
        // Slots start with the fill they have on the real card, so what was put there before
        // counts.
        for (auto* slot : item->currentCost) card.slots.push_back({slot->type, slot->percent});
        cards.push_back(std::move(card));
    }
    return cards;
}

constexpr int nobody = -1; // gets the first energy

// Every way to give the energies to the cards, and to keep the last ones if that is worth something.
template <class Judge> void Try(std::vector<Card>& cards, const std::vector<Energy*>& energies, size_t next,
                                const Effect& soFar, int first, const Judge& judge, bool mayKeep = false) {
    // Here next is the energy to place and first the card that got energy 0. Each branch changes
    // cards[i] in place, goes deeper and then puts the copy back, so a judge has to read the cards
    // during its call and not keep a reference to them.
    auto count = std::min(energies.size(), mostEnergies);
    if (next == count) return judge(soFar, cards, first);
    bool placed = false;
    for (size_t i = 0; i < cards.size(); i++) {
        if (cards[i].usesLeft <= 0) continue;
        placed = true;
        auto before = cards[i];
        auto sum = soFar;
        if (cards[i].Take(energies[next]->energyData->EnergyType, energies[next]->fillPercent)) {
            auto& effect = cards[i].effect;
            sum.damage += effect.damage, sum.shield += effect.shield, sum.heal += effect.heal, sum.rest += effect.rest;
            sum.price += effect.price;
            sum.loot.Use(*cards[i].item, cards[i].slots.size());
        }
        Try(cards, energies, next + 1, sum, next == 0 ? int(i) : first, judge, mayKeep);
        cards[i] = std::move(before);
    }
    // Stopping counts as a plan if no card has uses left or if mayKeep allows it. It is judged
    // after the plans that place this energy, so with the strict comparison in Next a tie goes to
    // playing.
    if (placed && !mayKeep) return;
    auto stopping = soFar;
    stopping.kept = int(count - next);
    judge(stopping, cards, first);
}

std::vector<Item*> Usable(const Character& user) {
    auto items = user.inventory->Items();
    std::erase_if(items, [](auto* item) { return item->Exhausted() || !item->CanBeFilled(); });
    return items;
}

// What somebody can do with the hand that everybody sees.
float Threat(Character& foe, const Character& victim) {
    // Takes the highest damage of any plan and ignores the victim's shield, which Next subtracts
    // later. Next also calls this the other way round, for the character against its first foe.
    auto cards = CardsOf(foe, Usable(foe), &victim, {});
    float most = 0;
    Try(cards, foe.hand->energies, 0, {}, -1,
        [&](const Effect& sum, auto&, int) { most = std::max(most, sum.damage); });
    return most;
}

// What perks give for each energy that is kept, and for a turn that leaves the target alone.
struct Rest {
    float energy = 0, turn = 0;

    static Rest Of(const CharacterStats& stats) {
        constexpr int leftovers = 1273, patience = 1281, deepPockets = 1288, splash = 1290;
        constexpr struct {
            int perk;
            float energy, turn;
        } table[]{{leftovers, 2.5f, 0}, {deepPockets, 3, 0}, {splash, 3.5f, 0}, {patience, 0, 3}};
        Rest rest;
        // Perks add up: leftovers and splash together give 6 for each kept energy. Next lets Try
        // keep energies only if this sum is above zero.
        for (auto& [perk, energy, turn] : table)
            if (stats.HasPerk(perk)) rest.energy += energy, rest.turn += turn;
        return rest;
    }
};

} // namespace

TurnPlanner::Move TurnPlanner::Next(Character& character) {
    auto usable = Usable(character);
    auto& own = *character.currentStats;
    std::vector<std::pair<Character*, float>> foes;
    float coming = 0;
    for (auto* foe : character.targets)
        if (foe->IsAlive()) coming += foes.emplace_back(foe, 1.1f * Threat(*foe, character)).second;
    // The null entry makes the loop below run once without a target, so that shields, heals and
    // buffs are still weighed.
    if (foes.empty()) foes.emplace_back(nullptr, 0.f);

    // Foes grow stronger, and nobody wins behind a shield: the longer it lasts, the more a hit is worth.
    auto* battle = BattleManager::Instance();
    float rounds = float(battle ? battle->roundCount : 0);
    // In round 10 damage counts 1.4 times and a kill adds 3; from round 16 on a kill adds nothing.
    float haste = 1 + 0.04f * rounds, kill = std::max(0.f, 8 - 0.5f * rounds); // others may be called for ever
    auto loot = Loot::Of(character);
    auto rest = Rest::Of(own);
    float wounds = own.MaxHP() - own.CurrentHP;
    Outlook outlook{.others = int(foes.size()) - 1};
    if (foes[0].first) {
        float lives = 0;
        for (auto& [foe, threat] : foes) lives += foe->currentStats->CurrentHP + foe->currentStats->CurrentShield;
        // Estimates the turns needed to wear down all foes with the damage of the present hand: 60
        // life and shield against 20 damage gives 3. The divisor of at least 1 covers a hand that
        // deals none.
        outlook.turns = std::clamp(lives / std::max(1.f, Threat(character, *foes[0].first)), 1.f, 5.f);
    }
    float best = -1e9f;
    int chosen = nobody;
    Character* target = character.Target;
    for (auto& [foe, threat] : foes) {
        float life = foe ? foe->currentStats->CurrentHP + foe->currentStats->CurrentShield : 1000;
        auto cards = CardsOf(character, usable, foe, outlook);
        Try(
            cards, character.hand->energies, 0, {.loot = loot}, nobody,
            [&](const Effect& sum, const std::vector<Card>& left, int first) {
                bool falls = sum.damage >= life;
                // A foe that falls no longer strikes. With 22 coming, 11 of it from a falling
                // target, and 5 shield held, the blow is 6; a plan that adds 4 shield and has no
                // price then loses 2.
                float blow = std::max(0.f, coming - (falls ? threat : 0) - own.CurrentShield);
                float lost = std::max(0.f, blow + sum.price - sum.shield);
                float value =
                    haste * std::min(sum.damage, life) + (falls ? kill : 0) + sum.rest + sum.loot.Worth() - lost;
                value += rest.energy * float(sum.kept) + (sum.damage > 0 ? 0 : rest.turn);
                value += std::min(sum.heal, wounds) * 1.3f;
                // Outweighs most gains, yet if every plan is this costly the best of them is still
                // chosen, since best starts far lower.
                if (lost >= own.CurrentHP) value -= 100;
                if (foe) value += 3 * (threat + 1) / (life + 5); // the dangerous and the weak first
                // Unfinished cards keep part of their value: a half-filled one worth 20 adds 7.5.
                // One of negative worth counts as 0.
                for (auto& card : left) value += 0.75f * card.Filled() * std::max(card.effect.Worth(), 0.f);
                if (value > best) best = value, chosen = first, target = foe;
            },
            rest.energy > 0);
    }
    if (target && target != character.Target) character.SetTarget(target);
    return {chosen == nobody ? nullptr : usable[size_t(chosen)], character.hand->energies[0]};
}
