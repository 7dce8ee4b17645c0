#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardModelEditor.h"
#include "LevelEditor/Board/BoardPlay.h"
#include "LevelEditor/Board/BoardToolBar.h"
#include "LevelEditor/Board/PexlarBoardViewer.h"
#include "LevelEditor/Board/SelectionMenuManager.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/FilteredListView.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include <set>

namespace Hostside {
class Label;
class Toggle;
}

namespace Norvex {
class Foldout;
class PexlarConsoleLogger;
}

namespace LevelEditor {

class ConfigInspectorManager;
class ListViewBlockGoal;
class ListViewGenericData;
class ListViewXRayBlocks;
class TreeNode;
class UserSettingsDefinitionBoardEditing;
struct AssetTypeInfo;
class VariantsInspectorController;

// The inspector of a level, or of a board of its own: the board, on which clicks and strokes place and remove what is
// chosen beside it, and the level's own fields. Both are saved at once.
//
// The edited board is a live one without a game. Each change is written into the edited asset as rows of letters, and
// these are the states of undo.
class BoardInspectorController final : public AbstractInspectorController {
public:
    using ESelectMode = SelectionMenuManager::ESelectMode;
    using EventSet = PexlarBoardViewer::EventSet;
    using BlockType = DirectionToVariantMaps::BlockType;

    enum class EMainTabs : int32_t {
        ObjectPicker = 0,
        XRay = 1,
        Overlays = 2,
        Goals = 3,
        OtherData = 4,
        Mechanics = 5
    };
    enum class EBlockElementTabs : int32_t { Blocks = 0, Modifiers = 1, TilesSpawners = 2 };

    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Default Color Factory";

    // What can be placed. Its looks stand below its list, and then the inspectors that belong to it.
    struct BlockManagementSettings {
        Ref<Norvex::DesktopTabs> elementTabs;
        Ref<Norvex::ListViewIconsWithFilter> blockDefinitionList;
        Ref<VariantsInspectorController> blockVariantsInspector;
        Ref<RectTransform> blockInspectorContainer;
        Ref<Norvex::ListViewIconsWithFilter> modifierDefinitionList;
        Ref<VariantsInspectorController> modifierVariantsInspector;
        Ref<RectTransform> modifierInspectorContainer;
        // Tiles that are needed often.
        Ref<Norvex::ListViewIcons> tileList;
        static void Describe(TypeDescription<BlockManagementSettings> type);
    };
    // What stands on a cell.
    struct XRayTabSettings {
        Ref<ListViewXRayBlocks> boardElementListView;
        Ref<VariantsInspectorController> variantsInspector;
        Ref<RectTransform> inspectorContainer;
        static void Describe(TypeDescription<XRayTabSettings> type);
    };
    struct GoalTabSettings {
        Ref<ListViewBlockGoal> blockGoalListView;
        static void Describe(TypeDescription<GoalTabSettings> type);
    };

    // What concerns the whole board: its colours and spawners, and what configures its mechanics.
    struct OtherTabSettings {
        Ref<ListViewGenericData> otherDataListView;
        // The content of each tab has a ConfigInspectorManager.
        Ref<Norvex::DesktopTabs> embeddedConfigsTabs;
        Ref<Norvex::ListViewIcons> bmfListView;
        // Who uses the selected one.
        Ref<Label> spawnerReferencersText;
        Ref<Label> colorRatioInfoText;
        Ref<Label> colorPrioritiesText;
        Ref<Toggle> rcwEnabledToggle;
        static void Describe(TypeDescription<OtherTabSettings> type);
    };

    // What was chosen last in any board editor. The next one opens with it, if its user wants that.
    struct SharedState {
        ESelectMode selectMode = ESelectMode::Place;
        EMainTabs selectedTab = EMainTabs::ObjectPicker;
        bool lastSetModeOp = false;
    };
    static SharedState &SHARED_STATE();

    // A configuration of the board was made or deleted.
    Signal<BoardInspectorController, BoardInspectorController &> OnAddedDeletedConfig;

    struct OverlayUISettings {
        // What is selected here is hidden. The index is the layer.
        Ref<Norvex::ListViewString> hideLayerListView;
        // "<None>" stands first.
        Ref<Norvex::ListViewString> singleSelectOverlayListView;
        Ref<Norvex::ListViewString> multiSelectOverlayListView;
        // Tells what the hidden layers hold.
        Ref<Norvex::PexlarConsoleLogger> layerDescriptionConsole;
        static void Describe(TypeDescription<OverlayUISettings> type);
    };

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    // A family of levels is being made of it.
    bool InWorkflow() const override;
    bool DirtySelf() const override { return hasOtherParts || AbstractInspectorController::DirtySelf(); }
    bool OnSave() override;
    void OnProjectTabSelect() override;
    void OnProjectTabDeselect() override;

