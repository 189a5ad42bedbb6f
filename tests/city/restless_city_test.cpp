// The city bears the clumsiest player: all its buildings are open, and there is much to buy.
#include "core/game_test.h"
#include "core/resources_manager.h"

namespace {

class RestlessCityTest : public GameTest {};

TEST_F(RestlessCityTest, Stands) {
    for (int number : {1, 2, 3}) {
        StartGame();
        auto& account = Account();
        account.TutorialsCompleted = {1};
        account.Gold = 2000;
        account.thiefUnlocked = account.bardUnlocked = true;
        account.zonesCompleted = {"Ruins_Easy", "Patch_Easy"};
        if (number > 1) account.PlayerArenaName = "Crumb";
        account.TownHallUpgrades.PurchasedUpgrades = {38614, 38618, 38620, 454366, 32964, 34868};
        account.resources.ResourcesMap() = {{"Wood", 48}, {"Stone", 31}};
        account.PetsState.AllUnlockedPetsIDs = {"dog"};
        Game().GoToCity();
        Wait("ShrinePanel");
        PlayRestlessly(number, 60);
    }
}

} // namespace
