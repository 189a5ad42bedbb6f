// The riddles of the dojo: each can be won in its first round by thinking, and not by just playing everything.
#include <sstream>

#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "city/city_manager.h"
#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "core/player_state.h"
#include "engine/tasks_apart.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"
#include "quests/quest_manager.h"
#include "support/battle_player.h"

namespace {

// A riddle's battle without pictures.
class Attempt {
public:
    // The riddle is chosen first, then the scene brings the battle that is fetched through
    // Instance(). Settle runs on to the player's first turn, so a move can follow at once.
    explicit Attempt(const Shared<DailyChallengeData>& challenge) {
        DailyChallengeManager::Instance()->SetUp(challenge);
        scene = Object::Instantiate("Battle/Rules");
        battle = BattleManager::Instance();
        battle->Begin();
        Settle();
    }
    // The battle's tasks are stopped first, or they would go on with a battle that is gone.
    // Destroyed objects are removed right here, since the next Attempt may begin without a frame
    // in between.
    ~Attempt() {
        Tasks::StopAllOf(battle);
        scene->Destroy();
        Frame::RemoveDestroyed();
    }

    bool IsOver() const { return battle->GetOutcome() != BattleManager::Outcome::None; }
    bool IsWon() const { return battle->GetOutcome() == BattleManager::Outcome::Won; }

    // A move is up to four words: "B > skill" gives the energy B, the arrow and the goal skill,
    // and no target. Of a target the first character is cut off. The words end and skill can stand
    // alone as a move. Moves left after the battle is over are ignored, and a failed ASSERT leaves
    // Play but not the test that called it.
    void Play(const std::vector<std::string>& solution) {
        for (auto& move : solution) {
            if (IsOver()) return;
            std::istringstream words(move);
            std::string energy, arrow, goal, target;
            words >> energy >> arrow >> goal >> target;
            if (!target.empty()) Aim(target.substr(1));
            if (energy == "end") EndTurn();
            else if (energy == "skill") ASSERT_TRUE(FireSkill()) << "it is not charged";
            else ASSERT_TRUE(Feed(energy, goal)) << move;
            Settle();
        }
    }
    // Whatever comes first onto whatever takes it.
    void PlayEverything() {
        // It returns after ending its first turn, so what counts is that first round. Cards are
        // tried in the order of the rows, and the foremost energy goes to the first card that can
        // take it.
        while (!IsOver()) {
            auto cards = Hero().inventory->ItemsByRow();
            auto card =
                std::ranges::find_if(cards, [](auto* each) { return !each->Exhausted() && each->CanBeFilled(); });
            auto& energies = Hero().hand->energies;
            if (energies.empty() || card == cards.end()) return EndTurn();
            energies.front()->SetCurrentItem(*card);
            energies.front()->ForcePointerUp();
            Settle();
        }
    }

private:
    Player& Hero() const { return *battle->Player; }

    void EndTurn() {
        // The qualified name calls the version of Character itself, past an override in Player.
        Hero().Character::EndTurnCallback();
        Settle();
    }
    bool FireSkill() {
        if (!Hero().playerState->skillProgress->IsFulfilled()) return false;
        Hero().Skill->Execute(Hero());
        return true;
    }
    // The present Enemy() is skipped: with two living foes of one name, the other is chosen. If no
    // other fits, the focus stays where it is.
    void Aim(const std::string& name) {
        for (auto* enemy : battle->enemyBattleManager->Enemies)
            if (enemy->Brain()->enemyID == name && enemy->IsAlive() && enemy != battle->Enemy())
                return battle->enemyBattleManager->FocusEnemy(enemy);
    }
    // Finds a token by the first letter of its colour and its fill: "R" takes a red one with a
    // fill of 1, "Rx2" one with a fill of 2. Returns false if the hand has none; otherwise the
    // token itself says whether it was played.
    bool Feed(const std::string& energy, const std::string& goal) {
        auto fits = [&](auto* token) {
            return NameOf(token->energyData->EnergyType)[0] == energy[0] &&
                   token->fillPercent == (energy.ends_with("x2") ? 2 : 1);
        };
        auto& hand = Hero().hand->energies;
        auto token = std::ranges::find_if(hand, fits);
        if (token == hand.end()) return false;
        auto* played = *token;
        if (goal == "skill") played->SetCurrentItem(Hero().Skill->EnergyInput());
        else
            for (auto* card : Hero().inventory->ItemsByRow())
                if (card->itemInfo->Name == goal) played->SetCurrentItem(card);
        return played->ForcePointerUp();
    }
    // Turns the clock by hand, 10 per step, until the player can act or the battle is over. The
    // first three steps don't count as idle: right after a move the turn may look free before the
    // tasks it started have begun. After 2000 steps it returns without an error.
    void Settle() {
        for (int i = 0; i < 2000 && !IsOver(); i++) {
            Clock::time += 10;
            Clock::unscaledTime += 10;
            Tasks::Step(FramePhase::Update);
            Tasks::Step(FramePhase::EndOfFrame);
            if (i >= 3 && Hero().isCurrentTurn && Hero().CanEndTurn() && !Hero().IsStealingEnergy()) return;
        }
    }

