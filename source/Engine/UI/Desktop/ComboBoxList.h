#pragma once

#include "Engine/UI/Desktop/ListViewIcons.h"

namespace Norvex {

class PexlarInputField;

// The open list of a combo box. A long one has a field above it, and shows what contains any of the words typed there;
// in a short one the first letter leads to an item. The arrow keys go through it, enter chooses.
class ComboBoxList final : public RectComponent {
public:
    Signal<ComboBoxList, const std::shared_ptr<IconListItem> &> Chosen;

    void Show(std::shared_ptr<IconList> newItems, const std::shared_ptr<IconListItem> &selected);
    // Once it stands in its place.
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
