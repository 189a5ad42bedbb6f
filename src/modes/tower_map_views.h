// What the map of a climb is drawn with: a row for each floor, its nodes, the ways between them, the hero's sign.
#pragma once

#include "engine/object.h"
#include "modes/tower_map_plan.h"

class Button;
class Image;

class TowerMapNode : public Component {
public:
    REFLECTED_TYPE(TowerMapNode)
    REFLECT_METHODS(OnTappedHandler)

    Event<TowerMapNode*> OnTapped;
    Event<> OnSelectionEnded;

    int index = 0; // on its floor
    TowerNodeType NodeType = TowerNodeType::Encounter;
    MapTileMemento NodeData;              // what waits there
    std::vector<TowerMapNode*> nextNodes; // on the floor above, each once
    bool hasBeenVisited = false;
    bool CanBeSelected() const { return canBeSelected; }

    void Setup(int index, const TowerMapPlan::Node& node, bool isUnknown);
    void MarkAsSelectable();
    void MarkAsVisited();
    void MarkAsLockedView(); // while its way still grows; it can be chosen nevertheless
    void ShowIcon(bool show);

    void OnTappedHandler() { OnTapped.Raise(this); }
    void Select(); // tells when it has been seen
    void GenerateConnections(Object& parent);

private:
    void Show(const Object& look, Color iconColor);
    void SetCanBeSelected(bool can);
    void MakeLine(TowerMapNode& connectedTo, Object& parent);

    bool canBeSelected = false;
    std::vector<SpriteRef> typeViews; // by TowerNodeType
    SpriteRef unknownImage;
    Ref<Image> icon;
    Ref<Button> button;
    Ref<Object> defaultView, selectableView, visitedView;
    Ref<Image> selectedFeedbackImage;
    Color iconLockedColor, iconUnlockedColor, iconVisitedColor, lineUnlockedColor;
    TemplateRef line;
};

class TowerMapFloor : public Component {
public:
    REFLECTED_TYPE(TowerMapFloor)

    std::vector<TowerMapNode*> allNodes; // none where nobody ever comes by

    void Setup(int number, bool hasCurse);                  // the entrance is floor 1, as the run map counts them
    void SetupProxyViews(float firstPlace, float distance); // fills the gaps
    void MarkAsCurrentFloor(const TowerMapNode& pastNode);
    void MarkAsVisited(int visitedNodeIndex);

private:
    void Show(const Object& look);

    Ref<Object> availableFloorView, visitedFloorView, currentFloorView;
    Ref<Object> modifierFloor; // the sign of a curse
    Ref<Object> proxyContainer;
    TemplateRef proxyTemplate;
};

// Where the hero stands.
class TowerPlayerIcon : public Component {
public:
    REFLECTED_TYPE(TowerPlayerIcon)

    void Setup(std::string_view className);
    void MoveTo(const TowerMapNode& node, float time);

private:
    Ref<Image> classIcon;
};
