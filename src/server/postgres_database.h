#pragma once

#include "backend/database.h"

namespace server {

// `address` is "postgresql://...". Errors never repeat it, since it may hold a password. A connection that breaks fails
// its current statement or transaction and is opened again for the next.
std::unique_ptr<backend::Database> OpenPostgres(const std::string& address);

}   // namespace server
