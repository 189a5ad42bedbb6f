// A run of the arena with a finger: shopping, fighting, and the game ending at any moment.
#include "app/question_popup.h"
#include "arena/arena_end_popup.h"
#include "arena/arena_item.h"
#include "arena/arena_manager.h"
#include "arena/arena_shop_main_ui.h"
#include "arena/arena_shop_ui.h"
#include "battle/combatants/player.h"
#include "battle/energy/deck.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "core/game_test.h"
#include "core/set_up_game.h"
#include "devtools/run_starter.h"
#include "engine/script/names.h"
#include "engine/ui/button.h"
#include "items/backpack_inventory.h"
#include "items/inventory_backpack_ui.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

namespace {

// The tests share one pattern: Enter() a run, do something by finger, Kill() the game and Enter()
// again, then compare the hero, his cards and the offers with what was noted before. Whatever is
// compared after Kill() must therefore be noted as a copy, not as a reference into the old game.
class ArenaPlayedTest : public GameTest {
protected:
    // These two take no captures, so they can be handed to WaitFor() as plain function pointers.
    static bool IsShopping() { return ArenaShopMainUI::Instance(); }
    static bool IsFighting() { return BattleManager::Instance(); }

    // A new run, or the one that is in progress.
    void Enter(const std::string& heroClass = "WARRIOR") {
        Start([&] {
            auto first = SetUpGame();
            // The first scene is returned to Start(), and the starter has to outlive the change to
            // the next one; otherwise its zone and class would be gone before the run begins.
            auto& starter = *Object::Create("Starter");
            starter.SurviveSceneChanges();
            auto& run = starter.Add<RunStarter>();
            run.zone = "arena";
            run.heroClass = heroClass;
            return first;
        });
        // Either place will do: a run that was left in the middle of a fight comes back in the
        // fight, not in the shop.
        WaitFor([] { return IsShopping() || IsFighting(); }, 30);
        Run(2);
    }
    // Looks every 0.1 and gives up once `longest` is reached, so 30 means about 300 looks. A
    // failed ASSERT leaves only this function; the test that called it goes on.
    void WaitFor(bool (*condition)(), float longest) {
        for (float waited = 0; !condition(); waited += 0.1f) {
            ASSERT_LT(waited, longest) << "it didn't come";
            Run(0.1f);
        }
    }
    static ArenaState& Arena() { return ArenaManager::ArenaState(); }
    // Goods() and Own() go through the shop's instance, so call them only while IsShopping()
    // holds, and call them again after a fight rather than keep the references.
    static ArenaShopUI& Goods() { return *ArenaShopMainUI::Instance()->arenaShopUI; }
    static BackpackInventory& Own() { return *ArenaShopMainUI::Instance()->inventoryBackpackUI->mainInventory; }

