// The Basin: from the title into the city, and from there into a run.
#include "city/shrine.h"

#include "city/city_manager.h"
#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "engine/scenes.h"
#include "engine/ui/pointer_system.h"
#include "items/item_data.h"

namespace {

class ShrineTest : public GameTest {
protected:
    static constexpr int deeperBasin = 38614;

    void EnterCity(const std::function<void(GameState&)>& prepare = nullptr) {
        StartGame();
        Account().TutorialsCompleted = {1};
        if (prepare) prepare(Account());
        Saves().SaveGameState();
        Tap("TapToStart");
        Wait("ShrinePanel");
        Run(1);
    }
    static Shrine& Basin() { return CityManager::Instance()->Shrine(); }
    static const PlayerStateData& Hero() { return *Basin().CurrentHero(); }
    static std::vector<int> Items() {
        std::vector<int> ids;
        for (auto& item : Hero().Inventory) ids.push_back(item.id);
        return ids;
    }
};

TEST_F(ShrineTest, TheHeroOnShowWaitsUntilHeSetsOut) {
    EnterCity();
    auto seed = Hero().GameSeed;
    EXPECT_EQ(Hero().Class, "WARRIOR");

    Kill();
    EnterCity();
    EXPECT_EQ(Hero().GameSeed, seed);

    Tap("NewHero/Go");
    Tap("NewHero/Go"); // once is enough
    Run(2);
    EXPECT_EQ(Scenes::Active().name, "Overworld");
    EXPECT_EQ(Game().CurrentSummon->GameSeed, seed);

    Game().GoToCity(); // on second thoughts
    Run(2);
    EXPECT_EQ(Hero().GameSeed, seed);
    EXPECT_TRUE(Find("NewHero/Go").IsActiveInTree());
}

TEST_F(ShrineTest, HeroesAreChosenByClassAndDrawnAnew) {
    EnterCity([](GameState& account) {
        account.thiefUnlocked = account.bardUnlocked = true;
        account.TownHallUpgrades.PurchasedUpgrades = {deeperBasin};
        account.ArmoryUpgrades.BardExtraHP = 15;
    });
    Tap("NewHero/Class");
    Run(0.5f);
    Tap("\"Sorcerer\""); // is still to be unlocked
    Tap("\"Bard\"");
    Run(1);
    EXPECT_EQ(Hero().Class, "BARD");
    EXPECT_EQ(Hero().CurrentPerks.size(), 1u);
    EXPECT_EQ(Hero().currentStats.BaseMaxHp, Game().GetDeravClass(PlayerClass::BARD)->baseStats.MaxHP() + 15);
    EXPECT_EQ(Hero().currentStats.CurrentHP, Hero().currentStats.MaxHP());

    for (int i = 0; i < 4; i++) {
        auto before = Items();
        Tap("NewHero/ReRoll");
        Run(0.5f);
        EXPECT_NE(Items(), before);
    }

    // Runs that are the same for everybody give everybody all there is.
    auto champion = SaveManager::CreateStateData(*Game().GetDeravClass(PlayerClass::BARD));
    Shrine::FullArmoryUpgradedPlayer(*champion, *Game().GetDeravClass(PlayerClass::BARD));
    EXPECT_EQ(champion->currentStats.BaseMaxHp, Hero().currentStats.BaseMaxHp - 15 + 20);
    EXPECT_EQ(champion->currentStats.SkillLevel, 1);

    // Somebody new arrives; the Bard stays in front.
    auto seed = Hero().GameSeed;
    Account().sorcererUnlocked = true;
    CityManager::Instance()->GameEventSystem.Dispatch(OnClassUnlockedEvent());
    EXPECT_EQ(Hero().GameSeed, seed);
    EXPECT_EQ(Account().summonedSlimesByClass.size(), 4u);
}

TEST_F(ShrineTest, ARunInProgressGoesOn) {
    EnterCity([](GameState& account) { account.currentDeravState = NewHero(); });
    Tap("Basin/Center"); // who was it again?
    Run(1);
    Tap("CharacterInfo/Panel/CloseButton");
    Run(1);
    Tap("Run/GoOn");
    Tap("Run/GoOn");
    Run(2);
    EXPECT_EQ(Scenes::Active().name, "MapV2");
    EXPECT_EQ(Game().CurrentPlayerState()->zoneLevel, "Ruins_Easy");
}

TEST_F(ShrineTest, ARunIsGivenUpOnlyWhenThePlayerIsSure) {
    EnterCity([](GameState& account) { account.currentDeravState = NewHero(); });
    Tap("Run/StartAnew");
    Run(1);
    Tap("Content/No");
    Run(1);
    EXPECT_TRUE(CityManager::IsRunInProgress());

    Tap("Run/StartAnew");
    Run(1);
    Tap("Content/Yes");
    Run(1);
    Kill();
    EnterCity();
    EXPECT_FALSE(CityManager::IsRunInProgress());
    EXPECT_TRUE(Find("NewHero/Go").IsActiveInTree());
}

} // namespace
