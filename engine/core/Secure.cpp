/*
 * Makes random ids and tokens from the system's entropy, hashes and checks passwords with
 * libsodium, and wraps GLib's checksum and escaping. Texts that GLib allocates are copied into a
 * `std::string` and then freed with `g_free`.
 */
#include "engine/core/Secure.h"

#include <fmt/format.h>
#include <glib.h>
#include <sodium.h>
#include <sys/random.h>

#include <stdexcept>

namespace engine {

std::string secureRandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    constexpr std::size_t mostAtOnce = 256;
    // `getentropy` refuses more than 256 bytes at once, so 600 are fetched as 256, 256 and 88.
    for (std::size_t i = 0; i < count; i += mostAtOnce)
        if (getentropy(&bytes[i], std::min(mostAtOnce, count - i)) != 0)
            throw std::runtime_error("the system gives no random bytes");
    return bytes;
}

std::string createUuid() {
    std::string bytes = secureRandomBytes(16);
    // The third group then starts with 4, and the fourth with 8, 9, a or b.
    bytes[6] = char((bytes[6] & 0x0F) | 0x40);  // these say that it is a random one
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        // Where `char` is signed, the byte 0xAB would otherwise print as "-55".
        text += fmt::format("{:02x}", static_cast<unsigned char>(bytes[i]));
    }
    return text;
}

std::string createToken() { return sha256(secureRandomBytes(32)); }

std::string hashPassword(std::string_view password) {
    char hash[crypto_pwhash_STRBYTES];
    // `sodium_init` gives 1 when it has run before, so only a negative result is a failure.
    if (sodium_init() < 0 ||
        crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::runtime_error("there is no room to hash a password");
    // The text holds the salt and the cost limits too, so `matchesPassword` needs nothing else.
    return hash;
}

bool matchesPassword(const std::string& hash, std::string_view password) {
    return sodium_init() >= 0 &&
           crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

std::string sha256(std::string_view text) {
    char* digits = g_compute_checksum_for_data(G_CHECKSUM_SHA256,
                                               reinterpret_cast<const guchar*>(text.data()), text.size());
    std::string result = digits;
    g_free(digits);
    return result;
}

std::string escapeForWeb(const std::string& text) {
    char* escaped = g_uri_escape_string(text.c_str(), nullptr, /*allow_utf8=*/false);
    std::string result = escaped;
    g_free(escaped);
    return result;
}

}  // namespace engine
