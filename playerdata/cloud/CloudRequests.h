#pragma once

#include <string>

#include "engine/cloud/Cloud.h"
#include "engine/tasks/Tasks.h"
#include "playerdata/FIBResults.h"

// What all requests of the player data service have in common: they end, and say why they failed.

namespace Kelvaro {

/// Error texts that any request may end with, in place of its own.
namespace CloudErrors {
constexpr const char* noConnection = "No connection";
constexpr const char* unanswered = "No answer yet";  // it may have been done
constexpr const char* tooManyAttempts = "Too many attempts, try again later";
constexpr const char* noRoom = "The service has no room left";
constexpr const char* deviceLocked = "The device is locked to a student";
}  // namespace CloudErrors

/// Seconds that a person is kept waiting for one answer.
constexpr double patience = 15;
/// The same where nobody waits: a slow service needs them for a request that takes several answers.
constexpr double patienceUnseen = 60;

/// Fails as offline after that many seconds. The request itself goes on.
template <class T>
engine::Task<T> within(double seconds, engine::Task<T> request) {
    request.then([](auto) {});  // an error that comes too late is nobody's business
    const bool isLate = co_await engine::firstOf(request, engine::tasks().delay(seconds)) == 1;
    if (isLate && !request.isFinished())
        throw engine::CloudError(engine::CloudError::Code::Offline, "there was no answer in time");
    co_return request.await_resume();
}

/// For requests to the database, which would wait for a connection.
template <class T>
engine::Task<T> inTime(engine::Task<T> request, double whenConnected = patience) {
    constexpr double whenAway = 0.5;  // seconds
    return within(engine::cloud().isConnected() ? whenConnected : whenAway, std::move(request));
}

/// One of `CloudErrors` where it fits, else `otherwise`.
std::string errorText(const std::exception& error, const std::string& otherwise);

/// A function's reply. Where the session has ended unnoticed, it is asked again as nobody: who shows a
/// password or a token needs no session. Fails with a `CloudError`.
engine::Task<engine::Json> askService(std::string function, engine::Json data);

/// The reply of a function, which is a table. One that holds an error, or no success, fails with
/// `failure`, and has the service's reason as its value.
engine::Task<FIBGetResult<engine::Json>> callFunction(std::string function, engine::Json data,
                                                      std::string failure);
/// The same where only success matters.
engine::Task<FIBSaveResult> callToChange(std::string function, engine::Json data, std::string failure);

}  // namespace Kelvaro
