/*
 * Edits the links between conveyor belts, and lets the user choose the two cells of a link by
 * clicking on a board. A choice starts at a cell field and runs either in a dialog with its own
 * board or on the viewer that was passed to SetBoardData. GridEditContext holds its state, and a
 * click passes through VerifyCell before it is stored there. OnApply writes the cell into the
 * field, and OnItemDataChanged copies the fields into the record. Only one choice can be open, and
 * whatever replaces the fields must end it first through EndChoice.
 */
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Foundation/Text.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "LevelEditor/Workbench/TemplateDialog.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <algorithm>

namespace LevelEditor {

using BeltInspector = ConveyorBeltConfigInspectorController;
using OverlayEntry = BoardInspectorOverlaySettings::OverlayEntry;

// Only the display name is put into lower case, so the name in the house rules must be in lower
// case to be found.
static bool ShowsLinks(const OverlayEntry &entry) {
    return ToLower(entry.displayName).find(HouseRules::Current().names.conveyorOverlay) != std::string::npos;
}

// --- State while choosing cells ---

void BeltInspector::GridEditContext::SetBoardData(PexlarBoardViewer *viewer, MatchGame::BoardStateDefinition *state) {
    // The old viewer gets its default events back before it is forgotten; otherwise its clicks
    // would still come to this inspector.
    if (boardViewer)
        boardViewer->RestoreDefaultEventSet();
    boardViewer = viewer;
    boardStateDefinition = state;
}

void BeltInspector::GridEditContext::Set(Norvex::DesktopDialog *newDialog, std::shared_ptr<GridField> field) {
    if (InWorkflow)
        return;
    dialog = newDialog;
    // The choice starts at the field's own value, so pressing OK without a click changes nothing.
    selectedGridKey = field->Value;
    currentVectorField = std::move(field);
    InWorkflow = true;
    NewValueSet = false;
}

void BeltInspector::GridEditContext::SetNewGridPos(List &list) {
    // An equal cell doesn't count as new, and Clear then reports no success. With (2, 3) in the
    // field and (4, 3) selected, the field becomes (4, 3) and the list is updated.
    if (!currentVectorField || selectedGridKey == currentVectorField->Value)
        return;
    currentVectorField->Value = selectedGridKey;
    list.UpdateItemDataSource();
    NewValueSet = true;
}

void BeltInspector::GridEditContext::Clear(PexlarConfig &config) {
    // Reset first, so that an EndChoice reached from the steps below finds no choice to end.
    InWorkflow = false;
    // Must come before the field is released, because the message shows the field's value.
    if (currentVectorField && NewValueSet) {
        const Vector2Int &cell = currentVectorField->Value;
        config.ShowNotifyAutohide(Format("Successfully set to ({0}, {1})", cell.x, cell.y));
        // Without a board editor around this inspector, boards show the new cell only after it is saved.
        if (IsStandaloneContext())
            config.ShowNotifyAutohide("Overlays aren't updated until conveyor config is saved!", 3,
                                      Norvex::NotifySequence::Last);
    }
    currentVectorField = nullptr;
    if (boardViewer) {
        boardViewer->RestoreDefaultEventSet();
        // Shows all layers again, since only the belts' layer was visible while the cell was chosen. The board editor
        // then hides those that the user has switched off.
        const MatchGame::BoardController *const board = boardViewer->ActiveBoardController();
        for (int32_t layer = 0; board && layer < board->Board().Size().z; layer++)
            boardViewer->SetBoardLayerEnabled(layer, true);
    }
    // The member is emptied and the handlers are removed before the dialog is closed. They lead to
    // ClearGridEditContext, which would otherwise run again from inside this method. The prompt
    // below is treated in the same way.
    if (Norvex::DesktopDialog *const open = std::exchange(dialog, nullptr).Get()) {
        open->OnDialogClose.Clear();
        if (auto *const container = open->GetComponent<Norvex::DialogTemplateContainer>())
            container->KillContainer();
    }
    if (Norvex::DesktopNotification *const prompt = std::exchange(notification, nullptr).Get()) {
        prompt->OnHide.Clear();
        prompt->Hide();
    }
}

// --- Setup ---

void BeltInspector::OnCreated() {
    RecordListInspectorController::OnCreated();
    List &belts = *mainListView;
    // The field being edited may belong to the removed link, so an open choice ends.
    belts.RemoveItemDelegate = [this](const Element &) { EndChoice(); };
    belts.CreateItemInstDelegate = [] { return ElementOf({}); };
    ListedRecords::Edit(belts, *this, &BeltInspector::InitializeItemListView, &BeltInspector::OnItemDataChanged);
    // Each item of this list is a link between belts. It has the same number and colour as on the board.
    belts.GetItemNameDelegate = [&belts](int index, const Element &) {
        return Format("{0} {1}", belts.ElementPrefix, index + 1);
    };
    belts.GetItemColorDelegate = [this](int index, const Element &) { return GetItemColor(index); };
}

void BeltInspector::OnDestroyed() {
    // Clears the context directly, without the EndWorkflow call of ClearGridEditContext, and does
    // so while the base class is still set up.
    if (gridEditContext.InWorkflow)
        gridEditContext.Clear(*editorConfig);
    RecordListInspectorController::OnDestroyed();
}

void BeltInspector::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    RecordListInspectorController::Initialize(asset, config, extraParams);
    // Inspectors of the same asset share their undo states, so they need the same cellShift.
    const EditedFile *const file = FileOfAsset();
    // Without a file to go by, all open inspectors are searched. The comparison of assetToEdit
    // below decides which of them count.
    for (const auto &each : file ? OpenInspectors::Editing(*file) : OpenInspectors::Inspectors()) {
        const auto *const other = dynamic_cast<const BeltInspector *>(each.Get());
        if (other && other != this && other->assetToEdit == assetToEdit)
            cellShift = other->cellShift;
    }
    const BlockDefInfo *const belt =
        boardInspectorConfig->FindBlockDefInfo(std::string_view(HouseRules::Current().names.conveyorBelt));
    // If the house rules' belt isn't known to the config, conveyorBeltDepth keeps the value it
    // had.
    if (belt)
        conveyorBeltDepth = belt->LayerIndex();
}

