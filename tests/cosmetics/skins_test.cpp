// What slimes wear, and who may wear it.
#include <set>

#include "classes/class_scriptable.h"
#include "core/content_fixture.h"
#include "cosmetics/character_skin_variation.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/assets.h"
#include "engine/draw/particle_system.h"
#include "engine/text/texts.h"

namespace {

// Only these four categories are checked for every class: each must offer at least one skin, and
// the class's starting look must name one of those offered.
constexpr SkinItemCategory worn[] = {SkinItemCategory::Body, SkinItemCategory::Body_Color,
                                     SkinItemCategory::Face_Accesory, SkinItemCategory::Headgear};

class SkinsTest : public ContentTest {
protected:
    static PlayerSkinItemManager& Catalogue() { return *PlayerSkinItemManager::Instance(); }
    static const ClassScriptable& Class(PlayerClass playerClass) { return *Game().GetDeravClass(playerClass); }
    // Keeps the order of the catalogue's answer and any duplicates, so comparing the result with a
    // vector checks order and count as well as membership.
    static std::vector<std::string> Ids(const PlayerSkinItemManager::Skins& skins) {
        std::vector<std::string> ids;
        for (auto* skin : skins) ids.push_back(skin->itemID);
        return ids;
    }
    static bool Has(const PlayerSkinItemManager::Skins& skins, std::string_view id) {
        return std::ranges::find(skins, id, &SkinItem::itemID) != skins.end();
    }
};

TEST_F(SkinsTest, EveryClassHasSomethingToWearFromTheStart) {
    std::set<std::string> ids;
    for (auto* skin : Catalogue().AllSkinItems()) {
        SCOPED_TRACE(skin->itemID);
        EXPECT_TRUE(ids.insert(skin->itemID).second) << "two skins have this id";
        EXPECT_EQ(Catalogue().GetSkinById(skin->itemID), skin);
        EXPECT_NE(skin->Name().Text(), skin->itemID) << "it has no name";
        // One product covers both prices, since a zero in either makes it zero.
        for (auto& style : skin->styles) EXPECT_GT(style.goldPrice * style.gachaPrice, 0);
        // A skin without styles has nothing to dye, so the check of its drawing is skipped before
        // the file is read.
        if (skin->styles.empty()) continue;
        auto drawing = GameFiles::Read(AssetFolder() / "pictures" / (skin->sprite.Name() + ".svg"));
        EXPECT_NE(drawing.find("class=\"dye\""), drawing.npos) << "nothing of it takes the dye";
    }
    for (auto& [playerClass, definition] : Game().DeravClasses())
        for (auto category : worn) {
            SCOPED_TRACE(std::string(NameOf(playerClass)) + " " + std::string(NameOf(category)));
            EXPECT_FALSE(Catalogue().GetSkinsForClass(*definition, category).empty());
            // LookPart::Of gives a pointer to a member, which picks the field of the selection
            // that belongs to this category. The reference therefore reads the class's own
            // starting id without a switch over the categories.
            auto& id = definition->playerDeravSkinSelection.*LookPart::Of(category).id;
            EXPECT_TRUE(Has(Catalogue().GetSkinsForClass(*definition, category), id)) << "it begins in " << id;
        }
}

TEST_F(SkinsTest, AClassWearsItsOwnClothesAndThoseForEverybody) {
    // With ignoreOwned set, hats the account does not own are listed too. The limit by class stays
    // in force either way, so a thief is not offered the warrior's helmet.
    auto hats = [](PlayerClass playerClass, bool ignoreOwned) {
        return Catalogue().GetSkinsForClass(Class(playerClass), SkinItemCategory::Headgear, ignoreOwned);
    };
    EXPECT_EQ(Ids(hats(PlayerClass::THIEF, false)),
              (std::vector<std::string>{"warrior_no_helmet_01", "thief_mask_00"}));
    EXPECT_TRUE(Has(hats(PlayerClass::THIEF, true), "thief_hat_01"));
    EXPECT_FALSE(Has(hats(PlayerClass::THIEF, true), "warrior_helmet_00"));
    // Indexing alone creates the entry, and the presence of the key is enough to count as owned.
    // No style has to be listed in it.
    Account().unlockedSkinDictonary["thief_hat_01"];
    EXPECT_TRUE(Has(hats(PlayerClass::THIEF, false), "thief_hat_01"));
}

TEST_F(SkinsTest, AnUnknownSkinIsReplaced) {
    auto& warrior = Class(PlayerClass::WARRIOR);
    // The ids stand in the order body, colour, face accessory, headgear. Two are unknown, one is a
    // known id in the wrong category, and only the last fits its place.
    PlayerDeravSkinSelection look{"gone", "gone", "headgear_acorn", "headgear_acorn", 1, 0};
    auto wears = [&](SkinItemCategory category, const ClassScriptable* playerClass) {
        return Catalogue().GetWornSkin(look, category, playerClass)->itemID;
    };
    EXPECT_EQ(wears(SkinItemCategory::Headgear, nullptr), "headgear_acorn");
    EXPECT_EQ(wears(SkinItemCategory::Body_Color, &warrior), "warrior_color_00");
    EXPECT_EQ(wears(SkinItemCategory::Face_Accesory, &warrior), "face_accesory_none") << "a hat is no beard";
    // Without a class the fallback is a general one for the category. With a class it is that
    // class's own, as the two headgear checks below show: warrior_helmet_00 for the warrior,
    // warrior_no_helmet_01 for nobody in particular.
    EXPECT_EQ(wears(SkinItemCategory::Body, nullptr), "body_00");
    look.headgearID = "gone";
    EXPECT_EQ(wears(SkinItemCategory::Headgear, &warrior), "warrior_helmet_00");
    EXPECT_EQ(wears(SkinItemCategory::Headgear, nullptr), "warrior_no_helmet_01");
}

TEST_F(SkinsTest, NothingOfTheLastClothesStays) {
    PlayerDeravSkinSelection gilt{"body_03", "color_gold", "face_accesory_Beard", "headgear_crown", 0, 1};
    auto* hero = CharacterSkinVariation::CreateHero("WARRIOR", gilt, Object::Create("Stage"));
    auto glints = [&] { return hero->GetAllInChildren<ParticleSystem>().size(); };
    auto shown = [&](const char* part) { return hero->FindBelow(part)->IsActive(); };
    // CreateHero was already given this look. Putting it on again must still leave one particle
    // system, not two.
    CharacterSkinVariation::Dress(*hero, "WARRIOR", gilt);
    Frame::Step(0);
    EXPECT_EQ(glints(), 1u);
    EXPECT_TRUE(shown("FaceAccessory") && shown("Headgear") && shown("Pattern"));
    // An empty class name with an empty selection is the barest look: the particle system has to
    // go, and the three optional parts must be switched off, not left as the previous look had
    // them.
    CharacterSkinVariation::Dress(*hero, "", {});
    Frame::Step(0);
    EXPECT_EQ(glints(), 0u);
    EXPECT_FALSE(shown("FaceAccessory") || shown("Headgear") || shown("Pattern"));
}

TEST_F(SkinsTest, WhatEverybodyHasIsGivenOnce) {
    auto& owned = Account().unlockedSkinDictonary;
    // This unlock exists before the skins are set up. It must survive both passes of
    // InitSkinsState, so that styles 0 and 2 count as owned while style 1 does not.
    owned["warrior_helmet_00"].styleIndexUnlocks = {2};
    for (int start = 0; start < 2; start++) Catalogue().InitSkinsState();
    EXPECT_TRUE(owned.Contains("body_00"));
    EXPECT_FALSE(owned.Contains("body_02"));
    auto& helmet = *Catalogue().GetSkinById("warrior_helmet_00");
    EXPECT_TRUE(helmet.IsStyleOwned(0) && !helmet.IsStyleOwned(1) && helmet.IsStyleOwned(2));
}

} // namespace
