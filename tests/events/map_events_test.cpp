// The stories of the map, each decision once, and what some of them cost and bring.
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/flow/encounter_data.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "core/quest_events.h"
#include "engine/json.h"
#include "engine/numbers.h"
#include "engine/text/texts.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/event_popup.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "events/map_event_asset.h"
#include "events/map_event_button.h"
#include "events/run_fixture.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/tile_validators.h"
#include "perks/modifiers/modifier.h"
#include "quests/quest_manager.h"
#include "run/run.h"
#include "zones/zone_manager.h"

namespace {

// Opens events on a running map and presses their decisions directly. Most checks compare the
// hero, the record of the run or the popup on top before and after a decision.
class MapEventsTest : public RunMapTest {
protected:
    static EventPopup& Open(const std::string& event) {
        EventRun::OpenEvent(*AssetDataManager::Instance()->GetMapEvent(event));
        // The cast to a reference throws if something other than an event is on top, so a test
        // stops here and not later on a wrong popup.
        return dynamic_cast<EventPopup&>(*PopupManager::Instance()->CurrentActivePopup());
    }
    static std::vector<MapEventButton*> Decisions(const EventPopup& popup) {
        return popup.GetObject().GetAllInChildren<MapEventButton>(true);
    }
    static Button& ButtonOf(const MapEventButton& decision) { return *decision.Get<Button>(); }
    // What a decision says it costs and brings, or an empty text while its note is hidden. A
    // decision that doesn't exist throws.
    static std::string Note(const EventPopup& popup, size_t decision) {
        auto* note = Decisions(popup).at(decision)->GetObject().Find("Text/Note");
        return note->IsActive() ? note->Get<Label>()->text : "";
    }

