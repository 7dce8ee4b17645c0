#pragma once

#include "Foundation/Signal.h"
#include "LevelEditor/Files/ContentIndex.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

class EditedFile;

// Loads and saves the assets in the content folder, and creates, moves and deletes their files. PexlarAssetDatabase
// uses it. Paths begin below the content folder: "levels/057.json".
class AssetStore {
public:
    static AssetStore &Current();
    explicit AssetStore(AssetLoader &loader);

    AssetLoader &Loader() { return loader; }
    ContentIndex &Index() { return index; }

    static constexpr std::string_view contentName = "content";
    // The path below the content folder; nullopt if the path is invalid or outside the content.
    static std::optional<std::string> Below(std::string_view projectPath);
    static std::string ProjectPath(std::string_view path);
    // Whether an asset in a file can have this name, such as "board" in "levels/057#board".
    static bool IsPartName(std::string_view name);
    // Why nothing new can be created at this path; empty if it is possible.
    std::string ProblemWithNew(std::string_view path) const;

    // Loads the live assets of a file. From now on their changes are tracked.
    std::vector<AssetLoader::Part> Load(std::string_view path);
    // Returns all assets in the file of this asset: the live ones or, if the asset is an edited copy, the copies that
    // are edited together.
    std::vector<AssetLoader::Part> PartsBeside(const DataAsset &asset);
    // Lets the game make the search labels of all files that have changed since their labels were made.
    void RenewLabels(const std::function<bool(const Type *type)> &isMeant);
    // Returns the EditedFile to which this edited copy belongs; null if the asset is a live one.
    EditedFile *EditedWith(const DataAsset &asset) const;
    // Returns the copy of this asset that is being edited; if there is none, the asset itself.
    Ref<DataAsset> AsItStands(DataAsset &asset) const;
    // If several EditedFiles have this path, prefers one with changes. Null if there is none.
    const EditedFile *FindEdited(std::string_view path) const;
    void SetDirty(const DataAsset &asset);
    // The assets that may have unsaved changes. They must stay loaded when other content is unloaded, and so must all
    // that they refer to.
    std::vector<Ref<DataAsset>> Unsaved() const;
    bool IsDirty(std::string_view identifier) const { return dirty.contains(identifier); }
    // Whether a save of this copy would change its file.
    bool IsDirty(const DataAsset &asset) const;
    // The next save removes the part.
    void RemoveLater(const DataAsset &part);
    std::vector<std::string> SaveDirty();
    // Lets the game update a file's main asset before a save that changes any part of the file. For example, the game
    // counts a level's goals, and chooses its pets.
    static void HaveComputed(DataAsset &main);
    // Saves this content to the file. `staying` says whose version stays if others have changed the file, too.
    AssetFile::Outcome Save(AssetFile &file, const Dictionary &wanted,
                            std::optional<AssetFile::Version> staying = std::nullopt);

    void Refresh(std::string_view path = {});

    // Raised before the live assets of a file change or are unloaded. Boards that are played point to these assets, so
    // such games must end now.
    Signal<AssetStore, std::string_view> Changing;

    // Saves the asset's content as a new file. `asset` itself doesn't belong to that file: later changes to it aren't
    // saved. This and the functions below return what went wrong, or an empty text.
    std::string Create(DataAsset &asset, const std::string &path);
    // Adds the object to a file as a new part, under its own name.
    std::string AddPart(DataAsset &part, const std::string &path);
    std::string CreateFolder(const std::string &path);
    std::string Copy(const std::string &from, const std::string &to);
    std::string Move(const std::string &from, const std::string &to);
    // The identifier is one such as "levels/057#board".
    std::string RenamePart(const std::string &identifier, const std::string &newName);
    std::string MoveToTrash(const std::string &path);
    // The trash folder that was used last. It has the deleted files, or the version of a file that gave way to another
    // one. All deletions of a batch share one folder.
    const std::filesystem::path &LastTrash() const { return lastTrash; }
    // The files that refer to this one, or would after a save.
    std::vector<std::string> ReferencesTo(const std::string &path) const;

    // Changes are reported when the last batch ends.
    void BeginBatch() { ++batches; }
    void EndBatch();

    // From now on, the edited file's path and names are updated when something is moved or renamed.
    void AddEdited(EditedFile &file) { edited.insert(&file); }
    static void RemoveEdited(EditedFile &file);

private:
    enum Kind { Changed, Deleted, MovedTo, MovedFrom, KindCount };

    using Moved = std::function<std::string(const std::string &path)>;
    // Gives all references the new name, and moves these files or folders: either everything or nothing. With
    // isPartRenamed, leaves out the part's own file, in which a save has already changed the name.
    std::string Rewrite(const class ContentName &name, const std::string &newIdentifier,
                        const std::vector<std::string> &moves, const Moved &moved, bool isPartRenamed = false);

    AssetFile *FileOf(const DataAsset &asset);
    // The content without the parts to be removed, and without references to them.
    Dictionary ContentToSave(const AssetFile &file) const;
    std::string SaveInPlace(const std::string &identifier);
    // Updates the live assets to the content of the file.
    void Adopt(const std::string &path);
    void Take(const ContentIndex::Changes &changes);
    // If others have replaced what the user had saved, puts his version into the trash. Returns a message with its
    // folder, or an empty text.
    std::string KeepReplaced(const std::string &path);
    void Note(Kind kind, std::string_view path) { noted[kind].push_back(ProjectPath(path)); }
    void Tell();
    // Chooses the trash folder for the file at this path. Each deletion has a folder of its own, in which everything
    // lies as it did in the content.
    void OpenTrash(const std::string &path);
    // The file itself, and the picture or sound that it describes.
    std::vector<std::string> WithCompanions(const std::string &path) const;

    AssetLoader &loader;
    ContentIndex index;
    // The files whose live assets are tracked for changes, by identifier.
    std::map<std::string, AssetFile, std::less<>> files;
    std::set<std::string, std::less<>> dirty;
    std::set<std::string, std::less<>> removedParts;
    // The texts that the user has saved last, by path.
    std::map<std::string, std::string> savedTexts;
    std::vector<std::vector<std::string>> noted = std::vector<std::vector<std::string>>(KindCount);
    std::set<EditedFile *> edited;
    int batches = 0;
    std::filesystem::path lastTrash;
    bool isTrashOpen = false;
};

}
