#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>

#include "service/FairLock.h"
#include "service/Guesses.h"
#include "service/LocalProject.h"

namespace engine {

/// The outside services on this machine, with their data in one SQLite file: inside the app, or inside the
/// server. Several programs may share that file. Each request happens wholly or not at all.
class LocalCloud : public CloudBackend {
public:
    /// The file is made by the first request, so a device that never uses an account has none.
    LocalCloud(std::filesystem::path file, LocalProject project, LocalOutside outside = {})
        : path_(std::move(file)), project_(std::move(project)), outside_(std::move(outside)) {}

    void check() override;
    CloudSession signIn(const CloudCaller& caller, const CloudCredential& credential) override;
    CloudSession createUser(const CloudCaller& caller, const std::string& email,
                            const std::string& password) override;
    void signOut(const CloudCaller& caller) override;
    void deleteUser(const CloudCaller& caller) override;
    bool sendPasswordReset(const CloudCaller& caller, const std::string& email) override;
    Json read(const CloudCaller& caller, const CloudPath& path) override;
    void write(const CloudCaller& caller, const CloudChanges& changes) override;
    bool replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                 const Json& value) override;
    CloudNews news(const CloudCaller& caller, const CloudQuestion& question) override;
    Json call(const CloudCaller& caller, const std::string& function, const Json& data) override;

    /// Whether the token of a reset mail can still be used.
    bool isResetOpen(const CloudCaller& caller, const std::string& token);
    /// Uses it up, and signs the account out everywhere. The mail has proven whose address it is. Tells
    /// whether logins that the account had given to others have ended too.
    bool resetPassword(const CloudCaller& caller, const std::string& token, const std::string& password);

private:
    friend class LocalRequest;
    using Work = std::function<void(LocalRequest&)>;

    struct Store {
        explicit Store(const std::filesystem::path& path) : file(path) {}
        Sqlite file;
        LocalAccounts accounts{file};
        LocalTree tree{file};
    };

    Store& store();
    std::function<void()> attempt(LocalRequest& request, const Work& work);
    /// Whatever session the caller shows.
    void serveAnybody(const CloudCaller& caller, const Work& work);
    /// Refuses a session that has ended.
    void serve(const CloudCaller& caller, const Work& work);
    void demand(LocalRequest& request, LocalProject::Access access, const CloudPath& path) const;
    CloudNews::Node look(LocalRequest& request, const CloudQuestion::Node& node) const;

    const std::filesystem::path path_;
    const LocalProject project_;
    FairLock lock_;       // for the store
    std::mutex hashing_;  // each hash takes 64 MB
    std::unique_ptr<Store> store_;
    Guesses guesses_;
    std::atomic<bool> isMailFailing_ = false;  // the last one couldn't be sent
    const LocalOutside outside_;               // goes first, with any thread of its own that calls this
};

}  // namespace engine
