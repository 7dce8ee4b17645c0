/*
 * Shows the weight and the percentage of each colour, and lets the user type another weight.
 * ChangeValue takes the text when editing ends, writes the weight into the shared item, refreshes
 * the row and raises the signal, which the list passes on with the same index and weight. The
 * percentage is only displayed here: a new weight doesn't recalculate it.
 */
#include "LevelEditor/Board/ListViewDynamicBlockWeightData.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/Weights.h"

namespace LevelEditor {

void ListViewDynamicBlockWeightComponent::OnCreated() {
    weightInputField->EditEnded.Add(Delegate(this, &ListViewDynamicBlockWeightComponent::ChangeValue));
}

// The argument isn't used: UpdateView reads Item() and the icon depends on Index(), so both must
// be set on the row before this runs.
void ListViewDynamicBlockWeightComponent::SetData(const ColorWeightItem &) {
    SetCurrentBlock();
    UpdateView();
}

void ListViewDynamicBlockWeightComponent::SetCurrentBlock() {
    const std::shared_ptr<MatchGame::BlockData> data = BoardEditingUtil::NewDefaultSpawnBlockData();
    // Without a default block to draw, the icon stays as it is.
    if (!data)
        return;
    // The row's index is that of its colour, so the default block takes on the look of this row's
    // colour.
    data->variants = BoardEditingUtil::CreateBlockVariantDataList(Index());
    BoardEditingUtil::SetBoardElementImageSprite(*blockIcon, *data);
}

void ListViewDynamicBlockWeightComponent::UpdateView() {
    if (!Item())
        return;
    weightInputField->SetTextWithoutNotify(Weights::ToText(Item()->colorWeight));
    percentText->SetText(Weights::PercentText(Item()->colorPercent, Item()->colorPercent > 0 ? 1 : 0));
}

void ListViewDynamicBlockWeightComponent::ChangeValue(const std::string &text) {
    if (!Item())
        return;
    int32_t &weight = Item()->colorWeight;
    // Text that equals the displayed weight isn't parsed, so ending an edit without a change keeps
    // the weight even if parsing the text would give another number.
    const std::optional<int32_t> typed = text == Weights::ToText(weight) ? weight : Weights::Parse(text);
    // Stores the typed weight and compares it with the former one: 8 typed over 5 stores 8 and
    // gives true, 5 typed over 5 gives false. If nothing could be parsed, the weight isn't
    // touched.
    const bool isAnother = typed && std::exchange(weight, *typed) != *typed;
    // Also runs after rejected input, to put the stored weight back into the field.
    UpdateView();
    // A row with a negative index reports 0.
    if (isAnother)
        OnDataChanged.Raise(std::max(Index(), 0), weight);
}

void ListViewDynamicBlockWeightComponent::Describe(TypeDescription<ListViewDynamicBlockWeightComponent> type) {
    using Self = ListViewDynamicBlockWeightComponent;
    type.Base<DesktopRow>().Fields<&Self::blockIcon, &Self::weightInputField, &Self::percentText>();
}
DESCRIBED_TYPE(ListViewDynamicBlockWeightComponent, "LevelEditor.ListViewDynamicBlockWeightComponent")

void ListViewDynamicBlockWeightData::AddCallback(ListViewDynamicBlockWeightComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewDynamicBlockWeightData::OnValueChanged));
}
void ListViewDynamicBlockWeightData::RemoveCallback(ListViewDynamicBlockWeightComponent &row) {
    row.OnDataChanged.Remove(Delegate(this, &ListViewDynamicBlockWeightData::OnValueChanged));
}
void ListViewDynamicBlockWeightData::Describe(TypeDescription<ListViewDynamicBlockWeightData> type) {
    type.Base<DesktopList>();
}
DESCRIBED_TYPE(ListViewDynamicBlockWeightData, "LevelEditor.ListViewDynamicBlockWeightData")

}
