#pragma once

#include "LevelEditor/Files/AssetFile.h"

namespace LevelEditor {

// Copies of all assets in one file, for an inspector to change: what stands in the file, whatever the running game has
// made of it. They refer to each other, and to the live assets of other files. The live ones stay as they are until the
// save, and then take over what was written.
class EditedFile {
public:
    using Part = AssetLoader::Part;

    // The path of any asset in the project: "content/levels/057.json". A damaged file gives no copies.
    explicit EditedFile(std::string path);
    EditedFile(const EditedFile &) = delete;
    ~EditedFile();

    // It changes when the file is moved.
    const std::string &Path() const { return path; }
    Ref<DataAsset> Main() const { return Find(""); }
    // By its name in the file.
    Ref<DataAsset> Find(std::string_view name) const;
    // The copy of a live one.
    Ref<DataAsset> CopyOf(const DataAsset &live) const;
    // The main asset stands last.
    const std::vector<Part> &Parts() const { return parts; }

    // None where the name is taken. The other copies may then refer to it.
    Ref<DataAsset> Add(Owned<DataAsset> asset, std::string_view name);
    void Remove(const DataAsset &copy);
    // False where the name is taken. Other files hear of it at the save.
    bool Rename(const DataAsset &copy, std::string_view newName);

    // The copies in full, as a save would write them now.
    std::string Text() const;
    // Whether a save would write anything.
    bool HasChanges() const;
    // Where somebody else has written other values into the same places, nothing is saved until it is said whose count.
    AssetFile::Outcome Save(std::optional<ConflictWinner> winner = std::nullopt);
    // Begins anew with what the file says. The copies are new ones.
    void Revert();

private:
    friend class AssetStore;
    void Follow(std::string newPath);
    bool IsFree(std::string_view name) const;

    std::string path;
    std::optional<AssetLoader::Draft> copies;
    std::vector<Owned<DataAsset>> added;
    std::vector<Part> parts;
    std::optional<AssetFile> file;
    // The names of copies, and those that their parts have in the file.
    std::map<std::string, std::string> renamed;
};

}