    // The first offer that can be paid and finds a place goes there.
    bool BuyACard() {
        for (auto& offer : Goods().AllArenaItems) {
            auto* card = offer->GetObject().GetInChildren<Item>();
            vec2 slot;
            // CheckIfCanAddItem() also fills `slot` with the place it found, which the next line
            // needs.
            if (!card->CanBePurchase() || !PlayerState::CheckIfCanAddItem(*card->itemInfo, *Own().data, slot)) continue;
            // The grid is three cells wide and paths count from 1, so slot (1, 1) becomes 1 + 3 +
            // 1 = cell 5.
            int cell = int(slot.x) + 3 * int(slot.y) + 1;
            Drag(NumberedPath(card->GetObject()), "Own/Items/Grid/Cell#" + std::to_string(cell));
            Run(0.2f);
            return true;
        }
        return false;
    }
    void Fight() {
        Tap("Ways/Fight");
        Run(1);
        if (auto* question = Scenes::FindFirst<QuestionPopup>()) {
            // Compared both ways: without cards the question must be the one about missing cards,
            // and with cards it must be another one.
            EXPECT_EQ(question->GetObject().name == "ConfirmFightWithoutCardsPopup", Own().Items().empty());
            Tap("Content/Yes");
        }
        WaitFor(IsFighting, 10);
    }
    void WatchTheFight() {
        // No input is given, the fight has to end by itself. The shop also comes back after the
        // last round, with the ArenaEndPopup in it.
        WaitFor(IsShopping, 900);
        Run(2);
    }
    // Hands out copied ids in the order of the offers, so a list can still be compared after a
    // restart.
    static std::vector<int> Offered() {
        std::vector<int> ids;
        for (auto& offer : Goods().shop.offers) ids.push_back(offer.item->ItemID);
        return ids;
    }
};

TEST_F(ArenaPlayedTest, SellsWhatIsPaid) {
    Enter();
    ASSERT_EQ(Hero().Gold, 10);
    ASSERT_TRUE(BuyACard());
    float left = Hero().Gold;
    EXPECT_LT(left, 10);
    EXPECT_EQ(Own().Items().size(), 1u);
    EXPECT_EQ(Offered().size(), 5u);

    // The finger keeps holding an offer while the button is clicked directly, as a second touch
    // would do. The fight mustn't start, and letting go of the card where it lay mustn't cost
    // anything.
    Press(NumberedPath(Goods().AllArenaItems[0]->GetObject().GetInChildren<Item>()->GetObject()));
    Run(0.1f);
    Find("Ways/Fight").Get<Button>()->Click(); // not with a card in the hand
    Release();
    EXPECT_EQ(Hero().Gold, left);

    auto offered = Offered();
    // The expected health is worked out before the purchase: 10 more for 3 gold.
    float health = Hero().baseStats.CurrentHP + 10;
    Tap("Buys/Health");
    EXPECT_EQ(Hero().Gold, left - 3);
    EXPECT_EQ(Hero().baseStats.CurrentHP, health);
    Kill();

    Enter();
    EXPECT_EQ(Hero().Gold, left - 3);
    EXPECT_EQ(Own().Items().size(), 1u);
    // The offers must be the same ones in the same order, so restarting the game is no free way to
    // new goods.
    EXPECT_EQ(Offered(), offered);
    EXPECT_EQ(Hero().baseStats.CurrentHP, health);
}

TEST_F(ArenaPlayedTest, ReplacesAllOffersButTheFrozenOnes) {
    Enter();
    Tap("Place2/Offer/Freeze");
    // Place2 is index 1 here. When the others are replaced the frozen offer moves to the front,
    // which is why it is looked for at index 0 from now on.
    int kept = Offered()[1];
    Tap("Buys/Offers");
    EXPECT_EQ(Hero().Gold, 9);
    EXPECT_EQ(Offered()[0], kept);
    // The first replacement costs 1 (10 to 9), the second one 2 (9 to 7).
    Tap("Buys/Offers");
    EXPECT_EQ(Hero().Gold, 7) << "dearer each time";
    EXPECT_EQ(Offered()[0], kept);
    Fight();
    Kill();

    Enter(); // the fight that was left
    ASSERT_TRUE(BattleManager::Instance());
    auto rival = Arena().currentEnemy->id;
    // A fight that was left isn't counted as a round: the level goes up only when it has been
    // fought to its end.
    EXPECT_EQ(Arena().arenaLevel, 0);
    WatchTheFight();
    EXPECT_EQ(Arena().arenaLevel, 1);
    // The 7 that were left and 10 for the round.
    EXPECT_EQ(Hero().Gold, 17);
    EXPECT_EQ(Offered()[0], kept);
    EXPECT_TRUE(Goods().AllArenaItems[0]->IsLocked());
    Kill();

    Enter();
    EXPECT_EQ(Hero().Gold, 17) << "paid once";
    EXPECT_TRUE(Goods().AllArenaItems[0]->IsLocked());
}

TEST_F(ArenaPlayedTest, UpgradesACardAsTheFirstDeedOfAVisit) {
    constexpr int butterKnife = 211, breadKnife = 212, carvingKnife = 213;
    Enter();
    // The cards are given directly and saved, then the game is restarted, so that the upgrade
    // really is the first thing done in the visit.
    Hero().AddItem(WholeCard{butterKnife}, {0, 0}, true);
    Hero().AddItem(WholeCard{carvingKnife}, {1, 0}, true);
    // This one lies in the backpack at the same slot as the butter knife in the inventory. An
    // upgrade that took the wrong container would show at the end of the test.
    Hero().AddItem(WholeCard{carvingKnife}, {0, 0}, false);
    Game().SavePlayerState();
    Kill();

    Enter();
    // Press, Move and Release are done one by one instead of with Drag(), because the price has to
    // be read while the card is held.
    Press("Own/Items/Grid/Item#2");
    Run(0.1f);
    EXPECT_EQ(Get("Own/Upgrade/Price/Text.Label.text"), "\"-\"") << "there is no better one";
    Move("Own/Upgrade");
    Run(0.1f);
    Release();
    Wait("\"This card can't get any better here.\"");
    Run(1);
    Drag("Own/Items/Grid/Item#1", "Own/Upgrade");
    Run(0.5f);
    Tap("ConfirmArenaUpgradePopup/Panel/Content/Yes");
    Run(1);
    EXPECT_EQ(Own().ItemAt({0, 0})->itemInfo->ItemID, breadKnife);
    Kill();

    Enter();
    EXPECT_EQ(Hero().currentInventory->CardAt({0, 0}).id, breadKnife);
    EXPECT_EQ(Hero().currentBackpack->CardAt({0, 0}).id, carvingKnife);
}

TEST_F(ArenaPlayedTest, LetsANewLevelBeChosenForAfterARestart) {
    Enter();
    Tap("Buys/Experience");
    Tap("Buys/Experience");
    Wait("LevelUpPopupV2");
    EXPECT_EQ(Hero().baseStats.Level, 2);
    // A copy of the choices, to be compared after the restart: the same perks must be offered
    // again, not newly drawn ones.
    auto offered = Hero().PendingLevelUpPerkOptions;
    EXPECT_FALSE(offered.empty());
    Kill();

    Enter();
    Wait("LevelUpPopupV2");
    EXPECT_EQ(Hero().PendingLevelUpPerkOptions, offered);
    // The two purchases took 4 of the 10 gold, and the restart takes nothing more.
    EXPECT_EQ(Hero().Gold, 6);
}

TEST_F(ArenaPlayedTest, UsesCardsInTheOrderOfTaps) {
    Enter();
    while (BuyACard()) {}
    ASSERT_GE(Own().Items().size(), 2u);
    Tap("Ways/Order");
    // The second card is tapped before the first, so the stored order must begin with the slot of
    // cards[1].
    Tap("Badges/OrderBadge#2");
    Tap("Badges/OrderBadge#1");
    Tap("Editor/Done");
    auto cards = Own().Items();
    EXPECT_EQ(Hero().currentInventory->OrderSlots,
              (std::vector<ivec2>{ivec2(cards[1]->slotPosition), ivec2(cards[0]->slotPosition)}));
    Kill();

    Enter();
    Tap("Ways/Order");
    // Leaving the editor by the back key keeps the order that was saved before.
    PressKey(Key::Back);
    Gone("OrderEditor/Editor");
    EXPECT_EQ(Hero().currentInventory->OrderSlots.size(), 2u);
    // Cell 6 is column 2 of row 1, by the same count as in BuyACard(). Moving a card there drops
    // the whole order, since it is stored as slots and not as cards.
    Drag(NumberedPath(Own().Items()[0]->GetObject()), "Own/Items/Grid/Cell#6");
    EXPECT_TRUE(Hero().currentInventory->OrderSlots.empty()) << "other places, another order";
    Tap("Ways/Fight");
    Wait("ConfirmFightInArenaPopup");
    Tap("ConfirmFightInArenaPopup/Panel/Content/No");
    Gone("ConfirmFightInArenaPopup");
    EXPECT_TRUE(ArenaShopMainUI::Instance());
    PressKey(Key::Back);
    Wait("SettingsPopup");
    Run(1);
    PressKey(Key::Back); // what lies in front
    Gone("SettingsPopup");
}

TEST_F(ArenaPlayedTest, LeadsEveryClassThroughAWholeRunAndHome) {
    for (auto* heroClass :
         {"WARRIOR", "THIEF", "SORCERER", "ALCHEMIST", "BERSERKER", "BARD", "PALADIN", "NECROMANCER"}) {
        SCOPED_TRACE(heroClass);
        Enter(heroClass);
        // This is the account's gold, not the hero's gold in the run. It is noted before the first
        // round so that the whole payment shows in the difference.
        float gold = Account().Gold;
        while (!Scenes::FindFirst<ArenaEndPopup>()) {
            ASSERT_EQ(Hero().playerClass, heroClass);
            while (BuyACard()) {}
            Fight();
            WatchTheFight();
        }
        EXPECT_FALSE(ArenaManager::HasStateData()) << "closed at once";
        float paid = Account().Gold - gold;
        // A run without a single win may pay nothing, so zero is allowed.
        EXPECT_GE(paid, 0);
        Find("Buys/Offers").Get<Button>()->Click(); // nobody is served any more
        Kill();                                     // all of it is there, whether the tally was read or not

        // A plain start without the RunStarter: the payment must be in the save, and the closed
        // run mustn't come back.
        Start();
        Run(3);
        EXPECT_EQ(Account().Gold, gold + paid);
        EXPECT_FALSE(ArenaManager::HasStateData());
    }
}

TEST_F(ArenaPlayedTest, BeginsAndGoesOnFromTheCity) {
    EnterCity([](GameState& account) { account.TownHallUpgrades.PurchasedUpgrades = {34868}; });
    Tap("Bar/Arena");
    Wait("ArenaPanel");
    Run(1);
    Tap("Start/Practice");
    WaitFor(IsShopping, 20);
    Run(2);
    ASSERT_TRUE(BuyACard());
    float gold = Hero().Gold;
    Kill();

    // Without a function that prepares the account: the run has to be found in what was saved.
    EnterCity();
    Tap("Bar/Arena");
    Run(1);
    Tap("Run/GoOn");
    WaitFor(IsShopping, 20);
    EXPECT_EQ(Hero().Gold, gold);
    Kill();

    EnterCity();
    Tap("Bar/Arena");
    Run(1);
    Tap("Run/GiveUp");
    Wait("ConfirmNewArenaRunPopup Practice");
    Run(1);
    // "No" must leave the run as it is; only the second try, with "Yes", closes it and brings the
    // start buttons back.
    Tap("Content/No");
    Run(1);
    EXPECT_TRUE(ArenaManager::HasStateData());
    Tap("Run/GiveUp");
    Run(1);
    Tap("Content/Yes");
    Wait("ArenaEndPopup");
    Tap("Bottom/Continue");
    Gone("ArenaEndPopup");
    Wait("Start/Practice");
}

TEST_F(ArenaPlayedTest, LeavesTheRunAloneThatWaitsOutside) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {34868};
        // A second hero, of another class and with an unusual sum of gold, so that any mix-up with
        // the arena's hero is noticed.
        account.currentDeravState = NewHero(PlayerClass::THIEF);
        account.currentDeravState->Gold = 77;
    });
    Tap("Bar/Arena");
    Run(1);
    Tap("Start/Practice");
    WaitFor(IsShopping, 20);
    Run(2);
    ASSERT_TRUE(BuyACard());
    // Level 10 ends a run, so going on with it leads straight to the tally.
    Arena().arenaLevel = 10;
    Game().SavePlayerState();
    Kill();

    EnterCity();
    Tap("Bar/Arena");
    Run(1);
    Tap("Run/GoOn");
    Wait("ArenaEndPopup", 20);
    Run(1);
    Tap("Bottom/Continue");
    Wait("ArenaPanel", 20);
    Run(1);
    Game().SavePlayerState(); // as a quest does that gives the hero something
    // The first pass looks at the record right after the save, the second at what is left of it
    // after a restart.
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(Record().Class, "THIEF");
        EXPECT_EQ(Record().Gold, 77);
        EXPECT_FALSE(Record().isArena);
        Kill();
        EnterCity();
    }
}

