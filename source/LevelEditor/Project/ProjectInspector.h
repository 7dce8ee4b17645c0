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

// What one tab of the workbench shows: the project's tree with a search above it, and beside it the inspector of the
// asset that is selected there.
//
// Trees are built anew after each change of the project. What is selected and expanded is found again by the names on
// the way down to it.
class ProjectInspector final : public Component {
public:
    // What an inspector does with the next selection: it begins anew, or goes on where it was.
    enum class RefreshContext : int32_t { Normal = 0, RestoreInspectorState = 1 };
    // From a root down.
    using NameChain = std::vector<std::string>;
    using Node = std::shared_ptr<TreeNode>;

    static constexpr char DIRECTORY_DELIMITER = '/';
    static constexpr char DIRECTORY_DELIMITER_WIN = '\\';
    // Stands in names for what the user is to type.
    static constexpr std::string_view TEXT_SELECT_IDENTIFIER = "XXXX";
    static constexpr std::string_view USER_FOLDER = "Users";
    static constexpr std::string_view FOLDER_STAGING = "Staging";
    // Seconds without typing until the search begins by itself.
    static constexpr float searchDelay = 0.2f;

    // --- The tree ---

    Norvex::TreeView *ProjectTreeView() const { return projectTreeView.Get(); }
    // The search results while they are shown, else the project.
    Norvex::TreeView *CurrentTreeView() const;
    Node selectedNode() const;
    std::vector<Node> SelectedNodes() const;
    Node favoritesNode() const;
    const TreeNode::Nodes &RootNodes() const { return rootNodes; }
    // The tree is to be built anew.
    bool HierarchyDirty() const { return hierarchyDirty; }
    void SetHierarchyDirty() { hierarchyDirty = true; }

    // Only where it is dirty and in view.
    void ReloadProjectHierarchy(bool ensureWorkspaceDirectoryExists = false);
    TreeNode::Nodes GetRootNodes(bool ensureWorkspaceDirectoryExists, bool expandFolders);
    bool EnsureFolderExists(const std::string &folderPath);
    void AssetUpdated(const PexlarAssetPostprocessor::Paths &allModifiedAssets, bool favoritesDirty);
    // The configuration lists other types of assets now.
    void RenewTypes();
    void ReloadFavorites();

    static NameChain GetSelectionChain(const TreeNode *endNode, bool trimEnd = false);
    // As far as it is there. The leafs are all selected at its end.
    void SelectTreeViewItem(const NameChain &childChain, const NameChain &leafs = {}, bool isGuid = false);
    void ChangeActiveSelection(const TreeNode *selection);
    void ChangeActiveSelection(const DataAsset *) {}

    // --- The inspector ---

    AbstractInspectorController *GetCurrentInspector() const;
    // The answers to the question about unsaved changes.
    bool SaveInspectorData();
    bool DontSaveInspectorData();
    bool CancelSelectionChange();
    void OnProjectTabSelect();
    void OnProjectTabDeselect();

    // --- Commands ---

    // From a favourite to the place where it lies, and back.
    void OnClickReferencerLabel();
    void OnRevealInFinder();
    // With Control, the names of the tree's first items go to the clipboard instead.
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
    // Whether the store has to save too. An inspector saves all by itself.
    bool ForceSaveAssets();

    // Of the context "Project" among the workbench's keys.
    void HandleHotKey(const std::string &actionData);

    // --- The search ---

    void PopulateSearchSubRoots();
    // The user's own list. None where he has none, or it isn't found; then he is told.
    Norvex::TextAsset *GetCustomSearchSubRoots() const;
    void OnFilterFilesStringChange(const std::string &filterStr);
    void OnFilterFilesStringSubmit(const std::string &filterStr);
    void OnCopySearchResults();

    // Calls the action with these values after the time, even if that is 0 seconds.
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

    // Where nodes stand, by keys that outlast them.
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
    // Of a favourite or a search result.
    NameChain FindPlaceInProject(const TreeNode &node) const;

    void ShowSelectedPath();
    void FollowSelection();
    void OpenInspector(const Node &node);
    // What it shows may be gone, damaged or mended by now.
    void RenewInspector();
    void SelectFormerNode();

    // From where to where; for favourites, the GUIDs.
    using Moves = std::vector<std::pair<std::string, std::string>>;
    Norvex::DesktopDialog *Ask(std::string title, std::string message, Sprite *icon, std::string_view button,
                               Delegate<bool()> action, const SceneObject *dialogTemplate = nullptr) const;
    void OnNewTypeChosen(const std::shared_ptr<Norvex::IconListItem> &item);
    void OnNewTemplateChosen(const std::shared_ptr<Norvex::IconListItem> &item);
    void ActivateInputFieldAndTrySelect();
    Routine SelectIdentifier();
    // Where a new asset comes to stand. Nodes may be gone by then.
    struct NewPlace {
        NameChain chain;
        bool isAmongFavorites;
    };
    // False where the name won't do.
    bool AddAsset(const Node &node, const NewPlace &place);
    static PexlarError CreatePlainAsset(const AssetTypeInfo &info, const TreeNode &node, const std::string &name,
                                        bool isPart);
    static NewPlace PlaceBeside(const TreeNode &node);
    void PostAssetCreation(const NewPlace &place, const std::string &newAssetPathOrGuid, bool isGuid);
    void SelectSoon(NameChain folder, const std::string &name);
    Routine AsyncVerifyAssets();

    // The tree changes no part of a file past unsaved changes, in this tab or another one.
    bool TellUnsaved(const TreeNode &node, bool isGettingPart = false) const;
    // Of the files as they are saved, once the user has decided about their unsaved changes.
    void DuplicateSaved(const Node &node, std::vector<Ref<AbstractInspectorController>> decided = {});
    void Duplicate(const Node &node);
    void DeleteNodes(const std::vector<Node> &nodes);
    void AddFavorites(const Moves &moves);
    void MoveAssets(const Moves &moves, const NameChain &target);
    void ShowProblems(const std::vector<std::string> &problems) const;

    void AddFound(const std::string &guid, std::set<std::string> &groups);
    // Their files may be gone, or have other names by now.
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
    // Seen while there is nothing to inspect.
    Ref<SceneObject> placeholder;
    // Seen in its place for a damaged file.
    Ref<Label> problem;

    TreeNode::Nodes rootNodes;
    TreeNode::Nodes foundAssetNodes;
    // What was last chosen for a new asset, and the templates by their types.
    std::string prevNewAssetTypeName;
    std::map<std::string, std::string> prevAssetTemplateTypeLookup;
    bool hierarchyDirty = true;
    std::vector<std::string> searchSubRoots;
    // Runs a little after the last letter was typed.
    Routine search;
    // For the next reload.
    NameChain _chainToSelect;
    NameChain _chainToSelectLeafs;

    // Of the open dialog for a new asset.
    Ref<Norvex::DialogInputHelper> newAssetInput;
    Ref<TextField> inputFieldSaved;
    const std::vector<std::string> *newAssetPunctuation = nullptr;
    bool needToUpdateInputField = false;

    // The one whose inspector is open.
    Node _lastEffectiveNode;
    // Nobody has selected anything then.
    bool isReloading = false;
};

}
