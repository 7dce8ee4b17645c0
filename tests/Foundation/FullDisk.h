#pragma once

#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>

// Keeps files from growing beyond `size` bytes, as on a full disk, for as long as the object exists.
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

// Replaces the folder by a file while the object exists, so that nothing can be written to it. The exchange is a single
// step, as the game may be writing in the background.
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
