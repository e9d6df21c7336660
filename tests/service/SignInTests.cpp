/*
 * Plays sign-in through a provider, token checking, password reset and mail delivery against small
 * servers that the tests run themselves on loopback. A provider thread answers HTTP with documents
 * and tokens signed by openssl, and a mail server records the SMTP dialogue and hands it over
 * through a future. Their addresses go into the settings of a real server process, so they have to
 * listen before it is started. The app under test then talks to that process, while the tests take
 * the part of the browser and of the person who reads the mail.
 */
#include <netinet/in.h>

#include <future>

#include "engine/cloud/providers/OpenId.h"
#include "engine/cloud/web/LoopbackPort.h"
#include "engine/cloud/web/RemoteCloud.h"
#include "engine/cloud/web/WebClient.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/Secure.h"
#include "service/Mail.h"
#include "service/TokenCheck.h"
#include "tests/ServerProcess.h"
#include "tests/service/App.h"
#include "tests/service/ServerWith.h"

using namespace engine;
using namespace Kelvaro::Backend;
using enum CloudError::Code;

namespace {

/// An RSA key, and what openssl does with it.
struct SigningKey {
    // The folder is already initialised when this body runs, so the key file lands in it. Each
    // object makes its own key, which is why a second one can serve as a forger.
    SigningKey() { run("openssl genrsa -out key 2048"); }

    // Input and output go through the files `in` and `out`, so binary data such as a signature
    // passes unharmed. Calls on one object must not overlap, because they share these two files.
    // The parentheses make the redirections apply to a whole pipeline: without them `<in` would
    // reach only its last command.
    std::string run(const std::string& command, const std::string& input = {}) const {
        // The temporary stream closes at the end of this statement, so the input is on disk before
        // the command starts.
        std::ofstream(folder.path / "in") << input;
        if (std::system(
                fmt::format("cd '{}' && ({}) <in >out 2>/dev/null", folder.path.string(), command).c_str()) !=
            0)
            throw std::runtime_error(command + " has failed");
        return readFile(folder.path / "out").value();
    }
    Json publicKeys() const {
        // openssl prints `Modulus=` and hex digits. The part behind the equals sign is turned into
        // raw bytes first, because a published key holds the base64url of the bytes and not of
        // their hex text.
        const std::string modulus =
            run("openssl rsa -in key -noout -modulus | cut -d= -f2 | basenc -d --base16");
        return {{"keys", {{{"kty", "RSA"}, {"e", "AQAB"}, {"n", toBase64Url(modulus)}}}}};
    }
    // Builds header.claims.signature, where the signature covers the first two parts with the dot
    // between them. The algorithm changes only what the header says: the signature is made with
    // RSA and SHA-256 in each case, so a token that claims "none" can be refused only for its
    // header.
    std::string sign(const Json& claims, const char* algorithm = "RS256") const {
        const std::string text =
            toBase64Url(Json{{"alg", algorithm}}.dump()) + "." + toBase64Url(claims.dump());
        return text + "." + toBase64Url(run("openssl dgst -sha256 -sign key", text));
    }

    TemporaryFolder folder;
};

/// Gives a token for the code that is the challenge of the verifier.
struct SmallProvider {
    // Changes replace whole top-level claims and leave the others alone: `{{"sub", "18"}}` gives a
    // token that is good for somebody else. A null takes the place of the value, the key stays.
    Json claims(const Json& changes = Json::object()) const {
        Json all{{"iss", settings.issuer},     {"aud", "app"},           {"sub", "17"},
                 {"email", "dad@example.org"}, {"email_verified", true}, {"exp", std::time(nullptr) + 600}};
        all.update(changes);
        return all;
    }
    // Runs on the provider's thread. Any path other than the keys and the token gets the
    // description that names the addresses of both.
    std::string answer(const LoopbackPort::Visit& visit) const {
        const std::string& here = settings.issuer;
        if (visit.path == "/keys") return key.publicKeys().dump();
        if (visit.path != "/token")
            return Json{{"issuer", here},
                        {"authorization_endpoint", here + "/ask"},
                        {"token_endpoint", here + "/token"},
                        {"jwks_uri", here + "/keys"}}
                .dump();
        auto form = parseForm(visit.body);
        // The test returns the challenge as the code, so this comparison needs no memory of
        // earlier requests: the SHA-256 of the verifier, in base64url, has to be that code.
        // Otherwise the answer is empty and holds no token.
        if (toBase64Url(key.run("openssl dgst -sha256 -binary", form["code_verifier"])) != form["code"])
            return {};
        return Json{{"id_token", key.sign(claims({{"nonce", nonce}}))}}.dump();
    }

