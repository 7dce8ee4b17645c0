/*
 * Moves the calling process into new user, mount and network namespaces, hides the given folders
 * behind copies kept in memory, and switches on a loopback device. The copies must be complete
 * before they are mounted over their sources, and a failed system call that is checked here throws
 * an Error.
 */
#include "Application/Tours/OwnWorld.h"

#include "Foundation/Errors.h"
#include "Foundation/Format.h"

#include <cstring>
#include <fstream>
#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/mount.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Tarrowby {

namespace fs = std::filesystem;

static void Require(bool isDone, std::string_view what) {
    if (!isDone)
        throw Error(Format("{0}: {1}", what, std::strerror(errno)));
}

void LiveInWorldOfItsOwn(const std::vector<fs::path> &folders) {
    const uid_t user = getuid();
    const gid_t group = getgid();
    // The identifiers are read before this call, since in a new user namespace they show as the
    // overflow identifier until the maps are written.
    Require(unshare(CLONE_NEWUSER | CLONE_NEWNS | CLONE_NEWNET) == 0, "A world of its own");
    // Without privileges, gid_map can be written only after setgroups is denied.
    std::ofstream("/proc/self/setgroups") << "deny";
    std::ofstream("/proc/self/uid_map") << Format("{0} {0} 1", user);
    std::ofstream("/proc/self/gid_map") << Format("{0} {0} 1", group);

    const fs::path copies = folders.front() / "own-world";
    create_directories(copies);
    Require(mount("none", copies.c_str(), "tmpfs", 0, nullptr) == 0, "A folder in the memory");
    const auto copyOf = [&](size_t index) { return copies / std::to_string(index); };
    for (size_t index = 0; index < folders.size(); ++index) {
        create_directory(copyOf(index));
        // The copies lie inside the first folder, so they are left out; otherwise they would be
        // copied into themselves.
        for (const fs::directory_entry &entry : fs::directory_iterator(folders[index]))
            if (entry.path() != copies)
                fs::copy(entry, copyOf(index) / entry.path().filename(),
                         fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    }
    // Mounts each copy over its folder. The first folder comes last, since mounting it hides all copies.
    for (size_t index = folders.size(); index-- > 0;)
        Require(mount(copyOf(index).c_str(), folders[index].c_str(), nullptr, MS_BIND, nullptr) == 0,
                "A copied folder");

    // A new network namespace starts with its loopback device down. The ioctl needs some socket to
    // reach the device, and this one carries no data.
    const int any = socket(AF_INET, SOCK_DGRAM, 0);
    ifreq loopback{};
    std::strcpy(loopback.ifr_name, "lo");
    loopback.ifr_flags = IFF_UP;
    Require(ioctl(any, SIOCSIFFLAGS, &loopback) == 0, "A network of its own");
    close(any);
}

}
