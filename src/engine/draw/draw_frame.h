// Draws one frame: the cameras' views of the world, then the interface.
#pragma once

#include <string>

// The cameras in their order, then the interface; shown on the screen when it is done.
// The application loop calls it after Frame::Step.
void DrawFrame();

// What fills the screen for a while: nothing but canvases of its order, or higher ones, is drawn. Once it prepares,
// the rest is drawn as well, though unseen and without the small pictures that the frame has no time to load.
class ScreenCover {
public:
    explicit ScreenCover(int order);
    ~ScreenCover();
    ScreenCover(const ScreenCover&) = delete;
    ScreenCover& operator=(const ScreenCover&) = delete;

    void Prepare() { prepares = true; }

    static bool HidesAll();
    static bool Prepares();

private:
    int order;
    bool prepares = false;
    friend void DrawFrame();
};

// Something in it is shown in a coarser form, because its picture is still being read.
bool ArePicturesComing();

// Reads ahead what a scene showed when it was left the last time, and its backdrop in any case.
void ExpectPictures(const std::string& scene, const std::string& backdrop = "");
void RememberPictures(const std::string& scene);

// After the graphics card has lost everything, as it may while a phone sleeps.
void RenewGraphics();
