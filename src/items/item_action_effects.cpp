/*
 * Carries out the custom effects of actions: more damage, gains from damage dealt, changes to
 * statuses, energies and uses, and summoned fighters. ExtraDamage and Numbers work out figures
 * without changing anything, so they also serve cards outside a battle, where character or stats
 * may be none. The other hooks act on the fighters. The hooks are const, so what an effect must
 * remember during an action lies in that action's ongoing list: BeforeAction puts a listener
 * there, and AfterAction or NullifyEffect drops it.
 */
#include "items/item_action_effects.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "engine/json.h"
#include "items/inventory.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "perks/statuses/poison_status.h"

REFLECTION(ItemActionBaseEffect, Definition, Description, DescriptionOfOthers, Icon)
REFLECTION_TYPE(ItemActionCoinDamageEffect, ItemActionBaseEffect, coinPercent, coinPercentCapped, flatDamage,
                enemyCoinDamage)
REFLECTION_TYPE(ItemActionCurrentHPDamageEffect, ItemActionBaseEffect, hpPercent, flatDamage, damageTypeLocalizedString)
REFLECTION_TYPE(ItemActionMaxHPDamageEffect, ItemActionBaseEffect, hpPercent)
REFLECTION_TYPE(ItemActionCurrentShieldDamageEffect, ItemActionBaseEffect, shieldPercent)
REFLECTION(ItemActionGainEffect, ItemActionBaseEffect)
REFLECTION_TYPE(ItemActionFlatLifeEffect, ItemActionGainEffect)
REFLECTION_TYPE(ItemActionFlatShieldEffect, ItemActionGainEffect)
REFLECTION_TYPE(ItemActionLifeStealEffect, ItemActionGainEffect, lifeStealDamagePercent, elementsAffected)
REFLECTION_TYPE(ItemActionChanceStanceEffect, ItemActionBaseEffect, AttackStance, DefenceStance)
REFLECTION_TYPE(ItemActionDoublePoisonEffect, ItemActionBaseEffect)
REFLECTION_TYPE(ItemActionRemovePoisonEffect, ItemActionBaseEffect)
REFLECTION_TYPE(ItemActionRemoveDebuffEffect, ItemActionBaseEffect, totalToRemove)
REFLECTION_TYPE(ItemActionDrawEnergyEffect, ItemActionBaseEffect, totalEnergies)
REFLECTION_TYPE(ItemActionResetItemUsesEffect, ItemActionBaseEffect, noAffectedItems)
REFLECTION_TYPE(ItemActionSelfDamageEffect, ItemActionBaseEffect, hpPercent)
REFLECTION_TYPE(ItemSpawnEnemyEffect, ItemActionBaseEffect, enemiesToSpawn, offencePoints, defensePoints)

std::string ItemActionBaseEffect::GetDescription(const Character* character, const CharacterStats* characterStats,
                                                 bool ofHero) const {
    // The text for others is used when it exists and the holder isn't the hero; otherwise both
    // read the same one, with numbers worked out for whoever holds the card.
    auto& description = ofHero || !DescriptionOfOthers ? Description : DescriptionOfOthers;
    return description.With(Numbers(character, characterStats)).Text();
}

// ---- More damage

int ItemActionCoinDamageEffect::GoldBonus() const {
    auto* game = GameManager::Instance();
    if (!game || !game->CurrentPlayerState()) return 0;
    float gold = game->CurrentPlayerState()->Gold;
    // Beyond the last limit a coin is worth the square of the small share: a hoard must not end every fight.
    if (gold > 100000)
        return Round(coinPercent * 100000 + float(Round(coinPercentCapped * coinPercentCapped * (gold - 100000))));
    // The first 1000 coins count at the full share, those above at the smaller one. With shares of
    // 0.1 and 0.05, 3000 gold gives 100 + 100 = 200; exactly 1000 still falls to the line below
    // and gives 100.
    if (gold > 1000) return Round(coinPercent * 1000 + float(Round((gold - 1000) * coinPercentCapped)));
    return Round(gold * coinPercent);
}

