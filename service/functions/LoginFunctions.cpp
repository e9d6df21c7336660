// Tokens to sign in with, and the links and QR codes that carry them.

#include <fmt/format.h>
#include <qrencode.h>

#include "engine/cloud/CloudSettings.h"
#include "engine/core/Secure.h"
#include "service/functions/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

using engine::CloudCredential;

// How long a token is good, in seconds.
constexpr double forNow = 60 * 60;
// 30 days, or 2,592,000 seconds, for links and printed codes that may lie about before anybody
// uses them.
constexpr double forLink = 30 * 24 * 60 * 60;

/// For one device, which uses it up.
std::string issueToken(Request& request, const std::string& userId, double seconds) {
    return request.accounts.issueToken(CloudCredential::customToken, userId, request.date.plus(seconds));
}

/// As a vector picture.
Json qrCode(const std::string& text) {
    constexpr int margin = 4;  // squares, as readers want it
    // Version 0 lets the library choose the smallest size that holds the text. The pointer frees
    // the code on every way out.
    const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
        QRcode_encodeString8bit(text.c_str(), 0, QR_ECLEVEL_M), QRcode_free);
    // The library gives null for a text that is too long. `createMyUserLoginLink` then still sends
    // its link, with this refusal as its `qrcode`.
    if (!code) return refusal("The address doesn't fit into a QR code");
    std::string squares;
    // The squares lie row by row, and the lowest bit of each byte tells whether one is black. In a
    // code 21 wide, number 25 is column 4 of row 1, so with the margin its path starts at "M8 5".
    for (int i = 0; i < code->width * code->width; ++i)
        if (code->data[i] & 1)
            squares += fmt::format("M{} {}h1v1h-1z", margin + i % code->width, margin + i / code->width);
    // The white ground covers the margin on both sides too: a code 21 wide gives a picture 29
    // wide.
    const std::string picture =
        fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0} {0}">)"
                    R"(<rect width="{0}" height="{0}" fill="#fff"/><path d="{1}"/></svg>)",
                    code->width + 2 * margin, squares);
    // Escaped because the picture has a `#` in its colour, which in an address would begin the
    // fragment and cut the picture off.
    return {{"dataURL", "data:image/svg+xml," + engine::escapeForWeb(picture)}};
}

std::string loginLink(Request& request, const std::string& userId) {
    return fmt::format("kelvaro://login?action=loginUserWithToken&userId={}&token={}", userId,
                       issueToken(request, userId, forLink));
}

/// Knowing somebody's id isn't enough.
Json createUserToken(Request& request, const Json& data) {
    const std::string userId = data.at("uid");
    // `getLoginInformationForUser` notes this proof after a right name and password; that is how a
    // student who isn't signed in yet comes by a token.
    const std::string proven = request.takeProof();
    // The test for empty is needed because a caller who isn't signed in has an empty id, which an
    // empty `uid` would equal.
    if (userId.empty() || (userId != request.userId && userId != proven)) return refusal("Not allowed");
    // Asked even after a proof, as the login may have been switched off since.
    if (const auto student = Student::find(request, userId); student && student->disabled)
        return refusal("Not allowed");
    return {{"token", issueToken(request, userId, forNow)}};
}

Json verifyToken(Request& request, const Json& data) {
    const std::string token = data.at("token");
    auto holder = request.accounts.findLink(token, request.copy, request.date);
    // Codes from `createRemoteLoginQRcode` hold tokens of this other kind, so they are looked for
    // separately.
    if (!holder) holder = request.accounts.findToken(CloudCredential::printedToken, token, request.date);
    if (!holder) return {{"valid", false}, {"error", "Invalid token"}};
    // A device asks whether it should follow the link, so what the account's owner writes doesn't count.
    const auto student = Student::find(request, *holder);
    return {{"valid", true},
            {"tokenData", {{"uid", *holder}}},
            {"name", student ? student->userName : request.accounts.emailOf(*holder)},
            {"isStudent", student.has_value()}};
}

Json loginUserByProvider(Request& request, const Json& data) {
    const std::string provider = data.at("provider"), accessToken = data.at("accessToken");
    const auto person = request.askProvider(provider, accessToken);
    // Only one provider is accepted here, even if `askProvider` knows the person at another.
    if (provider != engine::SignInProvider::skolon || !person)
        return refusal("The provider doesn't know this person");
    const std::string userId = request.accounts.findOrCreate(provider, *person, request.date);
    // An update and not a set, so that whatever else the account keeps under its node, such as its
    // user data, stays.
    request.tree.update({CloudNodes::users, userId}, {{"provider", provider}, {"providerUID", person->id}});
    return {{"success", true}, {"userToken", issueToken(request, userId, forNow)}};
}

Json createQRCode(Request& request, const Json& data) {
    demandAdult(request);
    return qrCode(data.at("url"));
}

Json createMyUserLoginLink(Request& request, const Json& data) {
    // `demandOwner` throws unless the `userId` sent is the caller's own, so nobody gets a link
    // into another account.
    const std::string url = loginLink(request, demandOwner(request, data, "userId"));
    Json reply{{"url", url}};
    // Made from the same `url`, so link and picture share one token, and using either uses up
    // both.
    if (data.value("createQRCode", false)) reply["qrcode"] = qrCode(url);
    return reply;
}

Json createMyUserLoginQRcode(Request& request, const Json&) {
    // Issues a token of its own at each call, apart from that of any link made before.
    return qrCode(loginLink(request, demandAdult(request)));
}

/// For a teacher to print and hand to a student, who may use it on several devices. It leads into that
/// student's own login, and ends with its password.
Json createRemoteLoginQRcode(Request& request, const Json& data) {
    demandOwner(request, data, "uid");
    const auto student = Student::playing(request, data.at("pid"));
    if (!student || student->disabled) return refusal("The player has no login that is on");
    // The token is for the student's account, not the teacher's. Both ids are escaped because they
    // came in from an app, and an `&` in one would otherwise start a new field of the link.
    return qrCode(fmt::format("kelvaro://login?action=loginPlayerWithToken&playerId={}&groupId={}&token={}",
                              engine::escapeForWeb(student->playerId), engine::escapeForWeb(student->groupId),
                              request.accounts.issueToken(CloudCredential::printedToken, student->userId,
                                                          request.date.plus(forLink))));
}

}  // namespace

// `kelvaroProject` merges this list with those of the other files, so the names have to differ
// from theirs.
Functions loginFunctions() {
    return {{"createUserToken", createUserToken},
            {"verifyToken", verifyToken},
            {"loginUserByProvider", loginUserByProvider},
            {"createQRCode", createQRCode},
            {"createMyUserLoginLink", createMyUserLoginLink},
            {"createMyUserLoginQRcode", createMyUserLoginQRcode},
            {"createRemoteLoginQRcode", createRemoteLoginQRcode}};
}

}  // namespace Kelvaro::Backend
