/*
 * Sends function calls to the cloud service and turns replies and exceptions into results with an
 * error text. callToChange builds on callFunction, which builds on askService, where the time
 * limit and the second try are.
 */
#include "playerdata/cloud/CloudRequests.h"

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"

namespace Kelvaro {

using engine::Json;
using engine::Task;

std::string errorText(const std::exception& error, const std::string& otherwise) {
    using enum engine::CloudError::Code;
    // Offline also covers a request that ran out of time, so that reads as no connection too.
    const auto* known = dynamic_cast<const engine::CloudError*>(&error);
    if (known && known->code == Offline) return CloudErrors::noConnection;
    if (known && known->code == TooManyAttempts) return CloudErrors::tooManyAttempts;
    if (known && known->code == NoRoom) return CloudErrors::noRoom;
    return otherwise;
}

Task<Json> askService(std::string function, Json data) {
    for (bool isSecond = false;; isSecond = true) {
        try {
            // The data is copied, not moved, because a second round may need it. Two rounds can
            // take up to 30 seconds.
            co_return co_await within(patience, engine::cloud().call(function, data));
        } catch (const engine::CloudError& error) {
            if (isSecond || error.code != engine::CloudError::Code::SessionEnded) throw;
        }
        // It stands outside the handler because C++ allows no co_await in a catch block.
        co_await engine::tasks().delay(0);  // by then it is forgotten
    }
}

Task<FIBGetResult<Json>> callFunction(std::string function, Json data, std::string failure) {
    using Result = FIBGetResult<Json>;
    try {
        const Json reply = co_await askService(function, std::move(data));
        // A missing success member counts as true.
        const bool isRefusal =
            !reply.is_object() || reply.contains("error") || reply.value("success", Json(true)) != true;
        if (!isRefusal) co_return Result::Create("", reply);
        engine::logInfo("UM.{0} - the reply holds an error", function);
        co_return Result::Create(failure, engine::textIn(reply, "error"));
    } catch (const engine::CloudError& error) {
        engine::logInfo("UM.{0} - failed: {1}", function, error.what());
        co_return Result::Create(errorText(error, failure), error.what());
    }
}

Task<FIBSaveResult> callToChange(std::string function, Json data, std::string failure) {
    const auto reply = co_await callFunction(std::move(function), std::move(data), std::move(failure));
    // Reading the value as text relies on callFunction storing a string whenever it fails.
    co_return FIBSaveResult::Create(
        reply.ErrorText(), reply.Success() ? "Success" : "Error: " + reply.Value().get<std::string>());
}

}  // namespace Kelvaro
