// The Basin: from the title into the city, and from there into a run.
#include "city/shrine.h"

#include "city/bulletin_board.h"
#include "city/city_manager.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "engine/device.h"
#include "engine/draw/screen.h"
#include "engine/scenes.h"
#include "engine/storage/preferences.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"
#include "items/item_data.h"
#include "run/run.h"
#include "zones/zone_manager.h"

namespace {

class ShrineTest : public GameTest {
protected:
    // The safe area belongs to the screen and not to the fixture, so a notch left behind would
    // shift the layout in the tests that follow.
    ~ShrineTest() override { Screen::SetSafeArea({}); }

    static constexpr int deeperBasin = 38614, stable = 32964;

    static Shrine& Basin() { return CityManager::Instance()->Shrine(); }
    // Asks the Basin afresh each time, because choosing a class or drawing anew changes who stands
    // there. Don't keep the reference across such a step.
    static const PlayerStateData& Hero() { return *Basin().CurrentHero(); }
    static std::vector<int> Items() {
        std::vector<int> ids;
        for (auto& item : Hero().Inventory) ids.push_back(item.id);
        return ids;
    }
};

TEST_F(ShrineTest, ButtonsKeepClearOfEachOtherBelowANotch) {
    // Set before the city is entered, so the layout is made with the notch. The tap then shows
    // that the book can still be reached.
    Screen::SetSafeArea({.top = 110});
    EnterCity();
    Tap("Around/Book");
    Wait("BestiaryPopup");
}

TEST_F(ShrineTest, TheHeroOnShowWaitsUntilHeSetsOut) {
    EnterCity();
    // The seed tells whether it is still the same hero: it has to outlast a restart, the way to
    // the Overworld and the way back.
    auto seed = Hero().GameSeed;
    EXPECT_EQ(Hero().Class, "WARRIOR");

    Kill();
    EnterCity();
    EXPECT_EQ(Hero().GameSeed, seed);

    // The second tap arrives before the scene has changed. It must neither fail nor send out
    // somebody else, which the seed below would show.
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

TEST_F(ShrineTest, HeroAndPetStayChosenUntilTheRunEnds) {
    // The pet is read from the text on its button, so the pair compares what the player sees with
    // the class of the hero.
    auto choice = [&] { return std::pair(Hero().Class, Find("Pet/Change").GetInChildren<Label>()->text); };
    EnterCity([](GameState& account) {
        account.bardUnlocked = true;
        account.TownHallUpgrades.PurchasedUpgrades = {deeperBasin, stable};
    });
    Tap("NewHero/Class");
    Run(0.5f);
    Tap("\"Bard\"");
    Run(1);
    // Taken after the Bard was chosen, so the two pairs differ in the pet alone. The end of the
    // test comes back to this value: the Bard stays, the pet is gone.
    auto alone = choice();
    Tap("Pet/Change");
    Run(0.5f);
    Tap("PetTile#2");
    Run(1);
    auto chosen = choice();
    EXPECT_NE(chosen, alone);

    Tap("NewHero/Go");
    Run(2);
    ASSERT_EQ(Scenes::Active().name, "Overworld");
    PressKey(Key::Back); // on second thoughts
    Wait("ShrinePanel");
    Run(1);
    EXPECT_EQ(choice(), chosen);
    // Each item has its record in the second list. Coming back from the Overworld puts the hero on
    // show again, and the two lists have to stay equally long.
    EXPECT_EQ(Hero().Inventory.size(), Hero().itemPersistantData.size()) << "one pet";

    Kill();
    EnterCity();
    EXPECT_EQ(choice(), chosen);

    ::Run::Start(Basin().CurrentHero(), ZoneManager::Instance()->GetZoneByName("Ruins_Easy"));
    // Here a run has really begun, unlike the visit to the Overworld above. Giving it up is what
    // clears the choice of the pet.
    Wait("MapV2/Hud");
    Game().GoToCity();
    Run(2);
    Tap("Run/StartAnew");
    Run(1);
    Tap("Content/Yes");
    Run(2);
    EXPECT_EQ(choice(), alone);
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
    // The class gives the base and the armory adds its 15. The life of a new hero is full, so the
    // bonus has to reach the current value too.
    EXPECT_EQ(Hero().currentStats.BaseMaxHp, Game().GetDeravClass(PlayerClass::BARD)->baseStats.MaxHP() + 15);
    EXPECT_EQ(Hero().currentStats.CurrentHP, Hero().currentStats.MaxHP());

    for (int i = 0; i < 4; i++) {
        // Compared with the draw just before, not with the first one, so four changes in a row are
        // needed.
        auto before = Items();
        Tap("NewHero/ReRoll");
        Run(0.5f);
        EXPECT_NE(Items(), before);
    }

    // Runs that are the same for everybody give everybody all there is.
    auto champion = SaveManager::CreateStateData(*Game().GetDeravClass(PlayerClass::BARD));
    Shrine::FullArmoryUpgradedPlayer(*champion, *Game().GetDeravClass(PlayerClass::BARD));
    // Takes the account's 15 off the Bard on show and adds the 20 of a full armory. With a base of
    // 50 that would be 65 - 15 + 20 = 70: the full bonus replaces the account's and isn't added to
    // it.
    EXPECT_EQ(champion->currentStats.BaseMaxHp, Hero().currentStats.BaseMaxHp - 15 + 20);
    EXPECT_EQ(champion->currentStats.SkillLevel, 1);
    auto& necromancer = *Game().GetDeravClass(PlayerClass::NECROMANCER);
    champion = SaveManager::CreateStateData(necromancer);
    // The armory is applied twice on purpose, first as the account has it and then in full. The
    // bonuses of the skill must still count once.
    Shrine::CheckArmoryUpgrades(*champion, necromancer);
    Shrine::FullArmoryUpgradedPlayer(*champion, necromancer);
    // A copy of the base stats that receives the skill's bonuses a single time, as the measure for
    // the champion. The class itself stays unchanged.
    auto master = necromancer.baseStats;
    necromancer.GetCurrentSkill(champion->currentStats.SkillLevel)->ApplySkillBonuses(master);
    EXPECT_EQ(champion->currentStats.AlliesExtraHealthPercentage, master.AlliesExtraHealthPercentage);
    EXPECT_EQ(champion->currentStats.AlliesExtraLevel, master.AlliesExtraLevel);

    // Somebody new arrives; the Bard stays in front.
    auto seed = Hero().GameSeed;
    // The flag comes first and the event second, since the event only tells the city to look
    // again. Warrior, Thief, Bard and Sorcerer make the four below.
    Account().sorcererUnlocked = true;
    CityManager::Instance()->GameEventSystem.Dispatch(OnClassUnlockedEvent());
    EXPECT_EQ(Hero().GameSeed, seed);
    EXPECT_EQ(Account().summonedSlimesByClass.size(), 4u);
}

TEST_F(ShrineTest, ALostHeroComesBackWithTheCity) {
    // The quest is claimed but the flag of the Thief is not set, as if the reward had been lost.
    // Entering the city has to set it, and he joins the Warrior.
    EnterCity([](GameState& account) { account.QuestsState.SetAsClaimed("Quest_Thief", true); });
    EXPECT_TRUE(Account().thiefUnlocked);
    EXPECT_EQ(Account().summonedSlimesByClass.size(), 2u);
}

TEST_F(ShrineTest, TheLatestNewsOpenByThemselvesAfterOldOnes) {
    EnterCity();
    auto& bus = CityManager::Instance()->GameEventSystem;
    EXPECT_FALSE(BulletinBoardVersionRecord::HasSeenLastVersion());
    EXPECT_EQ(Preferences::GetText("BulletinBoardLastVersion"), "0.1.0");
    // An older version than the one on record brings up the news. Once they have been seen, the
    // same event with another old version opens nothing.
    bus.Dispatch(OnBulletinBoardOpenedEvent{.OpenedInVersion = "0.0.1"});
    Wait("BulletinBoardPopup");
    Run(1);
    EXPECT_TRUE(BulletinBoardVersionRecord::HasSeenLastVersion());
    Tap("BulletinBoardPopup/Panel/CloseButton");
    Gone("BulletinBoardPopup");
    bus.Dispatch(OnBulletinBoardOpenedEvent{.OpenedInVersion = "0.0.2"});
    Run(1);
    EXPECT_THROW(Find("BulletinBoardPopup"), std::exception);

    // The last entry is the one that is copied. Its colour tags are dropped, and a detail is
    // indented one step further than its change.
    BulletinBoardDataGathererScriptable news;
    news.bulletinBoardDatabase = {{"1.1", {}},
                                  {"1.2", {{{"Popups", "<color=#964B00>Fix</color>"}, {{"Popups", "Detail"}}}}}};
    news.CopyLatestUpdateVersion();
    TakeErrors(); // a text that nobody has written shows its key
    EXPECT_EQ(Device::ClipboardText(), "1.2 is Live!\n\nChanges:\n - Fix\n  - Detail");
}

TEST_F(ShrineTest, LockedPetsTellHowTheyAreWon) {
    EnterCity([](GameState& account) { account.TownHallUpgrades.PurchasedUpgrades = {deeperBasin, stable}; });
    Tap("Around/Stable");
    Run(1);
    Tap("TamerPostPopup/Panel/Content/PetGridItem#2");
    Wait("HowToUnlockPetBestiaryPopup");
    // The first Back closes the explanation and the second the popup of the stable, one layer at a
    // time. The Basin's own list answers a locked pet with a mere hint.
    PressKey(Key::Back);
    Run(1);
    PressKey(Key::Back);
    Run(1);
    Tap("Pet/Change");
    Run(1);
    Tap("PetTile#3");
    Wait("Popups/Hint");
}

TEST_F(ShrineTest, ARunInProgressGoesOn) {
    EnterCity([](GameState& account) { account.currentDeravState = NewHero(); });
    Tap("Basin/Center"); // who was it again?
    Run(1);
    Tap("CharacterInfo/Panel/CloseButton");
    Run(1);
    Tap("Run/GoOn");
    // As with a new hero, a second hasty tap must do no harm.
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
    // Until "Yes" is tapped the run has to stay as it is. After it, the restart shows that giving
    // up was saved and that a new hero can set out.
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
