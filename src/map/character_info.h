// The hero's page: how he fares, what his perks do, what his energies are.
#pragma once

#include "app/base_pop_up.h"

class EnergyCountView;
class Label;
class MapPlayerStatsUI;
class PerkView;
class PlayerMapCharacterView;
class PlayerState;

class CharacterInfo : public BasePopUp {
public:
    REFLECTED_TYPE(CharacterInfo)

    void Setup(); // of the run
    void Setup(std::shared_ptr<const PlayerState> hero);
    void UpdateView();
    void ClearAllPerks();

private:
    TemplateRef perkTemplate;
    Ref<Object> perksParents, noPerks;
    Ref<Label> classLabel;
    Ref<MapPlayerStatsUI> characterStats;
    Ref<PlayerMapCharacterView> figure;
    Ref<EnergyCountView> energyCount;
    std::vector<Ref<PerkView>> allPerks;
    std::shared_ptr<const PlayerState> state;
};
