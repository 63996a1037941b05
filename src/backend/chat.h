#pragma once

#include <deque>
#include <list>
#include <unordered_map>

#include "backend/host.h"
#include "backend/request.h"

namespace backend {

class Service;

// Brings chat messages to this server's listeners. Senders only write to the database, which every server polls, so
// servers never talk to each other.
class Chat {
public:
    Chat(Host& host, SharedState& shared);

    void Subscribe(Session& session, const std::string& channel);
    void Unsubscribe(Session& session, const std::string& channel);
    void OnClosed(Session& session);
    void Tick();

private:
    struct Listener {
        Session* session;
        std::optional<int64_t> lastNumber;   // null until its first batch
    };
    struct Channel {
        std::string name;
        std::deque<protocol::ChatMessage> messages;   // the latest, with consecutive numbers
        bool isCurrent = false;                       // polled since it last had no listeners
        bool isPolling = false;
        double nextPoll = 0;
        std::list<Listener> listeners;   // those who lack messages come first
        std::unordered_map<Session*, std::list<Listener>::iterator> listenerOf;
        std::map<int64_t, std::string> batches;   // by the number before their first; most listeners lack the same

        int64_t LastNumber() const { return messages.empty() ? 0 : messages.back().number; }
        void Remove(Session& session);
        // Sends the next messages that a listener lacks, and returns their size.
        size_t SendBatch(Listener& listener);
    };

    Channel& Find(const std::string& name);
    void Poll(Channel& channel);
    static void Deliver(Channel& channel);

    Host& host;
    SharedState& shared;
    std::vector<Channel> channels;
};

protocol::Empty Subscribe(Service& service, Session& session, const protocol::Subscribe& call);
protocol::Empty Unsubscribe(Service& service, Session& session, const protocol::Unsubscribe& call);
protocol::Empty SetOnlineStatus(Service&, Session& session, const protocol::SetOnlineStatus& call);
protocol::Empty SendChat(Request& request, const protocol::SendChat& call);

}   // namespace backend
