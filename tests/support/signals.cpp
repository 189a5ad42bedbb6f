// Ctrl+C and "timeout" end the test program at once. SDL would take them for somebody who closes the game, and a test
// that may come much later would fail by that.
#include <SDL2/SDL_hints.h>

[[maybe_unused]] static const bool endsBySignals = SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
