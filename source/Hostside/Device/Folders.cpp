/*
 * Decides where the program's files are kept: below a root set by SetRoot, or else in the user's
 * usual folders. Making a Places also creates its two folders, while the content folder comes from
 * the content loader.
 */
#include "Hostside/Device/Folders.h"

#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "Hostside/Scene/ContentLoader.h"

#include <optional>

namespace Hostside {

namespace {

struct Places {
    Places(std::filesystem::path persistentData, std::filesystem::path cache)
        : persistentData(std::move(persistentData)), cache(std::move(cache)) {
        // Errors are ignored: writing to a missing folder fails later with a better message.
        std::error_code ignored;
        // Without "this", the name would mean the parameter, whose path has already been moved
        // away.
        create_directories(this->persistentData, ignored);
        create_directories(this->cache, ignored);
    }

    std::filesystem::path persistentData;
    std::filesystem::path cache;
};

// The chosen folders, which stay the same when the process state is reset.
std::optional<Places> &ChosenPlaces() {
    static std::optional<Places> places;
    return places;
}

const Places &CurrentPlaces() {
    if (ChosenPlaces())
        return *ChosenPlaces();
    // Made at the first use without a chosen root, so an early SetRoot keeps these folders from
    // being created.
    static const Places usual(UserFolder("XDG_DATA_HOME", ".local/share"), UserFolder("XDG_CACHE_HOME", ".cache"));
    return usual;
}

}

const std::filesystem::path &Folders::PersistentData() { return CurrentPlaces().persistentData; }
const std::filesystem::path &Folders::Cache() { return CurrentPlaces().cache; }
const std::filesystem::path &Folders::Content() { return ContentLoader::Current().Root(); }

void Folders::SetRoot(const std::filesystem::path &root) {
    // Replaces places chosen earlier, so references to their paths must not be used afterwards.
    ChosenPlaces().emplace(root / "data", root / "cache");
    Preferences::SetCurrentFolder(root / "settings");
}

}
