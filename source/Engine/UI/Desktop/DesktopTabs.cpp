/*
 * Shows a row of tab buttons and the content of the selected tab. Changes of the list or the
 * selection pass through ShowTabs, which matches buttons to tabs by index and then hides and shows
 * the contents. SelectTab also notifies listeners, whereas ShowTabs alone is silent. Contents that
 * still have work to do are made invisible instead of inactive when hidden.
 */
#include "Engine/UI/Desktop/DesktopTabs.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

#include <algorithm>

namespace Norvex {

void DesktopTab::Describe(TypeDescription<DesktopTab> type) {
    type.Fields<&DesktopTab::name>().Field<&DesktopTab::tabObject>("content").Field<&DesktopTab::isBold>("bold");
}

void DesktopTabButton::Describe(TypeDescription<DesktopTabButton> type) {
    type.Base<Button>().Fields<&DesktopTabButton::text, &DesktopTabButton::front, &DesktopTabButton::back>();
}
DESCRIBED_TYPE(DesktopTabButton, "Norvex.DesktopTabButton")

void DesktopTabButton::Show(const DesktopTab &tab, bool isSelected) {
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    Host()->SetName(tab.name);
    text->SetText(tab.name);
    text->SetBold(tab.isBold || isSelected);
    text->SetColor(isSelected ? colors.text : colors.dimText);
    if (front)
        front->Host()->SetActive(isSelected);
    if (back)
        back->Host()->SetActive(!isSelected);
}

void DesktopTabs::Describe(TypeDescription<DesktopTabs> type) {
    type.Base<Component>()
        .Field<&DesktopTabs::initialTabs>("tabs")
        .Field<&DesktopTabs::buttonTemplate>("button")
        .Fields<&DesktopTabs::onTabSelect>();
}
DESCRIBED_TYPE(DesktopTabs, "Norvex.DesktopTabs")

void DesktopTabs::OnCreated() {
    // Tabs that were set before creation take precedence over the initial ones.
    if (!tabs.empty())
        return;
    for (const DesktopTab &tab : initialTabs)
        tabs.push_back(std::make_shared<DesktopTab>(tab));
    selected = tabs.empty() ? -1 : 0;
    ShowTabs();
}

void DesktopTabs::OnStart() {
    // OnCreated has only displayed the first tab; listeners hear about it here.
    if (selected >= 0)
        SelectTab(selected);
}

void DesktopTabs::SetTabObjects(std::vector<Tab> newTabs) {
    const Tab former = SelectedTab();
    tabs = std::move(newTabs);
    // Compares pointers, so a new tab with the same name and content does not count as the former
    // one.
    const auto kept = std::ranges::find(tabs, former);
    const int32_t count = int32_t(tabs.size());
    if (former && kept != tabs.end()) {
        selected = int32_t(kept - tabs.begin());
        // The same tab stays selected, perhaps at another index, so no selection event is raised.
        return ShowTabs();
    }
    // Stays as near as possible to the old index: 4 becomes 2 if three tabs are left, and an empty
    // list gives -1.
    const int32_t next = std::min(std::max(selected, 0), count - 1);
    selected = next;
    ShowTabs();
    if (next >= 0)
        SelectTab(next);
}

void WorkplaceHider::Hide(SceneObject &place) {
    const bool isAtWork = std::ranges::any_of(place.GetComponentsInChildren<IWorksUnseen>(), &IWorksUnseen::IsAtWork);
    // An inactive object could not go on working, so a busy one stays active behind a group that
    // makes it transparent and deaf to input. Its state is checked again at the next Hide, which
    // deactivates it once the work is done.
    if (isAtWork && !hiddenBy) {
        hiddenBy = place.AddComponent<CanvasGroup>();
        hiddenBy->SetAlpha(0);
        hiddenBy->SetInteractable(false);
        hiddenBy->SetBlocksRaycasts(false);
    }
    place.SetActive(isAtWork);
}

void WorkplaceHider::Show(SceneObject &place) {
    DestroyImmediate(std::exchange(hiddenBy, {}));
    place.SetActive(true);
}

void DesktopTabs::ShowTabs() {
    // Buttons are never removed: surplus ones are hidden below and reused later. Each can
    // therefore keep its index for good and selects whichever tab stands there at the time of the
    // click.
    while (buttons.size() < tabs.size()) {
        DesktopTabButton *button = Instantiate(buttonTemplate, GetTransform());
        const int32_t index = int32_t(buttons.size());
        button->GetTransform()->SetSiblingIndex(index);
        button->Clicked.Add(Action(this, [this, index] { SelectTab(index); }));
        buttons.emplace_back(button);
    }
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->Host()->SetActive(i < tabs.size());
        if (i < tabs.size())
            buttons[i]->Show(*tabs[i], int32_t(i) == selected);
    }
    // Compares the tabs' objects, since several tabs may share one.
    const auto isShown = [this](const Tab &tab) { return tab->tabObject == SelectedTab()->tabObject; };
    // All hiding comes before any showing, so the former content gives way first. While there are
    // tabs, the selected index must be valid, because isShown dereferences the selected tab.
    for (const Tab &tab : tabs) {
        if (tab->tabObject && !isShown(tab))
            tab->hider.Hide(*tab->tabObject);
    }
    for (const Tab &tab : tabs) {
        if (tab->tabObject && isShown(tab))
            tab->hider.Show(*tab->tabObject);
    }
}

void DesktopTabs::SelectTab(int32_t index) {
    if (index < 0 || index >= int32_t(tabs.size()))
        return;
    // Selecting the current tab again is not filtered out and notifies the listeners once more.
    selected = index;
    ShowTabs();
    // The copy is taken first because a listener of OnTabSelect may change or destroy this
    // component before the second list is invoked.
    const EventList calls = onTabSelect;
    OnTabSelect.Raise(index);
    calls.Invoke(index);
}

void DesktopTabs::SelectTab(const Tab &tab) {
    const auto place = std::ranges::find(tabs, tab);
    if (place != tabs.end())
        SelectTab(int32_t(place - tabs.begin()));
}

void DesktopTabs::RefreshTab(const Tab &tab) {
    const auto place = std::ranges::find(tabs, tab);
    const auto index = int32_t(place - tabs.begin());
    // Updates the button alone and leaves the contents untouched. A tab that is not in the list,
    // or has no button yet, is ignored.
    if (place != tabs.end() && size_t(index) < buttons.size())
        buttons[size_t(index)]->Show(*tab, index == selected);
}

}
