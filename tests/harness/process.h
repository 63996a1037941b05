#pragma once

#include <sys/types.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

// Polls in wall-clock time. The default is generous, since the machine may be busy.
bool WaitUntil(const std::function<bool()>& condition, double seconds = 60);

// A child process whose output goes to a file. It is killed when this object or the test program ends.
class Process {
public:
    // `program` lies beside the running one. `environment` holds additions such as "NAME=value".
    Process(const std::string& program, const std::vector<std::string>& arguments,
            const std::vector<std::string>& environment = {});
    ~Process();
    Process(const Process&) = delete;

    // Standard output and standard error, so far.
    std::string Output() const;
    bool HasEnded();
    // Waits for the end. Returns -1 after a timeout or a signal.
    int ExitCode(double seconds = 60);
    void Signal(int signal);

private:
    int output;   // a descriptor
    pid_t id;
    std::optional<int> status;
};
