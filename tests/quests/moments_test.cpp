// What quests and the book of discoveries count comes from play itself.
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/enemy_strength.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "core/quest_events.h"
#include "core/resource_definition.h"
#include "core/resources_manager.h"
#include "engine/ui/button.h"
#include "events/event_run.h"
#include "events/map_event_button.h"
#include "events/run_fixture.h"
#include "events/shop_popup.h"
#include "events/upgrade_popup.h"
#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"
#include "perks/dialogs/pick_modifier_popup.h"
#include "perks/promises_fixture.h"
#include "quests/quest_manager.h"
#include "zones/zone_definition.h"

namespace {

// Notes the moments that are told.
class Ears : public Referable {
public:
    // QuestEvents must exist already, so the tests call this after they have started the game or
    // the fight.
    void Listen() {
        auto& moments = *QuestEvents::Instance();
// The name serves as the event and as the string that is noted, so a wrong one doesn't compile.
// The lambda takes whatever arguments the event has and drops them. A moment that isn't listed
// below is never heard, and a test that expects it fails.
#define HEAR(Moment) moments.Moment.Add(this, [this](auto&&...) { heard.insert(#Moment); })
        HEAR(OnMonsterAcknowledged), HEAR(OnPerkAcknowledged), HEAR(OnItemAcknowledged), HEAR(OnReachedLevel);
        HEAR(OnMonsterKilledInBossZoneByTurnsTaken), HEAR(OnMosterKilled), HEAR(OnDeadlyDamageDodged);
        HEAR(OnBardHelped), HEAR(OnPaladinFightWon), HEAR(OnZoneCompleted), HEAR(OnItemUpgraded), HEAR(OnReachedCity);
        HEAR(OnCurseObtained), HEAR(OnAllItemsFromShopPurchased), HEAR(OnItemPickPocketedFromShop), HEAR(OnHealed);
        HEAR(OnTotalShield), HEAR(OnDamageTarget), HEAR(OnBurnDamage), HEAR(OnPoisonStackNullified);
        HEAR(OnApplyStatusEffect), HEAR(OnResourcesAdded), HEAR(OnBattlePreRewardsWon), HEAR(OnBattleWon);
#undef HEAR
    }

    using Moments = std::set<std::string>;
    // What was heard before is forgotten, preparations included. Only what is raised before play
    // returns counts, so a play has to run the game itself until its moment has come. As this is a
    // set, a moment told twice appears once.
    Moments After(const std::function<void()>& play) {
        heard.clear();
        play();
        return heard;
    }

private:
    Moments heard;
};

// The plays run in the order given and in the same game, so each starts from what the ones before
// have left. Further moments may be heard as well: just the missing ones fail. A failure is
// labelled with the alphabetically first of the expected moments, so no set may be empty, and the
// remaining plays still go on.
void ExpectEach(Ears& ears, const std::vector<std::pair<Ears::Moments, std::function<void()>>>& plays) {
    for (auto& [moments, play] : plays)
        EXPECT_THAT(ears.After(play), testing::IsSupersetOf(moments)) << *moments.begin();
}

class RunMomentsTest : public RunMapTest {
protected:
    // By its first decision.
    void Decide(const std::string& event) {
        EventRun::OpenEvent(*AssetDataManager::Instance()->GetMapEvent(event));
        // The dialog gets a second to open, as the button is looked for in whatever popup is then
        // the current one. The click goes straight to the button, and nothing waits for its
        // effects: that is left to the caller.
        Run(1);
        PopupManager::Instance()
            ->CurrentActivePopup()
            ->GetObject()
            .GetInChildren<MapEventButton>()
            ->Get<Button>()
            ->Click();
    }
    void CloseDialogs() {
        PopupManager::Instance()->CloseAllPopups(true);
        Run(0.2f);
    }

    // Deaf until a test calls Listen, after its own preparations.
    Ears ears;
};

using BattleMomentsTest = PromisesTest;

} // namespace

