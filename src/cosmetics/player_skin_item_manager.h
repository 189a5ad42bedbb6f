// The catalogue of everything that slimes can wear.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "cosmetics/skin_item.h"
#include "engine/scenes.h"

class ClassScriptable;

// Where a look says what it wears of a category, and in which style; a body and its colour have none.
struct LookPart {
    std::string PlayerDeravSkinSelection::* id = nullptr;
    int PlayerDeravSkinSelection::* style = nullptr;

    static LookPart Of(SkinItemCategory category);
};

class PlayerSkinItemManager : public Component, public Single<PlayerSkinItemManager> {
public:
    REFLECTED_TYPE(PlayerSkinItemManager)

    using Skins = std::vector<const SkinItem*>;

    void InitSkinsState(); // with every account: what everybody owns from the start

    const SkinItem* GetSkinById(std::string_view id) const; // none when there is no such skin
    Skins AllSkinItems() const;
    // What everybody may wear, then what only this class may.
    Skins GetSkinsForClass(const ClassScriptable& playerClass, SkinItemCategory category,
                           bool ignoreOwned = false) const;
    // Of what the player owns, each in the colour that it is made in.
    PlayerDeravSkinSelection GetRandomSkinSelectionByClass(const ClassScriptable& playerClass) const;
    // Of all that there is, in any colour: somebody else's.
    PlayerDeravSkinSelection GetStrangersLook(const ClassScriptable& playerClass) const;
    // What the look says; what the game doesn't know is replaced by what the class wears, and without a class by
    // what everybody has from the start.
    const SkinItem* GetWornSkin(const PlayerDeravSkinSelection& look, SkinItemCategory category,
                                const ClassScriptable* playerClass) const;

protected:
    void Awake() override;

private:
    std::vector<Shared<ClassSkinsVariation>> variations; // the one for everybody first
};
