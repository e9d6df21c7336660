/*
 * Carries HTTP requests and mails over libcurl, which the first call of curl() loads. A WebClient
 * owns the multi handle that keeps connections between requests; each exchange borrows it through
 * a Transfer, which owns the easy handle and the list of lines. Options are set first, then
 * perform drives the transfer until it ends or is given up, and only then is the status read.
 * MailTransfer adds the encryption and login that both mail methods share.
 */
#include "engine/cloud/web/WebClient.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <cstdlib>

#include "engine/cloud/CloudError.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/SharedLibrary.h"

namespace engine {

namespace {

struct Curl : SharedLibrary {
    Curl() : SharedLibrary("libcurl-gnutls.so.4") { (curl_global_init)(CURL_GLOBAL_DEFAULT); }

    LIBRARY_FUNCTION(curl_global_init);
    LIBRARY_FUNCTION(curl_easy_init);
    LIBRARY_FUNCTION(curl_easy_setopt);
    LIBRARY_FUNCTION(curl_easy_getinfo);
    LIBRARY_FUNCTION(curl_easy_strerror);
    LIBRARY_FUNCTION(curl_easy_cleanup);
    LIBRARY_FUNCTION(curl_multi_init);
    LIBRARY_FUNCTION(curl_multi_add_handle);
    LIBRARY_FUNCTION(curl_multi_perform);
    LIBRARY_FUNCTION(curl_multi_poll);
    LIBRARY_FUNCTION(curl_multi_wakeup);
    LIBRARY_FUNCTION(curl_multi_info_read);
    LIBRARY_FUNCTION(curl_multi_remove_handle);
    LIBRARY_FUNCTION(curl_multi_cleanup);
    LIBRARY_FUNCTION(curl_slist_append);
    LIBRARY_FUNCTION(curl_slist_free_all);
};

// A load that throws leaves the static unmade, so the next call tries again.
const Curl& curl() try {
    static const Curl library;
    return library;
} catch (const std::runtime_error& error) {
    throw CloudError(CloudError::Code::Failure, error.what());
}

// libcurl passes 1 as the size, so count alone is the number of bytes. Returning less than count,
// here 0 once the text exceeds 33,554,432 bytes, makes libcurl break off the transfer.
std::size_t gatherBody(char* bytes, std::size_t, std::size_t count, void* body) {
    constexpr std::size_t largest = 32 << 20;
    std::string& text = *static_cast<std::string*>(body);
    return text.append(bytes, count).size() <= largest ? count : 0;
}

// The view behind `rest` shrinks as it is read: 100 bytes with room for 64 go as 64, then 36, then
// 0, which tells libcurl that the mail has ended.
std::size_t handOutMail(char* bytes, std::size_t size, std::size_t count, void* rest) {
    std::string_view& text = *static_cast<std::string_view*>(rest);
    const std::size_t copied = text.copy(bytes, size * count);
    text.remove_prefix(copied);
    return copied;
}

}  // namespace

struct WebClient::Transfer {
    Transfer(const WebClient& client, const std::string& url, double timeOut)
        : multi(client.connections_.get()) {
        // libcurl takes option values as variadic arguments and reads numbers as long, so a plain
        // int could be misread.
        constexpr long secondsToConnect = 8;
        set(CURLOPT_URL, url.c_str());
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT_MS, long(timeOut * 1000));
        set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
        set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
        // An empty proxy, unlike an unset one, also overrides proxies named in the environment.
        if (isLoopback(url)) set(CURLOPT_PROXY, "");
        // The directory is cleared too, or the system's certificates in it could still vouch for a
        // server.
        if (!client.trustedCertificate_.empty()) {
            set(CURLOPT_CAINFO, client.trustedCertificate_.c_str());
            set(CURLOPT_CAPATH, nullptr);
        }
    }
    // The easy handle must leave the multi handle before it is destroyed. The lines go last,
    // because libcurl uses the list without copying it.
    ~Transfer() {
        curl().curl_multi_remove_handle(multi, easy);
        curl().curl_easy_cleanup(easy);
        curl().curl_slist_free_all(lines);
    }

    // The parentheses keep a macro of the same name in curl.h from being expanded.
    template <class Value>
    void set(CURLoption option, Value value) {
        (curl().curl_easy_setopt)(easy, option, value);
    }
    void addLine(const std::string& line) { lines = curl().curl_slist_append(lines, line.c_str()); }

    /// Gives why it didn't work, or nothing.
    std::string perform(const std::stop_token& givenUp) {
        // A stop comes from another thread, where curl_multi_wakeup may be called. Without it, the
        // stop would go unnoticed until the poll ends, up to a second later.
        const std::stop_callback wake(givenUp, [this] { curl().curl_multi_wakeup(multi); });
        curl().curl_multi_add_handle(multi, easy);
        int count = 0;
        while (curl().curl_multi_perform(multi, &count) == CURLM_OK && count > 0 && !givenUp.stop_requested())
            curl().curl_multi_poll(multi, nullptr, 0, /*milliseconds=*/1000, nullptr);
        // No message means that the transfer hasn't ended. One that finished just as the stop came
        // still counts.
        const CURLMsg* ending = curl().curl_multi_info_read(multi, &count);
        if (!ending) return "it was given up";
        result = ending->data.result;
        isUntrusted = result == CURLE_PEER_FAILED_VERIFICATION || result == CURLE_SSL_CACERT_BADFILE ||
                      result == CURLE_SSL_ISSUER_ERROR;
        return result == CURLE_OK ? "" : curl().curl_easy_strerror(result);
    }
    /// What the server has answered last.
    int status() const {
        long status = 0;
        (curl().curl_easy_getinfo)(easy, CURLINFO_RESPONSE_CODE, &status);
        return int(status);
    }

