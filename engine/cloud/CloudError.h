#pragma once

#include <stdexcept>
#include <string>

namespace engine {

/// What a request to the outside services fails with. The text never holds a password or a token.
struct CloudError : std::runtime_error {
    enum class Code {
        Failure = 1,
        InvalidToken = 2,
        AccountExistsWithDifferentCredentials = 6,
        EmailAlreadyInUse = 8,
        InvalidEmail = 11,
        WrongPassword = 12,
        UserNotFound = 14,
        WeakPassword = 23,
        MissingEmail = 37,
        MissingPassword = 38,
        Offline = 50,
        PermissionDenied = 51,
        InvalidRequest = 52,
        SessionEnded = 53,     // the service no longer knows who asks
        TooManyAttempts = 54,  // wrong guesses: it takes some minutes until the next one is looked at
        Cancelled = 55,        // by the person, in the browser
        OtherService = 56,     // the session is of another one: somebody has started it with other data
        Untrusted = 57,        // nobody vouches for the server's certificate
        NoRoom = 58,           // for more of this account's, or for a new one
    };

    CloudError(Code what, const std::string& text) : std::runtime_error(text), code(what) {}

    Code code;
};

}  // namespace engine
