#include "engine/files/OnlyCopy.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>

namespace engine {

/// Where the folder can't be made or locked, the app goes on: `Files` tells what is wrong with it.
OnlyCopy::OnlyCopy(const std::filesystem::path& appFolder) : pipe_(appFolder / "calls") {
    std::error_code ignored;
    std::filesystem::create_directories(appFolder, ignored);
    folder_ = open(appFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    isSecond_ = folder_ >= 0 && flock(folder_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (isSecond_) return;
    unlink(pipe_.c_str());
    // A link may sign somebody in, so only the owner gets at the pipe.
    if (mkfifo(pipe_.c_str(), 0600) == 0) calls_ = open(pipe_.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
}

OnlyCopy::~OnlyCopy() {
    if (calls_ >= 0) {
        unlink(pipe_.c_str());
        close(calls_);
    }
    if (folder_ >= 0) close(folder_);
}

bool OnlyCopy::callFirst(const std::string& link) const {
    const std::size_t size = link.size() + 1;  // the zero at its end tells calls apart
    if (size > PIPE_BUF) return false;         // longer ones could get mixed up
    const int pipe = open(pipe_.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
    if (pipe < 0) return false;
    const bool isSent = write(pipe, link.c_str(), size) == ssize_t(size);
    close(pipe);
    return isSent;
}

std::optional<std::string> OnlyCopy::takeCall() {
    char bytes[PIPE_BUF];
    if (const ssize_t count = calls_ < 0 ? 0 : read(calls_, bytes, sizeof bytes); count > 0)
        unread_.append(bytes, std::size_t(count));
    const std::size_t end = unread_.find('\0');
    if (end == unread_.npos) return std::nullopt;
    std::string link = unread_.substr(0, end);
    unread_.erase(0, end + 1);
    return link;
}

}  // namespace engine
