#include "LevelEditor/Board/BoardInspectorController.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/ListViewBlockGoal.h"
#include "LevelEditor/Board/ListViewXRayBlocks.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Soak/QuietBoardServices.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/SceneTree.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using CellType = GridCellInfo::ECellType;
using DragState = BoardDragState;
using Context = PexlarError::ErrorContext;

// --- Its life ---

void BoardInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                          const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
    if (!boardInspectorConfig) {
        config->ShowNotifyAutohide("BoardInspector not configured!");
        return;
    }
    boardViewerEventSet = std::make_shared<EventSet>();
    boardViewerEventSet->OnBoardClick = {this, &BoardInspectorController::DoBoardClickOp};
    boardViewerEventSet->OnRawClick = {this, &BoardInspectorController::OnBoardPointerClick};
    boardViewerEventSet->OnMouseUp = {this, &BoardInspectorController::OnMouseUp};
    boardViewer->ActivateEventSet(boardViewerEventSet, true);
    boardViewer->GetMoveCountDelegate = [this] { return GetLevelMoveCount(); };
    LoadBoard();
    PushUndoState(CloneAssetState(nullptr));
    ShowChoices();
    ShowOverlayChoices();
    ShowLevelFields();
    if (hotKeyManager) {
        constexpr std::string_view context = PexlarHotKeyMappingDefinition::CONTEXT_TOGGLEPLACEREMOVE;
        hotKeyManager->RegisterContextAction(context, {{.funcName = "TogglePlaceRemove"}, this});
        hotKeyManager->ActivateContext(context);
    }
}

void BoardInspectorController::OnDestroyed() {
    if (boardViewerEventSet)
        boardViewerEventSet->RemoveAllListeners();
    if (boardViewer)
        ClearBoard();
    AbstractInspectorController::OnDestroyed();
}

// The level's other fields stand in the inspector for any asset, which saves with this one.
void BoardInspectorController::ShowLevelFields() {
    const AssetTypeInfo *const plain = editorConfig->MainConfig()->GetAssetTypeInfo("DataAsset");
    if (!levelFields || !plain || !plain->inspector)
        return;
    AbstractInspectorController *const fields = Instantiate(plain->inspector.Get(), levelFields.Get());
    fields->InitializeWithParent(assetToEdit.Get(), editorConfig.Get(), this);
    RegisterSubAssetInspector(fields);
    // One button saves all.
    constexpr float untilItIsMade = 0.02f;
    StartRoutine(WaitAndExecute(untilItIsMade, {this, [fields = Ref(fields)] {
                                                    const SaveUndoHelper *const strip =
                                                        fields ? fields->saveUndoInstance.Get() : nullptr;
                                                    if (Transform *const save =
                                                            strip ? strip->GetTransform()->Find("Save") : nullptr)
                                                        save->Host()->SetActive(false);
                                                }}));
}

BoardStateDefinition *BoardInspectorController::BoardState() const {
    if (const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(assetToEdit.Get()))
        return level->ActiveBoardState().Get();
    return dynamic_cast<BoardStateDefinition *>(assetToEdit.Get());
}

int32_t BoardInspectorController::GetLevelMoveCount() const {
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(assetToEdit.Get());
    return level ? level->MoveCount() : -1;
}

// --- The board ---

void BoardInspectorController::ClearBoard() {
    editor.reset();
    boardViewer->ClearBoardController();
    boardController.reset();
}

void BoardInspectorController::LoadBoard() {
    ClearBoard();
    const BoardStateDefinition *const state = BoardState();
    if (!state || !state->boardDefinition)
        return;
    const EditedFile *const file = FileOfAsset();
    if (file && AssetStore::Current().EditedWith(*state) != file) {
        editorConfig->ShowNotifyAutohide("The board belongs to " + state->Identifier() + ": open it there");
        return;
    }
    try {
        LoadBoard(*state);
    } catch (const std::exception &error) {
        ClearBoard();
        editorConfig->ShowNotifyAutohide(Format("The board can't be shown: {0}", error.what()), 8,
                                         Norvex::NotifySequence::None, Norvex::InfoType::Warning);
    }
}