    TasksApart others;
    Object* scene;
    BattleManager* battle;
};

class ChallengesTest : public BattlePlayerTest {
protected:
    // With a run on its way that no riddle may touch.
    void EnterDojo() {
        EnterCity([](GameState& account) {
            account.zonesCompleted = {"Ruins_Easy"};
            // Made just when there is none, so that a second visit after Kill finds the stored run
            // and can compare it.
            if (!account.currentDeravState) account.currentDeravState = NewHero(PlayerClass::BARD);
            account.currentDeravState->mapLevel = 3;
        });
        Tap("Modes/Dojo");
        Run(1);
    }
    static std::string StoryRun() { return ToSaveText(*Account().currentDeravState); }

    void Begin(const std::string& button) {
        Tap(button);
        // The manager is asked for first, since before the battle exists there is no Hero() to
        // look at.
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
        Run(1.5f);
    }
    void GiveUpTurn() {
        Tap("Hero/Tray/EndTurn");
        Run(1);
        Tap("\"End it\"");
    }
    void Feed(EnergyType colour, const std::string& card) {
        auto& energies = Hero().hand->energies;
        auto energy = std::ranges::find(energies, colour, [](auto* each) { return each->energyData->EnergyType; });
        ASSERT_NE(energy, energies.end());
        for (auto* each : Hero().inventory->ItemsByRow())
            if (each->itemInfo->Name == card)
                Drag(NumberedPath((*energy)->GetObject()), NumberedPath(each->GetObject()));
        // After the last card the turn may not come back, so a battle that is over ends the wait
        // too.
        WaitFor([] { return IsOver() || Hero().CanEndTurn(); });
    }
    void SolveTheFirstOfTheThief() {
        Feed(EnergyType::RedEnergy, "soot_cloud");
        Feed(EnergyType::RedEnergy, "iron_mallet");
        Feed(EnergyType::GreenEnergy, "soot_cloud");
        Feed(EnergyType::GreenEnergy, "soot_cloud");
        Feed(EnergyType::WhiteEnergy, "iron_mallet");
        Wait("ChallengesPopup");
        Run(1);
    }
};

TEST_F(ChallengesTest, EachIsWonByThinkingAndNotByPlayingEverything) {
    StartGame();
    auto& all = DailyChallengeManager::Instance()->AllDailyChallenges();
    ASSERT_GE(all.size(), 24u);
    for (auto& challenge : all) {
        SCOPED_TRACE(challenge->name);
        EXPECT_EQ(challenge->enemiesHps.size(), challenge->enemies.size());
        {
            // A scope of its own: both battles use the one Instance(), so the first is torn down
            // before the second begins.
            Attempt thoughtful(challenge);
            thoughtful.Play(challenge->solution);
            EXPECT_TRUE(thoughtful.IsWon());
        }
        Attempt hasty(challenge);
        hasty.PlayEverything();
        EXPECT_FALSE(hasty.IsWon());
    }
}

TEST_F(ChallengesTest, QuestsHearThatARiddleIsSolvedAndNotHow) {
    StartGame();
    Account().TownHallUpgrades.PurchasedUpgrades = {38620}; // the tavern
    for (auto& quest : QuestManager::Instance()->allQuests) quest->Activate();
    for (auto& challenge : DailyChallengeManager::Instance()->AllDailyChallenges())
        Attempt(challenge).Play(challenge->solution);
    std::vector<std::string> heard;
    for (auto& quest : Account().QuestsState.ProgressQuests)
        if (quest.Progress > 0) heard.push_back(quest.QuestName);
    EXPECT_THAT(heard, testing::ElementsAre("Quest_Challenge_5"));
}

TEST_F(ChallengesTest, MayBeginWithAChargedSkill) {
    StartGame();
    // A copy, as the definition is shared and the charge would stay in it.
    auto challenge = Copy(*Definitions::Find<DailyChallengeData>("DailyChallenges/Sorcerer_1"));
    challenge->skillProgress = 3;
    Attempt attempt(challenge);
    attempt.Play({"B > skill"});
    EXPECT_LT(Hero().Target->currentStats->CurrentHP, 25);
}

TEST_F(ChallengesTest, AreLostTriedAgainAndWonByTouch) {
    EnterDojo();
    auto story = StoryRun();
    Tap("ChallengesPopup/Panel/Content/Classes/ChallengeClassItem#2");
    Run(1);
    // The second riddle is locked until the first is solved; further down it is begun by its Play
    // button.
    Tap("ChallengeItem#2/Locked");
    Begin("ChallengeItem#1/Open/Play");
    GiveUpTurn();
    Wait("ConfirmEndChallengePopup", 20);
    Run(1);
    EXPECT_THAT(Account().ChallengesCompleted, testing::IsEmpty());
    Begin("\"Try again\"");
    SolveTheFirstOfTheThief();
    EXPECT_THAT(Account().ChallengesCompleted, testing::ElementsAre(201));
    EXPECT_EQ(Account().Gold, 100);

    Begin("ChallengeItem#1/Open/Again");
    SolveTheFirstOfTheThief();
    EXPECT_EQ(Account().Gold, 100); // it pays once

    Begin("ChallengeItem#2/Open/Play");
    Kill();
    CityManager::GameModeCameFrom = GameModeFrom::Story; // as a new process has it
    EnterDojo();
    // Killed in the middle of a riddle, the game still has the story run as it was, and nothing
    // more was paid.
    EXPECT_EQ(StoryRun(), story);
    EXPECT_EQ(Account().Gold, 100);
    EXPECT_THAT(Account().ChallengesCompleted, testing::ElementsAre(201));
}

} // namespace
