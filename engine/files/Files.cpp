/*
 * Keeps an app's files below one folder and replaces their contents through a finished file beside
 * the target. Paths go through find, which refuses those that lead out. Calls that act at once use
 * findInTurn, which waits for queued writes that touch the same path, while writeLater adds to a
 * queue that a single worker empties from the front. Both ways of writing end in replace: lock the
 * folder, write and sync a new file, rename it into place. The queue is shared between threads
 * under one mutex, and a condition variable tells waiters that an entry is done.
 */
#include "engine/files/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <glib.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/core/Secure.h"

namespace engine {

namespace {

using Path = std::filesystem::path;

// Names with this ending belong to writes that haven't taken their place yet, so filesIn leaves
// them out.
constexpr const char* newEnding = ".new";

Outcome failure(const Path& file, int error) {
    return {fmt::format("{}: {}", file.string(), std::generic_category().message(error))};
}

Outcome result(const Path& file, const std::error_code& error) {
    return error ? failure(file, error.value()) : Outcome();
}

/// Writes all of it and waits until the disk has it. Gives 0 or the system's error.
int writeAndSync(const Path& file, std::string_view content) {
    // O_TRUNC clears what an interrupted write may have left under this name.
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (handle < 0) return errno;
    int error = 0;
    // The system may take only part of the content, so the rest goes round again. A signal that
    // interrupts the call (EINTR) just means another try.
    while (!content.empty() && error == 0) {
        const ssize_t count = ::write(handle, content.data(), content.size());
        if (count >= 0)
            content.remove_prefix(std::size_t(count));
        else if (errno != EINTR)
            error = errno;
    }
    // Without this, the rename in `replace` could reach the disk before the content does.
    if (error == 0 && fsync(handle) != 0) error = errno;
    // The handle is closed after an error too, but the first error is the one reported.
    if (close(handle) != 0 && error == 0) error = errno;
    return error;
}

/// A folder in which no other copy of the app writes as long as this lives.
class LockedFolder {
public:
    explicit LockedFolder(const Path& folder)
        : handle_(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        // Waits until another holder of the lock lets go.
        if (handle_ >= 0) flock(handle_, LOCK_EX);
    }
    /// A new name in a folder is safe only when the folder is on the disk too.
    ~LockedFolder() {
        if (handle_ < 0) return;
        // Comes before the close, which gives up the lock.
        fsync(handle_);
        close(handle_);
    }
    // A copy would close the same handle a second time, and the first close would already end the
    // lock.
    LockedFolder(const LockedFolder&) = delete;

private:
    const int handle_;
};

Outcome replace(const Path& file, std::string_view content, const std::string& oldEnding) {
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    if (error) return result(file, error);
    // Taken before anything is written, since two writers of one file would share the same new
    // name. It is released on return, after the renames.
    const LockedFolder folder(file.parent_path());
    const Path fresh = file.string() + newEnding;
    int failed = writeAndSync(fresh, content);
    // Its error isn't looked at: on a first write there is no old file to move. With ".old",
    // save.json becomes save.json.old.
    if (!failed && !oldEnding.empty()) std::filesystem::rename(file, file.string() + oldEnding, error);
    // Replaces an existing file in one step, so a reader finds either the old content or the new.
    if (!failed && std::rename(fresh.c_str(), file.c_str()) != 0) failed = errno;
    if (!failed) return {};
    // The result of this cleanup is ignored, so that the caller hears why the write itself failed.
    std::filesystem::remove(fresh, error);
    return failure(file, failed);
}

/// What children write and say is nobody else's business.
void closeToOthers(const Path& folder) {
    std::error_code ignored;
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored);
}

Outcome leadsOut(const std::string& path) { return {path + ": no path for a file of this app"}; }

/// The first name for a file set aside that is free, or under which just this content is kept.
Path nameAside(const Path& file, const std::optional<std::string>& content = {}) {
    std::error_code error;
    for (int number = 1;; ++number) {
        const Path name = fmt::format("{}.damaged{}", file.string(), number);
        // Where first.json.damaged1 is taken, the next try is first.json.damaged2. Without
        // `content` no taken name will do.
        if (!std::filesystem::exists(name, error) || (content && readFile(name) == content)) return name;
    }
}

// Logs success and failure alike and hands the outcome through, so that callers can return it
// directly.
Outcome reportAside(const Path& file, const std::string& reason, const Path& kept, Outcome outcome) {
    logError(
        "{0} {1}; {2}", file.filename().string(), reason,
        outcome ? "it is kept as " + kept.filename().string() : "it can't be set aside: " + outcome.error);
    return outcome;
}

/// Tells its content from any other. Its time wouldn't do: a backup brings files back with another one.
std::string markOf(const Path& file) {
    struct Mark {
        std::filesystem::file_time_type written;
        std::uintmax_t size = 0;
        std::string hash;
    };
    static std::map<Path, Mark> known;  // recordings take long to read
    std::error_code error;
    const auto written = last_write_time(file, error);
    const auto size = file_size(file, error);
    Mark& mark = known[file];
    // The file is read and hashed again only when its time or size differs from the last look. One
    // that can't be read counts as empty.
    if (mark.hash.empty() || mark.written != written || mark.size != size)
        mark = {written, size, sha256(readFile(file).value_or(""))};
    return mark.hash;
}

}  // namespace

