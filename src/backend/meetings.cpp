#include "backend/meetings.h"

#include <limits>

namespace backend {

namespace {

constexpr double shortestMeeting = 60, recentTime = 600;   // s
constexpr double unknownEnd = std::numeric_limits<double>::infinity();

std::string PairKey(const std::string& address, const std::string& other) {
    return std::min(address, other) + ' ' + std::max(address, other);
}

}   // namespace

Meetings::Meeting Meetings::Begin(const std::string& address, const std::string& other) {
    if (address == other) return {};
    const double now = host.Now();
    Meeting meeting{{address, other, PairKey(address, other)}, now};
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
        *std::ranges::find(records.Find(key, host.Now()).ends, unknownEnd) = meeting.start + shortestMeeting;
}

int Meetings::Count(const std::string& key) const {
    const Record* record = records.FindExisting(key);
    return record ? record->Count(host.Now()) : 0;
}

bool Meetings::MayMeet(const std::string& address, const std::string& other) const {
    return address == other || (Count(address) < limits.foreignDuels && Count(other) < limits.foreignDuels &&
                                Count(PairKey(address, other)) < limits.duelsWithAddress);
}

bool Meetings::HaveMetLately(const std::string& address, const std::string& other) const {
    const Record* pair = records.FindExisting(PairKey(address, other));
    return pair && pair->recentUntil > host.Now();
}

}   // namespace backend
