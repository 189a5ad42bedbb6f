// What stays in memory.
#include <filesystem>

#include <SDL2/SDL.h>

#include "app/popup_manager.h"
#include "city/ui_bottom_menu_bar.h"
#include "core/game_manager.h"
#include "engine/device.h"
#include "engine/memory.h"
#include "engine/scenes.h"
#include "screens.h"
#include "support/restless_player.h"

// Everything that goes to the graphics card.
static long picturePixels = 0;
extern "C" {
// The names follow the linker's --wrap option: calls to the SDL function arrive at __wrap_, and
// __real_ leads to the library's own. They have to be extern "C", as the linker looks for exactly
// these names.
SDL_Texture* __real_SDL_CreateTexture(SDL_Renderer*, Uint32, int, int, int);
SDL_Texture* __wrap_SDL_CreateTexture(SDL_Renderer* renderer, Uint32 format, int access, int width, int height) {
    picturePixels += long(width) * height;
    return __real_SDL_CreateTexture(renderer, format, access, width, height);
}
void __real_SDL_DestroyTexture(SDL_Texture*);
void __wrap_SDL_DestroyTexture(SDL_Texture* texture) {
    // The size has to be asked for before the texture is destroyed. Both numbers start at 0, so a
    // query that fails takes nothing off the count.
    int width = 0, height = 0;
    SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
    picturePixels -= long(width) * height;
    __real_SDL_DestroyTexture(texture);
}
}

namespace {

double Used() { // in MB; where a program draws, pictures on the card count as well
    return double(Memory::InUse()) / 1e6;
}

// By how much it is more after thirty more times, on the average of three rounds: the living city alone goes up and
// down by half a megabyte.
double Growth(const std::string& name, const std::function<void()>& again) {
    // Ten times come first without counting, for what is made once and then kept. Then 90 times
    // divided by 3 give the growth for 30: from 300 MB to 301.5 MB is 0.5, just the limit of the
    // benchmarks below. What "again" opens it also has to close or replace, or the growth is its
    // own doing.
    for (int i = 0; i < 10; i++) again();
    double before = Used();
    for (int i = 0; i < 3 * 30; i++) again();
    double growth = (Used() - before) / 3;
    std::printf("  %-12s %7.2f MB of %.0f\n", name.c_str(), growth, before);
    return growth;
}

double GrowthOfPanels() {
    RunningGame game(SetUpGame, 0.25f);
    GoToCity(game);
    double most = Growth("Who's Who", [&] {
        game.Tap("Around/Book");
        game.RunFrames(30);
        for (auto* page : {"Heroes", "Cards", "Perks", "Pets"}) {
            game.Tap("Tabs/" + std::string(page));
            game.RunFrames(5);
        }
        // Closing belongs to the round, and the frames after it give the closed panels time to go
        // before the memory is read.
        PopupManager::Instance()->CloseAllPopups(true);
        game.RunFrames(30);
    });
    auto& bar = *game.Find("Hud/Bar").Get<UIBottomMenuBar>();
    // Starts at 1 because tab 0 is the one that each round returns to. The result is the worst of
    // the panels, not their sum.
    for (size_t i = 1; i < bar.AllMenuButtons().size(); i++)
        most = std::max(most, Growth("tab " + std::to_string(i), [&] {
                            for (size_t tab : {i, size_t(0)}) {
                                bar.ChangeCurrentSelectedButton(*bar.AllMenuButtons()[tab]);
                                game.RunFrames(20);
                            }
                        }));
    return most;
}

double GrowthOfScenes() {
    RunningGame game(SetUpGame, 0.25f);
    GoToMap(game); // a run that the map belongs to
    GoToBattle(game);
    double most = 0;
    for (auto* scene : {"MapV2", "Battle", "City"})
        most = std::max(most, Growth(scene, [&] {
                            auto loading = Scenes::Load(scene);
                            // The load is done only after some frames, so the game has to keep
                            // running while this waits. The 40 frames after it are for what the
                            // old scene leaves behind.
                            game.RunUntil([&] { return loading->done; });
                            game.RunFrames(40);
                        }));
    return most;
}

// What somebody who touches everything leaves behind.
double HeldAfterPlaying() {
    RunningGame game(SetUpGame, 0.25f);
    for (int minute = 0; minute < 2; minute++) {
        for (auto* go : {GoToMap, GoToBattle, GoToCity}) {
            go(game);
            // The two minutes get different numbers, 6 and 7. Each consists of three plays of 20,
            // one in each scene.
            RestlessPlayer player(6 + minute);
            player.playFrame = [&] { game.RunFrames(1); };
            player.Play(20);
            // Random touches can also find the way out of the game. Figures from after that would
            // say nothing, so the benchmark fails instead.
            if (Application::quitting) throw std::runtime_error("it has quit the game");
        }
        std::printf("  minute %d: %.0f MB held, %.0f in use\n", minute + 1, HeldMemory(), Used());
    }
    // Opens the city afresh, so that what the last play left open isn't part of the result.
    GoToCity(game);
    std::printf("  at the end: %.0f MB held, %.0f in use\n", HeldMemory(), Used());
    return HeldMemory() - Used();
}

const Benchmark battle{"pictures on the graphics card in the fullest battle", "MB", AtMost(64), [] {
                           RunningGame game;
                           GoToBattle(game);
                           // Takes four bytes for a pixel: 16 million pixels are 64 MB, the limit.
                           // Textures already destroyed have been taken off, so this is what
                           // exists now, not all that was ever made.
                           return double(picturePixels) * 4 / 1e6;
                       }};
const Benchmark panels{"what 30 more openings of a panel leave in memory", "MB", AtMost(0.5), GrowthOfPanels};
const Benchmark playing{"memory held but unused after minutes of random touching", "MB", AtMost(60), HeldAfterPlaying};
const Benchmark scenes{"what 30 more openings of a scene leave in memory", "MB", AtMost(0.5), GrowthOfScenes};

} // namespace