float ItemActionCoinDamageEffect::CoinDamage(const Character* character, const CharacterStats* characterStats) const {
    if (GameManager::InCity()) return 0; // there nobody has the purse of a run
    auto* game = GameManager::Instance();
    auto* hero = game ? game->RealCurrentPlayerState() : nullptr;
    // A fighter, if given, decides. Without one the stats are compared by address, not by value,
    // so a copy of the hero's stats counts as somebody else's and gets enemyCoinDamage.
    bool ofHero = character ? character->IsPlayer : hero && &hero->baseStats == characterStats;
    return ofHero ? float(GoldBonus()) : enemyCoinDamage;
}

float ItemActionCoinDamageEffect::ExtraDamage(const Character* character, const CharacterStats* characterStats) const {
    return flatDamage + CoinDamage(character, characterStats);
}

TextArguments ItemActionCoinDamageEffect::Numbers(const Character* character,
                                                  const CharacterStats* characterStats) const {
    return {flatDamage, CoinDamage(character, characterStats), coinPercent * 100};
}

static std::string InHealthColor(const std::string& text) { return "<color=ExtraHealth>" + text + "</color>"; }

float ItemActionCurrentHPDamageEffect::ExtraDamage(const Character*, const CharacterStats* characterStats) const {
    return float(flatDamage + (characterStats ? Round(characterStats->CurrentHP * hpPercent) : 0));
}

TextArguments ItemActionCurrentHPDamageEffect::Numbers(const Character* character,
                                                       const CharacterStats* characterStats) const {
    // The flat part is taken off again so that a text can show both apart: flatDamage 3 and a
    // tenth of 40 health make 7 extra damage, of which 4 is the bonus.
    float bonus = ExtraDamage(character, characterStats) - float(flatDamage);
    return {flatDamage, InHealthColor(NumberText(bonus)), InHealthColor(NumberText(hpPercent * 100) + "%"),
            damageTypeLocalizedString, hpPercent * 100};
}

// hpPercent is a fraction here, which is why the texts multiply it by 100: 0.1 of 50 maximum
// health is 5. Without stats the share is 0.
static int ShareOfMaxHP(const CharacterStats* stats, float hpPercent) {
    return stats ? Round(stats->MaxHP() * hpPercent) : 0;
}

float ItemActionMaxHPDamageEffect::ExtraDamage(const Character*, const CharacterStats* characterStats) const {
    return float(ShareOfMaxHP(characterStats, hpPercent));
}

TextArguments ItemActionMaxHPDamageEffect::Numbers(const Character*, const CharacterStats* characterStats) const {
    return {ShareOfMaxHP(characterStats, hpPercent), hpPercent * 100};
}

float ItemActionCurrentShieldDamageEffect::ExtraDamage(const Character*, const CharacterStats* characterStats) const {
    return characterStats ? float(Round(characterStats->CurrentShield * shieldPercent)) : 0;
}

TextArguments ItemActionCurrentShieldDamageEffect::Numbers(const Character* character,
                                                           const CharacterStats* characterStats) const {
    return {ExtraDamage(character, characterStats), NumberText(shieldPercent * 100) + "%", shieldPercent * 100};
}

// ---- What the damage gives back

// Hears what the targets lose for as long as the action keeps it.
class ItemActionGainEffect::Listener : public Referable {
public:
    // Subscribes to the user's targets as they are at this moment; one that joins them later isn't
    // heard.
    Listener(const ItemActionGainEffect& effect, Character& user, Element element)
        : effect(effect), user(user), element(element) {
        for (auto* target : user.targets) target->OnTakeDamage.Add(this, &Listener::OnTakeDamage);
    }

private:
    // Held by reference: both the effect and the user must outlive the listener.
    const ItemActionGainEffect& effect;
    Character& user;
    Element element;

    void OnTakeDamage(float change) {
        // A loss arrives as a negative change and is passed on as a positive amount, -7 as 7;
        // healing of a target is ignored. Each target reports for itself, so an action on three of
        // them can bring three gains.
        if (change < 0) effect.OnDamageDealt(user, element, -change);
    }
};

void ItemActionGainEffect::BeforeAction(Character& user, Item*, ItemAction& cloneAction) const {
    cloneAction.ongoing.push_back(std::make_shared<Listener>(*this, user, cloneAction.element));
}
void ItemActionGainEffect::AfterAction(Character&, Item*, ItemAction& currentAction) const {
    // Empties the whole list, including what other effects of the same action put there. An effect
    // that still needs its entry in its own AfterAction can't count on finding it.
    currentAction.ongoing.clear();
}
void ItemActionGainEffect::NullifyEffect(ItemAction& cloneAction) const { cloneAction.ongoing.clear(); }

