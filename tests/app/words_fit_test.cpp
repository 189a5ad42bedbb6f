// Every word stays in the place made for it, in every language.
#include "core/asset_data_manager.h"
#include "engine/json.h"
#include "engine/templates.h"
#include "engine/text/texts.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "events/event_run.h"
#include "events/map_event_asset.h"
#include "events/run_fixture.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "players/sight.h"

namespace {

// Measures the labels of templates, events, cards, perks and a battle in both locales and reports
// each whose text sticks out of its rectangle. A test sets the locale, builds or opens something,
// and hands its root to ExpectAllFit, directly or through ExpectDialogFits for popups. The counter
// of labels read is shared by these helpers, and the larger tests demand a minimum of it at the
// end.
class WordsFitTest : public RunMapTest {
protected:
    // The locale is global, so it goes back to 0 before the next test.
    void TearDown() override {
        Texts::SetLocale(0);
        RunMapTest::TearDown();
    }

    // Up to 4 units of excess are tolerated. Labels without text or without a size are passed over
    // and not counted as read.
    void ExpectAllFit(const Object& object, const std::string& where) {
        for (auto* label : object.GetAllInChildren<Label>(true)) {
            vec2 size = label->GetObject().GetRect()->Size();
            if (label->text.empty() || size.x <= 0 || size.y <= 0) continue; // a layout gives it its place later
            read++;
            EXPECT_LE(Sight::Excess(*label), 4)
                << where << " " << NumberedPath(label->GetObject()) << ": " << label->text;
        }
    }
    // A short run lets the popups lay themselves out before they are measured. Closing them all
    // afterwards keeps them from being measured again under the next name.
    void ExpectDialogFits(const std::string& where) {
        Run(0.02f);
        for (auto* popup : PopupManager::Instance()->AllActivePopups()) ExpectAllFit(popup->GetObject(), where);
        PopupManager::Instance()->CloseAllPopups(true);
        Run(0.02f);
    }
    // The caller has to destroy the canvas, which takes along whatever is still inside it.
    static Object& NewCanvas() {
        return *Object::Build(Json::parse(R"({"name": "Canvas", "RectTransform": {}, "Canvas": {}})"), nullptr);
    }

    // Guards against passing for nothing: if no label were found, all checks would hold without
    // having looked at a word.
    int read = 0;
};

TEST_F(WordsFitTest, OfAllTemplates) {
    EnterCity();
    for (int locale : {0, 1}) {
        Texts::SetLocale(locale);
        for (auto& path : Templates::All()) {
            if (path.find('/') == std::string::npos || path.starts_with("Maps/")) continue; // those want to be played
            auto& canvas = NewCanvas();
            auto* made = Object::Instantiate(path, &canvas);
            // No frame runs between making and measuring here, so the layout has to be worked out
            // by hand.
            LayoutGroup::Rebuild(*made);
            ExpectAllFit(*made, path);
            canvas.Destroy();
        }
        TakeErrors(); // of what is nothing without its owner
    }
    EXPECT_GT(read, 500);
}

TEST_F(WordsFitTest, OfEventsCardsAndPerks) {
    EnterMap();
    for (int locale : {0, 1}) {
        Texts::SetLocale(locale);
        for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
            for (auto& event : zone.mapEventAssets) {
                EventRun::OpenEvent(*event);
                ExpectDialogFits(event->name);
            }
        auto& canvas = NewCanvas();
        auto stats = std::make_shared<const CharacterStats>(Hero().baseStats);
        for (auto& item : Definitions::Folder<ItemScriptable>("Items")) {
            // The card gets a clone, so that nothing done to it reaches the definition, which the
            // second locale uses again.
            auto* card = Item::MakeAlone(item->Clone(), stats, &canvas, false);
            // With an ellipsis a name that is too long would be cut to fit, and its excess would
            // never show.
            card->GetObject().Find("Look/Name")->Get<Label>()->ellipsis = false; // in battle no name is cut
            ExpectAllFit(card->GetObject(), item->name);
            card->ShowItemPreview();
            ExpectDialogFits(item->name);
            card->GetObject().Destroy();
        }
        for (auto& perk : Definitions::Folder<Perk>("Perks")) {
            auto* view = Object::Instantiate("Perks/PerkView", &canvas);
            view->Get<PerkView>()->Setup(perk);
            LayoutGroup::Rebuild(*view);
            ExpectAllFit(*view, perk->name);
            view->Destroy();
        }
        canvas.Destroy();
    }
    EXPECT_GT(read, 5000);
}

TEST_F(WordsFitTest, OfBattles) {
    Fight({"MouseThief", "CandleStub"});
    for (int locale : {0, 1}) {
        Texts::SetLocale(locale);
        // The battle is not built anew for each locale. Its standing labels get this moment to
        // take on the other language.
        Run(0.1f);
        // The place is left empty because the numbered path in the message already tells where the
        // label is.
        for (auto* root : Scenes::Roots()) ExpectAllFit(*root, "");
    }
}

} // namespace
