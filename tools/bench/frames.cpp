// What a frame of each screen costs while its player is busy. A fifth of this machine's core is what a phone has.
#include "engine/draw/draw.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "screens.h"

namespace {

// A finger that goes up and down at some place of the screen, as if it searched.
void Search(RunningGame& game, vec2 place, float reach) {
    // The finger goes down where the first move leaves it, as the sine of 0 is 0, so the movement
    // starts without a jump. 240 frames make 12 radians, almost two full swings, and with a reach
    // of 400 it is lifted some 230 away from its start.
    Input::Press(0, place);
    for (int i = 0; i < 240; i++) {
        Input::Move(0, place + vec2(0, std::sin(float(i) / 20) * reach));
        game.RunFrames(1);
    }
    Input::Release(0);
}

// Plays twice in one game and measures only the second time. So "play" has to leave the game in a
// state from which it can be played again, and "open" has to bring it to where the first one can
// begin.
double FrameOf(void (*open)(RunningGame&), const std::function<void(RunningGame&)>& play) {
    RunningGame game;
    open(game);
    play(game); // once before: what isn't there yet comes
    auto costs = game.Measure([&] { play(game); });
    std::printf("  the longest one %.2f ms; %d triangles in %d pieces\n", LongestMain(costs), Draw::triangles,
                Draw::batches);
    return MeanMain(costs);
}
// For screens that are busy enough by themselves: no input, only frames.
void Watch(RunningGame& game) { game.RunFrames(240); }

const Benchmark city{"frame of the city", "ms", AtMost(3.3), [] { return FrameOf(GoToCity, Watch); }};
const Benchmark battle{"frame of the fullest battle", "ms", AtMost(3.3), [] { return FrameOf(GoToBattle, Watch); }};

const Benchmark mapScrolls{"frame of the largest map while it scrolls", "ms", AtMost(3.3), [] {
                               return FrameOf(GoToMap, [](auto& game) { Search(game, Screen::Size() / 2.f, 400); });
                           }};
const Benchmark mapZooms{"frame of the largest map while it zooms", "ms", AtMost(3.3), [] {
                             return FrameOf(GoToMap, [](auto& game) {
                                 for (int i = 0; i < 8; i++) {
                                     game.Tap("Hud/Safe/Above");
                                     // The frames between two taps let the zoom be seen in motion,
                                     // so that the mean isn't only about the taps.
                                     game.RunFrames(28);
                                 }
                             });
                         }};

const Benchmark book{"frame of the slowest page of Who's Who while it scrolls", "ms", AtMost(3.3), [] {
                         RunningGame game;
                         OpenBook(game);
                         // The result is the highest of the five means, not a mean over the pages:
                         // one slow page can't hide behind four fast ones.
                         double slowest = 0;
                         for (auto* page : {"Lands", "Heroes", "Cards", "Perks", "Pets"}) {
                             game.Tap("Tabs/" + std::string(page));
                             game.RunFrames(60);
                             auto search = [&] { Search(game, Screen::Size() * vec2(0.5f, 0.4f), 600); };
                             // As in FrameOf, a page is scrolled once before it is measured. It
                             // can't be used here, as it gives one mean for a whole play and the
                             // pages are to be compared.
                             search();
                             auto costs = game.Measure(search);
                             std::printf("  %-10s %.2f ms, the longest one %.2f ms\n", page, MeanMain(costs),
                                         LongestMain(costs));
                             slowest = std::max(slowest, MeanMain(costs));
                         }
                         return slowest;
                     }};

const Benchmark wardrobe{"frame of the wardrobe while its tabs change", "ms", AtMost(3.3), [] {
                             return FrameOf(OpenWardrobe, [](auto& game) {
                                 // Ends with the first tab, so that in the second, measured play
                                 // the tap on "#2" is a change as well.
                                 for (auto* tab : {"#2", "#3", "#4", "#1"}) {
                                     game.Tap("StylistTab" + std::string(tab));
                                     game.RunFrames(30);
                                 }
                             });
                         }};

} // namespace
