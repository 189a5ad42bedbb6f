/*
 * Drives whole battles through a BattleManager and checks turn order, focus, outcomes, revival,
 * the hand and the planner. A test builds a battle with the fixture, calls Begin, then moves it on
 * either by ending turns directly or by letting game time run, and reads the result from the hero,
 * the foes and the outcome. Begin has to come before turns are ended, since it gives the first
 * turn. Some effects come only with time, so the place of a Run between two checks matters.
 * AutomaticBattle plays fights without frames and serves as the yardstick for the others.
 */
#include "battle/flow/battle_manager.h"

#include "battle/battle_fixture.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/enemy_strength.h"
#include "battle/combatants/player.h"
#include "battle/combatants/turn_planner.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/battle_events.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/frame.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"

namespace {

using BattleManagerTest = BattleTest;

// Goes through the ordinary damage path, so a death caused here raises the same events as one in
// play. The third argument is the piercing flag, off here; 500 is far more than the health of
// those it is used on.
void Hurt(Character& character, float damage) {
    character.CalculateAndApplyDamage(damage, Element::normal, false, true, false);
}

} // namespace

TEST_F(BattleManagerTest, DropsTheShieldsOfASideWhenItActsAfterTheOther) {
    SetUpBattle({"MossSnail"});
    // Both shields are set before Begin, so the start of the battle and the first turn are part of
    // what is checked.
    Hero().currentStats->CurrentShield = Foe(0).currentStats->CurrentShield = 5;
    Battle().Begin();
    EXPECT_TRUE(Hero().isCurrentTurn);
    EXPECT_EQ(Hero().currentStats->CurrentShield, 5) << "from the set-up: it outlives the first turn";
    Hero().EndTurn();
    EXPECT_TRUE(Foe(0).isCurrentTurn);
    // A shield falls when its owner's side starts a turn after the other side has acted. The foe
    // loses its 5 here, while the hero, who opened the battle, keeps his until his second turn.
    EXPECT_EQ(Foe(0).currentStats->CurrentShield, 0);
    EXPECT_EQ(Hero().currentStats->CurrentShield, 5);
    Foe(0).EndTurn();
    EXPECT_TRUE(Hero().isCurrentTurn);
    EXPECT_EQ(Hero().currentStats->CurrentShield, 0);
}

TEST_F(BattleManagerTest, TiresEverybodyInLongArenaFights) {
    auto hero = MakeHero();
    // The flag belongs to the state the battle is built from, so it is set before SetUpBattle.
    hero->isArena = true;
    SetUpBattle(hero, Meet({"GnomeKing"}));
    Battle().Begin();
    // Gives 0 when there is no fatigue, so the rounds before it sets in compare like the others.
    auto fatigue = [](Character& who) {
        for (auto& status : who.currentStats->statusEffects)
            if (status->StatusType() == StatusType::Fatigue) return status->Duration;
        return 0;
    };
    // One value for each round, read at its start: nothing for three rounds, 3 in the fourth and
    // fifth, 6 in the sixth. Both sides must carry the same amount.
    for (int expected : {0, 0, 0, 3, 3, 6}) {
        EXPECT_EQ(fatigue(Hero()), expected) << "round " << Battle().roundCount;
        EXPECT_EQ(fatigue(Foe(0)), expected) << "round " << Battle().roundCount;
        // Refilled in each round, so that the blows of the foe and the fatigue don't add up and
        // end the fight before the sixth reading.
        Hero().currentStats->CurrentHP = 50;
        Hero().EndTurn();
        Foe(0).EndTurn();
    }
}