    // --- What the user chooses ---
    void MainTabSelect(EMainTabs tab);
    void OnMainTabSelect(int32_t tabIdx);
    void SetMode(ESelectMode mode) { selectionMenuManager->SetMode(mode); }
    ESelectMode SelectMode() const { return curSelectMode; }
    void TogglePlaceRemove(const std::string &parameter = {});
    void OnSelectionModeChanged(int index, const std::shared_ptr<Norvex::IconListItem> &item);
    // The depth of a block, "Tile" or "Spawner".
    void OnLayerSelectChanaged(int32_t index, const std::string &text);
    void OnResizerStateChanged();
    // The level's own fields were saved.
    void OnParentLevelSaved(AbstractInspectorController &ic);
    // By the name of the button: "+Right", "-Top" and so on.
    void ResizeBoard(const std::string &button);

    // --- The pointer ---
    void OnBoardPointerClick(PexlarBoardViewer &viewer, PointerEvent &event);
    void OnMouseUp(PexlarBoardViewer &viewer, PointerEvent &event);
    void DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, BoardDragState state);

    // --- Edits ---
    PexlarError EditBoardElement(GridCellInfo &cell, ESelectMode mode);
    int32_t GetOverlayRedrawFlags() const;

    // --- What can be placed ---
    void OnBlockManagementTabSelect(int32_t tabIdx);
    void OnBlockDefinitionChanged(int index);
    void OnModifierDefinitionChanged(int index);
    void OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state);
    void RefreshButtonBoardElementGraphic(GridCellInfo &cell, bool updateSelectionMenuIcon);

    // --- What stands on a cell ---
    void SetXRayElementListDataSource(const std::optional<Vector2Int> &position);
    void OnSelectXRayBlockItem(int index);
    void OnXRayDeleteBlockElement();

    // --- What belongs to the whole level ---
    void SetOtherDataListViewDataSource();
    void OnOtherDataChanged();

    // --- Layers and overlays ---
    using HiddenLayerCallback = std::function<void(int32_t layer, bool isHidden)>;
    bool IsHideLayer(int32_t layer) const;
    void DoHideLayers(const HiddenLayerCallback &callback = {});
    void FadeLayersAnew();
    // Its number.
    void ToggleLayer(const std::string &text);
    // An index is that of a row which the user has clicked, and what he has chosen is remembered.
    void OnOverlayHideLayerListUpdate(int32_t index, const std::string &item = {});
    void OnBoardElementOverlayUpdate(int32_t index, const std::string &item = {});
    void HideLayersFromSettings();
    void ActivateOverlaysFromSettings();
    void OnUserSettingsChanged(const UserSettingsDefinitionBoardEditing &before,
                               const UserSettingsDefinitionBoardEditing &now);

    // --- Many cells at once ---
    // False where there is nothing to copy or paste. What is copied stays until the next time.
    bool OnCopyBlockAction();
    bool OnPasteBlockAction();
    void OnCancelPasteBlockAction() { copyPasteInfo.Invalidate(); }
    // Kinds of blocks that stand in for others, from now on.
    void OnToggleBlockRemap(bool enable);
    // The level as it stands.
    void OnCheck();
    // Settles what the start of a game leaves to chance.
    void OnPaintBoard();

    // --- Goals ---
    void SetGoalsDataSource();
    void SyncGoalsDataSourceToAsset();
    void OnBlockGoalChanged(int32_t index);
    void OnAddBlockGoalClicked();
    void OnDeleteBlockGoalClicked();

    // --- What configures its mechanics ---
    // A tab for each kind of configuration that a board can have.
    void UpdateEmbeddedConfigTabs();
    // Those with a configuration come first.
    void RefreshConfigTabOrder();
    // Their names and titles.
    void RefreshConfigTabs();
    // One of them waits for a click on the board, which means nothing else then.
    bool InEmbeddedConfigWorkflow() const;
    // The one that edits the board's configuration of that type, if it is a T.
    template <std::derived_from<AbstractInspectorController> T>
    T *GetInspectorController(const AssetTypeInfo &type) const {
        return dynamic_cast<T *>(ConfigInspectorFor(type));
    }
    // The board lists other definitions than before: letters may have another meaning, and mechanics another
    // configuration. What was edited stays.
    void OnDefinitionsChanged();
    // A configuration that the level gets with the placed block, and loses when that is undone.
    void AddWithLastChange(const DataAsset &config);
    // The drawing that the file has, or what a resize has made of it.
    const MatchGame::StoredBoard &OriginalBoard() const { return editor->Original(); }

    // --- Spawners of this file, which are written at once, without what is unsaved of the board ---
    void SetBMFDataSource();
    void OnBMFSelect(int index);
    void OnShowInfoSpawners();
    void OnAddSpawnerClicked();
    void OnDeleteSpawnerClicked();
    void OnRenameSpawner();
    void OnDuplicateSpawner();

    // --- Colours ---
    void RefreshRuntimeColorPanel(const MatchGame::BoardStateDefinition &state);
    void OnRCWEnableToggle(bool active);

    // --- Playing ---
    void OnRestartPlaymode() {
        play->KillPlayMode(false);
        play->DoPlayMode();
    }
    // None while nothing is played.
    MatchGame::BoardController *playableBoardController() const {
        return play ? play->playableBoardController() : nullptr;
    }
    BoardPlay &Play() const { return *play; }
    BoardToolBar &ToolBar() const { return *toolBar; }

    // --- For its parts ---
    using AbstractInspectorController::FileOfAsset;
    PexlarBoardViewer &Viewer() const { return *boardViewer; }
    PexlarConfigBoardInspector &BoardConfig() const { return *boardInspectorConfig; }
    // Without one nothing can be edited.
    bool HasBoard() const { return editor.has_value(); }
    void ShowBoardAfterPlay();
    // Brings the level's definitions and counts of goals up to date with the edited board, as each save does.
    PexlarError SyncDefinitions();
    // Tells of those of the file, such as another one that it needs and that is gone.
    bool TellOfProblems() const;
    void TellProblem(std::string_view what, const std::exception &error) const;

    MatchGame::BoardController *editorBoardController() const { return boardController.get(); }
    BoardModelEditor &Editor() { return *editor; }
    // None where the level has no board, or that of another file, with which it is edited and saved.
    MatchGame::BoardStateDefinition *BoardState() const;
    GridCellInfo &ObjPickerCellInfo() { return objPickerCellInfo; }

    static void Describe(TypeDescription<BoardInspectorController> type);

