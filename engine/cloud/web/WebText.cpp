/*
 * Judges addresses, writes and reads form texts, and builds small HTML pages with their headers.
 * The functions share no changing state; isSafeAddress relies on isLoopback for plain HTTP.
 */
#include "engine/cloud/web/WebText.h"

#include <arpa/inet.h>
#include <glib.h>

#include "engine/core/Secure.h"

namespace engine {

bool isLoopback(const std::string& url) {
    g_autoptr(GUri) uri = g_uri_parse(url.c_str(), G_URI_FLAGS_ENCODED, nullptr);
    if (!uri || !g_uri_get_host(uri) || g_uri_get_userinfo(uri)) return false;
    const std::string host = g_uri_get_host(uri);
    in_addr number{};
    if (inet_pton(AF_INET, host.c_str(), &number) == 1) return ntohl(number.s_addr) >> 24 == IN_LOOPBACKNET;
    return host == "localhost" || host == "::1";
}

bool isSafeAddress(const std::string& url) {
    return url.starts_with("https://") || (url.starts_with("http://") && isLoopback(url));
}

std::string formText(const WebFields& fields) {
    std::string text;
    // Only values are escaped, so names must be free of characters such as & and =.
    for (auto& [name, value] : fields) text += (text.empty() ? "" : "&") + name + "=" + escapeForWeb(value);
    return text;
}

std::map<std::string, std::string> parseForm(const std::string& text) {
    std::map<std::string, std::string> fields;
    GUriParamsIter each;
    g_uri_params_iter_init(&each, text.c_str(), -1, "&", G_URI_PARAMS_WWW_FORM);
    // The iterator hands over both strings, so each round frees them. A repeated name keeps its
    // last value: "a=1&a=2" gives 2.
    for (char *name, *value; g_uri_params_iter_next(&each, &name, &value, nullptr);
         g_free(name), g_free(value))
        fields[name] = value;
    return fields;
}

// The heading goes unescaped into the title and the h1, so callers must escape plain text first.
std::string webPage(const std::string& heading, const std::string& content) {
    return R"(<!doctype html><html lang="en"><meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1"><title>)" +
           heading + R"(</title>
<style>
body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 1.15rem/1.5 Andika, sans-serif;
       color: #23395b; background: linear-gradient(#bfe6fb, #eaf8e0) }
main { width: min(24rem, 80vw); padding: 1rem 2rem 2rem; border-radius: 1.5rem; background: #fff }
input, button { box-sizing: border-box; width: 100%; margin-top: .6rem; padding: .7rem; font: inherit;
                border: 2px solid #2f7fd6; border-radius: .8rem }
button { color: #fff; background: #2f7fd6; font-weight: bold; cursor: pointer }
</style>
<main><h1>)" +
           heading + "</h1>" + content + "</main></html>";
}

// Inline styles are allowed because webPage has a style block; scripts and images wouldn't load.
const WebFields& webPageHeaders() {
    static const WebFields headers{
        {"Content-Type", "text/html; charset=utf-8"},
        {"Cache-Control", "no-store"},
        {"Referrer-Policy", "no-referrer"},
        {"Content-Security-Policy", "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'"}};
    return headers;
}

}  // namespace engine