void BoardInspectorController::LoadBoard(const BoardStateDefinition &state) {
    {
        // Without a game its rules come from the files.
        std::optional<BaseBoardServices> base;
        if (!Norvex::RootProjectContext::Instance())
            base.emplace();
        boardServices = std::make_unique<QuietBoardServices>(BoardServices::Current(), nullptr, false);
    }
    const int32_t depth = std::max(boardInspectorConfig->MaxBoardDepth() + 1, state.boardModel.Size().z);
    roomyState = CopyOf(state);
    roomyState->boardModel.layers.resize(size_t(depth));
    boardController = BoardController::Create(*roomyState, {.services = boardServices.get()});
    editor.emplace(boardController->Board(), state, *boardInspectorConfig, boardServices.get());
    // What mechanics do before a game belongs to the game.
    editor->Restore(state.boardModel);
    objPickerCellInfo.hostsideAsset = BoardState();
    SetGoalsDataSource();
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
    RedrawOverlays();
}

void BoardInspectorController::Refresh() {
    LoadBoard();
    // The level is another object now.
    UnRegisterAllSubAssetInspectors();
    if (levelFields)
        PexlarUtils::DestroyChildrenImmediate(*levelFields);
    ShowLevelFields();
}

AbstractInspectorController::Snapshot BoardInspectorController::CloneAssetState(Object *) {
    const BoardStateDefinition *const state = BoardState();
    return state ? Snapshot(CopyOf(*state).release(), EndAndDelete()) : nullptr;
}

void BoardInspectorController::RestoreState(const Snapshot &snapshot) {
    const auto *const former = dynamic_cast<const BoardStateDefinition *>(snapshot.get());
    if (!former || !editor)
        return;
    BoardStateDefinition &state = *BoardState();
    state.boardModel = former->boardModel;
    state.blockGoalSet = former->blockGoalSet;
    if (state.boardModel.Size().XY() != boardController->Board().GridSize())
        return LoadBoard();
    SetGoalsDataSource();
    editor->Restore(state.boardModel);
    boardViewer->SyncBoardViewWithModel(GetOverlayRedrawFlags());
    RedrawOverlays();
    if (curSelectMode == ESelectMode::XRay)
        SetXRayElementListDataSource(xRayCellInfo.gridPos);
}

bool BoardInspectorController::OnSave() {
    if (!Dirty())
        return false;
    const PexlarFuncRPC &synchronise = boardInspectorConfig->rpcDefs.SyncDefinitionsCallback;
    if (synchronise.IsValid())
        synchronise.ExecuteStatic({ToValue(this)}).ShowNotification(*editorConfig);
    const bool isSaved = AbstractInspectorController::OnSave();
    // From here on changes are counted from what the file has now.
    if (isSaved && editor)
        editor.emplace(boardController->Board(), *BoardState(), *boardInspectorConfig, boardServices.get());
    return isSaved;
}

void BoardInspectorController::ApplyEdit() {
    BoardState()->boardModel = editor->Store();
    boardController->Board().FreeBlocks();
    SetDirty();
}

void BoardInspectorController::ResizeBoard(const std::string &button) {
    if (!editor || button.size() < 2 || curSelectMode == ESelectMode::Play)
        return;
    const int32_t sign = button.front() == '+' ? 1 : -1;
    const std::string side = button.substr(1);
    const bool isSideways = side == "Left" || side == "Right", shifts = side == "Left" || side == "Bottom";
    const Vector2Int delta = isSideways ? Vector2Int(sign, 0) : Vector2Int(0, sign);
    const PexlarError result =
        editor->Resize(delta, shifts, boardInspectorConfig->minBoardSize, boardInspectorConfig->maxBoardSize);
    if (!result.NoError())
        return result.ShowNotification(*editorConfig);
    ApplyEdit();
    // Its views and mechanics know the old size.
    LoadBoard();
}

// --- What the user chooses ---

int32_t BoardInspectorController::GetOverlayRedrawFlags() const {
    return curSelectMode == ESelectMode::XRay   ? BoardOverlayManager::XRayMode
           : curSelectMode == ESelectMode::Play ? BoardOverlayManager::PlayMode
                                                : BoardOverlayManager::EditMode;
}

