#include "LevelEditor/Board/BoardInspectorController.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;

// --- Setup ---

void BoardInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                          const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
    if (!boardInspectorConfig) {
        config->ShowNotifyAutohide("BoardInspector not configured!");
        return;
    }
    const std::vector<BoardEditorPart *> parts = GetComponentsInChildren<BoardEditorPart>(true);
    for (BoardEditorPart *const part : parts)
        part->BelongTo(*this, editorConfig, boardInspectorConfig);
    LoadBoard();
    BeginStates();
    selectionMenuManager->AddEventListeners(
        {this, &BoardInspectorController::OnSelectionModeChanged},
        {this, &BoardInspectorController::OnLayerSelectChanaged}, {xRay.Get(), &BoardXRay::OnCopyBlockAction},
        {xRay.Get(), &BoardXRay::OnPasteBlockAction}, {xRay.Get(), &BoardXRay::OnCancelPasteBlockAction});
    selectionMenuManager->SetLayer(std::to_string(boardInspectorConfig->DefaultDepth()));
    SetMode(ESelectMode::Place);
    for (BoardEditorPart *const part : parts)
        part->Begin();
    FollowChanges();
}

bool BoardInspectorController::InWorkflow() const { return toolBar && toolBar->IsAtWork(); }

void BoardInspectorController::OnDestroyed() {
    if (selectionMenuManager)
        selectionMenuManager->RemoveEventListeners();
    if (boardViewer)
        ClearBoard();
    AbstractInspectorController::OnDestroyed();
}

// Removes definitions that the file names, but that don't exist.
void BoardInspectorController::ValidateAsset() {
    if (BoardStateDefinition *const state = BoardState())
        std::erase(state->definitions, nullptr);
}

static BoardStateDefinition *BoardOf(DataAsset *asset) {
    if (const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(asset))
        return level->ActiveBoardState().Get();
    return dynamic_cast<BoardStateDefinition *>(asset);
}

BoardStateDefinition *BoardInspectorController::BoardState() const {
    BoardStateDefinition *const board = BoardOf(assetToEdit.Get());
    const EditedFile *const file = board ? FileOfAsset() : nullptr;
    return file && AssetStore::Current().EditedWith(*board) != file ? nullptr : board;
}

int32_t BoardInspectorController::GetLevelMoveCount() const {
    // If only a level's board was opened, the main asset of the file is still the level.
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(GetMainAsset().Get());
    return level ? level->MoveCount() : -1;
}

// --- The tool and the tabs ---

int32_t BoardInspectorController::GetOverlayRedrawFlags() const {
    return curSelectMode == ESelectMode::XRay   ? BoardOverlayManager::XRayMode
           : curSelectMode == ESelectMode::Play ? BoardOverlayManager::PlayMode
                                                : BoardOverlayManager::EditMode;
}

void BoardInspectorController::OnSelectionModeChanged(int index, const std::shared_ptr<Norvex::IconListItem> &) {
    const auto mode = ESelectMode(index);
    const ESelectMode before = std::exchange(curSelectMode, mode);
    if (before == mode)
        return;
    // If a stroke isn't finished, it ends here. What it has placed so far stays.
    GridCellInfo &brush = palette->Brush();
    if (std::exchange(brush.dragState, BoardDragState::None) == BoardDragState::Dragging && editor) {
        brush.RestoreCachedSelectedBlockData();
        ApplyEdit();
    }
    if (postInited) {
        SHARED_STATE().selectMode = mode;
        SHARED_STATE().lastSetModeOp = true;
    }
    const bool inspects = mode == ESelectMode::XRay;
    if (mode == ESelectMode::Place)
        MainTabSelect(EMainTabs::ObjectPicker);
    else if (inspects)
        MainTabSelect(EMainTabs::XRay);
    if (mode == ESelectMode::Play) {
        palette->ShowBrush();
        return play->DoPlayMode();
    }
    if (before == ESelectMode::Play) {
        play->KillPlayMode(true);
        SetSaveUndoEnabled(true);
    }
    palette->ShowBrush();
    if (!editor)
        return;
    BoardOverlayManager &overlays = *boardViewer->BoardOverlayMgr();
    overlays.DisableAllSelectors();
    overlays.Redraw(boardController->Board(), GetOverlayRedrawFlags());
    if (inspects)
        xRay->Refresh();
}

