/*
 * Plays a turn for a character without a human hand on it. Each round of TurnRoutine picks an item
 * and an energy, lets the class skill claim an energy instead, plays it and waits until the battle
 * has settled before it looks at the hand again. The coroutine and the event handlers meet in
 * autoBattle_UsingEnergy, which is set before an energy leaves and cleared when it arrives. The
 * class brains mostly differ in CheckEnegyBeforeUse, steered by a plan read in Setup, which must
 * run before the first turn.
 */
#include "battle/combatants/turn_brains.h"

#include "battle/combatants/character.h"
#include "battle/combatants/turn_planner.h"
#include "battle/energy/deck.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "classes/bard_skill.h"
#include "classes/bard_skill_song.h"
#include "classes/skill_activation_progress.h"
#include "core/player_state.h"
#include "core/seed_manager.h"
#include "core/weighted_list.h"
#include "items/inventory.h"
#include "items/item_action_effects.h"
#include "items/item_data.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/statuses/bard_song_status.h"

REFLECTION(AutoBattleSorcererEnergyCondition, void, energyType, minCharge)
REFLECTION(AutoBattleSorcererCondition, void, energyConditions)
REFLECTION(AutoBattleBardCondition, void, songsIndex)

std::unique_ptr<IAITurnBaseBrain> IAITurnBaseBrain::Create(PlayerClass playerClass) {
    switch (playerClass) {
    case PlayerClass::WARRIOR: return std::make_unique<WarriorAITurnBrain>();
    case PlayerClass::SORCERER: return std::make_unique<SorcererAITurnBrain>();
    case PlayerClass::BARD: return std::make_unique<BardAITurnBrain>();
    // Other classes get the plain brain, which doesn't claim energies for a skill.
    default: return std::make_unique<IAITurnBaseBrain>();
    }
}

void IAITurnBaseBrain::BindRoutineEvents() {
    character->inventory->OnUseItem.Add(this, &IAITurnBaseBrain::SetUsingItem);
}
void IAITurnBaseBrain::UnbindRoutineEvents() { character->inventory->OnUseItem.RemoveAllOf(this); }

void IAITurnBaseBrain::SetUsingItem(Item* item) {
    // Tells TurnRoutine that the card really fired and was not merely charged.
    firedItem = item;
    for (auto& [slot, each] : character->inventory->currentItems) each->UpdateView();
    character->UpdateStatus();
}

bool IAITurnBaseBrain::IsSettled() const {
    return character->CanEndTurn() && !character->IsStealingEnergy() && !BattleManager::IsHeldUp();
}

Task<> IAITurnBaseBrain::TurnRoutine() {
    constexpr int mostEnergies = 50; // some decks give back what they cost, and would never end their turn
    autoBattle_UsingEnergy = false;
    BindRoutineEvents();
    auto& grid = *character->inventory;
    // A copy, so slots struck off below are back in the plan next turn.
    auto order = grid.data ? grid.data->OrderSlots : std::vector<ivec2>();

    // played counts rounds, including those that feed the skill. From the 51st on no item is
    // usable, so the turn ends unless the skill still claims an energy.
    for (int played = 0; !character->hand->energies.empty(); played++) {
        std::vector<Item*> usable;
        usable.reserve(grid.currentItems.size());
        for (auto& [slot, item] : grid.currentItems)
            if (played < mostEnergies && !item->Exhausted() && item->CanBeFilled()) usable.push_back(item);
        // Stands in when no item is usable, as the skill may want an energy even then. The loop
        // condition guarantees that there is one.
        auto* energy = character->hand->energies[0];
        Item* item = nullptr;
        if (!usable.empty() && plansAhead) {
            auto move = TurnPlanner::Next(*character);
            item = move.item;
            energy = move.energy;
        } else if (!usable.empty()) {
            Item* nextOrdered = nullptr;
            item = ChooseItem(usable, order, nextOrdered);
            energy = ChooseEnergy(*item, nextOrdered);
        }

        // Only a skill that takes energies is asked, and its claim goes before the chosen item.
        auto* input = character->Skill ? character->Skill->EnergyInput() : nullptr;
        auto* forSkill = input ? CheckEnegyBeforeUse(item, energy) : nullptr;
        if (forSkill) {
            co_await FeedSkill(*input, *forSkill);
        } else if (item) {
            firedItem = nullptr;
            co_await OnItemUse(*item, *energy);
            // A card that is only partly charged keeps its place, so the next energies go on
            // filling it. Of a slot planned twice just the first entry goes: A, B, A becomes B, A
            // once A has fired.
            if (firedItem) { // it may be planned once more
                auto planned = std::ranges::find(order, ivec2(firedItem->slotPosition));
                if (planned != order.end()) order.erase(planned);
            }
        } else {
            co_await Until([this] { return IsSettled(); });
            co_await Seconds(0.1f);
            // Unbound before the event, so whatever its listeners set off no longer reaches this
            // brain.
            UnbindRoutineEvents();
            OnEndTurn.Raise();
            co_return;
        }
        // What was just played may change the hand and the items, so the next round must not
        // choose before it is over.
        co_await Until([this] { return IsSettled(); });
    }
    // An emptied hand ends the routine here, without OnEndTurn.
    UnbindRoutineEvents();
}

