#include "backend/meetings.h"

#include <limits>

namespace backend {

namespace {

constexpr double shortestMeeting = 60, recentTime = 600;   // s
constexpr double shortestInvitedMeeting = 180;             // s, as long as a whole duel
constexpr double unknownEnd = std::numeric_limits<double>::infinity();

std::string PairKey(const std::string& address, const std::string& other) {
    return std::min(address, other) + ' ' + std::max(address, other);
}

std::string InvitedKey(const std::string& guest) { return "invited " + guest; }

}   // namespace

Meetings::Meeting Meetings::Begin(const std::string& guest, const std::string& other) {
    if (guest == other) return {};
    const double now = host.Now();
    Meeting meeting{{guest, other, PairKey(guest, other)}, now + shortestMeeting};
    if (IsHostFull(guest, other)) meeting = {{InvitedKey(guest)}, now + shortestInvitedMeeting};
    for (const std::string& key : meeting.keys) {
        Record& record = records.Find(key, now);
        std::erase_if(record.ends, [now](double end) { return end <= now; });
        record.ends.push_back(unknownEnd);
        record.recentUntil = now + recentTime;
    }
    return meeting;
}

// One that ends early counts as a whole one, or one address could meet everybody in turn. It counts for both, as one
// player can make the other leave first.
void Meetings::End(const Meeting& meeting) {
    for (const std::string& key : meeting.keys)
        *std::ranges::find(records.Find(key, host.Now()).ends, unknownEnd) = meeting.earliestEnd;
}

int Meetings::Count(const std::string& key) const {
    const Record* record = records.FindExisting(key);
    return record ? record->Count(host.Now()) : 0;
}

bool Meetings::IsHostFull(const std::string& guest, const std::string& other) const {
    return Count(other) >= limits.foreignDuels || Count(PairKey(guest, other)) >= limits.duelsWithAddress;
}

bool Meetings::MayMeet(const std::string& guest, const std::string& other, bool isInvited) const {
    if (guest == other) return true;
    if (IsHostFull(guest, other)) return isInvited && Count(InvitedKey(guest)) < limits.invitedDuels;
    return Count(guest) < limits.foreignDuels;
}

bool Meetings::HaveMetLately(const std::string& address, const std::string& other) const {
    const Record* pair = records.FindExisting(PairKey(address, other));
    return pair && pair->recentUntil > host.Now();
}

}   // namespace backend
