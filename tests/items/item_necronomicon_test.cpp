/*
 * Checks that a card which holds a captured monster shows that monster's name and picture, on the
 * card and in its preview, in two languages. Hold makes the card first and hands it the memory
 * afterwards, so the look has to follow data that comes late. The tests then read the texts from
 * the running scene by their paths.
 */
#include "app/popup_manager.h"
#include "core/item_records.h"
#include "engine/text/texts.h"
#include "engine/ui/canvas.h"
#include "items/item.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "support/player.h"

class ItemNecronomiconTest : public PlayerTest {
protected:
    void SetUp() override {
        // The popup canvas comes first, since Hold puts its card beside it.
        Start("Ui/PopupCanvas");
        Run(0.1f);
    }
    void TearDown() override {
        // The locale is shared by all tests in the process, so a test that switched it must not
        // leave it that way.
        Texts::SetLocale(0);
        PlayerTest::TearDown();
    }

    // The card of a soul, which learns after it was made whom it holds.
    Item& Hold(const std::string& monster) {
        auto item = ItemManager::GetClone(302);
        auto& card = *Item::Make(*item, PopupManager::Instance()->PopupCanvas()->GetObject().Parent());
        // The paths that start with "Soul/" find the card by this name.
        card.GetObject().name = "Soul";
        card.SetupItem(item, nullptr, nullptr, nullptr, {0, 0}, false);
        auto memory = std::make_shared<PersistantItemData>();
        memory->metadata = R"({"MonsterID": ")" + monster + R"(", "ZoneID": "Ruins_Easy"})";
        card.SetupPersistanData(memory);
        return card;
    }
};

TEST_F(ItemNecronomiconTest, CardAndPreviewNameTheGuest) {
    auto& card = Hold("GnomeKing");
    Run(0.5f);
    // The value read includes the quotes of the text, hence the raw strings.
    EXPECT_EQ(Get("Soul/Look/Name.Label.text"), R"("King Grumbold")");
    card.UpdateView();
    EXPECT_EQ(Get("Soul/Look/Icon.Image.sprite"), R"("sticker:diploma")");
    // The shown label changes with the locale, without another UpdateView.
    Texts::SetLocale(1);
    EXPECT_EQ(Get("Soul/Look/Name.Label.text"), R"("Rey Refunfuño")");

    card.ShowItemPreview();
    Wait("ItemPreviewNecronomicon");
    Run(0.5f);
    EXPECT_EQ(Get("Panel/Ribbon/Title.Label.text"), R"("De visita: Rey Refunfuño")");
    Texts::SetLocale(0);
    EXPECT_EQ(Get("Panel/Ribbon/Title.Label.text"), R"("Guest: King Grumbold")");
}

TEST_F(ItemNecronomiconTest, AGuestWhomNobodyKnowsIsLoggedAndLeavesTheCardAsItIs) {
    Hold("Nobody");
    // The unknown monster is reported as soon as the memory is set. The card then keeps the item's
    // own name.
    EXPECT_FALSE(TakeErrors().empty());
    Run(0.5f);
    EXPECT_EQ(Get("Soul/Look/Name.Label.text"), R"("Neat Invite")");
    TakeErrors();
}
