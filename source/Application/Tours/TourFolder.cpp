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

// The tour's content is a link for each file of the real one, so a write never reaches that: it replaces the link.
fs::path TourFolder::OwnContent(const fs::path &file) {
    if (create_directory(content)) {
        for (const fs::directory_entry &entry :
             fs::recursive_directory_iterator(ContentFolder(), fs::directory_options::follow_directory_symlink)) {
            const fs::path own = content / entry.path().lexically_relative(ContentFolder());
            if (entry.is_directory())
                create_directory(own);
            else
                create_symlink(entry.path(), own);
        }
        ContentFolder() = content;
    }
    return Below(content, file);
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
