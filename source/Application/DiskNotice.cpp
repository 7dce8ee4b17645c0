#include "Application/DiskNotice.h"

#include "Foundation/Preferences.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Terminal.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <unistd.h>
#include <utility>

namespace Tarrowby {

namespace {

// The folders that the program writes to, that of the saved game first. These variables aren't ProcessWide, since files
// are still written while ResetProcessState ends all objects.
std::array<std::string, 3> writtenFolders;
bool hasToldOfDisk = false;

// Tries to write a file as large as a saved game into the folder. Returns the error, if there is one.
std::error_code TryWriting(const std::string &folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error)
        return error;
    std::string name = folder + "/.probe-XXXXXX";
    const int file = mkstemp(name.data());
    if (file < 0)
        return {errno, std::generic_category()};
    unlink(name.c_str());
    const char block[4096]{};
    for (int i = 0; i < 16 && !error; ++i) {
        if (write(file, block, sizeof block) < 0)
            error.assign(errno, std::generic_category());
    }
    close(file);
    return error;
}

bool PrintsUnlessDiskIsToBlame(const ConsoleEntry &entry) {
    const auto isNamed = [&](const std::string &folder) { return entry.text.find(folder) != std::string::npos; };
    if (entry.kind == ConsoleKind::Log || std::ranges::none_of(writtenFolders, isNamed))
        return true;
    const std::error_code refusal = TryWriting(writtenFolders[0]);
    if (refusal && !std::exchange(hasToldOfDisk, true))
        std::fprintf(stderr, "Error: Progress cannot be saved in %s: %s\n", writtenFolders[0].c_str(),
                     refusal.message().c_str());
    return !refusal;
}

}

void TellOfUnwritableDiskOnce() {
    writtenFolders = {Folders::PersistentData(), Folders::Cache(), Preferences::Current().Folder()};
    Terminal::SetFilter(&PrintsUnlessDiskIsToBlame);
}

}
