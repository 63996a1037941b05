#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "backend/host.h"
#include "backend/rate_limit.h"

namespace backend {

// Who may meet whom in duels, by IP address. Otherwise one address with many accounts could keep everybody else from
// meeting. Players who share an address may always meet.
class Meetings {
public:
    Meetings(const Host& host, const Limits& limits) : host(host), limits(limits) {}

    struct Meeting {
        std::vector<std::string> keys;   // of the records that count it
        double start = 0;                // monotonic seconds
    };
    Meeting Begin(const std::string& address, const std::string& other);
    void End(const Meeting& meeting);

    bool MayMeet(const std::string& address, const std::string& other) const;
    bool HaveMetLately(const std::string& address, const std::string& other) const;

private:
    // Of an address, or of a pair of them.
    struct Record {
        std::vector<double> ends;   // until when each meeting counts; infinite while it lasts
        double recentUntil = 0;     // the latest one

        int Count(double now) const {
            return static_cast<int>(std::ranges::count_if(ends, [now](double end) { return end > now; }));
        }
        bool HasExpired(double now) const { return recentUntil <= now && Count(now) == 0; }
    };

    int Count(const std::string& key) const;

    const Host& host;
    const Limits limits;
    ExpiringMap<Record> records;
};

}   // namespace backend