void BoardInspectorController::SetMode(ESelectMode mode) {
    const ESelectMode before = std::exchange(curSelectMode, mode);
    if ((before == ESelectMode::XRay) != (mode == ESelectMode::XRay))
        ShowXRay(mode == ESelectMode::XRay);
    selectionModeCombo->SetSelectedIndexWithoutNotify(int32_t(mode));
    layerSelectCombo->Host()->SetActive(mode == ESelectMode::Remove);
}

void BoardInspectorController::OnSelectionModeChanged(int index, const std::shared_ptr<Norvex::IconListItem> &) {
    SetMode(ESelectMode(index));
}

void BoardInspectorController::TogglePlaceRemove(const std::string &) {
    SetMode(curSelectMode == ESelectMode::Place ? ESelectMode::Remove : ESelectMode::Place);
}

void BoardInspectorController::OnLayerSelectChanaged(int32_t index, const std::string &text) {
    const bool isBlock = PexlarUtils::IsNumeric(text);
    objPickerCellInfo.cellTypeRemoval = isBlock ? CellType::Block : CellType::Tile;
    objPickerCellInfo.layerType = isBlock ? index : text == "Spawner";
}

namespace {

using Item = std::shared_ptr<Norvex::IconListItem>;
using Look = std::shared_ptr<GridCellInfo>;

std::vector<Item> LooksOfTile(const DataAsset *asset, const PexlarConfigBoardInspector &config) {
    std::vector<Item> looks;
    const auto add = [&](std::string name, TileData tile) {
        Look look = std::make_shared<GridCellInfo>();
        look->selectedTileModel = std::make_shared<TileData>(std::move(tile));
        looks.push_back(
            std::make_shared<Norvex::IconListItem>(std::move(name), config.tileEditSettings.iconOverride.Get(), look));
    };
    TileData hole;
    hole.isEmpty = true;
    add("Tile", {});
    add("Hole", hole);
    const auto spawners = BoardEditingUtil::GetAvailableSpawners<BoardEditingUtil::SpawnersByName>(asset);
    for (const auto &[name, spawner] : spawners.container) {
        TileData tile;
        tile.spawnerFactory = spawner;
        add(name, tile);
    }
    return looks;
}

}

void BoardInspectorController::ShowChoices() {
    selectionModeCombo->SetTexts({"Place", "Remove", "Inspect"});
    selectionModeCombo->OnSelect.Add({this, &BoardInspectorController::OnSelectionModeChanged});
    std::vector<std::string> layers;
    for (int32_t layer = 0; layer <= boardInspectorConfig->MaxBoardDepth(); layer++)
        layers.push_back(std::to_string(layer));
    layers.insert(layers.end(), {"Tile", "Spawner"});
    layerSelectCombo->SetTexts(layers);
    layerSelectCombo->OnSelect.Add(
        {this, [this](int index, const Item &item) { OnLayerSelectChanaged(index, item->name); }});
    layerSelectCombo->SetSelectedIndex(boardInspectorConfig->DefaultDepth());
    SetMode(ESelectMode::Place);

    using Flags = ElementSettingFlags;
    constexpr Vector2 iconSize(48, 48);
    const auto elements = boardInspectorConfig->GetBoardElementList(Flags::Placeable, false, true, true, iconSize);
    const auto modifiers = boardInspectorConfig->GetBoardElementList(Flags::Placeable, true, false, false, iconSize);
    std::vector<Item> items = elements->Items();
    items.push_back(std::make_shared<Norvex::IconListItem>(std::string(Norvex::comboSeparator)));
    items.back()->isSeparator = true;
    items.insert(items.end(), modifiers->begin(), modifiers->end());
    blockDefinitionList->Selected.Add({this, &BoardInspectorController::OnElementChosen});
    variantList->Selected.Add({this, &BoardInspectorController::OnLookChosen});
    blockMgrSettings.blockVariantsInspector->OnBlockElementUpdate->Updated.Add(
        {this, &BoardInspectorController::OnBlockDataUpdate});
    xraySettings.variantsInspector->OnBlockElementUpdate->Updated.Add(
        {this, &BoardInspectorController::OnBlockDataUpdate});
    xraySettings.boardElementListView->Selected.Add({this, &BoardInspectorController::OnSelectXRayBlockItem});
    xraySettings.boardElementListView->DeleteClicked.Add({this, &BoardInspectorController::OnXRayDeleteBlockElement});
    blockGoalUISettings.blockGoalListView->OnDataChanged.Add({this, &BoardInspectorController::OnBlockGoalChanged});
    blockDefinitionList->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
    blockDefinitionList->SetSelectedIndex(0);
}

