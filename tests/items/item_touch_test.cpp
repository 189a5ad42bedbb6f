// Item cards under a finger: in battle, and in their preview.
#include "app/popups_overlays_handler.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "classes/skill_definition.h"
#include "core/game_manager.h"
#include "core/set_up_game.h"
#include "devtools/battle_starter.h"
#include "engine/scenes.h"
#include "engine/text/texts.h"
#include "engine/ui/label.h"
#include "items/inventory.h"
#include "items/inventory_check.h"
#include "items/inventory_management.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_tool_tip.h"
#include "perks/statuses/card_status.h"
#include "support/player.h"

namespace {

// Fixture for battles played by touch: Fight() brings up a battle with chosen cards, and the tests
// then tap, press or drag by label or path and read what the hero or the tooltip holds.
class CardTouchTest : public PlayerTest {
protected:
    // Starts the game with an extra object that survives scene changes, so that the foe, cards and
    // class set here are still around when the battle loads. It then waits for the hero's first
    // card, numbers counting from 1, and gives the table five more seconds to settle. Several
    // cards are joined with a plus sign.
    void Fight(const std::string& foe = "MossSnail", const std::string& cards = "frosted_marble",
               const std::string& heroClass = "WARRIOR") {
        Start([&] {
            auto first = SetUpGame();
            auto& starter = *Object::Create("Starter");
            starter.SurviveSceneChanges();
            auto& battle = starter.Add<BattleStarter>();
            battle.enemies = foe;
            battle.cards = cards;
            battle.heroClass = heroClass;
            return first;
        });
        Wait("Hero/Tray/Grid/Item#1", 30);
        Run(5);
    }
    static ::Player& Hero() { return *BattleManager::Instance()->Player; }
    // Takes the first label below each tooltip action, so the result has one text for each action
    // now shown.
    static std::vector<std::string> Lines() {
        std::vector<std::string> texts;
        for (auto* line : Scenes::FindAll<ItemToolTipAction>())
            texts.push_back(line->GetObject().GetInChildren<Label>()->text);
        return texts;
    }
};

TEST_F(CardTouchTest, UsesACardWithADoubleTap) {
    Fight();
    int energies = Hero().hand->cardsInHand();
    Tap("\"Jar Lid\"");
    // This gap of 0.4 is already too long: the two taps must count as single ones and leave the
    // hand as it was.
    Run(0.4f);
    Tap("\"Jar Lid\"");
    Run(1);
    EXPECT_EQ(Hero().hand->cardsInHand(), energies) << "too slow for a double tap";

    // Together with the second before it, this keeps the earlier tap from pairing with the first
    // of the next two.
    Run(0.4f);
    Tap("\"Jar Lid\"");
    Tap("\"Jar Lid\"");
    Run(4);
    // Exactly one energy is gone, so the pair of taps used the card once.
    EXPECT_EQ(Hero().hand->cardsInHand(), energies - 1);
    EXPECT_GT(Hero().currentStats->CurrentShield, 0);
}

// Some put the finger on a card, others the energy, which floats above the finger, on its slot.
TEST_F(CardTouchTest, TakesAnEnergyAimedInEitherWay) {
    Fight("MossSnail", "toothpick+pea_sling+coat_button", "BARD");
    auto middle = [](Object& object) { return object.GetRect()->WorldBounds().Center(); };
    std::vector<std::pair<IEnergyProjectable*, vec2>> targets; // each with its slot
    for (auto* card : Hero().inventory->Items())
        targets.emplace_back(card, middle(card->currentCost.at(0)->GetObject()));
    ASSERT_EQ(targets.size(), 6u);
    // The hero's skill takes energies too, though it is no card, so it joins the six as a seventh
    // target with the staff as its slot.
    targets.emplace_back(Hero().Skill->EnergyInput(), middle(Find("BardBar/Staff")));

    auto& energy = *Hero().hand->energies.at(0);
    vec2 inHand = middle(energy.GetObject());
    Input::Press(0, inHand + vec2(0, 60)); // its upper edge
    Run(1);
    EXPECT_FALSE(energy.currentItem) << "a long tap";
    Input::Release(0);
    Run(0.5f);

    Input::Press(0, inHand);
    Run(1);
    // How far the held energy hovers from the finger, measured rather than assumed, because the
    // aiming below depends on it.
    vec2 floating = middle(energy.GetObject()) - Input::PointerPosition();
    EXPECT_GT(floating.y, 50);
    for (auto& [target, slot] : targets) {
        // The interface is cast across to the Component that the same target also is, to get at
        // its object and bounds.
        auto& place = dynamic_cast<Component*>(target)->GetObject();
        // First the finger itself is on the card, then the energy is on the slot. If the energy
        // floated (0, 80) from the finger, the second finger position would be 80 below the slot.
        // Both have to choose the same target.
        for (vec2 finger : {middle(place), slot - floating}) {
            Input::Move(0, finger);
            Run(0.5f);
            EXPECT_EQ(energy.currentItem.Get(), target) << place.Path() << " from " << finger.y - slot.y;
        }
    }
    // Lets go a tenth of a second after the move, and expects the energy to belong to the hero
    // again instead of to a card.
    auto letGoAt = [&](vec2 finger) {
        Input::Move(0, finger);
        Run(0.1f);
        Input::Release(0);
        Run(0.5f);
        EXPECT_EQ(energy.Host, &Hero()) << "it is back in the hand";
    };
    letGoAt(inHand);

    // Halfway lies between the lower cards and the hand, or above the upper ones.
    auto cards = Hero().inventory->Items();
    // The first card lies in the upper row and the fourth in the lower one.
    auto *upper = cards.at(0), *lower = cards.at(3);
    // Puts the middle of the energy 24 below the slot, so it misses the slot's centre but should
    // still count for the lower card.
    vec2 belowSlot = middle(lower->currentCost.at(0)->GetObject()) - floating - vec2(0, 24);
    Rect upperCard = upper->GetObject().GetRect()->WorldBounds();
    Input::Press(0, middle(energy.GetObject()));
    Run(0.1f);
    Input::Move(0, belowSlot);
    Run(0.5f);
    EXPECT_EQ(energy.currentItem.Get(), lower);
    // The height stays the same and only the sideways position changes, so the choice has to be
    // dropped because of that movement.
    Input::Move(0, {upperCard.max.x - 40, belowSlot.y});
    Run(0.5f);
    EXPECT_FALSE(energy.currentItem) << "moved along the hand by a thumb that rises on its way";
    Input::Move(0, {upperCard.Center().x, upperCard.max.y - 30});
    Run(0.5f);
    EXPECT_EQ(energy.currentItem.Get(), upper);
    // The same point chose the lower card when the finger came from the hand and rested. Coming
    // down from an upper card and letting go at once has to bring the energy home.
    letGoAt(belowSlot);
}

TEST_F(CardTouchTest, AShortTapTellsWhatACardDoes) {
    Fight();
    Tap("\"Frosted Marble\"");
    // Outlasts the time in which a second tap would make it a double tap, so the first one counts
    // as a single tap.
    Run(0.4f);
    Wait("ToolTip/Head/Name");
    EXPECT_EQ(Lines().size(), 2u);
    Tap("\"Frosted Marble\""); // enough of it
    Run(0.4f);
    // Find() throws when nothing has that path, which is how the tooltip's absence shows.
    EXPECT_THROW(Find("ToolTip"), std::exception);
    Tap("\"Jar Lid\"");
    Tap("\"Jar Lid\""); // uses it, and explains nothing
    Run(0.5f);
    EXPECT_THROW(Find("ToolTip"), std::exception);
}

TEST_F(CardTouchTest, TellsWhoGetsWhatAFoesCardDoes) {
    Fight();
    auto cards = Hero().Target->inventory->Items();
    // Opened directly instead of by touch. The foe's first card works against the hero and its
    // second on the foe itself, and the heading has to tell the two apart.
    ItemToolTip::OpenFor(*cards.at(0));
    Wait("\"Against you:\"");
    ItemToolTip::OpenFor(*cards.at(1));
    Wait("\"For itself:\"");
}

TEST_F(CardTouchTest, TellsHowLongACardLastsAndWhyItLooksSo) {
    Fight("MossSnail", "sugar_cube");
    // A clone, because the next step changes it and the shared definition should keep its own
    // number.
    auto ice = Definitions::Find<StatusEffect>("Statuses/Freeze_3")->Clone();
    static_cast<CardStatus&>(*ice).itemsToApply = 9;
    Hero().ApplyStatusEffect({ice}, &Hero());
    // Setting the same count on each card saves looking for the Sugar Cube among them.
    for (auto* card : Hero().inventory->Items()) card->persistanData().currentUses = 1;
    Tap("\"Sugar Cube\"");
    Wait("\"Gone after 1 use, 1 use a turn\"");
    Wait("\"Freeze: Ice on a card takes 2 energies to break, or melts as the turn ends.\"");
}

TEST_F(CardTouchTest, SpeaksOfWhoeverHoldsACard) {
    Fight("CorkBat", "drinking_straw");
    // The wording depends on the holder: a foe's card is described in the third person, while the
    // hero's own card speaks to the player.
    ItemToolTip::OpenFor(*Hero().Target->inventory->Items().at(0));
    Wait("\"It heals 50% of the damage no shield stops.\"");
    Tap("\"Drinking Straw\"");
    Wait("\"Heal 30% of the damage no shield stops.\"");
}

TEST_F(CardTouchTest, FightsWithTheCardsOfOnesChoice) {
    Fight();
    Wait("\"Frosted Marble\"");
}

TEST_F(CardTouchTest, ExplainsACardInTheLanguageOfTheMoment) {
    Start("Items");
    Wait("\"Snow Globe\"");
    Run(1.5f);
    Press("\"Snow Globe\"");
    // Long enough to count as a hold, which opens the preview instead of the short tooltip.
    Run(0.6f);
    Release();
    Wait("ItemPreviewPopup");
    auto english = Lines();
    ASSERT_EQ(english.size(), 3u);

    Texts::SetLocale(1);
    // The popup stays open during the change, so its labels must take the new language by
    // themselves.
    Run(0.1f);
    auto spanish = Lines();
    ASSERT_EQ(spanish.size(), 3u);
    for (size_t i = 0; i < 3; i++) EXPECT_NE(spanish[i], english[i]);
}

TEST_F(CardTouchTest, ShowsTheHerosItemsInFrontOfEverything) {
    Start("Items");
    Wait("\"Snow Globe\"");
    Object::Instantiate("Ui/PopupsOverlays")
        ->Get<PopupsOverlaysHandler>()
        ->ShowUserBackpackOverlay(*Game().playerState);
    Run(0.5f);
    Tap("PopupsOverlays/Items/Open");
    Run(1.5f);
    Drag("PopupsOverlays/Items/Panel/Items/Item#1", "PopupsOverlays/Items/Panel/Items/Item#2", 0.2f);
    // In this overlay the cards are for looking at only: a drag from one to another must not pick
    // anything up.
    EXPECT_FALSE(InventoryManagement::Instance()->GrabbedItem());
    Press("PopupsOverlays/Items/Panel/Items/Item#1");
    Run(0.7f);
    Release();
    Run(0.5f);
    Tap("ItemPreviewPopup/Panel/Close"); // which it could not if the panel lay in front
    Gone("ItemPreviewPopup");
    Tap("PopupsOverlays/Items/Panel/Close");
    Run(0.5f);
    EXPECT_FALSE(InventoryCheck::Instance()->IsInventoryOpen);
}

} // namespace
