/*
 * Starts a helper program for a test and follows it until it ends. The constructor forks, and the
 * child writes into a file in memory that Output can read at any time, even after the end.
 * HasEnded collects the exit status once and keeps it for ExitCode, Signal and the destructor.
 */
#include "harness/process.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "platform/io/files.h"

namespace {

// Null-terminated, for exec.
std::vector<char*> Pointers(std::vector<std::string>& texts) {
    // The pointers lead into `texts`, which must stay alive and unchanged while they are in use.
    std::vector<char*> pointers;
    for (std::string& text : texts) pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}

}   // namespace

bool WaitUntil(const std::function<bool()>& condition, double seconds) {
    using namespace std::chrono;
    const auto deadline = steady_clock::now() + duration<double>(seconds);
    while (!condition()) {
        if (steady_clock::now() > deadline) return false;
        std::this_thread::sleep_for(5ms);
    }
    return true;
}

Process::Process(const std::string& program, const std::vector<std::string>& arguments,
                 const std::vector<std::string>& environment)
    : output(memfd_create("output", MFD_CLOEXEC)) {
    std::vector<std::string> words = arguments, variables;
    words.insert(words.begin(), std::filesystem::read_symlink("/proc/self/exe").parent_path() / program);
    variables = environment;   // the first of a name wins
    for (char** variable = environ; *variable; ++variable) variables.emplace_back(*variable);
    // Built before the fork, because a child of a process with several threads may not safely
    // allocate memory before execve.
    const std::vector<char*> argv = Pointers(words), envp = Pointers(variables);

    id = fork();
    if (id < 0) throw std::system_error(errno, std::generic_category(), "cannot start " + program);
    if (id > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(output, STDOUT_FILENO);
    dup2(output, STDERR_FILENO);
    closefrom(STDERR_FILENO + 1);
    execve(argv[0], argv.data(), envp.data());
    // Unlike exit, this doesn't run the test program's exit handlers or flush its copied buffers a
    // second time.
    _exit(EXIT_FAILURE);
}

Process::~Process() {
    Signal(SIGKILL);
    ExitCode();
    close(output);
}

std::string Process::Output() const { return ReadFile("/proc/self/fd/" + std::to_string(output)).value_or(""); }

bool Process::HasEnded() {
    // A child can be waited for only once. After that the system may give its id to another
    // process, so Signal asks here before it sends anything.
    if (int result = 0; !status && waitpid(id, &result, WNOHANG) == id) status = result;
    return status.has_value();
}

int Process::ExitCode(double seconds) {
    return WaitUntil([this] { return HasEnded(); }, seconds) && WIFEXITED(*status) ? WEXITSTATUS(*status) : -1;
}

void Process::Signal(int signal) {
    if (!HasEnded()) kill(id, signal);
}
