// TurnBrains choose the moves of a Character that plays automatically: energy by energy, a card and the energy for it.
// Each class that can use its skill in between has a brain of its own.
#pragma once

#include "core/common_types.h"
#include "core/game_events.h"
#include "engine/random.h"
#include "engine/task.h"

class BardSkill;
class IEnergyProjectable;

class IAITurnBaseBrain : public Referable {
public:
    static std::unique_ptr<IAITurnBaseBrain> Create(PlayerClass playerClass);
    virtual ~IAITurnBaseBrain() = default;

    Event<> OnEndTurn;       // energies are left, but nothing to play them on
    bool plansAhead = false; // as an attentive player does
    double lastPlayed = 0;   // when it let go of an energy

    virtual void Setup(Character& newCharacter) { character = &newCharacter; }
    virtual Task<> TurnRoutine();
    virtual void BindRoutineEvents();
    virtual void UnbindRoutineEvents();

protected:
    // The energy that the class skill shall have instead of the chosen item, if any; item may be none.
    virtual Energy* CheckEnegyBeforeUse(Item* /*itemToUse*/, Energy* /*currentEnergy*/) { return nullptr; }

    Character* character = nullptr;

private:
    Item* ChooseItem(const std::vector<Item*>& usable, const std::vector<ivec2>& order, Item*& nextOrdered) const;
    float Score(Item& item, float ownShare) const;
    Energy* ChooseEnergy(const Item& item, const Item* nextOrdered) const;
    Task<> OnItemUse(Item& itemToUse, Energy& currentEnergy);
    Task<> FeedSkill(IEnergyProjectable& input, Energy& energy);
    bool Play(Ref<IEnergyProjectable> target, Energy& energy);
    bool IsSettled() const; // all that it has started has come to its end

    void SetUsingItem(Item* item);
    void EnergyReachedPlayer(Item*, EnergyType, float) { autoBattle_UsingEnergy = false; }
    void OnSorcererConsumed(const OnSorcererEnergyConsumedEvent& event) { SkillConsumed(event.playerID); }
    void OnBardConsumed(const OnBardEnergyConsumedEvent& event) { SkillConsumed(event.playerID); }
    void SkillConsumed(const std::string& playerID);

    bool autoBattle_UsingEnergy = false; // on its way to its target
    Ref<Item> firedItem;                 // by the last energy
};

// Fires its skill as soon as the meter is full.
class WarriorAITurnBrain : public IAITurnBaseBrain {
public:
    Task<> TurnRoutine() override;
    void BindRoutineEvents() override;
    void UnbindRoutineEvents() override;

private:
    void OnTakeDamage(float) { CheckSkill(); }
    void CheckSkill();
};

// From this charge on, energies of this colour go to the skill.
struct AutoBattleSorcererEnergyCondition {
    EnergyType energyType = EnergyType::None;
    int minCharge = 0;

    REFLECTED(AutoBattleSorcererEnergyCondition)
};
struct AutoBattleSorcererCondition {
    std::vector<AutoBattleSorcererEnergyCondition> energyConditions;

    REFLECTED(AutoBattleSorcererCondition)
};

// The songs at which it aims, by their places in the skill's list.
struct AutoBattleBardCondition {
    std::vector<int> songsIndex;

    REFLECTED(AutoBattleBardCondition)
};

// How somebody who plays by themselves uses the skill of such a class, as records hold it; empty for those without a
// plan.
std::string RandomSkillPlan(std::string_view playerClass, SeededRandom& random);

class SorcererAITurnBrain : public IAITurnBaseBrain {
public:
    void Setup(Character& newCharacter) override;

protected:
    Energy* CheckEnegyBeforeUse(Item* itemToUse, Energy* currentEnergy) override;

private:
    AutoBattleSorcererCondition condition; // the highest charge first
};

class BardAITurnBrain : public IAITurnBaseBrain {
public:
    void Setup(Character& newCharacter) override;

protected:
    Energy* CheckEnegyBeforeUse(Item* itemToUse, Energy* currentEnergy) override;

private:
    Energy* FreeNote(const Item* itemToUse, const BardSkill& skill);
    Energy* NextNoteOf(size_t song, const BardSkill& skill) const;
    void OnSongPlayed() { currentIndex++; }

    AutoBattleBardCondition condition;
    size_t currentIndex = 0; // of the song at which it aims
    SeededRandom random{0};  // of its own: its fancies change nothing else in the battle
};
