/*
 * Answers HTTP requests with fixed responses and records them for the test. The constructor binds
 * a port and starts a thread that takes one connection at a time, reads once, replies and closes.
 * Tests add files and read the records meanwhile, so both sides lock `mutex`.
 */
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <map>
#include <mutex>
#include <thread>

// An HTTP server on loopback.
class WebServer {
public:
    // `response` answers every path without a file. With an empty one the server never replies.
    explicit WebServer(std::string response)
        : listener(socket(AF_INET, SOCK_STREAM, 0)), fallback(std::move(response)) {
        // Keeps HTTP clients that honor this variable from sending loopback requests to a
        // configured proxy.
        setenv("no_proxy", "127.0.0.1", 1);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(listen(listener, 32), 0);
        // Port 0 let the system choose a free port; this reads back which one.
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        thread = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) Answer(client);
        });
    }
    ~WebServer() {
        // Makes the blocked `accept` fail, which ends the thread's loop. After the join,
        // `unanswered` belongs to this thread alone.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        for (int client : unanswered) close(client);
        close(listener);
    }

    // Serves `body` at url + name, and returns that address.
    std::string Serve(const std::string& name, const std::string& body) {
        std::lock_guard lock(mutex);
        files[name] = "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
                      "\r\n\r\n" + body;
        return url + name;
    }
    int RequestCount(const std::string& name) {
        std::lock_guard lock(mutex);
        return requestCounts[name];
    }
    std::string LastRequest() {
        std::lock_guard lock(mutex);
        return lastRequest;
    }

    std::string url;

private:
    void Answer(int client) {
        char request[2000] = {};
        // The socket stays open, so the client waits instead of seeing the connection end. With an
        // empty fallback this comes before reading, so files aren't served and requests aren't
        // counted.
        if (fallback.empty() || read(client, request, sizeof request - 1) <= 0) return unanswered.push_back(client);
        std::lock_guard lock(mutex);
        lastRequest = request;
        // "GET /a.txt HTTP/1.1" gives "a.txt", and "GET / HTTP/1.1" an empty name.
        const size_t start = lastRequest.find('/') + 1;
        const std::string name = lastRequest.substr(start, lastRequest.find(' ', start) - start);
        ++requestCounts[name];
        const std::string& response = files.contains(name) ? files[name] : fallback;
        // Without the flag, a client that has hung up would raise SIGPIPE and end the test
        // process.
        send(client, response.data(), response.size(), MSG_NOSIGNAL);
        close(client);
    }

    const int listener;
    const std::string fallback;
    std::mutex mutex;
    std::map<std::string, std::string> files;
    std::map<std::string, int> requestCounts;
    std::string lastRequest;
    std::vector<int> unanswered;
    std::thread thread;
};
