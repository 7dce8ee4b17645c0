#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Sprite.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Files/SubAssets.h"

#include <functional>
#include <memory>

namespace LevelEditor {

// A folder, an asset or a part of one, as the project's tree shows it. Its children are created when first asked for,
// and anew when it is dirty. So nodes are equal if they have the same place in the tree.
class TreeNode : public Target, public std::enable_shared_from_this<TreeNode> {
public:
    enum class NodeType : int32_t { Invalid = -1, Asset = 0, SubAsset = 1, Folder = 2 };
    using Nodes = std::vector<std::shared_ptr<TreeNode>>;
    using AssetTypes = std::vector<const AssetTypeInfo *>;

    static constexpr std::string_view INVALID = "invalid";
    static constexpr std::string_view FAVORITES_FOLDER = "<Favorites>";
    // The icon of folders for which there is no asset type.
    static Ref<Sprite> &FOLDER_ICON();

    // A node for the folder at this path. If the path is empty, the node is for an asset, whose GUID is set afterwards.
    explicit TreeNode(std::string rootPath, TreeNode *parent = nullptr);
    // An asset; with a parent, an asset that is a part of the parent's file.
    explicit TreeNode(DataAsset *asset, TreeNode *parent = nullptr);

    // --- Identity ---
    NodeType TreeNodeType() const;
    std::string NodeName() const;
    const std::string &RootPath() const { return rootPath; }
    // The path of the asset's file; empty for folders, and for parts of a file.
    std::string AssetPath() const;
    std::string ObjectGUID() const;
    // The folder, or the file that has the asset.
    std::string FilePath() const;
    Ref<DataAsset> ObjectToEdit() const;
    bool IsSpecialFolder() const { return rootPath.starts_with('<') && rootPath.ends_with('>'); }
    bool IsFavoritesFolder() const { return rootPath == FAVORITES_FOLDER; }
    size_t GetHashCode() const;
    bool operator==(const TreeNode &other) const { return GetHashCode() == other.GetHashCode(); }

    // Called when files have been moved, in case the node's own is among them.
    void Follow(const PexlarAssetPostprocessor::Paths &changes);

    // --- Position in the tree ---
    // Null for a root, and for a node that has outlived its tree.
    TreeNode *ParentNode() const { return parentNode.lock().get(); }
    TreeNode *GetRootNode();
    const TreeNode *GetRootNode() const { return const_cast<TreeNode *>(this)->GetRootNode(); }
    bool IsRootNode() const { return !ParentNode(); }
    bool IsInFavoritesFolder() const { return GetRootNode()->IsFavoritesFolder(); }
    const Nodes &ChildNodes();
    const Nodes &ChildNodesRaw() const { return children; }
    // Whether the node has children. Loads no asset to find out.
    bool HasChildren();
    // Finds a node by the names on the way down. If one is missing, returns null and sets fullPathFound to false.
    TreeNode *FindNode(const std::vector<std::string> &names, bool &fullPathFound);

    // --- Asset type ---
    // The root says which types are shown below it.
    const AssetTypes &AssetFilters() const { return GetRootNode()->assetFilters; }
    // The type of the asset, or of the node itself. Null if there is no inspector for it.
    const AssetTypeInfo *GetAssetTypeInfo(const DataAsset *asset = nullptr) const;
    Sprite *GetIconForAsset(const DataAsset *asset) const;
    bool IsCapable(AssetEditCapability flags) const;

    // --- Building ---
    void ReconstructBranch();
    bool ReconstructSubAssets();
    TreeNode *AddChild(std::shared_ptr<TreeNode> child);
    // Sorts the nodes on all levels below this one.
    void SortChildren(const std::function<bool(const TreeNode &a, const TreeNode &b)> &isBefore);
    // For an asset: shows the parts of its file when it is expanded.
    void ListParts();
    // Returns the folder at the partial path, and creates missing folders on the way there.
    TreeNode *EnsureBranchExists(std::string_view partialPath, char delimiter = '/');

    // --- References to sub-assets ---
    // Notes which assets refer to each part. Unsaved edits count, too.
    void CacheReferencingAssets();
    // Until CacheReferencingAssets is called, true for all parts.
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
    // Sorts the children by name, folders first.
    void SortByName();

    std::string rootPath;
    Ref<DataAsset> objectToEdit;
    const std::weak_ptr<TreeNode> parentNode;
    Nodes children;
    // Whether an asset's file has parts; empty until somebody has asked.
    std::optional<bool> hasParts;
    // For each part, by its identifier, the assets that refer to it. Pointers wouldn't do as keys, since edited copies
    // are other objects.
    std::optional<std::map<std::string, PexlarUtils::SubAssets>> referencingAssets;
    mutable std::optional<size_t> hashCode;
};

}
