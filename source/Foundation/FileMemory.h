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

// Remembers files and folders that seldom change, such as the game's content, and reads again what has changed. Keeps
// them even when process-wide state is reset, since tests and tours start the game hundreds of times.
namespace FileMemory {

// Also stores in `changed` when the file was last changed, in nanoseconds of the disk's clock.
bool IsFile(const std::string &path, int64_t *changed = nullptr);
// Returns nullopt if there is no such file, or if it can't be read. Files above the largest size aren't remembered.
std::optional<std::string> Read(const std::string &file, size_t largest = SIZE_MAX);

struct Folder {
    enum class Kind : uint8_t { File, Folder, Link };
    struct Entry {
        std::string name;
        Kind kind;
    };

    // Identify the folder on the disk, whatever path leads there.
    dev_t device;
    ino_t number;
    std::vector<Entry> entries;
};

// Null if there is no such folder. Hidden entries aren't listed: editors and desktops leave them there.
std::shared_ptr<const Folder> List(const std::string &folder);

// Walk visits the folder at the path below the root and all folders inside it, also through links. `prefix` is the
// visited folder's path below the root, such as "ui/kits/"; empty for the root itself.
using VisitFolder = std::function<void(std::string_view prefix, const Folder &folder)>;
void Walk(const std::string &root, std::string_view path, const VisitFolder &visit);

}

}

using namespace Foundation;
