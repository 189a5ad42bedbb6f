// Battles on the screen, in the running game.
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_test.h"
#include "core/seed_manager.h"
#include "engine/storage/preferences.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"

namespace {

class BattlePlayTest : public GameTest {
protected:
    // Also called by hand in a test that kills the game and starts again, so it has to build the
    // complete starting state itself.
    void SetUp() override {
        ASSERT_LT(StartGame(), 5);
        Game().saveManager->InitBaseState(NewHero());
        Game().SetupState(*Game().CurrentPlayerState());
    }

    static std::shared_ptr<EncounterData> Meet(const std::vector<std::string>& names, bool arena = false) {
        std::vector<Shared<EnemyAIBase>> enemies;
        for (auto& name : names) enemies.push_back(Definitions::Find<EnemyAIBase>("Enemies/" + name));
        return std::make_shared<EncounterData>(enemies, "RuinsEnviroment", arena, false, 5);
    }
    void Enter(std::shared_ptr<EncounterData> encounter) {
        // Seeded before the battle starts, so that its random numbers are the same on each entry
        // and match an automatic fight played with 5.
        SeedManager::Instance()->RunRandom = SeededRandom(5);
        Game().EncounterData = std::move(encounter);
        Game().StartBattle();
        // The battle appears only after the scene has changed, so this waits up to 200 steps of
        // 0.05, or 10 of game time.
        for (int i = 0; i < 200 && !BattleManager::Instance(); i++) Run(0.05f);
        ASSERT_TRUE(BattleManager::Instance());
    }
    static BattleManager& Battle() { return *BattleManager::Instance(); }
    static Player& Hero() { return *Battle().Player; }
    static bool Undecided() {
        // The instance is asked first, because Battle() dereferences it and there is none once the
        // scene has been left.
        return BattleManager::Instance() && Battle().GetOutcome() == BattleManager::Outcome::None;
    }

    // A card that asks for this colour, or takes all of them.
    static Item* CardFor(const Energy& energy) {
        auto colour = energy.energyData->EnergyType;
        for (auto* card : Hero().inventory->Items()) {
            if (card->Exhausted()) continue;
            // A slot below 1 is still open. It takes its own colour, a white slot takes any, and a
            // white energy fits any. A red energy thus passes over a green slot but goes into a
            // white one.
            for (auto* slot : card->currentCost)
                if (slot->percent < 1 && (slot->type == colour || slot->type == EnergyType::WhiteEnergy ||
                                          colour == EnergyType::WhiteEnergy))
                    return card;
        }
        return nullptr;
    }
    // Gives the path by which a finger finds an object. Siblings of the same name are told apart
    // by a number counted from 1, so the second of three equal tokens ends in #2; an object with a
    // name of its own gets no number.
    static std::string Called(const Component& one) {
        auto& object = one.GetObject();
        int number = 0, all = 0;
        for (auto* sibling : object.Parent()->Children()) {
            if (sibling->name != object.name) continue;
            all++;
            if (sibling == &object) number = all;
        }
        return object.Path() + (all > 1 ? "#" + std::to_string(number) : "");
    }
    // Everything that fits, by finger, and then the button.
    void PlayTurn() {
        Run(2); // the energies slide in
        for (int i = 0; i < 20 && Undecided(); i++) {
            auto& energies = Hero().hand->energies;
            // The search starts afresh after each drag, since the hand has shrunk and a slot may
            // have been filled or a card used up.
            auto fits = std::find_if(energies.begin(), energies.end(), [](auto* each) { return CardFor(*each); });
            if (fits == energies.end()) break;
            Drag(Called(**fits), Called(*CardFor(**fits)), 0.2f);
            // Waits until the dragged energy has arrived and the card has done its work. Until
            // then the hand and the slots are still changing, and the end-turn button isn't ready.
            for (int wait = 0; wait < 100 && Undecided() && !Hero().CanEndTurn(); wait++) Run(0.1f);
        }
        // The last card may have decided the battle, and then there is no turn left to end.
        if (Undecided()) Tap("Hero/Tray/EndTurn");
    }
};

} // namespace

TEST_F(BattlePlayTest, IsWonByFingerAndLeadsBackToTheMap) {
    // PlayTurn taps the end-turn button and answers no question after it, so this is settled
    // before the first turn.
    Preferences::SetInt("ConfirmEndTurnPopup", 1);
    Enter(Meet({"MossSnail"}));
    float gold = Game().playerState->Gold;
    for (int i = 0; i < 400 && Undecided(); i++) {
        if (Hero().isCurrentTurn) PlayTurn();
        Run(0.5f);
    }
    // The loop also stops when the battle is gone, so this must hold before Battle() is used.
    ASSERT_TRUE(BattleManager::Instance());
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::Won);
    Wait("VictoryPopup");
    Run(3);
    Tap("VictoryPopup/Panel/Content/Continue");
    Run(3);
    EXPECT_EQ(Game().sceneTrantitionManager->CurrentScene(), Scene::MapV2);
    EXPECT_GT(Game().playerState->Gold, gold);
    EXPECT_EQ(Game().CurrentPlayerState()->enemiesFighted, std::vector<std::string>{"MossSnail"});
}

