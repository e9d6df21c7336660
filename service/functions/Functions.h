#pragma once

#include <string>

#include "service/LocalProject.h"

// What the functions of the service have in common. One that can't do what it is asked answers with
// "error" where the app reads that; else, and for those without the right, it throws a `CloudError`.

namespace Kelvaro::Backend {

using engine::Json;
using Request = LocalRequest;
using Functions = std::map<std::string, LocalProject::Function>;

Functions accountFunctions();
Functions galleryFunctions();
Functions groupFunctions();
Functions loginFunctions();
Functions remoteAccessFunctions();

inline Json success() { return {{"success", true}}; }
inline Json refusal(const std::string& why) { return {{"error", why}}; }

/// Throws unless the caller has the right.
void demand(bool hasRight);
/// The id of the caller, who has to be signed in with an account of their own, not as a student.
const std::string& demandAdult(Request& request);
/// The same for a caller who also has to be the one that `data` names under this key.
const std::string& demandOwner(Request& request, const Json& data, const char* key);

/// What wrong guesses are counted for. A new secret is a new subject, so it is never locked beforehand.
std::string subjectOf(const std::string& kind, const std::string& userId, const std::string& hash);

/// So that a device that still has the account can find out that it is gone.
void noteAccountDeletion(Request& request, const std::string& userId);
/// Takes away all that is kept of the caller, and their students' logins.
void forgetUser(Request& request);
/// The same for what they and their students have put into the gallery.
void forgetBeats(Request& request);

/// Puts the logins of all this owner's students off, until each has a new password. False where there are
/// none.
bool endStudentLogins(Request& request, const std::string& ownerId);

/// Whether this group or player of the owner's was there once, and then deleted.
bool isDeleted(Request& request, const std::string& ownerId, const std::string& id);
/// Adds a member to a group that is there, or changes one.
void putMember(Request& request, const std::string& groupId, const std::string& playerId, const Json& fields);

}  // namespace Kelvaro::Backend
