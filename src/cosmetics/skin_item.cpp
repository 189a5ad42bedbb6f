/*
 * Answers from the account what is owned, and from the skin how a style looks.
 */
#include "cosmetics/skin_item.h"

#include "core/account.h"
#include "engine/draw/picture_file.h"

REFLECTION(SkinStyle, void, previewColor, goldPrice, gachaPrice)
REFLECTION(SkinItem, void, itemID, category, rarity, unlockedByDefault, premiumSkin, howToGet, sprite, color,
           vfxTemplate, styles)
REFLECTION_TYPE(ClassSkinsVariation, Definition, playerClass, skins)

bool SkinItem::IsOwned() const { return unlockedByDefault || Account().unlockedSkinDictonary.Contains(itemID); }

bool SkinItem::IsStyleOwned(int style) const {
    // Style 0 is the skin as it is made, and needs no purchase.
    if (style == 0) return true;
    auto* state = Account().unlockedSkinDictonary.Find(itemID);
    if (!state) return false;
    auto& bought = state->styleIndexUnlocks;
    return std::find(bought.begin(), bought.end(), style) != bought.end();
}

// Styles count from 1: of three styles, 2 reads styles[1], while 0 and 4 give the default colour.
Color SkinItem::ColorOfStyle(int style) const {
    return style > 0 && style <= int(styles.size()) ? styles[size_t(style) - 1].previewColor : Color();
}

// Same range as ColorOfStyle; outside it there is no dyed part.
SpriteRef SkinItem::DyedPart(int style) const {
    return style > 0 && style <= int(styles.size()) ? Sprites::Find(sprite.Name() + picturefile::dyeSuffix) : nullptr;
}

void ClassSkinsVariation::AfterRead() {
    // Each skin learns its class from its set.
    for (auto& skin : skins) skin.playerClass = playerClass;
}
