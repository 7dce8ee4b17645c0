/*
 * Lets the user edit the entries of a block list: the block, its look and modifier, and two lists
 * of goals. Selecting an entry stores a shared pointer to its record, and the open tab then
 * decides whether the block pickers or a goal list are filled from it. Block edits go first to a
 * working copy in objPickerCellInfo and goal edits to the items of the goal list; the two Sync
 * methods copy them into the record and report the change. A flag marks the time when the pickers
 * are being filled by code, so that showing an entry isn't taken for an edit.
 */
#include "LevelEditor/Generators/AbstractsBlockDefinitionInspector.h"

#include "Foundation/Format.h"
#include "Hostside/Canvas/TextField.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/ListViewBlockGoal.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::BlockData;
using MatchGame::BlockGoal;

// Pairs the list on a tab with the goals in the record that it edits, both as member pointers.
// ShowGoals, AddGoal, DeleteGoal and SyncGoals take such a pair, so a mismatch here would write
// the goals of one tab into the other's.
const AbstractsBlockDefinitionInspector::GoalPage AbstractsBlockDefinitionInspector::addGoals{
    &AbstractsBlockDefinitionInspector::addBlockGoalListView, &Record::goalsToAdd};
const AbstractsBlockDefinitionInspector::GoalPage AbstractsBlockDefinitionInspector::requiredGoals{
    &AbstractsBlockDefinitionInspector::requiredBlockGoalListView, &Record::requiredGoalsReal};

// --- The view ---

void AbstractsBlockDefinitionInspector::OnCreated() {
    RecordListInspectorController::OnCreated();
    List &view = *mainListView;
    // A new entry starts as an empty record without a block definition. It gets its block when it
    // is first shown, through SetBlockDataSource and OnBlockDataUpdate.
    view.CreateItemInstDelegate = [] { return ElementOf(Record()); };
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &) {
        // The list holds its records as shared pointers, and the cast throws if an element holds
        // anything else. Sharing the pointer means that later edits reach the very record in the
        // list, not a copy.
        abstractsBlockInfoToEdit = std::any_cast<const std::shared_ptr<Record> &>(element);
        OnTabSelect(tabs->SelectedTabIndex());
    };
    view.GetItemNameDelegate = [](int index, const Element &) { return Format(ENTRY_NAME, index); };
    view.GetItemIconDelegate = [this](int, const Element &element) { return GetBlockIcon(RecordIn(element)); };
}

void AbstractsBlockDefinitionInspector::Initialize(DataAsset *asset, PexlarConfig *config,
                                                   const std::vector<Value> &extraParams) {
    boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
    objPickerCellInfo.hostsideAsset = asset;
    // Fills the pickers before the base class's Initialize runs, because showing an entry searches
    // them for its block and modifiers. It needs boardInspectorConfig, which is therefore set
    // above.
    ShowBlockChoices();
    RecordListInspectorController::Initialize(asset, config, extraParams);
    using Keys = PexlarHotKeyMappingDefinition;
    for (const std::string_view context : {Keys::CONTEXT_BLOCKMAPPING, Keys::CONTEXT_MODIFIERMAPPING}) {
        if (hotKeyManager)
            hotKeyManager->ActivateContext(context);
    }
}

void AbstractsBlockDefinitionInspector::ShowBlockChoices() {
    const BlockManagementSettings &ui = blockMgrSettings;
    constexpr Vector2 iconSize(48, 48);
    ui.blockDefinitionList->SetOriginalItems(boardInspectorConfig->GetBoardElementList(
        ElementSettingFlags::AbstractsBlocker, false, false, false, iconSize));
    ui.blockDefinitionList->Filter({});
    ui.modifierDefinitionList->SetOriginalItems(
        boardInspectorConfig->GetBoardElementList(ElementSettingFlags::AbstractsBlocker, true, true, false, iconSize));
    ui.modifierDefinitionList->Filter({});
    // OnModifierDefinitionChanged treats a click on the modifier that is already selected as a
    // wish to remove it, so such a click has to be reported too.
    ui.modifierDefinitionList->SetReselecting(true);
    ui.blockDefinitionList->Selected.Add({this, &AbstractsBlockDefinitionInspector::OnBlockDefinitionChanged});
    ui.modifierDefinitionList->Selected.Add({this, &AbstractsBlockDefinitionInspector::OnModifierDefinitionChanged});
    ui.modifierDefinitionList->Deselected.Add({this, &AbstractsBlockDefinitionInspector::OnModifierDeselected});
    // Both variant inspectors work on objPickerCellInfo, so one handler can serve them.
    for (VariantsInspectorController *const inspector :
         {ui.blockVariantsInspector.Get(), ui.modifierVariantsInspector.Get()})
        inspector->OnBlockElementUpdate->Updated.Add({this, &AbstractsBlockDefinitionInspector::OnBlockDataUpdate});
    // The handler captures the page by value. The array that this loop walks is gone once the loop
    // ends, so a captured reference would dangle.
    for (const GoalPage &page : {addGoals, requiredGoals})
        (this->*page.list)->OnDataChanged.Add({this, [this, page](int32_t) { SyncGoals(page); }});
}

