/*
 * Turns hot keys into selections in a combo box or list. On start, the component registers
 * HandleHotKey as the action of its context with the manager found for its transform; the manager
 * later calls it with an item's name, and the item is looked up and selected. The manager must
 * know the context by then, as it ignores registrations for other names. Without a manager, the
 * component stays idle.
 */
#include "LevelEditor/Workbench/HotKeyWidgets.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/FilteredListView.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

namespace LevelEditor {

void AbstractHotKey::OnStart() {
    hotKeyManager = PexlarUtils::GetHotKeyManager(GetTransform());
    if (hotKeyManager)
        hotKeyManager->RegisterContextAction(hotKeyContext, {{.funcName = "HandleHotKey"}, this});
}

// Frees the widget's keys, unless the widget was taken out of its tool earlier: then the one that replaced it already
// uses them.
void AbstractHotKey::OnDestroyed() {
    if (hotKeyManager)
        hotKeyManager->UnRegisterContextAction(hotKeyContext,
                                               PexlarUtils::GetHotKeyManager(GetTransform()) == hotKeyManager.Get());
}

// Does nothing if the user can't see or use the widget.
template <typename Widget>
static void SelectByName(Widget *widget, const std::string &name) {
    // -1 also stands for a missing or inactive widget, so one test covers all cases.
    const int index = widget && widget->IsActiveAndEnabled() ? widget->FindItem(name) : -1;
    if (index >= 0)
        widget->SetSelectedIndex(index);
}

template <typename Widget>
static void TakeNeighbour(Ref<Widget> &widget, const Component &beside) {
    // A reference that is already set wins over the widget on the same object.
    if (!widget)
        widget = beside.GetComponent<Widget>();
}

void ComboHotkeys::OnStart() {
    // The base class registers the action, so without this call no keys would arrive.
    AbstractHotKey::OnStart();
    TakeNeighbour(comboBox, *this);
}
void ComboHotkeys::HandleHotKey(const std::string &actionData) { SelectByName(comboBox.Get(), actionData); }

void ListViewHotkeys::OnStart() {
    AbstractHotKey::OnStart();
    TakeNeighbour(listViewIcons, *this);
}
void ListViewHotkeys::HandleHotKey(const std::string &actionData) {
    // Ends a search that hides the item.
    auto *const list = dynamic_cast<Norvex::ListViewIconsWithFilter *>(listViewIcons.Get());
    const auto isMeant = [&](const auto &item) { return item->name == actionData; };
    // The search ends only if the item is missing from the filtered list but present in the full
    // one; an unknown name leaves it as it is. This comes before SelectByName, which would not
    // find a hidden item.
    if (list && list->IsActiveAndEnabled() && list->FindItem(actionData) < 0 &&
        std::ranges::any_of(*list->OriginalItems(), isMeant))
        list->EndSearch();
    SelectByName(listViewIcons.Get(), actionData);
}

void AbstractHotKey::Describe(TypeDescription<AbstractHotKey> type) {
    // OnStart gives this method's name as text, so a new name has to be entered there too.
    type.Base<Component>().Fields<&AbstractHotKey::hotKeyContext>().Methods<&AbstractHotKey::HandleHotKey>();
}
DESCRIBED_TYPE(AbstractHotKey, "LevelEditor.AbstractHotKey")
void ComboHotkeys::Describe(TypeDescription<ComboHotkeys> type) {
    type.Base<AbstractHotKey>().Fields<&ComboHotkeys::comboBox>();
}
DESCRIBED_TYPE(ComboHotkeys, "LevelEditor.ComboHotkeys")
void ComboIconHotkeys::Describe(TypeDescription<ComboIconHotkeys> type) { type.Base<ComboHotkeys>(); }
DESCRIBED_TYPE(ComboIconHotkeys, "LevelEditor.ComboIconHotkeys")
void ListViewHotkeys::Describe(TypeDescription<ListViewHotkeys> type) {
    type.Base<AbstractHotKey>().Fields<&ListViewHotkeys::listViewIcons>();
}
DESCRIBED_TYPE(ListViewHotkeys, "LevelEditor.ListViewHotkeys")

}
