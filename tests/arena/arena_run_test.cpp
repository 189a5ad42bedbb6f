// An arena run by its rules alone: what it is worth, and that honest players are never called cheats.
#include "arena/arena_economy_so.h"
#include "arena/arena_enemy_repository.h"
#include "arena/arena_manager.h"
#include "arena/arena_shop.h"
#include "core/game_test.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

namespace {

// Calls the arena's rules directly, without fingers or popups. StartGame() comes first in each
// test, then Begin(), which may be called again to replace the run by a new one.
class ArenaRunTest : public GameTest {
protected:
    // Tests that shop or look for rivals keep one of these as a local variable, so that an arena
    // scene exists until they end.
    struct Shop : LiveScene { // without a screen
        Shop() : LiveScene(Kind::Arena) {}
    };

    static void Begin(PlayerClass playerClass, bool ranked = false) {
        ArenaManager::StartRun(*Game().GetArenaDeravClass(playerClass), ranked);
        ArenaManager::Instance()->ResumeHero();
    }
    static ArenaState& Arena() { return ArenaManager::ArenaState(); }

    // Given by reference, so that each draw moves the run's own stream on. A copy would repeat the
    // same draws.
    static SeededRandom& Stream() { return ArenaManager::Instance()->SeedSubSystem->ItemsSeededSystem.Random; }

