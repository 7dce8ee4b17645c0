/*
 * Turns what a user does with a tree node, such as renaming, copying or deleting it, into calls to
 * the asset database or the current AssetStore. A node is first resolved by its type: a folder to
 * its root path, an asset to its file's path, a sub-asset to its object or its parent's file.
 * Where a database call returns a problem as text, empty text means success and other text becomes
 * the result's exception. Database::CreateFolder is the opposite: its text is the new GUID, so
 * empty means failure.
 */
#include "LevelEditor/Files/AssetOperations.h"

#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/Files/TreeNode.h"

namespace LevelEditor::PexlarUtils {

using Context = PexlarError::ErrorContext;
using Problem = PexlarError::ErrorType;
using NodeType = TreeNode::NodeType;
using Database = PexlarAssetDatabase;

// Keeps the trailing slash: "Content/A/b.json" gives "Content/A/". Without a slash, rfind returns
// npos, npos + 1 wraps to 0, and the result is empty.
static std::string FolderOf(std::string_view path) { return std::string(path.substr(0, path.rfind('/') + 1)); }

std::string GetFolderPath(const TreeNode &node, bool includeDelimiter) {
    const NodeType type = node.TreeNodeType();
    std::string folder;
    // A folder node's path gets its slash here, while the other two are cut right after their last
    // slash. A sub-asset without a parent node leaves the folder empty.
    if (type == NodeType::Folder)
        folder = node.RootPath() + "/";
    else if (type == NodeType::Asset)
        folder = FolderOf(node.AssetPath());
    else if (type == NodeType::SubAsset && node.ParentNode())
        folder = FolderOf(node.ParentNode()->AssetPath());
    // pop_back on an empty string is undefined, so an invalid node must skip this.
    if (!includeDelimiter && !folder.empty())
        folder.pop_back();
    return folder;
}

std::string GetFilePath(const TreeNode &node, std::string_view fileName, bool appendExtension) {
    // An empty name gives an empty path and not the bare folder, so that CreateAsset and CopyFile
    // can recognize and refuse it.
    return fileName.empty() ? "" : GetFolderPath(node) + std::string(fileName) + (appendExtension ? ".json" : "");
}

PexlarError CreateFolder(const TreeNode &parentNode, std::string_view newFolderName) {
    const std::string folder = GetFolderPath(parentNode, false);
    // An invalid node ends like a failed call, with an empty GUID, so one check below covers both.
    const std::string guid = folder.empty() ? "" : Database::CreateFolder(folder, newFolderName);
    return guid.empty() ? PexlarError(Context::AddAsset, Problem::InvalidFilename)
                        : PexlarError(Context::AddAsset, Problem::NoError, guid);
}

// Returns the problem as text, empty on success, like the database calls beside which RenameAsset
// uses it.
static std::string RenamePart(const TreeNode &node, const std::string &newName) {
    const Ref<DataAsset> part = node.ObjectToEdit();
    if (!part)
        return "Null SubAsset!";
    if (GetSubAssetNameSet<DataAsset>(part.Get()).contains(newName))
        return "Name used already; try another";
    return Database::RenameObject(*part, newName);
}

PexlarError RenameAsset(const TreeNode &node, const std::string &newName) {
    // Starts out as a failure that the matching branch overwrites, so a node of another type is
    // reported and not taken for renamed.
    std::string problem = "Unsupported node type";
    if (node.TreeNodeType() == NodeType::Folder)
        problem = Database::RenameAsset(node.RootPath(), newName);
    else if (node.TreeNodeType() == NodeType::Asset)
        problem = Database::RenameAsset(node.AssetPath(), newName);
    else if (node.TreeNodeType() == NodeType::SubAsset)
        problem = RenamePart(node, newName);
    PexlarError result(Context::RenameAsset);
    if (!problem.empty())
        result.SetException(problem);
    return result;
}

static PexlarError AddCopy(const DataAsset *original, const DataAsset *toAsset, const std::string &name) {
    PexlarError result(Context::DuplicateAsset);
    if (!original || !toAsset)
        return result;
    const Owned<DataAsset> copy = CopyOf(*original);
    copy->SetName(name);
    // The name is checked first, so a duplicate doesn't reach the database. On success the data is
    // looked up in the file by name, as the local copy is gone when this function returns.
    if (GetSubAssetNameSet<DataAsset>(toAsset).contains(name) || !Database::AddObjectToAsset(*copy, *toAsset).empty())
        result.errorType = Problem::InvalidFilename;
    else
        result.data = ToValue(GetSubAssetMap<DataAsset>(toAsset)[name].Get());
    return result;
}

// Both paths must lie in the content and differ. Callers pass an empty target if they could make
// no name. After copying a folder, the data is left unset, as there is no main asset to load.
static PexlarError CopyFile(const std::string &source, const std::string &target) {
    PexlarError result(Context::DuplicateAsset);
    const std::optional<std::string> from = AssetStore::Below(source), to = AssetStore::Below(target);
    if (source.empty() || target.empty() || source == target || !from || !to)
        result.errorType = Problem::InvalidFilename;
    else if (const std::string problem = AssetStore::Current().Copy(*from, *to); !problem.empty())
        result.SetException(problem, Problem::CannotDuplicateObject);
    else if (!Database::IsValidFolder(target))
        result.data = ToValue(Database::LoadMainAssetAtPath(target).Get());
    return result;
}

// A path in the original's folder, with the original's extension.
static std::string PathBeside(const std::string &original, const std::string &name) {
    // For "Content/A/b.png" and "c" this gives "Content/A/c.png".
    return name.empty() ? Database::GenerateUniqueAssetPath(original)
                        : FolderOf(original) + name + std::filesystem::path(original).extension().string();
}

PexlarError DuplicateAsset(const TreeNode &node, const std::string &fileName, const DataAsset *objToDup,
                           bool addAsSubAsset) {
    const NodeType type = node.TreeNodeType();
    if (objToDup && addAsSubAsset)
        return type == NodeType::Asset ? AddCopy(objToDup, node.ObjectToEdit().Get(), fileName)
                                       : PexlarError(Context::DuplicateAsset, Problem::IllegalOperationOnSubAsset);
    if (objToDup)
        return CopyFile(Database::GetAssetPath(objToDup), GetFilePath(node, fileName));
    // The part itself stands for the file that receives the copy. Without a parent node, null is
    // passed and AddCopy stops early.
    if (type == NodeType::SubAsset)
        return AddCopy(node.ObjectToEdit().Get(), node.ParentNode() ? node.ObjectToEdit().Get() : nullptr, fileName);
    // The copy lands beside the folder, not in it: "Content/A/B" with the name "C" gives
    // "Content/A/C".
    if (type == NodeType::Folder)
        return CopyFile(node.RootPath(), fileName.empty() ? "" : FolderOf(node.RootPath()) + fileName);
    const std::string path = node.AssetPath();
    return CopyFile(path, path.empty() ? "" : PathBeside(path, fileName));
}

// Returns the asset loaded from the path, not the object passed in, which stays the caller's.
Ref<DataAsset> SaveAsset(DataAsset *asset, std::string_view filePath) {
    return asset && Database::CreateAsset(*asset, filePath).empty() ? Database::LoadMainAssetAtPath(filePath) : nullptr;
}

// Null if the type can't be instantiated or is no DataAsset; both callers pass that on as a
// failure.
static Owned<DataAsset> NewAsset(const Type &type) {
    return Owned<DataAsset>(type.CanCreate() && type.DerivesFrom(Type::Of<DataAsset>()) ? type.New<DataAsset>()
                                                                                        : nullptr);
}

Ref<DataAsset> CreateAsset(const Type &assetType, std::string_view filePath) {
    // The temporary owner lives until SaveAsset has returned, so the raw pointer stays valid
    // during the call.
    return SaveAsset(NewAsset(assetType).get(), filePath);
}

PexlarError CreateAsset(const Type &assetType, const TreeNode &node, std::string_view fileName) {
    const std::string target = GetFilePath(node, fileName);
    if (target.empty())
        return {Context::AddAsset, Problem::InvalidFilename};
    PexlarError result(Context::AddAsset);
    const Owned<DataAsset> asset = NewAsset(assetType);
    const std::string problem =
        asset ? Database::CreateAsset(*asset, target) : std::string(assetType.Name()) + " can't stand in a file";
    if (problem.empty())
        result.data = ToValue(Database::LoadMainAssetAtPath(target).Get());
    else
        result.SetException(problem);
    return result;
}

PexlarError DeleteAsset(const std::string &path) {
    PexlarError result(Context::DeleteAsset);
    if (!path.empty() && !Database::MoveAssetToTrash(path))
        result.SetException("Asset/Folder Delete Failed");
    return result;
}

PexlarError DeleteAsset(const TreeNode &node) {
    if (node.TreeNodeType() == NodeType::Folder)
        return DeleteAsset(node.RootPath());
    if (node.TreeNodeType() == NodeType::Asset)
        return DeleteAsset(node.AssetPath());
    // Nodes other than folders and assets are handled through their object, so one without an
    // object is refused here.
    const Ref<DataAsset> part = node.ObjectToEdit();
    if (!part)
        return {Context::DeleteAsset, Problem::NoObjectExists};
    PexlarError result(Context::DeleteAsset);
    if (const std::string problem = Database::RemoveObjectFromAsset(part.Get(), true); !problem.empty())
        result.SetException(problem);
    return result;
}

}
