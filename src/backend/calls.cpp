#include "backend/calls.h"

#include <algorithm>

#include "backend/accounts.h"
#include "backend/leaderboards.h"
#include "backend/player_data.h"
#include "backend/room_calls.h"
#include "backend/service.h"

namespace backend {

namespace {

template <class Call>
Call CallOf(typename Call::Result (*)(Service&, Session&, const Call&));
template <class Call>
Call CallOf(typename Call::Result (*)(Request&, const Call&));

// The handler's parameters say where it runs:
//     Result Handler(Service&, Session&, const Call&)   at once, on the service's thread; it must not block
//     Result Handler(Request&, const Call&)             on a worker, with the database
template <auto handler>
CallDefinition Define(Access access, double cost) {
    using Call = decltype(CallOf(handler));
    constexpr bool hashesPassword = std::is_same_v<Call, protocol::PilotSignIn>;
    CallDefinition definition{Call::call, access, cost, protocol::maxSizeOf<Call>, hashesPassword};
    if constexpr (std::is_invocable_v<decltype(handler), Request&, const Call&>) {
        definition.runOnWorker = [](Request& request, const Json& message) {
            return engine::WriteRecord(handler(request, ReadArguments<Call>(message)));
        };
    } else {
        definition.runDirectly = [](Service& service, Session& session, const Json& message) {
            return engine::WriteRecord(handler(service, session, ReadArguments<Call>(message)));
        };
    }
    return definition;
}

}   // namespace

const std::vector<CallDefinition>& AllCalls() {
    using enum Access;
    static const std::vector<CallDefinition> calls = {
        Define<Hello>(Anyone, 1),           Define<DeviceLogin>(Greeted, 2),       Define<LinkDevice>(Player, 2),
        Define<GetProfile>(Player, 1),

        Define<PilotSignIn>(Greeted, 10),   Define<LinkPilot>(PlayerAndPilot, 2),  Define<PilotLogin>(Pilot, 2),
        Define<SetAvatar>(Player, 2),

        Define<SetUserData>(Player, 2),     Define<GetUserData>(Player, 4),        Define<GetMail>(Player, 1),
        Define<DeleteMail>(Player, 2),      Define<SendSupport>(Player, 10),       Define<SendEvents>(Player, 10),
        Define<GetTitleData>(Player, 1),    Define<GetRemoteSettings>(Greeted, 1),

        Define<SetStatistic>(Player, 2),    Define<BoardPage>(Player, 3),          Define<BoardAround>(Player, 3),
        Define<RunFunction>(Player, 2),

        Define<Subscribe>(Player, 3),       Define<Unsubscribe>(Player, 1),        Define<SendChat>(Player, 2),
        Define<SetOnlineStatus>(Player, 1),

        Define<CreateRoom>(Player, 3),      Define<SearchRoom>(Player, 3),         Define<JoinRoom>(Player, 3),
        Define<LeaveRoom>(Player, 1),       Define<SetRoomAccess>(Player, 1),      Define<SetProperties>(Player, 1),
        Define<SendRemoteCall>(Player, 1),
    };
    return calls;
}

const CallDefinition& FindCall(std::string_view name) {
    static const CallDefinition unknown{.name = "unknown",
                                        .access = Access::Anyone,
                                        .cost = 1,
                                        .maxSize = protocol::maxBulkMessageSize,
                                        .runDirectly = [](Service&, Session&, const Json&) -> Json {
                                            throw Refusal(ErrorCode::BadRequest, "unknown call");
                                        }};
    auto found = std::ranges::find(AllCalls(), name, &CallDefinition::name);
    return found == AllCalls().end() ? unknown : *found;
}

}   // namespace backend