TEST_F(RunMomentsTest, AreToldOnTheWay) {
    EnterMap();
    ears.Listen();
    Hero().Gold = 1000;
    // Whatever this gift itself raises doesn't count, because the first play starts with a clean
    // sheet.
    Hero().AddPerk(AssetDataManager::Instance()->AllPerksByID().at(1331), false); // the first goods are free
    // One hero goes through all of this. Finishing the run stands last, since the others need him
    // on his way.
    ExpectEach(
        ears,
        {
            {{"OnMonsterAcknowledged", "OnItemAcknowledged"}, [&] { Decide("MaskedMagpie"), Run(1), CloseDialogs(); }},
            {{"OnBardHelped", "OnHealed"}, [&] { Decide("LostBard1"), CloseDialogs(); }},
            {{"OnPerkAcknowledged"}, [&] { Decide("TwistedGift"), CloseDialogs(); }},
            {{"OnHealed"},
             [&] {
                 // He has to lack some health, or the rest would have nothing to give back.
                 Hero().baseStats.CurrentHP -= 5;
                 OpenTileDialog("RestPopup"), Tap("Panel/Rest"), Gone("RestPopup");
             }},
            {{"OnItemAcknowledged", "OnItemPickPocketedFromShop", "OnAllItemsFromShopPurchased"},
             [&] {
                 // Another kind of dialog makes the cast throw, which fails the test at once. The
                 // goods are taken out of the inventory directly, each time the first one, until
                 // it is empty: that last removal is what should tell that all are gone.
                 auto& goods = *dynamic_cast<ShopPopup&>(*OpenTileDialog("ShopPopup")).Inventory;
                 while (!goods.Items().empty()) goods.RemoveItem(goods.Items()[0]->slotPosition, true);
                 CloseDialogs();
             }},
            {{"OnItemUpgraded"},
             [&] {
                 UpgradePopup::OpenForOwed("UpgradePopup No Ignore", 1);
                 Run(1);
                 Drag("Own/Items/Grid/Item#1", "Anvil/Place");
                 // The dragged item gets time to settle on the anvil before the upgrade is tapped.
                 Run(0.3f);
                 Tap("Content/Upgrade");
                 Gone("UpgradePopup No Ignore");
             }},
            {{"OnItemAcknowledged"},
             [&] { OpenTileDialog("ChestPopup"), Tap("Panel/Content/Open"), Run(1.5f), CloseDialogs(); }},
            {{"OnCurseObtained"},
             [&] {
                 // The popup is told what to offer instead of being left to chance, so the same
                 // card can be tapped each time.
                 PopupManager::Instance()->OpenPopup<PickModifierPopup>("PickModifierPopup")->Setup({5001});
                 Run(1);
                 Tap("Cards/ModifierView");
                 Tap("\"Take it\"");
                 Gone("PickModifierPopup");
             }},
            {{"OnResourcesAdded"},
             [&] { Hero().AddResources({{ResourcesManager::Instance()->woodDefinition, 3}}, 0, 0, false); }},
            {{"OnZoneCompleted"}, [&] { Game().FinishRun(true); }},
        });
}

// Whoever repeats the first lesson hasn't seen everything.
TEST_F(RunMomentsTest, AllEventsAreMoreThanNone) {
    EnterMap();
    Account().TownHallUpgrades.PurchasedUpgrades = {38620}; // the tavern
    // The number is the same for both zones, so what differs below comes from the zone alone.
    Hero().EventTilesEncountered = 6;
    for (auto& [zone, progress] :
         {std::pair{"Zones/Special/TutorialZoneDefinition", 0}, {"Zones/Ruins/Ruins_Easy", 1}}) {
        // The moment is raised by hand, without playing a run. The lesson has to come first:
        // progress stays in the account, so after the other zone it would already be 1 and the
        // expected 0 couldn't be seen.
        QuestEvents::Instance()->OnZoneCompleted.Raise(*Definitions::Find<ZoneDefinition>(zone), "WARRIOR");
        EXPECT_EQ(Account().QuestsState.GetQuestProgress("Quest_AllEvents"), progress) << zone;
    }
}

