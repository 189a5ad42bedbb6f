// One picture of the game.
#pragma once

// The cameras in their order, then the interface; shown on the screen when it is done.
// The application loop calls it after Frame::Step.
void DrawFrame();

// After the graphics card has lost everything, as it may while a phone sleeps.
void RenewGraphics();
