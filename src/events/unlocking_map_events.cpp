// Events that appear only while there is something to win for good: another class, or a pet.
#include "core/game_manager.h"
#include "core/game_state.h"
#include "events/map_event_asset.h"
#include "quests/quest_manager.h"

namespace {

// Where somebody is met who becomes a hero once the tavern's quest is done.
bool IsWanted(const Shared<QuestDefinition>& quest) {
    auto* quests = QuestManager::Instance();
    return GameManager::Instance()->CurrentGameState()->TownHallUpgrades.isTavernUnlocked() && quests &&
           std::find(quests->activeQuests.begin(), quests->activeQuests.end(), quest) != quests->activeQuests.end();
}
bool IsPlayed(std::string_view heroClass) {
    auto& record = GameManager::Instance()->CurrentPlayerState();
    return record && record->Class == heroClass;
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
    bool Unlocked() const override { return IsPlayed("SORCERER") && IsWanted(alchemistQuestDefinition); }

    Shared<QuestDefinition> alchemistQuestDefinition;
};
class NecromancerUnlockMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(NecromancerUnlockMapEventAsset, MapEventAsset, necromancerUnlockQuest)
    bool Unlocked() const override { return IsPlayed("PALADIN") && IsWanted(necromancerUnlockQuest); }

    Shared<QuestDefinition> necromancerUnlockQuest;
};

// A hurt animal. One on a map is enough to carry.
class PetTameMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(PetTameMapEventAsset, MapEventAsset)

    bool Unlocked() const override {
        return GameManager::Instance()->CurrentGameState()->TownHallUpgrades.isPetHouseUnlocked();
    }
    bool InMapRequirementCheck(const std::vector<Shared<MapEventAsset>>& currentEvents) const override {
        return std::none_of(currentEvents.begin(), currentEvents.end(),
                            [](auto& event) { return dynamic_cast<const PetTameMapEventAsset*>(event.get()); });
    }
};

} // namespace
