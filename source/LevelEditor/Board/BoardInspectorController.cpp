#include "LevelEditor/Board/BoardInspectorController.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/SceneTree.h"
#include "LevelEditor/Workbench/ValidationReport.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;

// --- Its life ---

void BoardInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                          const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
    if (!boardInspectorConfig) {
        config->ShowNotifyAutohide("BoardInspector not configured!");
        return;
    }
    for (BoardEditorPart *const part : GetComponentsInChildren<BoardEditorPart>(true))
        part->BelongTo(*this);
    xRayCellInfo.minimizeVariantInspector = true;
    boardViewerEventSet = std::make_shared<EventSet>();
    boardViewerEventSet->OnBoardClick = {this, &BoardInspectorController::DoBoardClickOp};
    boardViewerEventSet->OnRawClick = {this, &BoardInspectorController::OnBoardPointerClick};
    boardViewerEventSet->OnMouseUp = {this, &BoardInspectorController::OnMouseUp};
    boardViewer->ActivateEventSet(boardViewerEventSet, true);
    LoadBoard();
    PushUndoState(CloneAssetState(nullptr));
    ShowChoices();
    ShowOverlayChoices();
    SetOtherDataListViewDataSource();
    ShowLevelFields();
    play->Begin();
    FollowChanges();
    if (hotKeyManager) {
        constexpr std::string_view context = PexlarHotKeyMappingDefinition::CONTEXT_TOGGLEPLACEREMOVE;
        hotKeyManager->RegisterContextAction(context, {{.funcName = "TogglePlaceRemove"}, this});
        hotKeyManager->ActivateContext(context);
    }
    resizer->SetOpen(UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings.openResizer);
}

bool BoardInspectorController::InWorkflow() const { return toolBar && toolBar->IsAtWork(); }

void BoardInspectorController::OnDestroyed() {
    if (boardViewerEventSet)
        boardViewerEventSet->RemoveAllListeners();
    if (selectionMenuManager)
        selectionMenuManager->RemoveEventListeners();
    if (boardViewer)
        ClearBoard();
    AbstractInspectorController::OnDestroyed();
}

// Entries of the file that name nothing.
void BoardInspectorController::ValidateAsset() {
    if (BoardStateDefinition *const state = BoardState())
        std::erase(state->definitions, nullptr);
}

// The level's other fields stand in the inspector for any asset, which saves with this one and has its history here.
void BoardInspectorController::ShowLevelFields() {
    const AssetTypeInfo *const plain = editorConfig->MainConfig()->GetAssetTypeInfo("DataAsset");
    if (!levelFields || !plain || !plain->inspector)
        return;
    levelInspector = Instantiate(plain->inspector.Get(), levelFields.Get());
    levelInspector->InitializeWithParent(assetToEdit.Get(), editorConfig.Get(), this);
    RegisterSubAssetInspector(levelInspector.Get());
    levelInspector->IsPartOfParent = true;
    levelInspector->OnAssetDirty.Add({this, [this] {
                                          SetDirty();
                                          FollowLevel();
                                          boardViewer->RefreshMoveCountText();
                                      }});
    levelInspector->OnAssetSaved.Add({this, &BoardInspectorController::OnParentLevelSaved});
    SceneObject *const unseen = SceneObject::New("Unseen", levelFields.Get());
    unseen->SetActive(false);
    levelInspector->SaveUndoMountOverride = unseen->GetTransform();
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
    // A board that is opened by itself is played with the moves of its level.
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(GetMainAsset().Get());
    return level ? level->MoveCount() : -1;
}

// --- What changes around it ---

void BoardInspectorController::FollowChanges() {
    boardViewer->GetMoveCountDelegate = [this] {
        const BoardController *const played = play->playableBoardController();
        return played ? played->GetCurrentMoveCount() : GetLevelMoveCount();
    };
    boardViewer->RefreshMoveCountText();
    toolBar->ShowPlayButtons(false);
    if (editor)
        RefreshRuntimeColorPanel(*BoardState());
    OnAssetDirty.Add({this, &BoardInspectorController::OnLevelChanged});
    OnAssetUndoRedo.Add({this, &BoardInspectorController::OnLevelChanged});
    AssetStore::Current().Changing.Add({this, &BoardInspectorController::OnAssetsChanging});
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add(
        {this, [this](const PexlarAssetPostprocessor::Paths &paths) {
             ReplaceOutdatedBoard();
             if (std::ranges::count(paths.front(), PexlarAssetDatabase::GetAssetPath(boardInspectorConfig.Get())) == 0)
                 return;
             FillPalette();
             OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex());
         }});
}

