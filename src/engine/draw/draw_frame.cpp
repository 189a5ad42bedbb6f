#include "engine/draw/draw_frame.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"

void DrawFrame() {
    Sprites::Step();
    Camera::DrawTextures();
    Screen::Begin(Color::Hex(0x2B1A40));
    Camera::DrawAll();
    Canvas::DrawAll();
    Screen::End();
}
