#pragma once

#include "Engine/UI/Desktop/ListViewCustom.h"
#include "MatchGame/Board/BlockData.h"

namespace Hostside {
class TextField;
}

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

using BlockDataFieldItem = std::shared_ptr<MatchGame::BlockDataField>;

// A row for one of a block's data fields: its key, and its number. Only the number can be edited.
class ListViewGenericBlockDataComponent final : public Norvex::ListViewItem<BlockDataFieldItem> {
public:
    // Raised after the user has changed the item's value.
    Signal<ListViewGenericBlockDataComponent> ValueChanged;

    void SetData(const BlockDataFieldItem &field) override;
    void ChangeValue(const std::string &text);

    static void Describe(TypeDescription<ListViewGenericBlockDataComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Norvex::ComboBox> DataFieldKeyCombo;
    Ref<TextField> DataValueText;
};

class ListViewGenericBlockData final
    : public Norvex::ListViewCustom<ListViewGenericBlockDataComponent, BlockDataFieldItem> {
public:
    Signal<ListViewGenericBlockData> OnDataChanged;

    static void Describe(TypeDescription<ListViewGenericBlockData> type);

protected:
    void AddCallback(ListViewGenericBlockDataComponent &row) override;
    void RemoveCallback(ListViewGenericBlockDataComponent &row) override;

private:
    void OnValueChanged() { OnDataChanged.Raise(); }
};

}
