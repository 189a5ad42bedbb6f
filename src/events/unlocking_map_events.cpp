// Events that appear only while there is something to win for good: another class, or a pet. And the signs
// on the map that somebody is about who could become a hero.
#include "city/pet_scriptable.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "engine/draw/sprite_renderer.h"
#include "events/map_event_asset.h"
#include "quests/quest_manager.h"

namespace {

// Nobody meets more than others on a run that is the same for all.
bool IsOwnRun() {
    auto& record = Game().CurrentPlayerState();
    return !record || !record->Rules().sameForEverybody;
}
// Where somebody is met who becomes a hero once the tavern's quest is done.
bool IsWanted(const Shared<QuestDefinition>& quest) {
    auto* quests = QuestManager::Instance();
    return IsOwnRun() && TownHall().isTavernUnlocked() && quests &&
           std::find(quests->activeQuests.begin(), quests->activeQuests.end(), quest) != quests->activeQuests.end();
}
bool IsPlayed(PlayerClass heroClass) {
    auto& record = Game().CurrentPlayerState();
    return record && record->Class == NameOf(heroClass);
}

class ThiefUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(ThiefUnlockMapEventAsset, MapEventAsset, thiefUnlockQuest)
    bool Unlocked() const override { return IsWanted(thiefUnlockQuest); }

    Shared<QuestDefinition> thiefUnlockQuest;
};
class PaladinUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(PaladinUnlockMapEventAsset, MapEventAsset, paladinUnlockQuest)
    bool Unlocked() const override { return IsWanted(paladinUnlockQuest); }

    Shared<QuestDefinition> paladinUnlockQuest;
};
class BardUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(BardUnlockMapEventAsset, MapEventAsset, bardUnlockQuest)
    bool Unlocked() const override { return IsWanted(bardUnlockQuest); }

    Shared<QuestDefinition> bardUnlockQuest;
};
class AlchemistUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(AlchemistUnlockMapEventAsset, MapEventAsset, alchemistQuestDefinition)
    bool Unlocked() const override { return IsPlayed(PlayerClass::SORCERER) && IsWanted(alchemistQuestDefinition); }

    Shared<QuestDefinition> alchemistQuestDefinition;
};
class NecromancerUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(NecromancerUnlockMapEventAsset, MapEventAsset, necromancerUnlockQuest)
    bool Unlocked() const override { return IsPlayed(PlayerClass::PALADIN) && IsWanted(necromancerUnlockQuest); }

    Shared<QuestDefinition> necromancerUnlockQuest;
};

// Hidden with the map's first frame unless there is somebody to be met.
class ClassUnlockHint : public Component {
protected:
    virtual bool CanBeUnlocked(const GameState& account) const = 0;

private:
    void Start() override {
        if (!CanBeUnlocked(Account())) GetObject().SetActive(false);
    }
};
class HasToTurnOnIfThiefCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfThiefCanBeUnlock, Component, thiefUnlockQuest)
    bool CanBeUnlocked(const GameState& account) const override {
        return !account.thiefUnlocked && IsWanted(thiefUnlockQuest);
    }

    Shared<QuestDefinition> thiefUnlockQuest;
};
class HasToTurnOnIfPaladinCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfPaladinCanBeUnlock, Component, paladinQuest)
    bool CanBeUnlocked(const GameState& account) const override {
        return !account.PaladinUnlocked && IsWanted(paladinQuest);
    }

    Shared<QuestDefinition> paladinQuest;
};
class HasToTurnOnIfAlchemistCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfAlchemistCanBeUnlock, Component, alchemistUnlockQuest)
    // To any hero: only a sorcerer meets the alchemist, but all may hear of it.
    bool CanBeUnlocked(const GameState& account) const override {
        return !account.alchemistUnlocked && IsWanted(alchemistUnlockQuest);
    }

    Shared<QuestDefinition> alchemistUnlockQuest;
};
class HasToTurnOnIfNecromancerCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfNecromancerCanBeUnlock, Component, necromancerUnlockQuest)
    bool CanBeUnlocked(const GameState& account) const override {
        return !account.NecromancerUnlocked && IsPlayed(PlayerClass::PALADIN) && IsWanted(necromancerUnlockQuest);
    }

    Shared<QuestDefinition> necromancerUnlockQuest;
};
class HasToTurnOnIfBardCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfBardCanBeUnlock, Component, bardQuest, bardProgress)
    bool CanBeUnlocked(const GameState& account) const override {
        return !account.bardUnlocked && IsWanted(bardQuest) && bardQuest->CurrentProgress() + 1 == bardProgress;
    }

    Shared<QuestDefinition> bardQuest;
    int bardProgress = 0; // the meeting that comes next, from 1
};

// An animal that still lives where it can be tamed.
class HasToTurnOnIfPetCanBeUnlock : public ClassUnlockHint {
    REFLECT_TYPE(HasToTurnOnIfPetCanBeUnlock, Component, petScriptable)
    bool CanBeUnlocked(const GameState& account) const override {
        return IsOwnRun() && account.TownHallUpgrades.isPetHouseUnlocked() &&
               std::ranges::count(account.PetsState.AllUnlockedPetsIDs, petScriptable->id) == 0;
    }
    void Awake() override { Get<SpriteRenderer>()->sprite = petScriptable->icon; }

    Shared<PetScriptable> petScriptable;
};

// A hurt animal. One on a map is enough to carry.
class PetTameMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(PetTameMapEventAsset, MapEventAsset)

    bool Unlocked() const override { return IsOwnRun() && TownHall().isPetHouseUnlocked(); }
    bool InMapRequirementCheck(const std::vector<Shared<MapEventAsset>>& currentEvents) const override {
        return std::none_of(currentEvents.begin(), currentEvents.end(),
                            [](auto& event) { return dynamic_cast<const PetTameMapEventAsset*>(event.get()); });
    }
};

} // namespace
