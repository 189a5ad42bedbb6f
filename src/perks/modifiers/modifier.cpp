/*
 * Works out what a curse tells of itself: the colour of its rarity, its neighbours in rarity and,
 * for battles, its description. Neighbours are found by searching the modifiers of the asset data
 * for the same type. A battle description is put together from the enemies' power-ups, then the
 * allies', then the extra text.
 */
#include "perks/modifiers/modifier.h"

#include "core/asset_data_manager.h"
#include "engine/palette.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"

REFLECTION(Modifier, Definition, ID, icon, iconColor, modifierType, rarity, modifierName)
REFLECTION_TYPE(BattleModifier, Modifier, extraDescripcion, perksToApplyToEnemies, perksToApplyToAllies)
REFLECTION_TYPE(MapModifier, Modifier, description)
REFLECTION_TYPE(MapModifierFloorDamage, MapModifier, DamagePerFloor)

Color Modifier::RarityColor() const {
    // A rarity needs an entry here before a modifier may use it, since at throws for a missing
    // key.
    static const std::map<Rarity, std::string> names{{Rarity::COMMON, "Common"},
                                                     {Rarity::UNCOMMON, "Uncommon"},
                                                     {Rarity::RARE, "Rare"},
                                                     {Rarity::EPIC, "Epic"},
                                                     {Rarity::LEGENDARY, "Legendary"}};
    return Palette::Get(names.at(rarity));
}

Shared<Modifier> Modifier::InRarity(int step) const {
    // The first match in the list wins. Null if no modifier of this type has that rarity, so
    // callers have to check.
    for (auto& modifier : AssetDataManager::Instance()->AllModifiers)
        if (modifier->modifierType == modifierType && int(modifier->rarity) == int(rarity) + step) return modifier;
    return nullptr;
}

std::string BattleModifier::Description() const {
    // Power-ups of one kind are told as one, where the first of them stands.
    std::vector<std::pair<const PowerUp*, int>> kinds;
    for (auto& perk : perksToApplyToEnemies)
        for (auto& powerUp : perk->allPowerUps) {
            auto same = [&](auto& kind) { return kind.first->type() == powerUp->type(); };
            auto known = std::find_if(kinds.begin(), kinds.end(), same);
            if (known == kinds.end()) kinds.push_back({powerUp.get(), 1});
            else known->second++;
        }
    std::string text;
    for (auto [powerUp, count] : kinds)
        text += (count > 1 ? powerUp->GetQuantifiedDescription(count) : powerUp->Description()) + ' ';
    // Nothing is counted on this side: two alike are told twice.
    for (auto& perk : perksToApplyToAllies)
        for (auto& powerUp : perk->allPowerUps) text += powerUp->Description() + ' ';
    // The parts above have each brought a blank at their end, so none is needed in front.
    return text + extraDescripcion.Text();
}
