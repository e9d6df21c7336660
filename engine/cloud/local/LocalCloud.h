#pragma once

#include <filesystem>
#include <map>
#include <memory>

#include "engine/cloud/local/LocalAccounts.h"
#include "engine/cloud/local/LocalTree.h"

namespace engine {

/// One request, as the rules and functions of an app see it.
struct LocalRequest {
    LocalAccounts& accounts;
    LocalTree& tree;
    std::string userId;  // empty: nobody is signed in
    DateTime date;
    /// An account that this copy of the app has shown to be its own, short of signing in. It lasts
    /// from one request to the next.
    std::string& provenUserId;
};

/// What an app adds to the service: who may get at which nodes, and the functions.
struct LocalProject {
    enum class Access { Read, Write };
    using Function = std::function<Json(LocalRequest& request, const Json& data)>;

    std::function<bool(LocalRequest& request, Access access, const CloudPath& path)> allows;
    std::map<std::string, Function> functions;
};

/// The outside services on this device, with their data in one SQLite file. Several copies of the app
/// may share that file, as devices share a server. Each request happens wholly or not at all.
class LocalCloud : public CloudBackend {
public:
    /// The file is made by the first request, so a device that never uses an account has none.
    LocalCloud(std::filesystem::path file, LocalProject project)
        : path_(std::move(file)), project_(std::move(project)) {}

    void check() override;
    CloudSession signIn(const CloudCaller& caller, const CloudCredential& credential) override;
    CloudSession createUser(const CloudCaller& caller, const std::string& email,
                            const std::string& password) override;
    void signOut(const CloudCaller& caller) override;
    void deleteUser(const CloudCaller& caller) override;
    void sendPasswordReset(const CloudCaller& caller, const std::string& email) override;
    Json read(const CloudCaller& caller, const CloudPath& path) override;
    void write(const CloudCaller& caller, const CloudChanges& changes) override;
    std::int64_t version() override { return store().tree.version(); }
    Json call(const CloudCaller& caller, const std::string& function, const Json& data) override;

private:
    struct Store {
        explicit Store(const std::filesystem::path& path) : file(path) {}
        Sqlite file;
        LocalAccounts accounts{file};
        LocalTree tree{file};
    };

    Store& store();
    void serve(const CloudCaller& caller, const std::function<void(LocalRequest&)>& work);
    void demand(LocalRequest& request, LocalProject::Access access, const CloudPath& path) const;

    const std::filesystem::path path_;
    const LocalProject project_;
    std::unique_ptr<Store> store_;
    std::string provenUserId_;
};

}  // namespace engine
