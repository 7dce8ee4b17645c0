#pragma once

#include "LevelEditor/Files/AssetFile.h"

namespace LevelEditor {

// Copies of all assets in one file, for an inspector to change. They have the content of the file, whatever the running
// game has made of the live assets. The copies refer to each other, and to the live assets of other files. The live
// assets of this file stay as they are until the save, and then take over what was written.
class EditedFile {
public:
    using Part = AssetLoader::Part;

    // The path of any asset in the project: "content/levels/057.json". A damaged file gives no copies.
    explicit EditedFile(std::string path);
    EditedFile(const EditedFile &) = delete;
    ~EditedFile();

    // The path changes when the file is moved.
    const std::string &Path() const { return path; }
    Ref<DataAsset> Main() const { return Find(""); }
    // The part with this name; the main asset for an empty one.
    Ref<DataAsset> Find(std::string_view name) const;
    // The copy of a live asset.
    Ref<DataAsset> CopyOf(const DataAsset &live) const;
    // The main asset stands last.
    const std::vector<Part> &Parts() const { return parts; }

    // Like all other changes, added, removed and renamed parts are written by the next save.

    // Adds a part; null if the name is taken. The other copies may refer to the new asset.
    Ref<DataAsset> Add(Owned<DataAsset> asset, std::string_view name);
    // Removes a part. References to the copy become null, but its memory stays.
    void Remove(const DataAsset &copy);
    // Removes a part for as long as PutBack isn't called. References still lead to the copy.
    void Withdraw(const DataAsset &copy);
    // Puts a withdrawn copy back, unless its name has been taken since.
    void PutBack(const DataAsset &copy);
    // False if the name is taken. References in other files change with the save.
    bool Rename(const DataAsset &copy, std::string_view newName);

    // The copies in full, as a save would write them now.
    std::string Text() const;
    // The content of one part; null if the copy isn't a part.
    Value ContentOf(const DataAsset &copy) const;
    // Whether a save would write anything.
    bool HasChanges() const;
    // If somebody else has changed the file, too, nothing is saved until the caller says whose version stays. The other
    // version then goes to the trash. After a save with Version::Theirs, call Revert.
    AssetFile::Outcome Save(std::optional<AssetFile::Version> staying = std::nullopt);
    // True while its own save changes the file, so that listeners can ignore that.
    bool IsSaving() const { return isSaving; }
    // Whether somebody else has written something that the copies don't have yet. Whoever edits the copies decides when
    // they take it over.
    bool IsOutdated() const { return isOutdated; }
    void SetOutdated() { isOutdated = true; }
    // The copies take over the file's content, and stay the same objects. References to copies of parts that the file
    // no longer has become null.
    void Revert();

private:
    friend class AssetStore;
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    bool IsFree(std::string_view name) const;
    void Insert(std::string_view name, DataAsset &asset);
    void GiveName(Part &part, const std::string &name);
    void Adopt(const std::vector<Part> &found);

    std::string path;
    // Owns the copies that were made when the file was first read.
    std::unique_ptr<AssetLoader::Draft> copies;
    std::vector<Owned<DataAsset>> added;
    std::vector<Part> parts;
    std::optional<AssetFile> file;
    bool isSaving = false;
    bool isOutdated = false;
};

}
