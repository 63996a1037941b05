#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "backend/host.h"
#include "backend/rate_limit.h"

namespace backend {

// Who may meet whom in duels, by IP address. Otherwise one address with many accounts could keep everybody else from
// meeting. Players who share an address may always meet.
//
// Friends in two homes need more duels than strangers do. Once the host's address has no more for the guest's, an
// invited guest is still let in. That counts only for the guest's address, and apart from its others: so neither home
// loses duels with others, and no address can answer everybody's invitations. It counts for longer, or one address
// could answer nearly all those of a home.
class Meetings {
public:
    Meetings(const Host& host, const Limits& limits) : host(host), limits(limits) {}

    struct Meeting {
        std::vector<std::string> keys;   // of the records that count it
        double earliestEnd = 0;          // monotonic seconds; until then it counts, even if it is over
    };
    Meeting Begin(const std::string& guest, const std::string& other);
    void End(const Meeting& meeting);

    bool MayMeet(const std::string& guest, const std::string& other, bool isInvited) const;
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
    bool IsHostFull(const std::string& guest, const std::string& other) const;

    const Host& host;
    const Limits limits;
    ExpiringMap<Record> records;
};

}   // namespace backend
