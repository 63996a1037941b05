#pragma once

#include "backend/database.h"

namespace backend {

// Brings the tables up to date, all at once or not at all. Several servers may create them at the same time, but only one
// that is alone with the database may change them. Throws DatabaseError, also if a newer program has migrated the
// database further.
void Migrate(Database& database);

}   // namespace backend
