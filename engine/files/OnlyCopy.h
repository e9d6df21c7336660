#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace engine {

/// Sees to it that one copy of the app at a time uses a data folder: of two, the later save would wipe out
/// what the other has kept. The claim ends with the process, however that ends.
class OnlyCopy {
public:
    explicit OnlyCopy(const std::filesystem::path& appFolder);
    ~OnlyCopy();
    OnlyCopy(const OnlyCopy&) = delete;

    bool isSecond() const { return isSecond_; }
    /// From a second copy to the first: the link that it was opened with, or none. False where nobody
    /// listens.
    bool callFirst(const std::string& link) const;
    /// For the first copy: the link of the next call, which may be empty.
    std::optional<std::string> takeCall();

private:
    std::filesystem::path pipe_;
    int folder_ = -1, calls_ = -1;  // file descriptors
    bool isSecond_ = false;
    std::string unread_;
};

}  // namespace engine
