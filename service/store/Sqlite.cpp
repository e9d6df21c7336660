/*
 * Runs SQL statements on one connection and hands back the rows as texts. Each run takes its
 * statement from a cache, binds the values, steps through the rows and resets it for the next use;
 * a status that isn't expected becomes a `CloudError` with SQLite's own message. Around this lie
 * transactions, measuring the room on disk, and syncing or emptying the write-ahead log.
 */
#include "service/store/Sqlite.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <cerrno>

#include "engine/cloud/CloudError.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

constexpr int usualPatience = 5000;  // milliseconds, for another program to finish its change

/// SQLite would make it for everybody to read.
void createForOwnerOnly(const std::filesystem::path& file) {
    // With O_EXCL a file that exists already is left as it is, and the failure is ignored here.
    // The connection is opened without the flag to create, so a missing file shows up there.
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (handle >= 0) close(handle);
}

Sqlite::Row readRow(sqlite3_stmt& statement) {
    Sqlite::Row row;
    row.reserve(std::size_t(sqlite3_column_count(&statement)));
    for (int i = 0; i < sqlite3_column_count(&statement); ++i) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(&statement, i));
        // NULL becomes an empty text. The text is asked for before its length, so that the length
        // is that of the UTF-8 form.
        row.emplace_back(text ? text : "", sqlite3_column_bytes(&statement, i));
    }
    return row;
}

}  // namespace

Sqlite::Sqlite(const std::filesystem::path& file)
    : path_(std::filesystem::weakly_canonical(file)), log_(path_.string() + "-wal") {
    createForOwnerOnly(file);
    sqlite3* opened = nullptr;
    const int status =
        sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    // Kept before the status is looked at, as SQLite mostly gives a handle even on failure, which
    // holds the message and has to be closed.
    connection_ = {opened, sqlite3_close};
    if (status != SQLITE_OK) fail();
    sqlite3_busy_timeout(opened, usualPatience);
    run("PRAGMA foreign_keys = ON");
    run("PRAGMA secure_delete = ON");
    run("PRAGMA synchronous = NORMAL");
    // It fails where another program is just doing the same, which serves both.
    sqlite3_exec(opened, "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr);
}

void Sqlite::fail() const {
    throw CloudError(CloudError::Code::Failure,
                     std::string("database: ") + sqlite3_errmsg(connection_.get()));
}

sqlite3_stmt& Sqlite::prepared(const char* statement) {
    // Found by the address, not by the letters, so a statement must be a constant that outlives
    // this object.
    auto& kept = statements_[statement];
    if (!kept) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(connection_.get(), statement, -1, &made, nullptr) != SQLITE_OK) fail();
        kept = {made, sqlite3_finalize};
    }
    return *kept;
}

std::vector<Sqlite::Row> Sqlite::run(const char* statement, std::initializer_list<std::string_view> values,
                                     const std::function<void(const Row&)>& onRow) {
    // Resets the statement on a throw as well; otherwise it would stay in the middle of its rows
    // and hold its read lock.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> running(&prepared(statement), sqlite3_reset);
    int place = 0;
    // Places count from 1. An empty view may have no data pointer, which SQLite would bind as
    // NULL.
    for (const std::string_view value : values)
        if (sqlite3_bind_text64(running.get(), ++place, value.empty() ? "" : value.data(), value.size(),
                                SQLITE_STATIC, SQLITE_UTF8) != SQLITE_OK)
            fail();
    std::vector<Row> rows;
    int status = SQLITE_OK;
    while ((status = sqlite3_step(running.get())) == SQLITE_ROW) {
        rows.push_back(readRow(*running));
        // A throw here ends the reading before further rows are fetched.
        if (onRow) onRow(rows.back());
    }
    if (status != SQLITE_DONE) fail();
    return rows;
}

void Sqlite::transact(const std::function<void()>& work) {
    // Takes the write lock at once, so the waiting happens before `work` has read anything. It
    // can't be nested, as SQLite refuses a second BEGIN.
    run("BEGIN IMMEDIATE");
    try {
        work();
        run("COMMIT");
    } catch (...) {
        sqlite3_exec(connection_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

std::int64_t Sqlite::changeCount() const { return sqlite3_total_changes64(connection_.get()); }

Sqlite::Room Sqlite::room() {
    const auto number = [this](const char* pragma) { return std::stoull(run(pragma).at(0).at(0)); };
    const auto pageSize = number("PRAGMA page_size"), pages = number("PRAGMA page_count"),
               freePages = number("PRAGMA freelist_count");
    const auto disk = std::filesystem::space(path_);
    // Free pages within the file count as room: with 100 pages of 4096 bytes, 10 of them free,
    // 368640 are used and 40960 are added to what the disk has left.
    return {(pages - freePages) * pageSize, disk.available + freePages * pageSize, disk.capacity};
}

void Sqlite::waitForDisk() const {
    const int handle = open(log_.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0 && errno == ENOENT) return;  // without a log, SQLite has waited itself
    // If opening failed for another reason, the handle is -1, the sync fails too, and this throws.
    const bool isOnDisk = fdatasync(handle) == 0;
    close(handle);
    if (!isOnDisk) throw CloudError(CloudError::Code::Failure, "database: the disk hasn't taken a change");
}

bool Sqlite::emptyLog(std::chrono::milliseconds patience) {
    sqlite3* const connection = connection_.get();
    sqlite3_busy_timeout(connection, int(patience.count()));
    const int status =
        sqlite3_wal_checkpoint_v2(connection, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    sqlite3_busy_timeout(connection, usualPatience);
    if (status != SQLITE_OK && status != SQLITE_BUSY) fail();
    return status == SQLITE_OK;
}

void Sqlite::copyTo(const std::filesystem::path& file) {
    createForOwnerOnly(file);
    // SQLite takes an existing target only if it is empty, as the one just created is.
    run("VACUUM INTO ?", {file.native()});
}

}  // namespace Kelvaro::Backend