// ARENA_RESTLESS=50 has so many of them.
TEST_F(ArenaPlayedTest, BearsTheClumsiestPlayer) {
    auto* wanted = std::getenv("ARENA_RESTLESS");
    for (int number = 1; number <= (wanted ? std::atoi(wanted) : 3); number++) {
        // Odd numbers play the NECROMANCER and even ones the BARD, so the usual three rounds have
        // both.
        Enter(number % 2 ? "NECROMANCER" : "BARD");
        PlayRestlessly(number, 40);
        EXPECT_FALSE(Arena().hasCheated) << number;
        Kill();
    }
}

TEST_F(ArenaPlayedTest, LeadsFromTheTallyToTheCity) {
    Enter();
    // Setting the level by hand and saving it spares the ten fights; the next Enter() finds a
    // finished run and shows the tally.
    Arena().arenaLevel = 10;
    Game().SavePlayerState();
    Kill();
    Enter();
    Wait("ArenaEndPopup");
    Tap("ArenaEndPopup/Panel/Bottom/Continue");
    Wait("ShrinePanel", 20);
}

TEST_F(ArenaPlayedTest, ShufflesAnewForEachRound) {
    std::set<std::vector<EnergyType>> orders;
    Enter();
    for (int round = 0; round < 3; round++) {
        Fight();
        auto& hand = *BattleManager::Instance()->Player->hand;
        // The hand followed by the rest of the deck gives the full order in which the energies
        // were shuffled.
        std::vector<EnergyType> order;
        for (auto* energy : hand.energies) order.push_back(energy->energyData->EnergyType);
        for (auto& energy : hand.deck->currentEnergyDeck) order.push_back(energy->EnergyType);
        orders.insert(order);
        WatchTheFight();
    }
    // Two different orders among three rounds are enough, as two shuffles may be equal by chance.
    EXPECT_GT(orders.size(), 1u);
}

TEST_F(ArenaPlayedTest, KeepsACardThatIsHeldWhenThePhoneEndsTheGame) {
    Enter();
    ASSERT_TRUE(BuyACard());
    float gold = Hero().Gold;
    auto offered = Offered();
    // First a card of one's own is held, then one of the shop's. It is moved over a cell, the
    // place for selling and one more place but never let go, so nothing may be bought, sold or
    // lost.
    for (bool own : {true, false}) {
        SCOPED_TRACE(own);
        auto* card = own ? Own().Items()[0] : Goods().AllArenaItems[0]->GetObject().GetInChildren<Item>();
        Press(NumberedPath(card->GetObject()));
        for (auto* where : {"Own/Items/Grid/Cell#6", "Own/Sell", "Own/Round"}) {
            Move(where);
            Run(0.3f);
        }
        App::Pause(true);
        Kill();
        Enter();
        EXPECT_EQ(Own().Items().size(), 1u);
        EXPECT_EQ(Offered(), offered);
        EXPECT_EQ(Hero().Gold, gold);
    }
}

} // namespace