void AbstractsBlockDefinitionInspector::SetDataSource() {
    // Drops the old record before the base class sets up its data. Until an entry is shown again,
    // Selected() is null and the handlers that check it return without writing to a record that
    // may no longer be in the list.
    abstractsBlockInfoToEdit = nullptr;
    RecordListInspectorController::SetDataSource();
    ConfigFields fields(boardInspectorConfig.Get(), "AbstractsConfig");
    fields.Add(FIELD_DIMENSION, assetCopy->dimension, {.Editable = false});
    fields.Show(*miscDataList);
}

// An entry without a block skips the sprite creation altogether. It gets the default icon, as does
// an entry for which no sprite comes back.
Sprite *AbstractsBlockDefinitionInspector::GetBlockIcon(const Record &entry) const {
    Vector2 size(30, 30);
    Color color;
    Sprite *const icon = entry.blockData.blockDefinition
                             ? BoardEditingUtil::CreateBoardElementSprite(entry.blockData, size, color)
                             : nullptr;
    return icon ? icon : editorConfig->MainConfig()->uiSettings.defaultIcon.Get();
}

void AbstractsBlockDefinitionInspector::OnTabSelect(int32_t tab) {
    if (!Selected())
        return;
    // Any tab number other than those of Block and AddGoal ends up at the required goals.
    if (TabData(tab) == TabData::Block)
        SetBlockDataSource();
    else
        ShowGoals(TabData(tab) == TabData::AddGoal ? addGoals : requiredGoals);
}

// --- The block ---

template <typename T>
static int PlaceOf(const Norvex::ListViewIconsWithFilter &list, const T *definition) {
    // Finds the position in the list's present data source by comparing definitions by address. It
    // returns -1 for a null definition and for one that isn't listed; empty items are passed over.
    const auto &items = *list.DataSource();
    for (int i = 0; i < items.Count(); i++) {
        const BoardElementInfo *const info = items[i] ? items[i]->template DataAs<BoardElementInfo *>() : nullptr;
        if (definition && info && info->Definition() == definition)
            return i;
    }
    return -1;
}

// Shows the record in the pickers by selecting items, which runs the same handlers as a click. The
// block comes first, because OnBlockDefinitionChanged clears the modifier selection and would undo
// a modifier chosen earlier.
void AbstractsBlockDefinitionInspector::SetBlockDataSource() {
    const BlockManagementSettings &ui = blockMgrSettings;
    // A copy, not a reference: for a new entry, the handlers write to the record's block data
    // while this method is still running.
    const BlockData data = Selected()->blockData;
    settingBlockDataSource = true;
    // Clears the search if it hides the block.
    auto *const search = ui.blockDefinitionList->GetTransform()->Parent()->GetComponentInChildren<TextField>();
    if (search && PlaceOf(*ui.blockDefinitionList, data.blockDefinition.Get()) < 0)
        search->SetText("");
    // The place is looked up again, since clearing the search can change the positions. A block
    // that isn't found gives -1, which becomes 0, so the first block is selected. A new entry
    // takes that block over, while an entry whose block isn't listed keeps its own data, as
    // OnBlockDataUpdate doesn't write it back.
    ui.blockDefinitionList->Select(std::max(PlaceOf(*ui.blockDefinitionList, data.blockDefinition.Get()), 0));
    for (const MatchGame::ModifierData &modifier : data.modifiers) {
        const int place = PlaceOf(*ui.modifierDefinitionList, modifier.modifierDefinition.Get());
        if (place >= 0) {
            ui.modifierDefinitionList->Select(place);
            // Stops at the first modifier that the list contains; the picker shows one modifier
            // even if the record has several.
            break;
        }
    }
    settingBlockDataSource = false;
}

