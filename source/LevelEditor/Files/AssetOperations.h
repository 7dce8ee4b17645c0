#pragma once

#include "Foundation/Asset.h"
#include "LevelEditor/Plugins/PexlarError.h"

namespace LevelEditor {
class TreeNode;
}

// What users do with the nodes of the project's tree. Nothing throws: the result says what went wrong, for the user.
namespace LevelEditor::PexlarUtils {

// The folder of the node, or that which its file lies in. Empty for an invalid node.
std::string GetFolderPath(const TreeNode &node, bool includeDelimiter = true);
// A file there; empty without a name.
std::string GetFilePath(const TreeNode &node, std::string_view fileName, bool appendExtension = true);

// The data is the GUID of the new folder.
PexlarError CreateFolder(const TreeNode &parentNode, std::string_view newFolderName);
PexlarError RenameAsset(const TreeNode &node, const std::string &newName);
// A copy beside the node, whose name is chosen where none is given; or one of another asset, beside the node or as a
// part of its file. The data is the new asset.
PexlarError DuplicateAsset(const TreeNode &node, const std::string &fileName, const DataAsset *objToDup = nullptr,
                           bool addAsSubAsset = false);
// A new asset of the class. The data is the one that the game has too, now that it is in a file.
PexlarError CreateAsset(const Type &assetType, const TreeNode &node, std::string_view fileName);
// Into the trash.
PexlarError DeleteAsset(const TreeNode &node);
PexlarError DeleteAsset(const std::string &path);

// None where it couldn't be written.
Ref<DataAsset> CreateAsset(const Type &assetType, std::string_view filePath);
Ref<DataAsset> SaveAsset(DataAsset *asset, std::string_view filePath);

}
