#include "engine/draw/screen.h"

#include <SDL2/SDL.h>

#include "engine/draw/draw.h"
#include "engine/draw/renderer.h"
#include "engine/log.h"

SDL_Renderer* renderer = nullptr;
SDL_Window* window = nullptr;

namespace {
constexpr vec2 reference{1080, 1920};
std::unique_ptr<Texture> frame; // what is drawn, in pixels of the window
Insets safeArea;
} // namespace

void Screen::Open(const Options& options) {
    // Without a window the graphics library draws in memory; the plain renderer is the last resort.
    if (options.hidden) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    if (SDL_Init(SDL_INIT_VIDEO) != 0 && options.hidden) {
        SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_Init(SDL_INIT_VIDEO);
    }
    auto flags = options.hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, Uint32(flags));
    if (!window) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
    renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE);
    if (!renderer) renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    if (!renderer) throw std::runtime_error(std::string("no renderer: ") + SDL_GetError());
    Resize(options.width, options.height);
}

void Screen::Resize(int width, int height) { frame = std::make_unique<Texture>(width, height, Texture::Use::Target); }

void Screen::Close() {
    frame = nullptr;
    if (renderer) SDL_DestroyRenderer(std::exchange(renderer, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_Quit();
}

float Screen::PixelsPerUnit() {
    return frame ? std::min(float(frame->width) / reference.x, float(frame->height) / reference.y) : 1;
}

vec2 Screen::Size() { return frame ? vec2(frame->width, frame->height) / PixelsPerUnit() : reference; }

Insets Screen::SafeArea() { return safeArea; }
void Screen::SetSafeArea(Insets area) { safeArea = area; }

vec2 Screen::FromWindow(float x, float y) { return vec2(x / PixelsPerUnit(), Size().y - y / PixelsPerUnit()); }

void Screen::Begin(Color clear) { Draw::SetTarget(frame.get(), Size(), clear); }

void Screen::End() {
    Draw::Flush();
    SDL_SetRenderTarget(renderer, nullptr);
    SDL_RenderCopy(renderer, frame->handle, nullptr, nullptr);
    SDL_RenderPresent(renderer);
}

Pixels Screen::Read() {
    Draw::Flush();
    return frame->Read();
}