void BoardInspectorController::OnElementChosen(int index) {
    BoardElementInfo *const info = (*blockDefinitionList->DataSource())[index]->DataAs<BoardElementInfo *>();
    objPickerCellInfo.ResetBlockElementData(true);
    const bool isTile = dynamic_cast<TileEditSettings *>(info);
    variantList->Host()->SetActive(isTile);
    if (!isTile)
        return ShowVariants(*info);
    blockMgrSettings.blockVariantsInspector->Deactivate();
    variantList->SetDataSource(
        std::make_shared<Norvex::IconList>(LooksOfTile(assetToEdit.Get(), *boardInspectorConfig)));
    variantList->SetSelectedIndex(0);
    OnLookChosen(0);
}

void BoardInspectorController::ShowVariants(BoardElementInfo &info) {
    BlockData &data = *objPickerCellInfo.selectedBlockData;
    if (const auto *const modifier = dynamic_cast<const ModifierDefInfo *>(&info))
        data.modifiers = {BoardEditingUtil::CreateBlockModifierData(*modifier->definition, 0, -1)};
    else if (const auto *const block = dynamic_cast<const BlockDefInfo *>(&info))
        data.blockDefinition = block->definition;
    blockMgrSettings.blockVariantsInspector->Initialize(objPickerCellInfo, *boardInspectorConfig,
                                                        blockMgrSettings.blockInspectorContainer.Get(), this);
}

void BoardInspectorController::OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state) {
    using State = BlockDataUpdateEvent::DirectEditModeState;
    if (state == State::DirectEditActive) {
        if (EditBoardElement(cell, ESelectMode::Place).NoError() && curSelectMode == ESelectMode::XRay)
            SetXRayElementListDataSource(xRayCellInfo.gridPos);
    } else if (state == State::Disabled && curSelectMode == ESelectMode::Remove)
        SetMode(ESelectMode::Place);
}

void BoardInspectorController::OnLookChosen(int index) {
    if (index < 0 || index >= variantList->DataSource()->Count())
        return;
    const Look look = (*variantList->DataSource())[index]->DataAs<Look>();
    objPickerCellInfo.cellTypePlacement = look->cellTypePlacement;
    *objPickerCellInfo.selectedBlockData = *look->selectedBlockData;
    objPickerCellInfo.selectedTileModel = look->selectedTileModel;
    SetMode(ESelectMode::Place);
}

// --- Overlays ---

void BoardInspectorController::ShowOverlayChoices() {
    const std::vector<std::string> &enabled =
        UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings.enabledOverlays;
    std::vector<Item> items;
    std::vector<int> chosen;
    for (BoardInspectorOverlaySettings::OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        if (!entry.enabled)
            continue;
        if (std::ranges::count(enabled, entry.displayName))
            chosen.push_back(int(items.size()));
        items.push_back(std::make_shared<Norvex::IconListItem>(entry.displayName, nullptr, &entry));
    }
    overlayList->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
    overlayList->SelectionChanged.Add({this, &BoardInspectorController::OnOverlaysChosen});
    overlayList->SetSelectedIndices(chosen);
    OnOverlaysChosen();
}

void BoardInspectorController::OnOverlaysChosen() {
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    std::vector<std::string> &enabled = user.boardInspectorSettings.enabledOverlays;
    const std::vector<std::string> before = std::exchange(enabled, {});
    boardInspectorConfig->overlaySettings.ResetOverlayVisibilty();
    for (const int index : overlayList->SelectedIndices()) {
        auto &entry = *(*overlayList->DataSource())[index]->DataAs<BoardInspectorOverlaySettings::OverlayEntry *>();
        entry.enableOverlay = true;
        enabled.push_back(entry.displayName);
    }
    if (enabled != before)
        user.SaveSettings();
    RedrawOverlays();
}

