#pragma once

#include <filesystem>
#include <memory>
#include <mutex>

#include "engine/core/Secure.h"
#include "service/FairLock.h"
#include "service/Guesses.h"
#include "service/LocalProject.h"

namespace Kelvaro::Backend {

/// The outside services on this machine, with their data in one SQLite file: inside the app, or inside the
/// server. Several programs may share that file. Each request happens wholly or not at all.
class LocalCloud : public engine::CloudBackend {
public:
    /// The file is made by the first request, so a device that never uses an account has none.
    LocalCloud(std::filesystem::path file, LocalProject project, LocalOutside outside = {})
        : path_(std::move(file)), project_(std::move(project)), outside_(std::move(outside)) {}

    void check() override;
    engine::CloudSession signIn(const engine::CloudCaller& caller,
                                const engine::CloudCredential& credential) override;
    engine::CloudSession createUser(const engine::CloudCaller& caller, const std::string& email,
                                    const std::string& password) override;
    void signOut(const engine::CloudCaller& caller) override;
    void deleteUser(const engine::CloudCaller& caller) override;
    bool sendPasswordReset(const engine::CloudCaller& caller, const std::string& email) override;
    engine::Json read(const engine::CloudCaller& caller, const engine::CloudPath& path) override;
    void write(const engine::CloudCaller& caller, const engine::CloudChanges& changes) override;
    bool replace(const engine::CloudCaller& caller, const engine::CloudPath& path,
                 const std::string& fingerprint, const engine::Json& value) override;
    engine::CloudNews news(const engine::CloudCaller& caller, const engine::CloudQuestion& question) override;
    engine::Json call(const engine::CloudCaller& caller, const std::string& function,
                      const engine::Json& data) override;

    /// Whether the token of a reset mail can still be used.
    bool isResetOpen(const engine::CloudCaller& caller, const std::string& token);
    /// Whether `resetPassword` would end logins that the account has given to others.
    bool wouldResetEndOthers(const engine::CloudCaller& caller, const std::string& token);
    /// Uses it up, and signs the account out everywhere. The mail has proven whose address it is. Tells
    /// whether logins that the account had given to others have ended too.
    bool resetPassword(const engine::CloudCaller& caller, const std::string& token,
                       const std::string& password);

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
    std::string newPurse(const engine::CloudCaller& caller) const;
    void insistOnRoom(const engine::CloudCaller& caller);
    std::function<void()> attempt(LocalRequest& request, const Work& work);
    void eraseRemoved(std::unique_lock<FairLock::Knock>& lock, const std::string& from, std::int64_t removed,
                      bool wasAccount);
    /// Whatever session the caller shows.
    void serveAnybody(const engine::CloudCaller& caller, const Work& work);
    /// Refuses a session that has ended.
    void serve(const engine::CloudCaller& caller, const Work& work);
    bool mayWriteTo(const std::string& wish, int mostLetters, engine::DateTime now);
    void demand(LocalRequest& request, LocalProject::Access access, const engine::CloudPath& path) const;
    void insistThatFits(const engine::CloudPath& path, const engine::Json& value) const;
    engine::CloudNews::Node look(LocalRequest& request, const engine::CloudQuestion::Node& node) const;

    const std::filesystem::path path_;
    const LocalProject project_;
    const std::string salt_ = engine::createToken();  // of `newPurse`
    FairLock lock_;                                   // for the store
    FairLock hashing_;                                // each hash takes 64 MB
    std::unique_ptr<Store> store_;
    bool hasRemovedAccount_ = false;  // under the lock, like the next
    std::set<std::string> erasing_;   // where those come from who erase much
    Guesses guesses_;
    struct Letters {
        engine::DateTime first;
        int count = 0;
    };
    std::map<std::string, Letters> letters_;  // by a hash of address and who asks; under the lock
    const LocalOutside outside_;              // goes first, with any thread of its own that calls this
};

}  // namespace Kelvaro::Backend
