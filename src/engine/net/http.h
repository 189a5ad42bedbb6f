// Requests to web servers. They run beside the game and are looked at once a frame.
//
//     Http::Request request{address};
//     auto answer = co_await Http::Send(request);
//     if (answer.result == Http::Result::Success) Read(answer.body);
//
// Only encrypted connections with a valid certificate, except to this very machine.
// Redirects are followed within the same host.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect.h"
#include "engine/task.h"

namespace Http {

using Pairs = std::vector<std::pair<std::string, std::string>>;

enum class Result { Success, ConnectionError, HttpError, DataError };
REFLECT_ENUM(Result, Success, ConnectionError, HttpError, DataError)

struct Request {
    std::string address; // an empty one answers "not available" at once
    Pairs headers = {};
    Pairs form = {}; // posted as a web form when there is any, else it is a GET
    float timeout = 30;
    size_t sizeLimit = 4 << 20; // of the answer; a longer one is a data error
};

struct Answer {
    Result result = Result::ConnectionError;
    int status = 0; // of HTTP; 0 without an answer
    std::string body;
    std::string error; // what went wrong, for the log
};

// The request ends with its task, whichever way that ends.
Task<Answer> Send(Request request);

} // namespace Http
