/*
 * Runs the accounts' service over HTTP or HTTPS, or does a maintenance job on its data file. The
 * table in `options()` drives it: rows without a command are settings with a preset, rows with one
 * are jobs, and serving begins only if no job was asked for. `serve` checks the settings, prepares
 * the process and its signals, then steps the server about once a second until SIGINT or SIGTERM,
 * and replaces it when the certificate files change. Errors that end the run are thrown up to
 * `main`, which prints them and returns 1.
 */
#include "service/http/Server.h"

#include <fmt/format.h>
#include <glib.h>
#include <malloc.h>
#include <sys/resource.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <functional>
#include <iostream>
#include <set>

#include "engine/cloud/web/WebText.h"
#include "engine/core/Pattern.h"
#include "engine/core/ReadFile.h"
#include "program/FindAssets.h"
#include "service/LocalCloud.h"
#include "service/functions/KelvaroProject.h"

using namespace Kelvaro::Backend;

namespace {

using Arguments = std::map<std::string, std::string>;

std::string readPem(const std::string& file) {
    const std::string text = engine::readFile(file).value_or("");
    if (text.empty()) throw std::runtime_error("--certificate and --key each need a file that can be read");
    return text;
}

HttpServer::Options httpOptions(const Arguments& arguments) {
    const std::string& portText = arguments.at("--port");
    std::uint16_t port = 0;
    std::from_chars(portText.data(), portText.data() + portText.size(), port);
    // The number is written out again and compared, which refuses whatever from_chars read in part
    // or not at all: "8470x" gives 8470, "08470" too, and "65536" doesn't fit and leaves 0. None
    // of them equals its text.
    if (std::to_string(port) != portText) throw std::invalid_argument("--port needs a number up to 65535");
    HttpServer::Options options{arguments.at("--listen"), port};
    // One of the two alone comes in here as well, and fails at the missing one.
    if (!arguments.at("--certificate").empty() || !arguments.at("--key").empty()) {
        options.certificate = readPem(arguments.at("--certificate"));
        options.key = readPem(arguments.at("--key"));
    }
    return options;
}

/// Whether the files hold a renewed certificate now. They are written one after the other, so for a moment
/// they may not fit.
bool takeRenewed(const Arguments& arguments, HttpServer::Options& options) {
    if (options.certificate.empty()) return false;
    try {
        const auto found = httpOptions(arguments);
        if (found.certificate == options.certificate && found.key == options.key) return false;
        // A server on a free port tries the pair out. It throws if they don't fit, and `options`
        // changes only afterwards, so the running server keeps its old pair until then.
        const HttpServer trial({.port = 0, .certificate = found.certificate, .key = found.key}, {});
        options = found;
        return true;
    } catch (const std::exception& error) {
        constexpr int longestWriting = 60;  // seconds
        static int misfits = 0;
        // `serve` asks about once a second, so a lasting misfit is reported about once a minute
        // and a short one usually not at all.
        if (++misfits % longestWriting == 0)
            std::cerr << "The new certificate and key aren't used: " << error.what() << std::endl;
        return false;
    }
}

engine::CloudSettings cloudSettings(const Arguments& arguments) {
    const std::filesystem::path file = arguments.at("--settings");
    auto settings = engine::CloudSettings::read(file.empty() ? findAssets() / settingsFile : file);
    if (!arguments.at("--address").empty()) settings.address = arguments.at("--address");
    while (settings.address.ends_with('/')) settings.address.pop_back();
    if (!settings.address.empty() && !engine::isSafeAddress(settings.address))
        throw std::invalid_argument("its address has to begin with https://");
    return settings;
}

/// Each device keeps two connections open.
void allowManyConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

/// The file of a service that is there. Opening any other would found one.
std::filesystem::path fileOfService(const Arguments& arguments) {
    auto file = std::filesystem::absolute(arguments.at("--file"));
    if (!std::filesystem::exists(file))
        throw std::runtime_error("there is no service in " + file.string() +
                                 ". Is that the right file, and its disk there? --found makes a new one");
    if (std::filesystem::file_size(file) == 0)
        throw std::runtime_error(file.string() +
                                 " is empty. Go back to a backup, or make a new one with --found");
    return file;
}

/// Else what a large request or answer took would stay taken, by each thread for itself.
void giveBackMemory() {
    // Blocks from 256 KiB are mapped singly and go back to the system when freed. Setting the
    // threshold also keeps glibc from raising it by itself.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    mallopt(M_ARENA_MAX, 2);
}

void serve(const Arguments& arguments, const std::filesystem::path& file) {
    auto options = httpOptions(arguments);
    const auto settings = cloudSettings(arguments);
    if (!options.isLoopback() && !options.certificate.empty() && settings.address.empty())
        throw std::invalid_argument("beyond loopback it needs its --address, for the links in mails");
    allowManyConnections();
    giveBackMemory();

    sigset_t endings;
    sigemptyset(&endings);
    for (const int ending : {SIGINT, SIGTERM}) sigaddset(&endings, ending);
    // Blocked before the server exists, because threads inherit the mask of the one that starts
    // them. The signals then stay pending for sigtimedwait and don't kill the process in the
    // middle of its work.
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    // Writing to a connection that the other side has closed then gives an error and doesn't end
    // the process.
    std::signal(SIGPIPE, SIG_IGN);

    std::optional<Server> server;
    // emplace destroys the old server before it builds the new one, so the two never exist
    // together and compete for the file and the port. `options` is taken by reference, and so a
    // restart sees the renewed certificate.
    const auto start = [&] { server.emplace(file, kelvaroProject(), settings, options); };
    start();
    std::cout << "Kelvaro serves at " << server->address() << std::endl;
    // Below 0 means that the second has passed without a signal, and the loop goes on; a signal's
    // number ends it, and leaving the function destroys the server.
    for (const timespec second{1}; sigtimedwait(&endings, nullptr, &second) < 0; server->step())
        if (takeRenewed(arguments, options)) start();
}

void found(const std::filesystem::path& file) {
    if (std::filesystem::exists(file)) throw std::runtime_error(file.string() + " is there already");
    // A bare file name has no parent folder until it is made absolute.
    create_directories(absolute(file).parent_path());
    LocalCloud(file, kelvaroProject()).news({}, {});
    std::cout << "A new service is in " << file.string() << std::endl;
}

constexpr std::uintmax_t keptForSaves = 256 << 20;  // bytes of the disk

/// The oldest copies go, the last seven aside, but only where that makes room for another one, and no more
/// than it takes: so that new accounts find theirs beside it, or at least saves.
void makeRoomForBackup(const std::filesystem::path& folder, std::uintmax_t bytes) {
    constexpr std::size_t leastKept = 7;
    constexpr std::uintmax_t enoughForNewcomers = 6ULL << 30;
    static const engine::Pattern ofOneNight(R"(\A\d{4}-\d\d-\d\d\.sqlite\z)");
    std::set<std::filesystem::path> copies;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (ofOneNight.isFoundIn(entry.path().filename().native())) copies.insert(entry.path());
    // With ten copies three may go, with five none; the min keeps the subtraction from wrapping
    // below zero.
    const std::size_t mostToGo = copies.size() - std::min(copies.size(), leastKept);
    const auto disk = std::filesystem::space(folder);
    // The larger reserve is tried first: an eighth of the disk, at most 6 GiB, so 5 GiB of a 40
    // GiB disk. Where the copies that may go don't free enough, 256 MiB is tried, and if that
    // fails too nothing is deleted.
    for (const std::uintmax_t kept : {std::min(disk.capacity / 8, enoughForNewcomers), keptForSaves}) {
        std::uintmax_t free = disk.available;
        std::vector<std::filesystem::path> old;
        // The names begin with the year, so the set's order is by age and the oldest go first.
        for (auto copy = copies.begin(); free < bytes + kept && old.size() < mostToGo; ++copy) {
            free += std::filesystem::file_size(*copy);
            old.push_back(*copy);
        }
        // Copies are only collected so far, and deleted once it is sure that they suffice.
        if (free < bytes + kept) continue;
        for (const auto& copy : old) std::filesystem::remove(copy);
        return;
    }
}

/// Under another name until it is whole, so that no half copy takes a day's place, or the room.
void backUp(const std::filesystem::path& file, std::filesystem::path copy) {
    Sqlite data(file);
    const std::uintmax_t bytes = data.room().used;
    // Asked before the day's name is added, as `copy` then no longer names the folder. That name
    // has to match the pattern in `makeRoomForBackup`, or old copies would pile up.
    const bool isOneOfMany = std::filesystem::is_directory(copy);
    if (isOneOfMany)
        copy /= engine::DateTime(std::chrono::system_clock::now()).text().substr(0, 10) + ".sqlite";
    if (std::filesystem::exists(copy)) throw std::runtime_error(copy.string() + " is there already");
    const auto folder = absolute(copy).parent_path();
    create_directories(folder);
    const std::string unfinished = copy.string() + ".unfinished";
    const auto removeUnfinished = [&] {
        for (const char* ending : {"", "-journal", "-wal"}) std::filesystem::remove(unfinished + ending);
    };
    removeUnfinished();  // of a try that was cut short
    // After the leftovers are gone, so their room counts as free.
    if (isOneOfMany) makeRoomForBackup(folder, bytes);
    if (std::filesystem::space(folder).available < bytes + keptForSaves)
        throw std::runtime_error("the disk has no room for a copy");
    try {
        data.copyTo(unfinished);
        // Within one folder the rename is atomic: the copy appears whole or not at all.
        std::filesystem::rename(unfinished, copy);
    } catch (...) {
        removeUnfinished();
        throw;
    }
}

struct Option {
    const char *name, *value, *help;
    std::string preset;
    /// What it does in place of serving.
    std::function<void(const std::string& file, const std::string& value)> command;
};

// Order matters for the commands: `main` runs them as they stand here, not as they were typed.
const std::vector<Option>& options() {
    static const std::vector<Option> options{
        {"--found",
         "FILE",
         "only makes a new service there, without accounts. Nothing else does, so that a\n"
         "wrong --file, or one whose disk isn't there yet, signs nobody out",
         {},
         [](auto&, auto& newFile) { found(newFile); }},
        {"--file", "FILE", "the service's data (~/.local/share/kelvaro/cloud.sqlite)",
         std::string(g_get_user_data_dir()) + "/kelvaro/cloud.sqlite"},
        {"--listen", "NUMBER", "the network address to listen at (127.0.0.1); 0.0.0.0 or :: for all",
         "127.0.0.1"},
        {"--port", "NUMBER", "(8470)", "8470"},
        {"--certificate", "FILE",
         "with --key, both PEM: speaks HTTPS, as it has to beyond loopback. Renewed files\n"
         "are taken up at once"},
        {"--key", "FILE", "the certificate's"},
        {"--address", "URL", "by which devices reach it; the links in its mails begin with that"},
        {"--settings", "FILE", "sign-in providers and the mail server (assets/Settings/KelvaroCloud.json)"},
        {"--backup",
         "FILE",
         "only writes a copy of the data to this new file, also while a server runs; in a\n"
         "folder it is named after the day",
         {},
         backUp},
        {"--delete",
         "EMAIL",
         "only deletes that account, with its players and groups",
         {},
         [](auto& file, auto& email) {
             deleteAccount(file, email);
             std::cout << "The account is deleted, with its players and groups" << std::endl;
         }},
        {"--moderator",
         "EMAIL",
         "only lets that account review the gallery of tunes. Its owner has to have set a\n"
         "password by the link of a mail before",
         {},
         [](auto& file, auto& email) { setModerator(file, email, true); }},
        {"--no-moderator", "EMAIL", "only ends that", {}, [](auto& file, auto& email) {
             setModerator(file, email, false);
         }}};
    return options;
}

void printHelp() {
    constexpr int column = 24;
    std::cout << "Serves Kelvaro's accounts and progress to the apps on other devices.\n\n";
    for (const Option& option : options()) {
        std::string text = option.help;
        // Indents continued lines to the column of the help texts. `++at` steps behind the line
        // break, so the next search doesn't find it again.
        for (std::size_t at = 0; (at = text.find('\n', at)) != text.npos;) text.insert(++at, column, ' ');
        std::cout << fmt::format("  {:<{}}{}\n", fmt::format("{} {}", option.name, option.value), column - 2,
                                 text);
    }
    std::cout << "  --help\n";
}

Arguments readArguments(int count, char** words) {
    Arguments arguments;
    // Only settings get a preset, so that `at` finds each of them, while a command is in the map
    // only if it was typed.
    for (const Option& option : options())
        if (!option.command) arguments[option.name] = option.preset;
    for (int i = 1; i < count; i += 2) {
        const std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
        const auto option = std::ranges::find(options(), name, &Option::name);
        if (option == options().end())
            throw std::invalid_argument("\"" + name + "\" is not understood; see --help");
        if (i + 1 == count || (option->command && value.empty()))
            throw std::invalid_argument(name + " needs its " + option->value);
        arguments[name] = value;
    }
    return arguments;
}

}  // namespace

int main(int count, char** words) {
    if (count == 2 && std::string(words[1]) == "--help") {
        printHelp();
        return 0;
    }
    try {
        const Arguments arguments = readArguments(count, words);
        const bool isNew = arguments.contains("--found");
        // A new service has no file yet, and `--found` gets its path as its own value.
        const std::filesystem::path file = isNew ? "" : fileOfService(arguments);
        bool isDone = false;
        for (const Option& option : options()) {
            if (!option.command || !arguments.contains(option.name)) continue;
            option.command(file, arguments.at(option.name));
            isDone = true;
        }
        if (!isDone) serve(arguments, file);
    } catch (const std::exception& error) {
        std::cerr << "Kelvaro's server: " << error.what() << std::endl;
        return 1;
    }
    return 0;
}