    // Of one kind or the other: what a decision needs, or nothing of it.
    void Equip(bool well) {
        // Well equipped means gold, one point of life missing so that healing is possible, two
        // curses and an empty backpack of 3 x 3. Otherwise there is no gold, one point of life, no
        // curse and no free cell.
        auto& hero = Hero();
        hero.Gold = well ? 1000 : 0;
        hero.baseStats.CurrentHP = well ? hero.baseStats.MaxHP() - 1 : 1;
        hero.AllModifiers.clear();
        auto& curses = AssetDataManager::Instance()->AllModifiers;
        if (well) hero.AllModifiers = {curses[0], curses[1]};
        // Adds the same card until no grid takes another one.
        while (!well && hero.AddItem(*ItemManager::GetClone(211), false, false)) {}
        if (well) hero.currentBackpack->Init({3, 3}, {});
    }
};

TEST_F(MapEventsTest, TheMapShowsWhoMayBecomeAHero) {
    // Starts a game, lets prepare change the account, begins a run with the given class and
    // returns the names of the signs that are visible, in their order. What prepare changed stays
    // for later calls, which is why the last one takes both flags back.
    auto signs = [&](PlayerClass playerClass, const std::function<void()>& prepare) {
        StartGame();
        prepare();
        // With all quests active, what shows depends on the progress and the flags set in prepare.
        QuestManager::Instance()->activeQuests = QuestManager::Instance()->allQuests;
        Game().ContinueGame(NewHero(playerClass), true);
        Wait("MapV2/Hud");
        Run(1.5f);
        std::vector<std::string> shown;
        for (auto* sign : Find("Safe/Rumours").Children())
            if (sign->IsActive()) shown.push_back(sign->name);
        Quit();
        return shown;
    };
    EXPECT_THAT(signs(PlayerClass::PALADIN, [] {}), testing::IsEmpty()); // without a tavern
    EXPECT_THAT(signs(PlayerClass::WARRIOR,
                      [] {
                          Account().TownHallUpgrades.PurchasedUpgrades.push_back(38620);
                          Account().QuestsState.SetQuestProgress("Quest_Bard", 1);
                      }),
                testing::ElementsAre("Thief", "Alchemist", "Paladin", "Bard2"));
    EXPECT_THAT(signs(PlayerClass::PALADIN, [] { Account().thiefUnlocked = Account().bardUnlocked = true; }),
                testing::ElementsAre("Alchemist", "Paladin", "Necromancer"));
    EXPECT_THAT(signs(PlayerClass::WARRIOR,
                      [] {
                          Account().thiefUnlocked = Account().bardUnlocked = false;
                          Account().QuestsState.SetQuestProgress("Quest_Thief", 1); // beaten, not yet claimed
                          Account().QuestsState.SetQuestProgress("Quest_Bard", 3);
                      }),
                testing::ElementsAre("Alchemist", "Paladin"));
}

TEST_F(MapEventsTest, WhoFallsIsNotSavedByWhatElseADecisionBrings) {
    EnterMap();
    // The decision takes life and also adds 5 to the maximum. With a single point left the hero
    // must fall to 0, and the added 5 must not lift him up again.
    Hero().baseStats.CurrentHP = 1;
    float health = Hero().baseStats.MaxHP();
    Open("KingsLaundry");
    Run(1);
    Tap("\"Try one on\"");
    Wait("ResurrectPopup");
    EXPECT_EQ(Hero().baseStats.CurrentHP, 0);
    EXPECT_EQ(Hero().baseStats.MaxHP(), health + 5);
    Run(1);
    Tap("ResurrectPopup/Panel/Content/Yes");
    Gone("ResurrectPopup");
    // Getting up gives a share of the new maximum, rounded up, so it can't come out as 0 for a
    // small one.
    EXPECT_EQ(Hero().baseStats.CurrentHP, std::ceil(Hero().baseStats.MaxHP() * Game().ResurrectHPPercentage));
}

TEST_F(MapEventsTest, EveryDecisionOfEveryEventLeadsOn) {
    EnterMap();
    for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
        for (auto& event : zone.mapEventAssets)
            for (bool well : {true, false})
                for (size_t decision = 0; decision < event->DesicionID.size(); decision++) {
                    SCOPED_TRACE(event->name + " " + event->DesicionID[decision] + (well ? "" : " without anything"));
                    // Done anew for each decision, since the one before may have spent the gold,
                    // hurt the hero or filled his bags.
                    Equip(well);
                    EventRun::OpenEvent(*event);
                    auto* popup = dynamic_cast<EventPopup*>(PopupManager::Instance()->CurrentActivePopup());
                    if (!popup) continue; // there was nothing to decide
                    auto decisions = Decisions(*popup);
                    EXPECT_TRUE(std::any_of(decisions.begin(), decisions.end(), [](auto* each) {
                        return ButtonOf(*each).IsInteractable();
                    })) << "nobody gets out of it";
                    Run(0.05f);
                    // Taken before the clicks, since the check below is about how many events they
                    // add.
                    auto completed = Record().CompletedEvents.size();
                    bool possible = ButtonOf(*decisions.at(decision)).IsInteractable();
                    ButtonOf(*decisions[decision]).Click();
                    // The second click must do nothing. The record grows by possible, which is 1
                    // for a decision that can be taken and 0 for one that can't, however often it
                    // is pressed.
                    ButtonOf(*decisions[decision]).Click();
                    EXPECT_EQ(Record().CompletedEvents.size(), completed + possible);
                    if (possible) {
                        EXPECT_EQ(Record().CompletedEvents.back().decisionMade, event->DesicionID[decision]);
                    }
                    Run(0.05f);
                    // What a decision has left waiting, such as a fight, a curse or a perk to
                    // choose, would otherwise open in the middle of the next round.
                    PopupManager::Instance()->CloseAllPopups(true);
                    Record().afterBattleEventID = 0;
                    Record().PendingModifiersToSelect.clear();
                    Record().PendingPickPerkOptions.clear();
                    Run(0.05f);
                }
}

TEST_F(MapEventsTest, NothingOnTheFirstMapIsBeyondANewHero) {
    EnterMap();
    EventTileValidator validator;
    // The events that are unlocked and that the validator allows on the map as it stands now.
    auto offered = [&] {
        std::vector<Shared<MapEventAsset>> events;
        for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
            for (auto& event : zone.mapEventAssets)
                if (event->Unlocked() && validator.IsAValidInstance({event, 1})) events.push_back(event);
        return events;
    };
    auto onTheFirstMap = offered();
    for (auto& event : onTheFirstMap) {
        for (auto* decision : Decisions(Open(event->name)))
            EXPECT_TRUE(ButtonOf(*decision).IsInteractable()) << event->name << " " << decision->GetObject().name;
        PopupManager::Instance()->CloseAllPopups(true);
        Run(0.05f);
    }
    // The next map must offer more. Otherwise the check above would say nothing about the first
    // map in particular.
    Record().mapLevel++;
    EXPECT_GT(offered().size(), onTheFirstMap.size());
}

TEST_F(MapEventsTest, TheBackpackLiesOnNoDecision) {
    EnterMap();
    auto& registry = *AssetDataManager::Instance();
    // Short treasures are taken out of the registry, so an event that draws one from it gets a
    // card at least two cells high.
    std::erase_if(registry.AllAscendedItems, [](auto& treasure) { return treasure->size.y < 2; }); // the tallest
    for (auto& zone : registry.MapEventsByZone)
        for (auto& event : zone.mapEventAssets) {
            EventRun::OpenEvent(*event);
            Run(0.1f);
            auto backpack = Find("Items/Open").GetRect()->WorldBounds();
            for (auto* decision : PopupManager::Instance()->GetObject().GetAllInChildren<MapEventButton>())
                EXPECT_FALSE(backpack.Overlaps(decision->GetObject().GetRect()->WorldBounds())) << event->name;
            PopupManager::Instance()->CloseAllPopups(true);
        }
}

TEST_F(MapEventsTest, AMistakeInOneDecisionLeavesTheOthers) {
    EnterMap();
    std::shared_ptr<const Definition> event;
    // The action under "grow" has nothing but its type. "leave" has no actions at all and just
    // closes the event.
    reflection::Resolve(Json::parse(R"({"type": "MapEventAsset", "DesicionID": ["grow", "leave"],
                                        "ActionList": [[{"type": "MapEventActionGiveMaxHP"}], []]})"),
                        Definition::Type(), event);
    EventRun::OpenEvent(dynamic_cast<const MapEventAsset&>(*event));
    // Exactly one error is reported, and the event opens all the same. Its second decision has to
    // work as if the first were in order.
    EXPECT_EQ(TakeErrors().size(), 1u);
    auto& popup = dynamic_cast<EventPopup&>(*PopupManager::Instance()->CurrentActivePopup());
    ButtonOf(*Decisions(popup).at(1)).Click();
    Run(1);
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
}

