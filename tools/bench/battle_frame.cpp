// The fullest battle there can be: a hero with two allies, three enemies, statuses on all of them.
#include <SDL2/SDL.h>

#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "benchmark.h"
#include "devtools/battle_starter.h"
#include "engine/draw/texture.h"
#include "engine/scenes.h"

// Everything that goes to the graphics card.
static long picturePixels = 0;
extern "C" {
// The linker's wrap option sends calls of SDL_CreateTexture to the __wrap_ function, and the
// __real_ name reaches SDL's own. Both need C linkage, because the linker looks for these exact
// names.
SDL_Texture* __real_SDL_CreateTexture(SDL_Renderer*, Uint32, int, int, int);
SDL_Texture* __wrap_SDL_CreateTexture(SDL_Renderer* renderer, Uint32 format, int access, int width, int height) {
    // Widened before the multiplication, so that the product is worked out as a long.
    picturePixels += long(width) * height;
    return __real_SDL_CreateTexture(renderer, format, access, width, height);
}
void __real_SDL_DestroyTexture(SDL_Texture*);
void __wrap_SDL_DestroyTexture(SDL_Texture* texture) {
    int width = 0, height = 0;
    // The size has to be asked for while the texture still exists. Width and height start at 0, so
    // a query that fails takes nothing off the sum.
    SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
    picturePixels -= long(width) * height;
    __real_SDL_DestroyTexture(texture);
}
}

namespace {

// There is no battle manager until the battle has been set up, hence the first check. The three
// are the hero and his two allies.
bool IsCrowded() { return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3; }

// The caller hands in how a frame is run, so that LongestOpeningFrame can time the frames in which
// the battle comes up. The 60 frames at the end go past that function and let the battle settle.
void Crowd(RunningGame& game, const std::function<void()>& runFrame) {
    auto& starter = Object::Create("Battle")->Add<BattleStarter>();
    // The starter has to outlast the change into the battle's scene, or it would be gone before
    // its work is done.
    starter.GetObject().SurviveSceneChanges();
    starter.enemies = "MossSnail+PantryAnt+Aphid";
    starter.crowded = true;
    for (int i = 0; i < 1000 && !IsCrowded(); i++) runFrame();
    // After 1000 frames without a full battle it gives up. MeasureApart catches this, and the
    // benchmark counts as missed.
    if (!IsCrowded()) throw std::runtime_error("the battle doesn't start");
    game.RunFrames(60);
}

const Benchmark battlePictures{"pictures on the graphics card in the fullest battle", "MB", AtMost(64), [] {
                                   RunningGame game;
                                   Crowd(game, [&] { game.RunFrames(1); });
                                   // Four bytes for each pixel: a texture of 1080 x 1920 adds
                                   // about 8.3 MB. The sum is read before the game closes, while
                                   // its textures are still held.
                                   return double(picturePixels) * 4 / 1e6;
                               }};

const Benchmark battleFrame{"frame of the fullest battle, without the graphics card", "ms", AtMost(3), [] {
                                RunningGame game;
                                Crowd(game, [&] { game.RunFrames(1); });
                                // Switched on after the battle stands, so that the opening runs as
                                // usual and the 300 timed frames go without the card.
                                withoutGraphicsCard = true;
                                std::vector<double> times;
                                for (int i = 0; i < 300; i++) {
                                    double began = WorkTime();
                                    game.RunFrames(1);
                                    times.push_back(WorkTime() - began);
                                }
                                withoutGraphicsCard = false;
                                return Middle(times);
                            }};

// From the moment when the cover leaves until everybody stands there.
double LongestOpeningFrame() {
    RunningGame game;
    double longest = 0;
    int shown = 0; // frames; the first few load pictures, behind the cover
    game.RunFrames(60);
    Scenes::timeForLoading = Sprites::timeForLoading = 0.005f; // as in a window
    auto measure = [&] {
        double began = WorkTime();
        game.RunFrames(1);
        bool isOpen = BattleManager::Instance() && Scenes::Active().name == "Battle";
        // The counter moves on in open frames alone, so the eleventh of them is the first that can
        // become the longest.
        if (isOpen && ++shown > 10) longest = std::max(longest, WorkTime() - began);
    };
    Crowd(game, measure);
    for (int i = 0; i < 60; i++) measure();
    return longest;
}

// The least of several: other programs make a frame longer, never shorter.
const Benchmark battleOpening{
    "longest frame while the fullest battle opens", "ms", AtMost(16),
    [] { return std::min({LongestOpeningFrame(), LongestOpeningFrame(), LongestOpeningFrame()}); }};

} // namespace
