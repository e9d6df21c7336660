/*
 * Has openssl write a self-signed certificate, valid for two days, and its key, and hands both to
 * the server as arguments.
 */
#pragma once

#include <fmt/format.h>

#include "tests/TemporaryFolder.h"

/// One for 127.0.0.1 that nobody knows, with its key.
struct Certificate {
    Certificate() {
        const std::string command = fmt::format(
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -days 2 -subj /CN=test "
            "-addext subjectAltName=IP:127.0.0.1 -out '{}' -keyout '{}' 2>/dev/null",
            file, key);
        if (std::system(command.c_str()) != 0) throw std::runtime_error("openssl has made no certificate");
    }

    std::vector<std::string> serverArguments() const { return {"--certificate", file, "--key", key}; }

    // Has to stand before file and key: members are initialised in the order they are declared,
    // and both paths start from it.
    const TemporaryFolder folder;
    const std::string file = folder.path / "certificate.pem", key = folder.path / "key.pem";
};