Path Files::appFolder(const Path& chosen, const std::string& bundleId) {
    return chosen.empty() ? Path(g_get_user_data_dir()) / bundleId : chosen;
}

Files::Files(const Path& chosen, const std::string& bundleId) {
    folder_ = std::filesystem::absolute(appFolder(chosen, bundleId) / "files").lexically_normal();
    // `folder_` must be set by now, as makeFolder resolves its path against it. A failure is only
    // logged; each later write tries to make its folders again and reports for itself.
    if (auto made = makeFolder(""); !made) logError("Nothing can be kept: {0}", made.error);
    closeToOthers(chosen.empty() ? folder_.parent_path() : folder_);  // a chosen one may hold other things
}

std::optional<Path> Files::find(const std::string& path) const {
    const Path full = (folder_ / path).lexically_normal();
    const Path own = folder_.parent_path();
    // Compares whole components, not characters: with the app's folder at /d/app, "../../x"
    // becomes /d/x and is refused, and so is the neighbour /d/app2.
    const bool isOutside = std::mismatch(own.begin(), own.end(), full.begin(), full.end()).first != own.end();
    if (isOutside || path.find('\0') != path.npos) {
        logError("{0} is no path for a file of this app", path);
        return std::nullopt;
    }
    return full;
}

std::optional<Path> Files::findInTurn(const std::string& path) const {
    const auto found = find(path);
    if (!found) return found;
    // A write also moves the old file, which takes a longer name.
    const auto touches = [&wanted = found->native()](const Write& write) {
        // Prefixes count both ways. Beats waits for Beats/first.json below it, and first.json.old
        // waits for first.json, whose write may move the old file there. A mere likeness, such as
        // first.json2, costs some waiting and nothing else.
        const std::string& file = write.file.native();
        return file.starts_with(wanted) || wanted.starts_with(file);
    };
    std::unique_lock lock(mutex_);
    written_.wait(lock, [&] { return std::ranges::none_of(queue_, touches); });
    return found;
}

bool Files::exists(const std::string& path) const {
    std::error_code error;
    const auto file = findInTurn(path);
    // A missing file sets no error, so `error` stands for a place that couldn't be looked at.
    return file && (std::filesystem::exists(*file, error) || error);
}

std::optional<std::string> Files::read(const std::string& path) const {
    const auto file = findInTurn(path);
    std::error_code error;
    // A missing file or a folder gives none without a word in the log; only a file that is there
    // and can't be read is logged.
    if (!file || !std::filesystem::is_regular_file(*file, error)) return std::nullopt;
    auto content = readFile(*file);
    if (!content) logError("{0} can't be read", path);
    return content;
}

Outcome Files::write(const std::string& path, std::string_view content) {
    // Waiting first keeps an older queued write from landing on top of this newer content.
    const auto file = findInTurn(path);
    return file ? replace(*file, content, {}) : leadsOut(path);
}

Task<Outcome> Files::writeLater(const std::string& path, std::string content) {
    // Gives the content away instead of copying it, so this function is good for one call only.
    return writeLater(path, [content = std::move(content)]() mutable { return std::move(content); });
}

