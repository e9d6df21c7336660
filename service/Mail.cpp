/*
 * Turns a `Mail` into the text of a whole message and gives it to an SMTP server or, where the
 * settings name none, puts it into a folder as a file. Both ways answer with a text that is empty
 * on success, and one helper turns any other into a log entry and a `CloudError`. The files' names
 * begin with their time and the messages keep their "To:" line, so old mails are found by name and
 * those to one address by content.
 */
#include "service/Mail.h"

#include <fmt/format.h>
#include <glib.h>

#include "engine/cloud/web/WebClient.h"
#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "engine/core/ReadFile.h"
#include "engine/core/Secure.h"
#include "engine/text/Characters.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

std::string messageText(const Mail& mail, const std::string& from, DateTime now) {
    // The names of days and months are English whatever the language is.
    constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    // "+0000" relies on `text` giving UTC. Where `from` has no "@", `find` gives `npos`, and
    // adding 1 makes that 0, so the whole of it ends the Message-ID.
    const std::string text = fmt::format(
        "Date: {} {} {} +0000\nFrom: {}\nTo: {}\nMessage-ID: <{}@{}>\nSubject: {}\n"
        "MIME-Version: 1.0\nContent-Type: text/plain; charset=utf-8\n\n{}",
        now.text("dd"), months[std::stoi(now.text("MM")) - 1], now.text("yyyy HH:mm:ss"), from, mail.to,
        createUuid(), from.substr(from.find('@') + 1), mail.subject, mail.text);
    std::string withLineEnds;
    for (const char c : text) withLineEnds += c == '\n' ? "\r\n" : std::string(1, c);
    return withLineEnds;
}

// Largest unit first and of fixed width, so that names sort by time. The pattern in `removeMails`
// has to change along with it.
constexpr const char* nameOfFile = "yyyy-MM-dd-HHmmss-";

/// A person may keep mails of their own there.
void removeMails(const std::filesystem::path& folder, const auto& isMeant) {
    static const Pattern ours(R"(\A\d{4}-\d\d-\d\d-\d{6}-[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}\.eml\z)");
    std::error_code error;
    std::vector<std::filesystem::path> meant;
    // Collected first, since removing files during the walk could disturb it. A folder that isn't
    // there yet sets `error` and gives no entries.
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        if (ours.isFoundIn(entry.path().filename().native()) && isMeant(entry.path()))
            meant.push_back(entry.path());
    for (const auto& file : meant) std::filesystem::remove(file, error);
}

/// Gives why it didn't work, or nothing.
std::string putIntoFolder(const std::filesystem::path& folder, const std::string& message, DateTime now) {
    constexpr double day = 24 * 60 * 60;
    const std::string oldest = now.plus(-day).text(nameOfFile);
    // The links in them have ended long since.
    removeMails(folder, [&](const std::filesystem::path& file) { return file.filename() < oldest; });
    const auto file = folder / (now.text(nameOfFile) + createUuid() + ".eml");
    // The file appears under its name only when it is complete, and only this user can read it.
    const bool isWritten = g_mkdir_with_parents(folder.c_str(), 0700) == 0 &&
                           g_file_set_contents_full(file.c_str(), message.c_str(), -1,
                                                    G_FILE_SET_CONTENTS_CONSISTENT, 0600, nullptr);
    return isWritten ? "" : folder.string() + " can't be written";
}

void insistThatWorked(const std::string& trouble) {
    if (trouble.empty()) return;
    logError("A mail can't be sent: {0}", trouble);
    throw CloudError(CloudError::Code::Failure, "the mail can't be sent");
}

}  // namespace

std::function<void(const Mail&)> mailSender(const MailSettings& settings,
                                            const std::filesystem::path& serviceFile,
                                            const std::stop_token& givenUp) {
    // Settings, token and folder are copied, as the function outlives the references given here.
    return [settings, givenUp, folder = serviceFile.parent_path() / "mail"](const Mail& mail) {
        const DateTime now(std::chrono::system_clock::now());
        const std::string message =
            messageText(mail, settings.from.empty() ? "no-reply@localhost" : settings.from, now);
        insistThatWorked(settings.server.empty() ? putIntoFolder(folder, message, now)
                                                 : WebClient().sendMail(settings, mail.to, message, givenUp));
    };
}

std::function<void(const std::string& to)> mailRemover(const std::filesystem::path& serviceFile) {
    return [folder = serviceFile.parent_path() / "mail"](const std::string& to) {
        const std::string line = lowerCase("\r\nTo: " + to + "\r\n");
        removeMails(folder, [&](const std::filesystem::path& file) {
            return lowerCase(readFile(file).value_or("")).find(line) != std::string::npos;
        });
    };
}

std::function<void()> mailServerCheck(const MailSettings& settings, const std::stop_token& givenUp) {
    if (settings.server.empty()) return nullptr;
    return [=] { insistThatWorked(WebClient().greetMailServer(settings, givenUp)); };
}

}  // namespace Kelvaro::Backend