TEST_F(MapEventsTest, HealsForGoldAndTellsThePriceBefore) {
    EnterMap();
    // No healing can be -1, so this value would show that nobody was told.
    float heard = -1;
    QuestEvents quests;
    quests.OnHealed.Add(&quests, [&](float healed) { heard = healed; });
    auto& stats = Hero().baseStats;
    // A bowl heals 40 percent of the maximum, rounded to a whole number.
    float most = stats.MaxHP(), bowl = float(Round(most * 0.4f));
    Hero().Gold = 30;
    // Five are missing, fewer than a bowl holds. Life stops at the maximum, and listeners hear of
    // the 5 that were really healed. The price of 25 is still paid in full and leaves 5 of the 30
    // gold.
    stats.CurrentHP = most - 5;

    auto& soup = Open("PotOfSoup");
    EXPECT_EQ(Note(soup, 0), "Heal " + NumberText(bowl) + " HP (25 gold)");
    Run(0.5f);
    // The language changes while the popup is open, and its note has to follow without being
    // opened again. The texts further down need the first language back.
    Texts::SetLocale(1);
    EXPECT_EQ(Note(soup, 0), "Curar " + NumberText(bowl) + " de vida (25 de oro)");
    Texts::SetLocale(0);
    Tap("Decisions/DecisionHoney");
    Gone("EventPopup");
    EXPECT_EQ(stats.CurrentHP, most);
    EXPECT_EQ(heard, 5);
    EXPECT_EQ(Hero().Gold, 5);

    EXPECT_FALSE(ButtonOf(*Decisions(Open("PotOfSoup"))[1]).IsInteractable())
        << "with all its life and too little gold";
    Run(0.5f);
    // A decision that can't be taken still answers a tap and tells the reason. Full life is named
    // here, although the gold is short as well.
    Tap("Decisions/Decision#1");
    Wait("\"You have all your HP.\"");
}

