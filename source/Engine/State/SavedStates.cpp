#include "Engine/State/SavedStates.h"

#include "Engine/State/FileStoreV3.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "GameServices/state/StateRecords.h"
#include "Hostside/Device/AppName.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace Norvex {

namespace fs = std::filesystem;

namespace {

// Data by which the backend knows the device and its player. It stays when a copy is loaded, since the data in the copy
// may be another player's, or have an expired login.
constexpr std::string_view identityFolders[] = {"com.kelvane.gs/Kelvane.AuthSdk", "com.kelvane.gs/Kelvane.OstrelSdk"};

// Folders that aren't part of a player's data, so copies leave them out. On a phone, the data folder doesn't have them.
constexpr std::string_view othersFolders[] = {"backend", "hosts", "phone"};

// The folder that holds a saved state while it is being loaded. It lies beside the player's files, which it replaces.
// Its name tells which steps are done, so that the game's next start can go on after an interruption.
namespace Loading {
constexpr std::string_view prefix = "loading-";
// An incomplete copy, or one that is no longer wanted. The next start deletes it.
constexpr std::string_view part = "loading-part";
constexpr std::string_view whole = "loading-whole";
// A complete copy, to which the current login and other data to keep have been added.
constexpr std::string_view merged = "loading-merged";
// A complete copy that is now the player's only data, since the files that it replaces have been deleted.
constexpr std::string_view alone = "loading-alone";
}

bool IsPlayers(const fs::directory_entry &entry) {
    const std::string name = entry.path().filename();
    return !name.starts_with(Loading::prefix) && std::ranges::count(othersFolders, name) == 0;
}

std::vector<fs::path> PlayersFiles(const fs::path &data) {
    std::vector<fs::path> files;
    for (const fs::directory_entry &entry : fs::directory_iterator(data))
        if (IsPlayers(entry))
            files.push_back(entry.path());
    return files;
}

void CopyPlayersFiles(const fs::path &source, const fs::path &destination) {
    if (!fs::is_directory(source))
        throw FileError("Source directory not found: " + source.string());
    fs::create_directories(destination);
    for (const fs::path &file : PlayersFiles(source)) {
        const fs::path copy = destination / file.filename();
        if (fs::is_directory(file)) {
            fs::create_directory(copy);
            CopyDirectory(file, copy);
        } else {
            fs::copy_file(file, copy);
        }
    }
}

// Copies a folder. The destination is created only if everything could be copied.
void CopyAsOne(const fs::path &source, const fs::path &unfinished, const fs::path &destination) {
    fs::remove_all(unfinished);
    try {
        CopyPlayersFiles(source, unfinished);
        fs::rename(unfinished, destination);
    } catch (...) {
        std::error_code ignored;
        fs::remove_all(unfinished, ignored);
        throw;
    }
}

// --- The backend's records ---

// Replaces the backend's records in `loaded`, such as the login, by the present ones from `data`, since the backend
// would refuse the old ones. The player's state in `loaded` stays, and wins over newer ones from the backend.
void KeepBackendRecords(const fs::path &data, const fs::path &loaded) {
    using namespace gs::state;
    const fs::path present = FileStoreV3::FolderIn(data), saved = FileStoreV3::FolderIn(loaded);
    const auto entry = [](std::string_view key) { return std::string(key) + ".json"; };
    const std::string local = entry(LocalState::KEY);
    if (!fs::exists(present / local) || !fs::exists(saved / local))
        return;
    const Dictionary state = Json::Parse(ReadFile(present / local)).AsDictionary();
    state.Set(LocalState::TREE, Json::Parse(ReadFile(saved / local)).AsDictionary()[LocalState::TREE]);
    state.Set(LocalState::CHOSEN, true);
    // Written to a temporary folder first, so that an interruption never leaves a half-written file in the copy.
    WriteFile(data / Loading::part / local, Json::Stringify(state));
    fs::rename(data / Loading::part / local, saved / local);
    for (const std::string_view key : {BaseState::KEY, ServerUpdateState::KEY}) {
        fs::remove(saved / entry(key));
        fs::remove(saved / (std::string(key) + ".bak"));
        if (fs::exists(present / entry(key)))
            fs::copy_file(present / entry(key), saved / entry(key));
    }
    for (const std::string_view folder : identityFolders) {
        fs::remove_all(loaded / folder);
        if (fs::exists(data / folder))
            fs::copy(data / folder, loaded / folder, fs::copy_options::recursive);
    }
}

void ForgetLoading(const fs::path &data) {
    fs::remove_all(data / Loading::part);
    if (fs::exists(data / Loading::whole))
        fs::rename(data / Loading::whole, data / Loading::part);
    fs::remove_all(data / Loading::part);
}

}