// Prepares the working copy for the chosen block and shows its variants. It doesn't write to the
// record itself: that is left to OnBlockDataUpdate, which can tell a user's choice from an entry
// being shown.
void AbstractsBlockDefinitionInspector::OnBlockDefinitionChanged(int index) {
    const BlockManagementSettings &ui = blockMgrSettings;
    const auto &item = (*ui.blockDefinitionList->DataSource())[index];
    const auto *const info = item ? dynamic_cast<const BlockDefInfo *>(item->DataAs<BoardElementInfo *>()) : nullptr;
    if (!Selected() || !info)
        return;
    ui.blockDefinitionList->ScrollTo(index);
    objPickerCellInfo.ResetBlockElementData(true);
    BlockData &data = *objPickerCellInfo.selectedBlockData;
    data.blockDefinition = info->definition;
    // If the record already has this block, its complete data is taken over, including variants
    // and modifiers. Otherwise, showing an entry would reduce it to the bare definition.
    if (Selected()->blockData.blockDefinition == info->definition)
        data = Selected()->blockData;
    // The selected modifier belongs to the block shown before. When an entry is being shown,
    // SetBlockDataSource selects the right one afterwards.
    if (ui.modifierDefinitionList->SelectedIndex() >= 0)
        ui.modifierDefinitionList->Deselect(ui.modifierDefinitionList->SelectedIndex(), false);
    ui.blockVariantsInspector->Initialize(objPickerCellInfo, *boardInspectorConfig, ui.blockInspectorContainer.Get(),
                                          this);
    ShowModifierLooks();
}

// Puts the chosen modifier into the working copy in place of those already there. For example,
// with A set, a click on B gives {B}, and another click on B deselects it, after which
// OnModifierDeselected leaves {}. While an entry is being shown, a modifier that is already there
// is kept with its data, and nothing is written to the record.
void AbstractsBlockDefinitionInspector::OnModifierDefinitionChanged(int index) {
    const auto &item = (*blockMgrSettings.modifierDefinitionList->DataSource())[index];
    const auto *const info = item ? dynamic_cast<const ModifierDefInfo *>(item->DataAs<BoardElementInfo *>()) : nullptr;
    if (!Selected() || !info)
        return;
    std::vector<MatchGame::ModifierData> &modifiers = objPickerCellInfo.selectedBlockData->modifiers;
    const bool isThere = !modifiers.empty() && modifiers.front().modifierDefinition == info->definition;
    // A second click on a modifier removes it.
    if (isThere && !settingBlockDataSource)
        return blockMgrSettings.modifierDefinitionList->Deselect(index);
    if (!isThere)
        modifiers = {BoardEditingUtil::CreateBlockModifierData(*info->definition, 0, -1)};
    ShowModifierLooks();
    if (!settingBlockDataSource)
        SyncBlockDataSourceToAsset();
}

// Deselecting while an entry is being shown is part of refilling the pickers and must not remove
// the modifier from the record.
void AbstractsBlockDefinitionInspector::OnModifierDeselected(int) {
    // If another modifier has been selected instead, it replaces the old one, so nothing has to be removed here.
    if (settingBlockDataSource || !Selected() || blockMgrSettings.modifierDefinitionList->SelectedIndex() >= 0)
        return;
    objPickerCellInfo.selectedBlockData->modifiers.clear();
    SyncBlockDataSourceToAsset();
    ShowModifierLooks();
}

// Shows the choice of looks for the modifier, but nothing of the block itself.
void AbstractsBlockDefinitionInspector::ShowModifierLooks() {
    const BlockManagementSettings &ui = blockMgrSettings;
    ui.modifierVariantsInspector->Initialize(objPickerCellInfo, *boardInspectorConfig,
                                             ui.modifierInspectorContainer.Get(), this);
}

void AbstractsBlockDefinitionInspector::OnBlockDataUpdate(GridCellInfo &, BlockDataUpdateEvent::DirectEditModeState) {
    // Works from objPickerCellInfo, not from the cell passed in. Equal data ends here, so an
    // update without a real difference doesn't mark the asset as changed.
    if (!Selected() || Selected()->blockData == *objPickerCellInfo.selectedBlockData)
        return;
    // Selecting an entry must not change it. Only a new entry, which has no block yet, gets the block that is shown.
    if (!settingBlockDataSource || !Selected()->blockData.blockDefinition)
        SyncBlockDataSourceToAsset();
}

