#include "backend/profile.h"

namespace backend {

protocol::Profile ReadProfile(const Row& row, int season) {
    auto value = [&](size_t column) { return static_cast<int>(row.Int(column)); };
    return {.id = row.Text(0),
            .pilot = row.Text(1),
            .name = row.Text(2),
            .avatar = row.Text(3),
            .country = row.Text(4),
            .statistics = {value(5), value(6), value(7), value(8), value(10) == season ? value(9) : 0}};
}

protocol::Profile LoadProfile(Database& database, const std::string& account, int season) {
    return ReadProfile(database.Run("SELECT " PROFILE_COLUMNS " FROM accounts WHERE id = $1", {account}).at(0), season);
}

}   // namespace backend
