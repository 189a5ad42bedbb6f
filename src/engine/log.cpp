/*
 * Writes each message to stderr with the prefix of its level, then hands the bare text to a single
 * listener that can be swapped.
 */
#include "engine/log.h"

#include <cstdio>
#include <exception>
#include <string>

namespace {
// Never destroyed: what ends last may still have something to say.
auto& listener = *new Log::Listener;

void Write(Log::Level level, const char* prefix, std::string_view text) {
    // The precision carries the length, as a string_view need not end in a zero.
    std::fprintf(stderr, "%s%.*s\n", prefix, int(text.size()), text.data());
    if (listener) listener(level, text);
}
} // namespace

void Log::Info(std::string_view text) { Write(Level::Info, "", text); }
void Log::Warning(std::string_view text) { Write(Level::Warning, "warning: ", text); }
void Log::Error(std::string_view text) { Write(Level::Error, "error: ", text); }

Log::Listener Log::SetListener(Listener newListener) { return std::exchange(listener, std::move(newListener)); }

void Log::ReportException(std::string_view where) {
    try {
        // Throws the caught exception again to learn its type; outside a catch block this would
        // end the program.
        throw;
    } catch (const std::exception& error) {
        Error(std::string(where) + ": " + error.what());
    } catch (...) {
        Error(std::string(where) + ": unknown exception");
    }
}
