// The window, or a picture in memory when there is none to show it on.
#pragma once

#include "engine/draw/texture.h"

class Screen {
public:
    struct Options {
        int width = 1080, height = 1920; // of the window, or in pixels without one
        bool hidden = false;             // plays without a window
        std::string title, icon;         // of the window; the icon is a sprite
    };
    static void Open(const Options& options);
    static void Close();

    static vec2 Size(); // in units: at least 1080 x 1920
    static float PixelsPerUnit();
    static Insets SafeArea();                  // notches and rounded corners, in units from the edges
    static void SetSafeArea(Insets area);      // from the phone, or for tests
    static void Resize(int width, int height); // in pixels; the window has changed

    static void Begin(Color clear);
    static void End();    // shows the frame
    static Pixels Read(); // the frame as it stands, after what was drawn so far

    static vec2 FromWindow(float x, float y); // of a mouse or a finger, to units

    static inline int targetFrameRate = 60;
};