// ---- The choice of a card

Item* IAITurnBaseBrain::ChooseItem(const std::vector<Item*>& usable, const std::vector<ivec2>& order,
                                   Item*& nextOrdered) const {
    // The first planned slot with a usable card wins; slots whose card is used up or full are
    // passed over.
    auto firstInOrder = [&](const Item* except) -> Item* {
        for (auto slot : order)
            for (auto* item : usable)
                if (item != except && ivec2(item->slotPosition) == slot) return item;
        return nullptr;
    };

    auto health = [](const Character& one) {
        return std::clamp(one.currentStats->CurrentHP / one.currentStats->MaxHP(), 0.f, 1.f);
    };
    // Half health against an unhurt target gives 0.5; without a target the own share stands alone.
    float share = health(*character) / (character->Target ? health(*character->Target) : 1);

    std::vector<float> scores;
    scores.reserve(usable.size());
    for (auto* item : usable) scores.push_back(Score(*item, share));
    float lowest = *std::min_element(scores.begin(), scores.end());
    bool allNegative = *std::max_element(scores.begin(), scores.end()) < 0;
    // The wheel needs weights of zero or more. Scores of 12 and -4 become 12 and 0; if all are
    // negative they are shifted, so -3 and -8 become 5 and 0. usable must not be empty, or there
    // is no lowest score to read.
    for (auto& score : scores) score = allNegative ? score - lowest : std::max(score, 0.f);
    // Drawn in any case: the stream of the run must not depend on the order that a player has set.
    int drawn = GetRandomRouletteWheelSelection(scores, &SeedManager::RunStream());

    auto* ordered = firstInOrder(nullptr);
    if (ordered) nextOrdered = firstInOrder(ordered);
    // A planned card beats the draw, even one that Score has vetoed. A negative draw falls back on
    // the first usable card.
    return ordered ? ordered : usable[size_t(std::max(drawn, 0))];
}

