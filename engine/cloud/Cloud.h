#pragma once

#include <filesystem>

#include "engine/cloud/CloudAuth.h"
#include "engine/cloud/CloudDatabase.h"
#include "engine/cloud/providers/SignInProviders.h"
#include "engine/core/Service.h"

namespace engine {

/// The one door to the outside services that accounts and records live with: who is signed in, a
/// database, and functions that run there. Whatever stands behind it, answers come later and in order.
class Cloud : public Service<Cloud> {
    CloudLine line_;

public:
    enum class DependencyStatus { Available, Unavailable };

    Cloud(std::filesystem::path file, std::string address, bool holdsFrames);

    /// Where a backend on this device keeps its data.
    const std::filesystem::path localFile;
    /// The server that the app was told to use when it was started, if any.
    const std::string givenAddress;
    /// A file with the certificate of a server that the system does not know.
    std::string trustedCertificate;
    CloudConditions& conditions = line_.conditions;
    /// See `CloudLine::holdsFrames`.
    bool& holdsFrames = line_.holdsFrames;
    NetworkThreads& threads = line_.threads;
    CloudAuth auth{line_};
    CloudDatabase database{line_};
    SignInProviders providers{threads};

    void connect(std::shared_ptr<CloudBackend> backend) { line_.connect(std::move(backend)); }
    bool isConnected() const { return line_.isConnected(); }
    // Why it isn't, where that is neither the network nor the server. Meanwhile everything waits as it does
    // offline.

    /// The service there isn't the one that this device is signed in at.
    bool isOtherService() const { return line_.trouble() == CloudError::Code::OtherService; }
    bool isUntrusted() const { return line_.trouble() == CloudError::Code::Untrusted; }
    /// Something between here and the server, such as a filter, stops what is to be saved.
    bool isObstructed() const { return line_.isObstructed(); }
    /// The present frame's moment by the service's clock, as far as the device has heard of that.
    DateTime now() const;
    /// Whether everything that the services need is there. That doesn't take a connection.
    Task<DependencyStatus> checkDependencies();
    /// Runs a function as the user who is signed in. Fails with a `CloudError`, also when offline.
    Task<Json> call(std::string function, Json data = nullptr);
    /// Whether the service is inside this app, and not on a server.
    bool isOnThisDevice() const { return line_.address().empty(); }
    /// Of a server: with a function's name behind it, where a web request may post {"data": …} to run that as
    /// nobody.
    std::string functionsAddress() const;
    /// As people know it; empty where the service is on this device.
    std::string serverName() const;
    /// The service is in this app's own folder, so there is nobody else to meet.
    bool isOnlyHere() const;

    /// Once a frame.
    void step();
    /// As the app ends: what has just been saved still goes out, now or in the next run.
    void close() { line_.close(); }
};

inline Cloud& cloud() { return Cloud::current(); }

}  // namespace engine
