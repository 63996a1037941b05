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

std::string FirstLine(std::string_view text) { return std::string(text.substr(0, text.find('\n'))); }

class PostgresDatabase : public backend::Database {
public:
    explicit PostgresDatabase(const std::string& address) {
        const std::unique_ptr<PQconninfoOption, decltype(&PQconninfoFree)> parsed(
            PQconninfoParse(address.c_str(), nullptr), PQconninfoFree);
        if (!parsed) throw DatabaseError("the database address is malformed");
        // What the address says overrides the defaults before it.
        const char* keys[] = {"connect_timeout", "tcp_user_timeout", "dbname", "client_encoding", nullptr};
        const char* values[] = {"10", "10000", address.c_str(), "UTF8", nullptr};
        connection.reset(PQconnectdbParams(keys, values, 1));
        if (!connection) throw std::bad_alloc();
        PQsetNoticeProcessor(
            connection.get(), [](void*, const char*) {}, nullptr);
        CheckConnection();
    }

    std::vector<Row> Run(Sql sql, std::initializer_list<Value> values = {}) final {
        if (PQstatus(connection.get()) != CONNECTION_OK) Reconnect();
        std::vector<std::string> texts;
        for (const Value& value : values) {
            const auto* number = std::get_if<int64_t>(&value);
            texts.push_back(number ? std::to_string(*number) : std::string(std::get<std::string_view>(value)));
        }
        std::vector<const char*> pointers;
        for (const std::string& text : texts) pointers.push_back(text.c_str());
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
    std::unordered_map<const char*, std::string> statements;   // their names, by the address of their constant text
};

}   // namespace

std::unique_ptr<backend::Database> OpenPostgres(const std::string& address) {
    return std::make_unique<PostgresDatabase>(address);
}

}   // namespace server
