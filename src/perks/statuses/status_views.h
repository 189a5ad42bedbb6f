// Looks of statuses that need more than one effect on their bearer.
#pragma once

#include "engine/object.h"

class BattleCharacterView;

// Something passes to and fro between a guard and the one who is guarded.
class GuardLink : public Component {
public:
    REFLECTED_TYPE(GuardLink)

    void Setup(BattleCharacterView& guard, BattleCharacterView& guarded);

protected:
    void Update() override;

private:
    Ref<BattleCharacterView> from, to;
};

// The blessing of a paladin grows with each level.
class BlessingStatusView : public Component {
public:
    REFLECTED_TYPE(BlessingStatusView)

    void Setup(int level); // from 0

private:
    std::vector<Ref<Object>> particlesLevels;
};