void BoardInspectorController::RedrawOverlays() {
    if (!boardController)
        return;
    boardViewer->BoardOverlayMgr()->RedrawBoardElementOverlays({.boardModel = &boardController->Board(),
                                                                .hideLayerDelegate = [](int32_t) { return false; },
                                                                .boardStateDef = BoardState()});
}

// --- The pointer ---

void BoardInspectorController::OnBoardPointerClick(PexlarBoardViewer &viewer, PointerEvent &event) {
    constexpr std::array shift{KeyCode::LeftShift, KeyCode::RightShift};
    if (event.button != PointerButton::Left || PexlarUtils::GetAnyKeyStillDown(shift))
        return;
    usedGridKeys.clear();
    lastGridKeyPlaced.reset();
    viewer.CheckBoardClick(event, DragState::None);
}

void BoardInspectorController::OnMouseUp(PexlarBoardViewer &viewer, PointerEvent &event) {
    if (event.isDragging && objPickerCellInfo.dragState == DragState::Dragging)
        viewer.CheckBoardClick(event, DragState::DragEnd);
}

void BoardInspectorController::DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, DragState state) {
    const auto *const tile = hit ? hit->collider->GetComponent<TileView>() : nullptr;
    if (editor && curSelectMode == ESelectMode::XRay && tile && state == DragState::None)
        return OnXRayClick(tile->gridKey);
    if (!editor || (curSelectMode != ESelectMode::Place && curSelectMode != ESelectMode::Remove))
        return;
    GridCellInfo &cell = objPickerCellInfo;
    viewer.BoardOverlayMgr()->SetSelectorActive(true);
    cell.dragState = state;
    if (!tile)
        return TryFinishDragging(cell, false);
    const Vector2Int gridKey = tile->gridKey;
    if (!usedGridKeys.insert(GridToHashKey(gridKey)).second && state != DragState::DragEnd)
        return;
    cell.gridPos = cell.logicalGridPos = gridKey;
    if (!lastGridKeyPlaced) {
        cell.curDirVector = cell.prevDirVector = cell.initialDirVector = {};
        cell.initialGridPos = gridKey;
    } else {
        const Vector2Int step = gridKey - *lastGridKeyPlaced;
        cell.prevDirVector = cell.curDirVector;
        cell.curDirVector = {std::clamp(step.x, -1, 1), std::clamp(step.y, -1, 1)};
        if (cell.initialDirVector == Vector2Int())
            cell.initialDirVector = cell.curDirVector;
    }
    constexpr std::array alt{KeyCode::LeftAlt, KeyCode::RightAlt};
    if (curSelectMode == ESelectMode::Remove && cell.cellTypeRemoval == CellType::Block &&
        PexlarUtils::GetAnyKeyStillDown(alt)) {
        GridCellInfo modifiers = cell.Clone();
        modifiers.cellTypeRemoval = CellType::Modifier;
        modifiers.selectedBlockData->modifiers.clear();
        EditBoardElement(modifiers, curSelectMode);
    } else
        EditBoardElement(cell, curSelectMode);
    lastGridKeyPlaced = gridKey;
}

// --- Edits ---

PexlarError BoardInspectorController::EditBoardElement(GridCellInfo &cell, ESelectMode mode) {
    PexlarError placeable(Context::AddElement), result;
    if (mode == ESelectMode::Place) {
        if (HandleSpecialPlacementBehavior(cell, result) && IsBlockPlaceable(cell, placeable) && !cell.EndDragOp())
            result = editor->PlaceBoardElement(cell);
    } else if (mode == ESelectMode::Remove) {
        if (!cell.EndDragOp())
            result = editor->RemoveBoardElement(cell);
    } else
        result = {Context::EditElement, PexlarError::ErrorType::Exception, "Invalid mode"};
    if (!result.NoError()) {
        result.ShowNotification(*editorConfig);
        return result;
    }
    boardViewer->BoardOverlayMgr()->SelectBlock(cell.gridPos.value_or(cell.GridPosForEdit()), true);
    TryFinishDragging(cell, true);
    const PexlarConfigBoardInspector::RPCs &hooks = boardInspectorConfig->rpcDefs;
    const PexlarFuncRPC &hook = mode == ESelectMode::Place ? hooks.AddBlockCallback : hooks.RemoveBlockCallback;
    // They follow what has changed the board.
    if (hook.IsValid() && placeable.NoError() && !cell.EndDragOp())
        hook.ExecuteStatic({ToValue(this), Value::Box(std::make_shared<GridCellInfo>(cell))})
            .ShowNotification(*editorConfig);
    placeable.ShowNotification(*editorConfig);
    return result;
}

