#pragma once

#include <sys/types.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Foundation {

// Reads what seldom changes on the disk, such as the game's content, and remembers it for the whole program, whatever
// process-wide state is reset: tests and tours start the game hundreds of times. What has changed is read again.
namespace FileMemory {

// Also tells when it was last changed, in the disk's nanoseconds.
bool IsFile(const std::string &path, int64_t *changed = nullptr);
// None where there is no such file, or it can't be read. Larger ones than this aren't remembered.
std::optional<std::string> Read(const std::string &file, size_t largest = SIZE_MAX);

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

// None where there is no such folder. What is hidden isn't listed: editors and desktops leave it there.
std::shared_ptr<const Folder> List(const std::string &folder);

// For the folder at the path below the root, and for all inside it, also by links. Paths into it begin with the prefix.
using VisitFolder = std::function<void(std::string_view prefix, const Folder &folder)>;
void Walk(const std::string &root, std::string_view path, const VisitFolder &visit);

}

}

using namespace Foundation;
