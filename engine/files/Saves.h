#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/core/Service.h"
#include "engine/files/Records.h"
#include "engine/tasks/Task.h"

namespace engine {

/// Keeps records that mustn't be lost, each in a file of its own.
///
/// - Beside each file lies the one before it ("name.previous"), which serves when the file is damaged.
/// - A file that isn't understood, wholly or in part, is set aside before anything takes its place.
/// - A save that fails, on a full disk say, is tried again until it works or the app ends.
/// - What people delete is gone from the files before, too: see `forgetEarlier`.
class Saves : public Service<Saves> {
public:
    /// Makes a last try with what couldn't be written, and forgets at once what is to be forgotten.
    ~Saves();

    /// Returns at once: the text is made and written off the main thread, in the order of the calls.
    template <Described T>
    void save(const std::string& path, T record) {
        saveText(path, [record = std::move(record)] { return toJson(record); });
    }
    /// What was saved last, whether it has reached the disk yet or not. None where nothing is left.
    template <Described T>
    std::optional<T> load(const std::string& path) {
        T record;
        if (!loadText(path, [&](auto& text) { return RecordReader::read(text, record); })) return {};
        return record;
    }

    // The same for what is no record.

    /// `makeText` may be called again, and from any thread.
    void saveText(const std::string& path, std::function<std::string()> makeText);
    /// `read` may be given several texts; the later one counts where both say something.
    bool loadText(const std::string& path, const std::function<Reading(const std::string&)>& read);

    /// Something can't be written at the moment, as on a full disk.
    bool isFailing() const;

    bool exists(const std::string& path) const;
    void remove(const std::string& path);
    /// Frees the path, and keeps its files under other names.
    void setAside(const std::string& path, const std::string& reason);
    /// For whoever deletes on purpose what records hold that stay. A few seconds later, when all of them are
    /// saved without it, the files before become copies of the present ones.
    Task<void> forgetEarlier();

private:
    struct Unsaved {
        std::function<std::string()> makeText;
        Task<Outcome> writing;
        bool isReported = false;  // that it fails
    };

    std::optional<Reading> readFile(const std::string& path,
                                    const std::function<Reading(const std::string&)>& read);
    void setFileAside(const std::string& path, const std::string& reason);
    Task<Outcome> write(const std::string& path, std::shared_ptr<Unsaved> unsaved);
    Task<void> writeUntilSaved(std::string path, std::shared_ptr<Unsaved> unsaved);
    bool isLatest(const std::string& path, const std::shared_ptr<Unsaved>& unsaved) const;
    void copyOverEarlier();

    std::map<std::string, std::shared_ptr<Unsaved>> unsaved_;  // by path
    std::map<std::string, std::string> inTheWay_;              // files that couldn't be set aside, and why
    std::set<std::string> saved_;                              // paths, since the app has started
    int timesToForget_ = 0;                                    // 0: nothing is to be forgotten
};

inline Saves& saves() { return Saves::current(); }

}  // namespace engine
