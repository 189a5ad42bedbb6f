/*
 * Starts, paces and ends the game on top of SDL. Open checks the files, takes hold of the progress
 * and opens the screen before it asks the game for its first scene. RunFrame then waits for its
 * turn, hands on the events, steps the game and draws it, while Close and Kill both finish through
 * End. The options, the pause and the clock are shared by the whole program, so there is one game
 * at a time.
 */
#include "engine/app.h"

#include <chrono>
#include <mutex>
#include <thread>

#include <SDL2/SDL.h>

#include "engine/assets.h"
#include "engine/definition.h"
#include "engine/device.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/screen.h"
#include "engine/frame.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/memory.h"
#include "engine/random.h"
#include "engine/scenes.h"
#include "engine/sound/speaker.h"
#include "engine/storage/file_lock.h"
#include "engine/storage/preferences.h"
#include "engine/templates.h"
#include "engine/text/texts.h"

namespace {

using Time = std::chrono::steady_clock;

App::Options options;
bool paused = false;
// The moment the next frame is due, and the moment the last one began.
Time::time_point due, lastFrame;
std::unique_ptr<FileLock> progressLock; // until the process ends: what couldn't be saved yet is written last

// After three seconds of standstill the game moves on by 0.1 seconds, not by three.
constexpr float longestFrame = 0.1f; // after a stall the game goes on where it was

void OpenProgress() {
    constexpr std::chrono::seconds toEnd{2}; // for a game that was closed just now
    auto folder = options.data.empty() ? Preferences::DefaultFolder() : options.data;
    std::error_code ignored; // without a folder the game is played from memory
    std::filesystem::create_directories(folder, ignored);
    // The old lock has to go first: an assignment alone would make the new one while the old one
    // is still held, and a second Open would meet its own lock.
    progressLock.reset();
    progressLock = std::make_unique<FileLock>(folder / "progress.lock", toEnd);
    // Comes before the preferences are opened, so a second window doesn't touch the progress.
    if (progressLock->IsElsewhere()) throw App::IsOpenElsewhere(folder.string() + " is in use by another window");
    Preferences::Open(folder);
}

void OpenScreen() {
    int width = options.width, height = options.height;
    constexpr int frame = 80; // for the title bar, above a window that stands in the middle
    SDL_Rect free{0, 0, 1080, 1920 + frame};
    // Headless, or when SDL can't tell, the values above stay and give 1080 x 1920.
    if (!options.headless && !width && SDL_Init(SDL_INIT_VIDEO) == 0) SDL_GetDisplayUsableBounds(0, &free);
    if (!width) {
        // A portrait window of 9 to 16: with 1040 usable pixels the height is 1040 - 80 = 960 and
        // the width 540.
        height = std::min(free.h - frame, 1920);
        width = height * 9 / 16;
    }
    Screen::Open({width, height, options.headless, "Gelmark", "window-icon"});
}

void ChooseLanguage() {
    auto& known = Texts::Locales();
    auto found = std::find(known.begin(), known.end(), options.locale.empty() ? Device::Language() : options.locale);
    // A device's unknown language falls back on the first one known, but an unknown one that was
    // asked for by name is an error.
    if (found != known.end()) Texts::SetLocale(int(found - known.begin()));
    else if (options.locale.empty()) Texts::SetLocale(0);
    else throw std::runtime_error("the game has no language \"" + options.locale + "\"");
}

// Where the game was built, the program that bakes stands beside it. It draws only what has changed.
void BakePictures() {
    auto baker = BakedFolder().parent_path() / "bake_pictures";
    if (!std::filesystem::exists(baker)) return;
    // The quotes keep paths with spaces in one piece.
    auto command = '"' + baker.string() + "\" \"" + (AssetFolder() / "pictures").string() + "\" \"" +
                   (BakedFolder() / "pictures").string() + '"';
    if (std::system(command.c_str())) Log::Error("the pictures can't be baked");
}

void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED: Application::ChangeFocus(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: Application::ChangeFocus(false); break;
    case SDL_WINDOWEVENT_MINIMIZED: App::Pause(true); break;
    case SDL_WINDOWEVENT_RESTORED: App::Pause(false); break;
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
        int width = 0, height = 0;
        // Asks for pixels because on dense displays the window's own size is counted in larger
        // units.
        SDL_GetWindowSizeInPixels(SDL_GetWindowFromID(event.windowID), &width, &height);
        Screen::Resize(width, height);
        break;
    }
    default: break;
    }
}

void HandleEvent(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return Application::Quit();
    // After such a reset the contents of textures may be lost, so they have to be made again.
    if (event.type == SDL_RENDER_DEVICE_RESET || event.type == SDL_RENDER_TARGETS_RESET) return RenewGraphics();
    if (options.headless) return; // only the script has a finger there
    if (event.type == SDL_WINDOWEVENT) HandleWindow(event.window);
    else if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F5 && options.develop) App::Reload();
    else Input::Handle(event);
}

// A phone stops the program as soon as this returns, so that it can't wait for the next frame.
int SDLCALL WatchPhone(void*, SDL_Event* event) {
    if (event->type == SDL_APP_WILLENTERBACKGROUND) App::Pause(true);
    if (event->type == SDL_APP_DIDENTERFOREGROUND) App::Pause(false);
    // No further frame may come, so the game is told here and not through Quit.
    if (event->type == SDL_APP_TERMINATING) Application::OnQuit.Raise();
    return 0;
}