TEST_F(BattlePlayTest, LaysOutTheHandAsThePlayerLikesIt) {
    Enter(Meet({"MossSnail"}));
    Run(4);
    auto row = [] { return Hero().hand->handParent->Children(); };
    auto isInHand = [](Object* token) {
        return Hero().hand->GetObject().GetRect()->ContainsPoint(token->GetTransform().Position());
    };
    // Keeps the first order as a copy. The rows read later are compared with it by the same token
    // objects.
    auto first = row();
    ASSERT_EQ(first.size(), 3u);
    Press(Called(*first[0]->Get<Energy>()));
    // The first token is carried to the third and dropped without passing it: 0, 1, 2 becomes 1,
    // 0, 2.
    Move(Called(*first[2]->Get<Energy>()), 0.3f);
    Release();
    Run(1);
    EXPECT_EQ(row(), (std::vector{first[1], first[0], first[2]})) << "dropped between the others";

    // This cell doesn't take the energy, so the token has to return to its old place in the row
    // and not to the end.
    Drag(Called(*first[1]->Get<Energy>()), "Hero/Tray/Grid/Cell#5", 0.3f);
    Run(1);
    EXPECT_EQ(row(), (std::vector{first[1], first[0], first[2]})) << "back where it was";
    EXPECT_TRUE(isInHand(first[1]));

    Hero().EndTurn();
    for (int i = 0; i < 300 && !Hero().isCurrentTurn; i++) Run(0.1f);
    Run(1);
    for (auto* token : row()) EXPECT_TRUE(isInHand(token)) << "a used token comes again";
}

TEST_F(BattlePlayTest, BringsTheHeroBackWithAFreshHandAndHalfItsHealth) {
    Enter(Meet({"MossSnail", "PantryAnt"}));
    Run(2);
    // Half of 45 is 22.5, and the health after the revival is expected to be 23. The odd maximum
    // makes the rounding visible.
    Game().ResurrectHPPercentage = 0.5f;
    Hero().currentStats->BaseMaxHp = 45;
    // Gives the hero a status to lose; without one the empty list checked below would prove
    // nothing.
    Hero().ApplyStatusEffect({Definitions::Find<StatusEffect>("Statuses/Weaken_1")->Clone()}, Battle().Enemy());
    Hero().CalculateAndApplyDamage(500, Element::normal, false, true, true);
    Wait("ResurrectPopup");
    Run(1);
    EXPECT_EQ(Battle().GetOutcome(), BattleManager::Outcome::None);
    Tap("ResurrectPopup/Panel/Content/Yes");
    Run(4);
    EXPECT_EQ(Hero().currentStats->CurrentHP, 23);
    EXPECT_TRUE(Hero().currentStats->statusEffects.empty());
    EXPECT_EQ(Hero().hand->cardsInHand(), Hero().currentStats->EnergyDraw());
    EXPECT_TRUE(Hero().isCurrentTurn);
    EXPECT_TRUE(Game().playerState->hasResurrected) << "once in a run";
    // The second enemy is checked because it isn't the one in focus. It must have the hero as a
    // target again, once and not twice.
    EXPECT_EQ(Battle().enemyBattleManager->Enemies[1]->targets, std::vector<Character*>{&Hero()});
}

// Wins the same encounter at once and after two idle rounds. Item, gold and experience must be
// equal, so the rewards may not draw on random numbers used up by the fighting.
TEST_F(BattlePlayTest, IsPaidByItsSeedHoweverItWasFought) {
    auto win = [&](int rounds) {
        Enter(Meet({"MossSnail", "Earwig"}));
        for (int i = 0; i < rounds; i++) {
            Hero().EndTurn();
            for (int wait = 0; wait < 200 && !Hero().isCurrentTurn; wait++) Run(0.1f);
        }
        for (auto* enemy : Battle().enemyBattleManager->EnemiesAlive())
            enemy->CalculateAndApplyDamage(500, Element::normal, false, true, false);
        Wait("VictoryPopup");
        auto rewards = Battle().rewards;
        return std::tuple(rewards.rewardItem ? rewards.rewardItem->ItemID : 0, rewards.earnedGold, rewards.earnedExp);
    };
    auto atOnce = win(0);
    // An ID of 0 stands for no item, so this makes sure that the comparison below is about a real
    // one.
    EXPECT_NE(std::get<0>(atOnce), 0);
    EXPECT_GE(std::get<1>(atOnce), 10);
    // The first win has changed the run, so the game is started again and both fights begin from
    // the same state.
    Kill();
    SetUp();
    EXPECT_EQ(win(2), atOnce);
}

TEST_F(BattlePlayTest, EndsAsWithoutPictures) {
    auto hero = Game().playerState;
    // Played before the battle on the screen, from the same hero state and with the seed that
    // Enter uses.
    auto expected = AutomaticBattle::Play(Meet({"Earwig", "Thistlebur", "Aphid"}, true), hero, 5);
    ASSERT_TRUE(expected.ended);
    Enter(Meet({"Earwig", "Thistlebur", "Aphid"}, true));
    // Nobody touches the screen: in the arena the hero plays by himself, so time alone must bring
    // the end.
    for (int i = 0; i < 3000 && Undecided(); i++) Run(0.1f);
    EXPECT_EQ(Battle().GetOutcome() == BattleManager::Outcome::Won, expected.won);
    EXPECT_EQ(Battle().roundCount, expected.rounds);
    EXPECT_EQ(Hero().currentStats->CurrentHP, expected.healthLeft);
}
