#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Hostside/Canvas/Selectable.h"

namespace Hostside {
class Label;
}

namespace Norvex {

class DesktopPopup;

// One choice out of a list that opens below it, with icons or plain texts. What is typed there narrows the list down.
class ComboBox : public Selectable, public IPointerClickHandler {
public:
    // Whenever another item has been selected: its index in the data source, and itself. By the user also the same one.
    Signal<ComboBox, int, const std::shared_ptr<IconListItem> &> OnSelect;
    // Before the list is shown, for choices that are found only then.
    Signal<ComboBox> Opening;

    // It may be shared, and is followed.
    const std::shared_ptr<IconList> &DataSource() const { return items; }
    void SetDataSource(std::shared_ptr<IconList> newItems);
    void SetTexts(const std::vector<std::string> &texts);

    // -1 for none.
    int SelectedIndex() const;
    void SetSelectedIndex(int index) { Select(index, true); }
    void SetSelectedIndexWithoutNotify(int index) { Select(index, false); }
    // None where nothing is selected.
    const std::shared_ptr<IconListItem> &SelectedItem() const { return selected; }
    // Of the first item with this name; -1 for none.
    int FindItem(std::string_view name) const;

    // Of the selected item, or what is shown instead.
    const std::string &Text() const { return selected ? selected->ShownName() : otherText; }
    // A value that is none of the choices: it is shown, and nothing is selected.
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
    // For templates.
    std::vector<std::string> texts;

    std::shared_ptr<IconList> items = std::make_shared<IconList>();
    std::shared_ptr<IconListItem> selected;
    std::string otherText;
    Ref<DesktopPopup> popup;
};

}