// Answers how long the last frame took.
float WaitForFrame() {
    // At 60 frames a second the next one is due 16666 microseconds after the last was. A late
    // frame moves the beat to now, so that no burst of short frames follows to catch up.
    due = std::max(due + std::chrono::microseconds(1000000 / Screen::targetFrameRate), Time::now());
    std::this_thread::sleep_until(due);
    auto now = Time::now();
    return std::min(std::chrono::duration<float>(now - std::exchange(lastFrame, now)).count(), longestFrame);
}

void End(bool tellGame) {
    // The watcher goes first, so that a late event from the phone can't pause a game that is being
    // taken down.
    SDL_DelEventWatch(WatchPhone, nullptr);
    if (tellGame) Log::Guard("quit", [] { Application::OnQuit.Raise(); });
    // The frame ends while sound and screen are still there.
    Frame::End(tellGame);
    Speaker::Close();
    Screen::Close();
}

} // namespace

void App::Open(const Options& newOptions, const std::function<std::string()>& setUp) {
    static std::once_flag once;
    // Open may be called again after Close, but this preparation is done once per process.
    std::call_once(once, Memory::Prepare);
    options = newOptions;
    // These outlive a closed game, so a new one would otherwise start paused or already quitting.
    paused = Application::quitting = false;
    for (auto* folder : {"data", "scenes", "templates", "texts"})
        if (!GameFiles::Exists(AssetFolder() / folder))
            throw std::runtime_error("files of the game are missing: " + (AssetFolder() / folder).string());
    Sprites::Find(""); // throws when there are no pictures
    ChooseLanguage();
    OpenProgress();
    Scenes::SetAssets(AssetFolder());
    // Without a window a scene is loaded in one go; with one, loading gets a small share of time.
    Scenes::timeForLoading = options.headless ? std::nullopt : std::optional(0.005f);
    Sprites::timeForLoading = {}; // the first picture is shown at once, and whole
    Definitions::SetRoot(AssetFolder() / "data");
    if (options.seed) Chance::Seed(int32_t(*options.seed));

    // The back button then arrives as a key instead of leaving the game.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"); // unlike a film, a game may be left open all night
    OpenScreen();
    if (!options.headless) Speaker::Open();
    SDL_AddEventWatch(WatchPhone, nullptr);
    // Opening the window doesn't count as part of the first frame. What setUp takes after this is
    // cut down by longestFrame.
    due = lastFrame = Time::now();

    try {
        auto first = setUp();
        // The scene asked for replaces the game's own first one, though setUp has run in full. It
        // may be a template or a scene file.
        if (!options.scene.empty()) first = options.scene;
        if (!options.scene.empty() && !Templates::Exists(first) &&
            !GameFiles::Exists(AssetFolder() / "scenes" / (first + ".json")))
            throw std::runtime_error("there is no scene " + first);
        if (!first.empty()) Scenes::Load(first);
    } catch (...) {
        // The screen and the sound are open by now, so they are closed before the error goes on to
        // the caller.
        End(false);
        throw;
    }
}

bool App::RunFrame() {
    // Headless each frame counts the same, for example 1/60 second, however fast the machine is.
    float seconds = options.headless ? 1 / float(Screen::targetFrameRate) : WaitForFrame();
    // Events are read even during a pause, since the one that ends it may be among them.
    for (SDL_Event event; SDL_PollEvent(&event);) HandleEvent(event);
    if (Application::quitting) return false;
    if (paused) return true;
    Frame::Step(seconds);
    if (!options.headless) {
        DrawFrame();
        // Once a scene has been drawn, later pictures are loaded within the same limit as scenes.
        if (!Scenes::Active().name.empty()) Sprites::timeForLoading = Scenes::timeForLoading;
    }
    return !Application::quitting;
}

// The order matters: pictures are baked before they are read, and the scene comes last so that it
// is built from the new files.
void App::Reload() {
    if (options.develop) BakePictures();
    Log::Guard("reload", Sprites::Reload);
    Texts::Reload();
    Templates::Reload();
    Definitions::Reload();
    OnReload.Raise();
    if (auto scene = Scenes::Active(); !scene.name.empty()) Scenes::Load(scene.name);
}

void App::NowAndOnReload(Referable* owner, const std::function<void()>& collect) {
    collect();
    OnReload.Add(owner, collect);
}

void App::Close() { End(true); }
void App::Kill() { End(false); }

void App::Pause(bool newPaused) {
    // A phone may report the same pause twice, as a minimized window and as a move to the
    // background. The second report ends here.
    if (std::exchange(paused, newPaused) == newPaused) return;
    Speaker::SetPaused(paused);
    Log::Guard("pause", [] { (paused ? Application::OnPause : Application::OnResume).Raise(); });
    if (!paused) return;
    // Comes after OnPause, so that what the game stores in answer to it is written too.
    Preferences::Flush();
    Memory::GiveBack(); // the phone ends those first who hold much
}
bool App::IsPaused() { return paused; }
