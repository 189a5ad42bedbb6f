// The debug log. Crash reports listen to it.
#pragma once

#include <functional>
#include <string_view>

namespace Log {

enum class Level { Info, Warning, Error };

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);

// Called with every line, after it was written. Answers the last one.
using Listener = std::function<void(Level, std::string_view)>;
Listener SetListener(Listener listener);

// An error in one place is logged with where it happened; the rest goes on.
template <class Call> bool Guard(std::string_view where, Call&& call);

void ReportException(std::string_view where); // inside a catch block

} // namespace Log

template <class Call> bool Log::Guard(std::string_view where, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        ReportException(where);
        return false;
    }
}
