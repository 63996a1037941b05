#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace backend {

struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The file is not a database, or is corrupt.
struct DamagedDatabase : DatabaseError {
    using DatabaseError::DatabaseError;
};

// One statement that both SQLite and PostgreSQL understand, with $1, $2... for its values. Only a constant converts to
// it, so outside input can't become SQL.
struct Sql {
    consteval Sql(const char* text) : text(text) {}
    const char* text;
};

// A row of a result. NULL reads as "" or 0.
class Row {
public:
    std::vector<std::string> columns;

    const std::string& Text(size_t column) const { return columns.at(column); }
    int64_t Int(size_t column) const;
};

// A connection to a database, for one thread at a time. Its methods throw DatabaseError.
class Database {
public:
    using Value = std::variant<int64_t, std::string_view>;

    virtual ~Database() = default;
    virtual std::vector<Row> Run(Sql sql, std::initializer_list<Value> values = {}) = 0;

    // Commits what `body` writes, or nothing if it throws.
    void Transaction(const std::function<void()>& body);
    // Within a transaction: waits until no other connection's transaction has called this.
    virtual void LockSchema() = 0;
    // Outside a transaction: whether anybody else is connected to the database.
    virtual bool IsShared() = 0;
    // About how much this connection has made the disk write, in total, besides what each commit costs.
    virtual int64_t BytesWritten() const = 0;
    // Where it is, for the operator. Holds no password.
    virtual std::string Location() const = 0;

protected:
    virtual void Begin() = 0;
};

enum class Durability {
    EveryCommit,   // a commit is on the disk when it returns
    Relaxed,       // a power loss can undo the last commits
};
// Creates the file if needed. ":memory:" is a database without a file.
std::unique_ptr<Database> OpenSqlite(const std::string& file, Durability durability);

}   // namespace backend
