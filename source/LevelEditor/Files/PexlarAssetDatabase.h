#pragma once

#include "LevelEditor/Files/AssetFile.h"

#include <set>

namespace Hostside {
class SceneObject;
class Sprite;
}

namespace LevelEditor {

// The assets below the content folder, for the workbench's tools. Links in the folder are left out.
//
// A path begins with "content", whatever the folder is called: "content/levels/057.json", or "content/levels" for a
// folder. An asset's GUID is its identifier, "levels/057"; a folder's ends with a slash, "levels/". Further assets in a
// file are its sub-assets.
//
// These are the live assets, the same objects that the game uses. After changing one, call SetAssetDirty; SaveAssets
// writes the differences. Inspectors change copies instead: see EditedFile.h.
//
// Functions such as MoveAsset return an error text for the user, which is empty on success. PexlarAssetPostprocessor
// reports all changes.
class PexlarAssetDatabase {
public:
    using Assets = std::vector<Ref<DataAsset>>;

    // --- Names ---
    // The local identifier is the name of a sub-asset in its file. False if the asset is in no file.
    static bool TryGetGUIDAndLocalFileIdentifier(const DataAsset *asset, std::string &guid,
                                                 std::string &localIdentifier);
    // Empty if there is no such asset.
    static std::string GUIDToAssetPath(std::string_view guid);
    static std::string AssetPathToGUID(std::string_view path);
    static std::string GetAssetPath(const DataAsset *asset);
    static bool IsValidFolder(std::string_view path);
    // Returns the path itself if it is free, or else the path with a free number.
    static std::string GenerateUniqueAssetPath(std::string_view path);

    // --- Loading ---
    static Ref<DataAsset> LoadMainAssetAtPath(std::string_view path);
    // The main asset if it is of the class, else the first sub-asset that is.
    template <typename T>
    static Ref<T> LoadAssetAtPath(std::string_view path) {
        return dynamic_cast<T *>(LoadAssetAtPath(path, Type::Of<T>()).Get());
    }
    static Ref<DataAsset> LoadAssetAtPath(std::string_view path, const Type &wanted);
    // The main asset comes first.
    static Assets LoadAllAssetsAtPath(std::string_view path);
    // The sub-assets alone, in their order in the file.
    static Assets LoadAllAssetRepresentationsAtPath(std::string_view path);
    // The main asset in the file of this asset.
    static Ref<DataAsset> GetMainAsset(const DataAsset *asset);
    static bool IsMainAsset(const DataAsset *asset);
    static bool IsSubAsset(const DataAsset *asset);
    // Errors in the file, or in its edited copy, and missing files that it needs. A damaged file can't be loaded at
    // all.
    static std::vector<std::string> FindProblems(std::string_view path);
    static bool IsDamaged(std::string_view path);
    // A template's own objects, for tools that look into them. They stay loaded.
    static Ref<Hostside::SceneObject> LoadTemplateContents(std::string_view path);
    static void UnloadTemplateContents(Hostside::SceneObject *contents) {}

    // --- Search, without loading anything ---
    // GUIDs in the order of their paths. "t:LevelDefinition" finds assets of this class and of derived ones; several
    // such words are alternatives. "l:mode=moves$" finds a label, and without the "$" all that begin like this. All
    // other words must be found in the name, in any letter case. Without folders, it searches everywhere.
    static std::vector<std::string> FindAssets(std::string_view filter, const std::vector<std::string> &folders = {});
    // Null if there is no such asset, and FolderType() for folders. FindAssets finds folders by "t:folder".
    static const Type *GetMainAssetTypeFromGUID(std::string_view guid);
    static const Type &FolderType();
    // The paths of all assets in a bundle, which is a folder of content.
    static std::vector<std::string> GetAssetPathsFromAssetBundle(std::string_view bundle);
    static std::vector<std::string> GetLabels(const DataAsset *asset);
    static void SetLabels(const DataAsset *asset, std::vector<std::string> labels);
    // The sprite itself, if the asset is a picture; null for others.
    static Ref<Hostside::Sprite> GetCachedIcon(std::string_view path);
    // The files that refer to the asset or part; for a folder, the files outside that refer to anything in it.
    static std::vector<std::string> GetReferencingPaths(std::string_view path);
    static std::vector<std::string> GetReferencingPaths(const DataAsset &part);

    // --- Changing the project ---
    // The GUID of the new folder, or empty if it couldn't be created.
    static std::string CreateFolder(std::string_view parentFolder, std::string_view newFolderName);
    // Moves and renames also change all references. If that fails, nothing changes.
    static std::string MoveAsset(std::string_view oldPath, std::string_view newPath);
    // newName has no extension.
    static std::string RenameAsset(std::string_view path, std::string_view newName);
    // Copies a file or folder. Existing ones are never overwritten.
    static bool CopyAsset(std::string_view path, std::string_view newPath);
    static bool MoveAssetToTrash(std::string_view path);
    // Writes the asset into a new file. Later changes must be made to the object loaded from there, not to `asset`.
    static std::string CreateAsset(DataAsset &asset, std::string_view path);
    // These three change a file's sub-assets. If the asset belongs to an EditedFile, the file itself changes only when
    // that is saved.
    //
    // Adds a copy of the object as a new sub-asset, under its name.
    static std::string AddObjectToAsset(DataAsset &object, const DataAsset &toAsset);
    // All references get the new name.
    static std::string RenameObject(const DataAsset &object, std::string_view newName);
    // Without doSaveRefresh the file keeps the sub-asset until SaveAssets.
    static std::string RemoveObjectFromAsset(const DataAsset *object, bool doSaveRefresh = false);

    // --- Saving ---
    static void SetAssetDirty(const DataAsset *asset);
    static bool IsAssetDirty(const DataAsset *asset);
    // Returns a line for each file that couldn't be saved. These files stay dirty.
    static std::vector<std::string> SaveAssets();
    // Finds files that have changed on the disk, and updates the live assets.
    static void Refresh();
    static void ImportAsset(std::string_view path);
    // Between these calls, changes are only collected; they are reported at the end. Calls can be nested.
    static void StartAssetEditing();
    static void StopAssetEditing();

    // Tells how far a long operation is.
    struct Progress {
        std::string title, info;
        float part = 0;
    };
    static void DisplayProgressBar(std::string title, std::string info, float part);
    static void ClearProgressBar();
    static const std::optional<Progress> &CurrentProgress();

    // Deletes all files in a folder anywhere on the disk, and in its sub-folders, except those with the given names.
    static void EmptyDirectory(const std::filesystem::path &directory, const std::set<std::string> &ignoreFiles = {});
};

}
