/*
 * Leads a running game to the city, the book, the wardrobe, the map or a battle, and returns when
 * that screen has had time to settle. Each way first makes the account rich and silences
 * tutorials, then changes the scene and waits for it. The book and the wardrobe are opened from
 * the city, so they go there first.
 */
#include "screens.h"

#include "battle/flow/battle_manager.h"
#include "bestiary/bestiary_manager.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "cosmetics/player_skin_item_manager.h"
#include "devtools/battle_starter.h"
#include "devtools/run_starter.h"
#include "engine/date.h"
#include "engine/scenes.h"
#include "tutorials/tutorial_manager.h"

static void OwnEverything(RunningGame& game) {
    game.WaitUntilReady();
    auto& account = *Game().CurrentGameState();
    account.TutorialsCompleted = {1};
    TutorialManager::isOn = false;
    account.lastDailyRewardClaimTime = DateText(Calendar::UtcNow()); // no dialog opens by itself
    account.thiefUnlocked = account.sorcererUnlocked = account.bardUnlocked = true;
    account.TownHallUpgrades.PurchasedUpgrades = {38614, 38618, 38620, 454366, 32964};
    account.Gold = 99999;
    // The brackets alone add an entry for each skin, with nothing set in it.
    for (auto* skin : PlayerSkinItemManager::Instance()->AllSkinItems()) account.unlockedSkinDictonary[skin->itemID];
    auto& book = account.BestiaryGameState;
    // Marks the entries that are already there and adds none.
    for (auto& [id, item] : book.BestiaryItemsGameState.ItemsStateByItemID) item.IsKnown = true;
    for (auto& [id, perk] : book.BestiaryPerksGameState.PerksStateByPerkID) perk.IsKnown = true;
    for (auto& [id, enemy] : book.BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap) enemy.IsKnown = true;
}

void Settle(RunningGame& game, std::string_view scene) {
    // The name changes before the scene is calm, so 180 more frames follow.
    game.RunUntil([&] { return Scenes::Active().name == scene; });
    game.RunFrames(180);
}

void GoToCity(RunningGame& game) {
    OwnEverything(game);
    Game().GoToCity();
    Settle(game, "City");
}

void OpenBook(RunningGame& game) {
    GoToCity(game);
    game.Tap("Around/Book");
    game.RunFrames(60);
}

void OpenWardrobe(RunningGame& game) {
    GoToCity(game);
    game.Tap("NewHero/DressUp");
    game.RunFrames(60);
}

void GoToMap(RunningGame& game) {
    OwnEverything(game);
    auto& starter = Object::Create("Run")->Add<RunStarter>();
    starter.GetObject().SurviveSceneChanges();
    starter.zone = "Loft_Easy";
    starter.level = 1;
    starter.map = "Map_Large_1";
    Settle(game, "MapV2");
}

// A hero with two allies, three enemies, statuses on all of them.
void GoToBattle(RunningGame& game) {
    OwnEverything(game);
    auto& starter = Object::Create("Battle")->Add<BattleStarter>();
    starter.GetObject().SurviveSceneChanges();
    starter.enemies = "MossSnail+PantryAnt+Aphid";
    starter.crowded = true;
    // The hero is counted among the allies, so two helpers make three. Waiting for the number
    // makes sure that they have all arrived.
    game.RunUntil([] { return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3; });
    game.RunFrames(60);
}