TEST_F(MapEventsTest, TellWhatADecisionBrings) {
    EnterMap();
    EXPECT_EQ(Note(Open("Rumble"), 1), "Stone: 3 to 5  ·  Lose 2 max HP");
    EXPECT_EQ(Note(Open("CuckoosNest"), 1), "A treasure  ·  Take a new curse");
    EXPECT_EQ(Note(Open("MatchStack"), 0), "Wood: 3 to 5");
    EXPECT_EQ(Note(Open("TollSnail"), 1), "A fight");
    EXPECT_EQ(Note(Open("SleepingGuard"), 1), "A hard fight");
    // Losing 5 of 5 leaves nothing, so the note warns. With 6 one point remains and the warning
    // has to go.
    Hero().baseStats.CurrentHP = 5;
    EXPECT_THAT(Note(Open("Rumble"), 0), testing::StartsWith("Lose 5 HP: you would fall  ·"));
    Hero().baseStats.CurrentHP = 6;
    EXPECT_THAT(Note(Open("Rumble"), 0), testing::StartsWith("Lose 5 HP  ·"));

    Hero().Gold = 100;
    EXPECT_TRUE(ButtonOf(*Decisions(Open("HingeSmith"))[0]).IsInteractable());
    // Both grids are emptied, because a card in the backpack could be upgraded too. The gold is
    // still there, so it can't be the reason.
    for (auto& grid : {Hero().currentInventory, Hero().currentBackpack}) grid->Init({3, 3}, {});
    EXPECT_FALSE(ButtonOf(*Decisions(Open("HingeSmith"))[0]).IsInteractable()) << "with nothing to upgrade";

    Hero().AddPerk(AssetDataManager::Instance()->AllPerksByID().at(639816), false); // greedy
    Hero().Gold = 0;
    auto& letter = Open("OldLetter");
    float gold = 0, extra = 0;
    // With this perk the note names the plain sum and the extra apart. sscanf returns 2 when it
    // has read both numbers, and the hero must receive their sum.
    EXPECT_EQ(std::sscanf(Note(letter, 1).c_str(), "+%f (+%f) gold", &gold, &extra), 2);
    ButtonOf(*Decisions(letter)[1]).Click();
    EXPECT_EQ(Hero().Gold, gold + extra);
}

TEST_F(MapEventsTest, NobodyHasMoreLifeThanHeCanHave) {
    EnterMap();
    auto& stats = Hero().baseStats;
    float most = stats.MaxHP();
    stats.CurrentHP = most;
    // At full life a maximum that falls by 2 has to take the current life down with it.
    ButtonOf(*Decisions(Open("Rumble"))[1]).Click();
    EXPECT_EQ(stats.MaxHP(), most - 2);
    EXPECT_EQ(stats.CurrentHP, most - 2);
    stats.CurrentHP = 7;
    ButtonOf(*Decisions(Open("Rumble"))[1]).Click();
    EXPECT_EQ(stats.CurrentHP, 7) << "only what is too much";
}

// Ten gold, then twenty, then thirty; after three tries the man is tired. Caught once, he plays fair.
TEST_F(MapEventsTest, PlaysForEverHigherStakes) {
    EnterMap();
    std::set<std::string> met;
    // The seed of the tile decides how a try ends. Thirty seeds are enough for all the outcomes to
    // turn up, which the last check needs.
    for (int seed = 0; seed < 30; seed++) {
        // The tries so far and whether the man was caught are kept here. Without clearing it the
        // next seed would begin with a tired man.
        Hero().EventsMetadata.Clear();
        Tile().SetSeed(seed);
        bool caught = false;
        for (int tries = 1; tries <= 3; tries++) {
            // Exactly the stake of this try, so that paying it leaves 0 and a wrong price shows.
            Hero().Gold = float(10 * tries);
            auto& game = Open("CupGame");
            EXPECT_EQ(Note(game, 0),
                      "Pay " + std::to_string(10 * tries) + " gold" + (caught ? ", hands on the table" : ""));
            ButtonOf(*Decisions(game)[0]).Click();
            EXPECT_EQ(Hero().Gold, 0);
            auto& outcome = dynamic_cast<EventPopup&>(*PopupManager::Instance()->CurrentActivePopup());
            auto& name = outcome.eventData.eventName;
            met.insert(name);
            // A loss has two forms. Before he is caught and before the third try it must not be
            // "CupSorry". Once caught, or on the third try, it must not be "CupFail".
            EXPECT_NE(name, caught || tries == 3 ? "CupFail" : "CupSorry");
            EXPECT_FALSE(tries == 3 && name == "CupCaught");
            if (name == "CupWin") {
                ButtonOf(*Decisions(outcome)[0]).Click();
                // A win pays three times the stake: 10 paid in the first try bring 30, and 30 in
                // the third bring 90.
                EXPECT_EQ(Hero().Gold, float(30 * tries));
            }
            caught = caught || name == "CupCaught";
            PopupManager::Instance()->CloseAllPopups(true);
            Run(0.02f);
        }
    }
    // A set keeps its names sorted, so they are listed by the alphabet and not in the order they
    // were met.
    EXPECT_THAT(met, testing::ElementsAre("CupCaught", "CupFail", "CupSorry", "CupTired", "CupWin"));
}

