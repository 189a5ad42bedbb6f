// What the engine costs, and how much of that is its own doing.
#include <cmath>
#include <filesystem>
#include <fstream>

#include <SDL2/SDL.h>

#include "benchmark.h"
#include "engine/draw/draw_frame.h"
#include "engine/frame.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// ---- the same triangles through SDL alone: whatever the engine draws can be recorded and drawn again.

namespace {
struct Recorded {
    SDL_Texture* texture;
    SDL_BlendMode mode;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
};
std::vector<Recorded> recorded;
bool recording = false;
} // namespace

bool withoutGraphicsCard = false;

extern "C" {
int __real_SDL_RenderGeometry(SDL_Renderer*, SDL_Texture*, const SDL_Vertex*, int, const int*, int);
int __wrap_SDL_RenderGeometry(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Vertex* vertices, int vertexCount,
                              const int* indices, int indexCount) {
    if (recording) {
        SDL_BlendMode mode;
        if (texture) SDL_GetTextureBlendMode(texture, &mode);
        else SDL_GetRenderDrawBlendMode(renderer, &mode);
        recorded.push_back({texture, mode, {vertices, vertices + vertexCount}, {indices, indices + indexCount}});
    }
    if (withoutGraphicsCard) return 0;
    return __real_SDL_RenderGeometry(renderer, texture, vertices, vertexCount, indices, indexCount);
}
}

namespace {

// Pictures, texts and movement like a busy screen of the game.
class BusyScene {
public:
    BusyScene() {
        auto& hud = *Object::CreateRect("Hud");
        hud.Add<Canvas>();
        const char* pictures[]{"coin", "heart", "card-rare", "button-honey", "tile-on", "shield-badge"};
        for (int i = 0; i < 300; i++) {
            auto& picture = Place(hud, i, 20).Add<Image>();
            picture.sprite = SpriteRef(pictures[i % 6]);
            picture.sliced = i % 6 == 3;
            if (i % 5) continue;
            auto& object = picture.GetObject();
            Tween::MoveAnchoredY(object, object.GetRect()->AnchoredPosition().y + 40, 1 + float(i) / 300)
                .Loops(Endless, Loop::YoYo);
        }
        for (int i = 0; i < 150; i++) Place(hud, i, 10).Add<Label>().text = "Level " + std::to_string(i);
    }

private:
    static Object& Place(Object& hud, int i, int columns) {
        auto& object = *Object::CreateRect("Thing", &hud);
        object.GetRect()->SetSize({100, 100});
        object.GetRect()->SetAnchoredPosition(
            {1080.f / float(columns) * (float(i % columns) + 0.5f) - 540, float(i / columns) * 110 - 800});
        return object;
    }
};

SDL_Renderer* Renderer() { return SDL_GetRenderer(SDL_GetWindowFromID(1)); }

// Waits for the graphics card, or whatever stands in for it: it works while we measure something else.
void Finish() {
    uint32_t pixel;
    SDL_Rect corner{0, 0, 1, 1};
    SDL_RenderReadPixels(Renderer(), &corner, SDL_PIXELFORMAT_ABGR8888, &pixel, 4);
}

// The middle ones of many frames, in milliseconds.
struct FrameCosts {
    double update = 0, draw = 0, bare = 0;
};

void DrawRecorded(SDL_Texture* target) {
    SDL_SetRenderTarget(Renderer(), target);
    SDL_RenderClear(Renderer());
    for (auto& [texture, mode, vertices, indices] : recorded) {
        if (texture) SDL_SetTextureBlendMode(texture, mode);
        SDL_SetRenderDrawBlendMode(Renderer(), mode);
        __real_SDL_RenderGeometry(Renderer(), texture, vertices.data(), int(vertices.size()), indices.data(),
                                  int(indices.size()));
    }
}

FrameCosts MeasureFrames() {
    RunningGame game;
    BusyScene scene;
    game.RunFrames(30);
    recording = true;
    DrawFrame();
    recording = false;
    auto* target = SDL_CreateTexture(Renderer(), SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_TARGET, 1080, 1920);

    // In turns, so that whatever else happens on this machine slows all of them.
    std::vector<double> update, draw, bare;
    auto time = [](std::vector<double>& times, const std::function<void()>& run) {
        double began = Now();
        run();
        Finish();
        times.push_back(Now() - began);
    };
    for (int i = 0; i < 200; i++) {
        time(update, [] { Frame::Step(1 / 60.f); });
        time(draw, DrawFrame);
        time(bare, [&] { DrawRecorded(target); });
    }
    SDL_DestroyTexture(target);
    recorded.clear();
    return {Middle(update), Middle(draw), Middle(bare)};
}

const FrameCosts& Costs() {
    static const auto costs = MeasureFrames();
    return costs;
}

// A saved account after a year of play is about as long.
struct Entry {
    std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e", name = "Gravecap";
    int kills = 12345;
    float share = 0.123f;
    std::vector<int> levels = {1, 2, 3, 5, 8, 13};
    REFLECT(Entry, void, id, name, kills, share, levels)
};
struct Record {
    std::vector<Entry> entries{1560};
    REFLECT(Record, void, entries)
};

double Memory() { // in MB, as the system counts it for this process
    long total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

const Benchmark start{"from the start to the first interactive frame", "ms", AtMost(1000), [] {
                          auto self = std::filesystem::canonical("/proc/self/exe").string() + " --first-frame";
                          return MiddleTime(5, [&] {
                              if (std::system(self.c_str())) throw std::runtime_error("the game doesn't start");
                          });
                      }};

const Benchmark longest{"longest frame after the first second, scene changes included", "ms", AtMost(16), [] {
                            RunningGame game;
                            game.RunFrames(60);
                            Finish();
                            Scenes::timeForLoading = Sprites::timeForLoading = 0.005f;
                            double most = 0;
                            const char* backdrops[]{"backdrop-city", "backdrop-meadow", "backdrop-tower"};
                            for (int i = 0; i < 300; i++) {
                                if (i % 100 == 30) Scenes::Load(Scenes::Active().name);
                                if (i % 100 == 50) {
                                    auto* canvas = Scenes::FindFirst<Canvas>();
                                    auto& backdrop = *Object::CreateRect("Backdrop", &canvas->GetObject());
                                    backdrop.GetRect()->SetSize({1440, 1920});
                                    backdrop.Add<Image>().sprite = SpriteRef(backdrops[i / 100]);
                                }
                                double began = WorkTime();
                                game.RunFrames(1);
                                SDL_RenderFlush(Renderer());
                                most = std::max(most, WorkTime() - began);
                                Finish();
                            }
                            return most;
                        }};

const Benchmark update{"update of 300 sprites, 150 labels, 60 tweens", "ms", {}, [] { return Costs().update; }};
const Benchmark draw{"drawing them", "ms", {}, [] { return Costs().draw; }};
const Benchmark bare{"the same triangles through SDL alone", "ms", {}, [] { return Costs().bare; }};
const Benchmark share{"update and drawing as a multiple of that", "", AtMost(1.5),
                      [] { return (Costs().update + Costs().draw) / Costs().bare; }};
const Benchmark memory{"memory with that scene", "MB", {}, [] {
                           RunningGame game;
                           BusyScene scene;
                           game.RunFrames(30);
                           return Memory();
                       }};

const Benchmark save{"saving a record of 200 KB", "ms", AtMost(2), [] {
                         RunningGame game;
                         Record record;
                         return MiddleTime(50, [&] {
                             record.entries[0].kills++;
                             Preferences::SetText("record", ToSaveText(record));
                         });
                     }};

} // namespace
