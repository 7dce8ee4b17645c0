// The search of ProjectInspector.

#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarSearchUtil.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Project/ProjectInspectorMenuController.h"

#include <algorithm>

namespace LevelEditor {

using Hostside::Input;
using namespace Norvex;
using Database = PexlarAssetDatabase;

// --- Folders that group the results ---

static void AddLines(const TextAsset &text, std::vector<std::string> &lines) {
    // Trimming matters because AddFound compares these lines as path prefixes, where a trailing
    // blank would keep a folder from matching. Blank lines are dropped.
    for (std::string &line : Split(text.Text(), '\n')) {
        if (!Trim(line).empty())
            lines.emplace_back(Trim(line));
    }
}

// Rebuilds the list from scratch: the lines of the main configuration's file first, then those of
// the user's own file. AddFound takes the first entry that fits, so where entries lie within one
// another, the configured ones win.
void ProjectInspector::PopulateSearchSubRoots() {
    searchSubRoots.clear();
    if (const TextAsset *const usual = editorConfig ? editorConfig->MainConfig()->defaultSearchSubRoots.Get() : nullptr)
        AddLines(*usual, searchSubRoots);
    if (const TextAsset *const own = GetCustomSearchSubRoots())
        AddLines(*own, searchSubRoots);
}

// Returns null if there is no such file. The user is told if the sandbox or the file is missing,
// but not if the setting is merely empty.
TextAsset *ProjectInspector::GetCustomSearchSubRoots() const {
    const std::string &file = UserSettingsDefinition::Instance().customSearchSubRoots;
    if (file.empty() || !editorConfig)
        return nullptr;
    const std::optional<std::string> path = PexlarUtils::CombineUserSandboxPath(file);
    if (!path) {
        Notify("Please create user sandbox in User Settings Dialog");
        return nullptr;
    }
    TextAsset *const text = Database::LoadAssetAtPath<TextAsset>(*path).Get();
    if (!text)
        Notify("Can't find subRoots file; path is relative to user sandbox");
    return text;
}

// --- Search field ---

void ProjectInspector::OnFilterFilesStringChange(const std::string &filterStr) {
    const bool isSearching = !filterStr.empty();
    // Taken before the trees are switched, as this node decides below what gets selected in the
    // project's tree.
    const Node found = TreeView::As<TreeNode>(filteredTreeView->SelectedItem());
    // The parents of the two trees are switched in opposite directions, so that one tree is shown
    // at a time.
    projectTreeView->GetTransform()->Parent()->Host()->SetActive(!isSearching);
    filteredTreeView->GetTransform()->Parent()->Host()->SetActive(isSearching);
    menuController->SetFilterModeEnable(isSearching);
    ShowAnswer("");
    // A pending search for an earlier text is cancelled.
    search.Stop();
    if (isSearching) {
        // If "ab" becomes "abc" before searchDelay has passed, only "abc" is searched for. The
        // text is handed over as an argument, since the routine goes on after this call has
        // returned.
        search = StartRoutine(WaitAndExecute(
            searchDelay, [this](const std::string &text) { OnFilterFilesStringSubmit(text); }, filterStr));
        return;
    }
    ReloadProjectHierarchy(false);
    // Selects in the project's tree what was selected among the results, or else the asset that is still open.
    const Node shown = found ? found : _lastEffectiveNode;
    // The results have node objects of their own, so the nodes are compared by path and name
    // instead of by pointer.
    const Node selected = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    const bool isSelected =
        shown && selected && selected->FilePath() == shown->FilePath() && selected->NodeName() == shown->NodeName();
    if (shown && !isSelected)
        SelectTreeViewItem(FindPlaceInProject(*shown));
}

// With Command held, a double click empties the search field, and an empty text is what
// OnFilterFilesStringChange takes as the end of a search. Otherwise it opens or closes the item.
void ProjectInspector::OnFilteredItemDoubleClick(const TreeItem &item) {
    if (Input::IsHeld(KeyCode::LeftCommand) || Input::IsHeld(KeyCode::RightCommand))
        findAssetsTextInput->SetText("");
    else
        filteredTreeView->ToggleExpanded(item);
}

// --- The results ---

void ProjectInspector::ShowAnswer(const std::string &answer) const {
    // An empty answer hides the label.
    directoryLabel->SetText(answer);
    directoryLabel->Host()->SetActive(!answer.empty());
}

// Builds the result tree: takes the tab's root nodes, lets AddFound hang the found assets below
// them, drops the roots that got nothing, and sorts the rest.
void ProjectInspector::OnFilterFilesStringSubmit(const std::string &filterStr) {
    // If the search is submitted before the delay has run out, the waiting routine would repeat
    // it.
    search.Stop();
    const PexlarSearchUtil::Assets guids = PexlarSearchUtil::FindAssets(filterStr);
    // FindAssets may return no list at all. Then there are no roots either, and the loop below has
    // nothing to do.
    foundAssetNodes = guids ? GetRootNodes(false, false) : TreeNode::Nodes();
    // The children of the roots come from AddFound, so the roots themselves are not marked dirty.
    // Found folders are marked there instead.
    for (const Node &root : foundAssetNodes)
        root->IsDirty = false;
    std::set<std::string> groups;
    for (const std::string &guid : guids.value_or(std::vector<std::string>()))
        AddFound(guid, groups);
    std::erase_if(foundAssetNodes, [](const Node &root) { return root->ChildNodesRaw().empty(); });
    // Assets in folders that this tab doesn't show don't count as found.
    const bool hasFound = !foundAssetNodes.empty();
    // Texts of less than three bytes get no message: "ab" without results leaves the label hidden,
    // while "abc" shows that nothing was found.
    ShowAnswer(hasFound || filterStr.size() < 3 ? "" : "Nothing found for \"" + filterStr + "\"");
    if (!hasFound)
        return filteredTreeView->Clear();
    const TreeNode::AssetTypes types = editorConfig->MainConfig()->GetInspectableAssets();
    for (const Node &root : foundAssetNodes) {
        root->SortChildren([&](const TreeNode &a, const TreeNode &b) { return IsFoundBefore(a, b, groups); });
        // With empty assetFilters, a found folder or file would show nothing when it is expanded.
        root->assetFilters = types;
    }
    filteredTreeView->BeginUpdate();
    filteredTreeView->SetItems(foundAssetNodes);
    for (const Node &root : foundAssetNodes)
        filteredTreeView->Expand(root);
    filteredTreeView->EndUpdate();
    filteredTreeView->SetScrollPosition(0);
}

// Hangs one found asset below the root that contains it, and there below a grouping folder if one
// fits. Assets outside all roots are left out.
void ProjectInspector::AddFound(const std::string &guid, std::set<std::string> &groups) {
    const std::string path = Database::GUIDToAssetPath(guid);
    // The added slashes make whole folder names count: "Assets/Levels/a" is below "Assets/Levels",
    // but not below "Assets/Level". A folder also counts as below itself.
    const auto isBelow = [](const std::string &where, const std::string &folder) {
        return (where + "/").starts_with(folder + "/");
    };
    // A root that is itself found isn't listed below itself.
    const auto root = std::ranges::find_if(
        foundAssetNodes, [&](const Node &each) { return path != each->RootPath() && isBelow(path, each->RootPath()); });
    if (root == foundAssetNodes.end())
        return;
    const PexlarConfigMain &settings = *editorConfig->MainConfig();
    const std::string directory = std::filesystem::path(path).parent_path().string();
    // The group has to contain the asset's directory and lie within the root. As the directory is
    // tested and not the path, a found folder that is itself a group isn't put into itself.
    const auto group = std::ranges::find_if(searchSubRoots, [&](const std::string &each) {
        return isBelow(directory, each) && isBelow(each, (*root)->RootPath());
    });
    TreeNode *parent = root->get();
    if (group != searchSubRoots.end()) {
        // Passes the part behind the root: with the root "Assets/Data" and the group
        // "Assets/Data/Levels", this is "/Levels".
        parent = parent->EnsureBranchExists(group->substr((*root)->RootPath().size()));
        groups.insert(*group);
    }
    if (Database::IsValidFolder(path)) {
        const Node folder = std::make_shared<TreeNode>(path, parent);
        folder->Icon = settings.folderTypeInfo.icon;
        folder->IsDirty = true;
        parent->AddChild(folder);
        return;
    }
    const Node asset = std::make_shared<TreeNode>("", parent);
    asset->GUID = guid;
    const Type *type = Database::GetMainAssetTypeFromGUID(guid);
    // Goes from the asset's type up through its base types until one has an icon, so the most
    // specific type wins. If none has one, the icon stays empty.
    for (; type && !asset->Icon; type = type->BaseType()) {
        if (const AssetTypeInfo *const info = settings.GetAssetTypeInfo(type->FullName()))
            asset->Icon = info->icon;
    }
    asset->ListParts();
    parent->AddChild(asset);
}

// Puts folders before files, and grouping folders before found ones, since false sorts before
// true. Folders of the same kind go by path.
bool ProjectInspector::IsFoundBefore(const TreeNode &a, const TreeNode &b, const std::set<std::string> &groups) {
    const bool isFolder = a.TreeNodeType() == TreeNode::NodeType::Folder;
    if (isFolder != (b.TreeNodeType() == TreeNode::NodeType::Folder))
        return isFolder;
    if (isFolder)
        return std::pair(!groups.contains(a.RootPath()), a.RootPath()) <
               std::pair(!groups.contains(b.RootPath()), b.RootPath());
    const std::string first = a.AssetPath(), second = b.AssetPath();
    // Shorter paths come first, and the alphabet decides among equal lengths: "A/b.json" stands
    // before "A/aa.json".
    return std::pair(first.size(), first) < std::pair(second.size(), second);
}

// Brings the rows below this one up to date, level by level. Files that no longer have a path are
// removed. RenewParts comes before the descent, so that the recursion meets the parts as they are
// now.
void ProjectInspector::RenewFound(const TreeItem &above) {
    for (const TreeItem &item : filteredTreeView->Children(above)) {
        const Node node = TreeView::As<TreeNode>(item);
        if (node->TreeNodeType() == TreeNode::NodeType::Asset && node->AssetPath().empty()) {
            filteredTreeView->RemoveItem(item);
            continue;
        }
        RenewParts(item);
        filteredTreeView->DataBindItem(item);
        RenewFound(item);
    }
}

// Updates what is shown below a found file: the assets in it, of which some may have been renamed or deleted.
void ProjectInspector::RenewParts(const TreeItem &file) {
    const Node node = TreeView::As<TreeNode>(file);
    const auto isGone = [](const Node &part) { return part->TreeNodeType() == TreeNode::NodeType::Invalid; };
    if (std::ranges::none_of(node->ChildNodesRaw(), isGone))
        return;
    // A collapsed file is only marked here. One that is open is expanded again at once.
    node->IsDirty = true;
    if (!filteredTreeView->IsExpanded(file))
        return;
    filteredTreeView->Expand(file);
    const AbstractInspectorController *const inspector = GetCurrentInspector();
    // Reloading can replace the part that was selected, so the row of the object being edited is
    // looked up and selected again.
    for (const TreeItem &part : filteredTreeView->Children(file)) {
        if (inspector && inspector->IsEditing(TreeView::As<TreeNode>(part)->ObjectToEdit().Get()))
            filteredTreeView->SetSelectedItem(part);
    }
}

// Writes a line of folder, name and path, separated by tabs: "A/B/012.json" gives "A/B", "012" and
// "A/B/012.json". Nodes without a path add no line, but their children are still visited.
static void WriteResults(const TreeNode &node, std::string &text) {
    if (const std::filesystem::path path = node.AssetPath(); !path.empty())
        text += path.parent_path().string() + "\t" + path.stem().string() + "\t" + path.string() + "\n";
    for (const auto &child : node.ChildNodesRaw())
        WriteResults(*child, text);
}

void ProjectInspector::OnCopySearchResults() {
    std::vector<Node> nodes;
    for (const TreeItem &item : filteredTreeView->SelectedItems())
        nodes.push_back(TreeView::As<TreeNode>(item));
    std::string text;
    // Without a selection, all results are copied.
    for (const Node &node : nodes.empty() ? foundAssetNodes : nodes)
        WriteResults(*node, text);
    Device::SetClipboard(text);
    Notify("Node names copied into clipboard");
}

}