    CURLM* const multi;
    CURL* const easy = curl().curl_easy_init();
    curl_slist* lines = nullptr;
    CURLcode result = CURLE_OK;
    bool isUntrusted = false;
};

WebClient::WebClient(std::string trustedCertificate)
    : trustedCertificate_(std::move(trustedCertificate)),
      connections_(curl().curl_multi_init(), curl().curl_multi_cleanup) {}

WebClient::~WebClient() = default;

WebResponse WebClient::send(const WebRequest& request, const std::stop_token& givenUp) {
    if (!isSafeAddress(request.url)) return {.error = "plain HTTP is for loopback only"};
    WebResponse response;
    Transfer transfer(*this, request.url, request.timeOut);
    // A header without a value removes libcurl's own, which can hold back a larger body until the
    // server agrees to take it.
    transfer.addLine("Expect:");
    for (auto& [name, value] : request.headers) {
        const std::string line = name + ": " + value;
        if (line.find_first_of("\r\n") != line.npos) return {.error = "a header holds a line break"};
        transfer.addLine(line);
    }
    transfer.set(CURLOPT_HTTPHEADER, transfer.lines);
    transfer.set(CURLOPT_FRESH_CONNECT, long(request.mustGoOnce));
    transfer.set(CURLOPT_FORBID_REUSE, long(request.mustGoOnce));
    transfer.set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    // These options imply POST, and the custom method replaces that word. libcurl doesn't copy the
    // body, so it must outlive the transfer; its size is given because it may hold zero bytes.
    if (request.method != "GET") {
        transfer.set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        transfer.set(CURLOPT_POSTFIELDS, request.body.data());
    }
    transfer.set(CURLOPT_WRITEFUNCTION, gatherBody);
    transfer.set(CURLOPT_WRITEDATA, &response.text);
    response.error = transfer.perform(givenUp);
    response.isUntrusted = transfer.isUntrusted;
    // The result stays ConnectionError here, though the text may already hold part of a body.
    if (!response.error.empty()) return response;
    response.status = transfer.status();
    // 204 / 100 is 2, a success; 302 and 404 give 3 and 4, so an unfollowed redirect counts as a
    // ProtocolError.
    response.result =
        response.status / 100 == 2 ? WebResponse::Result::Success : WebResponse::Result::ProtocolError;
    return response;
}

struct WebClient::MailTransfer : Transfer {
    MailTransfer(const WebClient& client, const MailSettings& settings)
        : Transfer(client, settings.server, /*timeOut=*/10) {
        set(CURLOPT_PROTOCOLS_STR, "smtp,smtps");
        // Demands encryption even where the address says smtp: the transfer fails if the server
        // doesn't offer it.
        if (!isLoopback(settings.server)) set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
        if (settings.user.empty()) return;
        set(CURLOPT_USERNAME, settings.user.c_str());
        set(CURLOPT_PASSWORD, std::getenv("KELVARO_MAIL_PASSWORD"));
    }
};

std::string WebClient::greetMailServer(const MailSettings& settings, const std::stop_token& givenUp) {
    MailTransfer transfer(*this, settings);
    // The temporary text may vanish after this call, as libcurl copies string options other than
    // the body.
    transfer.set(CURLOPT_CUSTOMREQUEST, ("MAIL FROM:<" + settings.from + ">").c_str());
    transfer.set(CURLOPT_NOBODY, 1L);
    const std::string trouble = transfer.perform(givenUp);
    // The library takes some refusals for an answer.
    const bool isRefused = transfer.status() >= 400 && transfer.result != CURLE_LOGIN_DENIED;
    // A 550 is reported with its number. A denied login keeps libcurl's own text, and so does a
    // server never reached, whose status is 0.
    return isRefused ? fmt::format("the server answers {} to mails from {}", transfer.status(), settings.from)
                     : trouble;
}

std::string WebClient::sendMail(const MailSettings& settings, const std::string& to,
                                const std::string& message, const std::stop_token& givenUp) {
    // handOutMail advances this view, so it must outlive the transfer. The message needs its own
    // header lines, as none are added here.
    std::string_view rest = message;
    MailTransfer transfer(*this, settings);
    transfer.addLine("<" + to + ">");
    transfer.set(CURLOPT_MAIL_RCPT, transfer.lines);
    transfer.set(CURLOPT_MAIL_FROM, settings.from.c_str());
    transfer.set(CURLOPT_UPLOAD, 1L);
    transfer.set(CURLOPT_READFUNCTION, handOutMail);
    transfer.set(CURLOPT_READDATA, &rest);
    return transfer.perform(givenUp);
}

}  // namespace engine