void BoardInspectorController::TogglePlaceRemove(const std::string &) {
    SetMode(curSelectMode == ESelectMode::Place ? ESelectMode::Remove : ESelectMode::Place);
}

void BoardInspectorController::OnLayerSelectChanaged(int32_t index, const std::string &text) {
    const bool isBlock = PexlarUtils::IsNumeric(text);
    palette->Brush().cellTypeRemoval = isBlock ? GridCellInfo::ECellType::Block : GridCellInfo::ECellType::Tile;
    palette->Brush().layerType = isBlock ? index : text == "Spawner";
}

void BoardInspectorController::MainTabSelect(EMainTabs tab) { mainTabs->SelectTab(int32_t(tab)); }

bool BoardInspectorController::IsXRayInUse() const {
    return curSelectMode == ESelectMode::XRay || OpenTab() == EMainTabs::XRay;
}

void BoardInspectorController::OnMainTabSelect(int32_t tabIdx) {
    const auto tab = EMainTabs(tabIdx);
    if (tab == EMainTabs::Mechanics)
        UpdateEmbeddedConfigTabs();
    if (!editor)
        return;
    if (postInited) {
        SHARED_STATE().selectedTab = tab;
        SHARED_STATE().lastSetModeOp = false;
    }
    if (tab == EMainTabs::ObjectPicker && curSelectMode != ESelectMode::Place) {
        SetMode(ESelectMode::Place);
        palette->ReselectElement();
    } else if (tab == EMainTabs::ObjectPicker)
        palette->RenewBrushChoices();
    else if (tab == EMainTabs::XRay && curSelectMode != ESelectMode::XRay)
        SetMode(ESelectMode::XRay);
    else if (tab == EMainTabs::XRay)
        xRay->RenewChoices();
}

// --- Changes outside the editor ---

void BoardInspectorController::FollowChanges() {
    boardViewer->GetMoveCountDelegate = [this] {
        const BoardController *const played = play->playableBoardController();
        return played ? played->GetCurrentMoveCount() : GetLevelMoveCount();
    };
    boardViewer->RefreshMoveCountText();
    toolBar->ShowPlayButtons(false);
    if (editor)
        otherData->RefreshRuntimeColorPanel(*BoardState());
    AssetStore::Current().Changing.Add({this, &BoardInspectorController::OnAssetsChanging});
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add(
        {this, [this](const PexlarAssetPostprocessor::Paths &paths) {
             ReplaceOutdatedBoard();
             if (std::ranges::count(paths.front(), PexlarAssetDatabase::GetAssetPath(boardInspectorConfig.Get())) == 0)
                 return;
             palette->FillPalette();
             palette->ReselectElement();
         }});
}

void BoardInspectorController::OnFileChanged() {
    toolBar->EndWinRate();
    boardViewer->RefreshMoveCountText(playableBoardController() != nullptr);
    // Saving and undo stay disabled as long as the tool for playing is chosen, not only while a board is being played.
    if (curSelectMode == ESelectMode::Play)
        SetSaveUndoEnabled(false);
}

void BoardInspectorController::OnParentLevelSaved(AbstractInspectorController &) {
    if (!editor)
        return;
    boardViewer->RefreshMoveCountText();
    spawners->SetBMFDataSource();
    otherData->SetOtherDataListViewDataSource();
    otherData->RefreshRuntimeColorPanel(*BoardState());
    configs->RefreshConfigTabs();
}

