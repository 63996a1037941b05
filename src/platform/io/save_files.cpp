#include "platform/io/save_files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <deque>
#include <filesystem>
#include <future>
#include <set>
#include <vector>

#include "platform/base/log.h"
#include "platform/base/serial_queue.h"
#include "platform/io/files.h"
#include "platform/io/json.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

struct State {
    std::vector<std::string> protectedPaths;
    std::set<SaveProblem> reported;
    std::deque<SaveProblem> pending;
} state;

struct QueuedWrite {
    std::string file;
    std::future<std::error_code> result;
    std::function<void(bool)> onDone;
};
std::deque<QueuedWrite> queuedWrites;   // until Update has reported them
std::unique_ptr<SerialQueue> writer;

std::string PreviousVersion(const std::string& file) { return file + ".bak"; }

bool TryParse(const std::string& file, const std::string& contents,
              const std::function<void(const std::string&)>& parse) {
    try {
        parse(contents);
        return true;
    } catch (const DataError& error) {
        LogError(file + ": " + error.what());
        return false;
    }
}

void KeepPreviousVersion(const std::string& file) {
    if (IsFileMissing(file)) return;
    std::error_code error;
    fs::remove(PreviousVersion(file), error);
    LinkOrCopyFile(file, PreviousVersion(file));
}

// The file exists at every step: if it were missing, the next start would take the player for a new one.
bool RestorePreviousVersion(const std::string& file, std::string_view contents) {
    if (!QuarantineCopy(file)) return false;
    if (WriteFile(file, contents)) return true;
    SaveFiles::Report(SaveProblem::NotSaving);
    std::error_code error;
    fs::rename(PreviousVersion(file), file, error);   // needs no free space
    return !error;
}

// Runs on either thread.
std::error_code Replace(const std::string& file, std::string_view contents) {
    KeepPreviousVersion(file);
    return TryWriteFile(file, contents);
}

bool CheckWrite(const std::string& file, std::error_code error) {
    if (!error) return true;
    LogError("cannot write " + file + ": " + error.message());
    SaveFiles::Report(SaveProblem::NotSaving);
    return false;
}

}   // namespace

SaveFiles::BackgroundWriter::BackgroundWriter() { writer = std::make_unique<SerialQueue>(); }

SaveFiles::BackgroundWriter::~BackgroundWriter() {
    Flush();   // first, as the callbacks' own writes must keep their order too
    writer.reset();
}

SaveFiles::Result SaveFiles::Read(const std::string& file, const std::function<void(const std::string&)>& parse) {
    Flush();
    if (IsFileMissing(file)) return Result::Missing;
    std::optional<std::string> contents = ReadFile(file);
    if (!contents) {
        LogError("cannot read " + file + "; it will not be overwritten");
        Protect(file);
        return Result::Unreadable;
    }
    if (TryParse(file, *contents, parse)) return Result::Read;

    std::optional<std::string> previous = ReadFile(PreviousVersion(file));
    bool isRecovered = previous && TryParse(PreviousVersion(file), *previous, parse);
    Report(isRecovered ? SaveProblem::Recovered : SaveProblem::Lost);
    bool isReplaceable = isRecovered ? RestorePreviousVersion(file, *previous) : QuarantineFile(file);
    if (!isReplaceable) Protect(file);
    return isRecovered ? Result::Read : Result::Damaged;
}

bool SaveFiles::Write(const std::string& file, std::string_view contents) {
    Flush();
    return !IsProtected(file) && CheckWrite(file, Replace(file, contents));
}

void SaveFiles::WriteInBackground(const std::string& file, std::string contents, std::function<void(bool)> onDone) {
    if (!onDone) onDone = [](bool) {};
    if (!writer || IsProtected(file)) return onDone(Write(file, contents));
    auto write = std::make_shared<std::packaged_task<std::error_code()>>(
        [file, contents = std::move(contents)] { return Replace(file, contents); });
    queuedWrites.push_back({file, write->get_future(), std::move(onDone)});
    writer->Add([write] { (*write)(); });
}

void SaveFiles::Update() {
    auto hasEnded = [](const QueuedWrite& write) {
        return write.result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    while (!queuedWrites.empty() && hasEnded(queuedWrites.front())) {
        QueuedWrite write = std::move(queuedWrites.front());
        queuedWrites.pop_front();
        write.onDone(CheckWrite(write.file, write.result.get()));
    }
}

void SaveFiles::Flush() {
    do {
        if (writer) writer->WaitUntilIdle();
        Update();
    } while (!queuedWrites.empty());
}

void SaveFiles::Protect(std::string path) {
    state.protectedPaths.push_back(std::move(path));
    Report(SaveProblem::NotSaving);
}

bool SaveFiles::IsProtected(const std::string& file) {
    return std::ranges::any_of(state.protectedPaths, [&](const std::string& path) { return file.starts_with(path); });
}

bool SaveFiles::LockDataFolder() {
    std::error_code error;
    fs::create_directories(DataFolder(), error);
    int folder = open(DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return true;   // reading the save will report this
    if (flock(folder, LOCK_EX | LOCK_NB) == 0) return true;
    bool isTaken = errno == EWOULDBLOCK;   // some file systems have no locks
    close(folder);
    return !isTaken;
}

void SaveFiles::Report(SaveProblem problem) {
    if (state.reported.insert(problem).second) state.pending.push_back(problem);
}

std::optional<SaveProblem> SaveFiles::TakeProblem() {
    if (state.pending.empty()) return {};
    SaveProblem problem = state.pending.front();
    state.pending.pop_front();
    return problem;
}

void SaveFiles::Reset() { state = {}; }

}   // namespace engine