TEST_F(BattleManagerTest, LetsANewEnemyActAfterTheOneWhoCalledIt) {
    SetUpBattle({"MossSnail", "PantryAnt"});
    Battle().Begin();
    Hero().EndTurn();
    ASSERT_TRUE(Foe(0).isCurrentTurn);
    auto aphid = EnemyAIBase::CreateInstance(*Definitions::Find<EnemyAIBase>("Enemies/Aphid"), {});
    // The call comes in the middle of the first foe's turn. The order must then be snail, aphid,
    // ant, hero: the newcomer goes right behind the one who called it and not to the end of the
    // line.
    auto* called = Battle().enemyBattleManager->SpawnExtraEnemy(aphid, {&Hero()}, true);
    Foe(0).EndTurn();
    EXPECT_TRUE(called->isCurrentTurn);
    called->EndTurn();
    EXPECT_TRUE(Foe(1).isCurrentTurn);
    Foe(1).EndTurn();
    EXPECT_TRUE(Hero().isCurrentTurn);
}

TEST_F(BattleManagerTest, MovesTheFocusFromTheDeadWhoeverDiedLast) {
    SetUpBattle({"MossSnail", "PantryAnt", "Earwig"});
    Battle().Begin();
    ASSERT_EQ(Battle().Enemy(), &Foe(0));
    // The focus is on Foe(0), and its death alone could pass the focus to Foe(1). That one dies
    // before any time runs, so the choice has to skip both and reach Foe(2).
    Hurt(Foe(0), 500);
    Hurt(Foe(1), 500);
    Run(0.1f);
    EXPECT_EQ(Battle().Enemy(), &Foe(2));
    // The hero keeps a target of his own, which must follow the focus of the battle, or he would
    // strike at a dead enemy.
    EXPECT_EQ(Hero().Target, &Foe(2));
    Battle().enemyBattleManager->FocusEnemy(&Foe(0));
    EXPECT_EQ(Battle().Enemy(), &Foe(2)) << "the dead can't be chosen";
}

TEST_F(BattleManagerTest, LetsThreeEnemiesLiveAtOnce) {
    SetUpBattle({"MossSnail", "PantryAnt", "Earwig"});
    Battle().Begin();
    auto another = [&] {
        auto copy = EnemyAIBase::CreateInstance(*Definitions::Find<EnemyAIBase>("Enemies/Aphid"), {});
        return Battle().enemyBattleManager->SpawnExtraEnemy(copy, {&Hero()}, false);
    };
    // A full side gives back a null pointer instead of an enemy, so callers have to check the
    // result.
    EXPECT_FALSE(another());
    // The limit counts the living and not the entries: with Foe(1) dead, two are left and one
    // place is open.
    Hurt(Foe(1), 500);
    auto* aphid = another();
    ASSERT_TRUE(aphid) << "the place of a dead one is free";
    EXPECT_EQ(Hero().targets.back(), aphid);
    // Foe(0) and Foe(2) are the living companions of the newcomer; the dead Foe(1) must not be
    // counted as a third.
    EXPECT_EQ(aphid->Allies.size(), 2u);
}

TEST_F(BattleManagerTest, IsWonWhenAllEnemiesAreDeadAndTheHeroLives) {
    SetUpBattle({"MossSnail"});
    Battle().Begin();
    Hurt(Foe(0), 500);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::None) << "a power-up may bring somebody back";
    // The win is settled as time runs and not within the deadly blow, so the outcome has to be
    // read again after this step.
    Run(0.1f);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::Won);
}

TEST_F(BattleManagerTest, WaitsForTheDecisionAboutADeadHero) {
    SetUpBattle({"MossSnail"});
    Battle().Begin();
    Hurt(Hero(), 500);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::None);
    // Stands for a press of the end-turn button after the death. It must not hand the turn to the
    // foe while the decision is open.
    Hero().EndTurnCallback();
    Run(1);
    EXPECT_FALSE(Foe(0).isCurrentTurn) << "nobody fights on meanwhile";
    Run(2); // there is no dialog, and so no other chance
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::Lost);
}