    // The provider's thread reads this without a lock when it makes a token, so a test has to set
    // it before it sends the code to the app.
    std::string nonce;
    const SigningKey key;
    const LoopbackPort port;
    const SignInProvider settings{SignInProvider::google, port.address(), "app"};
    // Stays the last member: it starts when the key, the port and the settings are there, and is
    // stopped and joined before they go. A stop is noticed only between two visits, once `receive`
    // has returned.
    const std::jthread thread{[this](std::stop_token stop) {
        while (!stop.stop_requested()) port.receive([&](auto& visit) { return answer(visit); });
    }};
};

/// Takes one mail by SMTP on loopback, whoever only greets it before.
class MailServer {
public:
    explicit MailServer(std::string toSender = "250 fine\r\n") : toSender_(std::move(toSender)) {
        // No port is named, so the system picks a free one, and `getsockname` tells which.
        sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof place;
        auto* general = reinterpret_cast<sockaddr*>(&place);
        REQUIRE((bind(socket_, general, size) | listen(socket_, 1) | getsockname(socket_, general, &size)) ==
                0);
        address = "smtp://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        // Started in the body, when the socket and the reply exist although they are declared
        // further down. A caller who leaves without a mail gives a text without the end mark, so
        // the next one is accepted. A failed `accept` ends the loop with an empty text.
        heard = std::async(std::launch::async, [this] {
            std::string all;
            for (int caller = 0; !all.ends_with(mailEnd) && caller >= 0; all = converse(caller))
                caller = accept(socket_, nullptr, nullptr);
            return all;
        });
    }
    // The future of `std::async` waits for its thread when it is destroyed. Shutting the socket
    // down wakes a pending `accept`, without which a server that got no mail would hang here.
    ~MailServer() {
        shutdown(socket_, SHUT_RDWR);
        close(socket_);
    }

    std::string address;
    std::future<std::string> heard;

private:
    static constexpr std::string_view mailEnd = "\r\n.\r\n";

    // Answers line by line until `DATA`, then stays silent until the lone dot, since the lines of
    // a mail get no replies. The end mark is looked for in everything heard, not in the current
    // line. `MSG_NOSIGNAL` matters for a client that has hung up: a signal would end the whole
    // test run.
    std::string converse(int caller) const {
        std::string all, line;
        auto say = [&](std::string_view line) { send(caller, line.data(), line.size(), MSG_NOSIGNAL); };
        say("220 here\r\n");
        bool isInText = false;
        for (char c = 0; !all.ends_with(mailEnd) && read(caller, &c, 1) == 1;) {
            all += c;
            line += c;
            if (c != '\n' || isInText) continue;
            isInText = line == "DATA\r\n";
            say(isInText ? "354 go on\r\n" : line.starts_with("MAIL FROM:") ? toSender_ : "250 fine\r\n");
            line.clear();
        }
        say("250 taken\r\n");
        close(caller);
        return all;
    }

