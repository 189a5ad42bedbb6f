// Clothes of slimes, as authored in "Skins/": for everybody, and for each class.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"

enum class SkinItemCategory { Body, Headgear, Face_Accesory, Body_Accesory, Body_Color };
REFLECT_ENUM(SkinItemCategory, Body, Headgear, Face_Accesory, Body_Accesory, Body_Color)

// Another colour of an accessory, which dyes the shapes of class "dye" in its picture.
struct SkinStyle {
    Color previewColor;
    int goldPrice = 0, gachaPrice = 0; // both are paid

    REFLECTED(SkinStyle)
};

class SkinItem {
public:
    std::string itemID;
    SkinItemCategory category = SkinItemCategory::Body;
    Rarity rarity = Rarity::COMMON;
    bool unlockedByDefault = false;
    bool premiumSkin = false;                            // never in the gumball machine
    LocalizedText howToGet{"City", "skin_from_machine"}; // {0}: its name
    SpriteRef sprite;                                    // a body, a pattern on it, or what is worn; none: nothing is
    Color color;                                         // of the body
    TemplateRef vfxTemplate;                             // around a body of this colour
    std::vector<SkinStyle> styles;
    PlayerClass playerClass = PlayerClass::NONE; // who may wear it; none: everybody

    LocalizedText Name() const { return {"SkinItems", itemID}; }
    bool IsOwned() const;
    // Style 0 is the skin as it is made, which nobody has to buy. A style that is gone looks the same.
    bool IsStyleOwned(int style) const;
    Color ColorOfStyle(int style) const;
    SpriteRef DyedPart(int style) const; // to be laid over its picture in that colour; none for style 0

    REFLECTED(SkinItem)
    static constexpr size_t unlisted = 1; // playerClass is that of the set
};

class ClassSkinsVariation : public Definition {
public:
    REFLECTED_TYPE(ClassSkinsVariation)

    PlayerClass playerClass = PlayerClass::NONE;
    std::vector<SkinItem> skins; // in the order of the wardrobe

    void AfterRead();
};
