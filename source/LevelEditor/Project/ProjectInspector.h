#pragma once

#include "Engine/UI/Desktop/TreeView.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Files/TreeNode.h"

#include <map>
#include <optional>

namespace Hostside {
class TextField;
}

namespace Norvex {
class DesktopDialog;
class DialogInputHelper;
struct IconListItem;
}

namespace LevelEditor {

class AbstractInspectorController;
class DialogUserSettings;
class ProjectInspectorManager;
class ProjectInspectorMenuController;

// The content of one tab of the workbench: the project's tree with a search above it, and beside it the inspector of
// the selected asset.
//
// Trees are rebuilt after each change of the project. Nodes that were selected or expanded are then found again by the
// names or GUIDs on the way down to them.
class ProjectInspector final : public Component {
public:
    // Whether an inspector starts afresh with the next selection, or keeps its state.
    enum class RefreshContext : int32_t { Normal = 0, RestoreInspectorState = 1 };
    // The names of nodes, from a root down.
    using NameChain = std::vector<std::string>;
    using Node = std::shared_ptr<TreeNode>;

    static constexpr char DIRECTORY_DELIMITER = '/';
    static constexpr char DIRECTORY_DELIMITER_WIN = '\\';
    // The placeholder in default names for what the user has to type.
    static constexpr std::string_view TEXT_SELECT_IDENTIFIER = "XXXX";
    static constexpr std::string_view USER_FOLDER = "Users";
    static constexpr std::string_view FOLDER_STAGING = "Staging";
    // Seconds without typing until the search begins by itself.
    static constexpr float searchDelay = 0.2f;

    // --- The tree ---

    Norvex::TreeView *ProjectTreeView() const { return projectTreeView.Get(); }
    // The tree of the search results while they are shown, else that of the project.
    Norvex::TreeView *CurrentTreeView() const;
    Node selectedNode() const;
    std::vector<Node> SelectedNodes() const;
    Node favoritesNode() const;
    const TreeNode::Nodes &RootNodes() const { return rootNodes; }
    // Whether the tree has to be rebuilt.
    bool HierarchyDirty() const { return hierarchyDirty; }
    void SetHierarchyDirty() { hierarchyDirty = true; }

    // Rebuilds the tree if it is dirty and visible.
    void ReloadProjectHierarchy(bool ensureWorkspaceDirectoryExists = false);
    TreeNode::Nodes GetRootNodes(bool ensureWorkspaceDirectoryExists, bool expandFolders);
    bool EnsureFolderExists(const std::string &folderPath);
    void AssetUpdated(const PexlarAssetPostprocessor::Paths &allModifiedAssets, bool favoritesDirty);
    // Called when the configuration lists other types of assets than before.
    void RenewTypes();
    void ReloadFavorites();

    static NameChain GetSelectionChain(const TreeNode *endNode, bool trimEnd = false);
    // Selects the last node of the chain that exists. If leafs names children of that node, they are selected instead.
    void SelectTreeViewItem(const NameChain &childChain, const NameChain &leafs = {}, bool isGuid = false);
    void ChangeActiveSelection(const TreeNode *selection);
    void ChangeActiveSelection(const DataAsset *) {}

    // --- The inspector ---

    AbstractInspectorController *GetCurrentInspector() const;
    // These answer the question about unsaved changes, if it is open.
    bool SaveInspectorData();
    bool DontSaveInspectorData();
    bool CancelSelectionChange();
    void OnProjectTabSelect();
    void OnProjectTabDeselect();

    // --- Commands ---

    // A click on the label leads from a favourite to its place in the project, or back.
    void OnClickReferencerLabel();
    void OnRevealInFinder();
    // Opens the user's settings. While Control is held, the names of the tree's first items are copied to the clipboard
    // instead.
    void OnUserSettingsButtonClick();
    DialogUserSettings *ShowUserSettingsDialog(const AssetTypeInfo *releaseNotesAssetTypeOverride = nullptr);
    void SetProjectTreeViewFocus();
    void SetMainMenuButtonsInteractive(bool interactive);

    void OnAddAssetButtonClick();
    void OnRenameAssetButtonClick();
    void OnDuplicateAssetButtonClick();
    void OnDeleteAssetButtonClick();
    // Lists what is wrong with the selected assets.
    void OnVerifyAsset();
    bool HasUnsavedChanges() const;
    // Saves the changes of the open inspector. Returns true if the caller has to save the assets, as no inspector is
    // open.
    bool ForceSaveAssets();

    // Called for the keys in the context "Project" of the key map.
    void HandleHotKey(const std::string &actionData);

    // --- The search ---

    void PopulateSearchSubRoots();
    // The user's own list of folders that group search results; null if the user has none. If the list can't be found,
    // notifies the user and returns null.
    Norvex::TextAsset *GetCustomSearchSubRoots() const;
    void OnFilterFilesStringChange(const std::string &filterStr);
    void OnFilterFilesStringSubmit(const std::string &filterStr);
    void OnCopySearchResults();

    // Calls the action with these values after the time, in the next frame at the earliest.
    template <typename F, typename... Args>
    static Routine WaitAndExecute(float waitTime, F action, Args... args) {
        co_await WaitForSeconds(waitTime);
        action(args...);
    }

    RefreshContext refreshContext = RefreshContext::Normal;
    Ref<PexlarConfig> editorConfig;

