/*
 * Reads and writes whole files, and sets damaged ones aside under unused names. A write goes to a
 * temporary file that is flushed and then renamed over the target, so an interruption leaves the
 * old contents or the new ones, not a mixture. The data folder is one shared string, worked out
 * from the environment on first use unless replaced.
 */
#include "platform/io/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/base/log.h"
#include "platform/base/settings.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

std::string HomeFolder() {
    const char* dataHome = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // The XDG Base Directory standard says to ignore a relative path.
    std::string folder = dataHome && dataHome[0] == '/' ? dataHome : std::string(home ? home : "") + "/.local/share";
    return folder + "/" + GetEngineSettings().dataFolder;
}

// The settings are read on the first call only. DataFolder returns a reference to this string, so
// SetDataFolder also changes what earlier callers hold.
std::string& Folder() {
    static std::string folder = HomeFolder();
    return folder;
}

// Flushing a file doesn't cover its directory entry, which belongs to the folder. Failure is
// ignored, as the file itself is already in place.
void FlushFolder(const fs::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

bool WriteAll(const std::string& path, std::string_view text) {
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // write may accept only part of the text or be interrupted by a signal, so it continues with
    // the rest.
    while (!text.empty()) {
        ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) break;
        text.remove_prefix(static_cast<size_t>(written));
    }
    // The contents must reach the disk before the caller renames the file, or a power loss could
    // leave the new name on incomplete data.
    bool complete = text.empty() && fsync(file) == 0;
    // close comes first in the condition so that it runs even after a failed write.
    return close(file) == 0 && complete;
}

std::string UnusedQuarantineName(const std::string& file) {
    std::string name = file + ".damaged";
    std::error_code error;
    // Tries "a.damaged", then "a.damaged2", "a.damaged3" and so on, so earlier backups are kept.
    for (int number = 2; fs::exists(name, error); ++number) name = file + ".damaged" + std::to_string(number);
    return name;
}

}   // namespace

const std::string& DataFolder() { return Folder(); }

void SetDataFolder(std::string folder) { Folder() = std::move(folder); }

std::string CreateTempFolder() {
    std::string folder = fs::temp_directory_path() / "game-XXXXXX";
    // mkdtemp replaces the X's in place, so `folder` then holds the real name.
    if (!mkdtemp(folder.data()))
        throw std::system_error(errno, std::generic_category(), "cannot create a temporary folder");
    return folder;
}

// Only a definite absence counts: a denied access returns false, and so does a dangling symbolic
// link, since lstat doesn't follow it.
bool IsFileMissing(const std::string& file) {
    struct stat status;
    return lstat(file.c_str(), &status) != 0 && errno == ENOENT;
}

std::optional<std::string> ReadFile(const std::string& file) {
    std::error_code error;
    uintmax_t size = fs::file_size(file, error);   // fails unless it is a regular file
    if (error) return {};
    std::string text(size, '\0');
    // Fails if the file has shrunk since its size was taken. An empty file gives an empty string,
    // not nullopt.
    if (!std::ifstream(file, std::ios::binary).read(text.data(), static_cast<std::streamsize>(size))) return {};
    return text;
}

bool WriteFile(const std::string& file, std::string_view text) {
    const std::error_code error = TryWriteFile(file, text);
    if (error) LogError("cannot write " + file + ": " + error.message());
    return !error;
}

std::error_code TryWriteFile(const std::string& file, std::string_view text) {
    const fs::path folder = fs::path(file).parent_path();
    std::error_code ignored;
    // A failure here needs no report, because opening the temporary file then fails as well.
    fs::create_directories(folder, ignored);
    // It lies beside the target because a rename can't cross file systems.
    const std::string temporary = file + ".new";
    if (!WriteAll(temporary, text) || std::rename(temporary.c_str(), file.c_str()) != 0) {
        // Taken before the removal, which may overwrite errno.
        const std::error_code error(errno, std::generic_category());
        fs::remove(temporary, ignored);
        return error;
    }
    FlushFolder(folder);   // otherwise a power loss can undo the rename
    return {};
}

bool QuarantineFile(const std::string& file) {
    std::string backup = UnusedQuarantineName(file);
    std::error_code error;
    fs::rename(file, backup, error);
    Log(error ? "cannot rename " + file + ": " + error.message() : "renamed " + file + " to " + backup);
    return !error;
}

bool QuarantineCopy(const std::string& file) {
    std::string backup = UnusedQuarantineName(file);
    bool isCopied = LinkOrCopyFile(file, backup);
    Log((isCopied ? "copied " : "cannot copy ") + file + " to " + backup);
    return isCopied;
}

// A hard link shares its contents with the original. The copy still keeps the old text when
// TryWriteFile replaces the original, since that renames a new file into place; writing in place
// would change both.
bool LinkOrCopyFile(const std::string& file, const std::string& copy) {
    std::error_code error;
    fs::create_hard_link(file, copy, error);
    // Some file systems have no hard links. Neither call overwrites an existing copy.
    if (error) fs::copy_file(file, copy, error);
    return !error;
}

}   // namespace engine