TEST_F(BattleManagerTest, GoesOnAfterARevivalAsIfEverybodyBegan) {
    // This perk brings its owner back once. It is put into the state before SetUpBattle, so the
    // hero enters the battle with it.
    auto& guardian = AssetDataManager::Instance()->AllPerksByID().at(370580);
    auto hero = MakeHero({knife, sugarCube});
    hero->baseStats.allCurrentPerks = {guardian};
    SetUpBattle(hero, Meet({"MossSnail"}));
    auto& snail = Foe(0);
    Battle().Begin();
    auto* drink = Hero().inventory->Items().at(1);
    // Two different energies are used: the first is kept to be touched after the death, the second
    // is sent to the drink.
    auto* token = Hero().hand->energies.at(0);
    drink->AddEnergy(Hero().hand->energies.at(1), true); // still on its way when the blow falls that ends the hero
    ASSERT_EQ(drink->persistanData().inQueueCount, 1);

    Hurt(Hero(), 500);
    PointerEvent touch;
    token->OnPointerDown(touch);
    EXPECT_FALSE(token->Grabbed) << "nobody plays for the dead";
    EXPECT_FALSE(Hero().isCurrentTurn);
    Run(3);
    ASSERT_TRUE(Hero().IsAlive());
    // The perk gives back the full health, unlike the revival from the popup, which gives a set
    // share.
    EXPECT_EQ(Hero().currentStats->CurrentHP, Hero().currentStats->MaxHP());
    EXPECT_TRUE(Hero().isCurrentTurn);
    EXPECT_FALSE(snail.isCurrentTurn);
    // An energy still in flight must be withdrawn completely. The queue, the uses and the filled
    // share of the first slot all go back to zero, or the card would begin the new turn partly
    // paid.
    EXPECT_EQ(drink->persistanData().inQueueCount, 0) << "it was never drunk";
    EXPECT_EQ(drink->persistanData().currentUses, 0);
    EXPECT_EQ(drink->currentCost[0]->percent, 0);
    EXPECT_EQ(Hero().hand->cardsInHand(), Hero().currentStats->EnergyDraw());
    // Death takes the hero out of the snail's targets, so the revival has to put him back, and
    // exactly once: a second entry would fail this comparison.
    EXPECT_EQ(snail.targets, std::vector<Character*>{&Hero()});

    Hurt(Hero(), 500); // the angel comes once
    Run(3);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::Lost);
}

TEST_F(BattleManagerTest, TakesEnergiesOutOfTheFingersAtTheEndOfTheTurn) {
    SetUpBattle({"MossSnail"});
    Battle().Begin();
    // Grabs add one and releases take one away, so 0 means that each grab has been matched by a
    // release.
    int grabbed = 0;
    BattleEvents::Instance()->OnEnergyGrabbed.Add(&Battle(), [&](Energy*) { grabbed++; });
    BattleEvents::Instance()->OnEnergyReleased.Add(&Battle(), [&](Energy*) { grabbed--; });
    Hero().hand->energies.at(0)->ForcePointerDown();
    ASSERT_EQ(grabbed, 1);
    // The energy is still held here. Ending the turn must raise the release event by itself, as no
    // finger is lifted.
    Hero().EndTurn();
    EXPECT_EQ(grabbed, 0) << "or the buttons stay blocked";

    PointerEvent touch;
    auto* token = Hero().hand->energies.at(0);
    token->OnPointerDown(touch);
    EXPECT_EQ(grabbed, 0) << "it is for the next turn";
    Foe(0).EndTurn();
    // Goes over a copy, because stealing changes the hand's own list while the loop is running.
    for (auto* each : std::vector(Hero().hand->energies)) {
        each->OnPointerDown(touch);
        // The theft falls between touch and lift. Which token goes is up to StealEnergy, so the
        // same is done with each one in the hand, and the count must balance whether or not the
        // held one was taken.
        Foe(0).StealEnergy(Hero().hand.Get());
        each->OnPointerUp(touch);
    }
    EXPECT_EQ(grabbed, 0) << "stolen from the finger";
    Hurt(Hero(), 500);
}

