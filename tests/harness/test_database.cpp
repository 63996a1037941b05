/*
 * Picks the databases a test can run on and opens empty ones. PostgreSQL is offered when the
 * environment holds a server address, and each of its databases is created there through psql,
 * whereas SQLite's lives in memory.
 */
#include "harness/test_database.h"

#include <cstdlib>
#include <ostream>

#include "backend/secrets.h"
#include "server/postgres_database.h"

namespace {

const char* PostgresAddress() { return std::getenv("TEST_POSTGRESQL"); }

}   // namespace

std::ostream& operator<<(std::ostream& stream, DatabaseKind kind) { return stream << EnumName(kind); }

bool HasPostgreSQL() { return PostgresAddress(); }

std::vector<DatabaseKind> AvailableDatabases() {
    if (!HasPostgreSQL()) return {DatabaseKind::SQLite};
    return {DatabaseKind::SQLite, DatabaseKind::PostgreSQL};
}

std::string NewPostgresAddress() {
    // Each call takes a new id, so tests on one server don't share tables. The prefix makes the
    // name start with a letter, as unquoted SQL names must.
    const std::string name = "test_" + backend::Hash(backend::NewId()).substr(0, 16);
    std::string address = PostgresAddress();
    const std::string command = "psql --quiet --command 'CREATE DATABASE " + name + "' '" + address + "'";
    if (std::system(command.c_str()) != 0) throw std::runtime_error("cannot create a database");
    // The address must contain this part: `.../postgres?a=b` becomes `.../test_12ab?a=b`, and
    // without it `replace` throws.
    const std::string_view shared = "/postgres?";
    return address.replace(address.find(shared), shared.size(), "/" + name + "?");
}

std::unique_ptr<backend::Database> OpenTestDatabase(DatabaseKind kind) {
    if (kind == DatabaseKind::PostgreSQL) return server::OpenPostgres(NewPostgresAddress());
    return OpenSqlite(":memory:", backend::Durability::Relaxed);
}

void UndoMigrations(backend::Database& database) {
    database.Run("DROP TABLE block_counts");
    // The index goes before the column, as SQLite refuses to drop a column that an index uses.
    database.Run("DROP INDEX events_by_time");
    database.Run("ALTER TABLE events DROP COLUMN size");
    database.Run("CREATE INDEX events_by_time ON events (sent)");
    database.Run("UPDATE migrations SET number = 1");
}
