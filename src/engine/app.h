// App: opens the window (or none, headless), passes on the system's events such as pause and focus, and runs the
// frames.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/event.h"

class App {
public:
    struct Options {
        std::filesystem::path data;   // where progress is kept; empty: the platform's usual place
        std::string locale;           // empty: the device's language
        std::string scene;            // a scene or a template to open instead of the game's first scene
        int width = 0, height = 0;    // of the window in pixels; 0: what fits the screen, 1080 x 1920 without one
        bool headless = false;        // no window, and time that runs as fast as the machine allows
        bool develop = false;         // F5 reads changed data, templates and pictures again
        std::optional<uint32_t> seed; // for looks and sounds
    };
    // Somebody plays on the same progress in another window. Each would write over what the other has earned.
    struct IsOpenElsewhere : std::runtime_error {
        using runtime_error::runtime_error;
    };
    // setUp is the game: it names its scenes, makes what lives as long as the application and
    // answers which scene opens first, if any.
    static void Open(const Options& options, const std::function<std::string()>& setUp);

    // In a window a frame takes its time and is shown; without one it is over at once, and DrawFrame
    // draws it when somebody looks. Answers false once the game has been quit.
    static bool RunFrame();

    // What F5 does while a game is developed: bakes changed pictures, reads all files again and opens the scene anew.
    static void Reload();
    static inline Event<> OnReload; // the files are read, the scene isn't there yet
    static void NowAndOnReload(Referable* owner, const std::function<void()>& collect);

    static void Close(); // a clean end
    static void Kill();  // without a word to the game, as a phone does it: only what was saved is left

    static void Pause(bool paused); // a paused game gets no frames
    static bool IsPaused();
};
