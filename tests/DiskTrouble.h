#pragma once

#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

/// While it lives no file can grow beyond that many bytes, as on a full disk.
struct FullDisk {
    explicit FullDisk(rlim_t bytes) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

    rlimit before;
};

/// While it lives what is in the folder can be read, and nothing can be changed. Root could, and so
/// is somebody else for that long.
struct ReadOnlyFolder {
    using perms = std::filesystem::perms;

    explicit ReadOnlyFolder(std::filesystem::path path) : folder(std::move(path)) {
        constexpr uid_t nobody = 65534;
        allow(perms(0555));
        if (isRoot && seteuid(nobody) != 0) std::abort();
    }
    ~ReadOnlyFolder() {
        if (isRoot && seteuid(0) != 0) std::abort();
        allow(perms(0755));
    }
    void allow(perms rights) const {
        permissions(folder, rights);
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) permissions(entry, rights);
    }

    const std::filesystem::path folder;
    const bool isRoot = geteuid() == 0;
};
