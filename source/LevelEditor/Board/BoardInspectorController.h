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

// The inspector of a level, or of a board in a file of its own. Clicks and strokes on the board place or remove the
// chosen element. The level's own fields can be edited, too, and are saved with the board.
//
// The edited board is a real one on which no game runs. Each change is written into the asset as rows of letters, which
// are also the undo states.
//
// This class holds the board, the tool and the open tab. Its parts do everything else.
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

    // The tool and the tab that were last chosen in any board editor. The next editor opens with them if the user's
    // settings say so.
    struct SharedState {
        ESelectMode selectMode = ESelectMode::Place;
        EMainTabs selectedTab = EMainTabs::ObjectPicker;
        bool lastSetModeOp = false;
    };
    static SharedState &SHARED_STATE();

    Signal<BoardInspectorController, BoardInspectorController &> OnAddedDeletedConfig;
    void TellAddedDeletedConfig() { OnAddedDeletedConfig.Raise(*this); }

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    // True while levels are being generated from this level.
    bool InWorkflow() const override;
    bool IsPlaying() const override { return playableBoardController() != nullptr; }
    bool OnSave() override { return Dirty() && AbstractInspectorController::OnSave(); }
    void OnProjectTabSelect() override;
    void OnProjectTabDeselect() override;

    // --- Parts of the editor ---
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
    // Chooses the layer from which the brush removes. The text is "Tile", "Spawner" or the depth of a block.
    void OnLayerSelectChanaged(int32_t index, const std::string &text);
    int32_t GetOverlayRedrawFlags() const;
    // Whether the editor is set up. Tools and tabs chosen during the setup aren't remembered.
    bool PostInited() const { return postInited; }

    // --- The board ---
    // Null if the level has no board, or uses that of another file, where the board is edited and saved.
    MatchGame::BoardStateDefinition *BoardState() const;
    MatchGame::BoardController *editorBoardController() const { return boardController.get(); }
    // Whether there is a board to edit. Only then may Editor be called.
    bool HasBoard() const { return editor.has_value(); }
    BoardModelEditor &Editor() { return *editor; }
    // The board without the edits since it was last loaded, saved or resized.
    const MatchGame::StoredBoard &OriginalBoard() const { return editor->Original(); }
    void ClearBoard();
    void LoadBoard();
    // Called after changes of the level's fields, which may have given the level another board.
    void FollowLevel();
    // Stores the edited board in the asset, as a step that can be undone.
    void ApplyEdit();
    void ShowEditedBoard();
    void ShowBoardAfterPlay();
    void ShowChangedSpawners();

    // --- The level ---
    // Called when the level's own fields were saved.
    void OnParentLevelSaved(AbstractInspectorController &ic);
    // Shows what is wrong with the level's file, such as a missing file that it needs. Returns false if nothing is
    // wrong.
    bool TellOfProblems() const;
    void TellProblem(std::string_view what, const std::exception &error) const;
    // Brings the level's definitions and counts of goals up to date with the edited board, as each save does.
    PexlarError SyncDefinitions();
    // Called when the board's list of definitions has changed. The edited board stays as it is, even if letters in its
    // file now stand for other blocks, or its mechanics have another configuration.
    void OnDefinitionsChanged();

    // --- Called by hooks, and passed on to the parts ---
    void UpdateEmbeddedConfigTabs() { configs->UpdateEmbeddedConfigTabs(); }
    bool InEmbeddedConfigWorkflow() const { return configs->InEmbeddedConfigWorkflow(); }
    // Returns the inspector of the board's configuration of this type; null if it isn't a T.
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
    // Whether the x-ray page is in use: its tool is chosen, or its tab is open.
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
    // The board that is shown; null if nothing can be edited.
    Ref<MatchGame::BoardStateDefinition> shownBoard;
    std::unique_ptr<MatchGame::BoardServices> boardServices;
    // A copy of the board's definition with room for all layers.
    Owned<MatchGame::BoardStateDefinition> roomyState;
    std::shared_ptr<MatchGame::BoardController> boardController;
    std::optional<BoardModelEditor> editor;
    // True while the board is cleared because the assets that it refers to are changing.
    bool isBoardOutdated = false;

    ESelectMode curSelectMode = ESelectMode::Invalid;
    bool postInited = false;
};

}
