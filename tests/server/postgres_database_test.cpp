/*
 * Checks when a lost connection leads to a second attempt, by counting in a sequence how often a
 * statement ran.
 */
#include "server/postgres_database.h"

#include <gtest/gtest.h>

#include "harness/test_database.h"

// The first statement after "RESTART" ends its own connection while it runs. A sequence counts the statements, as no
// rollback undoes that.
#define LOSE_CONNECTION_ONCE "SELECT CASE WHEN nextval('runs') = 1 THEN pg_terminate_backend(pg_backend_pid()) END"

TEST(PostgresDatabase, AStatementThatLosesItsConnectionIsRepeatedOnlyIfItCannotWrite) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "needs tools/with_postgresql.sh";
    const std::unique_ptr<backend::Database> database = server::OpenPostgres(NewPostgresAddress());
    database->Run("CREATE SEQUENCE runs");
    database->Run("CREATE TABLE written (value BOOLEAN)");
    // Returns the sequence's last value, plus a note if the body threw.
    auto runs = [&](const std::function<void()>& body) {
        database->Run("ALTER SEQUENCE runs RESTART");
        std::string result;
        try {
            body();
        } catch (const backend::DatabaseError&) {
            result = ", failed";
        }
        return database->Run("SELECT last_value FROM runs")[0].Text(0) + result;
    };
    // The first run draws 1 and cuts its connection; the repetition draws 2 and succeeds.
    EXPECT_EQ(runs([&] { database->Run(LOSE_CONNECTION_ONCE); }), "2");
    // The same query feeding an INSERT could write twice, so it runs once and the error reaches
    // the caller.
    EXPECT_EQ(runs([&] { database->Run("INSERT INTO written " LOSE_CONNECTION_ONCE); }), "1, failed");
    EXPECT_EQ(runs([&] { database->Transaction([&] { database->Run(LOSE_CONNECTION_ONCE); }); }), "1, failed");
}
