// The SDL renderer and its state, shared by the files of this folder only.
#pragma once

struct SDL_Renderer;
struct SDL_Window;

extern SDL_Renderer* renderer; // null before Screen::Open and after Screen::Close
extern SDL_Window* window;

// Colours can be multiplied by alpha before they are blended, as it should be. Only the plain
// renderer of last resort cannot do that.
extern bool premultiplies;

void RenewTargets(); // textures that are drawn into, after the graphics card has lost them
