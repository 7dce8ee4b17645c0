// The commands of ProjectInspector that delete, move and save files.

#include "Foundation/Format.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetOperations.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Project/ProjectInspectorManager.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor {

using namespace Norvex;
using Database = PexlarAssetDatabase;
using NodeType = TreeNode::NodeType;

// Asks a question with two buttons: one that calls the action, and "Cancel".
DesktopDialog *ProjectInspector::Ask(std::string title, std::string message, Sprite *icon, std::string_view button,
                                     Delegate<bool()> action, const SceneObject *dialogTemplate) const {
    // The button texts also serve as keys: the focus and the keyboard mapping find their button by
    // the same string. Return triggers the action, and Escape the button without one.
    const std::string yes(button), cancel(DialogSettings::BUTTON_CANCEL);
    DialogSettings settings;
    settings.title = std::move(title);
    settings.message = std::move(message);
    settings.canvas = OwnCanvas();
    settings.icon = icon;
    settings.focusButton = yes;
    settings.actions = {{yes, std::move(action)}, {cancel, {}}};
    settings.keyboardButtonNameMapping = {{KeyCode::Return, yes}, {KeyCode::Escape, cancel}};
    return PexlarUtils::ShowDialog(settings, dialogTemplate);
}

// Returns true, after telling the user where, if an inspector has unsaved changes to the file that
// the node is part of, or that is to get a new part. Whole files and folders give false unless
// isGettingPart is set; DuplicateSaved and DeleteNodes deal with their changes themselves.
bool ProjectInspector::TellUnsaved(const TreeNode &node, bool isGettingPart) const {
    const bool isMeant = isGettingPart || node.TreeNodeType() == NodeType::SubAsset;
    const AbstractInspectorController *const changing = isMeant ? OpenInspectors::Changing(node.FilePath()) : nullptr;
    if (changing)
        Notify(OpenInspectors::PlaceOf(*changing));
    return changing;
}

// --- Deleting ---

// Lists the names below the title, one in each line. A long list is cut short.
static std::string ListOf(const std::string &title, const std::vector<std::string> &names) {
    constexpr size_t shown = 10;
    if (names.empty())
        return "";
    std::string list = title.empty() ? "" : "\n\n" + title;
    for (size_t i = 0; i < std::min(shown, names.size()); ++i)
        list += "\n" + names[i];
    // With 12 names, the first 10 are listed and followed by "and 2 more".
    return names.size() <= shown ? list : list + Format("\nand {0} more", names.size() - shown);
}

// Whether a tool is at work with one of the nodes, and would be interrupted or lose its results. If so, the user is
// told.
static bool IsAtWorkWith(const std::vector<ProjectInspector::Node> &nodes) {
    return std::ranges::any_of(OpenInspectors::All(), [&](const Ref<AbstractInspectorController> &inspector) {
        // A sub-asset is concerned if the inspector edits that very object, a file or folder if
        // the edited path lies at or below it. As both paths get a "/", "A/B" matches "A/B" and
        // "A/B/c" but not "A/Bc".
        const bool isMeant = std::ranges::any_of(nodes, [&](const ProjectInspector::Node &node) {
            return node->TreeNodeType() == NodeType::SubAsset
                       ? inspector->IsEditing(node->ObjectToEdit().Get())
                       : (inspector->assetPath() + "/").starts_with(node->FilePath() + "/");
        });
        // TellWork is asked just for inspectors that are concerned, and the search ends at the
        // first that is at work, so one message is shown.
        return isMeant && OpenInspectors::TellWork(*inspector, false);
    });
}

void ProjectInspector::OnDeleteAssetButtonClick() {
    // Counts the delimiters: "A/B" has depth 1 and "A/B/c" has depth 2. A sub-asset counts as 0,
    // however deep its file lies.
    const auto depthOf = [](const TreeNode &node) {
        return node.TreeNodeType() == NodeType::SubAsset ? 0 : std::ranges::count(node.FilePath(), DIRECTORY_DELIMITER);
    };
    std::vector<Node> nodes = SelectedNodes();
    // Nodes that can't be deleted are dropped before the depth is taken, so that the first
    // remaining node, which sets the depth, is one that can be.
    std::erase_if(nodes, [](const Node &node) {
        return node->IsRootNode() || node->TreeNodeType() == NodeType::Invalid ||
               !node->IsCapable(AssetEditCapability::Delete);
    });
    // Only nodes at the same depth as the first one are deleted, as deeper ones may disappear with their folder.
    if (!nodes.empty())
        std::erase_if(nodes,
                      [&, depth = depthOf(*nodes.front())](const Node &node) { return depthOf(*node) != depth; });
    if (nodes.empty())
        return Notify("Please select valid assets/folders to delete");
    if (IsAtWorkWith(nodes) || std::ranges::any_of(nodes, [&](const Node &node) { return TellUnsaved(*node); }))
        return;

    // The set lists a file once, even if it refers to several of the nodes.
    std::set<std::string> references;
    std::vector<std::string> names;
    for (const Node &node : nodes) {
        names.push_back(node->NodeName());
        const bool isPart = node->TreeNodeType() == NodeType::SubAsset;
        for (const std::string &user : isPart ? Database::GetReferencingPaths(*node->ObjectToEdit())
                                              : Database::GetReferencingPaths(node->FilePath()))
            references.insert(user);
        if (!isPart)
            continue;
        // A part can also be used by other parts of its own file. These uses are listed as the
        // path of the file followed by the users.
        TreeNode *const file = node->ParentNode();
        file->CacheReferencingAssets();
        const std::string users = file->GetSubAssetReferenceString(node->ObjectToEdit().Get());
        if (!users.empty())
            references.insert(file->FilePath() + ": " + users);
    }
    const std::string message = Format("Do you want to delete {0} item(s)?", nodes.size()) + ListOf("", names) +
                                ListOf("Still referred to by:", {references.begin(), references.end()});
    // The references are shown as a warning and don't prevent the deletion. The action holds its
    // own copy of the nodes, so a changed selection has no effect on it.
    Ask("Delete?", message, editorConfig->MainConfig()->uiSettings.skullIcon.Get(), DialogSettings::BUTTON_DELETE,
        {this, [this, nodes] {
             DeleteNodes(nodes);
             return true;
         }});
}

