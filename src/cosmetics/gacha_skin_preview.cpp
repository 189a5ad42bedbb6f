#include "cosmetics/gacha_skin_preview.h"

#include "cosmetics/character_skin_variation.h"

REFLECTION_TYPE(GachaSkinPreview, Component)

// A new slime each time: nothing of the last skin stays on it.
void GachaSkinPreview::Setup(const SkinItem& skinItem, int style) {
    if (slime) slime->Destroy();
    slime = Object::Instantiate("Figures/Mannequin", &GetObject());
    slime->Need<CharacterSkinVariation>().Wear(skinItem, style);
}
