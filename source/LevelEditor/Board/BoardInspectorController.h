#pragma once

#include "LevelEditor/Board/BoardEdits.h"
#include "LevelEditor/Board/BoardEmbeddedConfigs.h"
#include "LevelEditor/Board/BoardGoals.h"
#include "LevelEditor/Board/BoardHistory.h"
#include "LevelEditor/Board/BoardModelEditor.h"
#include "LevelEditor/Board/BoardOtherData.h"
#include "LevelEditor/Board/BoardOverlayChoices.h"
#include "LevelEditor/Board/BoardPalette.h"
#include "LevelEditor/Board/BoardPlay.h"
#include "LevelEditor/Board/BoardSize.h"
#include "LevelEditor/Board/BoardSpawners.h"
#include "LevelEditor/Board/BoardToolBar.h"
#include "LevelEditor/Board/BoardXRay.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

// The inspector of a level, or of a board of its own: the board, on which clicks and strokes place and remove what is
// chosen beside it, and the level's own fields. Both are saved at once.
//
// The edited board is a live one without a game. Each change is written into the edited asset as rows of letters, and
// these are the states of undo.
//
// This holds the board, the tool and the open tab. All else is done by its parts.
class BoardInspectorController final : public AbstractInspectorController {
public:
    using ESelectMode = SelectionMenuManager::ESelectMode;

    enum class EMainTabs : int32_t {
        ObjectPicker = 0,
        XRay = 1,
        Overlays = 2,
        Goals = 3,
        OtherData = 4,
        Mechanics = 5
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
    void TellAddedDeletedConfig() { OnAddedDeletedConfig.Raise(*this); }

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    // A family of levels is being made of it.
    bool InWorkflow() const override;
    bool IsPlaying() const override { return playableBoardController() != nullptr; }
    bool OnSave() override { return Dirty() && AbstractInspectorController::OnSave(); }
    void OnProjectTabSelect() override;
    void OnProjectTabDeselect() override;

    // --- Its parts ---
    BoardEdits &Edits() const { return *edits; }
    BoardPalette &Palette() const { return *palette; }
    BoardXRay &XRay() const { return *xRay; }
    BoardOverlayChoices &Overlays() const { return *overlayChoices; }
    BoardOtherData &OtherData() const { return *otherData; }
    BoardPlay &Play() const { return *play; }
    BoardToolBar &ToolBar() const { return *toolBar; }
    BoardSize &Size() const { return *size; }
    SelectionMenuManager &Tools() const { return *selectionMenuManager; }
    PexlarBoardViewer &Viewer() const { return *boardViewer; }
    BoardHistory &History() { return history; }

    // --- The tool and the tabs ---
    void MainTabSelect(EMainTabs tab);
    void OnMainTabSelect(int32_t tabIdx);
    EMainTabs OpenTab() const { return EMainTabs(mainTabs->SelectedTabIndex()); }
    void SetMode(ESelectMode mode) { selectionMenuManager->SetMode(mode); }
    ESelectMode SelectMode() const { return curSelectMode; }
    void TogglePlaceRemove(const std::string &parameter = {});
    void OnSelectionModeChanged(int index, const std::shared_ptr<Norvex::IconListItem> &item);
    // The depth of a block, "Tile" or "Spawner".
    void OnLayerSelectChanaged(int32_t index, const std::string &text);
    int32_t GetOverlayRedrawFlags() const;
    // The last one is left open for the next editor from here on.
    bool PostInited() const { return postInited; }

    // --- The board ---
    // None where the level has no board, or that of another file, with which it is edited and saved.
    MatchGame::BoardStateDefinition *BoardState() const;
    MatchGame::BoardController *editorBoardController() const { return boardController.get(); }
    // Else nothing can be edited.
    bool HasBoard() const { return editor.has_value(); }
    BoardModelEditor &Editor() { return *editor; }
    // The drawing that the file has, or what a resize has made of it.
    const MatchGame::StoredBoard &OriginalBoard() const { return editor->Original(); }
    void ClearBoard();
    void LoadBoard();
    // Its fields may have given it another board.
    void FollowLevel();
    // Takes the edited board over, as a step that can be undone.
    void ApplyEdit();
    void ShowEditedBoard();
    void ShowBoardAfterPlay();
    void ShowChangedSpawners();

