// The catalogue behind the bestiary: who can be met where, who drops what, and the stories of foes and
// classes. It keeps the account's book of discoveries, which gameplay never touches itself.
#pragma once

#include <set>

#include "bestiary/lore_quests.h"
#include "engine/date.h"
#include "engine/scenes.h"

class ClassScriptable;
class EnemyAIBase;
class ItemScriptable;
struct OnRunStartedEvent;
class ZoneDefinition;

class BestiaryManager : public Component, public Single<BestiaryManager> {
public:
    REFLECTED_TYPE(BestiaryManager)

    using Enemies = std::vector<Shared<EnemyAIBase>>; // each once, in the order in which they are shown

    const Enemies& AllEnemiesInBestiaryData() const { return enemies; }
    const std::vector<Shared<ClassScriptable>>& AllClassesInBestiaryData() const { return classes; }
    const Enemies& EnemiesOf(const std::string& zoneGroupName) const; // none for an unknown one
    const Enemies& EnemiesOf(const std::string& zoneGroupName, const std::string& zoneName) const;
    std::vector<std::string> ZoneGroupsOf(const EnemyAIBase& enemy) const; // their names, in the story's order
    const Enemies& EnemiesThatDrop(const ItemScriptable& item) const;
    const LoreQuests& StoriesOf(const EnemyAIBase& enemy) const;
    const LoreQuests& StoriesOf(const ClassScriptable& heroClass) const;

    // Gives the account an entry for all that there is. What it has is never changed; foes that are no longer
    // shown leave it.
    void SanitizeBestiaryState();

protected:
    void Awake() override;

private:
    void Index();
    void Discover();
    void OnRunStarted(const OnRunStartedEvent& event);
    template <class Owner> void AddStories(const std::string& ownerId, const LocalizedText& ownerName);

    Enemies enemies;
    std::vector<Shared<ClassScriptable>> classes;
    std::map<std::string, Enemies> byGroup;
    std::map<std::pair<std::string, std::string>, Enemies> byZone; // names of group and zone
    std::map<int, Enemies> droppedBy;                              // by the item's number
    std::map<std::string, LoreQuests> enemyStories, classStories;  // by their owners
};
