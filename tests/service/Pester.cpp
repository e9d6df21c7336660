#include "tests/service/Pester.h"

#include <fmt/format.h>

#include "engine/cloud/web/RemoteCloud.h"
#include "engine/core/JsonText.h"
#include "service/functions/KelvaroProject.h"
#include "tests/ServerProcess.h"
#include "tests/service/RawConnection.h"
#include "tests/service/Twister.h"

using namespace engine;
using namespace Kelvaro::Backend;

namespace {

class Pest : Twister {
public:
    explicit Pest(std::uint64_t seed) : Twister(seed) {
        service_.timeOut = 120;  // for a busy machine
        bystander_ = newAccount();
        service_.write({bystander_.token}, {{{"users", bystander_.user.id}, bystandersData_}});
    }

    void sendOne() {
        if (sent_++ % 500 == 0) foundSchool();
        auto [path, arguments] = soundRequest();
        for (int twists = below(3); twists > 0; --twists) twist(arguments);
        std::string body = jsonText(arguments);
        if (below(8) == 0) garble(body);
        if (below(60) == 0) body = monster();
        const bool mayBeKept = path == "/v1/news" && body.find("true") != body.npos;
        const std::string session =
            oneOf<std::string>({teacher_.token, teacher_.token, student_, "", "made-up"});
        std::string request = fmt::format(
            "POST {} HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer {}\r\nKelvaro-Copy: pest\r\n"
            "Content-Length: {}\r\n\r\n{}",
            path, session, body.size(), body);
        const bool isWhole = below(6) != 0;
        if (!isWhole) garble(request);
        const RawConnection connection(server_.port());
        connection.send(request);
        if (!isWhole || mayBeKept) return;
        const int status = connection.status();
        const bool mayBeCutOff = body.size() > RemoteCloud::largestRequest;
        if ((status == 0 && !mayBeCutOff) || status >= 500)
            fail(fmt::format("status {} for {:.600}", status, request));
    }

    void finish() {
        if (service_.read({bystander_.token}, {"users", bystander_.user.id}) != bystandersData_)
            fail("a bystander's data has changed");
        if (server_.kill(SIGTERM) != 0 || !server_.log().empty()) fail("the server didn't end cleanly");
    }

private:
    [[noreturn]] void fail(const std::string& why) { throw std::runtime_error(why + "\n" + server_.log()); }

    /// In the file itself, since the server soon stops trusting this address.
    std::string sessionOf(const std::string& id) {
        return accounts_.issueToken(LocalAccounts::sessionToken, id, std::nullopt);
    }
    CloudSession newAccount() {
        const std::string id = accounts_.create("", DateTime());
        return {{id}, sessionOf(id)};
    }

    /// Anew now and then, as the requests wear the old one down.
    void foundSchool() {
        teacher_ = newAccount();
        const CloudCaller caller{teacher_.token};
        service_.write(caller, {{{"users-groups", teacher_.user.id, "red"}, {{"name", "Red"}}}});
        service_.call(caller, "createPlayerGroupMember", functionData());
        service_.call(caller, "AddNewRemoteUser", functionData());
        const auto newest = file_.run("SELECT id FROM accounts ORDER BY rowid DESC LIMIT 1");
        student_ = sessionOf(newest[0][0]);
    }

    /// Has what any of the functions asks for.
    Json functionData() const {
        const std::string& id = teacher_.user.id;
        return {{"ownerId", id},
                {"uid", id},
                {"userId", id},
                {"groupId", "red"},
                {"gid", "red"},
                {"playerId", "ida"},
                {"pid", "ida"},
                {"userName", "ida"},
                {"password", "secret1"},
                {"pinCode", "1234"},
                {"token", "a.b.c"},
                {"provider", "Skolon"},
                {"accessToken", "e30.e30.e30"},
                {"url", "https://example.org"},
                {"createQRCode", true},
                {"beat", R"({"charactersInOrder":[1],"clips":[{"notes":[]}]})"},
                {"beatId", "1"},
                {"page", 1},
                {"status", "published"},
                {"updates", {{"name", "Ida"}, {"disabled", false}}},
                {"accountData", {{"accountType", "family"}, {"name", "Mum"}}}};
    }

    std::pair<std::string, Json> soundRequest() {
        const Json path{oneOf<std::string>({"users", "users-groups", "users-groupMembers",
                                            "users-oldPlayers-fablink", "students"}),
                        teacher_.user.id, oneOf<std::string>({"ida", "red", "userData_fablink"})};
        const Json value{{"userTotalStars", 3}, {"list", {1, "two", {{"three", 3.5}}}}};
        const std::string function =
            std::next(project_.functions.begin(), below(project_.functions.size()))->first;
        const Json login{{"providerId", oneOf<std::string>({"password", "custom", "google.com"})},
                         {"secret", "secret1"},
                         {"password", "secret1"},
                         {"email", "mum@example.org"}};
        const bool isEnding = function.starts_with("delete") && below(20) != 0;
        switch (below(isEnding ? 5 : 10)) {
            case 0:
                return {"/v1/read", {{"path", path}}};
            case 1:
                return {"/v1/write", {{"changes", Json::array({Json::array({path, value})})}}};
            case 2:
                return {"/v1/replace", {{"path", path}, {"fingerprint", ""}, {"value", value}}};
            case 3:
                return {"/v1/news",
                        {{"nodes", {{{"path", path}, {"fingerprint", ""}}}},
                         {"version", 1},
                         {"mayWait", below(20) == 0}}};
            case 4:
                return {oneOf<std::string>({"/v1/signIn", "/v1/createUser", "/v1/sendPasswordReset",
                                            "/reset?token=%00%", "/v1/", "/../x"}),
                        login};
            case 5:
                return {below(100) ? "/functions/" + function
                                   : oneOf<std::string>({"/v1/signOut", "/v1/deleteUser"}),
                        {{"data", functionData()}}};
            default:
                return {"/v1/call", {{"function", function}, {"data", functionData()}}};
        }
    }

    void twist(Json& value) { Twister::twist(value, {bystander_.user.id, {"users", bystander_.user.id}}); }

    void garble(std::string& bytes) {
        if (below(4) != 0) return Twister::garble(bytes);
        bytes.insert(bytes.find('\n') + 1, "Transfer-Encoding: chunked\r\n");
    }

    std::string monster() {
        std::string wide = "{";
        for (int i = 0; i < 20'000; ++i) wide += fmt::format("\"{}\":0,", i);
        return oneOf<std::string>(
            {std::string(500'000, '['), wide + "\"\":0}", std::string(RemoteCloud::largestRequest + 1, ' ')});
    }

    ServerProcess server_;
    RemoteCloud service_{server_.address};
    Sqlite file_{server_.file};
    LocalAccounts accounts_{file_};
    const LocalProject project_ = kelvaroProject();
    const Json bystandersData_{{"name", "Bystander"}};
    CloudSession bystander_, teacher_;
    std::string student_;
    long sent_ = 0;
};

}  // namespace

long pesterServer(std::uint64_t seed, const std::function<bool(long)>& goesOn) {
    Pest pest(seed);
    long sent = 0;
    for (; goesOn(sent); ++sent) pest.sendOne();
    pest.finish();
    return sent;
}