// Deletes the nodes and then brings the rest in line: inspectors of vanished files, hooks, saved
// files and the database. What the later steps need to know about a part is read before it is
// deleted.
void ProjectInspector::DeleteNodes(const std::vector<Node> &nodes) {
    const PexlarConfigMain &settings = *editorConfig->MainConfig();
    Ref<DataAsset> owner;
    std::vector<PexlarFuncRPC> postProcessors;
    AbstractInspectorController *const inspector = GetCurrentInspector();
    // Remembered now, so that an inspector whose asset vanishes through this deletion can be told
    // from one whose asset was already gone.
    const bool wasThere = inspector && inspector->IsThere();
    bool isInTrash = false;
    Database::StartAssetEditing();
    for (const Node &node : nodes) {
        if (node->TreeNodeType() == NodeType::SubAsset) {
            // The file has to be found while the part still belongs to it. The hooks below receive
            // it in place of the deleted part.
            if (!owner)
                owner = Database::GetMainAsset(node->ObjectToEdit().Get());
            if (const AssetTypeInfo *const type = settings.GetAssetTypeInfo(node->ObjectToEdit().Get())) {
                // Equal hooks are collected once. Deleting three parts of one type calls
                // addDeletePostProcessor a single time at the end, but preDeletePostProcessor
                // three times, before each part is deleted.
                if (type->addDeletePostProcessor.IsValid() &&
                    std::ranges::count(postProcessors, type->addDeletePostProcessor) == 0)
                    postProcessors.push_back(type->addDeletePostProcessor);
                if (type->preDeletePostProcessor.IsValid())
                    type->preDeletePostProcessor.ExecuteStatic({ToValue(node->ObjectToEdit().Get())});
            }
        }
        const bool isPart = node->TreeNodeType() == NodeType::SubAsset;
        // A failure is shown and the remaining nodes are still processed. Just a deleted file or
        // folder, not a part, leads to the message about the trash.
        if (const PexlarError result = PexlarUtils::DeleteAsset(*node); !result.NoError())
            result.ShowNotification(*editorConfig);
        else
            isInTrash = isInTrash || !isPart;
    }
    // The open asset was there before and is gone now, so it was among what was deleted.
    if (wasThere && !inspector->IsThere()) {
        // Unsaved changes in the deleted file are dropped, but not those in other files.
        for (const Ref<AbstractInspectorController> &each : OpenInspectors::Editing(*inspector->FileOfAsset()))
            each->ResetUndoRedo(true);
        // The inspector stays open as long as one of these still has unsaved changes, since
        // closing it could lose them.
        if (std::ranges::none_of(OpenInspectors::All(inspector), [](const auto &each) { return each->Dirty(); }))
            OpenInspector(nullptr);
    }
    // The list holds hooks of sub-assets alone, so the owner was looked up whenever there is one
    // to call. They run before SaveAssets, so that what they change in the file is saved with it.
    for (const PexlarFuncRPC &postProcessor : postProcessors)
        postProcessor.ExecuteStatic({ToValue(owner.Get()), false});
    ShowProblems(Database::SaveAssets());
    Database::StopAssetEditing();
    if (isInTrash)
        editorConfig->ShowNotifyAutohide("What was deleted lies in " + AssetStore::Current().LastTrash().string(), 8);
    Database::Refresh();
}

void ProjectInspector::ShowProblems(const std::vector<std::string> &problems) const {
    for (const std::string &problem : problems)
        Notify(problem, InfoType::Error);
}

// --- Dragging ---

