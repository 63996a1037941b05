#pragma once

#include <iosfwd>

#include "backend/database.h"

enum class DatabaseKind { SQLite, PostgreSQL };
std::ostream& operator<<(std::ostream& stream, DatabaseKind kind);

// PostgreSQL is available under tools/with_postgresql.sh, as in ./check.
bool HasPostgreSQL();
std::vector<DatabaseKind> AvailableDatabases();

// The address of an empty PostgreSQL database. It lasts until the script ends.
std::string NewPostgresAddress();
// An empty database; SQLite's has no file.
std::unique_ptr<backend::Database> OpenTestDatabase(DatabaseKind kind);
// Makes an up-to-date database one of the first release.
void UndoMigrations(backend::Database& database);

// For a suite of TEST_P whose parameter is a DatabaseKind.
#define ON_EACH_DATABASE(Suite) \
    INSTANTIATE_TEST_SUITE_P(, Suite, testing::ValuesIn(AvailableDatabases()), testing::PrintToStringParamName());