void BoardInspectorController::OnLevelChanged() {
    // They play what is being saved.
    if (!isSaving)
        toolBar->EndWinRate();
    boardViewer->RefreshMoveCountText(playableBoardController() != nullptr);
    // Saving rests until another tool is chosen, also where the board couldn't be played.
    if (curSelectMode == ESelectMode::Play)
        SetSaveUndoEnabled(false);
}

void BoardInspectorController::OnParentLevelSaved(AbstractInspectorController &) {
    if (!editor)
        return;
    boardViewer->RefreshMoveCountText();
    SetBMFDataSource();
    SetOtherDataListViewDataSource();
    RefreshRuntimeColorPanel(*BoardState());
    RefreshConfigTabs();
}

BoardInspectorController::SharedState &BoardInspectorController::SHARED_STATE() {
    static constinit ProcessWide<SharedState> state;
    return state.Get();
}

// It opens as the last one was left, once its tabs have told which of them is open.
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

void BoardInspectorController::OnResizerStateChanged() {
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    if (postInited && std::exchange(user.boardInspectorSettings.openResizer, resizer->IsOpen()) != resizer->IsOpen())
        user.SaveSettings();
}

void BoardInspectorController::OnProjectTabSelect() { boardViewer->SetBoardActive(true); }
void BoardInspectorController::OnProjectTabDeselect() { boardViewer->SetBoardActive(false); }

// Boards know the rules, colours and spawners by their places. Levels have only boards of their own, which are copies.
void BoardInspectorController::OnAssetsChanging(std::string_view path) {
    const ContentIndex::File *const file = AssetStore::Current().Index().Find(path);
    // Then the level has the board of another one.
    if (!editor)
        toolBar->EndWinRate();
    if (!editor || !file || !file->type || !file->type->DerivesFrom(Type::Of<NamedAsset>()) ||
        file->type->DerivesFrom(Type::Of<AbstractLevelDefinition>()))
        return;
    if (curSelectMode == ESelectMode::Play)
        SetMode(ESelectMode::Place);
    toolBar->EndWinRate();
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
    // What the board knows may be gone with the file's former content, so it isn't shown once more.
    ClearBoard();
    // So may chosen cells.
    boardViewer->BoardOverlayMgr()->DisableAllSelectors();
    if (curSelectMode == ESelectMode::Play)
        SetMode(ESelectMode::Place);
    // The cell that is looked at may be gone.
    if (IsXRayInUse())
        SetXRayElementListDataSource({});
    BoardStateDefinition *const state = BoardState();
    shownBoard = state;
    SetGoalsDataSource();
    SetBMFDataSource();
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
    // What mechanics do before a game belongs to the game.
    editor->Restore(state.boardModel);
    const bool isReordered = editor->SyncTileGridOrderWithData();
    if (blockRemapToggle) {
        blockRemapToggle->Host()->SetActive(!boardInspectorConfig->blockRemapGroup.list.empty());
        if (blockRemapToggle->IsOn())
            OnToggleBlockRemap(true);
    }
    objPickerCellInfo.hostsideAsset = xRayCellInfo.hostsideAsset = BoardState();
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
    RedrawOverlays();
    if (IsXRayInUse())
        SetXRayElementListDataSource(xRayCellInfo.gridPos);
    UpdateEmbeddedConfigTabs();
    const PexlarFuncRPC &hook = boardInspectorConfig->rpcDefs.CustomBoardPostLoadRPC;
    if (hook.IsValid())
        hook.ExecuteStatic({ToValue(this), Value(isReordered)});
}

void BoardInspectorController::ShowBoardAfterPlay() {
    boardController->View().Host()->SetActive(true);
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
}

void BoardInspectorController::FollowLevel() {
    if (shownBoard == BoardState())
        return;
    LoadBoard();
    SetOtherDataListViewDataSource();
    if (BoardState())
        RefreshRuntimeColorPanel(*BoardState());
}