protected:
    void OnDestroyed() override;
    Snapshot CloneAssetState(Object *stateObj) override;
    void RestoreState(const Snapshot &state) override;
    void ValidateAsset() override;
    void PostInit() override;

private:
    // The board
    void ClearBoard();
    void LoadBoard();
    void LoadBoard(const MatchGame::BoardStateDefinition &state);
    // Its fields may have given it another board.
    void FollowLevel();
    void ApplyEdit();
    void ShowGoalsOverBoard();
    int32_t GetLevelMoveCount() const;

    // Edits
    void TryFinishDragging(const GridCellInfo &cell, bool clickedBoardViewer);
    bool HandleSpecialPlacementBehavior(GridCellInfo &cell, PexlarError &error);
    void CallPathHook(const GridCellInfo &cell, BlockType type, const MatchGame::VariantDefinition *variant) const;
    void PlaceVariant(GridCellInfo &cell, const MatchGame::VariantDefinition &variant, BlockType type,
                      PexlarError &error);
    bool IsBlockPlaceable(const GridCellInfo &cell, PexlarError &error);

    // Overlays
    void ShowOverlayChoices();
    void RedrawOverlays() {
        DoHideLayers();
        OnBoardElementOverlayUpdate(-1);
    }
    void ShowEditedBoard() {
        boardViewer->SyncBoardViewWithModel(GetOverlayRedrawFlags());
        RedrawOverlays();
    }

    // What is placed
    void ShowChoices();
    void FillPalette();
    // Tells of names in the block list that nothing has.
    void SpellCheckBlocklist(const Blocklist &blocklist) const;
    void ShowLevelFields();
    void OnTileChosen(int index);
    void ShowBrush();
    void RenewBrushChoices();
    void OnXRayClick(const Vector2Int &gridKey);
    // Its list, also while elements are removed or another tab is open.
    bool IsXRayInUse() const;

    // Keys
    void SwitchKeys();
    void ChooseLook(const std::string &digit);

    // What changes around it
    void FollowChanges();
    void OnLevelChanged();
    void OnAssetsChanging(std::string_view path);
    void ReplaceOutdatedBoard();
    void OnLateUpdate() override {
        play->EndFrame();
        ReplaceOutdatedBoard();
        SwitchKeys();
    }

    // What configures its mechanics
    struct EmbeddedConfigInfo {
        const AssetTypeInfo *assetTypeInfo;
        Ref<DataAsset> configObj;
    };
    std::vector<EmbeddedConfigInfo> FindEmbeddedConfigs() const;
    std::vector<Norvex::DesktopTabs::Tab> CreateConfigTabs(size_t count);
    void BindConfigTab(const Norvex::DesktopTabs::Tab &tab, const EmbeddedConfigInfo &info);
    // Others are made when they are to be seen again.
    void CloseConfigInspectors();
    AbstractInspectorController *ConfigInspectorFor(const AssetTypeInfo &type) const;
    void OnConfigActivated(AbstractInspectorController *inspector);
    void OnConfigSaved(AbstractInspectorController &inspector);
    // The spawners that blocks refer to by number stand in another order.
    void Relink(const std::vector<std::string> &before, const std::vector<std::string> &after);
    // Links lead from cell to cell. Ends that leave the board keep their place beside it, and can come back.
    void ShiftNamedCells(const Vector2Int &delta);
    void OnConfigClosed();
    void OnConfigAddedDeleted();
    void RestoreDefinitions(const MatchGame::BoardStateDefinition &former);
    void RestoreAddedConfigs(const MatchGame::BoardStateDefinition &former);

    // Spawners
    using Spawner = MatchGame::BlockModelFactoryDefinition;
    class AddSpawnerDialog;
    Ref<Spawner> SelectedSpawner(std::string_view messageForNone) const;
    std::shared_ptr<TreeNode> NodeOf(Spawner &spawner);
    void AddSpawner(const AssetTypeInfo &type, const DataAsset &model, const std::string &name);
    bool DeleteSpawners(const std::vector<Ref<DataAsset>> &spawners);
    void ShowChangedSpawners();

    Ref<PexlarBoardViewer> boardViewer;
    Ref<Norvex::DesktopTabs> mainTabs;
    Ref<SelectionMenuManager> selectionMenuManager;
    OverlayUISettings overlayUISettings;
    // Tells what a click places.
    Ref<Label> brushLabel;
    BlockManagementSettings blockMgrSettings;
    XRayTabSettings xraySettings;
    GoalTabSettings blockGoalUISettings;
    OtherTabSettings otherDataSettings;
    // Configurations were made or deleted since the last save.
    bool hasOtherParts = false;
    bool isSaving = false;
    // Those that came with blocks, and what they were then.
    std::vector<std::pair<Ref<DataAsset>, Value>> addedWithBlocks;
    Ref<BoardPlay> play;
    Ref<BoardToolBar> toolBar;
    Ref<Norvex::Foldout> resizer;
    // Only where some kinds of blocks are to be replaced.
    Ref<Toggle> blockRemapToggle;
    // Gets the inspector for the level's own fields.
    Ref<Transform> levelFields;
    Ref<AbstractInspectorController> levelInspector;
    // What else an undo takes back, by state of the board.
    struct PlaceBeside {
        // How far the level's fields had come.
        int32_t ofLevel = 0;
        Vector2Int cellShift;
    };
    std::map<const Object *, PlaceBeside> placesBeside;
    // Of all cells since the last save, by resizing at the left and at the bottom.
    Vector2Int cellShift;

    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
    // None where nothing can be edited.
    Ref<MatchGame::BoardStateDefinition> shownBoard;
    std::unique_ptr<MatchGame::BoardServices> boardServices;
    // Has room for all layers.
    Owned<MatchGame::BoardStateDefinition> roomyState;
    std::shared_ptr<MatchGame::BoardController> boardController;
    std::optional<BoardModelEditor> editor;

    bool postInited = false;
    // Its definitions change, and it is gone for so long.
    bool isBoardOutdated = false;

    ESelectMode curSelectMode = ESelectMode::Invalid;
    std::pair<ESelectMode, EMainTabs> keysBelongTo{ESelectMode::Invalid, EMainTabs::ObjectPicker};
    GridCellInfo objPickerCellInfo;
    GridCellInfo xRayCellInfo;
    CopyPasteInfo copyPasteInfo;
    // That the level's colours can come from.
    BoardEditingUtil::SpawnersByName availableSpawners;
    std::shared_ptr<EventSet> boardViewerEventSet;
    // Those of the stroke, each of which is edited once.
    std::set<int32_t> usedGridKeys;
    std::optional<Vector2Int> lastGridKeyPlaced;

    // Of the file, above those of its spawners.
    std::shared_ptr<TreeNode> mainAssetTreeNode;
    // What was chosen last when a spawner was added: its type, and the template of each type.
    std::string prevNewBMFTypeName;
    std::map<std::string, std::string> prevAssetTemplateTypeLookup;
};

}