Task<Outcome> Files::writeLater(const std::string& path, std::function<std::string()> makeContent,
                                std::string oldEnding) {
    // No waiting here: the queue itself keeps the order.
    const auto file = find(path);
    if (!file) return Task<Outcome>::of(leadsOut(path));
    const Task<Outcome> task;
    std::lock_guard lock(mutex_);
    queue_.push_back({*file, [=, makeContent = std::move(makeContent)] {
                          task.settle([&] { return replace(*file, makeContent(), oldEnding); });
                      }});
    // A longer queue already has a worker, which takes this entry up in its turn. Starting another
    // would let two writes overtake each other.
    if (queue_.size() == 1) tasks().onWorker([this] { writeQueued(); });
    return task;
}

void Files::writeQueued() {
    std::unique_lock lock(mutex_);
    while (!queue_.empty()) {
        auto work = std::move(queue_.front().work);
        lock.unlock();
        // The exchange destroys the function, with the content it holds, right after the call and
        // before the mutex is taken again.
        std::exchange(work, nullptr)();
        lock.lock();
        // Removed only now, so that findInTurn and finishWrites still see the entry while it is
        // being written.
        queue_.pop_front();
        written_.notify_all();
    }
}

void Files::finishWrites() const {
    std::unique_lock lock(mutex_);
    written_.wait(lock, [this] { return queue_.empty(); });
}

Outcome Files::remove(const std::string& path) {
    // Without the wait, a queued write would bring the file back after its removal.
    const auto file = findInTurn(path);
    if (!file) return leadsOut(path);
    std::error_code error;
    std::filesystem::remove(*file, error);
    return result(*file, error);
}

Outcome Files::rename(const std::string& path, const std::string& newPath) {
    // Both names are waited for, as a queued write to either would undo the rename.
    const auto file = findInTurn(path), renamed = findInTurn(newPath);
    if (!file || !renamed) return leadsOut(file ? newPath : path);
    std::error_code error;
    std::filesystem::rename(*file, *renamed, error);
    return result(*file, error);
}

Outcome Files::makeFolder(const std::string& path) {
    const auto made = findInTurn(path);
    if (!made) return leadsOut(path);
    std::error_code error;
    std::filesystem::create_directories(*made, error);
    return result(*made, error);
}

std::vector<Path> Files::filesIn(const std::optional<Path>& folder, const std::string& ending) {
    std::vector<Path> found;
    std::error_code error;
    // A refused path and a missing folder both give an empty list.
    if (!folder || !std::filesystem::is_directory(*folder, error)) return found;
    for (auto& entry : std::filesystem::directory_iterator(*folder, error))
        if (const std::string name = entry.path().filename();
            name.ends_with(ending) && !name.ends_with(newEnding))
            found.push_back(entry.path());
    std::sort(found.begin(), found.end());
    return found;
}

std::vector<std::string> Files::list(const std::string& path, const std::string& ending) const {
    std::vector<std::string> names;
    for (const Path& file : filesIn(findInTurn(path), ending)) names.push_back(file.filename());
    return names;
}

std::vector<std::string> Files::listStates(const std::string& path, const std::string& ending) const {
    std::vector<std::string> states;
    // Uses find instead of findInTurn, so it shows what is on the disk now, not what is still
    // queued.
    for (const Path& file : filesIn(find(path), ending))
        states.push_back(file.filename().string() + '\t' + markOf(file));
    return states;
}

Outcome Files::setAside(const std::string& path, const std::string& reason) {
    const auto file = findInTurn(path);
    if (!file) return leadsOut(path);
    const Path kept = nameAside(*file);
    std::error_code error;
    std::filesystem::rename(*file, kept, error);
    return reportAside(*file, reason, kept, result(*file, error));
}

Outcome Files::copyAside(const std::string& path, const std::string& reason) {
    const auto content = read(path);
    if (!content) return {path + " can't be read"};
    const Path file = *find(path), kept = nameAside(file, content);
    // A name that exists here already holds the same content, so nothing is written. The original
    // stays where it is.
    return reportAside(file, reason, kept, exists(kept) ? Outcome() : replace(kept, *content, {}));
}

}  // namespace engine