void BoardInspectorController::TryFinishDragging(const GridCellInfo &cell, bool clickedBoardViewer) {
    BoardOverlayManager &overlays = *boardViewer->BoardOverlayMgr();
    if (clickedBoardViewer ? cell.dragState == DragState::Dragging
                           : !cell.EndDragOp() || overlays.NumSelectorsActive() == 0)
        return;
    overlays.DisableAllSelectors();
    overlays.SetSelectorActive(false);
    ApplyEdit();
    boardViewer->SyncBoardViewWithModel(GetOverlayRedrawFlags());
    RedrawOverlays();
}

bool BoardInspectorController::IsBlockPlaceable(const GridCellInfo &cell, PexlarError &error) {
    if (cell.cellTypePlacement != CellType::Block && cell.cellTypePlacement != CellType::Modifier)
        return true;
    const BlockData &data = *cell.selectedBlockData;
    const NamedAsset *element = data.blockDefinition.Get();
    const VariantDefinition *variant =
        data.blockDefinition ? data.blockDefinition->TryGetVariant(data.FirstVariantIndex()) : nullptr;
    if (!element && !data.modifiers.empty()) {
        element = data.modifiers.front().modifierDefinition.Get();
        variant = data.modifiers.front().modifierDefinition->Variant();
    }
    if (!element)
        return true;
    const auto refuse = [&](std::string_view reason) {
        error.SetException(reason);
        return false;
    };
    const auto listOf = [&](const Blocklist::Names &lists) -> const std::vector<std::string> * {
        const auto found = lists.find(element->Name());
        return found == lists.end() ? nullptr : &found->second;
    };
    const auto *const black = listOf(boardInspectorConfig->blockList.blacklist);
    const auto *const white = listOf(boardInspectorConfig->blockList.whitelist);
    if (black && white)
        return refuse(element->Name() + " in Blacklist and Whitelist");
    if (!black && !white)
        return true;

    const BoardModel &board = boardController->Board();
    const Vector2Int size = variant ? variant->gridSize : Vector2Int::One;
    for (int32_t layer = 0; layer < board.Size().z; layer++) {
        std::vector<std::string_view> present;
        const BlockModel *last = nullptr;
        for (const Vector2Int &offset : GridCells(size)) {
            const Vector2Int place = cell.GridPosForEdit() + Vector2Int(offset.x, -offset.y);
            if (const BlockModel *const block = board.TryGetBlockModel(Vector3Int(place, layer))) {
                present.push_back(block->name.Text());
                last = block;
            }
        }
        if (last) {
            for (const ModifierVariant &modifier : last->modifiers)
                present.push_back(modifier.name.Text());
        }
        for (const std::string_view name : present) {
            if (black && std::ranges::count(*black, name))
                return refuse("Can't place because of blacklist");
            if (white && std::ranges::count(*white, name))
                return true;
        }
    }
    return !white || refuse("Can't place because of whitelist");
}

// --- Paths ---

void BoardInspectorController::PlaceVariant(GridCellInfo &cell, const VariantDefinition &variant, BlockType type,
                                            PexlarError &error) {
    BlockData &data = *cell.selectedBlockData;
    const DirectionToVariantMaps &maps = boardInspectorConfig->boardInspectorUiSettings.directionVariantMapping;
    if (const PexlarFuncRPC *const hook = maps.GetCustomRPC(data.blockDefinition->Name()))
        hook->ExecuteStatic({Value(int32_t(type)), Value::Box(std::make_shared<GridCellInfo>(cell)),
                             ToValue(const_cast<VariantDefinition *>(&variant))});
    data.variants.front().variantIndex = variant.index;
    data.variants.front().dataFields = variant.dataFields;
    error = editor->PlaceBoardElement(cell);
}

