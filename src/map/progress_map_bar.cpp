/*
 * Draws a zone as a row of nodes, one more than it has levels, with a bar and the player's icon.
 * Setup builds the row in its final state, and Animate then plays the last step towards it, so
 * Setup has to come first.
 */
#include "map/progress_map_bar.h"

#include "engine/ui/image.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(ProgressMapNode, Component, currentNode, visitedNode, notVisitedNode, bossNode)
REFLECTION_TYPE(ProgressMapBar, Component, nodeTemplate, nodeParent, playerIcon, progressBar)

void ProgressMapNode::Setup(ProgressNodeState state) {
    currentNodeState = state;
    Ref<Image> looks[]{currentNode, visitedNode, notVisitedNode, bossNode}; // in the order of the states
    for (int i = 0; i < 4; i++) looks[i]->GetObject().SetActive(i == int(state));
}
void ProgressMapNode::ShowBossIcon(bool show) { bossNode->GetObject().SetActive(show); }

void ProgressMapBar::ClearCurrentNodeInstances() {
    for (auto& node : nodesInstances) node->GetObject().Destroy();
    nodesInstances.clear();
}

void ProgressMapBar::Setup(Shared<ZoneDefinition> zone, HeroRecord record) {
    ClearCurrentNodeInstances();
    CurrentMapDefinition = std::move(zone);
    CurrentPlayerState = std::move(record);
    // At least 1, as the places and the bar are divided by it. With 4 levels there are 5 nodes, at
    // 0, 0.25, 0.5, 0.75 and 1.
    int levels = std::max(1, int(CurrentMapDefinition->mapDefinitions.size())), here = CurrentPlayerState->mapLevel;
    for (int i = 0; i <= levels; i++) {
        auto* node = nodeTemplate.Instantiate<ProgressMapNode>(nodeParent.Get());
        node->GetObject().GetRect()->SetAnchors(vec2(float(i) / float(levels), 0.5f),
                                                vec2(float(i) / float(levels), 0.5f));
        // The current node is asked for first, so on the last one CURRENT wins over BOSS. Animate
        // therefore shows the boss icon there itself until the player arrives.
        node->Setup(i == here     ? ProgressNodeState::CURRENT
                    : i >= levels ? ProgressNodeState::BOSS
                    : i < here    ? ProgressNodeState::VISITED
                                  : ProgressNodeState::NOT_VISITED);
        nodesInstances.push_back(node);
    }
    // The bar ends at the node before the current one: at level 3 of 4 it is filled to 0.5.
    // Animate lets it grow there from 0.25.
    progressBar->fillAmount = here == 0 ? 0 : float(here - 1) / float(levels);
    size_t last = nodesInstances.size() - 1;
    playerIcon->GetTransform().SetPosition(nodesInstances[std::min(size_t(here), last)]->GetTransform().Position());
}

void ProgressMapBar::Animate() {
    HasToAnimate = false;
    if (!CurrentPlayerState) return; // a run without an end to count towards
    size_t here = std::min(size_t(CurrentPlayerState->mapLevel), nodesInstances.size() - 1);
    if (here == 0) return;
    auto &before = *nodesInstances[here - 1], &current = *nodesInstances[here];
    float step = 1 / float(nodesInstances.size() - 1);
    auto grow = [](ProgressMapNode& node, float delay) {
        Tween::Scale(node, 1.3f, 0.5f).Delay(delay).Loops(2, Loop::YoYo);
    };
    if (here > 1)
        Tween::Fill(progressBar, progressBar->fillAmount, 2)
            .From(float(here - 2) * step)
            .Delay(0.5f)
            .Ease(Ease::OutCubic);
    // At level 1 the bar has nothing to grow, so the node needn't wait for it.
    grow(before, here > 1 ? 2 : 0);

    bool isBoss = here + 1 == nodesInstances.size();
    if (isBoss) current.ShowBossIcon(true);
    vec3 goal = current.GetTransform().Position();
    Tween::Move(playerIcon, goal, 0.3f)
        .From(before.GetTransform().Position())
        .Delay(1)
        .Ease(Ease::OutSine)
        .OnComplete(this, [this, isBoss] {
            // Looks the node up again, since a new Setup may have destroyed the earlier one by
            // now.
            if (isBoss) nodesInstances.back()->ShowBossIcon(false);
        });
    // The icon sets off after 1 second and takes 0.3, so the node grows as it arrives.
    grow(current, 1.3f);
}