    // Anything that the shop allows, in any order.
    static void ShopAtRandom() {
        auto& economy = ArenaEconomySO::Get();
        ArenaShop shop;
        shop.Open(Stream());
        for (int i = 0; i < 40; i++) {
            auto& hero = Hero();
            bool isMain = Chance::Range(0, 3) > 0;
            auto& own = isMain ? *hero.currentInventory : *hero.currentBackpack;
            int choice = Chance::Range(0, 10);
            if (choice < 4 && !shop.offers.empty()) {
                auto index = size_t(Chance::Range(0, int(shop.offers.size())));
                // Copied, because the card is still needed after BuyCard(), when the list of
                // offers may have changed.
                auto offer = shop.offers[index];
                vec2 slot;
                // The place is looked for first: if there is none, BuyCard() isn't called and no
                // gold is spent on a card that can't be kept.
                if (PlayerState::CheckIfCanAddItem(*offer.item, own, slot) && shop.BuyCard(index))
                    hero.AddItem(offer.Card(), slot, isMain);
            } else if (choice < 8) {
                auto type = EnergyType(Chance::Range(0, 4));
                shop.Buy(ArenaGoods(choice - 4), type, Stream());
            } else if (!own.itemData.empty()) {
                auto item = own.itemData[size_t(Chance::Range(0, int(own.itemData.size())))];
                auto rarity = item.itemInfo->rarity;
                if (choice == 8) {
                    // The gold goes through the run's purse instead of being added to the hero,
                    // since gold of unknown origin is what FinishRound() takes for cheating.
                    Purse::OfRun().Earn({.gold = float(economy.GetTrashValue(rarity))});
                    hero.RemoveItem(item.slot, isMain);
                } else ArenaShop::UpgradeCard(own, item.slot);
            }
            ASSERT_GE(hero.Gold, 0);
        }
    }
};

TEST_F(ArenaRunTest, KnowsWhatARunIsWorth) {
    StartGame();
    Account().currentElo = 100;
    auto change = [](int won, int lost) {
        // A new run for each call, so that results of earlier calls don't add up.
        Begin(PlayerClass::WARRIOR, true);
        for (int i = 0; i < won + lost; i++) Arena().enemyResults.push_back({100, i < won});
        return ArenaManager::CalculateEloRating();
    };
    // With a rating of 100 on both sides the three results fit 16 * (wins - 5): 6 wins give 16, 2
    // give -48 and none gives -80. Rounds that weren't played thus weigh like lost ones.
    EXPECT_EQ(change(6, 4), 16);
    EXPECT_EQ(change(2, 3), -48);
    EXPECT_EQ(change(0, 3), -80);

    // Losing 48 or so from 25 would end below zero, but the rating stops at 10.
    Account().currentElo = 25;
    change(2, 3);
    float gold = Account().Gold;
    ArenaManager::EndArenaRun(false);
    EXPECT_EQ(Account().currentElo, 10) << "nobody has less";
    EXPECT_EQ(Account().Gold, gold + 2 * float(ArenaEconomySO::Get().GoldPerRoundWon));
    auto rate = *Account().currentArenaWinRateState.Find("WARRIOR");
    // Begin() was called four times by now, but only the run that was closed is counted.
    EXPECT_EQ((std::array{rate.totalRuns, rate.roundWins, rate.roundLosses}), (std::array{1, 2, 3}));
    ArenaManager::EndArenaRun(false); // it is closed: nothing is paid twice
    EXPECT_EQ(Account().Gold, gold + 2 * float(ArenaEconomySO::Get().GoldPerRoundWon));
}

TEST_F(ArenaRunTest, ClosesARunWhoseGoldDoesNotAddUp) {
    StartGame();
    Begin(PlayerClass::NECROMANCER);
    EXPECT_EQ(Hero().Gold, 5);
    EXPECT_EQ(Hero().currentInventory->itemData.at(0).slot, vec2(0));

    Begin(PlayerClass::WARRIOR);
    EXPECT_EQ(Hero().Gold, 10);
    // The hero comes out of the fight with the gold he went in with, and the round adds 10 to his
    // 10.
    ArenaManager::FinishRound(*PlayerState::CloneFrom(Hero()), false);
    EXPECT_FALSE(Arena().hasCheated) << "exactly what was paid";
    EXPECT_EQ(Hero().Gold, 20);

    auto rich = PlayerState::CloneFrom(Hero());
    // A single coin too many is enough: the run is over at once and counts as no wins and ten
    // defeats, whatever was played before.
    rich->Gold += 1;
    ArenaManager::FinishRound(*rich, true);
    EXPECT_TRUE(Arena().hasCheated);
    EXPECT_TRUE(ArenaManager::IsOver());
    EXPECT_EQ(ArenaManager::CurrentWins(), 0);
    EXPECT_EQ(ArenaManager::CurrentDefeats(), 10);
}

// ARENA_RUNS=10000 plays that many.
TEST_F(ArenaRunTest, NeverCallsAnHonestPlayerACheat) {
    StartGame();
    Shop scene;
    auto* wanted = std::getenv("ARENA_RUNS");
    int runs = wanted ? std::atoi(wanted) : 80;
    auto& classes = Game().ArenaDeravClasses();
    for (int run = 0; run < runs; run++) {
        // The classes take turns, so any number of runs is spread evenly over them.
        auto& heroClass = std::next(classes.begin(), run % int(classes.size()))->first;
        Begin(heroClass);
        while (!ArenaManager::IsOver()) {
            ArenaManager::Instance()->ResumeHero(); // as each visit of the shop does
            ShopAtRandom();
            ArenaManager::FinishRound(*PlayerState::CloneFrom(Hero()), Chance::Range(0, 4) != 0);
            // Stops at the first false alarm and names the class and the run in which it came.
            ASSERT_FALSE(Arena().hasCheated) << NameOf(heroClass) << ", run " << run;
        }
    }
}

TEST_F(ArenaRunTest, FindsSomebodyForEachRound) {
    StartGame();
    Shop scene;
    Begin(PlayerClass::BARD);
    // The level goes up with the round, so 20 rivals are drawn for each of ten levels. Each must
    // have cards and full health, and the noted enemy must have as many cards as the one who is
    // fought.
    for (int round = 1; round <= 10; round++, Arena().arenaLevel++)
        for (int i = 0; i < 20; i++) {
            auto rival = ArenaManager::ChooseOpponent();
            EXPECT_FALSE(rival->currentInventory->itemData.empty());
            EXPECT_EQ(rival->baseStats.CurrentHP, rival->baseStats.MaxHP());
            EXPECT_EQ(Arena().currentEnemy->Inventory.size(), rival->currentInventory->itemData.size());
        }
}

} // namespace
