#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <unordered_map>
#include <utility>

#include "backend/database.h"

namespace backend {

namespace {

constexpr int busyTimeout = 5000;   // ms to wait for another program's transaction
constexpr int64_t pageSize = 4096;

// Lets the writers of a database take turns, in this and in other processes, in the order in which they came. SQLite
// itself waits by polling, so while others write busily, a writer could miss every gap between them for seconds. Where
// the file system has no such lock, that has to do.
class WriteLock {
public:
    explicit WriteLock(const std::string& database) {
        if (database != ":memory:")
            descriptor = open((database + "-lock").c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    }
    ~WriteLock() {
        if (descriptor >= 0) close(descriptor);
    }
    WriteLock(const WriteLock&) = delete;

    void Lock() {
        if (!isLocked) isLocked = flock(descriptor, LOCK_EX) == 0;
    }
    void Unlock() {
        if (std::exchange(isLocked, false)) flock(descriptor, LOCK_UN);
    }

private:
    int descriptor = -1;
    bool isLocked = false;
};

class SqliteDatabase : public Database {
public:
    SqliteDatabase(const std::string& file, Durability durability) : writeLock(file) {
        sqlite3* opened = nullptr;
        int status = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
        connection.reset(opened);
        Check(status);
        sqlite3_busy_timeout(opened, busyTimeout);
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA foreign_keys = ON");
        Run("PRAGMA mmap_size = 1000000000");
        Run(durability == Durability::EveryCommit ? Sql("PRAGMA synchronous = FULL")
                                                  : Sql("PRAGMA synchronous = NORMAL"));
    }

    int64_t BytesWritten() const override {
        int pages = 0, unused = 0;
        sqlite3_db_status(connection.get(), SQLITE_DBSTATUS_CACHE_WRITE, &pages, &unused, false);
        return int64_t{pages} * pageSize;
    }

    std::vector<Row> Run(Sql sql, std::initializer_list<Value> values = {}) final {
        sqlite3_stmt* statement = Prepare(sql);
        const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> resetAtExit(statement, sqlite3_reset);
        // SQLite takes "$2" for a name, and numbers the names in the order in which they appear.
        for (int index = 1; index <= sqlite3_bind_parameter_count(statement); ++index) {
            const size_t number = std::stoul(sqlite3_bind_parameter_name(statement, index) + 1);
            if (number > values.size()) throw DatabaseError(std::string("too few values for ") + sql.text);
            Bind(statement, index, std::data(values)[number - 1]);
        }
        std::vector<Row> rows;
        if (!sqlite3_stmt_readonly(statement)) writeLock.Lock();
        int status = SQLITE_OK;
        while ((status = sqlite3_step(statement)) == SQLITE_ROW) rows.push_back(ReadRow(statement));
        const bool isInTransaction = !sqlite3_get_autocommit(connection.get());
        if (!isInTransaction) writeLock.Unlock();
        Check(status);
        return rows;
    }

    void LockSchema() override {}   // a transaction has the whole file to itself

    // Only a lone connection may leave the write-ahead log.
    bool IsShared() override {
        try {
            Run("PRAGMA journal_mode = DELETE");
        } catch (const DatabaseError&) {
            return true;
        }
        Run("PRAGMA journal_mode = WAL");
        return false;
    }

    std::string Location() const override { return sqlite3_db_filename(connection.get(), "main"); }

private:
    void Begin() override { Run("BEGIN IMMEDIATE"); }

    sqlite3_stmt* Prepare(Sql sql) {
        if (auto found = statements.find(sql.text); found != statements.end()) return found->second.get();
        sqlite3_stmt* statement = nullptr;
        Check(sqlite3_prepare_v2(connection.get(), sql.text, -1, &statement, nullptr));
        statements.emplace(sql.text, Statement(statement, sqlite3_finalize));
        return statement;
    }

    void Bind(sqlite3_stmt* statement, int index, const Value& value) {
        const auto* text = std::get_if<std::string_view>(&value);
        if (!text) return Check(sqlite3_bind_int64(statement, index, std::get<int64_t>(value)));
        const char* characters = text->empty() ? "" : text->data();   // a null pointer would bind NULL
        Check(sqlite3_bind_text64(statement, index, characters, text->size(), SQLITE_STATIC, SQLITE_UTF8));
    }

    static Row ReadRow(sqlite3_stmt* statement) {
        Row row;
        row.columns.resize(static_cast<size_t>(sqlite3_column_count(statement)));
        for (int column = 0; std::string & text : row.columns) {
            if (const auto* value = sqlite3_column_text(statement, column++))
                text = reinterpret_cast<const char*>(value);
        }
        return row;
    }

    void Check(int status) const {
        if (status == SQLITE_NOTADB || status == SQLITE_CORRUPT)
            throw DamagedDatabase(sqlite3_errmsg(connection.get()));
        if (status != SQLITE_OK && status != SQLITE_DONE) throw DatabaseError(sqlite3_errmsg(connection.get()));
    }

    using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> connection{nullptr, sqlite3_close};
    WriteLock writeLock;
    std::unordered_map<const char*, Statement> statements;   // by the address of their constant text
};

}   // namespace

std::unique_ptr<Database> OpenSqlite(const std::string& file, Durability durability) {
    return std::make_unique<SqliteDatabase>(file, durability);
}

}   // namespace backend
