/*
 * Builds the project's tree on demand and answers what each node stands for. A root starts dirty,
 * and ChildNodes then calls ReconstructBranch, which either lists the parts of an asset's file or
 * searches for assets below the folder and hangs them under folder nodes. Which types appear, and
 * with which icons, depends on the root's assetFilters, so these have to be set before children
 * are first asked for. Follow keeps nodes valid when files move, and CacheReferencingAssets has to
 * run before the questions about references give real answers.
 */
#include "LevelEditor/Files/TreeNode.h"

#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/FavoritesCacheManager.h"

#include <algorithm>

namespace LevelEditor {

using Database = PexlarAssetDatabase;

static constinit ProcessWide<Ref<Sprite>> folderIcon;
Ref<Sprite> &TreeNode::FOLDER_ICON() { return folderIcon.Get(); }

// Only a root starts dirty, since nodes below it are filled by whoever creates them. The parent
// has to be owned by a shared_ptr already: otherwise weak_from_this() is empty, and the new node
// would pass for a root.
TreeNode::TreeNode(std::string rootPath, TreeNode *parent)
    : IsDirty(!parent), rootPath(std::move(rootPath)),
      parentNode(parent ? parent->weak_from_this() : std::weak_ptr<TreeNode>()) {}

// A part keeps hold of its object, while a whole asset keeps only its GUID and is loaded when
// ObjectToEdit asks for it.
TreeNode::TreeNode(DataAsset *asset, TreeNode *parent) : TreeNode("", parent) {
    IsDirty = false;
    if (parent) {
        objectToEdit = asset;
    } else {
        std::string part;
        Database::TryGetGUIDAndLocalFileIdentifier(asset, GUID, part);
    }
}

// --- Identity ---

TreeNode::NodeType TreeNode::TreeNodeType() const {
    // The GUID is tested before the path, because an asset has both after ListParts and would
    // otherwise pass for a folder.
    if (!GUID.empty() && !IsSpecialFolder())
        return NodeType::Asset;
    if (objectToEdit)
        return NodeType::SubAsset;
    return rootPath.empty() ? NodeType::Invalid : NodeType::Folder;
}

std::string TreeNode::NodeName() const {
    if (objectToEdit)
        return objectToEdit->Name();
    if (IsSpecialFolder())
        return rootPath;
    if (!GUID.empty())
        return std::filesystem::path(Database::GUIDToAssetPath(GUID)).stem().string();
    // "content/levels" gives "levels". A path without a slash, or with its only slash at the
    // start, gives INVALID.
    const size_t slash = rootPath.rfind('/');
    return slash != std::string::npos && slash > 0 ? rootPath.substr(slash + 1) : std::string(INVALID);
}

std::string TreeNode::AssetPath() const {
    return TreeNodeType() == NodeType::Asset ? Database::GUIDToAssetPath(GUID) : "";
}

std::string TreeNode::FilePath() const {
    if (TreeNodeType() == NodeType::SubAsset)
        return Database::GetAssetPath(objectToEdit.Get());
    return TreeNodeType() == NodeType::Folder ? rootPath : AssetPath();
}

std::string TreeNode::ObjectGUID() const {
    if (!GUID.empty())
        return GUID;
    return TreeNodeType() == NodeType::Folder ? Database::AssetPathToGUID(rootPath) : "";
}

// An asset is requested from the database on each call. For a folder the result is null, as
// objectToEdit is never set there.
Ref<DataAsset> TreeNode::ObjectToEdit() const {
    return TreeNodeType() == NodeType::Asset ? Database::LoadMainAssetAtPath(AssetPath()) : objectToEdit;
}

size_t TreeNode::GetHashCode() const {
    if (!hashCode) {
        // Joins the names from this node up to the root. The path is added to tell a folder from
        // an asset of the same name beside it. The result is kept until Follow resets it.
        std::string names;
        for (const TreeNode *node = this; node; node = node->ParentNode())
            names += node->NodeName();
        const std::hash<std::string> hash;
        hashCode = CombineHashes(hash(names), hash(rootPath));
    }
    return *hashCode;
}

void TreeNode::Follow(const PexlarAssetPostprocessor::Paths &changes) {
    if (TreeNodeType() == NodeType::SubAsset)
        return FollowFile();
    const std::optional<std::string> folder =
        TreeNodeType() == NodeType::Folder ? AssetStore::Below(rootPath) : std::nullopt;
    // Folders are looked up by their path below the content with a slash at the end, assets by
    // their GUID.
    const std::string former = folder ? *folder + "/" : GUID;
    const std::string now = PexlarAssetPostprocessor::GuidAfter(former, changes);
    if (now == former)
        return;
    if (!folder)
        GUID = now;
    // Assets that list their parts have a path as well, which has to move along, since
    // ReconstructSubAssets loads from it.
    if (!rootPath.empty())
        rootPath = Database::GUIDToAssetPath(now);
    hashCode.reset();
    // The keys of this map are identifiers, which begin with the file's GUID, so they no longer
    // fit after a move. Until the references are cached again, all parts count as referenced.
    referencingAssets.reset();
}

// If the file of this part was moved or renamed, takes the object with the same name from the new file as objectToEdit.
void TreeNode::FollowFile() {
    // Works only after the parent has followed the move: while the parent has its old GUID, the
    // identifier still matches and nothing happens. The '#' keeps a GUID from matching a longer
    // one that begins with it.
    const TreeNode *const file = ParentNode();
    if (!file || file->GUID.empty() || objectToEdit->Identifier().starts_with(file->GUID + "#"))
        return;
    for (const Ref<DataAsset> &part : Database::LoadAllAssetRepresentationsAtPath(file->AssetPath())) {
        if (part->Name() == objectToEdit->Name())
            objectToEdit = part;
    }
}

// --- Position in the tree ---

TreeNode *TreeNode::GetRootNode() {
    TreeNode *root = this;
    while (TreeNode *const above = root->ParentNode())
        root = above;
    return root;
}

const TreeNode::Nodes &TreeNode::ChildNodes() {
    // Without a path there is nothing to search, so the node just counts as built.
    if (IsDirty && rootPath.empty())
        IsDirty = false;
    else if (IsDirty)
        ReconstructBranch();
    return children;
}

bool TreeNode::HasChildren() {
    // Only an asset whose parts haven't been listed yet is worth the look into its text. For other
    // nodes, the children are built if need be and counted.
    if (!IsDirty || rootPath.empty() || TreeNodeType() != NodeType::Asset)
        return !ChildNodes().empty();
    if (!hasParts) {
        // The parts of a content file, such as "#Title", stand at the first level of indentation.
        const std::string file = rootPath.ends_with(".json") ? rootPath.substr(rootPath.find('/') + 1) : "";
        // The loader is given the path without its first folder: "levels/057.json" for
        // "content/levels/057.json". A file that can't be read counts as having no parts.
        hasParts = !file.empty() && Contains(ContentLoader::Current().LoadText(file).value_or(""), "\n    \"#");
    }
    return *hasParts;
}

TreeNode *TreeNode::FindNode(const std::vector<std::string> &names, bool &fullPathFound) {
    fullPathFound = false;
    TreeNode *node = this;
    for (const std::string &name : names) {
        // ChildNodes builds each level as the search reaches it, so nodes that were never expanded
        // are found, too. With no names at all, the node itself is the result.
        const Nodes &nodes = node->ChildNodes();
        const auto child = std::ranges::find_if(nodes, [&](const auto &each) { return each->NodeName() == name; });
        if (child == nodes.end())
            return nullptr;
        node = child->get();
    }
    fullPathFound = true;
    return node;
}

// --- Asset type ---

const AssetTypeInfo *TreeNode::GetAssetTypeInfo(const DataAsset *asset) const {
    const DataAsset *const object = asset ? asset : objectToEdit.Get();
    // The asset isn't loaded: that isn't needed, and would fail for a damaged file.
    const Type *const ofObject = object                              ? &Type::OfObject(*object)
                                 : TreeNodeType() == NodeType::Asset ? Database::GetMainAssetTypeFromGUID(GUID)
                                                                     : nullptr;
    const auto find = [&](std::string_view name) {
        // The first entry whose assetType occurs anywhere in the class name wins, so the order of
        // the filters matters. Entries with an empty assetType are skipped, as an empty text
        // occurs in every name.
        const auto found = std::ranges::find_if(AssetFilters(), [&](const AssetTypeInfo *type) {
            return !type->assetType.empty() && Contains(name, type->assetType);
        });
        return found == AssetFilters().end() ? nullptr : *found;
    };
    const AssetTypeInfo *type = nullptr;
    if (!ofObject && TreeNodeType() == NodeType::Folder)
        type = find(AssetTypeInfo::FOLDER_ASSET_NAME);
    // An entry for a base class also stands for subclasses without an entry.
    for (const Type *each = ofObject; each && !type; each = each->BaseType())
        type = find(each->FullName());
    // The search ends at the first match. If that entry isn't inspectable, the result is null,
    // even if an entry for a class further up would be.
    return type && type->IsCapable(AssetEditCapability::Inspectable) ? type : nullptr;
}

Sprite *TreeNode::GetIconForAsset(const DataAsset *asset) const {
    const AssetTypeInfo *const type = GetAssetTypeInfo(asset);
    return type ? type->icon.Get() : nullptr;
}

bool TreeNode::IsCapable(AssetEditCapability flags) const {
    const AssetTypeInfo *const type = GetAssetTypeInfo();
    return type && type->IsCapable(flags);
}

// --- Building ---

TreeNode *TreeNode::AddChild(std::shared_ptr<TreeNode> child) { return children.emplace_back(std::move(child)).get(); }

void TreeNode::SortChildren(const std::function<bool(const TreeNode &a, const TreeNode &b)> &isBefore) {
    // Children that compare equal keep their order. Nodes that are still dirty aren't built here,
    // so what they get later isn't sorted by isBefore.
    std::ranges::stable_sort(children, [&](const auto &a, const auto &b) { return isBefore(*a, *b); });
    for (const std::shared_ptr<TreeNode> &child : children)
        child->SortChildren(isBefore);
}

void TreeNode::ListParts() {
    // The path is what lets ReconstructSubAssets load the parts. The node stays an asset, as it
    // has a GUID.
    rootPath = AssetPath();
    IsDirty = true;
}

TreeNode *TreeNode::EnsureBranchExists(std::string_view partialPath, char delimiter) {
    TreeNode *node = this;
    // Empty names are skipped, so "events/bees/" and "events/bees" lead to the same folder.
    for (const std::string &name : Split(partialPath, delimiter)) {
        if (name.empty())
            continue;
        // Only looks for folders, as an asset may be called like the folder beside it.
        const auto known = std::ranges::find_if(node->children, [&](const auto &child) {
            return child->TreeNodeType() == NodeType::Folder && child->NodeName() == name;
        });
        if (known != node->children.end()) {
            node = known->get();
            continue;
        }
        node = node->AddChild(std::make_shared<TreeNode>(node->rootPath + "/" + name, node));
        node->Icon = FOLDER_ICON();
    }
    return node;
}

bool TreeNode::FolderExists(const Folders &folders, std::string_view folderPath) {
    // The slash at the end makes "events" match "events/" and "events/bees/", but not "events2/".
    const std::string whole = std::string(folderPath) + "/";
    return std::ranges::any_of(folders, [&](const auto &folder) { return folder.first.starts_with(whole); });
}

// Adds the asset to the tree, with its folders. Returns null if it isn't added, for instance as the tree has it
// already.
TreeNode *TreeNode::AddAsset(const std::string &guid, const AssetTypeInfo &type, std::string_view logicalRoot,
                             Folders &folders, std::set<std::string> &visited) {
    const std::string path = Database::GUIDToAssetPath(guid);
    // Several types can find the same file. The first to do so keeps it, which is why
    // ReconstructBranch puts derived classes first.
    if (path.empty() || !visited.insert(path).second)
        return nullptr;
    // A path such as "events/bees/Shop.json".
    const std::string partialPath =
        path.substr(std::min((logicalRoot.empty() ? path.rfind('/') : logicalRoot.size()) + 1, path.size()));
    // With the root "content/levels", "content/levels/bees/Shop.json" becomes "bees/Shop.json",
    // and the root itself becomes "" and is left out. With an empty root only the file name
    // remains, so favorites get no folders in between. A folder is also left out if assets found
    // earlier have already created it.
    if (partialPath.empty() || (type.IsFolder() && FolderExists(folders, partialPath)))
        return nullptr;
    const std::string folder = partialPath.substr(0, partialPath.rfind('/') + 1);
    TreeNode *parent = this;
    if (!folder.empty()) {
        // A reference into the map, so that the folder found or made below is remembered for the
        // next asset in it.
        TreeNode *&known = folders[folder];
        if (!known)
            known = EnsureBranchExists(folder);
        parent = known;
    }
    // Only folders get their path here. An asset's path stays empty until ListParts, and its GUID
    // is what makes it an asset.
    TreeNode *const node = parent->AddChild(std::make_shared<TreeNode>(type.IsFolder() ? path : "", parent));
    if (!type.IsFolder())
        node->GUID = guid;
    node->Icon = type.icon;
    return node;
}

static bool IsBase(const AssetTypeInfo &info, const AssetTypeInfo &ofOther) {
    const Type *const type = info.AssetType(), *const other = ofOther.AssetType();
    return type && other && type != other && other->DerivesFrom(*type);
}

void TreeNode::ReconstructBranch() {
    IsDirty = false;
    // Without filters, the node counts as built and its children stay as they are. Otherwise
    // ReconstructSubAssets empties them, and returns true if the node is an asset and thus
    // complete.
    if (AssetFilters().empty() || ReconstructSubAssets())
        return;
    // Each asset goes to the first entry that fits, so an entry for a base class comes after those for derived classes.
    AssetTypes types;
    for (const AssetTypeInfo *type : AssetFilters()) {
        // Each type goes in front of the first known base of it, or to the end if there is none.
        // If the filters name a base and then a class derived from it, the derived one ends up
        // first.
        if (type->IsCapable(AssetEditCapability::Inspectable))
            types.insert(std::ranges::find_if(types, [&](const AssetTypeInfo *known) { return IsBase(*known, *type); }),
                         type);
    }
    const bool isFavorites = IsFavoritesFolder();
    Folders folders;
    std::set<std::string> visited;
    for (const AssetTypeInfo *type : types) {
        const std::vector<std::string> guids = isFavorites
                                                   ? FavoritesCacheManager::Instance().GetGuidsByType(type->assetType)
                                                   : Database::FindAssets(type->AssetFilterStr(), {rootPath});
        for (const std::string &guid : guids) {
            TreeNode *const node = AddAsset(guid, *type, isFavorites ? "" : rootPath, folders, visited);
            if (!node)
                continue;
            // The list of favorites names only the folder, so its content is searched for right
            // away. In other branches, the search below rootPath already covers the folders
            // inside.
            if (isFavorites && node->TreeNodeType() == NodeType::Folder)
                node->ReconstructBranch();
            // Types that can be parts of other assets get no parts of their own in the tree.
            if (!type->canBeSubAsset && node->TreeNodeType() == NodeType::Asset)
                node->ListParts();
        }
    }
    // Favorites stay grouped by type, in the order in which they were added.
    if (!isFavorites)
        SortByName();
}

// Puts "level 9" before "level 10", and ignores letter case.
static std::string SortKey(std::string_view name) {
    std::string key;
    for (size_t i = 0; i < name.size();) {
        // The end of the run of digits at i. It equals i if there is no digit there, and then a
        // single character is taken.
        const size_t end = std::min(name.find_first_not_of("0123456789", i), name.size());
        // Pads numbers to ten digits, so that comparing text compares their values: "9" becomes
        // "0000000009" and comes before "0000000010". Longer runs are kept whole.
        if (end > i)
            key += std::string(end - i < 10 ? 10 - (end - i) : 0, '0') + std::string(name.substr(i, end - i));
        else
            key += char(std::tolower(uint8_t(name[i])));
        i = std::max(end, i + 1);
    }
    return key;
}

void TreeNode::SortByName() {
    std::vector<std::tuple<bool, std::string, std::shared_ptr<TreeNode>>> entries;
    for (std::shared_ptr<TreeNode> &child : children) {
        const bool isFolder = child->TreeNodeType() == NodeType::Folder;
        if (isFolder)
            child->SortByName();
        // False sorts before true, so folders come first. Moving the child in the same call as
        // reading its name is fine, since std::move only casts and the pointer is taken when the
        // entry is built.
        entries.emplace_back(!isFolder, SortKey(child->NodeName()), std::move(child));
    }
    std::ranges::sort(entries);
    // Each child gave one entry, so the sorted pointers fill exactly the slots they were moved
    // from.
    std::ranges::transform(entries, children.begin(), [](auto &entry) { return std::move(std::get<2>(entry)); });
}

bool TreeNode::ReconstructSubAssets() {
    children.clear();
    if (TreeNodeType() != NodeType::Asset || rootPath.empty())
        return false;
    for (const Ref<DataAsset> &asset : Database::LoadAllAssetRepresentationsAtPath(rootPath)) {
        // Parts without an inspectable type, or whose type has no icon, don't appear in the tree.
        if (Sprite *const icon = GetIconForAsset(asset.Get()))
            AddChild(std::make_shared<TreeNode>(asset.Get(), this))->Icon = icon;
    }
    return true;
}

// --- References to sub-assets ---

void TreeNode::CacheReferencingAssets() {
    // Comes before the check for the asset, so if that can't be loaded, the references still count
    // as cached and no part as referenced.
    referencingAssets.emplace();
    const Ref<DataAsset> asset = ObjectToEdit();
    if (!asset)
        return;
    PexlarUtils::ReferencingAssets found;
    PexlarUtils::CacheReferencingAssets(AssetStore::Current().AsItStands(*asset).Get(), found);
    for (auto &[part, users] : found)
        referencingAssets->emplace(part->Identifier(), std::move(users));
}

const PexlarUtils::SubAssets *TreeNode::GetSubAssetReferences(const DataAsset *subAsset) const {
    // Null means either that nothing is cached yet or that nobody refers to the part.
    // IsAssetReferenced tells the two apart.
    if (!referencingAssets || !subAsset)
        return nullptr;
    const auto found = referencingAssets->find(subAsset->Identifier());
    return found == referencingAssets->end() ? nullptr : &found->second;
}

bool TreeNode::IsAssetReferenced(const DataAsset *subAsset) const {
    return !referencingAssets || GetSubAssetReferences(subAsset);
}

std::string TreeNode::GetSubAssetReferenceString(const DataAsset *subAsset) const {
    const PexlarUtils::SubAssets *const references = GetSubAssetReferences(subAsset);
    std::vector<std::string> names;
    // Without references, the loop runs over an empty list and the result is "".
    for (const Ref<DataAsset> &asset : references ? *references : PexlarUtils::SubAssets()) {
        if (asset)
            names.push_back(asset->Name());
    }
    return Join(", ", names);
}

}