// --- Shifted boards ---

static std::shared_ptr<Object> Shifted(const Object &links, const Vector2Int &delta) {
    // The original stays unchanged, as only the copy is moved. The cast throws if the object isn't
    // a conveyor belt configuration. The shared pointer takes over the copy, with EndAndDelete to
    // dispose of it.
    auto copy = CopyOf(dynamic_cast<const MatchGame::ConveyorBeltConfigDefinition &>(links));
    copy->Shift(delta);
    return {copy.release(), EndAndDelete()};
}

void BeltInspector::OnShifted(const Vector2Int &delta) {
    // Adds up all shifts so far, which is what lets older snapshots be placed correctly on the
    // shifted board.
    cellShift += delta;
    Refresh();
}
// Snapshots are stored without the shift, and RestoreState adds the shift that is valid at that
// time. With a cellShift of (1, 0), a link's cell (3, 2) is stored as (2, 2); if the shift has
// become (2, 0) when it is restored, the cell returns as (4, 2).
BeltInspector::Snapshot BeltInspector::CloneAssetState(Object *) { return Shifted(*assetCopy, -cellShift); }
void BeltInspector::RestoreState(const Snapshot &state) {
    RecordListInspectorController::RestoreState(Shifted(*state, cellShift));
}

// --- The fields of a link ---

void BeltInspector::SetDataSource() {
    // Comes first, since an open choice holds a field of the rows that are about to be replaced.
    EndChoice();
    RecordListInspectorController::SetDataSource();
}

void BeltInspector::InitializeItemListView(Record &belt, ListViewGenericData &fields) {
    EndChoice();
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigConveyorBelt");
    const auto addCell = [&](std::string_view label, const Vector2Int &cell) {
        rows.Add(label, cell,
                 {.DisplayComboOption = true, .OnVectorOptionClick = [this](Norvex::AbstractGenericDataField &field) {
                      // The delegate gets a plain reference, but the choice has to share ownership
                      // of the field for as long as it lasts. The shown fields are searched for
                      // the pointer to this one. A field of another type would give null, which
                      // DoSetGridPosWorkflow ignores.
                      for (const ListViewGenericData::Field &known : *mainListView->ItemDataListView()->DataSource()) {
                          if (known.get() == &field)
                              DoSetGridPosWorkflow(std::dynamic_pointer_cast<GridField>(known));
                      }
                  }});
    };
    addCell(FIELD_FROM_GRIDKEY, belt.fromGridKey);
    addCell(FIELD_TO_GRIDKEY, belt.toGridKey);
    rows.Add(FIELD_ALLOW_DESPAWN_ALL, belt.allowDespawnAll);
    rows.Add(FIELD_EMPTY_SPAWNER, belt.emptySpawner);
    availableSpawners.AddTo(rows, belt.factoryDefinition, *this);
    rows.Show(fields);
}