// --- Saved copies ---

SavedStates::SavedStates() : SavedStates(Folders::PersistentData()) {}
SavedStates::SavedStates(Path data) : data(std::move(data)) {}

SavedStates::Path SavedStates::Store(std::string_view name) const { return data / ".." / name / AppName::Current(); }
SavedStates::Path SavedStates::UndoFolder() const { return Store("SavedUndoActions") / "UndoAction"; }

std::vector<std::string> SavedStates::Names() const {
    std::error_code ignored;
    fs::create_directories(Store("SavedStates"), ignored);
    std::vector<std::string> names;
    for (const fs::directory_entry &entry : fs::directory_iterator(Store("SavedStates"), ignored))
        if (entry.is_directory())
            names.push_back(entry.path().filename());
    return names;
}

SavedStates::Path SavedStates::GetSaveStateFolder(const std::string &name) const {
    constexpr std::string_view separators("/\\\0", 3);
    if (name.empty() || name == "." || name == ".." || name.find_first_of(separators) != name.npos)
        throw ArgumentError("A state can't be called \"" + name + "\"");
    return Store("SavedStates") / name;
}

SavedStates::Path SavedStates::GetNewSaveStateFolder(std::string name) const {
    const std::vector<std::string> taken = Names();
    while (std::ranges::count(taken, name) > 0)
        name += " (copy)";
    return GetSaveStateFolder(name);
}

void SavedStates::Save(const std::string &name) const {
    const Path folder = GetNewSaveStateFolder(name);
    const Path undoStore = Store("SavedUndoActions");
    fs::create_directories(undoStore);
    CopyAsOne(data, undoStore / "Unfinished", folder);
}

void SavedStates::Load(const std::string &name) const {
    ForgetLoading(data);
    CopyAsOne(GetSaveStateFolder(name), data / Loading::part, data / Loading::whole);
}

void SavedStates::Delete(const std::string &name) const {
    fs::create_directories(UndoFolder().parent_path());
    fs::remove_all(UndoFolder());
    fs::rename(GetSaveStateFolder(name), UndoFolder());
}

void SavedStates::BringBack(const std::string &name) const { fs::rename(UndoFolder(), GetNewSaveStateFolder(name)); }

// --- Loading ---

void SavedStates::FinishLoad(const Path &data) {
    const auto exists = [&data](std::string_view step) {
        std::error_code ignored;
        return fs::exists(data / step, ignored);
    };
    if (exists(Loading::part))
        fs::remove_all(data / Loading::part);
    if (exists(Loading::whole)) {
        try {
            KeepBackendRecords(data, data / Loading::whole);
        } catch (const std::exception &error) {
            Console::Error(std::string("The saved state can't be loaded: ") + error.what());
            return ForgetLoading(data);
        }
        fs::remove_all(data / Loading::part);
        fs::rename(data / Loading::whole, data / Loading::merged);
    }
    if (exists(Loading::merged)) {
        for (const Path &file : PlayersFiles(data))
            fs::remove_all(file);
        fs::rename(data / Loading::merged, data / Loading::alone);
    }
    if (exists(Loading::alone)) {
        for (const Path &file : PlayersFiles(data / Loading::alone))
            fs::rename(file, data / file.filename());
        fs::remove_all(data / Loading::alone);
    }
}

}