TEST_F(BattleMomentsTest, AreToldByEveryBlow) {
    Begin([](PlayerState&) {});
    // This fixture has no ears of its own.
    Ears ears;
    ears.Listen();
    ExpectEach(ears, {
                         {{"OnDamageTarget"}, [&] { Deal(10); }},
                         {{"OnApplyStatusEffect"}, [&] { Status(Foe(0), "Poison_1", Hero()); }},
                         {{"OnTotalShield"},
                          [&] {
                              // The shield is given by hand, as an action with the hero as its
                              // user, so no card has to be played for it.
                              ItemAction shield;
                              shield.ShieldStat = 5;
                              shield.user = &Hero();
                              Hero().Shield(shield);
                          }},
                         {{"OnPoisonStackNullified"},
                          [&] {
                              // There are two ways to be rid of poison: here it is on him and is
                              // taken off, in the next play it is warded off as it arrives.
                              Status(Hero(), "Poison_1", Foe(0));
                              Hero().RemoveRandomDebuff();
                          }},
                         {{"OnPoisonStackNullified"},
                          [&] {
                              // The ward has to be there before the blow lands.
                              Status(Hero(), "AntiPoison", Hero());
                              auto action = Hit(1);
                              // The debuff is a clone, so the strike doesn't work with the shared
                              // definition that other plays look up too.
                              action.debuffs = {Definitions::Find<StatusEffect>("Statuses/Poison_1")->Clone()};
                              Strike(Foe(0), Hero(), action);
                          }},
                         {{"OnDeadlyDamageDodged"},
                          [&] {
                              // The dodge comes first: without it the blow would be his end, and
                              // the plays after this one need him alive.
                              Status(Hero(), "Dodge_1", Hero());
                              Suffer(5000);
                          }},
                         {{"OnBurnDamage"},
                          [&] {
                              Status(Foe(0), "Burn_1", Hero());
                              // The burn is expected to do its damage as the turn passes, not when
                              // it is laid on, hence the end of the turn and the seconds after it.
                              Hero().EndTurn();
                              Run(5);
                          }},
                         {{"OnMonsterAcknowledged"},
                          [&] {
                              auto& snail = *Definitions::Find<EnemyAIBase>("Enemies/MossSnail");
                              // The fight gets an instance of its own, made from the definition.
                              auto called = EnemyAIBase::CreateInstance(snail, {});
                              Battle().enemyBattleManager->SpawnExtraEnemy(called, {&Hero()}, false);
                          }},
                     });
}

TEST_F(RunMomentsTest, AreToldByAVictory) {
    Fight({"TutorialAnt"});
    // Set after the fight has begun and before it is won, so that a victory over a mere ant counts
    // as one over a boss.
    Game().EncounterData->IsBossEncounter = true;
    auto& fighter = *BattlePlayerTest::Hero().playerState;
    // One point short of the first threshold: if that is 100 he has 99, and the smallest reward
    // lifts him a level.
    fighter.EXP = fighter.currentClassData()->LevelThresholds[0] - 1;
    ears.Listen();
    EXPECT_THAT(ears.After([&] {
        while (!IsOver()) PlayTurn();
        // The end of the fight isn't enough: some moments are told while the victory is being
        // entered, so the play lasts until the record names the foes.
        WaitFor([] { return !Record().enemiesFighted.empty(); });
    }),
                testing::IsSupersetOf({"OnMosterKilled", "OnMonsterKilledInBossZoneByTurnsTaken", "OnReachedLevel",
                                       "OnBattlePreRewardsWon", "OnBattleWon", "OnHealed"}));
    // Heard separately, so the perks must be told when the level's dialog comes up and can't be
    // left over from the fight.
    EXPECT_THAT(ears.After([&] { Wait("LevelUpPopupV2", 20); }), testing::Contains("OnPerkAcknowledged"));
}

