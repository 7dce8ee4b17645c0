/*
 * Declares the editor for colour weights, a list whose rows each edit the weight of one colour.
 * The position of an item decides which colour its row stands for, so the order of the items
 * matters. Changes go straight into the shared item before the row and then the list raise their
 * signals with index and weight.
 */
#pragma once

#include "Engine/UI/Desktop/ListViewCustom.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

namespace Hostside {
class Image;
class Label;
class TextField;
}

namespace LevelEditor {

using ColorWeightItem = std::shared_ptr<MatchGame::DynamicColorWeightsByParamConfigDefinition::ParamDataField>;

// How often one colour comes. The row's index is that of the colour.
class ListViewDynamicBlockWeightComponent final : public Norvex::ListViewItem<ColorWeightItem> {
public:
    // Passes the row's index and its new weight.
    Signal<ListViewDynamicBlockWeightComponent, int32_t, int32_t> OnDataChanged;

    void SetData(const ColorWeightItem &weight) override;
    // Draws the icon from the row's index alone, not from the item.
    void SetCurrentBlock();
    void UpdateView();
    // For use after the item was changed from outside, such as when the percentages were
    // recalculated following another weight; raises no signal.
    void PostDataChangeUpdate() { UpdateView(); }
    // Text that can't be read as a weight is replaced by the stored one, and nothing is raised.
    void ChangeValue(const std::string &text);

    static void Describe(TypeDescription<ListViewDynamicBlockWeightComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Image> blockIcon;
    Ref<TextField> weightInputField;
    Ref<Label> percentText;
};

// One row for each colour.
class ListViewDynamicBlockWeightData final
    : public Norvex::ListViewCustom<ListViewDynamicBlockWeightComponent, ColorWeightItem> {
public:
    using BlockWeightChangedEvent = Signal<ListViewDynamicBlockWeightData, int32_t, int32_t>;
    BlockWeightChangedEvent OnDataChanged;

    static void Describe(TypeDescription<ListViewDynamicBlockWeightData> type);

protected:
    void AddCallback(ListViewDynamicBlockWeightComponent &row) override;
    void RemoveCallback(ListViewDynamicBlockWeightComponent &row) override;

private:
    void OnValueChanged(int32_t index, int32_t weight) { OnDataChanged.Raise(index, weight); }
};

}
