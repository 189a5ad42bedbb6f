// What a player waits for and what stutters: taps, dialogs, buildings, doors, changes of the scene.
#include <filesystem>

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "city/city_ui.h"
#include "city/feature_button.h"
#include "city/ui_bottom_menu_bar.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/draw/screen.h"
#include "engine/scenes.h"
#include "engine/script/names.h"
#include "engine/ui/canvas.h"
#include "map/map.h"
#include "run/owed_choices.h"
#include "screens.h"

namespace {

// What happens after taps, one after the other.
struct Openings {
    double longestFrame = 0, longestWait = 0; // until something appears

    // An answer is a change in the tree of objects, whose version is taken before the tap. If
    // "open" itself brings the change, no further frame is waited for; if nothing changes, the
    // wait ends after 30 frames and their time counts as the answer.
    void Watch(RunningGame& game, const std::string& name, const std::function<void()>& open) {
        auto before = Object::TreeVersion();
        auto costs = game.Measure([&] {
            open();
            for (int i = 0; i < 30 && Object::TreeVersion() == before; i++) game.RunFrames(1);
        });
        double wait = TimeOf(costs), longest = LongestMain(costs);
        // The next 60 frames count for the longest frame but not for the wait: a dialog may
        // stutter after it has appeared.
        longest = std::max(longest, LongestMain(game.Measure([&] { game.RunFrames(60); })));
        std::printf("  %-20s answers after %4.0f ms, the longest frame %5.1f ms\n", name.c_str(), wait, longest);
        longestFrame = std::max(longestFrame, longest);
        longestWait = std::max(longestWait, wait);
    }
};

void CloseAll(RunningGame& game) {
    PopupManager::Instance()->CloseAllPopups(true);
    // Lets the closing come to its end. Otherwise objects that still vanish would change the tree
    // and pass for the answer to the next tap.
    game.RunFrames(60);
}

// The hero has come to a tile where this waits.
void Arrive(MapTileType type, const std::string& dialog) {
    auto& map = *Map::Instance();
    auto& tiles = map.currentMap->AllMapTiles();
    auto tile = std::find_if(tiles.begin(), tiles.end(), [&](auto* each) { return each->type == type; });
    if (tile == tiles.end()) throw std::runtime_error("the map has no tile for " + dialog);
    if (type == MapTileType::CUSTOM) (*tile)->popupName = dialog;
    // The map has to know where the hero stands before it looks at the event there.
    map.currentPlayerTile = *tile;
    map.CheckEventOnCurrentNode(**tile);
}

Openings OpenDialogs() {
    RunningGame game;
    Openings openings;
    GoToMap(game);
    openings.Watch(game, "Encounter", [] { Arrive(MapTileType::ENCOUNTER, "EncounterPopup"); });
    CloseAll(game);
    openings.Watch(game, "Event", [] { Arrive(MapTileType::EVENT, "EventPopup"); });
    CloseAll(game);
    for (auto* dialog : {"ShopPopup", "RestPopup", "ChestPopup", "AscendedChestPopup"}) {
        openings.Watch(game, dialog, [&] { Arrive(MapTileType::CUSTOM, dialog); });
        CloseAll(game);
    }
    // No tile leads to this one, so the choice is asked for directly.
    openings.Watch(game, "LevelUp", [] { OwedChoices::AskForNewLevel(); });
    CloseAll(game);
    openings.Watch(game, "Settings", [&] { game.Tap("Safe/Settings"); });
    CloseAll(game);
    openings.Watch(game, "Backpack", [&] { game.Tap("Backpack/Button"); });
    return openings;
}

Openings OpenBuildings() {
    RunningGame game;
    Openings openings;
    GoToCity(game);
    auto& bar = *game.Find("Hud/Bar").Get<UIBottomMenuBar>();
    // Counts down without going below zero, as the comparison comes before the step: with five
    // buttons i is 4, 3, 2, 1, 0. So the first tab comes last.
    for (size_t i = bar.AllMenuButtons().size(); i-- > 0;) {
        // The whole path is what gets tapped; only the part after the last slash is printed.
        // Without a slash, rfind gives npos, one more is 0, and the whole name remains.
        auto name = NumberedPath(bar.AllMenuButtons()[i]->GetObject());
        if (bar.AllMenuButtons()[i]->Locked()) continue; // shakes its head
        openings.Watch(game, name.substr(name.rfind('/') + 1), [&] { game.Tap(name); });
    }
    openings.Watch(game, "Daily gifts", [&] { game.Tap("Around/DailyGifts"); });
    CloseAll(game);
    openings.Watch(game, "Who's Who", [&] { game.Tap("Around/Book"); });
    return openings;
}

const Benchmark dialogs{"longest frame while a dialog of the map opens", "ms", AtMost(16),
                        [] { return OpenDialogs().longestFrame; }};
const Benchmark buildings{"longest frame while a building of the city opens", "ms", AtMost(16),
                          [] { return OpenBuildings().longestFrame; }};
// Plays both rounds again instead of using the results of the two benchmarks above, so that it can
// also run alone.
const Benchmark answer{"from a tap to the answer, at the longest", "ms", AtMost(100),
                       [] { return std::max(OpenDialogs().longestWait, OpenBuildings().longestWait); }};

// Something lies over the scene when the first hit in the middle of the screen belongs to the
// transition manager. A cover that leaves the middle free doesn't count, and no hit at all means
// uncovered.
bool IsCovered() {
    auto hits = Canvas::Raycast(Screen::Size() / 2.f);
    return !hits.empty() && hits[0].object->IsBelow(Game().sceneTrantitionManager->GetObject());
}

// Remembers the longest frame of one scene that its player has seen, and the longest one while a cover lay over it.
class WatchedGame : public RunningGame {
public:
    explicit WatchedGame(std::string scene) : scene(std::move(scene)) {}
    double longest = 0, longestCovered = 0;

protected:
    // Measures the frames that the ways to a scene run by themselves. The base's method is called
    // by its full name, as a plain call would come back here without end.
    void NextFrame() override {
        // Asked before the frame runs: it counts by what the player had in view when it began. An
        // uncovered frame of another scene counts for neither maximum.
        bool covered = IsCovered(), isSeen = Scenes::Active().name == scene && !covered;
        double cost = LongestMain(Measure([this] { RunningGame::NextFrame(); }));
        if (isSeen) longest = std::max(longest, cost);
        if (covered) longestCovered = std::max(longestCovered, cost);
    }

private:
    std::string scene;
};

// The pointer to a member chooses which of the two maxima is wanted, so both benchmarks share this
// way through the scenes.
double LongestOf(double WatchedGame::* kind) {
    // The names have to be those of the active scenes, or no frame counts as seen and "longest"
    // stays 0.
    const std::pair<const char*, void (*)(RunningGame&)> ways[]{
        {"City", GoToCity}, {"MapV2", GoToMap}, {"Battle", GoToBattle}};
    double longest = 0;
    for (auto& [scene, open] : ways) {
        WatchedGame game(scene);
        open(game);
        std::printf("  %-10s %.1f ms\n", scene, game.*kind);
        longest = std::max(longest, game.*kind);
    }
    return longest;
}

const Benchmark sceneChange{"longest frame of a scene once its cover leaves", "ms", AtMost(16),
                            [] { return LongestOf(&WatchedGame::longest); }};
const Benchmark underCover{"longest frame while a cover hides a change of the scene", "ms", AtMost(16),
                           [] { return LongestOf(&WatchedGame::longestCovered); }};

const Benchmark door{"from an open door to the next map", "ms", AtMost(1000), [] {
                         RunningGame game;
                         GoToMap(game);
                         // A Ref turns false once its map is gone, which the wait below relies on;
                         // a plain pointer would go on pointing to it.
                         Ref<Map> map = Map::Instance();
                         Game().playerState->hasKey = true;
                         auto& tile = *map->currentMap->doorMapTiles[0];
                         tile.ClearTile();
                         map->currentPlayerTile = &tile;
                         auto costs = game.Measure([&] {
                             map->CheckEventOnCurrentNode(tile);
                             // The old map has to go first. Otherwise Map::Instance() could still
                             // be that one and end the next wait at once. The way is over when a
                             // new map is there, uncovered, and takes input.
                             game.RunUntil([&] { return !map; });
                             game.RunUntil(
                                 [&] { return Map::Instance() && !IsCovered() && !Map::Instance()->BlockInput; });
                         });
                         return TimeOf(costs);
                     }};

} // namespace