TEST_F(MapEventsTest, OfSeveralResultsOneIsSeenAfterTheOther) {
    EnterMap();
    Open("SneakOk"); // brings a card and gold
    Run(1);
    Tap("Decisions/DecisionHoney");
    for (int shown = 0; shown < 2; shown++) {
        Run(1);
        auto all = PopupManager::Instance()->AllActivePopups();
        // Both results may be open at the same time, but one of them has to stay hidden until the
        // other is done with.
        EXPECT_EQ(std::ranges::count_if(all, [](auto* popup) { return popup->GetObject().IsActive(); }), 1);
        Tap("\"Continue\"");
    }
    Gone("RewardPopup");
}

TEST_F(MapEventsTest, GoesOnAfterARestartWhereItWas) {
    EnterMap();
    Open("TwistedGift");
    Run(0.5f);
    // The title of the offered perk is kept to show that the restart brings back the same gift and
    // doesn't draw a new one.
    auto gift = Find("Offer/Place/PerkView/Title").Get<Label>()->text;
    Kill();
    EnterMap();
    // Nobody opens the event this time. Entering the map has to bring it back by itself.
    EXPECT_EQ(Find("Offer/Place/PerkView/Title").Get<Label>()->text, gift);
    PopupManager::Instance()->CloseAllPopups(true);
    Run(0.2f);

    // The decision is made: what it has led to comes back, not the question.
    Open("TallMirror");
    Run(0.5f);
    Tap("Decisions/DecisionHoney");
    Wait("EncounterPopup");
    Kill();
    EnterMap();
    Wait("EncounterPopup");
    // The way out is hidden, or a restart would be a means to escape from a fight already chosen.
    EXPECT_FALSE(Find("EncounterPopup/Panel/Content/Buttons/Leave").IsActive());
    EXPECT_EQ(Record().CompletedEvents.back().eventName, "TallMirror");
    auto& reflection = *Game().EncounterData->EnemyBrainInstance[0];
    // The reflection has half of the hero's base maximum, rounded. It is compared with the base
    // value and not with MaxHP().
    EXPECT_EQ(reflection.baseStats->BaseMaxHp, float(Round(Hero().baseStats.BaseMaxHp * 0.5f)));
    EXPECT_EQ(reflection.playerState->playerClass, "WARRIOR");
    EXPECT_TRUE(reflection.baseStats->HasPerk(2109)); // it fades, or two good shields would never be done

    Hero().baseStats.CurrentHP = 1;
    auto weakest = MapEventActionFightClone::Find(reflection.enemyID)->MakeEncounter(1, "");
    EXPECT_EQ(weakest->EnemyBrainInstance[0]->baseStats->CurrentHP, 1); // without any it could never be beaten
}

