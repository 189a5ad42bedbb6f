// How far a run has come: a node for each map of the zone, the last one for the boss.
#pragma once

#include "core/player_state_data.h"
#include "engine/definition.h"
#include "engine/motion/tween.h"

class Image;
class ZoneDefinition;

enum class ProgressNodeState { CURRENT, VISITED, NOT_VISITED, BOSS };
REFLECT_ENUM(ProgressNodeState, CURRENT, VISITED, NOT_VISITED, BOSS)

class ProgressMapNode : public Component {
public:
    REFLECTED_TYPE(ProgressMapNode)

    ProgressNodeState currentNodeState = ProgressNodeState::NOT_VISITED;

    void Setup(ProgressNodeState state);
    void ShowBossIcon(bool show);

private:
    Ref<Image> currentNode, visitedNode, notVisitedNode, bossNode; // one look each
};

class ProgressMapBar : public Component {
public:
    REFLECTED_TYPE(ProgressMapBar)

    static inline bool HasToAnimate = false; // the hero comes through a door: the next map shows the step

    Shared<ZoneDefinition> CurrentMapDefinition;
    HeroRecord CurrentPlayerState;
    const std::vector<Ref<ProgressMapNode>>& Nodes() const { return nodesInstances; }

    void Setup(Shared<ZoneDefinition> zone, HeroRecord record);
    void Animate(); // the step to the present node
    void ClearCurrentNodeInstances();

private:
    TemplateRef nodeTemplate;
    std::vector<Ref<ProgressMapNode>> nodesInstances;
    Ref<Object> nodeParent;
    Ref<Image> playerIcon, progressBar;
};