BoardInspectorController::SharedState &BoardInspectorController::SHARED_STATE() {
    static constinit ProcessWide<SharedState> state;
    return state.Get();
}

// Restores the tool and the tab that were last chosen in a board editor. Choices before this call come from the setup,
// and aren't remembered.
void BoardInspectorController::PostInit() {
    postInited = true;
    if (!UserSettingsDefinitionBoardEditing::Instance().restoreState || !editor)
        return;
    const SharedState last = SHARED_STATE();
    if (last.lastSetModeOp)
        MainTabSelect(last.selectedTab);
    SetMode(last.selectMode);
    if (!last.lastSetModeOp)
        MainTabSelect(last.selectedTab);
}

void BoardInspectorController::OnProjectTabSelect() {
    boardViewer->SetBoardActive(true);
    // If the file changed while another tab was shown, the inspectors of the configurations were closed. This opens
    // them again.
    UpdateEmbeddedConfigTabs();
}

void BoardInspectorController::OnProjectTabDeselect() {
    // If the user was choosing a cell, the choice ends, as the level may now change in another tab.
    if (auto *const links = GetComponentInChildren<ConveyorBeltConfigInspectorController>(true))
        links->EndChoice();
    boardViewer->SetBoardActive(false);
}

// Boards hold pointers to rules, colours and spawners, so the board is cleared before their files change. Changes of
// level files don't matter, as this board is a copy of the level's.
void BoardInspectorController::OnAssetsChanging(std::string_view path) {
    const ContentIndex::File *const file = AssetStore::Current().Index().Find(path);
    const bool isLevel = file && file->type && file->type->DerivesFrom(Type::Of<AbstractLevelDefinition>());
    // The games that tell the win rate may use any file but levels, such as the power of a pet. Only if the level's
    // board lies in another level's file, there is no editor, and that file counts, too.
    if (!editor || !isLevel)
        toolBar->EndWinRate();
    if (!editor || !file || !file->type || !file->type->DerivesFrom(Type::Of<NamedAsset>()) || isLevel)
        return;
    if (curSelectMode == ESelectMode::Play)
        SetMode(ESelectMode::Place);
    ClearBoard();
    isBoardOutdated = true;
}

void BoardInspectorController::ReplaceOutdatedBoard() {
    if (std::exchange(isBoardOutdated, false))
        LoadBoard();
}

// --- The board ---

void BoardInspectorController::ClearBoard() {
    editor.reset();
    boardViewer->ClearBoardController();
    if (play)
        play->Forget();
    boardController.reset();
}

bool BoardInspectorController::TellOfProblems() const {
    const EditedFile *const file = FileOfAsset();
    const std::vector<std::string> problems =
        file ? PexlarAssetDatabase::FindProblems(file->Path()) : std::vector<std::string>();
    if (!problems.empty())
        editorConfig->ShowNotifyAutohide(Join("\n", problems), 8, Norvex::NotifySequence::None,
                                         Norvex::InfoType::Error);
    return !problems.empty();
}

void BoardInspectorController::TellProblem(std::string_view what, const std::exception &error) const {
    editorConfig->ShowNotifyAutohide(Format("{0}: {1}", what, error.what()), 5, Norvex::NotifySequence::None,
                                     Norvex::InfoType::Warning);
}