TEST_F(MapEventsTest, NobodyDisarmsHisReflectionByLayingHisWeaponsAside) {
    EnterMap();
    // Puts an empty grid of the usual size in the place of the hero's fighting cards.
    auto disarm = [] { Hero().currentInventory->Init(PlayerState::inventorySize, {}); };
    // Makes a fresh reflection of the hero as he is now and counts the cards in it that can do
    // damage.
    auto blows = [] {
        auto encounter = MapEventActionFightClone::Find("doppelganger_derav")->MakeEncounter(1, "");
        auto& cards = encounter->EnemyBrainInstance[0]->playerState->currentInventory->itemData;
        return std::ranges::count_if(cards, [](auto& card) { return card.itemInfo->OffenceScore() > 0; });
    };
    auto armed = blows();
    EXPECT_GT(armed, 0);
    disarm();
    EXPECT_GT(blows(), 0);
    constexpr int jarLid = 214;
    Hero().AddItem(*ItemManager::GetClone(jarLid), {0, 0}, true);
    // One card that isn't a weapon is a case of its own: the grid isn't empty, and the reflection
    // still has to be able to hit.
    EXPECT_GT(blows(), 0);
    EXPECT_EQ(Hero().currentInventory->itemData.size(), 1u) << "it's the reflection's cards that change";
}

// Also after an upgrade and a restart.
TEST_F(MapEventsTest, TheTrunkBuysWhatWasFoundAndNothingThatWasGiven) {
    for (auto kind : {RunKind::Story, RunKind::Custom, RunKind::Daily}) {
        SCOPED_TRACE(int(kind));
        StartGame();
        auto hero = NewHero();
        hero->SetKind(kind);
        ::Run::Start(hero, ZoneManager::Instance()->DefaultZone());
        Wait("MapV2/Hud");
        auto& cards = *Hero().currentInventory;
        // The place of the first card he sets out with that has an upgrade. The search result is
        // used directly, so the hero must start with at least one such card.
        vec2 given = std::ranges::find_if(cards.itemData, [](auto& card) { return !!card.itemInfo->Upgrade; })->slot;
        // The loop runs over a copy, because RemoveItem changes the list itself.
        for (auto& card : std::vector(cards.itemData)) // one is enough
            if (card.slot != given) cards.RemoveItem(card.slot);
        // The upgraded card takes the same cells and must still count as given, although it is
        // another card now.
        Hero().UpgradeItem(cards, given, PlayerState::UpgradeGoes::ToSameCells);
        Hero().AddItem(*cards.itemData[0].itemInfo, false, false); // found, and just like the one that was given
        Hero().Gold = 0;
        // Saved explicitly, so that the card's origin has to survive being written and read again.
        Game().SavePlayerState();
        Kill();

        StartGame();
        // Other heroes may be saved from the rounds before, so the run to continue is found by the
        // hero's id.
        for (auto* saved : Account().HeroesUnderWay())
            if ((*saved)->id == hero->id) ::Run::Continue(*saved);
        Wait("MapV2/Hud");
        Run(1.5f);
        Open("HungryTrunk");
        Run(1);
        // The first card is the one that was given and the second its found twin. They differ in
        // nothing but where they came from, so the trunk can't go by the kind of card.
        Drag("Own/Items/Grid/Item#1", "Place/Sell");
        Wait("\"You set out with this card. Nobody buys it.\"");
        EXPECT_EQ(Hero().Gold, 0);
        Drag("Own/Items/Grid/Item#2", "Place/Sell");
        Run(0.5f);
        Tap("ConfirmSellItemPopup/Panel/Content/Yes");
        Run(0.5f);
        EXPECT_GT(Hero().Gold, 0);
        EXPECT_EQ(Hero().currentInventory->itemData.size(), 1u);
        Quit();
    }
}

// In a land whose foes have no use for their energies.
TEST_F(MapEventsTest, AReflectionHitsAsItsPreviewTells) {
    EnterMap();
    Account().TownHallUpgrades.PurchasedUpgrades = {38614};
    Open("TallMirror");
    Run(0.5f);
    Tap("Decisions/DecisionHoney");
    Wait("EncounterPopup");
    Run(1);
    // The damage of each action, card by card in the order of the rows, so that two grids can be
    // compared number by number.
    auto damage = [](const BackpackInventory& grid) {
        std::vector<float> hits;
        for (auto* card : grid.ItemsByRow())
            for (auto& action : card->itemInfo->currentStats.actions) hits.push_back(action.Damage());
        return hits;
    };
    auto shown = damage(*Find("EncounterPopup").GetInChildren<BackpackInventory>(true));
    // Two empty lists would be equal as well, and the comparison at the end would prove nothing.
    EXPECT_FALSE(shown.empty());
    Tap("EncounterPopup/Panel/Content/Buttons/Fight");
    // The manager exists before its enemy does, so both have to be waited for.
    WaitFor([] { return BattleManager::Instance() && BattleManager::Instance()->Enemy(); });
    EXPECT_EQ(damage(*BattleManager::Instance()->Enemy()->inventory), shown);
}

