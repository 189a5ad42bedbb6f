#include "map/player_map_character_view.h"

#include "engine/motion/animator.h"

REFLECTION_TYPE(PlayerMapCharacterView, Component)

// "Warrior" for WARRIOR_TUTORIAL
static std::string FigureOf(const std::string& className) {
    auto figure = className.substr(0, className.find('_'));
    for (auto& letter : figure) letter = char(std::tolower(letter));
    if (!figure.empty()) figure[0] = char(std::toupper(figure[0]));
    return figure;
}

void PlayerMapCharacterView::LoadView(const std::string& className, const PlayerDeravSkinSelection&) {
    GetObject().DestroyChildren();
    auto* figure = Object::Instantiate("Figures/" + FigureOf(className), &GetObject());
    anim = figure ? figure->Get<Animator>() : nullptr;
}

void PlayerMapCharacterView::RunningThroughMap(bool isRunning) {
    if (anim) anim->SetBool("moving", isRunning);
}
