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

    // What is added, removed and renamed is written by the next save, as all else.

    // None where the name is taken. The other copies may then refer to it.
    Ref<DataAsset> Add(Owned<DataAsset> asset, std::string_view name);
    // References to it read as none from then on. Its memory stays.
    void Remove(const DataAsset &copy);
    // The same, but it can be put back: references to it read as it until then.
    void Withdraw(const DataAsset &copy);
    // Nothing where it isn't withdrawn, or its name has been taken meanwhile.
    void PutBack(const DataAsset &copy);
    // False where the name is taken. Other files that name it follow at the save.
    bool Rename(const DataAsset &copy, std::string_view newName);

    // The copies in full, as a save would write them now.
    std::string Text() const;
    // One part of that; none for what is no part.
    Value ContentOf(const DataAsset &copy) const;
    // Whether a save would write anything.
    bool HasChanges() const;
    // Where somebody else has changed the file, too, nothing is saved until it is said whose version stays. The other
    // one lies in the trash then; who gives way calls Revert.
    AssetFile::Outcome Save(std::optional<AssetFile::Version> staying = std::nullopt);
    // Who hears now that the file has changed knows that already.
    bool IsSaving() const { return isSaving; }
    // Somebody else has written something that the copies don't have yet. Whoever edits them goes on, and decides when
    // they are to take it over.
    bool IsOutdated() const { return isOutdated; }
    void SetOutdated() { isOutdated = true; }
    // The copies take over what the file says. They stay the same objects; those of parts that are gone end.
    void Revert();

private:
    friend class AssetStore;
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    bool IsFree(std::string_view name) const;
    void Insert(std::string_view name, DataAsset &asset);
    void GiveName(Part &part, const std::string &name);
    void Adopt(const std::vector<Part> &found);

    std::string path;
    // Those that were read first.
    std::unique_ptr<AssetLoader::Draft> copies;
    std::vector<Owned<DataAsset>> added;
    std::vector<Part> parts;
    std::optional<AssetFile> file;
    bool isSaving = false;
    bool isOutdated = false;
};

}
