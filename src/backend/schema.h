#pragma once

#include "backend/database.h"

namespace backend {

// Brings the tables up to date, all at once or not at all. Several servers may do so at the same time. Throws
// DatabaseError, also if a newer program has migrated the database further.
void Migrate(Database& database);

}   // namespace backend