// ownShare: the own health against the target's.
float IAITurnBaseBrain::Score(Item& item, float ownShare) const {
    // Low enough to end as weight zero in ChooseItem, whether the scores are cut off or shifted.
    // It only steers the draw: a card without rivals is still played.
    constexpr float vetoed = -1000;
    auto& info = *item.itemInfo;
    auto& own = *character->currentStats;
    auto& energies = character->hand->energies;
    float slots = float(item.currentCost.size());

    // The weaker it is beside its target, the more it thinks of its defence.
    static constexpr struct {
        float above, offence, defence;
    } moods[]{{1.1f, 1, 0.1f}, {0.7f, 1, 0.4f}, {0.3f, 0.4f, 1}, {-1, 0.1f, 1}};
    // The thresholds here must agree with the table above. With an offence of 10 and a defence of
    // 5, a share of 1.2 gives 10 + 0.5 + 1 = 11.5, and a share of 0.5 gives 4 + 5 + 1 = 10.
    size_t mood = ownShare > 1.1f ? 0 : ownShare >= 0.7f ? 1 : ownShare >= 0.3f ? 2 : 3;
    float score = moods[mood].offence * info.OffenceScore() + moods[mood].defence * info.DefenseScore() + 1;

    auto need = item.EnergyNeededToUse(energies);
    // Cards close to firing are favoured: two slots with a need of one energy earn 16, with a need
    // of two 8. If the hand can't do it, the card loses 7.
    score += need.enough ? 8 * slots / float(need.count) : -7;

    float damage = 0;
    bool pierces = false;
    for (auto& action : info.currentStats.actions) {
        damage += action.Damage();
        pierces |= action.pierceDamage;
    }
    if (character->Target) {
        auto& target = *character->Target->currentStats;
        // A blow that would kill outweighs the other terms by far if the hand can pay for it now;
        // otherwise it is a mild push to start charging.
        if (damage >= target.CurrentHP + target.CurrentShield) score += need.enough ? 1000 : 25;
        if (pierces && target.CurrentShield > 0) score += 25;
    }
    for (auto& status : item.statusEffects) score += status->isDebuff ? -10 : 10;

    auto notFull =
        std::count_if(item.currentCost.begin(), item.currentCost.end(), [](auto* slot) { return slot->percent < 1; });
    // Compares numbers only, not colours: a card of three slots gains 15 if the hand holds as many
    // energies as it has unfilled slots.
    if (slots >= 2 && long(energies.size()) >= notFull) score += 5 * slots;

    float life = own.CurrentHP + own.CurrentShield;
    // From here on a veto discards the whole sum, even the bonus for a killing blow. This one
    // keeps the last energy from being spent on the ice.
    if (energies.size() <= 1 && HasStatus(item.statusEffects, StatusType::Freeze)) return vetoed;
    if (life <= 3 && HasStatus(item.statusEffects, StatusType::Burn)) return vetoed;
    if (life <= 6 && HasStatus(item.statusEffects, StatusType::MegaBurn)) return vetoed;
    auto anyAction = [&](auto test) {
        return std::any_of(info.baseStats.actions.begin(), info.baseStats.actions.end(), test);
    };
    auto* battle = BattleManager::Instance();
    if (battle && battle->enemyBattleManager->EnemyAliveCount() >= 3 && anyAction([](const ItemAction& action) {
            return std::any_of(action.CustomEffects.begin(), action.CustomEffects.end(), [](auto& effect) {
                return dynamic_cast<const ItemSpawnEnemyEffect*>(effect.get()) != nullptr;
            });
        }))
        return vetoed;
    // Healing is held back near full health: with a maximum of 50, from 45 upwards.
    if (own.CurrentHP >= 0.9f * own.MaxHP() && anyAction([](const ItemAction& action) { return action.Heal() > 0; }))
        return vetoed;
    return score;
}

// Energies that fit come first; then those that the card to be played next can't use.
Energy* IAITurnBaseBrain::ChooseEnergy(const Item& item, const Item* nextOrdered) const {
    auto& energies = character->hand->energies;
    bool frozen = HasStatus(item.statusEffects, StatusType::Freeze);
    auto asksFor = [](const Item& card, EnergyType colour, auto open) {
        return std::any_of(card.currentCost.begin(), card.currentCost.end(),
                           [&](auto* slot) { return open(*slot) && slot->type == colour; });
    };
    auto notFull = [](const ItemEnergy& slot) { return slot.percent < 1; };
    auto empty = [](const ItemEnergy& slot) { return slot.percent == 0; };

    // Slots are tried in their order, and the first one that yields an energy decides. A fit
    // returns at once, while candidates are overwritten, so the last in the hand is taken.
    for (auto* slot : item.currentCost) {
        if (!notFull(*slot)) continue;
        Energy* candidate = nullptr;
        for (auto* energy : energies) {
            auto colour = energy->energyData->EnergyType;
            if (frozen) { // breaking the ice takes any energy: one that the card has no other use for
                // White is spared as well, because it fits an empty slot of any colour.
                if (colour != EnergyType::WhiteEnergy && !asksFor(item, colour, notFull)) candidate = energy;
                continue;
            }
            // Only a slot with nothing in it counts as a fit; one that is partly filled can at
            // most lead to a candidate.
            if (empty(*slot) && (colour == EnergyType::WhiteEnergy || colour == slot->type)) return energy;
            if (nextOrdered && !asksFor(*nextOrdered, colour, empty)) candidate = energy;
        }
        if (candidate) return candidate;
    }
    // No preference held, so the first energy goes. The hand must not be empty.
    return energies[0];
}

// ---- Playing it

bool IAITurnBaseBrain::Play(Ref<IEnergyProjectable> target, Energy& energy) {
    lastPlayed = Clock::time;
    // Out of the hand first, so the next round can't choose it again. The target has to be set
    // before the release, whose result tells whether the energy was accepted.
    std::erase(character->hand->energies, &energy);
    energy.ForceUseAnimation();
    energy.TapEnergy();
    energy.SetCurrentItem(std::move(target));
    if (energy.ForcePointerUp()) return true;
    character->hand->deck->DiscardCard(&energy); // refused: offering it again would never end
    return false;
}

