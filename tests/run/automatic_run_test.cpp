// Runs that play themselves: the game is balanced by them, so nothing but its enemies may stop a hero.
#include "core/game_test.h"
#include "support/automatic_run.h"

namespace {

class AutomaticRunTest : public GameTest {};

} // namespace

TEST_F(AutomaticRunTest, IsNotHeldUpByWhatAFightHasLeftOpen) {
    ASSERT_LT(StartGame(), 5);
    for (int seed = 1; seed <= 12; seed++) {
        auto run = AutomaticRun::Play("Ruins_Easy", PlayerClass::NECROMANCER, std::to_string(seed),
                                      AutomaticRun::Player::Careful);
        EXPECT_TRUE(run.ended) << seed;
        EXPECT_EQ(run.fellTo.find("for ever"), run.fellTo.npos) << seed << ": " << run.fellTo;
    }
}
