#pragma once

#include <fmt/format.h>

#include "tests/TemporaryFolder.h"

/// One for 127.0.0.1 that nobody knows, with its key.
struct Certificate {
    explicit Certificate(const char* kind = "ec -pkeyopt ec_paramgen_curve:P-256") {
        const std::string command = fmt::format(
            "openssl req -x509 -newkey {} -nodes -days 2 -subj /CN=test "
            "-addext subjectAltName=IP:127.0.0.1 -out '{}' -keyout '{}' 2>/dev/null",
            kind, file, key);
        if (std::system(command.c_str()) != 0) throw std::runtime_error("openssl has made no certificate");
    }

    std::vector<std::string> serverArguments() const { return {"--certificate", file, "--key", key}; }

    const TemporaryFolder folder;
    const std::string file = folder.path / "certificate.pem", key = folder.path / "key.pem";
};
