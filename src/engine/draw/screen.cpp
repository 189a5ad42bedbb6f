/*
 * Opens the window and its renderer, or a picture in memory, and converts between pixels and
 * interface units. Open has to come first, as it makes the globals that drawing uses; a frame then
 * runs from Begin to End. Where drawing goes hangs on frame: if set, it is the target, and null
 * stands for the window. Resize keeps pixels up to date, and Size and PixelsPerUnit follow from
 * it.
 */
#include "engine/draw/screen.h"

#include <SDL2/SDL.h>

#include "engine/draw/device.h"
#include "engine/draw/draw.h"
#include "engine/draw/draw_frame.h"
#include "engine/log.h"
#include "engine/ui/font.h"

SDL_Renderer* renderer = nullptr;
SDL_Window* window = nullptr;
bool premultiplies = true;

namespace {

constexpr vec2 reference{1080, 1920};
ivec2 pixels{0};                // of the window
std::unique_ptr<Texture> frame; // what is drawn, unless it goes to the window itself
Insets safeArea;
bool hidden = false;

SDL_Renderer* MakeRenderer() {
    auto* made = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE);
    if (made) return made;
    Log::Info(std::string("drawing without the graphics card: ") + SDL_GetError());
    return SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
}

void SetIcon(const Sprite& sprite) {
    Texture picture(256, 256, Texture::Use::Target);
    Draw::SetTarget(&picture, sprite.size);
    Draw::Picture(&sprite, {}, mat4(1), {vec2(0), sprite.size});
    auto pixels = picture.Read();
    // The surface borrows the pixels, so they have to live until it is freed; SDL keeps a copy of
    // its own for the window.
    auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data.data(), pixels.width, pixels.height, 32,
                                                       pixels.width * 4, SDL_PIXELFORMAT_ABGR8888);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

} // namespace

void Screen::Open(const Options& options) {
    hidden = options.hidden;
    // Without a window the graphics library draws in memory; the plain renderer is the last resort.
    if (hidden) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // SDL reads these hints when it makes textures and the renderer, so they come before both.
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0 && hidden) {
        SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_Init(SDL_INIT_VIDEO);
    }
    std::string_view driver = SDL_GetCurrentVideoDriver() ? SDL_GetCurrentVideoDriver() : "";
    // A driver without a display is accepted if hidden or the environment asks for it; otherwise
    // the game would run unseen.
    if (!hidden && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy" || driver.empty()))
        throw std::runtime_error("there is no display; --headless plays without one");
    auto flags = hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, Uint32(flags));
    if (!window) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
    renderer = MakeRenderer();
    if (!renderer) throw std::runtime_error(std::string("no renderer: ") + SDL_GetError());
    // For colours already multiplied by their alpha: the source is added whole, and the target
    // keeps 1 - alpha of itself. A renderer that can't blend this way answers with an error, and
    // premultiplies becomes false.
    auto over =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    premultiplies = SDL_SetRenderDrawBlendMode(renderer, over) == 0;
    int width = options.width, height = options.height;
    if (!hidden) SDL_GetRendererOutputSize(renderer, &width, &height); // finer than the window on some screens
    Resize(width, height);
    if (auto* icon = hidden ? nullptr : Sprites::Find(options.icon)) SetIcon(*icon);
}

void Screen::Resize(int width, int height) {
    // A size of 0 or less is ignored, so the last good one stays; the same size again keeps the
    // frame and what is drawn in it.
    if (width <= 0 || height <= 0 || pixels == ivec2(width, height)) return;
    pixels = {width, height};
    if (hidden) frame = std::make_unique<Texture>(width, height, Texture::Use::Target);
}

void Screen::Close() {
    // Textures belong to the SDL renderer, so they go before it, and the renderer goes before its
    // window.
    frame = nullptr;
    pixels = ivec2(0);
    TexturePool::Clear();
    Sprites::Release();
    Font::Release();
    if (renderer) SDL_DestroyRenderer(std::exchange(renderer, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

float Screen::PixelsPerUnit() {
    // The tighter side decides, so that the whole reference fits: 1080 x 2400 pixels give min(1,
    // 1.25) = 1, and Size then grows to 1080 x 2400 units. Before Open it is 1.
    return pixels.x ? std::min(float(pixels.x) / reference.x, float(pixels.y) / reference.y) : 1;
}

vec2 Screen::Size() { return pixels.x ? vec2(pixels) / PixelsPerUnit() : reference; }

Insets Screen::SafeArea() { return safeArea; }
void Screen::SetSafeArea(Insets area) { safeArea = area; }

vec2 Screen::FromWindow(float x, float y) {
    int width = 0, height = 0;
    if (window) SDL_GetWindowSize(window, &width, &height);
    // Without a window x and y are taken as pixels of the frame. They count down from the top,
    // units up from the bottom.
    if (hidden || width == 0 || height == 0) return vec2(x / PixelsPerUnit(), Size().y - y / PixelsPerUnit());
    // A window may be measured in coarser points than pixels, so shares are used: (100, 200) in
    // 400 x 800 lies at a quarter of the width and three quarters of the height.
    vec2 share(x / float(width), y / float(height));
    return vec2(share.x, 1 - share.y) * Size();
}

void Screen::Begin(Color clear) {
    Draw::triangles = Draw::batches = 0;
    Draw::SetTarget(frame.get(), Size(), clear);
}

void Screen::End() {
    Draw::Flush();
    if (frame) SDL_RenderFlush(renderer);
    else SDL_RenderPresent(renderer);
}

Pixels Screen::Read() {
    if (frame) return frame->Read();
    // A window gives nothing back: the same once more, into a texture.
    frame = std::make_unique<Texture>(pixels.x, pixels.y, Texture::Use::Target);
    DrawFrame();
    // Leaves frame null again, so that the next Begin draws to the window.
    return std::exchange(frame, nullptr)->Read();
}
