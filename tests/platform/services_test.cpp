#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "harness/web_server.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/net/web.h"
#include "platform/os/links.h"
#include "platform/os/local_notifications.h"

namespace {

// Advances frames until the request completes. Requests run in wall-clock time.
WebResponse Wait(const WebRequest& request) {
    auto start = std::chrono::steady_clock::now();
    while (request.IsRunning() && std::chrono::steady_clock::now() - start < std::chrono::seconds(20)) {
        Scene::AdvanceFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(request.IsRunning());
    return request.Response();
}

TEST(ServicesTest, HttpRespondsAsynchronously) {
    World world;
    Web::SetFake({});
    WebServer server("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello");
    WebRequest page = Web::Get(server.url), file = Web::Get("Data/Store/versions.csv");
    EXPECT_TRUE(page.IsRunning());
    EXPECT_TRUE(file.IsRunning());
    EXPECT_TRUE(Wait(page).succeeded);
    EXPECT_EQ(page.Response().text, "hello");
    EXPECT_TRUE(Wait(file).succeeded);
}

TEST(ServicesTest, HttpRefusesABodyBeyondTheLimit) {
    World world;
    Web::SetFake({});
    for (size_t maxSize : {4u, 5u}) {
        WebServer server("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello");
        EXPECT_EQ(Wait(Web::Get(server.url, Web::defaultTimeout, maxSize)).succeeded, maxSize == 5);
    }
}

TEST(ServicesTest, HttpFailuresComplete) {
    World world;
    Web::SetFake({});
    WebServer notFound("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"), silent("");
    WebServer redirecting("HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n");
    for (const std::string& address : {notFound.url, silent.url, redirecting.url, std::string("http://127.0.0.1:1/"),
                                       std::string("Data/nowhere.csv"), std::string("file:///etc/hostname")}) {
        WebResponse response = Wait(Web::Get(address, 0.3f));
        EXPECT_FALSE(response.succeeded) << address;
        EXPECT_NE(response.text, "") << address;
    }
}

TEST(ServicesTest, HttpPostsReportsStatusAndCancels) {
    World world;
    Web::SetFake({});
    WebServer refusing("HTTP/1.1 422 No\r\nContent-Length: 8\r\n\r\ntoo long"), silent("");
    WebResponse response = Wait(Web::Post(refusing.url, {{"id", "7"}, {"text", "a&b c"}}));
    EXPECT_FALSE(response.succeeded);
    EXPECT_EQ(response.status, 422);
    EXPECT_EQ(response.errorBody, "too long");
    EXPECT_TRUE(refusing.LastRequest().starts_with("POST / "));
    EXPECT_TRUE(refusing.LastRequest().ends_with("\r\nid=7&text=a%26b%20c"));

    WebRequest request = Web::Get(silent.url, 60);
    request.Cancel();
    EXPECT_EQ(Wait(request).text, "cancelled");
}

TEST(ServicesTest, FakeHttpTimesOut) {
    World world;
    Web::SetFake(Web::Fake{});
    WebRequest request = Web::Get("https://somewhere.example", 2);
    world.Run(1.9f);
    EXPECT_TRUE(request.IsRunning());
    world.Run(0.2f);
    EXPECT_FALSE(request.IsRunning());
    EXPECT_FALSE(request.Response().succeeded);
}

TEST(ServicesTest, OpensOnlySafeUrls) {
    std::vector<std::string> opened;
    linkOpener = [&](const std::string& address) { return opened.push_back(address), true; };
    const std::vector<std::string> safe = {"https://a.example/?id=1&b=%20", "http://a.example", "mailto:a@b.example",
                                           "market://details?id=a.b"};
    for (const std::string& address : safe) EXPECT_TRUE(OpenLink(address));
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "https://", "", "--help", "/bin/sh",
                                "https://a.example/$(id) x", "https://a.example/\nx", "mailto:a`id`", "HTTPS"}) {
        EXPECT_FALSE(OpenLink(address)) << address;
    }
    EXPECT_EQ(opened, safe);
    linkOpener = {};
}

TEST(ServicesTest, NotificationsFireOnTime) {
    FreshProfile profile;
    std::vector<int> shown;
    notificationHandler = [&](const LocalNotification& notice) { shown.push_back(notice.id); };
    int now = Clock::Seconds();
    LocalNotifications::Schedule({.id = 1, .time = now + 50});
    LocalNotifications::Schedule({.id = 1, .time = now + 100});
    LocalNotifications::Schedule({.id = 2, .time = now + 30, .interval = 60});
    for (int step = 0; step < 12; ++step) {
        LocalNotifications::ShowDue();
        Clock::Advance(10);
    }
    EXPECT_EQ(shown, (std::vector{2, 2, 1}));
    Clock::Advance(1000);   // the device slept
    LocalNotifications::ShowDue();
    EXPECT_EQ(shown.size(), 4u);
    LocalNotifications::CancelAll();
    Clock::Advance(1000);
    LocalNotifications::ShowDue();
    EXPECT_EQ(shown.size(), 4u);
    notificationHandler = {};
}

}   // namespace