// Needs a selected entry, which the callers have checked. The record gets its own copy of the
// block data, so later changes to the working copy don't reach it before the next call.
void AbstractsBlockDefinitionInspector::SyncBlockDataSourceToAsset() {
    Selected()->blockData = *objPickerCellInfo.selectedBlockData;
    OnDataChanged();
    constexpr float untilItIsShown = 0.01f;
    // The list item is updated a moment later, not within the handler that led here. Its icon is
    // made from the block data just written.
    StartRoutine(WaitAndExecute(untilItIsShown, Action(this, [this] { mainListView->UpdateSelectedListItem(); })));
}

// --- Goals ---

void AbstractsBlockDefinitionInspector::ShowGoals(const GoalPage &page) {
    // The list gets its own copies of the goals. Changes made in it reach the record when
    // SyncGoals copies them back.
    std::vector<BlockGoalItem> goals;
    for (const BlockGoal &goal : Selected()->*page.goals)
        goals.push_back(std::make_shared<BlockGoal>(goal));
    (this->*page.list)->SetDataSource(std::make_shared<ListViewBlockGoal::Items>(std::move(goals)));
}

void AbstractsBlockDefinitionInspector::AddGoal(const GoalPage &page) {
    const Norvex::IconList &choices = *ListViewBlockGoalComponent::BLOCK_DATA_PRIMARY_SRC();
    if (choices.IsEmpty()) {
        editorConfig->ShowNotifyAutohide("No block detectors found in project; Check editor config asset path");
        return;
    }
    if (!Selected())
        return;
    ListViewBlockGoal &list = *(this->*page.list);
    // The new goal goes right behind the selected one, or to the end without a selection. With
    // three goals and index 0 selected it is inserted at 1; with none selected, at 3.
    const int place = list.SelectedIndex() < 0 ? list.ItemsCount() : list.SelectedIndex() + 1;
    list.DataSource()->Insert(place,
                              std::make_shared<BlockGoal>(choices[0]->DataAs<Ref<MatchGame::BlockDetector>>(), 1));
    // Writes the goals to the record before the new one is selected, so the record already matches
    // the list when the selection changes.
    SyncGoals(page);
    list.SetSelectedIndex(place);
}

void AbstractsBlockDefinitionInspector::DeleteGoal(const GoalPage &page) {
    ListViewBlockGoal &list = *(this->*page.list);
    const int index = list.SelectedIndex();
    if (index < 0)
        return;
    list.DataSource()->RemoveAt(index);
    SyncGoals(page);
    // Selects the goal that moved into the gap, or the new last one. Deleting index 2 of three
    // goals selects 1; deleting the sole goal gives -1, which AddGoal and DeleteGoal read as no
    // selection.
    list.SetSelectedIndex(std::min(index, list.ItemsCount() - 1));
}

// Rebuilds the record's goals from the list, in the list's order, instead of tracking single
// changes. It also runs whenever the list reports a change, not just after adding and deleting.
void AbstractsBlockDefinitionInspector::SyncGoals(const GoalPage &page) {
    if (!Selected())
        return;
    std::vector<BlockGoal> &goals = Selected()->*page.goals;
    goals.clear();
    for (const BlockGoalItem &goal : *(this->*page.list)->DataSource())
        goals.push_back(*goal);
    OnDataChanged();
}

// Makes the view's fields and its click handlers known by member pointer. A field or handler that
// is added to the view has to be entered here as well.
void AbstractsBlockDefinitionInspector::Describe(TypeDescription<AbstractsBlockDefinitionInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&AbstractsBlockDefinitionInspector::mainListView, &AbstractsBlockDefinitionInspector::miscDataList,
                &AbstractsBlockDefinitionInspector::tabs, &AbstractsBlockDefinitionInspector::blockMgrSettings,
                &AbstractsBlockDefinitionInspector::addBlockGoalListView,
                &AbstractsBlockDefinitionInspector::requiredBlockGoalListView>()
        .Methods<&AbstractsBlockDefinitionInspector::OnTabSelect,
                 &AbstractsBlockDefinitionInspector::OnAddGoalToAddClicked,
                 &AbstractsBlockDefinitionInspector::OnDeleteGoalToAddClicked,
                 &AbstractsBlockDefinitionInspector::OnAddRequiredGoalClicked,
                 &AbstractsBlockDefinitionInspector::OnDeleteRequiredGoalClicked>();
}
DESCRIBED_TYPE(AbstractsBlockDefinitionInspector, "LevelEditor.AbstractsBlockDefinitionInspector")

}
