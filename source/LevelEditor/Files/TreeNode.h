#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Sprite.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Files/SubAssets.h"

#include <functional>
#include <memory>

namespace LevelEditor {

// A folder, an asset or a part of one, as the project's tree shows it. It gets its children when they are first asked
// for, and anew when it is dirty. These are new nodes each time: nodes are equal when they stand at the same place.
class TreeNode : public Target, public std::enable_shared_from_this<TreeNode> {
public:
    enum class NodeType : int32_t { Invalid = -1, Asset = 0, SubAsset = 1, Folder = 2 };
    using Nodes = std::vector<std::shared_ptr<TreeNode>>;
    using AssetTypes = std::vector<const AssetTypeInfo *>;

    static constexpr std::string_view INVALID = "invalid";
    static constexpr std::string_view FAVORITES_FOLDER = "<Favorites>";
    // Of folders that no asset type tells of.
    static Ref<Sprite> &FOLDER_ICON();

    // A folder, or with an empty path an asset, whose GUID is still to be set.
    explicit TreeNode(std::string rootPath, TreeNode *parent = nullptr);
    // With a parent, a part of its file.
    explicit TreeNode(DataAsset *asset, TreeNode *parent = nullptr);

    // --- What it is ---
    NodeType TreeNodeType() const;
    std::string NodeName() const;
    const std::string &RootPath() const { return rootPath; }
    // Empty for all but assets.
    std::string AssetPath() const;
    std::string ObjectGUID() const;
    // The folder, or the file that has the asset.
    std::string FilePath() const;
    Ref<DataAsset> ObjectToEdit() const;
    bool IsSpecialFolder() const { return rootPath.starts_with('<') && rootPath.ends_with('>'); }
    bool IsFavoritesFolder() const { return rootPath == FAVORITES_FOLDER; }
    size_t GetHashCode() const;
    bool operator==(const TreeNode &other) const { return GetHashCode() == other.GetHashCode(); }

    // Its file or folder may have been moved.
    void Follow(const PexlarAssetPostprocessor::Paths &changes);

    // --- Where it stands ---
    // None too for a node that has outlived its tree.
    TreeNode *ParentNode() const { return parentNode.lock().get(); }
    TreeNode *GetRootNode();
    const TreeNode *GetRootNode() const { return const_cast<TreeNode *>(this)->GetRootNode(); }
    bool IsRootNode() const { return !ParentNode(); }
    bool IsInFavoritesFolder() const { return GetRootNode()->IsFavoritesFolder(); }
    const Nodes &ChildNodes();
    const Nodes &ChildNodesRaw() const { return children; }
    // Without loading an asset for it.
    bool HasChildren();
    // By the names on the way down. Where a name is missing, none.
    TreeNode *FindNode(const std::vector<std::string> &names, bool &fullPathFound);

    // --- Its asset type ---
    // Roots say which types are shown below them.
    const AssetTypes &AssetFilters() const { return GetRootNode()->assetFilters; }
    // Of the asset, or the node's own. None where nobody can inspect it.
    const AssetTypeInfo *GetAssetTypeInfo(const DataAsset *asset = nullptr) const;
    Sprite *GetIconForAsset(const DataAsset *asset) const;
    bool IsCapable(AssetEditCapability flags) const;

    // --- Building ---
    void ReconstructBranch();
    bool ReconstructSubAssets();
    TreeNode *AddChild(std::shared_ptr<TreeNode> child);
    // At all levels.
    void SortChildren(const std::function<bool(const TreeNode &a, const TreeNode &b)> &isBefore);
    // For an asset: shows the parts of its file when it is expanded.
    void ListParts();
    // The folder at the partial path, made with those above it.
    TreeNode *EnsureBranchExists(std::string_view partialPath, char delimiter = '/');

    // --- Who refers to the parts of its file ---
    // As they stand now, also where somebody edits them.
    void CacheReferencingAssets();
    // As long as nobody has looked, all of them count.
    bool IsAssetReferenced(const DataAsset *subAsset) const;
    const PexlarUtils::SubAssets *GetSubAssetReferences(const DataAsset *subAsset) const;
    std::string GetSubAssetReferenceString(const DataAsset *subAsset) const;

    AssetTypes assetFilters;
    Ref<Sprite> Icon;
    std::string GUID;
    bool IsDirty = false;

private:
    // The folders that have been made, by their paths below this node.
    using Folders = std::map<std::string, TreeNode *, std::less<>>;
    static bool FolderExists(const Folders &folders, std::string_view folderPath);
    TreeNode *AddAsset(const std::string &guid, const AssetTypeInfo &type, std::string_view logicalRoot,
                       Folders &folders, std::set<std::string> &visited);

    void FollowFile();
    // Folders first.
    void SortByName();

    std::string rootPath;
    Ref<DataAsset> objectToEdit;
    const std::weak_ptr<TreeNode> parentNode;
    Nodes children;
    // Of an asset whose parts nobody has asked for: whether its file has any.
    std::optional<bool> hasParts;
    // By the identifiers of the parts: what is edited are copies.
    std::optional<std::map<std::string, PexlarUtils::SubAssets>> referencingAssets;
    mutable std::optional<size_t> hashCode;
};

}