void BoardInspectorController::LoadBoard() {
    // The old board may refer to assets that the changed file no longer has, so it is cleared before anything is shown.
    ClearBoard();
    // The selected cells may not exist on the new board.
    boardViewer->BoardOverlayMgr()->DisableAllSelectors();
    if (curSelectMode == ESelectMode::Play)
        SetMode(ESelectMode::Place);
    // The cell that the x-ray shows may not exist on the new board.
    xRay->SetXRayElementListDataSource({});
    BoardStateDefinition *const state = BoardState();
    shownBoard = state;
    goals->SetGoalsDataSource();
    spawners->SetBMFDataSource();
    if (const BoardStateDefinition *const used = BoardOf(assetToEdit.Get()); !TellOfProblems() && used != state)
        editorConfig->ShowNotifyAutohide("The board belongs to " + used->Identifier() + ": open it there");
    try {
        if (state && state->boardDefinition)
            return LoadBoard(*state);
    } catch (const std::exception &error) {
        ClearBoard();
        editorConfig->ShowNotifyAutohide(Format("The board can't be shown: {0}", error.what()), 8,
                                         Norvex::NotifySequence::None, Norvex::InfoType::Warning);
    }
    boardViewer->BoardOverlayMgr()->Clear();
    UpdateEmbeddedConfigTabs();
}

void BoardInspectorController::LoadBoard(const BoardStateDefinition &state) {
    boardServices = std::make_unique<QuietBoardServices>(BoardServices::Current(), nullptr, false);
    const int32_t depth = std::max(boardInspectorConfig->MaxBoardDepth() + 1, state.boardModel.Size().z);
    roomyState = CopyOf(state);
    roomyState->boardModel.layers.resize(size_t(depth));
    boardController = BoardController::Create(*roomyState, {.services = boardServices.get()});
    editor.emplace(boardController->Board(), state, *boardInspectorConfig, boardServices.get());
    // Creating the board has prepared it for a game, which may change it. So the stored start position is restored.
    editor->Restore(state.boardModel);
    const bool isReordered = editor->SyncTileGridOrderWithData();
    overlayChoices->ShowBlockRemap();
    palette->Brush().hostsideAsset = xRay->Cell().hostsideAsset = BoardState();
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
    overlayChoices->Redraw();
    if (IsXRayInUse())
        xRay->Refresh();
    UpdateEmbeddedConfigTabs();
    const PexlarFuncRPC &hook = boardInspectorConfig->rpcDefs.CustomBoardPostLoadRPC;
    if (hook.IsValid())
        hook.ExecuteStatic({ToValue(this), Value(isReordered)});
}

void BoardInspectorController::ShowEditedBoard() {
    boardViewer->SyncBoardViewWithModel(GetOverlayRedrawFlags());
    overlayChoices->Redraw();
}

void BoardInspectorController::ShowBoardAfterPlay() {
    boardController->View().Host()->SetActive(true);
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
}

void BoardInspectorController::ShowChangedSpawners() {
    LoadBoard();
    otherData->SetOtherDataListViewDataSource();
    palette->RenewSpawners();
}

void BoardInspectorController::FollowLevel() {
    if (shownBoard == BoardState())
        return;
    LoadBoard();
    otherData->SetOtherDataListViewDataSource();
    if (BoardState())
        otherData->RefreshRuntimeColorPanel(*BoardState());
}

void BoardInspectorController::Refresh() {
    configs->CloseConfigInspectors();
    toolBar->EndWinRate();
    LoadBoard();
    otherData->SetOtherDataListViewDataSource();
    if (BoardState())
        otherData->RefreshRuntimeColorPanel(*BoardState());
    otherData->ShowLevelFields();
}

AbstractInspectorController::Snapshot BoardInspectorController::CloneAssetState(Object *) {
    // Without a board, takes a snapshot of an empty one: undo needs a snapshot to restore the level's fields.
    const BoardStateDefinition *const state = BoardState();
    const Snapshot snapshot((state ? CopyOf(*state) : CreateAsset<BoardStateDefinition>()).release(), EndAndDelete());
    history.Note(*snapshot);
    return snapshot;
}