TEST_F(RunMomentsTest, AreToldInTheCity) {
    StartGame();
    Account().TutorialsCompleted = {1};
    // The account is prepared before the tap, so that the city finds the upgrade when he arrives.
    Account().TownHallUpgrades.PurchasedUpgrades = {38614}; // the deeper Basin gives a perk
    ears.Listen();
    EXPECT_THAT(ears.After([&] { Tap("TapToStart"), Wait("ShrinePanel"), Run(1); }),
                testing::IsSupersetOf({"OnReachedCity", "OnItemAcknowledged", "OnPerkAcknowledged"}));
}

// From the meeting on the road to the quest in the tavern, though the phone dies in the moment of victory.
TEST_F(RunMomentsTest, NewHeroesAreWonWithTheFight) {
    // The second row repeats the first but for the clock, and there the same victory must leave
    // the quest at 0.
    const struct {
        const char *event, *quest;
        PlayerClass playerClass;
        bool upTheClock = false; // nobody tells a story there
    } stories[]{
        {"MaskedMagpie", "Quest_Thief", PlayerClass::WARRIOR},
        {"MaskedMagpie", "Quest_Thief", PlayerClass::WARRIOR, true},
        {"MoldwortLab", "Quest_Alchemist", PlayerClass::SORCERER},
        {"CandleInTheDark", "Quest_Paladin", PlayerClass::WARRIOR},
        {"UninvitedGuests", "Quest_Necromancer", PlayerClass::PALADIN},
    };
    for (auto& [event, quest, playerClass, upTheClock] : stories) {
        SCOPED_TRACE(event);
        StartGame();
        auto& account = Account();
        account.TownHallUpgrades.PurchasedUpgrades = {38620}; // the tavern
        account.sorcererUnlocked = true;
        // The other quests of this pair count as done, so they can't get in the way. Comparing
        // with a std::string compares the letters, not the addresses: for Quest_Thief, the thief
        // stays open and the paladin is claimed.
        for (auto* done : {"Quest_Thief", "Quest_Paladin"})
            account.QuestsState.SetAsClaimed(done, done != std::string(quest));
        account.QuestsState.ProgressQuests.clear();
        // This has to follow the changes above, as it decides by them which quests are active,
        // starting from an empty list.
        QuestManager::Instance()->CheckActivationsOfAllQuests();
        auto hero = NewHero(playerClass);
        hero->isChampion = upTheClock;
        Game().ContinueGame(hero, true);
        Wait("MapV2/Hud");
        Run(1.5f);

        Decide(event);
        Wait("EncounterPopup");
        Run(0.5f);
        Tap("Buttons/Fight");
        WaitFor([] { return BattleManager::Instance() && BattlePlayerTest::Hero().isCurrentTurn; });
        // With one point of life left, nearly any blow decides the fight.
        for (auto* enemy : Scenes::FindAll<Enemy>()) enemy->currentStats->CurrentHP = 1;
        // The limit keeps a fight that can't be won from running for ever.
        for (int turn = 0; turn < 20 && !IsOver(); turn++) PlayTurn();
        WaitFor([] { return !Record().enemiesFighted.empty(); });
        // Killed as soon as the victory is on record, without closing the dialogs that follow.
        // What the next start finds must have been saved by then.
        Kill();

        StartGame();
        // The bool becomes a number: 1 in a story, 0 up the clock.
        EXPECT_EQ(Account().QuestsState.GetQuestProgress(quest), !upTheClock);
        // The database is closed before its files go, and its -wal and -shm go with it, as SQLite
        // keeps parts of its state there. The next story then starts with a new account.
        Quit();
        for (auto* part : {"progress.db", "progress.db-wal", "progress.db-shm"}) std::filesystem::remove(data / part);
    }
}