void BeltInspector::OnItemDataChanged(Record &belt, const ListViewGenericData &fields) {
    // The labels must be those used in InitializeItemListView. A label that isn't found leaves its
    // part of the record unchanged. The results aren't needed, because OnDataChanged is called in
    // any case.
    availableSpawners.Choose(fields, belt.factoryDefinition);
    TakeOver(fields, FIELD_ALLOW_DESPAWN_ALL, belt.allowDespawnAll);
    TakeOver(fields, FIELD_EMPTY_SPAWNER, belt.emptySpawner);
    TakeOver(fields, FIELD_FROM_GRIDKEY, belt.fromGridKey);
    TakeOver(fields, FIELD_TO_GRIDKEY, belt.toGridKey);
    OnDataChanged();
}

Color BeltInspector::GetItemColor(int index) const {
    // Black is the answer both without a config and without an overlay entry for the links.
    if (!boardInspectorConfig)
        return Color::Black;
    const std::vector<OverlayEntry> &entries = boardInspectorConfig->overlaySettings.overlayEntries;
    const auto links = std::ranges::find_if(entries, ShowsLinks);
    return links == entries.end() ? Color::Black : links->GetColor(index, Color::Gray);
}

// --- Choosing a cell ---

void BeltInspector::DoSetGridPosWorkflow(const std::shared_ptr<GridField> &field) {
    // A click on a second cell field is ignored until the first choice has ended.
    if (!field || gridEditContext.InWorkflow)
        return;
    if (gridEditContext.IsStandaloneContext())
        BeginStandalone(field);
    else
        BeginOnPassedBoard(field);
}

std::shared_ptr<BeltInspector::EventSet> BeltInspector::NewEventSet() {
    auto events = std::make_shared<EventSet>();
    events->OnBoardClick = {this, &BeltInspector::DoBoardClickOp};
    return events;
}

// Opens a dialog with a board of its own. Clicks there only select a cell, and OK applies it.
// Cancel has no handler, so the field keeps its value.
void BeltInspector::BeginStandalone(const std::shared_ptr<GridField> &field) {
    const auto [dialog, viewer] = PexlarUtils::ShowTemplateDialog(
        boardViewerTemplate.Get(), GetTransform(),
        {{std::string(Norvex::DialogSettings::BUTTON_OK), {this, &BeltInspector::OnApply}},
         {std::string(Norvex::DialogSettings::BUTTON_CANCEL), {}}},
        "Select " + field->Label());
    dialog->SetMessage("Click a piece of a belt");
    dialog->SetKeyMapping({{KeyCode::Return, std::string(Norvex::DialogSettings::BUTTON_OK)}, {KeyCode::Escape, ""}});
    // Ends the choice however the dialog is closed, so no button has to do it.
    dialog->OnDialogClose.Add({this, &BeltInspector::ClearGridEditContext});
    gridEditContext.Set(dialog, field);
    // The board comes from the same file as the configuration; if there are several, the first in
    // the map is shown. Without one, the choice has already begun and ends when the dialog is
    // closed.
    const auto states = PexlarUtils::GetSubAssetMap<MatchGame::BoardStateDefinition>(assetToEdit.Get());
    if (states.empty())
        return;
    MatchGame::BoardStateDefinition &state = *states.begin()->second;
    viewer->ActivateEventSet(NewEventSet(), true);
    {
        // Without a running game there are no board services to build on, so they are made from the files.
        std::optional<MatchGame::BaseBoardServices> base;
        if (!Norvex::RootProjectContext::Instance())
            base.emplace();
        boardServices = std::make_unique<QuietBoardServices>(MatchGame::BoardServices::Current(), nullptr, false);
    }
    // The controller gets a plain pointer to the services, so the boardServices member has to keep
    // them alive for as long as the board is in use.
    viewer->ActivateBoardController(MatchGame::BoardController::Create(state, {.services = boardServices.get()}), false,
                                    OverlayFlags);
    ShowBoardElementOverlays(*viewer, &state);
    MarkCell(*viewer, field->Value);
}

// Uses the passed viewer without a null check, so it may be called only if the context isn't
// standalone. There is no dialog here: a sticky prompt tells the user what to do, and hiding it
// ends the choice.
void BeltInspector::BeginOnPassedBoard(const std::shared_ptr<GridField> &field) {
    PexlarBoardViewer &viewer = *gridEditContext.boardViewer;
    gridEditContext.notification = editorConfig->ShowNotifySticky("Select " + field->Label());
    if (gridEditContext.notification)
        gridEditContext.notification->OnHide.Add({this, &BeltInspector::ClearGridEditContext});
    viewer.ActivateEventSet(NewEventSet());
    gridEditContext.Set(nullptr, field);
    viewer.BoardOverlayMgr()->Redraw(viewer.ActiveBoardController()->Board(), OverlayFlags);
    ShowBoardElementOverlays(viewer, gridEditContext.boardStateDefinition.Get());
    MarkCell(viewer, field->Value);
}

