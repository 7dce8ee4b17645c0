#pragma once

#include "Foundation/Signal.h"
#include "LevelEditor/Files/ContentIndex.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

class EditedFile;

// What stands behind PexlarAssetDatabase, for the content that the program runs on. Here, a path begins below the
// content folder: "levels/057.json".
class AssetStore {
public:
    static AssetStore &Current();
    explicit AssetStore(AssetLoader &loader);

    AssetLoader &Loader() { return loader; }
    ContentIndex &Index() { return index; }

    static constexpr std::string_view contentName = "content";
    // None for what lies elsewhere, or can't be a path.
    static std::optional<std::string> Below(std::string_view projectPath);
    static std::string ProjectPath(std::string_view path);
    // Whether a part of a file can be called so.
    static bool IsPartName(std::string_view name);
    // Why nothing new can be put there; empty where it can.
    std::string ProblemWithNew(std::string_view path) const;

    // The assets of a file. They are the live ones, whose changes are counted from now on.
    std::vector<AssetLoader::Part> Load(std::string_view path);
    // All assets of the file that this one is of: the live ones, or the copies that are edited together.
    std::vector<AssetLoader::Part> PartsBeside(const DataAsset &asset);
    // Has the game make the search labels of files that have changed since it last did.
    void RenewLabels(const std::function<bool(const Type *type)> &isMeant);
    // None for a live one.
    EditedFile *EditedWith(const DataAsset &asset) const;
    // The copy of a live asset that somebody edits, or the asset itself.
    Ref<DataAsset> AsItStands(DataAsset &asset) const;
    // One with changes goes first. None where nobody has the file open.
    const EditedFile *FindEdited(std::string_view path) const;
    void SetDirty(const DataAsset &asset);
    // All that no file has yet: copies that are being edited, and live assets that were changed in place. Whoever
    // unloads content spares these, and what they refer to.
    std::vector<Ref<DataAsset>> Unsaved() const;
    bool IsDirty(std::string_view identifier) const { return dirty.contains(identifier); }
    // Of a copy: whether its file would be changed by a save.
    bool IsDirty(const DataAsset &asset) const;
    // Goes with the next save.
    void RemoveLater(const DataAsset &part);
    std::vector<std::string> SaveDirty();
    // What the game makes of a file's main asset before each save that changes the file, whichever part has changed: it
    // counts a level's goals, and chooses its pets.
    static void HaveComputed(DataAsset &main);
    // Of assets that were changed in place, or as copies.
    AssetFile::Outcome Save(AssetFile &file, const Dictionary &wanted,
                            std::optional<AssetFile::Version> staying = std::nullopt);

    void Refresh(std::string_view path = {});

    // The live assets of a file are about to change, or to go. Boards that are played know them by their places, so
    // whoever has some ends them now.
    Signal<AssetStore, std::string_view> Changing;

    // A new file. The live asset is made from it.
    std::string Create(DataAsset &asset, const std::string &path);
    // The same for a new part of a file, under the name that the object has.
    std::string AddPart(DataAsset &part, const std::string &path);
    std::string CreateFolder(const std::string &path);
    std::string Copy(const std::string &from, const std::string &to);
    std::string Move(const std::string &from, const std::string &to);
    // "levels/057#board"
    std::string RenamePart(const std::string &identifier, const std::string &newName);
    std::string MoveToTrash(const std::string &path);
    // Where the last deletion has put its files, or a save the version that gave way. All that a batch deletes lies
    // there together.
    const std::filesystem::path &LastTrash() const { return lastTrash; }
    // The files that name it, or would after a save.
    std::vector<std::string> ReferencesTo(const std::string &path) const;

    // Changes are told of when the last one ends.
    void BeginBatch() { ++batches; }
    void EndBatch();

    // Who edits copies hears where its file has gone.
    void AddEdited(EditedFile &file) { edited.insert(&file); }
    static void RemoveEdited(EditedFile &file);

private:
    enum Kind { Changed, Deleted, MovedTo, MovedFrom, KindCount };

    using Moved = std::function<std::string(const std::string &path)>;
    // Gives all references a new name, and moves these files or folders, all at once. A file may have the new name of
    // its part already.
    std::string Rewrite(const class ContentName &name, const std::string &newIdentifier,
                        const std::vector<std::string> &moves, const Moved &moved, bool isPartRenamed = false);

    AssetFile *FileOf(const DataAsset &asset);
    // Without the parts that are to go. Nothing refers to them then.
    Dictionary ContentToSave(const AssetFile &file) const;
    std::string SaveInPlace(const std::string &identifier);
    // Brings what the file says into its live assets.
    void Adopt(const std::string &path);
    void Take(const ContentIndex::Changes &changes);
    // What the user has saved himself, now that others have changed the file. Says where it lies, if he has.
    std::string KeepReplaced(const std::string &path);
    void Note(Kind kind, std::string_view path) { noted[kind].push_back(ProjectPath(path)); }
    void Tell();
    // Each deletion has a folder of its own, in which everything lies as it did in the content.
    void OpenTrash(const std::string &path);
    // The file itself, and the picture or sound that it describes.
    std::vector<std::string> WithCompanions(const std::string &path) const;

    AssetLoader &loader;
    ContentIndex index;
    // By identifier, of all assets that were handed out.
    std::map<std::string, AssetFile, std::less<>> files;
    std::set<std::string, std::less<>> dirty;
    std::set<std::string, std::less<>> removedParts;
    // By path, as the user has saved them last.
    std::map<std::string, std::string> savedTexts;
    std::vector<std::vector<std::string>> noted = std::vector<std::vector<std::string>>(KindCount);
    std::set<EditedFile *> edited;
    int batches = 0;
    std::filesystem::path lastTrash;
    bool isTrashOpen = false;
};

}
