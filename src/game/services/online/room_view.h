#pragma once

#include "game/services/online/room_client.h"

// A component whose methods the other player's copy of it can call. A call that fits no bound method is dropped.
class RoomView : public RoomListener {
public:
    enum class Target {
        Others,
        OthersBuffered,   // also whoever joins or rejoins later
        All,              // this player's copy runs inside Send
    };

    template <class... Arguments>
    void Send(Target target, const char* method, const Arguments&... arguments) {
        Json list = Json::MakeArray();
        (list.Add(WriteValue(arguments)), ...);
        Send(target, {static_cast<int>(ViewId()), method, std::move(list)});
    }

    void OnRemoteCall(const protocol::RemoteCall& call) final { Run(call, false); }

protected:
    // Constants, since one component can live in several scenes.
    enum class Id { Lobby = 1, Match };
    virtual Id ViewId() const = 0;

    template <class Self, class... Arguments>
    void Bind(const char* name, void (Self::*method)(Arguments...)) {
        receivers[name] = [self = static_cast<Self*>(this), method](const Json& list) {
            auto invoke = [&](auto... values) {
                [[maybe_unused]] size_t index = 0;
                bool fits = list.Size() == sizeof...(values) && (ReadExactly(list[index++], values) && ...);
                if (fits) (self->*method)(std::move(values)...);
            };
            invoke(std::remove_cvref_t<Arguments>{}...);
        };
    }
    // For a bound method: who called it. Actor numbers don't tell, since the server may give both players the same.
    bool IsSentByMe() const { return isSentByMe; }
    bool IsSentByMaster() const { return isSentByMe == RoomClient::Instance().IsMaster(); }

private:
    // Without conversions: 0.5 isn't an integer.
    template <class Value>
    static bool ReadExactly(const Json& from, Value& value) {
        return !protocol::Read(from, value) && WriteValue(value).GetType() == from.GetType();
    }
    void Send(Target target, const protocol::RemoteCall& call);
    void Run(const protocol::RemoteCall& call, bool byThisPlayer);

    std::map<std::string, std::function<void(const Json&)>> receivers;
    bool isSentByMe = false;
    PROPERTIES(RoomListener)
};
