#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Kelvaro::Backend {

/// A database file that other programs may use at the same time. Throws a `CloudError` for whatever
/// goes wrong. All values travel as texts.
class Sqlite {
public:
    using Row = std::vector<std::string>;

    explicit Sqlite(const std::filesystem::path& file);

    /// One statement, a constant text with a "?" for each of the values. Gives the rows that it found, of
    /// which `onRow` may throw at one too many.
    std::vector<Row> run(const char* statement, std::initializer_list<std::string_view> values = {},
                         const std::function<void(const Row&)>& onRow = {});
    /// Nobody else changes anything while `work` runs; if it throws, nothing has changed.
    void transact(const std::function<void()>& work);
    /// Another number after every change made through this.
    std::int64_t changeCount() const;
    /// In bytes: what the file holds, what can still be written into it, and how large its disk is.
    struct Room {
        std::uintmax_t used, free, disk;
    };
    Room room();
    /// Until then a power cut may take back what was changed, though only whole. This alone may be called
    /// while another thread uses the file, so that many changes share one wait.
    void waitForDisk() const;
    /// Changes are written to a log beside the file first. This moves them over, and the next ones take their
    /// place, so that on a full disk the log needn't grow.
    void reuseLog() { run("PRAGMA wal_checkpoint"); }
    /// The same, and nothing that was deleted stays in either. False where another program still uses the
    /// log, as a backup does for long.
    bool emptyLog(std::chrono::milliseconds patience = {});
    /// Writes a whole copy, while others go on with their work.
    void copyTo(const std::filesystem::path& file);

private:
    sqlite3_stmt& prepared(const char* statement);
    [[noreturn]] void fail() const;

    const std::filesystem::path path_;
    const std::string log_;
    std::shared_ptr<sqlite3> connection_;
    std::map<const char*, std::shared_ptr<sqlite3_stmt>> statements_;
};

}  // namespace Kelvaro::Backend
