#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Norvex {

// Named copies of all that the app keeps in its data folder. They lie beside that folder, and any of them can take the
// place of what is there: the player goes on from it, and the backend takes that for progress.
//
// Whatever fails is thrown, and then the player's files are as they were.
class SavedStates {
public:
    using Path = std::filesystem::path;

    // Of the program's own data folder, or another.
    SavedStates();
    explicit SavedStates(Path data);

    const Path &Data() const { return data; }

    // In the order of the file system.
    std::vector<std::string> Names() const;
    // A name that could lead out of the folder is an ArgumentError.
    Path GetSaveStateFolder(const std::string &name) const;
    // With " (copy)" behind the name as long as that is taken.
    Path GetNewSaveStateFolder(std::string name) const;

    // Of what is on the disk now.
    void Save(const std::string &name) const;
    // From the next start on, which may follow in the same process. Until then the present player's files are in use.
    void Load(const std::string &name) const;

    // Only the last one that was deleted can come back.
    void Delete(const std::string &name) const;
    Path UndoFolder() const;
    void BringBack(const std::string &name) const;

    // Before anything reads the data folder: puts what was chosen into its place. It may be cut off at any moment, and
    // goes on at the next start.
    static void FinishLoad(const Path &data);

private:
    Path Store(std::string_view name) const;

    Path data;
};

}