void ProjectInspector::OnItemBeginDrop(TreeItemDropArgs &args) {
    // The tree view moves nothing itself. It is rebuilt after the files have been moved.
    args.cancel = true;
    const Node at = TreeView::As<TreeNode>(args.dropTarget);
    // Dropping onto a node makes that node the target, and dropping beside one makes its parent
    // the target. The target is null if there is no node or if the neighbour has no parent.
    TreeNode *const target = !at || args.action == TreeDropAction::None    ? nullptr
                             : args.action == TreeDropAction::SetLastChild ? at.get()
                                                                           : at->ParentNode();
    if (!target)
        return Notify("Null drop target", InfoType::Warning);
    if (target->TreeNodeType() != NodeType::Folder)
        return Notify("Drop target must be a folder or root node", InfoType::Warning);

    Moves moves;
    std::string lastFolder;
    for (const TreeItem &item : args.dragItems) {
        const Node node = TreeView::As<TreeNode>(item);
        if (!node || node->TreeNodeType() == NodeType::SubAsset || node->IsRootNode())
            continue;
        const std::string path = node->FilePath();
        // For favorites the pair holds a GUID and an empty path, and for a folder the old and the
        // new path. AddFavorites reads just the first of the two.
        if (target->IsFavoritesFolder()) {
            moves.emplace_back(node->ObjectGUID(), "");
            continue;
        }
        // Dropping "A/x.asset" on the folder "B" gives "B/x.asset". If the result equals the old
        // path, the item is already there and is skipped.
        const std::string newPath = target->RootPath() + "/" + std::filesystem::path(path).filename().string();
        // An item in a folder that is also moved goes along with the folder.
        const bool isInLastFolder = !lastFolder.empty() && path.starts_with(lastFolder + "/");
        if (newPath == path || isInLastFolder)
            continue;
        moves.emplace_back(path, newPath);
        // This relies on a folder coming before its content among the dragged items. After "A/P"
        // has been added, "A/P/x" starts with "A/P/" and is skipped, as it would no longer be at
        // its old path.
        lastFolder = node->TreeNodeType() == NodeType::Folder ? path : "";
    }
    if (moves.empty())
        return Notify("No valid items to move", InfoType::Warning);
    const std::string message = Format(target->IsFavoritesFolder() ? "Do you want to {0} {1} item(s) to favorites?"
                                                                   : "Do you want to {0} {1} item(s)?",
                                       DialogSettings::BUTTON_MOVE, moves.size());
    // The target is a plain pointer into the tree, which may be rebuilt while the dialog is open.
    // The action therefore gets the chain and the flag as copies.
    const NameChain chain = GetSelectionChain(target);
    const bool isFavorites = target->IsFavoritesFolder();
    Ask("Move?", message, editorConfig->MainConfig()->uiSettings.warningIcon.Get(), DialogSettings::BUTTON_MOVE,
        {this, [this, moves, chain, isFavorites] {
             if (isFavorites)
                 AddFavorites(moves);
             else
                 MoveAssets(moves, chain);
             return true;
         }});
}

void ProjectInspector::AddFavorites(const Moves &moves) {
    std::vector<std::string> guids;
    std::ranges::transform(moves, std::back_inserter(guids), &Moves::value_type::first);
    Manager()->ModifyFavorites(guids, true);
}

void ProjectInspector::MoveAssets(const Moves &moves, const NameChain &target) {
    Database::StartAssetEditing();
    NameChain moved;
    for (const auto &[path, newPath] : moves) {
        // MoveAsset returns a description of the problem, or an empty text on success. One failed
        // move doesn't stop the others, and just the moved items are selected later.
        if (const std::string problem = Database::MoveAsset(path, newPath); problem.empty())
            moved.push_back(std::filesystem::path(newPath).stem().string());
        else
            Notify(problem, InfoType::Error);
    }
    // The selection is stored before the database is refreshed, so that it is ready when the tree
    // reloads: the chain leads to the target folder, the leaves name the items in it. If nothing
    // was moved, an earlier selection request is kept.
    if (!moved.empty()) {
        _chainToSelect = target;
        _chainToSelectLeafs = moved;
    }
    // Editing ends before the files are saved and the database is refreshed, so both work with the
    // completed moves.
    Database::StopAssetEditing();
    ShowProblems(Database::SaveAssets());
    Database::Refresh();
}

// --- Saving ---

bool ProjectInspector::HasUnsavedChanges() const {
    const AbstractInspectorController *const inspector = GetCurrentInspector();
    return inspector && inspector->Dirty();
}

// Leaves the saving to the current inspector if there is one. Without an inspector, it runs the
// hooks for the selected node instead, and just this case returns true.
bool ProjectInspector::ForceSaveAssets() {
    AbstractInspectorController *const inspector = GetCurrentInspector();
    if (inspector)
        inspector->OnSave();
    const Node node = selectedNode();
    if (inspector || !node)
        return false;
    const PexlarConfigMain::RPCs &hooks = editorConfig->MainConfig()->rpcDefs;
    // The hook before saving runs ahead of the one for the search label. One without a name is
    // skipped, and a failure is shown without holding up the next.
    for (const PexlarFuncRPC &hook : {hooks.assetPreSaveRPC, hooks.setAssetSearchLabelRPC}) {
        if (!hook.IsValid())
            continue;
        if (const PexlarError result = hook.ExecuteStatic({ToValue(node->ObjectToEdit().Get())}); !result.NoError())
            result.ShowNotification(*editorConfig);
    }
    return true;
}

}
