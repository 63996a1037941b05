#include "server/postgres_database.h"

#include <libpq-fe.h>

#include <thread>
#include <unordered_map>

namespace server {

using backend::DatabaseError;
using backend::Row;
using backend::Sql;

namespace {

constexpr Oid bigintType = 20, textType = 25;
constexpr std::chrono::milliseconds leaveInterval{100};
constexpr int leaveAttempts = 20;

// For what the address leaves open. An idle connection notices within 15 s that the other end is gone, and after a
// failover none is opened to a standby.
constexpr std::pair<const char*, const char*> defaults[] = {
    {"connect_timeout", "10"},       // s
    {"tcp_user_timeout", "10000"},   // ms
    {"keepalives_idle", "10"},       // s
    {"keepalives_interval", "5"},    // s
    {"target_session_attrs", "read-write"},
};

std::string FirstLine(std::string_view text) { return std::string(text.substr(0, text.find('\n'))); }

bool ChangesNothing(Sql sql) {
    const std::string_view text = sql.text;
    return text.starts_with("SELECT") || text == "BEGIN";
}

class PostgresDatabase : public backend::Database {
public:
    explicit PostgresDatabase(const std::string& address) {
        const std::unique_ptr<PQconninfoOption, decltype(&PQconninfoFree)> parsed(
            PQconninfoParse(address.c_str(), nullptr), PQconninfoFree);
        if (!parsed) throw DatabaseError("the database address is malformed");
        std::vector<const char*> keys, values;
        for (const auto& [key, value] : defaults) {
            keys.push_back(key);
            values.push_back(value);
        }
        keys.insert(keys.end(), {"dbname", "client_encoding", nullptr});
        values.insert(values.end(), {address.c_str(), "UTF8", nullptr});
        connection.reset(PQconnectdbParams(keys.data(), values.data(), 1));
        if (!connection) throw std::bad_alloc();
        PQsetNoticeProcessor(
            connection.get(), [](void*, const char*) {}, nullptr);
        CheckConnection();
    }

    std::vector<Row> Run(Sql sql, std::initializer_list<Value> values = {}) final {
        // A database that was restarted has closed the idle connection: its last message comes first, and then the end.
        const bool isIdle = PQtransactionStatus(connection.get()) == PQTRANS_IDLE;
        if (isIdle && PQconsumeInput(connection.get())) PQconsumeInput(connection.get());
        if (PQstatus(connection.get()) != CONNECTION_OK) Reconnect();
        try {
            return Execute(sql, values);
        } catch (const DatabaseError&) {
            // Other losses show only now. A write may have been done nevertheless, so only what can't write is repeated.
            const bool isLost = PQstatus(connection.get()) != CONNECTION_OK;
            if (!isIdle || !isLost || !ChangesNothing(sql)) throw;
        }
        Reconnect();
        return Execute(sql, values);
    }

    int64_t BytesWritten() const override { return bytesWritten; }

    void LockSchema() override { Run("SELECT pg_advisory_xact_lock(1)"); }

    // PostgreSQL's own workers have no user. A server that has just been stopped gets a moment to leave.
    bool IsShared() override {
        for (int attempt = 0; attempt < leaveAttempts; ++attempt) {
            if (Run(R"(SELECT 1 FROM pg_stat_activity
                       WHERE datname = current_database() AND usesysid IS NOT NULL AND pid <> pg_backend_pid())")
                    .empty())
                return false;
            std::this_thread::sleep_for(leaveInterval);
        }
        return true;
    }

    std::string Location() const override {
        return std::string("the database ") + PQdb(connection.get()) + " on " + PQhost(connection.get());
    }

private:
    using Result = std::unique_ptr<PGresult, decltype(&PQclear)>;

    void Begin() override { Run("BEGIN"); }

    void CheckConnection() const {
        if (PQstatus(connection.get()) != CONNECTION_OK)
            throw DatabaseError("cannot connect to the database: " + FirstLine(PQerrorMessage(connection.get())));
    }

    void Reconnect() {
        statements.clear();
        PQreset(connection.get());
        CheckConnection();
    }

    std::vector<Row> Execute(Sql sql, std::initializer_list<Value> values) {
        std::vector<std::string> texts;
        for (const Value& value : values) {
            const auto* number = std::get_if<int64_t>(&value);
            texts.push_back(number ? std::to_string(*number) : std::string(std::get<std::string_view>(value)));
        }
        std::vector<const char*> pointers;
        for (const std::string& text : texts) {
            pointers.push_back(text.c_str());
            if (!ChangesNothing(sql)) bytesWritten += 2 * std::ssize(text);   // to the log and to a table
        }
        const Result result =
            Checked(PQexecPrepared(connection.get(), Prepare(sql, values), static_cast<int>(pointers.size()),
                                   pointers.data(), nullptr, nullptr, 0));

        std::vector<Row> rows(static_cast<size_t>(PQntuples(result.get())));
        for (int index = 0; Row & row : rows) {
            row.columns.reserve(static_cast<size_t>(PQnfields(result.get())));
            for (int column = 0; column < PQnfields(result.get()); ++column)
                row.columns.emplace_back(PQgetvalue(result.get(), index, column));
            ++index;
        }
        return rows;
    }

    const char* Prepare(Sql sql, std::initializer_list<Value> values) {
        if (auto found = statements.find(sql.text); found != statements.end()) return found->second.c_str();
        std::vector<Oid> types;
        for (const Value& value : values)
            types.push_back(std::holds_alternative<int64_t>(value) ? bigintType : textType);
        const std::string name = "statement" + std::to_string(statements.size());
        Checked(PQprepare(connection.get(), name.c_str(), sql.text, static_cast<int>(types.size()), types.data()));
        return statements.emplace(sql.text, name).first->second.c_str();
    }

    // Leaves out an error's details, which can quote the values.
    Result Checked(PGresult* raw) const {
        Result result(raw, PQclear);
        const ExecStatusType status = PQresultStatus(raw);
        if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK) return result;
        const char* message = PQresultErrorField(raw, PG_DIAG_MESSAGE_PRIMARY);
        throw DatabaseError(FirstLine(message ? message : PQerrorMessage(connection.get())));
    }

    std::unique_ptr<PGconn, decltype(&PQfinish)> connection{nullptr, PQfinish};
    int64_t bytesWritten = 0;
    std::unordered_map<const char*, std::string> statements;   // their names, by the address of their constant text
};

}   // namespace

std::unique_ptr<backend::Database> OpenPostgres(const std::string& address) {
    return std::make_unique<PostgresDatabase>(address);
}

}   // namespace server
