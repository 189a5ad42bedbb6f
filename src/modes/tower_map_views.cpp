/*
 * Draws the map of a climb from its plan: nodes that switch between three views, floors that fill
 * their gaps, and the hero's icon. Setup leaves a node locked; a floor then marks it as visited,
 * or as selectable by way of the past node's nextNodes. GenerateConnections reads those marks and
 * the nodes' positions, so it has to come after both are set. A chosen node plays its feedback in
 * Select and raises OnSelectionEnded at the end of it.
 */
#include "modes/tower_map_views.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(TowerMapNode, Component, typeViews, unknownImage, icon, button, defaultView, selectableView,
                visitedView, selectedFeedbackImage, iconLockedColor, iconUnlockedColor, iconVisitedColor,
                lineUnlockedColor, line)
REFLECTION_TYPE(TowerMapFloor, Component, availableFloorView, visitedFloorView, currentFloorView, modifierFloor,
                proxyContainer, proxyTemplate)
REFLECTION_TYPE(TowerPlayerIcon, Component, classIcon)

// ---- TowerMapNode

void TowerMapNode::Setup(int place, const TowerMapPlan::Node& node, bool isUnknown) {
    // NodeType keeps the real type even when the unknown image hides it. hasBeenVisited and
    // nextNodes are not reset, so this expects a fresh node.
    index = place;
    NodeType = node.NodeType;
    NodeData = node.NodeData;
    // typeViews needs an entry for each type that is shown, in the order of the enum; at() throws
    // where one is lacking.
    icon->sprite = isUnknown ? unknownImage : typeViews.at(size_t(NodeType));
    SetCanBeSelected(false);
    MarkAsLockedView();
}

void TowerMapNode::Show(const Object& look, Color iconColor) {
    // The views are compared by address, so look has to be one of these three; with another object
    // all of them would go dark.
    for (auto& view : {defaultView, selectableView, visitedView}) view->SetActive(view == &look);
    icon->color = iconColor;
}

void TowerMapNode::SetCanBeSelected(bool can) {
    // The flag changes only here, together with the button's lock, so the two stay in step.
    canBeSelected = can;
    LockWith(*button, can ? LocalizedText() : LocalizedText{"Popups", "tower_map_no_path"});
}

void TowerMapNode::MarkAsSelectable() {
    SetCanBeSelected(true);
    Show(*selectableView, iconUnlockedColor);
}

void TowerMapNode::MarkAsVisited() {
    SetCanBeSelected(false);
    hasBeenVisited = true;
    Show(*visitedView, iconVisitedColor);
}

void TowerMapNode::MarkAsLockedView() { Show(*defaultView, iconLockedColor); }

void TowerMapNode::ShowIcon(bool show) { icon->GetObject().SetActive(show); }

void TowerMapNode::Select() {
    SetCanBeSelected(false); // once
    // The pulse begun in MakeLine drives the same scale as the punch, so what runs on the node is
    // completed first.
    Tween::CompleteAll(GetObject());
    Tween::PunchScale(this, 0.35f, 1, 5, 1);
    selectedFeedbackImage->GetObject().SetActive(true);
    Tween::Fill(selectedFeedbackImage, 1, 0.9f).From(0).OnComplete(this, [this] { OnSelectionEnded.Raise(); });
}

void TowerMapNode::GenerateConnections(Object& parent) {
    for (auto* next : nextNodes) MakeLine(*next, parent);
}

