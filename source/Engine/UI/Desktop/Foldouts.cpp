/*
 * Opens and closes parts of a screen and keeps accordions to one open part. A change passes
 * through SetOpen, which updates the view and then raises the events; an accordion listens to
 * these and closes the other foldouts.
 */
#include "Engine/UI/Desktop/Foldouts.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Norvex {

void Foldout::Describe(TypeDescription<Foldout> type) {
    type.Base<Component>()
        .Fields<&Foldout::content, &Foldout::button, &Foldout::arrow, &Foldout::openAngle>()
        .Field<&Foldout::isOpen>("open")
        .Fields<&Foldout::onStateChanged>()
        .Methods<&Foldout::Toggle, &Foldout::SetOpen>();
}
DESCRIBED_TYPE(Foldout, "Norvex.Foldout")

void Foldout::OnCreated() {
    if (button)
        button->Clicked.Add(Delegate(this, &Foldout::Toggle));
    // Shows the initial state without raising an event.
    ShowState();
}

void Foldout::ShowState() {
    if (content)
        content->SetActive(isOpen);
    if (arrow)
        arrow->SetLocalEulerAngles({0, 0, isOpen ? openAngle : 0});
}

void Foldout::SetOpen(bool open) {
    if (std::exchange(isOpen, open) == open)
        return;
    ShowState();
    // The copy is taken first, because a handler of StateChanged may change or destroy this
    // foldout.
    const EventList calls = onStateChanged;
    StateChanged.Raise(open);
    calls.Invoke(open);
}

void SideBar::Describe(TypeDescription<SideBar> type) { type.Base<Foldout>(); }
DESCRIBED_TYPE(SideBar, "Norvex.SideBar")

void Accordion::Describe(TypeDescription<Accordion> type) { type.Base<Component>().Fields<&Accordion::onlyOneOpen>(); }
DESCRIBED_TYPE(Accordion, "Norvex.Accordion")

void Accordion::Refresh() {
    // Foldouts that were already known keep their handler; a second one would report each toggle
    // twice.
    const std::vector<Ref<Foldout>> known = std::exchange(items, {});
    for (Foldout *item : GetComponentsInChildren<Foldout>(true)) {
        // Skips foldouts of a nested accordion.
        if (item->GetComponentInParent<Accordion>(true) != this)
            continue;
        items.emplace_back(item);
        if (std::ranges::find(known, item) == known.end())
            item->StateChanged.Add(Delegate<void(bool)>(this, [this, item](bool) { OnToggled(*item); }));
    }
}

// Closing another foldout leads back here, but as that one is closed, it closes nothing further.
// If 2 is opened while 0 is open, OnToggleItem reports 0, then 2.
void Accordion::OnToggled(Foldout &item) {
    for (const Ref<Foldout> &other : items) {
        if (onlyOneOpen && item.IsOpen() && other && other != &item)
            other->Close();
    }
    const auto place = std::ranges::find(items, &item);
    OnToggleItem.Raise(int32_t(place - items.begin()));
}

}