void ItemActionFlatLifeEffect::OnDamageDealt(Character& user, Element, float damage) const {
    user.UpdateHealth(damage, 1);
}

void ItemActionFlatShieldEffect::OnDamageDealt(Character& user, Element, float damage) const {
    user.UpdateShield(damage, 1);
}

TextArguments ItemActionLifeStealEffect::Numbers(const Character*, const CharacterStats*) const {
    return {lifeStealDamagePercent};
}

bool ItemActionLifeStealEffect::WorksWith(const ItemAction& action) const {
    return action.Damage() > 0 && std::ranges::find(elementsAffected, action.element) != elementsAffected.end();
}

void ItemActionLifeStealEffect::OnDamageDealt(Character& user, Element element, float damage) const {
    // Asked again although WorksWith checks it, because BeforeAction sets up the listener without
    // asking WorksWith.
    if (std::find(elementsAffected.begin(), elementsAffected.end(), element) == elementsAffected.end()) return;
    // This percentage is a whole number, unlike the fractions above: 25 of 12 damage heals 3. It
    // is rounded for each loss, not for their sum, and a share that rounds to 0 heals nothing.
    int heal = Round(lifeStealDamagePercent * 0.01f * damage);
    if (heal <= 0) return;
    user.UpdateHealth(float(heal), 1);
}

// ---- Statuses

static std::vector<std::shared_ptr<StatusEffect>> StatusesOf(const Character& character, StatusType type) {
    // The list is new but its entries are the character's own statuses: setting Duration on one
    // ends the real thing, while the list itself stays as it was when the character's changes.
    std::vector<std::shared_ptr<StatusEffect>> found;
    for (auto& status : character.currentStats->statusEffects)
        if (status->StatusType() == type) found.push_back(status);
    return found;
}

TextArguments ItemActionChanceStanceEffect::Numbers(const Character*, const CharacterStats*) const {
    return {DefenceStance->Tooltip(), AttackStance->Tooltip()};
}

void ItemActionChanceStanceEffect::Execute(Character& receiver, Item*, ItemAction& currentAction) const {
    if (!currentAction.self) return;
    auto defence = StatusesOf(receiver, StatusType::MamothDefenceStance);
    auto attack = StatusesOf(receiver, StatusType::MamothAttackStance);
    if (!defence.empty()) defence[0]->Duration = 0;
    if (!attack.empty()) attack[0]->Duration = 0;
    // Chosen from the list taken before the old stance was ended, so it still tells which one was
    // held. Defence leads to attack; attack, or no stance at all, leads to defence.
    auto& next = defence.empty() ? DefenceStance : AttackStance;
    receiver.ApplyStatusEffect({next->Init(*next)}, &receiver);
    receiver.UpdateStatus();
}

void ItemActionDoublePoisonEffect::Execute(Character& receiver, Item*, ItemAction& currentAction) const {
    if (currentAction.self) return;
    auto poisons = StatusesOf(receiver, StatusType::Poison);
    // Replaced by copies before they are applied; otherwise the receiver would be given the very
    // objects it already holds, and a status would be stacked onto itself.
    for (auto& poison : poisons) poison = poison->Init(*poison);
    if (poisons.empty()) return;
    receiver.ApplyStatusEffect(poisons, currentAction.user);
    receiver.UpdateStatus();
}

void ItemActionRemovePoisonEffect::Execute(Character& receiver, Item*, ItemAction& currentAction) const {
    auto poisons = StatusesOf(receiver, StatusType::Poison);
    if (!currentAction.self || poisons.empty()) return;
    // Raised before the durations are set to 0, while the status still stands with its amount. It
    // reports the first poison found, and does so for the player alone.
    if (receiver.IsPlayer)
        QuestEvents::Instance()->OnPoisonStackNullified.Raise(static_cast<PoisonStatus&>(*poisons[0]).poison);
    for (auto& poison : poisons) poison->Duration = 0;
    receiver.UpdateStatus();
}

TextArguments ItemActionRemoveDebuffEffect::Numbers(const Character*, const CharacterStats*) const {
    return {totalToRemove};
}

void ItemActionRemoveDebuffEffect::Execute(Character& receiver, Item*, ItemAction&) const {
    for (int i = 0; i < totalToRemove; i++) receiver.RemoveRandomDebuff();
}