void TowerMapNode::MakeLine(TowerMapNode& connectedTo, Object& parent) {
    auto* way = line.Instantiate(&parent);
    auto* rect = way->GetRect();
    vec2 from = GetObject().GetRect()->AnchoredPosition();
    // Both nodes and the line's parent need the same origin, or the line misses its ends. A
    // difference of (30, 40) gives a width of 50 and an angle of about 53 degrees.
    vec2 difference = connectedTo.GetObject().GetRect()->AnchoredPosition() - from;
    rect->SetAnchoredPosition(from);
    rect->SetWidth(glm::length(difference));
    rect->SetLocalRotation(glm::angleAxis(std::atan2(difference.y, difference.x), vec3(0, 0, 1)));
    auto& progress = way->Find("Progress")->Need<Image>();
    progress.color = lineUnlockedColor;
    // Ways already walked and ways open now are lit; one from a visited node to a neighbour that
    // was passed over stays dark.
    progress.GetObject().SetActive(hasBeenVisited && (connectedTo.hasBeenVisited || connectedTo.canBeSelected));
    if (!hasBeenVisited || !connectedTo.canBeSelected) return;

    // Only the look goes back to locked. canBeSelected stays true, and the callback below relies
    // on that.
    connectedTo.MarkAsLockedView();
    Tween::Scale(&progress.GetObject(), vec3(1), 0.6f)
        .From(vec3(0, 1, 1))
        .Ease(Ease::Linear)
        .Delay(0.5f)
        .OnComplete(&connectedTo, [&connectedTo] {
            // The line takes 0.5 s of delay and 0.6 s of growth, and Select may clear the flag
            // meanwhile; marking the node again would open it to a second choice.
            if (!connectedTo.canBeSelected) return;
            connectedTo.MarkAsSelectable();
            Tween::PunchScale(&connectedTo, 0.75f, 0.5f, 0).OnComplete(&connectedTo, [&connectedTo] {
                Tween::Scale(&connectedTo, 1.05f, 0.3f).Ease(Ease::Linear).Loops(Endless, Loop::YoYo);
            });
            AudioSystem::TriggerEvent("OnTileUnlocked");
        });
}

// ---- TowerMapFloor

void TowerMapFloor::Setup(int number, bool hasCurse) {
    for (auto* label : GetObject().GetAllInChildren<Label>(true))
        if (label->GetObject().name == "Number") label->text = std::to_string(number);
    modifierFloor->SetActive(hasCurse);
    Show(*availableFloorView);
}

void TowerMapFloor::Show(const Object& look) {
    for (auto& view : {availableFloorView, visitedFloorView, currentFloorView}) view->SetActive(view == &look);
}

void TowerMapFloor::MarkAsCurrentFloor(const TowerMapNode& pastNode) {
    Show(*currentFloorView);
    // The nodes come from the past node's ways, not from allNodes, so those on this floor that no
    // way leads to stay locked.
    for (auto* node : pastNode.nextNodes) node->MarkAsSelectable();
}

void TowerMapFloor::MarkAsVisited(int visitedNodeIndex) {
    Show(*visitedFloorView);
    // The index has to be that of a real node, since allNodes holds null at the gaps.
    allNodes[size_t(visitedNodeIndex)]->MarkAsVisited();
}

// A gap beside a node differs from one in the middle of nowhere.
void TowerMapFloor::SetupProxyViews(float firstPlace, float distance) {
    // For place 0 the left neighbour's index wraps round to the largest size_t, fails this test
    // and so counts as a gap.
    auto isShown = [&](size_t index) { return index < allNodes.size() && allNodes[index]; };
    for (size_t i = 0; i < allNodes.size(); i++) {
        if (allNodes[i]) continue;
        bool left = isShown(i - 1), right = isShown(i + 1);
        auto* proxy = proxyTemplate.Instantiate(proxyContainer.Get());
        proxy->GetRect()->SetAnchoredPosition({firstPlace + distance * float(i), 0});
        // With nodes only at 0 and 2 of four places, place 1 gets MiddleAloneView and place 3,
        // with a neighbour on its left alone, gets LeftView.
        auto* view = left && right ? "MiddleAloneView" : left ? "LeftView" : right ? "RightView" : "MiddleView";
        proxy->Find(view)->SetActive(true);
    }
}

// ---- TowerPlayerIcon

void TowerPlayerIcon::Setup(std::string_view className) {
    // A class that isn't found leaves the icon's picture as it was.
    if (auto heroClass = Game().GetDeravClass(className)) classIcon->sprite = heroClass->classSelectionIcon;
}

void TowerPlayerIcon::MoveTo(const TowerMapNode& node, float time) {
    constexpr vec2 aboveItsMiddle{0, 8};
    vec2 place = node.GetObject().GetRect()->AnchoredPosition() + aboveItsMiddle;
    if (time > 0) Tween::MoveAnchored(this, place, time);
    else GetObject().GetRect()->SetAnchoredPosition(place);
}