void BoardInspectorController::Refresh() {
    // The level and its parts are other objects now.
    UnRegisterAllSubAssetInspectors();
    CloseConfigInspectors();
    toolBar->EndWinRate();
    hasOtherParts = false;
    LoadBoard();
    SetOtherDataListViewDataSource();
    if (BoardState())
        RefreshRuntimeColorPanel(*BoardState());
    if (levelFields)
        PexlarUtils::DestroyChildrenImmediate(*levelFields);
    ShowLevelFields();
}

AbstractInspectorController::Snapshot BoardInspectorController::CloneAssetState(Object *) {
    // Without a board the level's fields still have their history.
    const BoardStateDefinition *const state = BoardState();
    const Snapshot snapshot((state ? CopyOf(*state) : CreateAsset<BoardStateDefinition>()).release(), EndAndDelete());
    placesBeside[snapshot.get()] = {levelInspector ? levelInspector->HistoryPlace() : 0, cellShift};
    return snapshot;
}

void BoardInspectorController::RestoreState(const Snapshot &snapshot) {
    const auto *const former = dynamic_cast<const BoardStateDefinition *>(snapshot.get());
    if (!former)
        return;
    if (playableBoardController())
        SetMode(ESelectMode::Place);
    const PlaceBeside beside = placesBeside[former];
    if (levelInspector && levelInspector->HistoryPlace() != beside.ofLevel)
        levelInspector->GoTo(beside.ofLevel);
    FollowLevel();
    if (!BoardState())
        return;
    ShiftNamedCells(beside.cellShift - cellShift);
    BoardStateDefinition &state = *BoardState();
    RestoreDefinitions(*former);
    state.boardModel = former->boardModel;
    state.blockGoalSet = former->blockGoalSet;
    state.runtimeColorInfo = former->runtimeColorInfo;
    RefreshRuntimeColorPanel(state);
    const bool hasOtherColors = std::exchange(state.colorFactory, former->colorFactory) != former->colorFactory;
    if (hasOtherColors)
        SetOtherDataListViewDataSource();
    if (!editor || hasOtherColors || state.boardModel.Size().XY() != boardController->Board().GridSize())
        return LoadBoard();
    SetGoalsDataSource();
    boardController->GetSimulator().UpdateBlockGoalSet(state.CreateBlockGoalSet());
    editor->Restore(state.boardModel);
    ShowEditedBoard();
    boardViewer->UpdateBlockGoalViews(GetOverlayRedrawFlags(), true);
    if (IsXRayInUse())
        SetXRayElementListDataSource(xRayCellInfo.gridPos);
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
    if (countsOf() != before) {
        SetGoalsDataSource();
        ShowGoalsOverBoard();
    }
    return result;
}

bool BoardInspectorController::OnSave() {
    if (!Dirty())
        return false;
    if (playableBoardController())
        SetMode(ESelectMode::Place);
    SyncDefinitions().ShowNotification(*editorConfig);
    const bool hadOtherParts = std::exchange(hasOtherParts, false);
    isSaving = true;
    const bool isSaved = AbstractInspectorController::OnSave();
    isSaving = false;
    hasOtherParts = hadOtherParts && !isSaved;
    // Its history begins anew after this one's.
    if (isSaved) {
        cellShift = {};
        placesBeside = {{CurrentAssetState().get(), {}}};
    }
    // From here on changes are counted from what the file has now.
    if (isSaved && editor)
        editor.emplace(boardController->Board(), *BoardState(), *boardInspectorConfig, boardServices.get());
    return isSaved;
}

void BoardInspectorController::OnCheck() {
    if (InEmbeddedConfigWorkflow())
        return;
    SyncDefinitions().ShowNotification(*editorConfig);
    // What a save brings along by itself isn't missing.
    const PexlarFuncRPC &beforeSaving = editorConfig->MainConfig()->rpcDefs.assetPreSaveRPC;
    if (beforeSaving.IsValid())
        beforeSaving.ExecuteStatic({ToValue(assetToEdit.Get())});
    ValidationReport(GetTransform()).Check(assetToEdit.Get(), assetPath());
}

void BoardInspectorController::ApplyEdit() {
    BoardState()->boardModel = editor->Store();
    boardController->Board().FreeBlocks();
    SetDirty();
}

