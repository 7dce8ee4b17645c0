#include "Foundation/FileMemory.h"

#include "Foundation/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <mutex>
#include <string_view>

namespace Foundation::FileMemory {

namespace {

int64_t ChangeOf(const struct stat &status) {
    return int64_t(status.st_ctim.tv_sec) * 1'000'000'000 + status.st_ctim.tv_nsec;
}

// Whether the file's time of change identifies its content. Right after a change it doesn't, since another change could
// still get the same time from the disk's clock.
bool IsSettled(const struct stat &status) {
    const std::chrono::nanoseconds now = std::chrono::system_clock::now().time_since_epoch();
    return now.count() - ChangeOf(status) >= 100'000'000;
}

template <typename T>
class Memory {
public:
    // Returns the remembered content. Calls read() only if it is new or has changed.
    template <typename F>
    std::shared_ptr<const T> Get(const struct stat &status, F &&read) {
        const std::unique_lock lock(mutex);
        Known &known = all[{status.st_dev, status.st_ino}];
        if (!known.content || known.changed != ChangeOf(status)) {
            known = {ChangeOf(status), read()};
            if (!IsSettled(status))
                return std::exchange(known.content, nullptr);
        }
        return known.content;
    }

private:
    struct Known {
        int64_t changed;
        std::shared_ptr<const T> content;
    };

    std::mutex mutex;
    std::map<std::pair<dev_t, ino_t>, Known> all;
};

std::shared_ptr<const std::string> ReadAnew(const std::string &file) {
    try {
        return std::make_shared<const std::string>(ReadFile(file));
    } catch (const FileError &) {
        return nullptr;
    }
}

void Add(const dirent64 &entry, Folder &folder) {
    const std::string_view name = entry.d_name;
    if (name.starts_with('.'))
        return;
    // Some disks don't report the kind. Such an entry is treated like a link, whose target has to be checked.
    const Folder::Kind kind = entry.d_type == DT_DIR   ? Folder::Kind::Folder
                              : entry.d_type == DT_REG ? Folder::Kind::File
                                                       : Folder::Kind::Link;
    folder.entries.push_back({std::string(name), kind});
}

// Doesn't use opendir, which would take 32 KB of memory for each of a thousand folders.
std::shared_ptr<const Folder> ListAnew(const std::string &path, const struct stat &status) {
    const int open = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (open < 0)
        return nullptr;
    const auto folder = std::make_shared<Folder>(Folder{status.st_dev, status.st_ino, {}});
    alignas(dirent64) std::array<char, 8192> room;
    for (ssize_t count; (count = getdents64(open, room.data(), room.size())) > 0;) {
        for (const char *next = room.data(); next < room.data() + count;) {
            const auto *entry = reinterpret_cast<const dirent64 *>(next);
            Add(*entry, *folder);
            next += entry->d_reclen;
        }
    }
    close(open);
    return folder;
}

}

static bool Find(const std::string &path, struct stat &status) {
    return stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode);
}

bool IsFile(const std::string &path, int64_t *changed) {
    struct stat status{};
    const bool isFile = Find(path, status);
    if (changed)
        *changed = ChangeOf(status);
    return isFile;
}

std::optional<std::string> Read(const std::string &file, size_t largest) {
    static Memory<std::string> &memory = *new Memory<std::string>;
    struct stat status{};
    if (!Find(file, status))
        return std::nullopt;
    const auto read = [&] { return ReadAnew(file); };
    const std::shared_ptr<const std::string> text =
        size_t(status.st_size) > largest ? read() : memory.Get(status, read);
    return text ? std::optional(*text) : std::nullopt;
}

std::shared_ptr<const Folder> List(const std::string &folder) {
    static Memory<Folder> &memory = *new Memory<Folder>;
    struct stat status{};
    if (stat(folder.c_str(), &status) != 0 || !S_ISDIR(status.st_mode))
        return nullptr;
    return memory.Get(status, [&] { return ListAnew(folder, status); });
}

namespace {

// `place` ends with a slash. While the folders inside are walked, their names are added to it.
void WalkFrom(std::string &place, size_t rootLength, const VisitFolder &visit, std::vector<const Folder *> &above) {
    const auto folder = List(place);
    const auto isSame = [&](const Folder *other) {
        return other->device == folder->device && other->number == folder->number;
    };
    // Stops where a link leads back to a folder above.
    if (!folder || std::ranges::any_of(above, isSame))
        return;
    above.push_back(folder.get());
    visit(std::string_view(place).substr(rootLength), *folder);
    const size_t length = place.size();
    for (const auto &[name, kind] : folder->entries) {
        // Skips only what is surely a file: a link may lead to a folder.
        if (kind == Folder::Kind::File)
            continue;
        place.append(name).append("/");
        WalkFrom(place, rootLength, visit, above);
        place.resize(length);
    }
    above.pop_back();
}

}

void Walk(const std::string &root, std::string_view path, const VisitFolder &visit) {
    std::string place = root + "/";
    const size_t rootLength = place.size();
    if (!path.empty())
        place.append(path).append("/");
    std::vector<const Folder *> above;
    WalkFrom(place, rootLength, visit, above);
}

}