Task<> IAITurnBaseBrain::OnItemUse(Item& itemToUse, Energy& currentEnergy) {
    // Held as a Ref because the item may vanish while the energy flies; the wait below ends then
    // too.
    Ref<Item> item = &itemToUse;
    item->OnEnergyCharge.Add(this, &IAITurnBaseBrain::EnergyReachedPlayer);
    // Set before Play: an energy that arrives at once clears it, and setting it afterwards would
    // leave the wait without an end.
    autoBattle_UsingEnergy = true;
    if (Play(&itemToUse, currentEnergy)) {
        if (item && item->FullyCharged() && character->View) character->View->WindUp(); // while the energy flies
        co_await Until([&] { return !autoBattle_UsingEnergy || !item; });
    }
    autoBattle_UsingEnergy = false;
    if (item) item->OnEnergyCharge.RemoveAllOf(this);
}

Task<> IAITurnBaseBrain::FeedSkill(IEnergyProjectable& input, Energy& energy) {
    auto& bus = LiveScene::Current()->GameEventSystem;
    // Listens for both classes, since the base doesn't know whose skill it feeds; the event that
    // comes clears the flag.
    bus.AddEventListener(this, &IAITurnBaseBrain::OnSorcererConsumed);
    bus.AddEventListener(this, &IAITurnBaseBrain::OnBardConsumed);
    autoBattle_UsingEnergy = true;
    // A skill may close while the energy flies to it: then nobody tells that it arrived.
    Ref<Energy> token = &energy;
    if (Play(&input, energy)) co_await Until([&] { return !autoBattle_UsingEnergy || !token || !token->Host; });
    autoBattle_UsingEnergy = false;
    bus.RemoveEventListener(this, &IAITurnBaseBrain::OnSorcererConsumed);
    bus.RemoveEventListener(this, &IAITurnBaseBrain::OnBardConsumed);
}

void IAITurnBaseBrain::SkillConsumed(const std::string& playerID) {
    // The bus serves the whole scene, so another character's skill must not end this wait.
    if (playerID == character->EventID()) autoBattle_UsingEnergy = false;
}

// ---- Warrior

Task<> WarriorAITurnBrain::TurnRoutine() {
    // The meter may have filled since the last turn, when OnTakeDamage was not bound.
    CheckSkill();
    co_await IAITurnBaseBrain::TurnRoutine();
}

void WarriorAITurnBrain::BindRoutineEvents() {
    IAITurnBaseBrain::BindRoutineEvents();
    // The base routine reaches this through the virtual call, so damage during the own turn can
    // fire the skill at once.
    character->OnTakeDamage.Add(this, &WarriorAITurnBrain::OnTakeDamage);
}

void WarriorAITurnBrain::UnbindRoutineEvents() {
    IAITurnBaseBrain::UnbindRoutineEvents();
    character->OnTakeDamage.RemoveAllOf(this);
}

void WarriorAITurnBrain::CheckSkill() {
    if (character->Skill && character->playerState->skillProgress->Percentage() == 1)
        character->Skill->Execute(*character);
}

// ---- Plans

std::string RandomSkillPlan(std::string_view playerClass, SeededRandom& random) {
    if (playerClass == NameOf(PlayerClass::SORCERER)) {
        AutoBattleSorcererCondition condition;
        // One wish for each colour; a charge of 0 switches that colour off in CheckEnegyBeforeUse.
        for (auto type :
             {EnergyType::RedEnergy, EnergyType::BlueEnergy, EnergyType::GreenEnergy, EnergyType::WhiteEnergy})
            condition.energyConditions.push_back({type, random.Next(0, 10)});
        return ToSaveText(condition);
    }
    if (playerClass == NameOf(PlayerClass::BARD)) {
        AutoBattleBardCondition condition;
        // The count is drawn once, before the entries. A count of -1 or 0 leaves the plan empty,
        // and the bard then feeds no notes; an entry of -1 asks for free notes instead of a
        // certain song.
        for (int count = random.Next(-1, 3); count > 0; count--) condition.songsIndex.push_back(random.Next(-1, 3));
        return ToSaveText(condition);
    }
    return "";
}

// ---- Sorcerer

void SorcererAITurnBrain::Setup(Character& newCharacter) {
    IAITurnBaseBrain::Setup(newCharacter);
    auto& saved = newCharacter.playerState->AutoClassSkillData.conditionJson;
    if (!saved.empty()) FromSaveText(saved, condition);
    auto& wishes = condition.energyConditions;
    // CheckEnegyBeforeUse takes the first wish that applies, so the most demanding must lead.
    // Equal charges keep their saved order.
    std::stable_sort(wishes.begin(), wishes.end(), [](auto& a, auto& b) { return a.minCharge > b.minCharge; });
}

