/*
 * Shows the data fields of a block as pairs of key and number, and lets the user edit the number.
 * When editing ends, ChangeValue writes the number into the shared field and raises ValueChanged,
 * on which the list raises its own signal without saying which field it was.
 */
#include "LevelEditor/Board/ListViewGenericBlockData.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/GenericDataField.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/TextField.h"

namespace LevelEditor {

void ListViewGenericBlockDataComponent::OnCreated() {
    // SetData selects a key by its numeric value, so the position of each name in this list must
    // equal the number of its key.
    DataFieldKeyCombo->SetTexts(Norvex::NamesOf(EnumType::Of<MatchGame::BlockDataField::Key>()));
    DataFieldKeyCombo->SetInteractable(false);
    DataValueText->EditEnded.Add(Delegate(this, &ListViewGenericBlockDataComponent::ChangeValue));
}

void ListViewGenericBlockDataComponent::SetData(const BlockDataFieldItem &field) {
    // Both controls are set without notifying, so that showing a field isn't taken for an edit.
    DataFieldKeyCombo->SetSelectedIndexWithoutNotify(int32_t(field->key));
    DataValueText->SetTextWithoutNotify(std::to_string(field->value));
}

void ListViewGenericBlockDataComponent::ChangeValue(const std::string &text) {
    if (!Item())
        return;
    const std::optional<int32_t> typed = TryParse<int32_t>(text);
    // With a stored 3, typing 7 stores 7 and gives true; typing 3 changes nothing, and text that
    // is no number leaves the 3 alone.
    const bool isAnother = typed && std::exchange(Item()->value, *typed) != *typed;
    // Written back in either case, so the text shows the stored number even after input that was
    // rejected.
    DataValueText->SetTextWithoutNotify(std::to_string(Item()->value));
    if (isAnother)
        ValueChanged.Raise();
}

void ListViewGenericBlockDataComponent::Describe(TypeDescription<ListViewGenericBlockDataComponent> type) {
    using Self = ListViewGenericBlockDataComponent;
    type.Base<DesktopRow>().Fields<&Self::DataFieldKeyCombo, &Self::DataValueText>();
}
DESCRIBED_TYPE(ListViewGenericBlockDataComponent, "LevelEditor.ListViewGenericBlockDataComponent")

void ListViewGenericBlockData::AddCallback(ListViewGenericBlockDataComponent &row) {
    row.ValueChanged.Add(Delegate(this, &ListViewGenericBlockData::OnValueChanged));
}
void ListViewGenericBlockData::RemoveCallback(ListViewGenericBlockDataComponent &row) {
    // Must name the same object and method as AddCallback, or the row would go on calling this
    // list.
    row.ValueChanged.Remove(Delegate(this, &ListViewGenericBlockData::OnValueChanged));
}
void ListViewGenericBlockData::Describe(TypeDescription<ListViewGenericBlockData> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewGenericBlockData, "LevelEditor.ListViewGenericBlockData")

}
