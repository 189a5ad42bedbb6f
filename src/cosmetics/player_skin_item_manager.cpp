/*
 * Loads the sets of skins and answers what exists, what a class may wear and what a look really
 * shows. The order of the sets carries meaning: those for no particular class stand in front, and
 * the methods that need the common set take the first one. LookPart ties a category to the fields
 * of a look, so that the methods can treat categories alike. Skins are handed out as pointers into
 * the loaded sets, which a reload replaces, so they shouldn't be kept for long.
 */
#include "cosmetics/player_skin_item_manager.h"

#include "classes/class_scriptable.h"
#include "core/account.h"
#include "engine/app.h"
#include "engine/random.h"

REFLECTION_TYPE(PlayerSkinItemManager, Component)

LookPart LookPart::Of(SkinItemCategory category) {
    using Look = PlayerDeravSkinSelection;
    // The second member stays null for a body and its colour; whoever uses it has to check.
    switch (category) {
    case SkinItemCategory::Body: return {&Look::bodyID};
    case SkinItemCategory::Body_Color: return {&Look::bodyColorID};
    case SkinItemCategory::Face_Accesory: return {&Look::faceAccessoryID, &Look::faceAccesoryStyle};
    case SkinItemCategory::Headgear: return {&Look::headgearID, &Look::headgearStyle};
    case SkinItemCategory::Body_Accesory: break;
    }
    throw std::logic_error("nobody wears that");
}

void PlayerSkinItemManager::Awake() {
    if (!ClaimInstance(this)) return;
    App::NowAndOnReload(this, [this] {
        variations = Definitions::Folder<ClassSkinsVariation>("Skins");
        // Stable, so that sets keep their order within both groups.
        std::stable_partition(variations.begin(), variations.end(),
                              [](auto& set) { return set->playerClass == PlayerClass::NONE; });
    });
}

void PlayerSkinItemManager::InitSkinsState() {
    // The access with [] is there for its effect: it makes an entry for the skin, and nothing is
    // assigned to it.
    for (auto* skin : AllSkinItems())
        if (skin->unlockedByDefault) Account().unlockedSkinDictonary[skin->itemID];
}

PlayerSkinItemManager::Skins PlayerSkinItemManager::AllSkinItems() const {
    Skins all;
    for (auto& set : variations)
        for (auto& skin : set->skins) all.push_back(&skin);
    return all;
}

const SkinItem* PlayerSkinItemManager::GetSkinById(std::string_view id) const {
    for (auto& set : variations)
        for (auto& skin : set->skins)
            if (skin.itemID == id) return &skin;
    return nullptr;
}

PlayerSkinItemManager::Skins PlayerSkinItemManager::GetSkinsForClass(const ClassScriptable& playerClass,
                                                                     SkinItemCategory category,
                                                                     bool ignoreOwned) const {
    Skins skins;
    // Needs a loaded common set, since at(0) throws without one, and a class that has a set of its
    // own.
    for (auto* set : {variations.at(0).get(), playerClass.skinVariation.get()})
        for (auto& skin : set->skins)
            if (skin.category == category && (ignoreOwned || skin.IsOwned())) skins.push_back(&skin);
    return skins;
}

const SkinItem* PlayerSkinItemManager::GetWornSkin(const PlayerDeravSkinSelection& look, SkinItemCategory category,
                                                   const ClassScriptable* playerClass) const {
    auto fitting = [&](const PlayerDeravSkinSelection& from) {
        auto* skin = GetSkinById(from.*LookPart::Of(category).id);
        // An id of another category counts as unknown: headgear named as a body falls through to
        // what the class wears.
        return skin && skin->category == category ? skin : nullptr;
    };
    // The look comes first, then the look of the class, then the first common skin of this
    // category that is unlocked by default. Null is left only when all three fail.
    if (auto* skin = fitting(look)) return skin;
    if (auto* skin = playerClass ? fitting(playerClass->playerDeravSkinSelection) : nullptr) return skin;
    if (variations.empty()) return nullptr;
    for (auto& skin : variations.front()->skins)
        if (skin.category == category && skin.unlockedByDefault) return &skin;
    return nullptr;
}

PlayerDeravSkinSelection
PlayerSkinItemManager::GetRandomSkinSelectionByClass(const ClassScriptable& playerClass) const {
    // The draw is dereferenced, so the player must own at least one skin of each category.
    auto draw = [&](SkinItemCategory category) {
        auto owned = GetSkinsForClass(playerClass, category);
        return Chance::Of(owned)->itemID;
    };
    // Filled by position, so this depends on the order of the fields in PlayerDeravSkinSelection;
    // the two zeros are the styles.
    return {draw(SkinItemCategory::Body),
            draw(SkinItemCategory::Body_Color),
            draw(SkinItemCategory::Face_Accesory),
            draw(SkinItemCategory::Headgear),
            0,
            0};
}

PlayerDeravSkinSelection PlayerSkinItemManager::GetStrangersLook(const ClassScriptable& playerClass) const {
    PlayerDeravSkinSelection look;
    for (auto category : {SkinItemCategory::Body, SkinItemCategory::Body_Color, SkinItemCategory::Face_Accesory,
                          SkinItemCategory::Headgear}) {
        // Passing true leaves ownership out, so skins that this player has yet to unlock can
        // appear.
        auto skins = GetSkinsForClass(playerClass, category, true);
        auto& skin = *Chance::Of(skins);
        auto part = LookPart::Of(category);
        look.*part.id = skin.itemID;
        // Where no style is drawn, the one that the look began with stays.
        if (part.style && !skin.styles.empty()) look.*part.style = Chance::Range(0, int(skin.styles.size()));
    }
    return look;
}
