#include "Application/Tours/TourFolder.h"

#include "Application/Startup.h"
#include "Application/Tours/TourVocabulary.h"
#include "Foundation/Format.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Device/Folders.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <sys/stat.h>

namespace Tarrowby {

namespace fs = std::filesystem;

TourFolder::TourFolder(const fs::path &otherData)
    : root(NewTemporaryFolder("tarrowby-tour")), data(otherData.empty() ? root / "player" : otherData),
      realContent(ContentFolder()), written{{root, root.string() + "-kept"}} {
    Folders::SetRoot(data);
    if (otherData.empty())
        return;
    // Only these folders belong to the game; there may be other files beside them.
    for (const std::string name : {"data", "cache", "settings"}) {
        fs::create_directories(data / name);
        written.emplace_back(data / name, root.string() + "-kept-" + name);
    }
}

TourFolder::~TourFolder() { ContentFolder() = realContent; }

std::vector<fs::path> TourFolder::Written() const {
    const auto folders = std::views::keys(written);
    return {folders.begin(), folders.end()};
}

// Replaces the link by a folder of the tour's own, with a link for each entry of the real one.
static void ReplaceLink(const fs::path &folder, const fs::path &real) {
    fs::remove(folder);
    fs::create_directory(folder);
    for (const fs::directory_entry &entry : fs::directory_iterator(real))
        fs::create_symlink(entry.path(), folder / entry.path().filename());
}

// Returns the file's path in the tour's content, which begins as links to the real content. The folders above the file
// become the tour's own. The file may still be a link: replace it, don't write into it.
fs::path TourFolder::OwnContent(const fs::path &file) {
    const fs::path own = Below(content, file);
    if (!exists(content))
        ReplaceLink(content, ContentFolder());
    fs::path folder = content;
    for (const fs::path &name : file.parent_path()) {
        folder /= name;
        if (is_symlink(folder))
            ReplaceLink(folder, fs::read_symlink(folder));
    }
    ContentFolder() = content;
    return own;
}

void TourFolder::CopyContent() {
    const auto isLink = [](const fs::directory_entry &entry) { return entry.is_symlink(); };
    if (exists(content) && std::ranges::none_of(fs::directory_iterator(content), isLink))
        return;
    const fs::path copy = root / "copy";
    fs::copy(ContentFolder(), copy, fs::copy_options::recursive);
    remove_all(content);
    rename(copy, content);
    ContentFolder() = content;
}

void TourFolder::ForgetOwnContent() {
    remove_all(content);
    ContentFolder() = realContent;
}

// Returns the path of each file, with its inode, size and time, which change with the file.
static std::set<std::string> FilesBelow(const fs::path &folder) {
    std::set<std::string> files;
    std::error_code vanished;
    for (fs::recursive_directory_iterator entry(folder), end; entry != end; entry.increment(vanished)) {
        struct stat status;
        if (lstat(entry->path().c_str(), &status) == 0)
            files.insert(Format("{0} {1} {2} {3} {4}", entry->path().string(), status.st_ino, status.st_size,
                                status.st_ctim.tv_sec, status.st_ctim.tv_nsec));
    }
    return files;
}

static constexpr fs::copy_options withLinks = fs::copy_options::recursive | fs::copy_options::copy_symlinks;

// Copies the folder, and again if a file has changed meanwhile, since other threads of the game may be writing.
// Half-written files are fine, but all must be as they were at one moment.
static void CopyAtOneMoment(const fs::path &folder, const fs::path &copy) {
    std::set<std::string> before;
    std::error_code error;
    do {
        before = FilesBelow(folder);
        remove_all(copy);
        // The folder itself may be a link.
        fs::copy(canonical(folder), copy, withLinks, error);
        if (error && error != std::errc::no_such_file_or_directory)
            throw TourFailure("The tour's files can't be copied: " + error.message());
    } while (error || FilesBelow(folder) != before);
}

void TourFolder::Keep(const std::string &name) {
    for (const auto &[folder, copy] : written)
        CopyAtOneMoment(folder, copy.string() + name);
}
void TourFolder::Forget(const std::string &name) {
    for (const auto &[folder, copy] : written)
        remove_all(fs::path(copy.string() + name));
}

// Replaces only what is in the folders, since the folder of a player's saved files is locked.
void TourFolder::Restore(const std::string &name) {
    for (const auto &[folder, copy] : written) {
        for (const fs::directory_entry &entry : fs::directory_iterator(folder))
            remove_all(entry);
        for (const fs::directory_entry &entry : fs::directory_iterator(copy.string() + name)) {
            std::error_code isOnOtherDisk;
            if (name.empty())
                rename(entry, folder / entry.path().filename(), isOnOtherDisk);
            if (!name.empty() || isOnOtherDisk)
                fs::copy(entry, folder / entry.path().filename(), withLinks);
        }
    }
    if (name.empty())
        Forget(name);
    ContentFolder() = exists(content) ? content : realContent;
}

fs::path TourFolder::Below(const fs::path &folder, const fs::path &path) {
    if (path.is_absolute() || std::ranges::count(path, fs::path("..")) > 0)
        throw TourFailure(path.string() + " leads out of " + folder.string());
    return folder / path;
}

}
