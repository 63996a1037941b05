#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// What the player has to be told about their save.
enum class SaveProblem {
    NotSaving,   // a file cannot be read or written
    Recovered,   // a damaged file was replaced by its previous version
    Lost,        // damaged data had no usable previous version
};

// Reads and writes the files that hold progress. Each write keeps the previous version as "<file>.bak".
class SaveFiles {
public:
    enum class Result { Read, Missing, Damaged, Unreadable };

    // A thread for WriteInBackground, since a flush can take longer than a frame. Its destructor completes all writes.
    struct BackgroundWriter {
        BackgroundWriter();
        ~BackgroundWriter();
        BackgroundWriter(const BackgroundWriter&) = delete;
    };

    // Passes the contents to `parse`, which throws DataError if they are damaged. A damaged file is quarantined and its
    // previous version takes its place. A file that exists but cannot be read is protected.
    static Result Read(const std::string& file, const std::function<void(const std::string&)>& parse);
    // Returns false if the file is protected or the write failed.
    static bool Write(const std::string& file, std::string_view contents);
    // Like Write, but a BackgroundWriter does the waiting. `onDone` gets the result on this thread, in Update or
    // Flush; without a BackgroundWriter, before this returns. All writes reach the disk in the order of their calls.
    static void WriteInBackground(const std::string& file, std::string contents, std::function<void(bool)> onDone = {});
    // Call once per frame.
    static void Update();
    // Waits for the background writes, including those that their callbacks start. Read and Write do this first.
    static void Flush();
    // Refuses all later writes to paths that start with this one.
    static void Protect(std::string path);
    static bool IsProtected(const std::string& file);

    // Returns false if another process uses the data folder. The lock lasts until this process exits.
    static bool LockDataFolder();

    // Each kind of problem is reported once per run.
    static void Report(SaveProblem problem);
    static std::optional<SaveProblem> TakeProblem();

    // Forgets protected paths and problems, as a restart does. For tests.
    static void Reset();
};

}   // namespace engine
