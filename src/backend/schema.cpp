#include "backend/schema.h"

#include "backend/secrets.h"

namespace backend {

namespace {

struct Step {
    int migration;
    Sql sql;
};

// Never change a step that has been released: append steps with the next number.
constexpr Step steps[] = {
    // One row. `version` counts the publications.
    {1, "CREATE TABLE service (identity TEXT NOT NULL, version BIGINT NOT NULL, published TEXT NOT NULL)"},

    {1, R"(CREATE TABLE pilots (
               id TEXT PRIMARY KEY, name_key TEXT NOT NULL UNIQUE, name TEXT NOT NULL, avatar TEXT NOT NULL,
               password_hash TEXT NOT NULL))"},
    // A row holds the whole profile, so that a leaderboard needs one lookup for each entry.
    {1, R"(CREATE TABLE accounts (
               id TEXT PRIMARY KEY, pilot TEXT UNIQUE REFERENCES pilots, is_computer BIGINT NOT NULL DEFAULT 0,
               name TEXT NOT NULL DEFAULT '', avatar TEXT NOT NULL DEFAULT '', country TEXT NOT NULL DEFAULT '',
               campaign BIGINT NOT NULL DEFAULT 0, endless BIGINT NOT NULL DEFAULT 0, hard BIGINT NOT NULL DEFAULT 0,
               stars BIGINT NOT NULL DEFAULT 0, league BIGINT NOT NULL DEFAULT 0,
               league_season BIGINT NOT NULL DEFAULT 0, last_active BIGINT NOT NULL DEFAULT 0))"},
    {1, R"(CREATE TABLE devices (
               key_hash TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts DEFERRABLE INITIALLY DEFERRED,
               linked BIGINT NOT NULL))"},
    {1, "CREATE INDEX devices_by_account ON devices (account)"},

    {1, R"(CREATE TABLE user_data (
               account TEXT NOT NULL REFERENCES accounts, name TEXT NOT NULL, size BIGINT NOT NULL, value TEXT NOT NULL,
               PRIMARY KEY (account, name)))"},
    {1, R"(CREATE TABLE deleted_mail (
               account TEXT NOT NULL REFERENCES accounts, mail TEXT NOT NULL, PRIMARY KEY (account, mail)))"},
    {1, "CREATE TABLE support (account TEXT NOT NULL REFERENCES accounts, sent BIGINT NOT NULL, body TEXT NOT NULL)"},
    {1, "CREATE TABLE events (account TEXT NOT NULL REFERENCES accounts, sent BIGINT NOT NULL, batch TEXT NOT NULL)"},
    {1, "CREATE INDEX events_by_time ON events (sent)"},

    // See rankings.cpp.
    {1, R"(CREATE TABLE rankings (
               account TEXT NOT NULL REFERENCES accounts, board BIGINT NOT NULL, value BIGINT NOT NULL,
               sort_key BIGINT NOT NULL, PRIMARY KEY (account, board)))"},
    {1, "CREATE INDEX rankings_in_order ON rankings (board, sort_key, value, account)"},
    {1, R"(CREATE TABLE value_counts (
               board BIGINT NOT NULL, value BIGINT NOT NULL, players BIGINT NOT NULL, arrivals BIGINT NOT NULL,
               PRIMARY KEY (board, value)))"},

    {1, "CREATE TABLE channels (name TEXT PRIMARY KEY, last_number BIGINT NOT NULL)"},
    {1, R"(CREATE TABLE chat (
               channel TEXT NOT NULL, number BIGINT NOT NULL, sender TEXT NOT NULL, name TEXT NOT NULL,
               avatar TEXT NOT NULL, body TEXT NOT NULL, PRIMARY KEY (channel, number)))"},

    {2, R"(CREATE TABLE block_counts (
               board BIGINT NOT NULL, value BIGINT NOT NULL, block BIGINT NOT NULL, players BIGINT NOT NULL,
               PRIMARY KEY (board, value, block)))"},
    {2, R"(INSERT INTO block_counts
           SELECT board, value, (sort_key + value * 1099511627776) / 1024, COUNT(*) FROM rankings GROUP BY 1, 2, 3)"},

    // The total size of the events is read from the index alone.
    {3, "ALTER TABLE events ADD COLUMN size BIGINT NOT NULL DEFAULT 0"},
    {3, "UPDATE events SET size = LENGTH(batch)"},
    {3, "DROP INDEX events_by_time"},
    {3, "CREATE INDEX events_by_time ON events (sent, size)"},
    // Values that no save can hold, from before they were refused.
    {3, "DELETE FROM rankings WHERE (board IN (0, 2) AND value > 128) OR (board = 3 AND value > 384)"},
    {3, "DELETE FROM value_counts WHERE (board IN (0, 2) AND value > 128) OR (board = 3 AND value > 384)"},
    {3, "DELETE FROM block_counts WHERE (board IN (0, 2) AND value > 128) OR (board = 3 AND value > 384)"},
    {3, "UPDATE accounts SET campaign = 0 WHERE campaign > 128"},
    {3, "UPDATE accounts SET hard = 0 WHERE hard > 128"},
    {3, "UPDATE accounts SET stars = 0 WHERE stars > 384"},
};

}   // namespace

void Migrate(Database& database) {
    constexpr int latest = std::end(steps)[-1].migration;
    int64_t done = 0;
    auto begin = [&] {
        database.LockSchema();
        database.Run("CREATE TABLE IF NOT EXISTS migrations (number BIGINT PRIMARY KEY)");
        done = database.Run("SELECT MAX(number) FROM migrations")[0].Int(0);
    };
    database.Transaction(begin);
    if (done > latest) throw DatabaseError("the database belongs to a newer version of this program");
    if (done == latest) return;
    // An older server would go on writing rows that lack what the steps add.
    if (done > 0 && database.IsShared())
        throw DatabaseError(
            "the database must be brought up to date, but others are connected to it: stop all servers "
            "first, then start one");
    database.Transaction([&] {
        begin();
        if (done >= latest) return;   // another server was faster
        for (const Step& step : steps) {
            if (step.migration > done) database.Run(step.sql);
        }
        if (done == 0) database.Run("INSERT INTO service VALUES ($1, 0, '{}')", {NewId()});
        database.Run("INSERT INTO migrations VALUES ($1)", {latest});
    });
}

}   // namespace backend