void BoardInspectorController::ResizeBoard(const std::string &button) {
    if (!editor || curSelectMode == ESelectMode::Play || InEmbeddedConfigWorkflow())
        return;
    struct Change {
        Vector2Int delta;
        bool shifts = false;
    };
    const std::map<std::string_view, Change> changes{
        {"+Right", {{1, 0}}}, {"-Right", {{-1, 0}}}, {"+Left", {{1, 0}, true}},   {"-Left", {{-1, 0}, true}},
        {"+Top", {{0, 1}}},   {"-Top", {{0, -1}}},   {"+Bottom", {{0, 1}, true}}, {"-Bottom", {{0, -1}, true}}};
    const auto found = changes.find(button);
    const Change change = found == changes.end() ? Change() : found->second;
    const PexlarError result = editor->Resize(change.delta, change.shifts, boardInspectorConfig->minBoardSize,
                                              boardInspectorConfig->maxBoardSize);
    if (!result.NoError())
        return result.ShowNotification(*editorConfig);
    if (change.shifts)
        ShiftNamedCells(change.delta);
    ApplyEdit();
    // Its views and mechanics know the old size.
    LoadBoard();
}

void BoardInspectorController::Describe(TypeDescription<BoardInspectorController> type) {
    using Self = BoardInspectorController;
    type.Base<AbstractInspectorController>()
        .Fields<&Self::boardViewer, &Self::mainTabs, &Self::selectionMenuManager, &Self::brushLabel, &Self::levelFields,
                &Self::blockMgrSettings, &Self::xraySettings, &Self::blockGoalUISettings, &Self::overlayUISettings,
                &Self::otherDataSettings, &Self::play, &Self::toolBar, &Self::resizer, &Self::blockRemapToggle>()
        .Method<&Self::OnMainTabSelect>("OnMainTabSelect")
        .Method<&Self::OnBlockManagementTabSelect>("OnBlockManagementTabSelect")
        .Method<&Self::OnRestartPlaymode>("OnRestartPlaymode")
        .Method<&Self::OnRCWEnableToggle>("OnRCWEnableToggle")
        .Method<&Self::OnResizerStateChanged>("OnResizerStateChanged")
        .Method<&Self::ResizeBoard>("ResizeBoard")
        .Method<&Self::TogglePlaceRemove>("TogglePlaceRemove")
        .Method<&Self::ToggleLayer>("ToggleLayer")
        .Method<&Self::ChooseLook>("ChooseLook")
        .Method<&Self::OnToggleBlockRemap>("OnToggleBlockRemap")
        .Method<&Self::OnPaintBoard>("OnPaintBoard")
        .Method<&Self::OnCheck>("OnCheck")
        .Method<&Self::OnShowInfoSpawners>("OnShowInfoSpawners")
        .Method<&Self::OnAddSpawnerClicked>("OnAddSpawnerClicked")
        .Method<&Self::OnDeleteSpawnerClicked>("OnDeleteSpawnerClicked")
        .Method<&Self::OnRenameSpawner>("OnRenameSpawner")
        .Method<&Self::OnDuplicateSpawner>("OnDuplicateSpawner")
        .Method<&Self::OnAddBlockGoalClicked>("OnAddBlockGoalClicked")
        .Method<&Self::OnDeleteBlockGoalClicked>("OnDeleteBlockGoalClicked");
}
void BoardInspectorController::BlockManagementSettings::Describe(TypeDescription<BlockManagementSettings> type) {
    using Self = BlockManagementSettings;
    type.Fields<&Self::elementTabs, &Self::blockDefinitionList, &Self::blockVariantsInspector,
                &Self::blockInspectorContainer, &Self::modifierDefinitionList, &Self::modifierVariantsInspector,
                &Self::modifierInspectorContainer, &Self::tileList>();
}
void BoardInspectorController::XRayTabSettings::Describe(TypeDescription<XRayTabSettings> type) {
    using Self = XRayTabSettings;
    type.Fields<&Self::boardElementListView, &Self::variantsInspector, &Self::inspectorContainer>();
}
void BoardInspectorController::GoalTabSettings::Describe(TypeDescription<GoalTabSettings> type) {
    type.Fields<&GoalTabSettings::blockGoalListView>();
}
DESCRIBED_TYPE(BoardInspectorController, "LevelEditor.BoardInspectorController")

}
