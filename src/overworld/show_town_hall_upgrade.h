// A piece of scenery that stands for something not built yet: it is gone once the town hall has built that.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class TownHallUpgradeScriptable;

class ShowTownHallUpgrade : public Component {
public:
    REFLECTED_TYPE(ShowTownHallUpgrade)

protected:
    void Start() override;

private:
    Shared<TownHallUpgradeScriptable> townhallUpgrade;
};
