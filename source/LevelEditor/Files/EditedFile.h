#pragma once

#include "LevelEditor/Files/AssetFile.h"

namespace LevelEditor {

// Copies of all assets in one file, for an inspector to change. The live assets take over the changes only at the save.
// The copies have the file's content and unsaved edits, but no changes by the running game. They refer to each other,
// and to the live assets of other files.
class EditedFile {
public:
    using Part = AssetLoader::Part;

    // Takes the path of any asset file in the project, such as "content/levels/057.json". If the file is damaged,
    // Parts() is empty.
    explicit EditedFile(std::string path);
    EditedFile(const EditedFile &) = delete;
    ~EditedFile();

    // The path changes when the file is moved.
    const std::string &Path() const { return path; }
    Ref<DataAsset> Main() const { return Find(""); }
    // The part with this name; the main asset for an empty one.
    Ref<DataAsset> Find(std::string_view name) const;
    // Null if there is no copy of this live asset.
    Ref<DataAsset> CopyOf(const DataAsset &live) const;
    // The main asset stands last.
    const std::vector<Part> &Parts() const { return parts; }

    // Adding, removing and renaming parts. The file itself changes only at the next save.

    // Adds a part to the file; null if the name is taken or not allowed. The file's other assets may refer to it at
    // once.
    Ref<DataAsset> Add(Owned<DataAsset> asset, std::string_view name);
    // Removes the part from the file. References to `copy` become null, but its memory stays as long as this object.
    void Remove(const DataAsset &copy);
    // Removes the copy from the file until PutBack is called. References to it stay valid.
    void Withdraw(const DataAsset &copy);
    // Puts a withdrawn copy back, unless its name has been taken since.
    void PutBack(const DataAsset &copy);
    // False if the name is taken. References in other files change with the save.
    bool Rename(const DataAsset &copy, std::string_view newName);

    // Returns the file's assets with their unsaved edits, as JSON. Includes fields with default values.
    std::string Text() const;
    // Returns the content of `copy`, one of the assets in Parts(), with its unsaved edits. Returns null for the main
    // asset, or if Parts() doesn't contain `copy`.
    Value ContentOf(const DataAsset &copy) const;
    // Whether a save would write anything.
    bool HasChanges() const;
    // If somebody else has changed the file, too, nothing is saved until the caller says whose version stays. The other
    // version then goes to the trash. After a save with Version::Theirs, call Revert.
    AssetFile::Outcome Save(std::optional<AssetFile::Version> staying = std::nullopt);
    // True while Save changes the file, so that listeners can ignore that change.
    bool IsSaving() const { return isSaving; }
    // Whether the file has changes by somebody else that the copies lack. Call Revert to take them over.
    bool IsOutdated() const { return isOutdated; }
    void SetOutdated() { isOutdated = true; }
    // Gives the copies the file's content again. They stay the same objects. If a part is gone from the file,
    // references to its copy become null.
    void Revert();

private:
    friend class AssetStore;
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    bool IsFree(std::string_view name) const;
    void Insert(std::string_view name, DataAsset &asset);
    void GiveName(Part &part, const std::string &name);
    void Adopt(const std::vector<Part> &found);

    std::string path;
    // Owns the copies of the assets that the file had when it was first read.
    std::unique_ptr<AssetLoader::Draft> copies;
    std::vector<Owned<DataAsset>> added;
    std::vector<Part> parts;
    std::optional<AssetFile> file;
    bool isSaving = false;
    bool isOutdated = false;
};

}
