/*
 * Keeps a list of items, the selected item and a substitute text, and shows them in the label and
 * icon. A new or changed list goes through FollowItems, which closes the popup and drops a
 * selection that is gone. Open puts a ComboBoxList into a popup, and its choice comes back through
 * Choose, which raises OnSelect.
 */
#include "Engine/UI/Desktop/ComboBox.h"

#include "Engine/UI/Desktop/ComboBoxList.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void ComboBox::Describe(TypeDescription<ComboBox> type) {
    type.Base<Selectable>().Fields<&ComboBox::label, &ComboBox::icon, &ComboBox::texts>();
}
DESCRIBED_TYPE(ComboBox, "Norvex.ComboBox")

void ComboBox::OnCreated() {
    Selectable::OnCreated();
    // Items that were set before creation win over the template's texts.
    if (items->IsEmpty() && !texts.empty())
        SetTexts(texts);
    Show();
}

void ComboBox::OnDisabled() {
    Close();
    Selectable::OnDisabled();
}

void ComboBox::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    Show();
}

// --- Choices ---

void ComboBox::SetDataSource(std::shared_ptr<IconList> newItems) {
    // The old list may be shared and live on, so its changes must no longer reach this box.
    items->Changed.Remove(Delegate(this, &ComboBox::FollowItems));
    // Null becomes an empty list, so the other methods can use the list without a check.
    items = newItems ? std::move(newItems) : std::make_shared<IconList>();
    items->Changed.Add(Delegate(this, &ComboBox::FollowItems));
    FollowItems();
}

void ComboBox::SetTexts(const std::vector<std::string> &newTexts) {
    std::vector<std::shared_ptr<IconListItem>> choices;
    for (const std::string &text : newTexts)
        choices.push_back(std::make_shared<IconListItem>(text));
    SetDataSource(std::make_shared<IconList>(std::move(choices)));
}

void ComboBox::FollowItems() {
    Close();
    if (selected && !items->Contains(selected))
        selected = nullptr;
    Show();
}

int ComboBox::SelectedIndex() const { return selected ? items->IndexOf(selected) : -1; }

int ComboBox::FindItem(std::string_view name) const {
    const auto found = std::ranges::find_if(*items, [name](const auto &item) { return item->name == name; });
    return found == items->end() ? -1 : int(found - items->begin());
}

void ComboBox::Select(int index, bool notifies) {
    // An index out of range selects nothing.
    const std::shared_ptr<IconListItem> item = index < 0 || index >= items->Count() ? nullptr : (*items)[index];
    // Without an item there is still work to do if a substitute text is shown, since it has to be
    // cleared.
    if (item == selected && (item || otherText.empty()))
        return;
    selected = item;
    otherText.clear();
    Show();
    if (notifies && item)
        OnSelect.Raise(index, item);
}

void ComboBox::Choose(int index) {
    if (index < 0)
        return;
    // Select returns early for the item that is already selected, so the repeated choice is
    // reported here.
    if (index == SelectedIndex())
        OnSelect.Raise(index, (*items)[index]);
    else
        Select(index, true);
}

void ComboBox::ShowOther(std::string text) {
    selected = nullptr;
    otherText = std::move(text);
    Show();
}

void ComboBox::Show() {
    if (label)
        label->SetText(Text());
    if (!icon)
        return;
    const bool hasIcon = selected && selected->icon;
    icon->Host()->SetActive(hasIcon);
    if (!hasIcon)
        return;
    icon->SetSprite(selected->icon.Get());
    icon->SetColor(selected->iconColor);
    icon->GetTransform()->SetLocalEulerAngles({0, 0, selected->rotZ});
}

// --- The list ---

void ComboBox::OnPointerClick(PointerEvent &event) {
    if (event.button == PointerButton::Left && MayBeUsed())
        Open();
}

void ComboBox::OnUpdateSelected() {
    // The keys are taken last, so that an open list still gets its arrow keys.
    if (MayBeUsed() && !IsOpen() && (Input::Take(KeyCode::DownArrow) || Input::Take(KeyCode::UpArrow)))
        Open();
}

void ComboBox::Open() {
    if (IsOpen())
        return;
    // Handlers may fill or replace the list here, so whether it is empty is only checked
    // afterwards.
    Opening.Raise();
    if (items->IsEmpty())
        return;
    const Ref<SceneObject> model = ContentLoader::Current().Load<SceneObject>("ui/desktop/controls/ComboBoxList");
    popup = DesktopPopup::Open(*model, *this);
    auto *list = popup->Panel().GetComponent<ComboBoxList>();
    list->Show(items, selected);
    list->Chosen.Add({this, [this](const std::shared_ptr<IconListItem> &item) {
                          // Copied first, since the reference may belong to the list that Close
                          // takes down. Closing before choosing lets handlers of OnSelect run with
                          // the box closed.
                          const std::shared_ptr<IconListItem> chosen = item;
                          Close();
                          Choose(items->IndexOf(chosen));
                      }});
    // Show has set the size of the list by now, and Begin needs the final place to scroll.
    popup->PlaceBelow(popup->Panel(), *GetRectTransform());
    list->Begin();
}

void ComboBox::Close() {
    if (popup)
        popup->Close();
    popup = nullptr;
}

}
