// What the engine costs.
#include <filesystem>

#include "benchmark.h"
#include "engine/motion/tween.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace {

// Pictures, texts and movement like a very busy screen of the game.
class BusyScene {
public:
    BusyScene() {
        auto& hud = *Object::CreateRect("Hud");
        hud.Add<Canvas>();
        const char* pictures[]{"coin", "heart", "card-rare", "button-honey", "tile-on", "shield-badge"};
        for (int i = 0; i < 300; i++) {
            auto& picture = Place(hud, i, 20).Add<Image>();
            picture.sprite = SpriteRef(pictures[i % 6]);
            // Index 3 is "button-honey", the one picture here that is sliced. If the order of the
            // names changes, the 3 has to follow.
            picture.sliced = i % 6 == 3;
            // Only multiples of five get past this, from 0 to 295: these are the 60 tweens in the
            // benchmark's name.
            if (i % 5) continue;
            auto& object = picture.GetObject();
            // The durations spread from 1 to 1.98, so the pictures don't all turn back in the same
            // frame.
            Tween::MoveAnchoredY(object, object.GetRect()->AnchoredPosition().y + 40, 1 + float(i) / 300)
                .Loops(Endless, Loop::YoYo);
        }
        for (int i = 0; i < 150; i++) labels.push_back(&Place(hud, i, 10).Add<Label>());
    }
    // Label 3 shows "Level 13" in frame 10 and "Level 14" in frame 11: no label keeps its text
    // from one frame to the next.
    void Change(int frame) {
        for (size_t i = 0; i < labels.size(); i++) labels[i]->text = "Level " + std::to_string(size_t(frame) + i);
    }

private:
    // Centres the columns around 0. With 20 of them a cell is 54 wide and x goes from -513 to 513,
    // so things 100 wide overlap. 300 things in 20 columns and 150 in 10 both fill 15 rows, with y
    // from -800 to 740.
    static Object& Place(Object& hud, int i, int columns) {
        auto& object = *Object::CreateRect("Thing", &hud);
        object.GetRect()->SetSize({100, 100});
        object.GetRect()->SetAnchoredPosition(
            {1080.f / float(columns) * (float(i % columns) + 0.5f) - 540, float(i / columns) * 110 - 800});
        return object;
    }

    std::vector<Label*> labels;
};

std::vector<RunningGame::Cost> MeasureBusyScene() {
    RunningGame game([] { return ""; });
    BusyScene scene;
    auto run = [&] {
        for (int i = 0; i < 240; i++) {
            scene.Change(i);
            game.RunFrames(1);
        }
    };
    // The first round isn't measured: it takes the cost of whatever is made only once. The second
    // shows the same texts again, from frame 0.
    run();
    return game.Measure(run);
}

const Benchmark mainThread{"frame of 300 pictures, 150 changing labels, 60 tweens", "ms", AtMost(1.2),
                           [] { return MeanMain(MeasureBusyScene()); }};
const Benchmark allThreads{"the same, all threads, where a program draws", "ms", AtMost(34), [] {
                               std::vector<double> times;
                               for (auto& cost : MeasureBusyScene()) times.push_back(cost.all);
                               return Middle(times);
                           }};

const Benchmark memory{"memory held by such a scene", "MB", AtMost(60), [] {
                           RunningGame game([] { return ""; });
                           BusyScene scene;
                           for (int i = 0; i < 480; i++) {
                               scene.Change(i);
                               game.RunFrames(1);
                           }
                           // Read while the scene and the game are still alive, since both are
                           // destroyed only after the result is there.
                           return HeldMemory();
                       }};

// Runs this same program as a child and waits for its exit, so its shutdown counts too. The link
// is resolved here because in the child's shell /proc/self would mean the shell.
const Benchmark start{"from the start to the first tap on the title", "ms", AtMost(1000), [] {
                          auto self = std::filesystem::canonical("/proc/self/exe").string() + " --title";
                          return MiddleTime(5, [&] {
                              if (std::system(self.c_str())) throw std::runtime_error("the game doesn't start");
                          });
                      }};

// A saved account after a year of play is about as long.
struct Entry {
    std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e", name = "Gravecap";
    int kills = 12345;
    float share = 0.123f;
    std::vector<int> levels = {1, 2, 3, 5, 8, 13};
    REFLECT(Entry, void, id, name, kills, share, levels)
};
struct Record {
    // 200 KB over 1560 entries are about 128 bytes each, so a new field in Entry changes the size
    // that is measured.
    std::vector<Entry> entries{1560};
    REFLECT(Record, void, entries)
};

const Benchmark save{"saving a record of 200 KB", "ms", AtMost(2), [] {
                         RunningGame game;
                         Record record;
                         return MiddleTime(50, [&] {
                             // One number differs each time, so the same text is never saved twice
                             // in a row. Making the text is timed along with storing it.
                             record.entries[0].kills++;
                             Preferences::SetText("record", ToSaveText(record));
                         });
                     }};

} // namespace
