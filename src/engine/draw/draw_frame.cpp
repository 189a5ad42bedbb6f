/*
 * Draws a frame in a fixed order, camera textures before the screen and canvases last; the newest
 * living ScreenCover decides whether the cameras are skipped.
 */
#include "engine/draw/draw_frame.h"

#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/screen.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/font.h"

static std::vector<ScreenCover*> covers;

ScreenCover::ScreenCover(int order) : order(order) {
    // Asked before this one joins the list: afterwards HidesAll would find the new cover itself,
    // not yet preparing, and nothing would be remembered.
    if (!HidesAll()) RememberPictures(Scenes::Active().name); // as long as they are shown
    covers.push_back(this);
}
ScreenCover::~ScreenCover() { std::erase(covers, this); }

bool ScreenCover::HidesAll() { return !covers.empty() && !covers.back()->prepares; }
bool ScreenCover::Prepares() { return !covers.empty() && covers.back()->prepares; }

void DrawFrame() {
    Sprites::Step();
    bool hidden = ScreenCover::HidesAll();
    if (!hidden) Camera::DrawTextures();
    Screen::Begin(Color::Hex(0x2B1A40));
    if (!hidden) Camera::DrawAll();
    Canvas::DrawAll(hidden ? covers.back()->order : INT_MIN);
    Screen::End();
}

void RenewGraphics() {
    Sprites::Release();
    Font::Release();
    RenewTargets();
}
