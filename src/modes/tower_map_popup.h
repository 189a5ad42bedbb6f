// "TowerMapPopup", the map of a climb: the hero chooses what waits on the next floor. There is no way around it.
#pragma once

#include "app/base_pop_up.h"
#include "modes/tower_map_plan.h"

class Button;
class RectTransform;
class ScrollView;
class TowerMapFloor;
class TowerMapNode;
class TowerPlayerIcon;
struct TowerState;

class TowerMapPopup : public BasePopUp {
public:
    REFLECTED_TYPE(TowerMapPopup)
    REFLECT_METHODS(OpenCloseLegend)

    int GenerateNewMap(); // of a climb that begins; answers its seed. The caller saves
    void Load(int seed);  // of one that goes on

    std::vector<TowerMapNode*> Choices() const; // on the floor to be climbed
    bool HasChosen() const { return NodeSelected; }
    void OpenCloseLegend() { ShowLegend(!legendOn); }
    void ShowLegend(bool shown);
    void Close() override;

protected:
    void Awake() override;

private:
    void Setup(int seed);
    void MakeFloor(const TowerMapPlan::Floor& plan);
    TowerMapNode* NodeAt(int floor, int index) const; // none outside the map, or where no way leads
    bool IsPlayerPositionValid() const;
    void ResetTowerState();
    void ShowClimb(); // as the champion's record has it

    void OnNodeTapped(TowerMapNode* node);
    void LoadNextLevel(const TowerMapNode& node);
    bool TakeFloorDamage(); // answers whether the hero stands it

    std::vector<TowerMapFloor*> allFloors; // the entrance first
    bool NodeSelected = false, legendOn = false;

    TemplateRef floorTemplate, towerMapNodeTemplate, towerBossMapNodeTemplate;
    Ref<Object> floorContainer, connectionsContainer, nodesContainer;
    Ref<ScrollView> scrollRect;
    Ref<Object> outSideTower; // the clock from outside, before one looks into it
    Ref<TowerPlayerIcon> playerIcon;
    Ref<Object> eliteRemoveCurseLabel, legendContainer;
    Ref<Button> legendButton;
};
