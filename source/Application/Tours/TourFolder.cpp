#include "Application/Tours/TourFolder.h"

#include "Application/Startup.h"
#include "Application/Tours/TourVocabulary.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Device/Folders.h"

#include <algorithm>
#include <cstdlib>

namespace Tarrowby {

namespace fs = std::filesystem;

static fs::path MakeTemporaryFolder() {
    std::string name = fs::temp_directory_path() / "tarrowby-tour-XXXXXX";
    if (!mkdtemp(name.data()))
        throw StartError("The tour can't make its folder " + name);
    return name;
}

TourFolder::TourFolder(const fs::path &existing, const fs::path &otherData)
    : root(existing.empty() ? MakeTemporaryFolder() : existing), data(otherData.empty() ? root / "player" : otherData),
      realContent(ContentFolder()) {
    Folders::SetRoot(data);
    if (exists(content))
        ContentFolder() = content;
}

TourFolder::~TourFolder() { ContentFolder() = realContent; }

// The folder becomes one of the tour's own, with a link for each entry of the real one.
static void ReplaceLink(const fs::path &folder, const fs::path &real) {
    fs::remove(folder);
    fs::create_directory(folder);
    for (const fs::directory_entry &entry : fs::directory_iterator(real))
        fs::create_symlink(entry.path(), folder / entry.path().filename());
}

// A write never reaches the real content: all folders above the file are the tour's own, and it replaces the link.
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

fs::path TourFolder::Below(const fs::path &folder, const fs::path &path) {
    if (path.is_absolute() || std::ranges::count(path, fs::path("..")) > 0)
        throw TourFailure(path.string() + " leads out of " + folder.string());
    return folder / path;
}

}