    // --- The level ---
    // Its own fields were saved.
    void OnParentLevelSaved(AbstractInspectorController &ic);
    // Tells of those of the file, such as another one that it needs and that is gone.
    bool TellOfProblems() const;
    void TellProblem(std::string_view what, const std::exception &error) const;
    // Brings the level's definitions and counts of goals up to date with the edited board, as each save does.
    PexlarError SyncDefinitions();
    // The board lists other definitions than before: letters may have another meaning, and mechanics another
    // configuration. What was edited stays.
    void OnDefinitionsChanged();

    // --- What hooks ask its parts for ---
    void UpdateEmbeddedConfigTabs() { configs->UpdateEmbeddedConfigTabs(); }
    bool InEmbeddedConfigWorkflow() const { return configs->InEmbeddedConfigWorkflow(); }
    // The one that edits the board's configuration of that type, if it is a T.
    template <std::derived_from<AbstractInspectorController> T>
    T *GetInspectorController(const AssetTypeInfo &type) const {
        return dynamic_cast<T *>(configs->ConfigInspectorFor(type));
    }
    void ShowGoals() {
        goals->SetGoalsDataSource();
        goals->ShowGoalsOverBoard();
    }
    void AddWithLastChange(const DataAsset &config) { history.AddWithLastChange(config); }
    MatchGame::BoardController *playableBoardController() const {
        return play ? play->playableBoardController() : nullptr;
    }

    static void Describe(TypeDescription<BoardInspectorController> type);

protected:
    void OnDestroyed() override;
    Snapshot CloneAssetState(Object *stateObj) override;
    void RestoreState(const Snapshot &state) override;
    void OnFileChanged() override;
    void ValidateAsset() override;
    void BeforeSave() override;
    void AfterSave(bool isSaved) override;
    void PostInit() override;

private:
    void LoadBoard(const MatchGame::BoardStateDefinition &state);
    int32_t GetLevelMoveCount() const;
    // The page with the cell, also while elements are removed or another tab is open.
    bool IsXRayInUse() const;

    void FollowChanges();
    void OnAssetsChanging(std::string_view path);
    void ReplaceOutdatedBoard();
    void OnLateUpdate() override {
        AbstractInspectorController::OnLateUpdate();
        play->EndFrame();
        ReplaceOutdatedBoard();
    }

    Ref<PexlarBoardViewer> boardViewer;
    Ref<Norvex::DesktopTabs> mainTabs;
    Ref<SelectionMenuManager> selectionMenuManager;
    Ref<BoardEdits> edits;
    Ref<BoardPalette> palette;
    Ref<BoardXRay> xRay;
    Ref<BoardOverlayChoices> overlayChoices;
    Ref<BoardGoals> goals;
    Ref<BoardOtherData> otherData;
    Ref<BoardSpawners> spawners;
    Ref<BoardEmbeddedConfigs> configs;
    Ref<BoardPlay> play;
    Ref<BoardToolBar> toolBar;
    Ref<BoardSize> size;
    BoardHistory history{*this};

    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
    // None where nothing can be edited.
    Ref<MatchGame::BoardStateDefinition> shownBoard;
    std::unique_ptr<MatchGame::BoardServices> boardServices;
    // Has room for all layers.
    Owned<MatchGame::BoardStateDefinition> roomyState;
    std::shared_ptr<MatchGame::BoardController> boardController;
    std::optional<BoardModelEditor> editor;
    // Its definitions change, and it is gone for so long.
    bool isBoardOutdated = false;

    ESelectMode curSelectMode = ESelectMode::Invalid;
    bool postInited = false;
};

}