void BeltInspector::ShowBoardElementOverlays(PexlarBoardViewer &viewer, MatchGame::BoardStateDefinition *state) const {
    // Leaves only the overlays of the links switched on. This has to precede the redrawing below,
    // which is meant to show them alone.
    for (OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries)
        entry.enableOverlay = ShowsLinks(entry);
    const MatchGame::BoardModel &board = viewer.ActiveBoardController()->Board();
    viewer.BoardOverlayMgr()->RedrawBoardElementOverlays(
        {.boardModel = &board,
         .hideLayerDelegate = [depth = conveyorBeltDepth](int32_t layer) { return layer != depth; },
         .boardStateDef = state});
    // With belts on layer 2 of 4, layers 0, 1 and 3 are hidden. Clear makes them visible again for
    // a passed viewer.
    for (int32_t layer = 0; layer < board.Size().z; layer++)
        viewer.SetBoardLayerEnabled(layer, layer == conveyorBeltDepth);
}

// Colours the mark, but keeps its transparency, through which the belt is seen.
static void Tint(SpriteRenderer *mark, Color color) {
    // SelectBlock may yield no mark for a cell, and then there is nothing to colour.
    if (!mark)
        return;
    color.a = mark->Color().a;
    mark->SetColor(color);
}

void BeltInspector::MarkCell(PexlarBoardViewer &viewer, const Vector2Int &gridKey) const {
    viewer.BoardOverlayMgr()->SetSelectorActive(true);
    // A negative index means that no link is selected, and the mark is white. Otherwise it has the
    // colour of the link on the board.
    const int selected = mainListView->SelectedIdx();
    Tint(viewer.BoardOverlayMgr()->SelectBlock(gridKey, false), selected < 0 ? Color::White : GetItemColor(selected));
}

std::string BeltInspector::VerifyCell(const PexlarBoardViewer &viewer, const Vector2Int &gridKey) const {
    // Returns the problem as a message, or an empty string if the cell can be used. The cell needs
    // a block on the belts' layer; blocks on other layers don't count.
    if (!viewer.ActiveBoardController()->Board().TryGetBlockModel(Vector3Int(gridKey, conveyorBeltDepth)))
        return "Select conveyor belt block";
    const ListedRecords::List::Item selected = mainListView->SelectedItem();
    const Record belt = selected ? RecordIn(selected->data) : Record();
    // Both ends of the selected link are refused, including the current value of the edited field.
    // For a link from (2, 3) to (5, 3), neither of these cells can be chosen for either field.
    return selected && (gridKey == belt.fromGridKey || gridKey == belt.toGridKey) ? "Select unique grid position" : "";
}

void BeltInspector::DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, BoardDragState) {
    const auto *const tile = hit ? hit->collider->GetComponent<MatchGame::TileView>() : nullptr;
    // Clicks beside the tiles, and clicks that arrive after the choice has ended, do nothing.
    if (!tile || !gridEditContext.InWorkflow)
        return;
    const std::string problem = VerifyCell(viewer, tile->gridKey);
    if (!problem.empty())
        return (void)editorConfig->ShowNotifyAutohide(problem);
    // Set only after the check, so OnApply finds either the field's own value or a cell that has
    // passed VerifyCell.
    gridEditContext.selectedGridKey = tile->gridKey;
    if (!gridEditContext.IsStandaloneContext()) {
        // On a passed board there is no OK button, so one valid click applies the cell and ends
        // the choice. OnApply must come first, as clearing releases the field.
        OnApply();
        return ClearGridEditContext();
    }
    // In the dialog, the user may go on clicking. The field's present cell is marked in the link's
    // colour and the newly selected one in black, until OK is pressed.
    MarkCell(viewer, gridEditContext.currentVectorField->Value);
    Tint(viewer.BoardOverlayMgr()->SelectBlock(tile->gridKey, true), Color::Black);
}

// Handles the OK button, and is called directly for a click on a passed board. It leaves the
// clearing to others: to the closing dialog or to DoBoardClickOp.
bool BeltInspector::OnApply() {
    gridEditContext.SetNewGridPos(*mainListView);
    return true;
}

void BeltInspector::ClearGridEditContext() {
    // The context is cleared before EndWorkflow, so InWorkflow is already false when the base
    // class learns of the end.
    gridEditContext.Clear(*editorConfig);
    EndWorkflow();
}

void BeltInspector::EndChoice() {
    // The check makes this harmless when no choice is open, so it can be called before each change
    // of the list or its fields.
    if (gridEditContext.InWorkflow)
        ClearGridEditContext();
}

void BeltInspector::Describe(TypeDescription<BeltInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&BeltInspector::mainListView, &BeltInspector::boardViewerTemplate>();
}
DESCRIBED_TYPE(ConveyorBeltConfigInspectorController, "LevelEditor.ConveyorBeltConfigInspectorController")

}
