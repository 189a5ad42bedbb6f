// Whatever is paid, healed or repaired reaches the hero who is meant; and where there is none, the game goes on.
#include "arena/arena_manager.h"
#include "engine/storage/preferences.h"
#include "engine/templates.h"
#include "gifts/gifts_messages_manager.h"
#include "perks/powerups/perk.h"
#include "support/battle_player.h"

namespace {

class WhichHeroTest : public BattlePlayerTest {
protected:
    // Each name may take up to 20 to appear and then gets another 1.5 before the tap, so one list
    // can lead through several screens.
    void TapInTurn(std::initializer_list<const char*> names) {
        for (auto* name : names) {
            Wait(name, 20);
            Run(1.5f);
            Tap(name);
        }
    }
    // Replaces whatever was bought by this one upgrade; the tests that tap Bar/Arena enter the
    // city with it.
    static void OpenArena(GameState& account) { account.TownHallUpgrades.PurchasedUpgrades = {34868}; }
};

TEST_F(WhichHeroTest, GoldAfterAVictoryIsTheRunsAndNotTheFighters) {
    Fight({"Aphid"});
    // With the experience for a level already there and a single perk on offer, the victory leads
    // through the same screens each time and the taps below can be fixed.
    Hero().playerState->EXP = ::Hero().ExperienceToLevelUp();
    Hero().playerState->PendingLevelUpPerkOptions = {Definitions::Find<Perk>("Perks/SmithFavour")->ID};
    BattleManager::Instance()->Enemy()->CalculateAndApplyDamage(1000, Element::normal, false, true, false);
    TapInTurn({"Buttons/Continue", "Options/LevelUpEnergy#1", "Buttons/Continue", "Cards/PerkView", "\"Take it\"",
               "VictoryPopup/Panel/Content/Continue"});
    // Read before the upgrade is skipped, so the 25 more are what comes in from here on. They have
    // to be found on the story's hero after a restart, which shows that they were saved too.
    float gold = Record().Gold;
    TapInTurn({"UpgradePopup No Ignore/Panel/Content/Skip"});
    Kill();
    StartGame();
    EXPECT_EQ(Account().currentDeravState->Gold, gold + 25);
}

TEST_F(WhichHeroTest, AGiftForTheRunIsTheStorysOrElseTheAccounts) {
    EnterCity(OpenArena);
    // Counted up for each gift, so that no two carry the same text at the end.
    int number = 0;
    // Sends one gift of 100 and one of -500 and collects them in the shrine. The negative one must
    // take nothing: the last claim has to bring the account from 100 to 200.
    auto claim = [&] {
        for (int amount : {100, -500})
            GiftsMessagesManager::Instance()->TryAddMessageGift(
                {"coin", "coin", amount, false, false, std::to_string(++number)});
        TapInTurn({"Bar/Shrine", "Around/Gifts"});
        Run(1);
        PopupManager::Instance()->CloseAllPopups(true);
    };
    // Now there is a hero in the arena but none in a story, so the gift belongs to the account.
    TapInTurn({"Bar/Arena", "Start/Practice"});
    Wait("Ways/Fight");
    Game().GoToCity();
    claim();
    EXPECT_EQ(Account().Gold, 100) << "the arena's hero takes no gifts";

    // With a story begun, the same gift goes to its hero.
    TapInTurn({"NewHero/Go", "Start"});
    Wait("MapV2/Hud");
    Game().GoToCity();
    claim();
    EXPECT_EQ(Account().currentDeravState->Gold, 100);

    // Once the story is given up, the account is next in line again. The arena's hero still has
    // his 10 at the end, untouched by all three claims.
    TapInTurn({"ShrinePanel/Run/StartAnew", "Content/Yes"});
    Run(2);
    claim();
    Kill();
    StartGame();
    EXPECT_EQ(Account().Gold, 200);
    EXPECT_EQ(Account().arenaState.playerStateData->Gold, 10);
}

TEST_F(WhichHeroTest, TheStoryOutlivesTheQuestionAboutTwoCopiesInARiddle) {
    // The story's hero is a bard, while the riddle is fought by a hero of its own. The bard has to
    // be there after all that follows.
    EnterCity([](GameState& account) {
        account.zonesCompleted = {"Ruins_Easy"};
        account.currentDeravState = NewHero(PlayerClass::BARD);
    });
    TapInTurn({"Modes/Dojo", "Classes/ChallengeClassItem#2", "ChallengeItem#1/Open/Play"});
    WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    // Plants a second copy of the account as if it had come from the cloud: the text and the flag
    // that says one is waiting. Then the question can be put in the middle of the fight.
    Preferences::SetText(SaveManager::PENDING_CLOUD_GAME_STATE_KEY, ToSaveText(*SaveManager::GetNewGameState()));
    Preferences::SetInt(SaveManager::HAS_PENDING_GAME_STATE_KEY, 1);
    Saves().PresentPendingStateConflicts();
    TapInTurn({"Local/Choose", "ConfirmStateSelectionPopup/Panel/Content/Yes", "TapToStart"});
    Wait("ChallengesPopup");
    Run(1);
    PressKey(Key::Back);
    Run(1);
    PressKey(Key::Back);
    TapInTurn({"ShrinePanel/Run/GoOn"});
    Wait("MapV2/Hud");
    EXPECT_EQ(Record().Class, "BARD");
}

TEST_F(WhichHeroTest, TheArenasHeroFightsWithAllHisLife) {
    EnterCity(OpenArena);
    TapInTurn({"Bar/Arena", "Start/Practice", "Buys/Experience"});
    // Taken before the perk is chosen. The fight must begin with a higher MaxHP and with CurrentHP
    // equal to it, or the hero would enter already wounded by what the perk added.
    float before = ::Hero().baseStats.MaxHP();
    ::Hero().PendingLevelUpPerkOptions = {Definitions::Find<Perk>("Perks/ThickSkin")->ID};
    TapInTurn({"Buys/Experience", "Buttons/Continue", "Options/LevelUpEnergy#1", "Buttons/Continue", "Cards/PerkView",
               "\"Take it\"", "Ways/Fight", "ConfirmFightWithoutCardsPopup/Panel/Content/Yes"});
    WaitFor([] { return BattleManager::Instance(); });
    EXPECT_GT(Hero().currentStats->MaxHP(), before);
    EXPECT_EQ(Hero().currentStats->CurrentHP, Hero().currentStats->MaxHP());
}

TEST_F(WhichHeroTest, TheLeaguesWeekMayEndAtAnyMomentOnTheWayToTheShop) {
    EnterCity(OpenArena);
    TapInTurn({"Bar/Arena"});
    // Tries the reset after 20 to 31 frames, so it falls before, on and after the moment the cover
    // is done. Each round starts a new run, and each has to end in the city.
    for (int frames = 20; frames < 32; frames++) { // the cover takes 24
        ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::BARD), true);
        ArenaManager::Instance()->ContinueRun();
        for (int i = 0; i < frames; i++) NextFrame();
        ArenaManager::ResetArenaElo();
        Run(2);
        ASSERT_EQ(Scenes::Active().name, "City") << frames;
    }
}

TEST_F(WhichHeroTest, AScreenThatIsOpenedWithoutHeroOrAccountEndsNoGame) {
    // Whichever of these scenes is opened first, with no hero to show, the game has to find its
    // way to the shrine.
    for (auto* scene : {"MapV2", "Battle", "ArenaShop", "Overworld", "OverworldTownHallUpgrade", "City"}) {
        Start(scene);
        Wait("ShrinePanel");
    }
    TakeErrors(); // no land was bought that could be shown
    for (auto& path : Templates::All()) {
        if (!path.starts_with("Popups/")) continue;
        // A popup opened on its own lacks what its caller would hand over. Errors are allowed and
        // taken away each time; the game just has to keep running.
        Start(path);
        Run(0.2f);
        TakeErrors(); // what it lacks
    }
}

} // namespace
