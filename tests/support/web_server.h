// A web server on this machine, for tests of requests.
#pragma once

#include <arpa/inet.h>
#include <map>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// Answers each request on this machine with what the test wrote for its path; remembers them.
class WebServer {
public:
    WebServer() : listener(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        // The port is left 0, so the system picks a free one and getsockname tells which. Programs
        // that run at the same time don't get in each other's way.
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        listen(listener, 16);
        base = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        // One client after the other: a request without an answer holds up those behind it until
        // its sender gives up.
        thread = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) Serve(client);
        });
    }
    ~WebServer() {
        // Makes the waiting accept fail, which ends the loop. The socket is closed only after the
        // join, as the thread uses it until then.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string base;
    std::map<std::string, std::string> answers; // a path without one is never answered
    // Whole, with head and body, in the order they came; each is added before its answer goes out.
    std::vector<std::string> requests;

private:
    void Serve(int client) {
        std::string text;
        char part[4096];
        auto isWhole = [&] {
            auto head = text.find("\r\n\r\n");
            auto length = text.find("Content-Length: ");
            size_t body = length == text.npos ? 0 : size_t(std::stoi(text.substr(length + 16)));
            // With the blank line found at 80 and a length of 5, the request is whole at 89 bytes.
            return head != text.npos && text.size() >= head + 4 + body;
        };
        while (!isWhole()) {
            auto size = recv(client, part, sizeof part, 0);
            if (size <= 0) return;
            text.append(part, size_t(size));
        }
        requests.push_back(text);
        auto path = text.substr(text.find(' ') + 1);
        auto answer = answers.find(path.substr(0, path.find(' ')));
        if (answer == answers.end()) recv(client, part, sizeof part, 0); // until the other side gives up
        else send(client, answer->second.data(), answer->second.size(), MSG_NOSIGNAL);
    }

    int listener;
    std::thread thread;
};

// The header goes in as it is, so each of its lines must end with "\r\n".
inline std::string Reply(const std::string& status, const std::string& body, const std::string& header = "") {
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + header +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
