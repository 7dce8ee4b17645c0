#pragma once

#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>

// As long as this exists, no file can grow beyond these bytes, as on a full disk.
struct FullDisk {
    explicit FullDisk(rlim_t size) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit limit{size, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, SIG_DFL);
    }
    rlimit before{};
};

// As long as this exists, nothing can be written to that folder: a file has its place. The game may go on trying in the
// background, so they change places in one step.
struct UnwritableFolder {
    explicit UnwritableFolder(const std::filesystem::path &folder) : folder(folder), aside(folder.string() + "-aside") {
        std::ofstream(aside) << "x";
        Exchange();
    }
    ~UnwritableFolder() {
        Exchange();
        std::filesystem::remove(aside);
    }

private:
    void Exchange() const {
        EXPECT_EQ(renameat2(AT_FDCWD, folder.c_str(), AT_FDCWD, aside.c_str(), RENAME_EXCHANGE), 0);
    }

    const std::filesystem::path folder, aside;
};
