#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/cloud/CloudError.h"
#include "engine/cloud/CloudUser.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

using engine::CloudUserRef;

// What the operations of the outside services give: an error text, and what they were asked for.

/// An empty or missing error text means that it worked.
template <class Item>
class FIBResult {
public:
    std::vector<std::string> debugLogs;

    const std::optional<std::string>& ErrorText() const { return errorText_; }
    void AddDebugLog(std::string message) { debugLogs.push_back(std::move(message)); }

protected:
    FIBResult(std::optional<std::string> errorText, Item item)
        : errorText_(std::move(errorText)), item_(std::move(item)) {}
    bool worked() const { return !errorText_ || errorText_->empty(); }
    const Item& item() const { return item_; }

private:
    std::optional<std::string> errorText_;
    Item item_;
};

class FIBLoadUserResult : public FIBResult<CloudUserRef> {
public:
    bool saveUserNeeded = false;

    static FIBLoadUserResult Create(std::optional<std::string> errorText, CloudUserRef user) {
        return {std::move(errorText), std::move(user)};
    }
    const CloudUserRef& User() const { return item(); }
    bool DidLoadWork() const { return worked(); }

private:
    using FIBResult::FIBResult;
};

class FIBLoadPlayerResult : public FIBResult<CloudUserRef> {
public:
    bool savePlayerNeeded = false;

    static FIBLoadPlayerResult Create(std::optional<std::string> errorText, CloudUserRef user) {
        return {std::move(errorText), std::move(user)};
    }
    const CloudUserRef& User() const { return item(); }
    bool DidLoadWork() const { return worked(); }

private:
    using FIBResult::FIBResult;
};

class FIBJsonResult : public FIBResult<std::string> {
public:
    static FIBJsonResult Create(std::optional<std::string> errorText, std::string json) {
        return {std::move(errorText), std::move(json)};
    }
    const std::string& Json() const { return item(); }
    bool Success() const { return worked(); }

private:
    using FIBResult::FIBResult;
};

class FIBSaveResult : public FIBResult<std::string> {
public:
    static FIBSaveResult Create(std::optional<std::string> errorText, std::string result) {
        return {std::move(errorText), std::move(result)};
    }
    const std::string& Result() const { return item(); }
    bool Success() const { return worked(); }

private:
    using FIBResult::FIBResult;
};

template <class T>
class FIBGetResult : public FIBResult<T> {
public:
    static FIBGetResult Create(std::optional<std::string> errorText, T value) {
        return {std::move(errorText), std::move(value)};
    }
    const T& Value() const { return this->item(); }
    bool Success() const { return this->worked(); }

private:
    using FIBResult<T>::FIBResult;
};

/// Here only an error text that is there and empty counts as none.
class FIBSignInResult {
public:
    using Reason = engine::CloudError::Code;

    static FIBSignInResult Create(std::optional<std::string> errorText, CloudUserRef user,
                                  std::optional<Reason> reason = {}) {
        return {std::move(errorText), std::move(user), reason};
    }
    const std::optional<std::string>& ErrorText() const { return errorText_; }
    /// Where the service, or the form of what was typed, refused it. Screens go by this and not by the text.
    std::optional<Reason> WhyRefused() const { return reason_; }
    const CloudUserRef& User() const { return user_; }
    bool DidSignInWork() const { return errorText_ == "" && user_; }

private:
    FIBSignInResult(std::optional<std::string> errorText, CloudUserRef user, std::optional<Reason> reason)
        : errorText_(std::move(errorText)), user_(std::move(user)), reason_(reason) {}

    std::optional<std::string> errorText_;
    CloudUserRef user_;
    std::optional<Reason> reason_;
};

/// The answer to whether a login token is good.
struct FIBVerifyTokenResult {
    bool valid = false;
    engine::Json tokenData;  // by name
    engine::Json error;
    std::string accountName;  // the address, or a student's user name
    bool isStudent = false;

    FIELDS(valid, tokenData, error, accountName, isStudent)
};

}  // namespace Kelvaro