void BoardInspectorController::RestoreState(const Snapshot &snapshot) {
    const auto *const former = dynamic_cast<const BoardStateDefinition *>(snapshot.get());
    if (!former)
        return;
    if (playableBoardController())
        SetMode(ESelectMode::Place);
    history.RestoreLevelFields(*former);
    FollowLevel();
    if (!BoardState())
        return;
    history.RestoreConfigs(*former);
    BoardStateDefinition &state = *BoardState();
    state.boardModel = former->boardModel;
    state.blockGoalSet = former->blockGoalSet;
    state.runtimeColorInfo = former->runtimeColorInfo;
    otherData->RefreshRuntimeColorPanel(state);
    const bool hasOtherColors = std::exchange(state.colorFactory, former->colorFactory) != former->colorFactory;
    if (hasOtherColors)
        otherData->SetOtherDataListViewDataSource();
    if (!editor || hasOtherColors || state.boardModel.Size().XY() != boardController->Board().GridSize())
        return LoadBoard();
    goals->SetGoalsDataSource();
    boardController->GetSimulator().UpdateBlockGoalSet(state.CreateBlockGoalSet());
    editor->Restore(state.boardModel);
    ShowEditedBoard();
    boardViewer->UpdateBlockGoalViews(GetOverlayRedrawFlags(), true);
    if (IsXRayInUse())
        xRay->Refresh();
}

PexlarError BoardInspectorController::SyncDefinitions() {
    const PexlarFuncRPC &synchronise = boardInspectorConfig->rpcDefs.SyncDefinitionsCallback;
    const BoardStateDefinition *const state = BoardState();
    if (!synchronise.IsValid() || !state)
        return PexlarError::ErrorContext::EditElement;
    const auto countsOf = [&] {
        std::vector<int32_t> counts;
        for (const BlockGoal &goal : state->blockGoalSet.Goals())
            counts.push_back(goal.count);
        return counts;
    };
    const std::vector<int32_t> before = countsOf();
    PexlarError result = synchronise.ExecuteStatic({ToValue(this)});
    if (countsOf() != before)
        ShowGoals();
    return result;
}

void BoardInspectorController::OnDefinitionsChanged() {
    if (!editor)
        return;
    BoardStateDefinition &state = *BoardState();
    const StoredBoard now = std::exchange(state.boardModel, editor->Original());
    editor.emplace(boardController->Board(), state, *boardInspectorConfig, boardServices.get());
    // The letters that stand for blocks in a stored board depend on the definitions, so the board is stored again.
    // During a stroke, this is left to the stroke's end.
    state.boardModel = palette->Brush().dragState == BoardDragState::Dragging ? now : editor->Store();
    // This also shows or hides the button for generating levels, which depends on the definitions.
    toolBar->ShowPlayButtons(curSelectMode == ESelectMode::Play);
}

void BoardInspectorController::BeforeSave() {
    if (playableBoardController())
        SetMode(ESelectMode::Place);
    SyncDefinitions().ShowNotification(*editorConfig);
}

void BoardInspectorController::AfterSave(bool isSaved) {
    if (!isSaved)
        return;
    if (States().size() == 1)
        history.BeginAnew();
    // Begins a new editor from the saved board, so that the next save changes the file only where the board has
    // changed.
    if (editor)
        editor.emplace(boardController->Board(), *BoardState(), *boardInspectorConfig, boardServices.get());
}

void BoardInspectorController::ApplyEdit() {
    BoardState()->boardModel = editor->Store();
    boardController->Board().FreeBlocks();
    SetDirty();
}

void BoardInspectorController::Describe(TypeDescription<BoardInspectorController> type) {
    using Self = BoardInspectorController;
    type.Base<AbstractInspectorController>()
        .Fields<&Self::boardViewer, &Self::mainTabs, &Self::selectionMenuManager, &Self::edits, &Self::palette,
                &Self::xRay, &Self::overlayChoices, &Self::goals, &Self::otherData, &Self::spawners, &Self::configs,
                &Self::play, &Self::toolBar, &Self::size>()
        .Methods<&Self::OnMainTabSelect, &Self::TogglePlaceRemove>();
}
DESCRIBED_TYPE(BoardInspectorController, "LevelEditor.BoardInspectorController")

}
