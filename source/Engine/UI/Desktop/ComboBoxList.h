#pragma once

#include "Engine/UI/Desktop/ListViewIcons.h"

namespace Norvex {

class PexlarInputField;

// The open list of a combo box. A long list has a search field, and shows the items that contain any of the typed
// words. In a short list, a typed letter selects an item that starts with it. The arrow keys move through the list, and
// enter chooses.
class ComboBoxList final : public RectComponent {
public:
    Signal<ComboBoxList, const std::shared_ptr<IconListItem> &> Chosen;

    void Show(std::shared_ptr<IconList> newItems, const std::shared_ptr<IconListItem> &selected);
    // Gives the keyboard focus to the search field, and scrolls to the selected item. Must be called after the list has
    // been placed.
    void Begin();

    static void Describe(TypeDescription<ComboBoxList> type);

private:
    void OnUpdate() override;
    void Filter(const std::string &words);
    void MoveBy(int step);
    void GoToLetter(std::string_view typed);
    void Choose(int index);

    Ref<PexlarInputField> search;
    Ref<ListViewIcons> list;

    std::shared_ptr<IconList> items;
    KeyRepeat keys;
};

}