    const std::string toSender_;
    const int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// The link reaches to the end of its line, or of the mail if no line end follows. A mail without a
// link makes `substr` throw, which fails the test.
std::string linkIn(const std::string& mail) {
    const std::size_t begin = mail.find("http://");
    return mail.substr(begin, mail.find('\r', begin) - begin);
}

// An empty form means GET, so an empty POST can't be sent with this.
bool pageSays(const std::string& link, const std::string& form, const std::string& words) {
    return WebClient()
               .send({.url = link, .method = form.empty() ? "GET" : "POST", .body = form})
               .text.find(words) != std::string::npos;
}

}  // namespace

TEST_CASE("a provider's token is believed only if it is signed by them, for this app, and still good") {
    const SmallProvider provider;
    const SigningKey forger;
    const auto vouch = tokenCheck({provider.settings, {SignInProvider::skolon}});
    const DateTime now(std::chrono::system_clock::now());
    const std::string good = provider.key.sign(provider.claims()), head = good.substr(0, good.find('.') + 1);
    CHECK(vouch(SignInProvider::google, good, now).value().email == "dad@example.org");
    // Such a token is still accepted, but its address is dropped, so nobody gets in by an address
    // that the provider doesn't vouch for.
    for (const Json& doubt : {Json(false), Json()})  // or nothing is said of it
        CHECK(vouch(SignInProvider::google, provider.key.sign(provider.claims({{"email_verified", doubt}})),
                    now)
                  .value()
                  .email == "");
    // The signature is right, but the token is presented as that of another provider.
    CHECK_FALSE(vouch(SignInProvider::skolon, good, now));

    // Each signed token departs from the good one in a single point, so no other check can hide a
    // missing one. The one put together from `head` has new claims under the old signature. The
    // last three have an empty signature, empty parts or no parts at all.
    const std::string refused[] = {
        forger.sign(provider.claims()),
        provider.key.sign(provider.claims({{"iss", "https://example.org"}})),
        provider.key.sign(provider.claims({{"aud", "another app"}})),
        provider.key.sign(provider.claims({{"exp", 1000}})),
        provider.key.sign(provider.claims({{"exp", "never"}})),
        provider.key.sign(provider.claims({{"sub", ""}})),
        provider.key.sign(provider.claims(), "none"),
        provider.key.sign(provider.claims(), "HS256"),
        head + toBase64Url(provider.claims({{"sub", "18"}}).dump()) + good.substr(good.rfind('.')),
        good.substr(0, good.rfind('.') + 1),
        "..",
        "",
    };
    for (const std::string& token : refused) CHECK_FALSE(vouch(SignInProvider::google, token, now));
}

TEST_CASE("signing in through the browser") {
    SmallProvider provider;
    const TemporaryFolder folder;
    const ServerProcess server(serverWith({.providers = {provider.settings}}, folder));
    // The app knows both providers but the server only one, which is why the other isn't offered.
    App app({.address = server.address,
             .providers = {provider.settings, {SignInProvider::skolon, "https://example.org"}}});
    SignInProviders& providers = cloud().providers;
    CHECK_FALSE(providers.isOffered(SignInProvider::skolon));
    CHECK(app.error(providers.askForToken(SignInProvider::skolon)) == InvalidRequest);

    const auto token = providers.askForToken(SignInProvider::google);
    REQUIRE(app.until([] { return !device().openedUrls.empty(); }));
    const std::string page = device().openedUrls[0];
    auto asked = parseForm(page.substr(page.find('?') + 1));
    // Does what the browser does when the provider sends it back to the app.
    auto comeBack = [&](const WebFields& with) {
        return WebClient().send({asked["redirect_uri"] + "?" + formText(with)}).status;
    };
    // A wrong state must not use up the sign-in, as the cases below go on with the same request.
    CHECK(comeBack({{"state", "a stranger's"}, {"code", "theirs"}}) == 404);

    SUBCASE("works") {
        provider.nonce = asked["nonce"];
        comeBack({{"state", asked["state"]}, {"code", asked["code_challenge"]}});
        CHECK(app.answer(cloud().auth.signIn({SignInProvider::google, app.answer(token)}))->email ==
              "dad@example.org");
    }
    // The nonce isn't handed to the provider here, so the token is properly signed but doesn't fit
    // this request.
    SUBCASE("is refused where the token was made for another sign-in") {
        comeBack({{"state", asked["state"]}, {"code", asked["code_challenge"]}});
        CHECK(app.error(token) == Failure);
    }
    SUBCASE("is refused there") {
        comeBack({{"state", asked["state"]}, {"error", "access_denied"}});
        CHECK(app.error(token) == Cancelled);
    }
    SUBCASE("is cancelled in the app") {
        providers.cancel();
        CHECK(app.error(token) == Cancelled);
    }
}

TEST_CASE("the link of a reset mail sets a new password once, and signs the devices out") {
    const TemporaryFolder folder;
    std::optional<MailServer> mailServer;
    std::optional<ServerProcess> server;
    SUBCASE("from the service inside the app, into a folder") {}
    SUBCASE("from the server, by SMTP") {
        mailServer.emplace();
        // Comes after the mail server, whose port is known only once it listens.
        server.emplace(serverWith({.mail = {mailServer->address, "school@example.org"}}, folder));
    }
    App app({server ? server->address : ""});
    CloudAuth& auth = cloud().auth;
    app.answer(auth.createUser("mum@example.org", "secret1"));
    // Starts with a date like the mails of the service but is otherwise named differently, so
    // clearing out old mails must spare it.
    const auto mails = app.data.path / "mail", theirOwn = mails / "2001-01-01 Birthday.eml";
    std::filesystem::create_directory(mails);
    std::ofstream(mails / ("2001-01-01-000000-" + createUuid() + ".eml")).flush();  // is gone then
    std::ofstream(theirOwn) << "From: dad@example.org\r\nTo: mum@example.org\r\n";
    CHECK(app.answer(auth.sendPasswordReset("mum@example.org")) == server.has_value());
    // Gives true only if the file was still there. It also has to go so that the new mail is the
    // only file the iterator below can find.
    CHECK(std::filesystem::remove(theirOwn));
    const std::string mail =
        server ? mailServer->heard.get() : readFile(*std::filesystem::directory_iterator(mails)).value();
    CHECK(mail.find(server ? "RCPT TO:<mum@example.org>" : "To: mum@example.org") != mail.npos);

    const std::string link = linkIn(mail);
    // The order matters: a wrong link, a look at the form and a weak password must each leave the
    // link usable, and only the change uses it up.
    CHECK(pageSays(link + "0", "password=stolen1", "no longer works"));
    CHECK(pageSays(link, "", "<form"));
    CHECK(pageSays(link, "password=hallo1", "The password needs all three of these:"));
    // In a form `+` is a space and `%C3%A9` is é in UTF-8, so the password is the "New sécret1" of
    // the last check.
    CHECK(pageSays(link, "password=New+s%C3%A9cret1", "is changed"));
    CHECK(pageSays(link, "password=stolen1", "no longer works"));
    CHECK(app.until([&] { return !auth.currentUser(); }));
    CHECK(app.error(auth.signIn({CloudCredential::password, "secret1", "mum@example.org"})) == WrongPassword);
    CHECK_FALSE(app.error(auth.signIn({CloudCredential::password, "New sécret1", "mum@example.org"})));
}

TEST_CASE("a mail server that refuses the sender can't be used") {
    for (const auto& [reply, isTaken] : {std::pair("250 fine\r\n", true),
                                         {"550 not from here\r\n", false},
                                         {"553 not your address\r\n", false}}) {
        // No mail has to arrive for this server to end, as its destructor stops the waiting
        // thread.
        const MailServer server(reply);
        const auto check = mailServerCheck({server.address, "school@example.org"});
        if (isTaken)
            CHECK_NOTHROW(check());
        else
            CHECK_THROWS_WITH(check(), "the mail can't be sent");
    }
}
