#include "battle/view/elemental_weakness_resistance_icon.h"

#include "battle/combatants/character.h"
#include "engine/text/texts.h"

REFLECTION_TYPE(ElementalWeaknessResistanceIcon, BattleIcon, picture)

void ElementalWeaknessResistanceIcon::Setup(Character& owner) {
    character = &owner;
    Show(picture.Get(), "");
}

void ElementalWeaknessResistanceIcon::Explain(bool show) {
    if (!character || !character->currentStats) return;
    auto names = [](const std::vector<Element>& elements) {
        std::string list;
        for (auto element : elements) list += (list.empty() ? "" : ",") + Texts::Get("ItemEffects", NameOf(element));
        return list;
    };
    auto& stats = *character->currentStats;
    auto* sentence = stats.strongElements.empty() ? "battle_weakness_only"
                     : stats.weakElements.empty() ? "battle_resistance_only"
                                                  : "battle_weakness";
    OnInfo.Raise(show, Texts::Get("Hud", sentence, {names(stats.weakElements), names(stats.strongElements)}),
                 picture.Get());
}
