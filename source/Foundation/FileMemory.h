#pragma once

#include <sys/types.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Foundation {

// Reads what seldom changes on the disk, such as the game's content, and remembers it for the whole program, whatever
// process-wide state is reset: tests and tours start the game hundreds of times. What has changed is read again.
namespace FileMemory {

bool IsFile(const std::string &path);
// None where there is no such file, or it can't be read.
std::optional<std::string> Read(const std::string &file);

struct Folder {
    enum class Kind : uint8_t { File, Folder, Link };
    struct Entry {
        std::string name;
        Kind kind;
    };

    // What it is on the disk, by whatever path.
    dev_t device;
    ino_t number;
    std::vector<Entry> entries;
};

// None where there is no such folder.
std::shared_ptr<const Folder> List(const std::string &folder);

}

}

using namespace Foundation;