// ---- The rest

void ItemActionDrawEnergyEffect::Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const {
    if (!itemInfo) return;
    // An action on the foe has the foe as receiver, so the energies go to its user, who must be
    // set then. With self, each receiver draws.
    auto& drawer = currentAction.self ? receiver : *currentAction.user;
    for (int i = 0; i < totalEnergies; i++) drawer.Draw(itemInfo->LastEnergyTypeUsed, itemInfo->lastEnergyWasDouble);
}

void ItemActionResetItemUsesEffect::Execute(Character& receiver, Item*, ItemAction&) const {
    if (!receiver.inventory) return;
    for (auto* item : receiver.inventory->Items()) {
        // Compared by ItemID, since every card has its own copy of its item and pointers would not
        // match.
        if (std::any_of(noAffectedItems.begin(), noAffectedItems.end(),
                        [&](auto& other) { return other->ItemID == item->itemInfo->ItemID; }))
            continue;
        item->ResetTurnUses();
        item->UpdateView();
    }
}

TextArguments ItemActionSelfDamageEffect::Numbers(const Character*, const CharacterStats* characterStats) const {
    return {ShareOfMaxHP(characterStats, hpPercent), hpPercent * 100};
}

// Taken from maximum health, so the price doesn't shrink as the user weakens: 0.1 of 80 is 8 at
// any current health.
float ItemActionSelfDamageEffect::DamageTo(const Character& user) const {
    return float(ShareOfMaxHP(user.currentStats.get(), hpPercent));
}

void ItemActionSelfDamageEffect::AfterAction(Character& user, Item*, ItemAction&) const {
    user.CalculateAndApplyDamage(DamageTo(user), Element::normal, false, false, true);
}

void ItemSpawnEnemyEffect::Execute(Character& receiver, Item* itemInfo, ItemAction&) const {
    auto* battle = BattleManager::Instance();
    if (enemiesToSpawn.empty() || !battle || !itemInfo || !itemInfo->Host) return;
    auto& holder = *itemInfo->Host;
    // Drawn from the battle's own seeded generator, so that the pick follows from its seed. The
    // level is the receiver's, not the holder's.
    auto enemy =
        EnemyAIBase::CreateInstance(*GetRandom(battle->BattleRandom().EnemySeededSystem.Random, enemiesToSpawn),
                                    battle->encounter->strength, receiver.currentStats->Level);
    if (enemy->enemyClass) enemy->playerState = PlayerState::NewHero(*enemy->enemyClass);

    // Who was summoned by an item passes its strengths on.
    auto& allies = battle->Allies;
    bool ofHero = std::find(allies.begin(), allies.end(), &holder) != allies.end();
    // The passive that the holder itself came from, if it was summoned by one; not the item that
    // fires now. The cast below gives null for null, so soul needs no check of its own.
    auto* summonedBy = holder.ItemFrom && holder.ItemFrom->Item ? holder.ItemFrom.Get() : nullptr;
    auto* soul = dynamic_cast<ItemSummonCapturedEnemyPassive*>(summonedBy);
    auto stats = enemy->baseStats->CloneAndApplyStatsFromItem(summonedBy);
    // Foes get the perks of curses in any case, fighters on the hero's side when their summoner
    // came from an item.
    if (summonedBy || !ofHero) stats.AddTemporalPerks(battle->encounter->strength.perksOfCurses);
    if (soul && soul->CaptureSoulPerk) stats.AddPerk(soul->CaptureSoulPerk);
    // Filled after the perks, as these may change the maximum; set earlier, the newcomer could
    // arrive wounded or above its limit.
    stats.CurrentHP = stats.MaxHP();
    *enemy->baseStats = stats;

    Character* spawned;
    if (ofHero)
        spawned = battle->Player->SpawnAlly(enemy->enemyID, enemy->enemyName, nullptr, enemy->baseStats,
                                            enemy->currentInventory, holder.isCurrentTurn);
    else spawned = battle->enemyBattleManager->SpawnExtraEnemy(enemy, holder.targets, holder.isCurrentTurn);
    // Spawning may yield nobody, and the look of a captured soul needs the finished character, so
    // it is put on here and before the arrival is shown.
    if (spawned && soul) soul->Dress(*spawned);
    if (spawned && spawned->View) spawned->View->Arrive();
}
