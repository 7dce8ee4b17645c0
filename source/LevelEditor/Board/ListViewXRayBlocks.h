#pragma once

#include "Engine/UI/Desktop/ListViewCustom.h"
#include "LevelEditor/Board/GridCellInfo.h"

namespace Hostside {
class Button;
class Label;
class Toggle;
}

namespace LevelEditor {

using XRayListElement = std::shared_ptr<XRayListElementInfo>;

// One element of a cell, with its layer. The selected one can be deleted.
class ListViewXRayBlockItemComponent final : public Norvex::ListViewItem<XRayListElement> {
public:
    Signal<ListViewXRayBlockItemComponent> DeleteClicked;

    void SetData(const XRayListElement &entry) override;
    std::vector<RectTransform *> ObjectsToResize() const override;

    static void Describe(TypeDescription<ListViewXRayBlockItemComponent> type);

protected:
    void OnCreated() override;
    void OnCopyEnableToggle(bool enable);
    void ShowState(const State &state) override;

private:
    Ref<Label> LayerText;
    Ref<Image> Icon;
    Ref<Label> NameText;
    Ref<Button> DeleteButton;
    // Whether a copy of the cell includes the element.
    Ref<Toggle> EnableCopyToggle;
};

// All that stands on a cell, from the tile upwards: each block is followed by its modifiers.
class ListViewXRayBlocks final : public Norvex::ListViewCustom<ListViewXRayBlockItemComponent, XRayListElement> {
public:
    // Raised to delete the selected element.
    Signal<ListViewXRayBlocks> DeleteClicked;

    static void Describe(TypeDescription<ListViewXRayBlocks> type);

protected:
    void AddCallback(ListViewXRayBlockItemComponent &row) override;
    void RemoveCallback(ListViewXRayBlockItemComponent &row) override;

private:
    void OnDeleteClicked() { DeleteClicked.Raise(); }
};

}
