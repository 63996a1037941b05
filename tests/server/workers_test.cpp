/*
 * Tests how Workers slows down an address that has used up its share, first of written bytes, then
 * of computing time. Each test queues its jobs before the loop runs, and the last callback stops
 * the loop. The time that passes then shows what was charged.
 */
#include "server/workers.h"

#include <gtest/gtest.h>

#include <ctime>
#include <filesystem>

#include "platform/io/files.h"

// Even the smallest write costs the disk whole pages, and wears it.
TEST(Workers, AnAddressWritesItsShareOnly) {
    const std::string folder = CreateTempFolder();
    std::vector<std::unique_ptr<backend::Database>> databases;
    while (databases.size() < 3) databases.push_back(OpenSqlite(folder + "/test.sqlite", backend::Durability::Relaxed));
    databases[0]->Run("CREATE TABLE numbers (value BIGINT)");
    databases[0]->Run("INSERT INTO numbers VALUES (0)");

    server::EventLoop loop;
    // The first number is the seconds that a byte costs, the second the bytes that are free at
    // once.
    server::Shares shares({.databaseTime = {}, .writtenBytes = {1.0 / (100 << 10), 100 << 10}});
    server::Workers workers(loop, shares, std::move(databases), 1);
    std::vector<std::string> finished;
    auto write = [&](const std::string& address) {
        workers.Run(
            server::Workers::Worker::Database, address,
            [](backend::Database& database) { database.Run("UPDATE numbers SET value = value + 1"); },
            [&, address](const std::exception_ptr&) {
                finished.push_back(address);
                // 30 writes from the farm and one from elsewhere.
                if (finished.size() == 31) loop.Stop();
            });
    };
    const double start = server::MonotonicSeconds();
    for (int count = 0; count < 30; ++count) write("farm");
    // Queued last, yet it must overtake the farm's waiting writes.
    write("elsewhere");
    loop.Run();
    // 30 writes make 360 KB; 100 KB pass at once, and the other 260 KB take about 2.6 s.
    EXPECT_GT(server::MonotonicSeconds() - start, 2) << "30 writes of 12 KB, at 100 KB at once and 100 KB a second";
    EXPECT_EQ(finished.back(), "farm") << "nobody else waits";
    workers.Finish();
    std::filesystem::remove_all(folder);
}

// With a slow disk, or a database on another machine, a school would soon have used up its share by waiting.
TEST(Workers, AnAddressPaysForComputingButNotForWaiting) {
    std::vector<std::unique_ptr<backend::Database>> databases;
    while (databases.size() < 3) databases.push_back(OpenSqlite(":memory:", backend::Durability::Relaxed));
    server::EventLoop loop;
    // A second of computing costs 20 s, and 0.02 s are free.
    server::Shares shares({.databaseTime = {20, 0.02}});
    server::Workers workers(loop, shares, std::move(databases), 1);
    auto run = [&](const backend::Host::Work& work, const std::function<void()>& done) {
        workers.Run(server::Workers::Worker::Database, "school", work, [done](const std::exception_ptr&) { done(); });
    };
    auto compute = [](backend::Database&) {
        // std::clock counts processor time, so this loop computes for 0.1 s, where a sleep would
        // hardly count.
        for (const std::clock_t start = std::clock(); std::clock() - start < CLOCKS_PER_SEC / 10;) {
        }
    };
    const double start = server::MonotonicSeconds();
    double waited = 0, computed = 0;
    for (int count = 0; count < 10; ++count)
        run([](backend::Database&) { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }, [] {});
    run(compute, [&] { waited = server::MonotonicSeconds(); });
    // This job costs nothing itself, so its delay is what the address still owes for computing.
    run([](backend::Database&) {},
        [&] {
            computed = server::MonotonicSeconds();
            loop.Stop();
        });
    loop.Run();
    // If the 0.2 s of sleeping were charged, they alone would cost about 4 s.
    EXPECT_LT(waited - start, 1.5) << "0.2 s of waiting, and 0.1 s of computing";
    // 0.1 s less the free 0.02 s, times 20, is 1.6 s.
    EXPECT_GT(computed - waited, 1.2);
    workers.Finish();
}