// The pieces of a path follow the stroke. False where that has placed all that there is to place.
bool BoardInspectorController::HandleSpecialPlacementBehavior(GridCellInfo &cell, PexlarError &error) {
    const DirectionToVariantMaps &maps = boardInspectorConfig->boardInspectorUiSettings.directionVariantMapping;
    const BlockData &data = *cell.selectedBlockData;
    error = Context::EditElement;
    const std::string name =
        cell.cellTypePlacement == CellType::Block && data.blockDefinition ? data.blockDefinition->Name() : "";
    const Vector2Int none;
    if (name.empty() || !maps.HasBlockName(name) || (cell.curDirVector == none && !cell.EndDragOp()))
        return true;
    const auto tryPlace = [&](std::vector<Vector2Int> steps, BlockType type, const std::optional<Vector2Int> &place) {
        const VariantDefinition *const variant = maps.GetVariantDef(name, steps, type);
        if (!variant)
            return false;
        cell.logicalGridPos = place;
        PlaceVariant(cell, *variant, type, error);
        return true;
    };
    if (!cell.EndDragOp()) {
        const bool isFirstStep = cell.prevDirVector == none;
        if (!maps.GetVariantDef(name, {cell.curDirVector}, BlockType::Body))
            return false;
        if (isFirstStep)
            cell.CacheSelectedBlockData();
        tryPlace({cell.curDirVector}, BlockType::Body, cell.logicalGridPos);
        if (!error.NoError())
            return false;
        if (isFirstStep) {
            if (!tryPlace({cell.curDirVector}, BlockType::Start, lastGridKeyPlaced)) {
                cell.logicalGridPos = lastGridKeyPlaced;
                error = editor->PlaceBoardElement(cell);
            }
        } else if (cell.curDirVector != cell.prevDirVector)
            tryPlace({cell.prevDirVector, cell.curDirVector}, BlockType::Body, lastGridKeyPlaced);
        return false;
    }
    const Vector2Int end = lastGridKeyPlaced.value_or(*cell.gridPos), beyond = *cell.gridPos - end;
    if (!tryPlace({cell.prevDirVector}, BlockType::End, end) && beyond != cell.prevDirVector)
        tryPlace({cell.prevDirVector, beyond}, BlockType::End, end);
    if (error.NoError() && cell.gridPos == cell.initialGridPos)
        tryPlace({beyond, cell.initialDirVector}, BlockType::End, cell.initialGridPos);
    cell.RestoreCachedSelectedBlockData();
    return false;
}

void BoardInspectorController::Describe(TypeDescription<BoardInspectorController> type) {
    using Self = BoardInspectorController;
    type.Base<AbstractInspectorController>()
        .Fields<&Self::boardViewer, &Self::blockDefinitionList, &Self::variantList, &Self::selectionModeCombo,
                &Self::layerSelectCombo, &Self::overlayList, &Self::levelFields>()
        .Method<&Self::ResizeBoard>("ResizeBoard")
        .Method<&Self::TogglePlaceRemove>("TogglePlaceRemove")
        .Fields<&Self::blockGoalUISettings, &Self::blockMgrSettings, &Self::xraySettings>()
        .Method<&Self::OnAddBlockGoalClicked>("OnAddBlockGoalClicked")
        .Method<&Self::OnDeleteBlockGoalClicked>("OnDeleteBlockGoalClicked");
}
void BoardInspectorController::BlockGoalUISettings::Describe(TypeDescription<BlockGoalUISettings> type) {
    type.Fields<&BlockGoalUISettings::blockGoalListView>();
}
void BoardInspectorController::XRayTabSettings::Describe(TypeDescription<XRayTabSettings> type) {
    using Self = XRayTabSettings;
    type.Fields<&Self::palette, &Self::stack, &Self::boardElementListView, &Self::variantsInspector,
                &Self::inspectorContainer>();
}
void BoardInspectorController::BlockManagementSettings::Describe(TypeDescription<BlockManagementSettings> type) {
    type.Fields<&BlockManagementSettings::blockVariantsInspector, &BlockManagementSettings::blockInspectorContainer>();
}
DESCRIBED_TYPE(BoardInspectorController, "LevelEditor.BoardInspectorController")

}
