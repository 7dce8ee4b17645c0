/*
 * Edits block goals in a list, where each row shows a goal's detector, its quantity and, if the
 * toggle exists, whether all are to be collected. SetData fills the controls without notifying,
 * and the Change methods write the user's input straight into the goal. They raise OnDataChanged
 * only if a value differs, and the list listens to that event on each row it is given. The choices
 * of detectors are loaded when a combo box opens.
 */
#include "LevelEditor/Board/ListViewBlockGoal.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"
#include "MatchGame/Levels/BlockGoal.h"

namespace LevelEditor {

using MatchGame::BlockDetector;

void ListViewBlockGoalComponent::OnCreated() {
    DataUI.blockDetectorCombo->Opening.Add(Delegate(this, &ListViewBlockGoalComponent::SetBlockDetectorDataSource));
    DataUI.blockDetectorCombo->OnSelect.Add(Delegate(this, &ListViewBlockGoalComponent::ChangeBlockDetector));
    DataUI.quantityInput->EditEnded.Add(Delegate(this, &ListViewBlockGoalComponent::ChangeQuantity));
    if (DataUI.breakAllToggle)
        DataUI.breakAllToggle->ValueChanged.Add(Delegate(this, &ListViewBlockGoalComponent::ChangeBreakAll));
}

std::vector<RectTransform *> ListViewBlockGoalComponent::ObjectsToResize() const {
    return {DataUI.blockIcon->GetRectTransform(), DataUI.blockDetectorCombo->GetRectTransform()->ParentRect()};
}

// --- Display ---

void ListViewBlockGoalComponent::SetData(const BlockGoalItem &goal) {
    if (!goal)
        return;
    // The goal is shown through Item, so the row's item must be set before this is called.
    SetCurrentBlock(*DataUI.blockDetectorCombo);
    DataUI.quantityInput->SetTextWithoutNotify(std::to_string(goal->count));
    if (DataUI.breakAllToggle)
        DataUI.breakAllToggle->SetOnWithoutNotify(goal->collectAll);
    UpdateBlockView();
}

void ListViewBlockGoalComponent::SetBlockDetectorDataSource() {
    Norvex::ComboBox &combo = *DataUI.blockDetectorCombo;
    if (!combo.DataSource() || combo.DataSource()->IsEmpty())
        combo.SetDataSource(BLOCK_DATA_PRIMARY_SRC());
    // The selection is set again after loading, because a detector can be selected only once it is
    // listed.
    SetCurrentBlock(combo);
}

// Requires an item. A detector that isn't listed is shown by its editor name, and a goal without
// one as question marks.
void ListViewBlockGoalComponent::SetCurrentBlock(Norvex::ComboBox &combo) {
    const BlockDetector *const detector = Item()->blockDetector.Get();
    const int known = detector ? combo.FindItem(detector->Name()) : -1;
    if (known >= 0)
        combo.SetSelectedIndexWithoutNotify(known);
    else
        combo.ShowOther(detector ? detector->EditorName() : "???");
}

void ListViewBlockGoalComponent::UpdateBlockView() {
    const BlockDetector *const detector = Item() ? Item()->blockDetector.Get() : nullptr;
    Host()->SetName(detector ? detector->Name() : "Goal");
    Sprite *const icon = detector ? BlockDetectorLists::IconOf(*detector) : nullptr;
    DataUI.blockIcon->SetSprite(icon);
    // Without a sprite the image is made transparent, so that no empty area is drawn.
    DataUI.blockIcon->SetColor(icon ? Color::White : Color::Clear);
}

// --- What the user changes ---

void ListViewBlockGoalComponent::ChangeBlockDetector(int, const std::shared_ptr<Norvex::IconListItem> &chosen) {
    const auto detector = chosen ? chosen->DataAs<Ref<BlockDetector>>() : nullptr;
    // A missing choice never clears the goal's detector, and choosing the same one again raises no
    // event.
    if (!Item() || !detector || detector == Item()->blockDetector)
        return;
    Item()->blockDetector = detector;
    InvokeDataChangedEvent();
    // The icon is updated after the event. The method checks the item again, so it copes with a
    // listener that has taken the item away.
    UpdateBlockView();
}

void ListViewBlockGoalComponent::ChangeQuantity(const std::string &text) {
    if (!Item())
        return;
    const std::optional<int32_t> count = TryParse<int32_t>(text);
    // Text that isn't an integer is replaced by the current count, and the goal stays as it is.
    if (!count)
        return DataUI.quantityInput->SetTextWithoutNotify(std::to_string(Item()->count));
    // If the count is 5, typing 8 stores 8 and raises the event, while typing 5 does nothing.
    if (std::exchange(Item()->count, *count) != *count)
        InvokeDataChangedEvent();
}

void ListViewBlockGoalComponent::ChangeBreakAll(bool collectsAll) {
    if (Item() && std::exchange(Item()->collectAll, collectsAll) != collectsAll)
        InvokeDataChangedEvent();
}

// A negative index stands for this row; dragging passes the new position instead.
void ListViewBlockGoalComponent::InvokeDataChangedEvent(int32_t index) {
    OnDataChanged.Raise(index < 0 ? Index() : index);
}

void BlockGoalUI::Describe(TypeDescription<BlockGoalUI> type) {
    type.Fields<&BlockGoalUI::blockIcon, &BlockGoalUI::blockDetectorCombo, &BlockGoalUI::quantityInput,
                &BlockGoalUI::breakAllToggle>();
}
void ListViewBlockGoalComponent::Describe(TypeDescription<ListViewBlockGoalComponent> type) {
    type.Base<DesktopRow>().Fields<&ListViewBlockGoalComponent::DataUI>();
}
DESCRIBED_TYPE(ListViewBlockGoalComponent, "LevelEditor.ListViewBlockGoalComponent")

// --- The list ---

void ListViewBlockGoal::AddCallback(ListViewBlockGoalComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewBlockGoal::OnRowChanged));
}
void ListViewBlockGoal::RemoveCallback(ListViewBlockGoalComponent &row) {
    // This must match the delegate of AddCallback, or the row would stay connected to the list.
    row.OnDataChanged.Remove(Delegate(this, &ListViewBlockGoal::OnRowChanged));
}
void ListViewBlockGoal::Describe(TypeDescription<ListViewBlockGoal> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewBlockGoal, "LevelEditor.ListViewBlockGoal")

void ListViewBlockGoalDragSupport::Dropped(bool isSuccess, int dropIndex) {
    // When a row moves down, its removal shifts the target by one: from index 1 dropped at 4, it
    // reports 3. Moving up from 3 to 0 reports 0.
    auto *const row = GetComponent<ListViewBlockGoalComponent>();
    if (isSuccess && row)
        row->InvokeDataChangedEvent(row->Index() < dropIndex ? dropIndex - 1 : dropIndex);
}
void ListViewBlockGoalDragSupport::Describe(TypeDescription<ListViewBlockGoalDragSupport> type) {
    type.Base<RowDragSupport>();
}
DESCRIBED_TYPE(ListViewBlockGoalDragSupport, "LevelEditor.ListViewBlockGoalDragSupport")

void ListViewBlockGoalDropSupport::Describe(TypeDescription<ListViewBlockGoalDropSupport> type) {
    type.Base<RowDropSupport>();
}
DESCRIBED_TYPE(ListViewBlockGoalDropSupport, "LevelEditor.ListViewBlockGoalDropSupport")

}