    static void Describe(TypeDescription<ProjectInspector> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    void OnUpdate() override;

    // The positions of nodes in the tree, as keys that stay valid when the nodes are replaced.
    struct Places {
        using Place = std::vector<std::string>;
        std::vector<Place> expanded, selected;
    };

    ProjectInspectorManager *Manager() const;
    Canvas *OwnCanvas() const;
    void Notify(std::string_view message, Norvex::InfoType logType = Norvex::InfoType::None) const;

    void OnItemDataBinding(Norvex::TreeItemDataBindingArgs &args);
    void OnItemExpanding(Norvex::TreeItemExpandingArgs &args);
    void OnItemTryExpandingAll(Norvex::TreeItemTryExpandingArgs &args);
    void OnItemDoubleClick(const Norvex::TreeItem &item);
    void OnSelectionChanged(Norvex::TreeSelectionChangedArgs &args);
    void OnContextClicked(int index, const Vector2 &screen);
    void OnItemBeginDrop(Norvex::TreeItemDropArgs &args);
    void OnFilteredItemDoubleClick(const Norvex::TreeItem &item);

    void CollectPlaces(const Norvex::TreeItem &item, const Places::Place &place, Places &places) const;
    Node FindPlace(const Places::Place &place) const;
    // Returns where a favourite or a search result lies in the project's tree.
    NameChain FindPlaceInProject(const TreeNode &node) const;

    void ShowSelectedPath();
    void FollowSelection();
    void OpenInspector(const Node &node);
    // Called when the shown file may have been deleted, damaged or mended.
    void RenewInspector();
    void SelectFormerNode();

    // Each dragged file's old and new path. If it is dragged to the favourites, its GUID and an empty text instead.
    using Moves = std::vector<std::pair<std::string, std::string>>;
    Norvex::DesktopDialog *Ask(std::string title, std::string message, Sprite *icon, std::string_view button,
                               Delegate<bool()> action, const SceneObject *dialogTemplate = nullptr) const;
    void OnNewTypeChosen(const std::shared_ptr<Norvex::IconListItem> &item);
    void OnNewTemplateChosen(const std::shared_ptr<Norvex::IconListItem> &item);
    void ActivateInputFieldAndTrySelect();
    Routine SelectIdentifier();
    // The place of a new asset. It consists of names, as the nodes may be gone when the asset is added.
    struct NewPlace {
        NameChain chain;
        bool isAmongFavorites;
    };
    // Returns false if the name isn't valid; the dialog then stays open.
    bool AddAsset(const Node &node, const NewPlace &place);
    static PexlarError CreatePlainAsset(const AssetTypeInfo &info, const TreeNode &node, const std::string &name,
                                        bool isPart);
    static NewPlace PlaceBeside(const TreeNode &node);
    void PostAssetCreation(const NewPlace &place, const std::string &newAssetPathOrGuid, bool isGuid);
    void SelectSoon(NameChain folder, const std::string &name);
    Routine AsyncVerifyAssets();

    // Whether unsaved changes in some tab keep this part of a file from being changed. If so, the user is told.
    bool TellUnsaved(const TreeNode &node, bool isGettingPart = false) const;
    // Duplicates the saved files, once the user has decided about unsaved changes in them.
    void DuplicateSaved(const Node &node, std::vector<Ref<AbstractInspectorController>> decided = {});
    void Duplicate(const Node &node);
    void DeleteNodes(const std::vector<Node> &nodes);
    void AddFavorites(const Moves &moves);
    void MoveAssets(const Moves &moves, const NameChain &target);
    void ShowProblems(const std::vector<std::string> &problems) const;

    void AddFound(const std::string &guid, std::set<std::string> &groups);
    // Updates the search results, whose files may have been deleted or renamed.
    void RenewFound(const Norvex::TreeItem &above);
    void RenewParts(const Norvex::TreeItem &file);
    void ShowAnswer(const std::string &answer) const;
    static std::string NameOfFound(const TreeNode &node);
    static bool IsFoundBefore(const TreeNode &a, const TreeNode &b, const std::set<std::string> &groups);

    Ref<Norvex::TreeView> projectTreeView;
    Ref<Norvex::TreeView> filteredTreeView;
    Ref<Label> assetReferencerLabel;
    Ref<Label> directoryLabel;
    Ref<RectTransform> inspectorContainer;
    Ref<TextField> findAssetsTextInput;
    Ref<SceneObject> menuButtonContainer;
    Ref<ProjectInspectorMenuController> menuController;
    // Shown while there is nothing to inspect.
    Ref<SceneObject> placeholder;
    // Shown instead of the inspector if the file is damaged.
    Ref<Label> problem;

    TreeNode::Nodes rootNodes;
    TreeNode::Nodes foundAssetNodes;
    // The last choice for a new asset: its type, and the template for each type.
    std::string prevNewAssetTypeName;
    std::map<std::string, std::string> prevAssetTemplateTypeLookup;
    bool hierarchyDirty = true;
    std::vector<std::string> searchSubRoots;
    // The search that starts a little after the last letter was typed.
    Routine search;
    // The nodes to select after the next reload.
    NameChain _chainToSelect;
    NameChain _chainToSelectLeafs;

    // These members are only used while the dialog for a new asset is open.
    Ref<Norvex::DialogInputHelper> newAssetInput;
    Ref<TextField> inputFieldSaved;
    const std::vector<std::string> *newAssetPunctuation = nullptr;
    bool needToUpdateInputField = false;

    // The node whose inspector is open.
    Node _lastEffectiveNode;
    // True while the program changes the selection itself, so that this isn't taken for a choice by the user.
    bool isReloading = false;
};

}
