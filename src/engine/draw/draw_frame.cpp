#include "engine/draw/draw_frame.h"

#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/font.h"

void DrawFrame() {
    Sprites::Step();
    Camera::DrawTextures();
    Screen::Begin(Color::Hex(0x2B1A40));
    Camera::DrawAll();
    Canvas::DrawAll();
    Screen::End();
}

void RenewGraphics() {
    Sprites::Release();
    Font::Release();
    RenewTargets();
}
