#pragma once

#include "Foundation/Errors.h"

#include <chrono>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sanitizer/asan_interface.h>
#include <string>
#include <string_view>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <thread>
#include <unistd.h>

namespace CopiedTests {

inline bool HasOtherThreads() {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    return std::distance(begin(threads), end(threads)) > 1;
}

// An InvalidOperationError where one doesn't end.
inline void AwaitOtherThreads() {
    for (int waited = 0; HasOtherThreads(); ++waited) {
        if (waited == 300'000)
            throw InvalidOperationError("A thread doesn't end, so the process can't be copied");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

inline void TakePages(uintptr_t from, uintptr_t to) {
    constexpr uintptr_t inPage = 4095;
    from &= ~inPage;
    to = (to + inPage) & ~inPage;
    // A system that can't do so takes them one by one.
    madvise(reinterpret_cast<void *>(from), to - from, MADV_POPULATE_WRITE);
}

// A copy shares each page of memory with the original until it writes there, and then waits for one of its own. By its
// end it has written to most of what is in use, and all of that at once takes half the time.
inline void TakeUsedPages() {
    size_t scale, offset;
    __asan_get_shadow_mapping(&scale, &offset);
    std::ifstream mappings("/proc/self/smaps");
    uintptr_t from = 0, to = 0;
    for (std::string line; std::getline(mappings, line);) {
        uintptr_t start, end;
        char rights[5];
        unsigned long file;
        size_t usedKilobytes;
        if (std::sscanf(line.c_str(), "%lx-%lx %4s %*s %*s %lu", &start, &end, rights, &file) == 4) {
            const bool isMemory = std::string_view(rights) == "rw-p" && file == 0;
            from = start;
            to = isMemory ? end : start;
        } else if (from < to && std::sscanf(line.c_str(), "Rss: %zu", &usedKilobytes) == 1 &&
                   usedKilobytes * 1024 > (to - from) / 2) {
            TakePages(from, to);
            // And what the address sanitizer notes about them.
            TakePages((from >> scale) + offset, (to >> scale) + offset);
        }
    }
}

// Splits the process in two, as fork() does, which costs far less than starting the program: 0 in the copy, and the
// copy's number in the original. Other threads would be missing there, so they are awaited. The copy doesn't outlive
// the original.
inline pid_t CopyProcess() {
    AwaitOtherThreads();
    // Or both would write what waits to be written.
    std::fflush(nullptr);
    const pid_t copy = fork();
    if (copy < 0)
        throw InvalidOperationError("The process can't be copied");
    if (copy == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        TakeUsedPages();
    }
    return copy;
}

}
