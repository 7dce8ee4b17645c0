#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Norvex {

// Named copies of the app's data folder, which lie next to it. When a copy is loaded, the player continues from there,
// and the backend accepts the copy's state as his latest progress.
class SavedStates {
public:
    using Path = std::filesystem::path;

    // Without a parameter, uses the program's own data folder.
    SavedStates();
    explicit SavedStates(Path data);

    const Path &Data() const { return data; }

    // The names of the copies, in the order of the file system.
    std::vector<std::string> Names() const;
    // Throws an ArgumentError for a name that could lead out of the folder.
    Path GetSaveStateFolder(const std::string &name) const;
    // Appends " (copy)" to the name until it is free.
    Path GetNewSaveStateFolder(std::string name) const;

    // Copies the data that is on the disk now.
    void Save(const std::string &name) const;
    // The copy replaces the current data when the game next starts, or restarts in the same process.
    void Load(const std::string &name) const;

    // Only the copy that was deleted last can be restored.
    void Delete(const std::string &name) const;
    Path UndoFolder() const;
    void BringBack(const std::string &name) const;

    // Replaces the data folder by the copy that was chosen. Must be called before anything reads that folder. If this
    // is interrupted, the next start continues it.
    static void FinishLoad(const Path &data);

private:
    Path Store(std::string_view name) const;

    Path data;
};

}