Energy* SorcererAITurnBrain::CheckEnegyBeforeUse(Item*, Energy* currentEnergy) {
    auto& energies = character->hand->energies;
    float charge = character->playerState->skillProgress->currentDamageProgress;
    for (auto& wish : condition.energyConditions) {
        // With wishes of blue from 8 and red from 3, a charge of 5 skips blue and looks for red; a
        // charge of 9 tries blue first and red if the hand has no blue.
        if (wish.minCharge <= 0 || charge < float(wish.minCharge)) continue;
        auto fits = [&](Energy* energy) { return energy->energyData->EnergyType == wish.energyType; };
        // The energy meant for the item is preferred if it fits; otherwise the hand is searched.
        if (fits(currentEnergy)) return currentEnergy;
        auto found = std::find_if(energies.begin(), energies.end(), fits);
        if (found != energies.end()) return *found;
    }
    return nullptr;
}

// ---- Bard

void BardAITurnBrain::Setup(Character& newCharacter) {
    IAITurnBaseBrain::Setup(newCharacter);
    auto& saved = newCharacter.playerState->AutoClassSkillData.conditionJson;
    if (!saved.empty()) FromSaveText(saved, condition);
    // Seeded by the encounter, so the same encounter starts with the same sequence of choices.
    random = SeededRandom(BattleManager::Instance()->encounter->Seed);
    if (auto* skill = dynamic_cast<BardSkill*>(newCharacter.Skill.get()))
        skill->OnSongExecuted.Add(this, &BardAITurnBrain::OnSongPlayed);
}

Energy* BardAITurnBrain::CheckEnegyBeforeUse(Item* itemToUse, Energy*) {
    auto* skill = dynamic_cast<BardSkill*>(character->Skill.get());
    if (!skill || character->playerState->skillProgress->IsFulfilled() || currentIndex >= condition.songsIndex.size())
        return nullptr;
    int song = condition.songsIndex[currentIndex];
    return song < 0 ? FreeNote(itemToUse, *skill) : NextNoteOf(size_t(song), *skill);
}

// Whatever the card has no use for, and rather no song than the one that the last note would make.
Energy* BardAITurnBrain::FreeNote(const Item* itemToUse, const BardSkill& skill) {
    auto& hand = character->hand->energies;
    auto candidates = hand;
    if (itemToUse)
        std::erase_if(candidates, [&](Energy* energy) {
            auto& slots = itemToUse->currentCost;
            return std::any_of(slots.begin(), slots.end(),
                               [&](auto* slot) { return slot->type == energy->energyData->EnergyType; });
        });
    // If the card could use every colour in the hand, the whole hand is open again.
    if (candidates.empty()) candidates = hand;
    if (skill.energyTypes.size() >= 2) {
        auto song = std::find_if(skill.allRecipes.begin(), skill.allRecipes.end(),
                                 [&](auto& each) { return each->EvaluateRecipe(skill.energyTypes); });
        auto others = candidates;
        if (song != skill.allRecipes.end())
            std::erase_if(others,
                          [&](Energy* energy) { return energy->energyData->EnergyType == (*song)->recipe.back(); });
        if (!others.empty()) candidates = others;
    }
    return candidates.empty() ? nullptr : GetRandom(random, candidates);
}

Energy* BardAITurnBrain::NextNoteOf(size_t song, const BardSkill& skill) const {
    auto& held = character->currentStats->statusEffects;
    bool sings = std::any_of(held.begin(), held.end(),
                             [](auto& status) { return dynamic_cast<BardSongStatus*>(status.get()) != nullptr; });
    // While a song is still held as a status no new one is begun, and the energy stays with the
    // chosen item.
    if (sings || song >= skill.allRecipes.size()) return nullptr;
    auto& recipe = skill.allRecipes[song]->recipe;
    if (skill.energyTypes.size() >= recipe.size()) return nullptr;
    auto& hand = character->hand->energies;
    auto found = std::find_if(hand.begin(), hand.end(), [&](Energy* energy) {
        // The number of notes already given is the index of the next: after two notes, recipe[2]
        // is wanted. If the hand lacks it, null leaves the energy to the item.
        return energy->energyData->EnergyType == recipe[skill.energyTypes.size()];
    });
    return found == hand.end() ? nullptr : *found;
}
