#pragma once

#include <string>

namespace backend {

// Logs an outage once instead of every call that fails in it. It ends with a minute without failures. One that lasts is
// logged again every hour, as it may hide another.
class OutageLog {
public:
    // `now` is in monotonic seconds.
    void Report(const std::string& failure, double now);

private:
    double endsAt = 0, nextLine = 0;
};

}   // namespace backend
