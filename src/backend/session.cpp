#include "backend/session.h"

#include <utility>

namespace backend {

void Session::SendText(std::string_view message) {
    if (link) link->Send(message);
}

void Session::Disconnect(const char* reason) {
    if (link) std::exchange(link, nullptr)->Disconnect(reason);
}

}   // namespace backend
