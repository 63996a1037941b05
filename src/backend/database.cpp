#include "backend/database.h"

#include <cstdlib>

namespace backend {

int64_t Row::Int(size_t column) const { return std::atoll(Text(column).c_str()); }

void Database::Transaction(const std::function<void()>& body) {
    Begin();
    try {
        body();
        Run("COMMIT");
    } catch (...) {
        try {
            Run("ROLLBACK");
        } catch (const DatabaseError&) {   // NOLINT(bugprone-empty-catch): the failure has ended the transaction
        }
        throw;
    }
}

}   // namespace backend