TEST_F(MapEventsTest, WhoFallsGetsUpBeforeAnythingElse) {
    EnterMap();
    Hero().baseStats.CurrentHP = 1;
    // The last point of life is lost and a perk is offered by the same decision. The perk has to
    // wait behind the question whether the hero gets up.
    ButtonOf(*Decisions(Open("LostLittleOne"))[1]).Click(); // hurts, and offers a perk
    Run(0.1f);
    EXPECT_EQ(PopupManager::Instance()->CurrentActivePopup()->GetObject().name, "ResurrectPopup");
    Kill();
    EnterMap();
    // The same order has to come back from the saved game.
    EXPECT_EQ(PopupManager::Instance()->CurrentActivePopup()->GetObject().name, "ResurrectPopup");
    Tap("ResurrectPopup/Panel/Content/Yes");
    // The perk isn't lost over the fall: it is offered once the hero is up again.
    Wait("PickPerkPopup");
    EXPECT_GT(Hero().baseStats.CurrentHP, 0);
}

TEST_F(MapEventsTest, AFightBringsWhatWasPromised) {
    EnterMap();
    Open("HungryTrio");
    Run(0.5f);
    Tap("Decisions/Decision");
    Wait("EncounterPopup");
    Run(0.5f);
    Tap("Buttons/Fight");
    WaitFor([] { return BattleManager::Instance() && BattlePlayerTest::Hero().isCurrentTurn; });
    // One point of life each makes the fight short. The limit of ten turns keeps the loop from
    // running forever if nobody falls.
    for (auto* enemy : Scenes::FindAll<Enemy>()) enemy->currentStats->CurrentHP = 1;
    for (int turn = 0; turn < 10 && !IsOver(); turn++) PlayTurn();
    Wait("VictoryPopup", 20);
    Run(2.5f);
    Tap("VictoryPopup/Panel/Content/Continue");
    // After the victory the story goes on in an event of its own, which brings the reward and is
    // recorded under its own name.
    Wait("EventPopup", 20);
    Run(1);
    EXPECT_EQ(Find("EventPopup/Panel/Ribbon/Title").Get<Label>()->text, "Lunch Is Served");
    Tap("Decisions/DecisionHoney");
    Wait("RewardPopup");
    EXPECT_EQ(Record().CompletedEvents.back().eventName, "TrioLoot");
}

TEST_F(MapEventsTest, WhoeverWasFedComesBack) {
    EnterMap();
    EventTileValidator rules;
    WeightedEventTile again{Definitions::Find<MapEventAsset>("MapEvents/Story/FullTrio"), 1};
    // Takes one decision with enough gold for it and closes whatever it opens, so that just the
    // record of it remains.
    auto decide = [&](size_t decision) {
        Hero().Gold = 100;
        ButtonOf(*Decisions(Open("HungryTrio")).at(decision)).Click();
        Run(0.5f);
        PopupManager::Instance()->CloseAllPopups(true);
        Run(0.5f);
    };
    EXPECT_FALSE(rules.IsAValidInstance(again));
    decide(0);
    EXPECT_TRUE(rules.IsAValidInstance(again));
    // Forgets the first decision. Otherwise the trio would still count as fed and the second one
    // couldn't be judged.
    Record().CompletedEvents.clear();
    decide(1); // who was pushed aside does not
    EXPECT_FALSE(rules.IsAValidInstance(again));
}

