#pragma once

#include "Foundation/Asset.h"
#include "LevelEditor/Plugins/PexlarError.h"

namespace LevelEditor {
class TreeNode;
}

// What users do with the nodes of the project's tree. Nothing throws: the result says what went wrong, for the user.
namespace LevelEditor::PexlarUtils {

// The node's own folder, or the folder of its file. Empty for an invalid node.
std::string GetFolderPath(const TreeNode &node, bool includeDelimiter = true);
// The path for a file in the node's folder; empty if fileName is empty.
std::string GetFilePath(const TreeNode &node, std::string_view fileName, bool appendExtension = true);

// The result's data is the GUID of the new folder.
PexlarError CreateFolder(const TreeNode &parentNode, std::string_view newFolderName);
PexlarError RenameAsset(const TreeNode &node, const std::string &newName);
// Copies the node into the same folder. The copy of an asset gets a free name if fileName is empty. If objToDup is set,
// copies that asset instead: into the node's folder or, with addAsSubAsset, into the node's own file. The result's data
// is the new asset.
PexlarError DuplicateAsset(const TreeNode &node, const std::string &fileName, const DataAsset *objToDup = nullptr,
                           bool addAsSubAsset = false);
// Creates an asset of the class in a new file. The result's data is the asset that the game uses, not a copy.
PexlarError CreateAsset(const Type &assetType, const TreeNode &node, std::string_view fileName);
// Moves the asset into the trash.
PexlarError DeleteAsset(const TreeNode &node);
PexlarError DeleteAsset(const std::string &path);

// Null if the file couldn't be written.
Ref<DataAsset> CreateAsset(const Type &assetType, std::string_view filePath);
Ref<DataAsset> SaveAsset(DataAsset *asset, std::string_view filePath);

}
