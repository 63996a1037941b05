#include "backend/request.h"

namespace backend {

std::shared_ptr<const Published> SharedState::GetPublished(Database& database) {
    const int64_t version = database.Run("SELECT version FROM service").at(0).Int(0);
    std::lock_guard lock(mutex);
    if (!published || version > publishedVersion) {
        const Row row = database.Run("SELECT version, published FROM service").at(0);
        published = std::make_shared<Published>(Published::Read(Json::Parse(row.Text(1)), "the stored publication"));
        publishedVersion = row.Int(0);
        openedSeason = 0;   // there may be new computer pilots
    }
    return published;
}

void Request::Write(const std::function<void()>& body) {
    database.Transaction([&] {
        database.Run("UPDATE accounts SET last_active = $2 WHERE id = $1", {caller.account, time});
        body();
    });
}

}   // namespace backend
