/*
 * Sends real requests to a small web server within the test and checks how each outcome is told:
 * success, an error status, damaged data or no connection. Send drives the task step by step until
 * it is done, as a game would do frame by frame. The server notes the requests it gets, so the
 * tests can also see what was really sent, including what follows a redirect.
 */
#include "engine/net/http.h"

#include <unistd.h>

#include <gtest/gtest.h>

#include "support/web_server.h"

namespace {

Http::Answer Send(Http::Request request) {
    // The task gets on only while Step is called; the timeout in the request is what ends a wait
    // for a silent server.
    auto task = Http::Send(std::move(request));
    while (!task.Step()) usleep(200);
    return task.Result();
}

TEST(HttpTest, TellsTheKindsOfResults) {
    WebServer server;
    // There is no entry for "/silent", which is asked for below to see a request run into its
    // timeout.
    server.answers = {
        {"/good", Reply("200 OK", "hello")},
        {"/empty", Reply("204 No Content", "")},
        {"/missing", Reply("404 Not Found", "nothing here")},
        {"/broken", Reply("500 Internal Server Error", "")},
        {"/short", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\ncut"},
        {"/long", Reply("200 OK", std::string(2000, 'x'))},
        {"/garbled", Reply("200 OK", "no zip", "Content-Encoding: gzip\r\n")},
        {"/away", Reply("302 Found", "", "Location: http://localhost:1/\r\n")},
        {"/ring", Reply("302 Found", "", "Location: /ring\r\n")},
    };
    struct Case {
        std::string address;
        Http::Result result;
        int status;
        std::string body;
    };
    // A body that was cut off is kept as far as it came, but one above the limit (2000 of 1000
    // bytes) is dropped. A redirect to another host or in a ring ends with its own status 302.
    // Status 0 means that no answer came at all; "https" before the rest of the server's address
    // fails because it speaks plain HTTP.
    for (auto& expected : {
             Case{server.base + "/good", Http::Result::Success, 200, "hello"},
             Case{server.base + "/empty", Http::Result::Success, 204, ""},
             Case{server.base + "/missing", Http::Result::HttpError, 404, "nothing here"},
             Case{server.base + "/broken", Http::Result::HttpError, 500, ""},
             Case{server.base + "/short", Http::Result::DataError, 200, "cut"},
             Case{server.base + "/long", Http::Result::DataError, 200, ""},
             Case{server.base + "/garbled", Http::Result::DataError, 200, ""},
             Case{server.base + "/away", Http::Result::HttpError, 302, ""},
             Case{server.base + "/ring", Http::Result::HttpError, 302, ""},
             Case{server.base + "/silent", Http::Result::ConnectionError, 0, ""},
             Case{"http://127.0.0.1:1/", Http::Result::ConnectionError, 0, ""},
             Case{"https" + server.base.substr(4) + "/good", Http::Result::ConnectionError, 0, ""},
             Case{"http://example.invalid/", Http::Result::ConnectionError, 0, ""},
             Case{"file:///etc/hostname", Http::Result::ConnectionError, 0, ""},
             Case{"", Http::Result::ConnectionError, 0, ""},
         }) {
        auto answer = Send({.address = expected.address, .timeout = 0.3f, .sizeLimit = 1000});
        EXPECT_EQ(answer.result, expected.result) << expected.address << ": " << answer.error;
        EXPECT_EQ(answer.status, expected.status) << expected.address;
        EXPECT_EQ(answer.body, expected.body) << expected.address;
        // There is an error text exactly when there was no success.
        EXPECT_EQ(answer.error.empty(), expected.result == Http::Result::Success) << expected.address;
    }
}

TEST(HttpTest, SendsHeadersAndForms) {
    WebServer server;
    server.answers = {{"/form", Reply("200 OK", "")},
                      {"/moved", Reply("303 See Other", "", "Location: /form\r\n")},
                      {"/again", Reply("307 Temporary Redirect", "", "Location: /form\r\n")}};
    Http::Pairs headers{{"Authorization", "Bearer abc"}};
    Http::Pairs form{{"message", "a&b=c +é\n"}, {"stars", "5"}};
    for (auto* path : {"/form", "/moved", "/again"})
        EXPECT_EQ(Send({.address = server.base + path, .headers = headers, .form = form}).result,
                  Http::Result::Success);
    // One request for "/form" and two for each redirect. After 303 the second is a GET without the
    // form (number 2), after 307 it is the same POST again (number 4).
    ASSERT_EQ(server.requests.size(), 5u);
    // Bytes are escaped one by one: a space is %20 and not a plus, and é is two bytes in UTF-8.
    std::string written = "message=a%26b%3Dc%20%2B%C3%A9%0A&stars=5";
    for (int posted : {0, 1, 3, 4})
        EXPECT_TRUE(server.requests[size_t(posted)].ends_with("\r\n\r\n" + written)) << posted;
    EXPECT_TRUE(server.requests[2].starts_with("GET /form "));
    for (auto& request : server.requests) EXPECT_NE(request.find("Authorization: Bearer abc\r\n"), request.npos);

    // A line break would smuggle in a second header, so the request fails before anything is sent;
    // the count stays at 5.
    headers[0].second += "\r\nHost: elsewhere";
    EXPECT_EQ(Send({.address = server.base + "/form", .headers = headers}).result, Http::Result::ConnectionError);
    EXPECT_EQ(server.requests.size(), 5u);
}

TEST(HttpTest, RunsSeveralAtOnceAndLetsGoOfThoseGivenUp) {
    WebServer server;
    server.answers = {{"/good", Reply("200 OK", "hello")}};
    auto first = Http::Send({.address = server.base + "/good"}),
         second = Http::Send({.address = server.base + "/good"});
    // Added up rather than joined by &&, which would not step the second while the first is still
    // busy.
    for (bool done = false; !done; usleep(200)) done = int(first.Step()) + int(second.Step()) == 2;
    EXPECT_EQ(first.Result().body + second.Result().body, "hellohello");

    {
        // Given up by leaving the block unfinished; the request after it must still get through.
        auto givenUp = Http::Send({.address = server.base + "/silent"});
        for (int frames = 0; frames < 50; frames++, usleep(200)) EXPECT_FALSE(givenUp.Step());
    }
    EXPECT_EQ(Send({.address = server.base + "/good", .timeout = 5}).body, "hello");
}

} // namespace
