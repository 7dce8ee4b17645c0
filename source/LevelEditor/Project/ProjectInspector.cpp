/*
 * Runs the project tab: a tree of folders, assets and sub-assets, a second tree for search
 * results, and the inspector of the selected node. Both trees share most handlers, and
 * CurrentTreeView tells which one a command acts on. A new selection passes through
 * OnSelectionChanged to FollowSelection, which lets the open inspectors be left before
 * OpenInspector replaces the shown one. File changes enter through AssetUpdated, which marks nodes
 * and sets hierarchyDirty; ReloadProjectHierarchy then builds new nodes and restores expansion,
 * selection and scroll position. While isReloading is set, selection changes come from the code
 * and open no inspector.
 */
#include "LevelEditor/Project/ProjectInspector.h"

#include "Engine/UI/Desktop/ContextMenu.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/FavoritesCacheManager.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Project/ProjectInspectorManager.h"
#include "LevelEditor/Project/ProjectInspectorMenuController.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"
#include "LevelEditor/Workbench/Desktop.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/SceneTree.h"

#include <algorithm>

namespace LevelEditor {

using Hostside::Input;
using Database = PexlarAssetDatabase;
using namespace Norvex;

// Takes off the folders and the last extension only: "Items/Sword.v2.asset" gives "Sword.v2".
static std::string StemOf(const std::string &path) { return std::filesystem::path(path).stem().string(); }
static bool IsHeld(KeyCode left, KeyCode right) { return Input::IsHeld(left) || Input::IsHeld(right); }

// --- Start and end ---

void ProjectInspector::OnCreated() {
    projectTreeView->SetCanDrag(true);
    projectTreeView->ItemBeginDrop.Add(Delegate(this, &ProjectInspector::OnItemBeginDrop));
    projectTreeView->ItemDoubleClick.Add(Delegate(this, &ProjectInspector::OnItemDoubleClick));
    filteredTreeView->ItemDoubleClick.Add(Delegate(this, &ProjectInspector::OnFilteredItemDoubleClick));
    // These handlers serve both trees, so they have to find out which one is meant, through
    // CurrentTreeView or the list of the row.
    for (TreeView *tree : {projectTreeView.Get(), filteredTreeView.Get()}) {
        tree->ItemDataBinding.Add(Delegate(this, &ProjectInspector::OnItemDataBinding));
        tree->ItemExpanding.Add(Delegate(this, &ProjectInspector::OnItemExpanding));
        tree->ItemTryExpandingAll.Add(Delegate(this, &ProjectInspector::OnItemTryExpandingAll));
        tree->ContextClicked.Add(Delegate(this, &ProjectInspector::OnContextClicked));
        tree->ItemSelectionChanged.Add(Delegate(this, &ProjectInspector::OnSelectionChanged));
    }
    findAssetsTextInput->Submitted.Add(Delegate(this, &ProjectInspector::OnFilterFilesStringSubmit));
}

void ProjectInspector::OnStart() {
    if (editorConfig) {
        editorConfig->OnSearchSubRootsSettingsChanged.Add(Delegate(this, &ProjectInspector::PopulateSearchSubRoots));
        TreeNode::FOLDER_ICON() = editorConfig->MainConfig()->folderTypeInfo.icon;
        // Passing true lets this first build create the user's workspace folders, while the later
        // reloads in this class pass false. As with those, nothing happens unless hierarchyDirty
        // is set and the tree is visible.
        ReloadProjectHierarchy(true);
        // The project's keys have a manager of their own, as inspectors clear the key contexts of the tab's manager
        // when they close.
        if (auto *const keys = editorConfig->MainConfig()->uiSettings.baseKeyMapSettings.Get()) {
            PexlarHotKeyManager *const manager = keys->Create(menuButtonContainer.Get());
            // The method is given by name, so it must also be listed in Describe.
            manager->RegisterContextAction("Project", {{.funcName = "HandleHotKey"}, this});
            manager->ActivateContext("Project");
        }
    }
    menuController->SetFilterModeEnable(false);
    PopulateSearchSubRoots();
}

void ProjectInspector::OnDestroyed() {
    // Takes off the delegate added in OnStart. The configuration may live longer than this
    // component, and a later change of its settings would otherwise call into a destroyed object.
    if (editorConfig)
        editorConfig->OnSearchSubRootsSettingsChanged.Remove(Delegate(this, &ProjectInspector::PopulateSearchSubRoots));
}

ProjectInspectorManager *ProjectInspector::Manager() const {
    // The cast gives null if the configuration holds another kind of manager. Callers use the
    // result without a test, so a ProjectInspectorManager must be set before they run.
    return dynamic_cast<ProjectInspectorManager *>(editorConfig->ProjectInspectorMgr.Get());
}

Canvas *ProjectInspector::OwnCanvas() const { return PexlarUtils::TopmostCanvas(GetTransform()); }

void ProjectInspector::Notify(std::string_view message, InfoType logType) const {
    editorConfig->ShowNotifyAutohide(message, 3, NotifySequence::None, logType);
}

// --- Selection ---

TreeView *ProjectInspector::CurrentTreeView() const {
    // The results tree counts as the current one as soon as it is shown. In every other case it is
    // the project tree, even if that is hidden as well.
    return filteredTreeView->IsActiveAndEnabled() ? filteredTreeView.Get() : projectTreeView.Get();
}

ProjectInspector::Node ProjectInspector::selectedNode() const {
    return TreeView::As<TreeNode>(CurrentTreeView()->SelectedItem());
}

std::vector<ProjectInspector::Node> ProjectInspector::SelectedNodes() const {
    std::vector<Node> nodes;
    for (const TreeItem &item : CurrentTreeView()->SelectedItems())
        nodes.push_back(TreeView::As<TreeNode>(item));
    return nodes;
}

// Gives null if the favourites aren't among the roots, for example because their directory is
// inactive or only the workspace is shown.
ProjectInspector::Node ProjectInspector::favoritesNode() const {
    const auto found = std::ranges::find_if(rootNodes, [](const Node &root) { return root->IsFavoritesFolder(); });
    return found == rootNodes.end() ? nullptr : *found;
}

// Walks up from the node and puts each name in front, so the chain reads from the root down. For
// "Sword" in "Items" below the root "Data" it is {"Data", "Items", "Sword"}, and with trimEnd
// {"Data", "Items"}. Nodes with the name INVALID are left out, and a null node gives an empty
// chain.
ProjectInspector::NameChain ProjectInspector::GetSelectionChain(const TreeNode *endNode, bool trimEnd) {
    NameChain chain;
    for (const TreeNode *node = endNode; node; node = node->ParentNode()) {
        if (std::string name = node->NodeName(); name != TreeNode::INVALID && !(trimEnd && node == endNode))
            chain.insert(chain.begin(), std::move(name));
    }
    return chain;
}

// Returns the child with this name or GUID. If a folder and an asset share the name, returns the folder if isOnTheWay
// is true.
static ProjectInspector::Node FindChild(const TreeNode::Nodes &nodes, const std::string &name, bool isGuid,
                                        bool isOnTheWay) {
    ProjectInspector::Node found;
    for (const ProjectInspector::Node &node : nodes) {
        if ((isGuid ? node->ObjectGUID() : node->NodeName()) != name)
            continue;
        // At the end of a chain the first match wins, whatever its kind. On the way there only a
        // folder ends the search at once; another match is kept and used if no folder follows, so
        // that a chain can also lead through an asset to its sub-assets.
        if (!isOnTheWay || node->TreeNodeType() == TreeNode::NodeType::Folder)
            return node;
        found = node;
    }
    return found;
}

// Follows the chain down from the roots, always in the project tree, and expands each node it
// passes. The leafs are then looked up by name below the last node, even if the chain holds GUIDs.
// With the chain {"Data", "Items"} and the leafs {"Sword", "Axe"} both assets are selected and
// "Axe" is scrolled into view. If no leaf is found, the last node itself is selected. An empty
// chain leaves the selection as it is.
void ProjectInspector::SelectTreeViewItem(const NameChain &childChain, const NameChain &leafs, bool isGuid) {
    if (childChain.empty())
        return;
    const AbstractInspectorController *const inspector = GetCurrentInspector();
    // Compares the file name of the open asset with the end of the chain: "Items/Sword.asset"
    // matches a chain that ends in "Sword". Having no inspector, or one without an asset, counts
    // as the same too.
    const bool isSameAsset =
        !inspector || !inspector->assetToEdit || StemOf(inspector->assetPath()) == childChain.back();
    refreshContext = isSameAsset ? RefreshContext::RestoreInspectorState : RefreshContext::Normal;

    Node selected;
    for (const std::string &name : childChain) {
        // Compares addresses and not texts, as a name may occur twice: in {"Items", "Items"} only
        // the second one is the last.
        const bool isLast = &name == &childChain.back();
        const Node next = FindChild(selected ? selected->ChildNodes() : rootNodes, name, isGuid, !isLast);
        // When a step is missing, the walk stops at the deepest node found so far, which is then
        // selected. So a deleted asset leads to its folder. If even the root is missing, nothing
        // is selected.
        if (!next) {
            refreshContext = RefreshContext::Normal;
            break;
        }
        if (selected)
            projectTreeView->Expand(selected);
        selected = next;
    }
    if (!selected)
        return;
    std::vector<TreeItem> items;
    if (selected->TreeNodeType() == TreeNode::NodeType::Folder)
        projectTreeView->Expand(selected);
    for (const std::string &leaf : leafs) {
        if (const Node found = FindChild(selected->ChildNodes(), leaf, false, false))
            items.push_back(found);
    }
    if (items.empty())
        items.push_back(selected);
    projectTreeView->SetSelectedItems(items);
    projectTreeView->ScrollIntoView(items.back());
}

// Builds the chain that SelectTreeViewItem needs to reach this node below an ordinary root, also
// for nodes from the favourites or the search results. With a root at "Game/Data", the file
// "Game/Data/Items/Sword.asset" gives the name of the root, then "Items" and "Sword"; a sub-asset
// adds its own name. The first root that holds the path wins. Without one the chain is empty,
// which SelectTreeViewItem ignores.
ProjectInspector::NameChain ProjectInspector::FindPlaceInProject(const TreeNode &node) const {
    const bool isPart = node.TreeNodeType() == TreeNode::NodeType::SubAsset;
    const std::string path = node.FilePath();
    for (const Node &root : rootNodes) {
        // The slash is added on both sides so that the root "Game/Data" doesn't match
        // "Game/Database/a.asset", but still matches its own path.
        if (root->IsSpecialFolder() || !(path + "/").starts_with(root->RootPath() + "/"))
            continue;
        NameChain chain{root->NodeName()};
        for (const std::string &name : Split(path.substr(root->RootPath().size()), DIRECTORY_DELIMITER)) {
            // The rest of the path begins with the delimiter, so the first part of the split is
            // empty.
            if (!name.empty())
                chain.push_back(name);
        }
        // The chain consists of node names, and those of files have no extension. Folders keep
        // their full name, as it may contain a dot.
        if (node.TreeNodeType() != TreeNode::NodeType::Folder)
            chain.back() = StemOf(path);
        if (isPart)
            chain.push_back(node.NodeName());
        return chain;
    }
    return {};
}

void ProjectInspector::OnSelectionChanged(TreeSelectionChangedArgs &) {
    // Rebuilding a tree or putting a selection back also raises this event. Without the test this
    // would open inspectors, or ask about unsaved changes, though the user selected nothing.
    if (isReloading)
        return;
    ShowSelectedPath();
    if (const Node node = selectedNode()) {
        Manager()->OnChangedSelection(node.get());
        FollowSelection();
    }
}

void ProjectInspector::ShowSelectedPath() {
    // If nothing is selected, as after another search, the path of the open asset is shown.
    const Node selected = selectedNode(), node = selected ? selected : _lastEffectiveNode;
    std::string text = node && !node->IsSpecialFolder() ? node->FilePath() : "";
    // A text that isn't empty proves that there is a node, so node is only followed in that case.
    // Special folders have no path to show and leave the label empty.
    if (TreeNode *const file = text.empty() ? nullptr : node->ParentNode();
        file && node->TreeNodeType() == TreeNode::NodeType::SubAsset) {
        // Must come before the question about the users, which is answered from this cache. The
        // label then reads like "Items/Sword.asset: Blade, used by …".
        file->CacheReferencingAssets();
        const std::string users = file->GetSubAssetReferenceString(node->ObjectToEdit().Get());
        text += ": " + node->NodeName() + (users.empty() ? ", used by nothing in it" : ", used by " + users);
        // The colour of the row depends on the same references, so the row is bound again now that
        // they have been collected anew.
        CurrentTreeView()->DataBindItem(node);
    }
    assetReferencerLabel->SetText(text);
}

// Meant for other windows that follow the selection. There are none, so this has no effect.
void ProjectInspector::ChangeActiveSelection(const TreeNode *selection) {
    if (selection && selection->TreeNodeType() != TreeNode::NodeType::Folder)
        ChangeActiveSelection(selection->ObjectToEdit().Get());
}

// --- Building the tree ---

bool ProjectInspector::EnsureFolderExists(const std::string &folderPath) {
    // An existing folder ends the recursion. If only "A" exists, "A/B/C" first creates "A/B" and
    // then "A/B/C", as a folder can only be created in a parent that is there. A single name
    // without a parent isn't created.
    if (Database::IsValidFolder(folderPath))
        return true;
    const std::filesystem::path path(folderPath);
    if (const std::string parent = path.parent_path().string(); !parent.empty()) {
        EnsureFolderExists(parent);
        Database::CreateFolder(parent, path.filename().string());
    }
    return true;
}

namespace {
// The user's own folder, and the one for assets that are to be checked. The configuration points to them.
struct Workspace {
    RootDirectoryInfo sandbox, staging;
};
// Must outlive the call of GetRootNodes that fills it, as the configuration keeps plain pointers
// to both members. Each rebuild overwrites them in place.
constinit ProcessWide<Workspace> workspace;
}

// Makes new root nodes in the order of the configuration. An ordinary directory gives one node. A
// workspace directory isn't shown itself but gives two, the user's sandbox and the staging folder,
// or none if the user has no name. Directories that are inactive or closed to the user's roles are
// left out.
TreeNode::Nodes ProjectInspector::GetRootNodes(bool ensureWorkspaceDirectoryExists, bool expandFolders) {
    const PexlarConfigMain &settings = *editorConfig->MainConfig();
    const UserSettingsDefinition &user = UserSettingsDefinition::Instance();
    const TreeNode::AssetTypes filters = expandFolders ? settings.GetInspectableAssets() : TreeNode::AssetTypes();
    TreeNode::Nodes roots;
    const auto add = [&](const RootDirectoryInfo &directory) {
        if (directory.directoryName.empty())
            return;
        const Node &root = roots.emplace_back(std::make_shared<TreeNode>(directory.directoryName));
        root->assetFilters = filters;
        root->Icon = directory.folderIcon;
        // Such a root uses its name as its GUID, so that a chain of GUIDs can begin with it.
        // OnClickReferencerLabel relies on this form when it leads to the favourites.
        if (Contains(directory.directoryName, "<"))
            root->GUID = directory.directoryName;
    };
    // Cleared first, as the loop may pass over the workspace: it can be inactive, not available to
    // the user, or without a user name. The pointers then stay null instead of showing the state
    // of an earlier build.
    editorConfig->userSandboxFolder = editorConfig->stagingFolder = nullptr;
    const UserRole roles = settings.GetRoleFlags();
    for (const RootDirectoryInfo &directory : settings.rootDirectories) {
        if (!directory.active || !directory.IsAvailableTo(roles) ||
            (user.onlyShowWorkspaceDir && !directory.isWorkspace))
            continue;
        if (!directory.isWorkspace) {
            add(directory);
            continue;
        }
        if (user.name.empty())
            continue;
        auto &[sandbox, staging] = workspace.Get();
        // For the directory "Data/Work" and the user name "kim" this is "Data/Work", USER_FOLDER
        // and "kim", joined by slashes. The staging folder has no user name in its path and so is
        // the same for all users.
        sandbox.directoryName =
            Join("/", std::vector<std::string>{directory.directoryName, std::string(USER_FOLDER), user.name});
        sandbox.folderIcon = directory.folderIcon;
        staging.directoryName = directory.directoryName + "/" + std::string(FOLDER_STAGING);
        staging.folderIcon = settings.uiSettings.stagingFolderIcon;
        editorConfig->userSandboxFolder = &sandbox;
        editorConfig->stagingFolder = &staging;
        for (const RootDirectoryInfo *own : {&sandbox, &staging}) {
            if (ensureWorkspaceDirectoryExists)
                EnsureFolderExists(own->directoryName);
            add(*own);
        }
    }
    return roots;
}

// --- Reloading the tree ---

// The GUID of the node, or its name if it has none. Names alone aren't enough, as a folder and an asset beside it may
// have the same one.
static std::string KeyOf(const TreeNode &node) {
    const std::string guid = node.ObjectGUID();
    return guid.empty() ? node.NodeName() : guid;
}

// Notes which items below this one are expanded or selected. This asks the tree view, as the nodes may have other
// children by now.
void ProjectInspector::CollectPlaces(const TreeItem &item, const Places::Place &place, Places &places) const {
    // A null item stands for the top level. A child that is neither expanded nor selected is
    // passed over with everything below it, so expansions inside collapsed folders aren't kept. A
    // parent is noted before its children, and the reload relies on this order when it expands
    // them again.
    for (const TreeItem &child : projectTreeView->Children(item)) {
        const bool isExpanded = projectTreeView->IsExpanded(child);
        const bool isSelected = std::ranges::count(projectTreeView->SelectedItems(), child) > 0;
        if (!isExpanded && !isSelected)
            continue;
        Places::Place own = place;
        own.push_back(KeyOf(*TreeView::As<TreeNode>(child)));
        if (isSelected)
            places.selected.push_back(own);
        if (!isExpanded)
            continue;
        places.expanded.push_back(own);
        CollectPlaces(child, own, places);
    }
}

// The whole place has to match, unlike in SelectTreeViewItem, which settles for the deepest node
// found. If one key is gone the result is null, and it is null for an empty place too.
ProjectInspector::Node ProjectInspector::FindPlace(const Places::Place &place) const {
    Node found;
    for (const std::string &key : place) {
        const TreeNode::Nodes &nodes = found ? found->ChildNodes() : rootNodes;
        const auto next = std::ranges::find_if(nodes, [&](const Node &node) { return KeyOf(*node) == key; });
        if (next == nodes.end())
            return nullptr;
        found = *next;
    }
    return found;
}

void ProjectInspector::ReloadProjectHierarchy(bool ensureWorkspaceDirectoryExists) {
    // Returning here leaves hierarchyDirty and the chains untouched, so the work is done by the
    // next call that finds the tree visible.
    if (!projectTreeView->IsActiveAndEnabled() || !hierarchyDirty)
        return;
    // Both requests are taken out of their fields, so that they are carried out once and not again
    // by the next reload.
    const NameChain chain = std::exchange(_chainToSelect, {});
    const NameChain leafs = std::exchange(_chainToSelectLeafs, {});
    // If AssetUpdated is called during the rebuild, it only marks nodes and doesn't start a second
    // reload inside this one.
    Manager()->DisableHierarchyReload();
    isReloading = true;
    Places places;
    // Has to happen before SetItems, as the places are read from the tree view, which still shows
    // the old nodes. They are kept as keys because the rebuild replaces the nodes themselves.
    CollectPlaces(nullptr, {}, places);
    const float scroll = projectTreeView->ScrollPosition();

    prevAssetTemplateTypeLookup.clear();
    rootNodes = GetRootNodes(ensureWorkspaceDirectoryExists, true);
    // Cleared before the tree is filled and not at the end, so that a change reported from here on
    // asks for another reload.
    hierarchyDirty = false;
    projectTreeView->BeginUpdate();
    projectTreeView->SetItems(rootNodes);
    // Parents come first in this list, so a node's parent is open before the node itself is
    // expanded. Places that no longer exist are left out.
    for (const Places::Place &place : places.expanded) {
        if (const Node node = FindPlace(place))
            projectTreeView->Expand(node);
    }
    projectTreeView->EndUpdate();
    std::vector<TreeItem> selected;
    for (const Places::Place &place : places.selected) {
        if (const Node node = FindPlace(place))
            selected.push_back(node);
    }
    projectTreeView->SetSelectedItems(selected);
    // Comes after the expansion, as the old position only fits when the same rows are open again.
    // The selection of a requested chain further down may still scroll elsewhere.
    projectTreeView->SetScrollPosition(scroll);
    // Lowered before the chain is selected. Unlike the restored selection, a requested one is to
    // reach OnSelectionChanged and open its inspector.
    isReloading = false;
    RenewInspector();
    SelectTreeViewItem(chain, leafs);
    // If nothing is selected, selects the node of the open asset, whose file may have come back.
    if (!projectTreeView->SelectedItem())
        SelectFormerNode();
    ShowSelectedPath();
    Manager()->EnableHierarchyReload(false);
}

// Updates the paths of all nodes in the tree view after files have moved, including those in collapsed folders.
static void FollowMoves(const TreeView &tree, const TreeItem &above, const PexlarAssetPostprocessor::Paths &changes) {
    for (const TreeItem &item : tree.Children(above)) {
        TreeView::As<TreeNode>(item)->Follow(changes);
        FollowMoves(tree, item, changes);
    }
}

// Nodes first take over their new paths, then the folders of all changed files are marked, and
// then the search results and the label are renewed. The project tree is rebuilt last, and only if
// the manager allows it; otherwise hierarchyDirty keeps the request for a later reload.
void ProjectInspector::AssetUpdated(const PexlarAssetPostprocessor::Paths &allModifiedAssets, bool favoritesDirty) {
    for (const TreeView *const tree : {projectTreeView.Get(), filteredTreeView.Get()})
        FollowMoves(*tree, nullptr, allModifiedAssets);
    // The node of the open asset is updated separately, as it may no longer be in a tree.
    if (_lastEffectiveNode)
        _lastEffectiveNode->Follow(allModifiedAssets);
    for (const std::vector<std::string> &paths : allModifiedAssets) {
        for (const std::string &path : paths) {
            for (const Node &root : rootNodes) {
                if (root->IsSpecialFolder() || !path.starts_with(root->RootPath() + "/"))
                    continue;
                // With a root at "Game/Data", the path "Game/Data/Items/Sword.asset" gives
                // {"Items", "Sword.asset"}, and without the file name {"Items"}. A file directly
                // in the root leaves an empty list.
                NameChain folders = Split(path.substr(root->RootPath().size() + 1), DIRECTORY_DELIMITER);
                folders.pop_back();
                bool isFound = false;
                // If the folder isn't found in the tree, as with one that was just created, the
                // root is marked in its place.
                TreeNode *const folder = root->FindNode(folders, isFound);
                (isFound ? *folder : *root).IsDirty = true;
                hierarchyDirty = true;
            }
        }
    }
    if (const Node favorites = favoritesNode(); favorites && favoritesDirty)
        favorites->IsDirty = hierarchyDirty = true;
    // Keeps the search results from opening an inspector when their selection changes. The former
    // value is put back instead of false, as this may run in the middle of a reload.
    const bool wasReloading = std::exchange(isReloading, true);
    RenewFound(nullptr);
    isReloading = wasReloading;
    ShowSelectedPath();
    if (!Manager()->HierarchyReloadDisabled)
        ReloadProjectHierarchy(false);
}

// The filters are set on the roots of both trees, just as GetRootNodes sets them on new ones. The
// project tree is also marked for a rebuild, so that its rows follow the new types.
void ProjectInspector::RenewTypes() {
    const TreeNode::AssetTypes types = editorConfig->MainConfig()->GetInspectableAssets();
    for (const TreeNode::Nodes *const roots : {&rootNodes, &foundAssetNodes}) {
        for (const Node &root : *roots)
            root->assetFilters = types;
    }
    SetHierarchyDirty();
}

void ProjectInspector::ReloadFavorites() {
    const Node favorites = favoritesNode();
    if (!favorites)
        return;
    favorites->IsDirty = true;
    // A hidden tree is rebuilt when it is shown again.
    if (!projectTreeView->IsActiveAndEnabled())
        return SetHierarchyDirty();
    // Asked before the row is bound anew. Expanding the node again makes the tree view fetch the
    // children through OnItemExpanding, now that the node is marked dirty.
    const bool isExpanded = projectTreeView->IsExpanded(favorites);
    projectTreeView->DataBindItem(favorites);
    if (isExpanded)
        projectTreeView->Expand(favorites);
}

// --- Tree items and input ---

void ProjectInspector::OnItemDataBinding(TreeItemDataBindingArgs &args) {
    const Node node = TreeView::As<TreeNode>(args.item);
    if (!node)
        return;
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    const TreeNode::NodeType kind = node->TreeNodeType();
    args.row.SetText(args.row.List() == filteredTreeView.Get() ? NameOfFound(*node) : node->NodeName());
    const TreeNode *const file = kind == TreeNode::NodeType::SubAsset ? node->ParentNode() : nullptr;
    // Only a sub-asset can be lost: it is shown in the error colour when nothing in its file
    // refers to it. The answer rests on the references that OnItemExpanding collected when the
    // file was opened.
    const bool isLost = file && !file->IsAssetReferenced(node->ObjectToEdit().Get());
    // The colour is also set when there is nothing to mark, because a row can be bound more than
    // once and would otherwise keep the error colour.
    args.row.SetTextColor(isLost ? std::optional(colors.error) : std::nullopt);
    const PexlarConfigMain::UISettings &settings = editorConfig->MainConfig()->uiSettings;
    if (kind == TreeNode::NodeType::Asset && Database::IsDamaged(node->AssetPath()))
        args.row.SetIcon(settings.warningIcon.Get(), colors.error);
    else
        args.row.SetIcon(node->Icon ? node->Icon.Get() : settings.defaultIcon.Get(),
                         kind == TreeNode::NodeType::Folder ? colors.scrollbarHover : colors.dimText);
    args.hasChildren = node->HasChildren();
    // Both trees take this from the project tree, so its setting also decides for the rows of the
    // search results.
    args.canDrag = projectTreeView->CanDrag();
}

// Search results lie directly below the roots, so their names include the folder.
std::string ProjectInspector::NameOfFound(const TreeNode &node) {
    // With a root at "Game/Data", the file "Game/Data/Items/Sword.asset" is shown as "Sword  –
    // Items", and a file directly in the root only by its name.
    const TreeNode *const above = node.ParentNode();
    const std::string name = node.NodeName(), path = node.AssetPath();
    // A root has nothing above it. The comparison of lengths keeps the start of the substring
    // below, one past the root's path, within the path.
    if (!above || path.size() <= above->RootPath().size())
        return name;
    const std::string folder = std::filesystem::path(path.substr(above->RootPath().size() + 1)).parent_path().string();
    return folder.empty() ? name : name + "  –  " + folder;
}

void ProjectInspector::OnItemExpanding(TreeItemExpandingArgs &args) {
    const Node node = TreeView::As<TreeNode>(args.item);
    // The references must be known before the rows of the sub-assets are bound, as their colour
    // depends on them.
    if (node && node->TreeNodeType() == TreeNode::NodeType::Asset)
        node->CacheReferencingAssets();
    if (node && !node->ChildNodes().empty())
        args.children.assign(node->ChildNodes().begin(), node->ChildNodes().end());
}

void ProjectInspector::OnItemTryExpandingAll(TreeItemTryExpandingArgs &args) {
    args.expandsAll = IsHeld(KeyCode::LeftShift, KeyCode::RightShift);
}

void ProjectInspector::OnItemDoubleClick(const TreeItem &item) {
    if (IsHeld(KeyCode::LeftAlt, KeyCode::RightAlt) && selectedNode())
        ChangeActiveSelection(selectedNode().get());
    else
        projectTreeView->ToggleExpanded(item);
}

void ProjectInspector::OnContextClicked(int, const Vector2 &screen) {
    using Command = void (ProjectInspector::*)();
    const auto item = [this](std::string text, Command command, std::string shortcut = "") {
        return MenuItem{.text = std::move(text), .action = {this, command}, .shortcut = std::move(shortcut)};
    };
    std::vector<MenuItem> items;
    // Commands that change files are offered only in the project tree. HandleHotKey keeps to the
    // same rule, so the two must be changed together.
    if (CurrentTreeView() == projectTreeView) {
        items = {item("New…", &ProjectInspector::OnAddAssetButtonClick, "Ctrl+N"),
                 item("Rename…", &ProjectInspector::OnRenameAssetButtonClick, "F2"),
                 item("Duplicate…", &ProjectInspector::OnDuplicateAssetButtonClick, "Ctrl+D"),
                 item("Delete…", &ProjectInspector::OnDeleteAssetButtonClick, "Del"), MenuItem::Separator()};
    }
    items.push_back({.text = "Favourite", .action = {Manager(), &ProjectInspectorManager::OnToggleFavorites}});
    items.push_back(item("Check", &ProjectInspector::OnVerifyAsset));
    items.push_back(item("Show in folder", &ProjectInspector::OnRevealInFinder));
    ContextMenu::Open(items, *this, screen);
}

// Whether the selected control lies in this part of the page, which then gets the keys.
static bool IsWorkedIn(const Transform &place) {
    const EventSystem *const events = EventSystem::Current();
    const SceneObject *const selected = events ? events->SelectedObject() : nullptr;
    return selected && selected->GetTransform()->IsChildOf(&place);
}

void ProjectInspector::HandleHotKey(const std::string &actionData) {
    auto *const inspector = inspectorContainer->IsActiveAndEnabled() ? GetCurrentInspector() : nullptr;
    // The order of the branches matters. Save, Undo and Redo need a visible inspector; without one
    // they fall through and match nothing below. New and Duplicate come before the test of
    // IsWorkedIn and so also work while a control in the inspector is selected. Rename and Delete
    // come after it, as their keys may then be meant for that control.
    if (actionData == "Find")
        findAssetsTextInput->Activate();
    else if (actionData == "Save all")
        Manager()->OnForceSaveAssets();
    else if (actionData == "Save" && inspector)
        inspector->OnSave();
    else if (actionData == "Undo" && inspector)
        inspector->OnUndo();
    else if (actionData == "Redo" && inspector)
        inspector->OnRedo();
    // All other keys change files, which isn't possible among search results.
    else if (CurrentTreeView() != projectTreeView)
        return;
    else if (actionData == "New")
        OnAddAssetButtonClick();
    else if (actionData == "Duplicate")
        OnDuplicateAssetButtonClick();
    else if (IsWorkedIn(*inspectorContainer))
        return;
    else if (actionData == "Rename")
        OnRenameAssetButtonClick();
    else if (actionData == "Delete")
        OnDeleteAssetButtonClick();
}

void ProjectInspector::OnUpdate() {
    // The keys below are read directly from the input and not through the hot key manager, so this
    // has to make sure that they aren't meant for a text field, a dialog or a popup.
    const bool isBusy = PexlarUtils::HasInputFocus() || DesktopDialog::ModalCount() > 0 || DesktopPopup::IsAnyOpen();
    if (isBusy || !CanvasGroup::AllowInteraction(*this))
        return;
    if (CurrentTreeView() == filteredTreeView && Input::WentDown(KeyCode::Escape))
        return findAssetsTextInput->SetText("");
    // The R key reads the node selected in the project tree anew. An expanded node is expanded
    // again at once to fetch its children; a collapsed one only stays marked as dirty.
    const Node node = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    if (!node || !Input::WentDown(KeyCode('r')))
        return;
    node->IsDirty = true;
    if (projectTreeView->IsExpanded(node))
        projectTreeView->Expand(node);
}

// --- The inspector ---

AbstractInspectorController *ProjectInspector::GetCurrentInspector() const {
    // Destroyed inspectors remain children until the end of the frame, so there may be several for
    // a moment. The newest one is the last.
    const int count = inspectorContainer->ChildCount();
    return count > 0 ? inspectorContainer->Child(count - 1)->GetComponent<AbstractInspectorController>() : nullptr;
}

void ProjectInspector::FollowSelection() {
    const Node node = selectedNode();
    const AbstractInspectorController *const inspector = GetCurrentInspector();
    // The same object can be reached through several nodes, for example in the favourites and in
    // its folder. Its inspector then stays open with its unsaved changes, and only the node to
    // return to is replaced.
    if (inspector && inspector->IsEditing(node->ObjectToEdit().Get())) {
        _lastEffectiveNode = node;
        return;
    }
    // The first callback goes on to the new node, the second returns to the node of the open
    // inspector. The lambda holds the node itself, because the selection may have changed by the
    // time it is called.
    OpenInspectors::Leave(OpenInspectors::All(this), {this, [this, node] { OpenInspector(node); }},
                          {this, &ProjectInspector::SelectFormerNode}, false);
}

// Replaces the shown inspector without asking, so unsaved changes must have been dealt with
// before. A null node is allowed and leads to the placeholder.
void ProjectInspector::OpenInspector(const Node &node) {
    PexlarUtils::DestroyChildren(*inspectorContainer);
    // The old inspector's key contexts are cleared now. When it is destroyed, at the end of the frame, the new one has
    // already activated its own.
    if (PexlarHotKeyManager *const keys = PexlarUtils::GetHotKeyManager(inspectorContainer.Get()))
        keys->ClearAllContexts();
    _lastEffectiveNode = node;
    // While the user was asked about his changes, the search may have found its results anew.
    if (!selectedNode())
        ShowSelectedPath();
    const std::string path = node ? node->FilePath() : "";
    const bool isDamaged = Database::IsDamaged(path);
    // The object of a damaged file isn't requested at all, so that its problems are shown instead.
    const Ref<DataAsset> asset = node && !isDamaged ? node->ObjectToEdit() : nullptr;
    const AbstractInspectorController *const model = asset ? PexlarUtils::FindInspector(*asset) : nullptr;
    // Exactly one of the three parts is visible. A damaged file never has a model and shows its
    // problems, a model shows the inspector, and everything else, such as a node without an
    // inspector for its asset, shows the placeholder.
    placeholder->SetActive(!isDamaged && !model);
    inspectorContainer->Host()->SetActive(model);
    problem->Host()->SetActive(isDamaged);
    if (isDamaged)
        problem->SetText(path + " is damaged. It can be opened again once it is mended:\n\n" +
                         Join("\n", Database::FindProblems(path)));
    if (!model)
        return;
    // The model is only a pattern to copy. The copy gets its place for notices before Initialize,
    // so that this is already known there.
    AbstractInspectorController *const inspector = Instantiate(model, inspectorContainer.Get());
    inspector->noticeMount = assetReferencerLabel->GetTransform()->Parent();
    inspector->Initialize(asset.Get(), editorConfig.Get());
    // When the asset is gone, opens the inspector of the selected node. While the tree isn't up to date, that may still
    // be the asset's own node, so none is opened.
    const auto onGone = [this, inspector] {
        // The user may already have opened another inspector.
        if (GetCurrentInspector() == inspector)
            OpenInspector(hierarchyDirty ? nullptr : selectedNode());
    };
    inspector->OnAssetGone.Add({this, onGone});
}

// Shows the problems of a damaged file instead of its inspector, and opens the inspector again once the file is mended.
// An inspector stays if it has unsaved changes or is at work.
void ProjectInspector::RenewInspector() {
    const AbstractInspectorController *const inspector = GetCurrentInspector();
    const bool isDamaged = inspector && Database::IsDamaged(inspector->assetPath());
    // A damaged file replaces its inspector only while no dialog is open and the inspector agrees.
    // In the other direction, the selected node is tried again whenever its problems are on show;
    // if the file is still damaged, OpenInspector shows them once more.
    if (isDamaged ? DesktopDialog::ModalCount() == 0 && inspector->MayReadAnew()
                  : !inspector && problem->IsActiveAndEnabled())
        OpenInspector(selectedNode());
}

bool ProjectInspector::SaveInspectorData() { return OpenInspectors::Answer("Save"); }
bool ProjectInspector::DontSaveInspectorData() { return OpenInspectors::Answer("Don't save"); }
bool ProjectInspector::CancelSelectionChange() { return OpenInspectors::Answer(DialogSettings::BUTTON_CANCEL); }

void ProjectInspector::SelectFormerNode() {
    const Node former = _lastEffectiveNode;
    if (!former)
        return;
    // The inspector of this node is still open, so selecting the node must neither open it again
    // nor ask about its changes.
    isReloading = true;
    if (CurrentTreeView()->Contains(former)) {
        CurrentTreeView()->SetSelectedItem(former);
    } else {
        // The shown tree lacks this node, as after a new search. Its place in the project's tree is selected instead.
        CurrentTreeView()->SetSelectedItems({});
        // This selects in the project tree, even while the search results are shown. As the
        // selection was cleared before, the shown tree doesn't point to some other asset if the
        // place isn't found.
        SelectTreeViewItem(FindPlaceInProject(*former));
    }
    isReloading = false;
    ShowSelectedPath();
}

void ProjectInspector::OnProjectTabSelect() {
    // Without roots the tree hasn't been built yet. That first build is left to OnStart, which
    // also creates the workspace folders.
    if (!rootNodes.empty())
        ReloadProjectHierarchy(false);
    ShowSelectedPath();
    ChangeActiveSelection(selectedNode().get());
    if (AbstractInspectorController *const inspector = GetCurrentInspector())
        inspector->OnProjectTabSelect();
}

void ProjectInspector::OnProjectTabDeselect() {
    if (AbstractInspectorController *const inspector = GetCurrentInspector())
        inspector->OnProjectTabDeselect();
}

// --- Read-only commands ---

void ProjectInspector::OnClickReferencerLabel() {
    const Node node = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    if (!node || node->IsSpecialFolder())
        return;
    // Clicking the label jumps back and forth between an asset's entry in the favourites and its
    // place in the project. The way to the favourites uses the GUID, and the way back is worked
    // out from the file path. An asset that is in neither case stays selected.
    if (node->IsInFavoritesFolder())
        SelectTreeViewItem(FindPlaceInProject(*node));
    else if (FavoritesCacheManager::Instance().IsFavorite(node->ObjectGUID()))
        SelectTreeViewItem({std::string(TreeNode::FAVORITES_FOLDER), node->ObjectGUID()}, {}, true);
}

void ProjectInspector::OnRevealInFinder() {
    Node node = selectedNode();
    if (!node)
        return Notify("Select node to Reveal in Finder/Explorer");
    OpenInFileBrowser::Open(PexlarUtils::PlaceOf(node->FilePath()).string());
}

void ProjectInspector::OnUserSettingsButtonClick() {
    // With Ctrl held, the names of the top items of the shown tree are copied, one per line,
    // instead of opening the dialog.
    if (!IsHeld(KeyCode::LeftControl, KeyCode::RightControl)) {
        ShowUserSettingsDialog();
        return;
    }
    std::vector<std::string> names;
    for (const TreeItem &item : CurrentTreeView()->Children())
        names.push_back(TreeView::As<TreeNode>(item)->NodeName());
    Device::SetClipboard(Join("\n", names));
    Notify("Node names copied into clipboard");
}

DialogUserSettings *ProjectInspector::ShowUserSettingsDialog(const AssetTypeInfo *releaseNotesAssetTypeOverride) {
    const Node selected = selectedNode();
    // The given type goes before that of the selected node. With neither of them the dialog
    // receives null.
    const AssetTypeInfo *const ofSelected = selected ? selected->GetAssetTypeInfo() : nullptr;
    return DialogUserSettings::Open(OwnCanvas(),
                                    releaseNotesAssetTypeOverride ? releaseNotesAssetTypeOverride : ofSelected);
}

void ProjectInspector::SetProjectTreeViewFocus() { projectTreeView->Focus(); }

void ProjectInspector::SetMainMenuButtonsInteractive(bool interactive) {
    for (Button *button : menuButtonContainer->GetComponentsInChildren<Button>(true))
        button->SetInteractable(interactive);
}

// Makes the fields and methods known by name. OnStart registers "HandleHotKey" as a text, so
// renaming that method or dropping it from this list would not be noticed by the compiler there,
// but the keys would stop working.
void ProjectInspector::Describe(TypeDescription<ProjectInspector> type) {
    using Self = ProjectInspector;
    type.Base<Component>()
        .Fields<&Self::projectTreeView, &Self::filteredTreeView, &Self::assetReferencerLabel, &Self::directoryLabel,
                &Self::inspectorContainer, &Self::findAssetsTextInput, &Self::menuButtonContainer,
                &Self::menuController, &Self::placeholder, &Self::problem>()
        .Methods<&Self::OnClickReferencerLabel, &Self::OnRevealInFinder, &Self::OnUserSettingsButtonClick,
                 &Self::OnAddAssetButtonClick, &Self::OnRenameAssetButtonClick, &Self::OnDuplicateAssetButtonClick,
                 &Self::OnDeleteAssetButtonClick, &Self::OnVerifyAsset, &Self::HandleHotKey,
                 &Self::OnFilterFilesStringChange, &Self::OnCopySearchResults>();
}
DESCRIBED_TYPE(ProjectInspector, "LevelEditor.ProjectInspector")

}
