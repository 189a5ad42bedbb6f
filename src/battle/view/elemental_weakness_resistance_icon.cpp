/*
 * Picks the icon for a combatant's elements and builds the sentence that explains them. Setup has
 * to come first: it remembers the Character and the picture that Explain later sends out through
 * OnInfo. One table gives the sprite and the palette colour, both for this icon and for the static
 * ShowElement, which other views can use without an instance.
 */
#include "battle/view/elemental_weakness_resistance_icon.h"

#include "battle/combatants/character.h"
#include "engine/palette.h"
#include "engine/text/texts.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(ElementalWeaknessResistanceIcon, BattleIcon)

static const std::map<Element, std::pair<const char*, const char*>> looks{
    {Element::fire, {"flame", "Fire"}},
    {Element::thunder, {"lightning-trio", "Thunder"}},
    {Element::ice, {"snowflake-1", "Ice"}},
    {Element::earth, {"stone-block", "Earth"}},
    {Element::normal, {"punch", "Normal"}}};

void ElementalWeaknessResistanceIcon::ShowElement(Image& image, Element element) {
    auto look = looks.find(element);
    // An element without an entry in the table switches the whole object off, and a later known
    // one switches it on again.
    image.GetObject().SetActive(look != looks.end());
    if (look == looks.end()) return;
    image.sprite = Sprites::Find(std::string("sticker:") + look->second.first);
    image.color = Palette::Get(look->second.second);
}

void ElementalWeaknessResistanceIcon::Setup(Character& owner) {
    character = &owner;
    auto& stats = *owner.currentStats;
    // Weaknesses go first; the icon shows a resistance only where there are none. One of the two
    // lists must hold an element, since at(0) throws on an empty one.
    auto& elements = stats.weakElements.empty() ? stats.strongElements : stats.weakElements;
    auto look = looks.find(elements.at(0));
    if (look == looks.end()) return;
    picture = Sprites::Find(std::string("icon:") + look->second.first);
    Show(picture, "");
    iconImage->color = Palette::Get(look->second.second);
}

void ElementalWeaknessResistanceIcon::Explain(bool show) {
    if (character && character->currentStats) OnInfo.Raise(show, Explanation(), picture);
}

std::string ElementalWeaknessResistanceIcon::Explanation() const {
    if (!character || !character->currentStats) return "";
    auto names = [](const std::vector<Element>& elements) {
        std::string list;
        for (auto element : elements) list += (list.empty() ? "" : ", ") + Texts::Get("ItemEffects", NameOf(element));
        return list;
    };
    auto& stats = *character->currentStats;
    // Picks the sentence by which list is empty; the plain "battle_weakness" names both.
    auto* sentence = stats.strongElements.empty() ? "battle_weakness_only"
                     : stats.weakElements.empty() ? "battle_resistance_only"
                                                  : "battle_weakness";
    // The factors become percentages: a weakness of 1.5 would read as 50, a resistance of 0.75 as
    // 25.
    return Texts::Get("Hud", sentence,
                      {names(stats.weakElements), names(stats.strongElements), (Character::weakness - 1) * 100,
                       (1 - Character::resistance) * 100});
}
