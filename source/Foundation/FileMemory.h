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

// What a path leads to: another one after each change. All that are missing have the same.
struct Stamp {
    dev_t device = 0;
    ino_t number = 0;
    int64_t changed = 0;
    // Long enough ago that the disk's clock has gone on since, so the next change will show.
    bool isSettled = true;

    bool operator==(const Stamp &) const = default;
};

bool IsFile(const std::string &path, Stamp *stamp = nullptr);
// None where there is no such file, or it can't be read. Larger ones than this aren't remembered.
std::optional<std::string> Read(const std::string &file, Stamp *stamp = nullptr, size_t largest = SIZE_MAX);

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
    // Of their names, in whatever order the disk lists them.
    uint64_t digest = 0;
};

// None where there is no such folder. What is hidden isn't listed: editors and desktops leave it there.
std::shared_ptr<const Folder> List(const std::string &folder);

// For the folder at the path below the root, and for all inside it, also by links. Paths into it begin with the prefix.
using VisitFolder = std::function<void(std::string_view prefix, const Folder &folder)>;
void Walk(const std::string &root, std::string_view path, const VisitFolder &visit);

}

}

using namespace Foundation;
