// Shows the runs that were noted for the balance: all of a land, then one of them map by map.
#pragma once

#include "devtools/run_gatherer_manager.h"

class BackpackInventory;
class Button;
class DropDown;
class Label;
class PerkView;

// Takes the rate as a fraction from 0 to 1 and shows it in whole per cent, so 0.75 reads as 75%.
class DataDebugWinStats : public Component {
public:
    REFLECTED_TYPE(DataDebugWinStats)

    void Setup(float runCount, float rate);

private:
    Ref<Label> totalRuns, winRate;
};

// One row of the run list. It keeps its own copy of the run, because the click that raises
// OnViewRun comes after Setup has returned.
class DataDebugRunView : public Component {
public:
    REFLECTED_TYPE(DataDebugRunView)

    Event<const GathererRunData&> OnViewRun;

    void Setup(const GathererRunData& runData);

private:
    GathererRunData data;
    Ref<Button> button;
    Ref<Label> label;
};

// Passes the choice of any row on through one event, so the manager listens here once and need not
// follow the rows as they are replaced.
class DataDebugRunPanel : public Component {
public:
    REFLECTED_TYPE(DataDebugRunPanel)

    Event<const GathererRunData&> OnRunDataChanged;

    void Setup(const std::vector<GathererRunData>& gathererRun);

private:
    TemplateRef runView;
    Ref<Object> runContainer;
};

// Gets IDs, as the runs store them, and looks up the perks itself.
class DataDebugPerkPanel : public Component {
public:
    REFLECTED_TYPE(DataDebugPerkPanel)

    void Setup(const std::vector<int>& perkIds);

private:
    TemplateRef perkView;
    Ref<Object> perkContainer;
};

// One enemy's line; the damage arrives already formatted as text.
class DataDebugEnemyData : public Component {
public:
    REFLECTED_TYPE(DataDebugEnemyData)

    void Setup(const std::string& name, const std::string& damage);

private:
    Ref<Label> enemyNameLabel, enemyDamageNameLabel;
};

// Makes a line for each entry it is given, without adding up those of the same enemy.
class DataDebugEnemyPanel : public Component {
public:
    REFLECTED_TYPE(DataDebugEnemyPanel)

    void Setup(const std::vector<GathererEnemyDamage>& battles);

private:
    TemplateRef enemyDataTemplate;
    Ref<Object> enemyDataContainer;
};

class DataDebugMapPanel : public Component {
public:
    REFLECTED_TYPE(DataDebugMapPanel)

    void Setup(std::vector<GathererMapData> maps); // from the first one
    // Neither button wraps round: at the last or first map Move leaves the index where it is.
    void NextMap() { Move(1); }
    void PrevMap() { Move(-1); }

protected:
    void Awake() override;

private:
    void Move(int step);
    void UpdateView();

    std::vector<GathererMapData> allMaps;
    // A valid index into allMaps, or 0 when that is empty. UpdateView relies on this, so change it
    // through Setup or Move.
    int currentIndex = 0;
    Ref<Button> nextMap, prevMap;
    Ref<BackpackInventory> inventory;
    Ref<DataDebugEnemyPanel> enemyPanel;
    Ref<DataDebugPerkPanel> perkPanel;
    Ref<Label> MapLabel, PlayerHP, PlayerLvl;
};

// Sorts the runs once, in Start; those noted afterwards are not picked up by this instance.
class DataDebugManager : public Component {
public:
    REFLECTED_TYPE(DataDebugManager)

protected:
    void Start() override;

private:
    void ShowZone(int index);

    std::map<std::string, std::vector<GathererRunData>> RunData; // by zone, in the order in which they were played
    Ref<DataDebugWinStats> statsPanel;
    Ref<DataDebugMapPanel> mapPanel;
    Ref<DataDebugRunPanel> runPanel;
    Ref<DropDown> dropDown;
};
