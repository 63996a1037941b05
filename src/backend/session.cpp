#include "backend/session.h"

#include <utility>

namespace backend {

void Session::SendText(std::string_view message, Link::Cause cause) {
    if (Link* connected = link) connected->Send(message, cause);
}

void Session::Disconnect(const char* reason) {
    if (Link* connected = link.exchange(nullptr)) connected->Disconnect(reason);
}

}   // namespace backend
