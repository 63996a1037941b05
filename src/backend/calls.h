#pragma once

#include "backend/request.h"

namespace backend {

class Service;

// What a connection must have done before a call.
enum class Access { Anyone, Greeted, Pilot, Player, PlayerAndPilot };

// A row of the call table in calls.cpp. It has one of the two handlers, which read the call's record from the message.
struct CallDefinition {
    const char* name;
    Access access;
    double cost;   // against Limits::calls
    size_t maxSize;
    bool hashesPassword;
    Json (*runDirectly)(Service&, Session&, const Json& message);
    Json (*runOnWorker)(Request&, const Json& message);
};

const std::vector<CallDefinition>& AllCalls();
// A game that is newer than this service may send a call that isn't in the table. The one returned then refuses it.
const CallDefinition& FindCall(std::string_view name);

}   // namespace backend
