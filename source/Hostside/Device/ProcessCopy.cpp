/*
 * Copies the running process with fork, once the calling thread is the only one left. Fork copies
 * just that thread, so a lock held by another would stay locked in the copy.
 */
#include "Hostside/Device/ProcessCopy.h"

#include "Foundation/Errors.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <sys/prctl.h>
#include <thread>
#include <unistd.h>

namespace Hostside {

static bool HasOtherThreads() {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    // Linux lists one entry here for each thread, the calling one included.
    return std::distance(begin(threads), end(threads)) > 1;
}

void AwaitOtherThreads() {
    for (int waited = 0; HasOtherThreads(); ++waited) {
        // With at least 1 ms for each round, this is after five minutes or more.
        if (waited == 300'000)
            throw InvalidOperationError("A thread doesn't end, so the process can't be copied");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

pid_t CopyProcess() {
    AwaitOtherThreads();
    // Or both would write what waits to be written.
    std::fflush(nullptr);
    const pid_t copy = fork();
    if (copy < 0)
        throw InvalidOperationError("The process can't be copied");
    // Has the system kill the copy when its parent ends, so that it isn't left running alone.
    if (copy == 0)
        prctl(PR_SET_PDEATHSIG, SIGKILL);
    return copy;
}

}
