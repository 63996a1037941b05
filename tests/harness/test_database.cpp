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
    const std::string name = "test_" + backend::Hash(backend::NewId()).substr(0, 16);
    std::string address = PostgresAddress() + ("&application_name=" + name + "&options=-csearch_path%3D" + name);
    server::OpenPostgres(address)->Run(
        "DO $$ BEGIN EXECUTE format('CREATE SCHEMA %I', current_setting('search_path')); END $$");
    return address;
}

std::unique_ptr<backend::Database> OpenTestDatabase(DatabaseKind kind) {
    if (kind == DatabaseKind::PostgreSQL) return server::OpenPostgres(NewPostgresAddress());
    return OpenSqlite(":memory:", backend::Durability::Relaxed);
}
