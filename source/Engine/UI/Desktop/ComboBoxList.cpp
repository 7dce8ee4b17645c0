/*
 * Shows a working copy of the choices, sized to fit them, and narrows it down as the user types.
 * Filter always starts from the full list, so deleting letters brings items back. Clicks and the
 * enter key both end in Choose, which raises the item itself. The owner calls Show, places the
 * list, and then calls Begin.
 */
#include "Engine/UI/Desktop/ComboBoxList.h"

#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/ListViewFilterHelper.h"
#include "Engine/UI/Desktop/PexlarInputField.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void ComboBoxList::Describe(TypeDescription<ComboBoxList> type) {
    type.Base<RectComponent>().Fields<&ComboBoxList::search, &ComboBoxList::list>();
}
DESCRIBED_TYPE(ComboBoxList, "Norvex.ComboBoxList")

void ComboBoxList::Show(std::shared_ptr<IconList> newItems, const std::shared_ptr<IconListItem> &selected) {
    static constexpr int mostRows = 14, fewItems = 10;
    items = std::move(newItems);
    // Filter replaces the contents of this list, which must not change the choices of the owner.
    list->SetDataSource(std::make_shared<IconList>(items->Items()));
    list->SetReselecting(true);
    list->Selected.Add(Delegate(this, &ComboBoxList::Choose));
    if (const int index = items->IndexOf(selected); index >= 0)
        list->Select(index, false);

    const DesktopStyle::Sizes &sizes = DesktopStyle::Current().sizes;
    size_t longest = 0;
    for (const auto &item : *items)
        longest = std::max(longest, item->ShownName().size());
    // An estimate from the length in bytes: 20 bytes at text size 14, with icons of 16 and a
    // scrollbar of 12, give 156.8 + 48 + 12 = 216.8. Long names stop at 480.
    const float width = std::min(float(longest) * sizes.text * 0.56f + sizes.icon * 3 + sizes.scrollbar, 480.0f);
    auto *element = list->Host()->GetOrAddComponent<LayoutElement>();
    element->SetLength(RectTransform::Axis::Horizontal, {width, width, 1});
    // With rows of 24, 20 items get the height of 14 rows, 338, and the rest is reached by
    // scrolling.
    const float height = float(std::min(items->Count(), mostRows)) * sizes.row + 2;
    element->SetLength(RectTransform::Axis::Vertical, {height, height, -1});

    search->Host()->SetActive(items->Count() > fewItems);
    search->ValueChanged.Add(Delegate(this, &ComboBoxList::Filter));
}

void ComboBoxList::Begin() {
    if (search->IsActiveAndEnabled())
        search->Activate();
    if (list->SelectedIndex() >= 0)
        list->ScrollTo(list->SelectedIndex());
}

void ComboBoxList::Filter(const std::string &typed) {
    const FilterWords words(typed);
    std::vector<std::shared_ptr<IconListItem>> found;
    for (const auto &item : *items) {
        // Separators only stay while nothing is typed, as they would divide nothing among the
        // matches.
        if (words.IsEmpty() || (!item->isSeparator && words.Finds(item->ShownName())))
            found.push_back(item);
    }
    list->DataSource()->Replace(std::move(found));
    // The first match is selected, so that enter chooses it at once.
    if (!words.IsEmpty() && list->ItemsCount() > 0)
        list->Select(0, false);
}

void ComboBoxList::Choose(int index) {
    // The index counts the filtered rows, so the item is passed on and the owner looks up its own
    // index.
    const std::shared_ptr<IconListItem> item = (*list->DataSource())[index];
    if (!item->isSeparator)
        Chosen.Raise(item);
}

// --- The keyboard ---

void ComboBoxList::MoveBy(int step) {
    const int count = list->ItemsCount();
    int index = list->SelectedIndex();
    // Starts just outside the list, so that the first step lands on the first row going down, or
    // the last going up.
    if (index < 0)
        index = step > 0 ? -1 : count;
    do
        index += step;
    while (index >= 0 && index < count && (*list->DataSource())[index]->isSeparator);
    // Beyond the ends there is no wrapping, and the selection stays.
    if (index < 0 || index >= count)
        return;
    list->Select(index, false);
    list->ScrollTo(index);
}

void ComboBoxList::GoToLetter(std::string_view typed) {
    const int count = list->ItemsCount();
    for (int i = 1; i <= count; ++i) {
        // Begins after the selected row and comes to it last: with row 3 of 5 selected, the order
        // is 4, 0, 1, 2, 3. Typing a letter again thus goes to the next match.
        const int index = (std::max(list->SelectedIndex(), 0) + i) % count;
        const IconListItem &item = *(*list->DataSource())[index];
        if (item.isSeparator || !StartsWithIgnoringCase(item.ShownName(), typed))
            continue;
        list->Select(index, false);
        return list->ScrollTo(index);
    }
}

void ComboBoxList::OnUpdate() {
    if (keys.IsTyped(KeyCode::DownArrow))
        MoveBy(1);
    if (keys.IsTyped(KeyCode::UpArrow))
        MoveBy(-1);
    // While the search field is in use, typed letters belong to it.
    if (!search->IsActiveAndEnabled() && !Input::TypedText().empty())
        GoToLetter(Input::TypedText());
    // Leaves at once, so that enter can't choose from a list that is being closed.
    if (Input::Take(KeyCode::Escape) || Input::Take(KeyCode::Tab))
        return GetComponentInParent<DesktopPopup>()->Close();
    if (Input::Take(KeyCode::Return) && list->SelectedIndex() >= 0)
        Choose(list->SelectedIndex());
}

}