// A condition as data files write it, and whether it holds.
TEST_F(MapEventsTest, AppearsOnlyWhenItsConditionsHold) {
    EnterMap();
    // The caller's text closes the quotes of the type itself, so that it can add fields behind it:
    // X", "n": 3 becomes {"type": "X", "n": 3}. A bare type still needs its closing quote.
    auto holds = [](const std::string& condition) {
        Shared<Condition> requirement;
        ReadValue(Json::parse("{\"type\": \"" + condition + "}"), requirement);
        return requirement->IsMet();
    };
    auto& hero = Hero();
    EXPECT_FALSE(holds("MapEventHasLessThanMaxHPRequirement\""));
    hero.baseStats.CurrentHP--;
    EXPECT_TRUE(holds("MapEventHasLessThanMaxHPRequirement\""));

    // Of each kind there are weaker and stronger curses.
    std::map<ModifierType, std::vector<Shared<Modifier>>> kinds;
    for (auto& curse : AssetDataManager::Instance()->AllModifiers) kinds[curse->modifierType].push_back(curse);
    // Kinds with a single curse go, so that the weakest and the strongest of the kind used below
    // are two different ones.
    std::erase_if(kinds, [](auto& kind) { return kind.second.size() < 2; });
    auto& kind = kinds.begin()->second;
    std::sort(kind.begin(), kind.end(), [](auto& a, auto& b) { return a->rarity < b->rarity; });
    // Three curses of one kind, the weakest once and the strongest twice. Three are enough for 3
    // but not for 4, and just one of them can still grow, so 1 holds and 2 doesn't.
    hero.AllModifiers = {kind.front(), kind.back(), kind.back()};
    EXPECT_TRUE(holds("MapEventHasEnoughModifiersRequirement\", \"modifiersRequired\": 3"));
    EXPECT_FALSE(holds("MapEventHasEnoughModifiersRequirement\", \"modifiersRequired\": 4"));
    EXPECT_TRUE(holds("MapEventHasEnoughNotMaxLevelModifiersRequirement\", \"notMaxRarityModifiersRequired\": 1"));
    EXPECT_FALSE(holds("MapEventHasEnoughNotMaxLevelModifiersRequirement\", \"notMaxRarityModifiersRequired\": 2"));
    EXPECT_TRUE(holds("MapEventCanGetNewNotRepeatedModifiersRequirement\", \"newNotRepeatingModifiersCount\": 1"));
    // Whoever has all the curses there are can't get a new one.
    hero.AllModifiers = AssetDataManager::Instance()->AllModifiers;
    EXPECT_FALSE(holds("MapEventCanGetNewNotRepeatedModifiersRequirement\", \"newNotRepeatingModifiersCount\": 1"));

    EXPECT_TRUE(holds("MapEventNotEnoughPerksRequirement\""));
    EXPECT_FALSE(holds("MapEventMinTowerLevelRequirement\", \"minTowerLevelRequirement\": 0")) << "on no tower";
    EXPECT_TRUE(holds("MapEventHasEnoughUpgradeableItemsRequirement\", \"upgradeableItemsRequired\": 1"));
    hero.currentInventory->Init({3, 2}, {});
    EXPECT_FALSE(holds("MapEventHasEnoughUpgradeableItemsRequirement\", \"upgradeableItemsRequired\": 1"));

    EXPECT_TRUE(holds("MapEventOnlyOnePetRequirement\""));
    // The hurt pet is carried as a card, and that alone has to count as having one.
    hero.AddItem(*AssetDataManager::Instance()->AllPetsByID().at("bat")->petItemHurt, {0, 0}, false);
    EXPECT_FALSE(holds("MapEventOnlyOnePetRequirement\""));
    // isNot turns the answer round: it holds as long as the bat is not tamed.
    EXPECT_TRUE(holds("PetTamed\", \"isNot\": true, \"pet\": \"Pets/bat\""));
    Account().PetsState.AllUnlockedPetsIDs = {"bat"};
    EXPECT_FALSE(holds("PetTamed\", \"isNot\": true, \"pet\": \"Pets/bat\""));
    // Cleared first, so that the next answer can come from the upgrade and not from the list of
    // pets.
    Account().PetsState.AllUnlockedPetsIDs.clear();
    Account().TownHallUpgrades.PurchasedUpgrades.push_back(32964); // the stable, which the bat comes with
    EXPECT_FALSE(holds("PetTamed\", \"isNot\": true, \"pet\": \"Pets/bat\""));
    // The cat shows that the upgrade stands for the bat and not for pets in general.
    EXPECT_TRUE(holds("PetTamed\", \"isNot\": true, \"pet\": \"Pets/cat\""));
}

} // namespace