TEST_F(BattleManagerTest, GoesOnWhenTheLastEnemyRisesAgain) {
    SetUpBattle({"CandleStub"});
    Battle().Begin();
    // Nine rounds with the health refilled each time. A round has at most 400 steps of 0.1, which
    // is 40 of game time, to come back to the hero; a battle stuck between a death and a rising
    // fails there instead of hanging.
    for (int round = 1; round < 10; round++) {
        Hero().currentStats->CurrentHP = 50;
        Hero().EndTurn();
        for (int i = 0; i < 400 && !Hero().isCurrentTurn; i++) Run(0.1f, 0.1f);
        ASSERT_TRUE(Hero().isCurrentTurn) << "round " << round;
    }
    // The battle began with one enemy, so more than two entries show that others really joined it
    // and the rounds weren't simply quiet.
    EXPECT_GT(Battle().enemyBattleManager->Enemies.size(), 2u);
}

TEST_F(BattleManagerTest, ChampionsGetNoOtherChance) {
    auto hero = MakeHero();
    hero->isChampion = true;
    SetUpBattle(hero, Meet({"MossSnail"}));
    Battle().Begin();
    // No time runs between this blow and the check: for a champion the loss is settled at once,
    // whereas another hero first waits for a decision.
    Hurt(Hero(), 500);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::Lost);
}

// One fight is played three ways: without frames, with 60 frames a second and with 10. Outcome,
// rounds and remaining health must be equal, so nothing in a battle may depend on how time is cut
// into frames.
TEST_F(BattleManagerTest, EndsTheSameWayAtAnySpeed) {
    // Each fight gets a hero of its own, so that what one battle does to the state can't reach the
    // next.
    auto makeHero = [&] {
        auto hero = MakeHero();
        hero->baseStats.allCurrentPerks = {Definitions::Find<Perk>("Perks/PocketPin")}; // strikes a moment later
        return hero;
    };
    auto play = [&](float frame) {
        // Begins the random numbers anew with the 7 that is also given to AutomaticBattle. Without
        // it the second call would go on from where the first had stopped.
        SeedManager::Instance()->RunRandom = SeededRandom(7);
        SetUpBattle(makeHero(), Meet({"Earwig", "Thistlebur"}, 7));
        Hero().autoAttack = true;
        Battle().Begin();
        for (int i = 0; i < 100000 && Battle().GetOutcome() == BattleManager::Outcome::None; i++) Frame::Step(frame);
        // The values are copied into the tuple before the battle is destroyed below.
        auto result = std::tuple(Battle().GetOutcome(), Battle().roundCount, Hero().currentStats->CurrentHP);
        Battle().GetObject().Parent()->Destroy();
        // A frame of no length lets the destruction be carried out without moving the clock,
        // before another battle is set up.
        Frame::Step(0);
        return result;
    };
    auto fast = AutomaticBattle::Play(Meet({"Earwig", "Thistlebur"}, 7), makeHero(), 7);
    ASSERT_TRUE(fast.ended);
    auto expected =
        std::tuple(fast.won ? BattleManager::Outcome::Won : BattleManager::Outcome::Lost, fast.rounds, fast.healthLeft);
    EXPECT_EQ(play(1 / 60.f), expected);
    EXPECT_EQ(play(0.1f), expected);
}

// The foe gets a red energy for each card it uses and could pay for cards without end. Its turn
// has to stop on its own.
TEST_F(BattleManagerTest, EndsTheTurnOfWhoGetsBackWhatHeSpends) {
    SetUpBattle({"PantryAnt"});
    Battle().Begin();
    // With this much health the hero outlasts a very long turn, so that his turn coming back is
    // what ends the loop.
    Hero().currentStats->BaseMaxHp = Hero().currentStats->CurrentHP = 10000;
    struct : Referable {
        void GiveBack(Item* item) { used++, item->Host->hand->DrawExtra(EnergyType::RedEnergy, false); }
        int used = 0;
    } deck;
    // The struct has no name, so its method can only be reached through decltype of the variable.
    Foe(0).inventory->OnUseItem.Add(&deck, &decltype(deck)::GiveBack);
    Hero().EndTurn();
    for (int i = 0; i < 1000 && !Hero().isCurrentTurn; i++) Run(1, 0.1f);
    EXPECT_TRUE(Hero().isCurrentTurn);
    // More than 20 uses show that the refunds did keep the turn going, and that it wasn't over
    // after a few cards for lack of energy.
    EXPECT_GT(deck.used, 20);
}

