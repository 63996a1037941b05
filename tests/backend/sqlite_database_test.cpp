#include <gtest/gtest.h>

#include <thread>

#include "backend/database.h"
#include "platform/io/files.h"

TEST(SqliteDatabase, AWriterGetsItsTurnWhileAnotherNeverPauses) {
    const std::string folder = CreateTempFolder();
    auto connect = [&] { return OpenSqlite(folder + "/test.sqlite", backend::Durability::Relaxed); };
    const std::unique_ptr<backend::Database> database = connect();
    database->Run("CREATE TABLE numbers (value BIGINT)");
    std::jthread busy([&](const std::stop_token& stop) {
        const std::unique_ptr<backend::Database> own = connect();
        while (!stop.stop_requested()) {
            own->Transaction([&] {
                own->Run("INSERT INTO numbers VALUES (1)");
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            });
        }
    });
    while (database->Run("SELECT * FROM numbers").empty()) std::this_thread::yield();
    for (int count = 0; count < 5; ++count) {
        EXPECT_NO_THROW(database->Run("INSERT INTO numbers VALUES (2)"));
        EXPECT_NO_THROW(database->Transaction([&] { database->Run("INSERT INTO numbers VALUES (2)"); }));
    }
    busy = {};
    std::filesystem::remove_all(folder);
}
