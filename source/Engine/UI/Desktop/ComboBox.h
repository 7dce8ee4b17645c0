#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Hostside/Canvas/Selectable.h"

namespace Hostside {
class Label;
}

namespace Norvex {

class DesktopPopup;

// A field that opens a list to choose one item from, with icons or plain texts. Typing narrows the list down.
class ComboBox : public Selectable, public IPointerClickHandler {
public:
    // Raised with the selected item and its index in the data source, also if the user chooses the same item again.
    Signal<ComboBox, int, const std::shared_ptr<IconListItem> &> OnSelect;
    // Raised before the list is shown, for choices that are only determined then.
    Signal<ComboBox> Opening;

    // The choices. The list may be shared, and its changes are shown.
    const std::shared_ptr<IconList> &DataSource() const { return items; }
    void SetDataSource(std::shared_ptr<IconList> newItems);
    void SetTexts(const std::vector<std::string> &texts);

    // -1 if nothing is selected.
    int SelectedIndex() const;
    void SetSelectedIndex(int index) { Select(index, true); }
    void SetSelectedIndexWithoutNotify(int index) { Select(index, false); }
    // Null if nothing is selected.
    const std::shared_ptr<IconListItem> &SelectedItem() const { return selected; }
    // Returns the index of the first item with this name, or -1.
    int FindItem(std::string_view name) const;

    // The text of the selected item, or the one that is shown instead.
    const std::string &Text() const { return selected ? selected->ShownName() : otherText; }
    // Shows a value that is not among the choices. Nothing is selected then.
    void ShowOther(std::string text);

    void Open();
    void Close();
    bool IsOpen() const { return bool(popup); }

    void OnPointerClick(PointerEvent &event) override;
    void OnUpdateSelected() override;
    void OnFieldsChanged() override;

    ~ComboBox() override { EndLife(); }

    static void Describe(TypeDescription<ComboBox> type);

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Select(int index, bool notifies);
    void Choose(int index);
    void FollowItems();
    void Show();

    Ref<Label> label;
    Ref<Image> icon;
    // The choices, if a template sets them as plain texts.
    std::vector<std::string> texts;

    std::shared_ptr<IconList> items = std::make_shared<IconList>();
    std::shared_ptr<IconListItem> selected;
    std::string otherText;
    Ref<DesktopPopup> popup;
};

}