TEST_F(BattleManagerTest, UsesACardAsOftenAsItIsPlanned) {
    auto hero = MakeHero();
    // The first number of each pair picks the card: 0, 0, 1 means the knife twice and then the
    // lid. A plan may name a card more than once, and each entry stands for one use.
    hero->currentInventory->OrderSlots = {{0, 0}, {0, 0}, {1, 0}};
    SetUpBattle(hero, Meet({"GnomeKing"}));
    Hero().hand->DiscardHand();
    // Three energies for three planned uses. White fits slots of other colours too, so the order
    // found below comes from the plan and not from the colours in the hand.
    for (int i = 0; i < 3; i++) Hero().hand->DrawExtra(EnergyType::WhiteEnergy, false);
    struct : Referable {
        void Note(Item* item) { used.push_back(item->itemInfo->ItemID); }
        std::vector<int> used;
    } turn;
    Hero().inventory->OnUseItem.Add(&turn, &decltype(turn)::Note);
    Hero().autoAttack = true;
    Battle().Begin();
    for (int i = 0; i < 1000 && Hero().isCurrentTurn; i++) Run(0.1f, 0.1f);
    EXPECT_EQ(turn.used, (std::vector{knife, knife, lid}));
}

TEST_F(BattleManagerTest, IsThoughtThroughByAnAttentivePlayer) {
    SetUpBattle({"PebbleToad"});
    Battle().Begin();
    // Leaves exactly one energy in the hand, so the planner has a single decision to make and the
    // foe's threat is known.
    auto setHand = [](Character& who, EnergyType energy) {
        who.hand->DiscardHand();
        who.hand->DrawExtra(energy, false);
    };
    setHand(Hero(), EnergyType::WhiteEnergy);
    auto choose = [&] { return TurnPlanner::Next(Hero()).item->itemInfo->ItemID; };

    setHand(Foe(0), EnergyType::GreenEnergy);
    EXPECT_EQ(choose(), knife) << "nothing is coming";
    setHand(Foe(0), EnergyType::RedEnergy);
    auto& smash = Foe(0).inventory->Items().at(0)->currentCost;
    // A slot is full at 1. With the first two paid, the red energy in the foe's hand is enough to
    // bring the big blow, which the lid should meet.
    smash[0]->percent = smash[1]->percent = 1;
    EXPECT_EQ(choose(), lid) << "the big blow is coming";
    // The threat is the same as before, but one health is less than the knife takes, so striking
    // first beats guarding.
    Foe(0).currentStats->CurrentHP = 1;
    EXPECT_EQ(choose(), knife) << "it can be finished before";
}

TEST_F(BattleManagerTest, CallsForHelpOnlyWhileThereIsRoom) {
    constexpr int fireflyJar = 141;
    SetUpBattle(MakeHero({knife, fireflyJar}), Meet({"GnomeKing"}));
    Battle().Begin();
    Hero().hand->DiscardHand();
    Hero().hand->DrawExtra(EnergyType::GreenEnergy, false);
    auto& stats = *Foe(0).currentStats;
    // A side holds three fighters, the hero among them. The jar is the choice with no friend and
    // with one; once two are there the planner must fall back to the knife, since the call would
    // bring nobody.
    for (auto* friends : {"first", "second"}) {
        EXPECT_EQ(TurnPlanner::Next(Hero()).item->itemInfo->ItemID, fireflyJar) << friends;
        // Each friend gets its own clone of the foe's stats, so the fighters share no health or
        // statuses.
        Hero().SpawnAlly(friends, friends, nullptr, std::make_shared<CharacterStats>(stats.Clone()),
                         ItemData::CreateInstance({3, 2}, {}), false);
    }
    EXPECT_EQ(TurnPlanner::Next(Hero()).item->itemInfo->ItemID, knife);
}

TEST_F(BattleManagerTest, LetsAFriendUseTheSkillOfItsClass) {
    auto encounter = Meet({"GnomeKing"});
    // The encounter carries the friend, so it has to be named before the battle is set up from it.
    encounter->ForcedAllyDefinition = Definitions::Find<AllyScriptable>("Allies/paladin_ally");
    SetUpBattle(MakeHero(), encounter);
    Battle().Begin();
    auto isBlessed = [&] {
        // The friend stands at index 1 of the allies.
        return std::ranges::any_of(Battle().Allies.at(1)->currentStats->statusEffects,
                                   [](auto& status) { return status->StatusType() == StatusType::PaladinBlessing; });
    };
    // Shows that the blessing isn't there from the start and so must come from a turn of the
    // friend.
    EXPECT_FALSE(isBlessed());
    for (int turn = 0; turn < 2; turn++) {
        Hero().EndTurn();
        for (int i = 0; i < 1000 && !Hero().isCurrentTurn; i++) Run(0.1f, 0.1f);
    }
    EXPECT_TRUE(isBlessed());
}

TEST_F(BattleManagerTest, EndsWhateverTheEnemy) {
    for (auto& enemy : Definitions::Folder<EnemyAIBase>("Enemies")) {
        // Who wins doesn't matter here, only that the fight comes to an end. Each enemy meets a
        // new hero and the same seed, so a failure can be repeated.
        auto result = AutomaticBattle::Play(Meet({enemy->name}), MakeHero(), 3);
        EXPECT_TRUE(result.ended) << enemy->name << " after " << result.rounds << " rounds, " << result.healthLeft
                                  << " : " << result.enemiesHealth;
    }
}

TEST_F(BattleManagerTest, StrengthensTheFoesOfChampionsEveryFifthTurn) {
    auto hero = MakeHero();
    hero->isChampion = true;
    SetUpBattle(hero, Meet({"GnomeKing"}));
    Battle().Begin();
    // Read at the start of rounds one to six. The stacks appear in the fifth and stay at 5 in the
    // sixth, as the next gain isn't due yet.
    for (int expected : {0, 0, 0, 0, 5, 5}) {
        auto& held = Foe(0).currentStats->statusEffects;
        // The list is empty in the early rounds, so it is asked before its first entry is touched.
        EXPECT_EQ(held.empty() ? 0 : held[0]->CurrentStacks, expected) << "round " << Battle().roundCount;
        Hero().EndTurn();
        Foe(0).EndTurn();
    }
}

// A curse may make enemies hard to hurt, never impossible, even for those who hit the least.
TEST_F(BattleManagerTest, EndsWhateverTheCurse) {
    // The state is made from the class data, as for a new run, and copied into an object that the
    // loops below can change.
    auto hero =
        PlayerState::CopyOf(*SaveManager::CreateStateData(*Definitions::Find<ClassScriptable>("ClassData/PALADIN")));
    // Either of these two is combined with each modifier in the folder, so a curse may also meet
    // itself, and each pair is tried on the enemies in turn.
    for (auto& other : {Definitions::Find<BattleModifier>("Modifiers/ENEMY_LIFE_STEAL_COMMON"),
                        Definitions::Find<BattleModifier>("Modifiers/ENEMY_NORMAL_RESISTANCE_RARE")})
        for (auto& curse : Definitions::Folder<BattleModifier>("Modifiers"))
            for (auto& enemy : Definitions::Folder<EnemyAIBase>("Enemies")) {
                if (enemy->name == "doppelganger_derav") continue; // made of the hero, in an event
                // Replaces the whole list, so curses don't pile up from fight to fight. It comes
                // before MeetOnRun, which is given the hero as well.
                hero->AllModifiers = {curse, other};
                EXPECT_TRUE(AutomaticBattle::Play(MeetOnRun(hero, {enemy->name}, 3), hero, 3).ended)
                    << enemy->name << " with " << curse->name << " and " << other->name;
            }
}
