/*
 * Switches toggles on and off and keeps the toggles of a group in step. Set checks a change
 * against the group and switches the others off, then Show stores the value, updates the mark and
 * raises the events. A toggle joins its group's list when it is enabled and leaves it when it is
 * disabled.
 */
#include "Hostside/Canvas/Toggle.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Hostside {

void ToggleGroup::Describe(TypeDescription<ToggleGroup> type) {
    type.Base<Component>().Field<&ToggleGroup::allowsSwitchOff>("allowSwitchOff");
}
DESCRIBED_TYPE(ToggleGroup, "Hostside.ToggleGroup")

Toggle *ToggleGroup::Active() const {
    const auto active = std::ranges::find_if(toggles, &Toggle::IsOn);
    return active == toggles.end() ? nullptr : *active;
}

void ToggleGroup::SetAllOff() {
    // Set refuses to switch off a toggle in a group unless this is true, so it is true during the
    // loop.
    const bool allowed = std::exchange(allowsSwitchOff, true);
    const std::vector<Toggle *> all = toggles;
    for (Toggle *toggle : all)
        toggle->SetOn(false);
    allowsSwitchOff = allowed;
}

void Toggle::Describe(TypeDescription<Toggle> type) {
    using Self = Toggle;
    type.Base<Selectable>().Field<&Self::isOn>("on").Fields<&Self::mark, &Self::group, &Self::onValueChanged>();
}
DESCRIBED_TYPE(Toggle, "Hostside.Toggle")

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    JoinGroup(true);
    OnFieldsChanged();
}

void Toggle::OnDisabled() {
    JoinGroup(false);
    Selectable::OnDisabled();
}

void Toggle::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    if (mark)
        mark->SetEnabled(isOn);
}

void Toggle::SetMark(Graphic *graphic) {
    mark = graphic;
    OnFieldsChanged();
}

void Toggle::SetGroup(ToggleGroup *newGroup) {
    // Leaves the old group while the field still refers to it.
    JoinGroup(false);
    group = newGroup;
    if (IsActiveAndEnabled())
        JoinGroup(true);
}

void Toggle::JoinGroup(bool joins) {
    if (!group)
        return;
    // Removing comes first even when joining, so a toggle that joins twice is listed once.
    std::erase(group->toggles, this);
    if (!joins)
        return;
    group->toggles.push_back(this);
    if (isOn)
        SwitchOthersOff(true);
}

void Toggle::SwitchOthersOff(bool notifies) {
    // A copy, since handlers may enable or disable toggles and so change the group's list during
    // the loop.
    const std::vector<Toggle *> all = group->toggles;
    for (Toggle *other : all) {
        // Show skips the check in Set, which would refuse the change in a group that doesn't allow
        // switching off.
        if (other != this)
            other->Show(false, notifies);
    }
}

void Toggle::Set(bool on, bool notifies) {
    if (on == isOn)
        return;
    const bool isInGroup = group && IsActiveAndEnabled();
    if (!on && isInGroup && !group->AllowsSwitchOff())
        return;
    if (on && isInGroup)
        SwitchOthersOff(notifies);
    Show(on, notifies);
}

void Toggle::Show(bool on, bool notifies) {
    if (std::exchange(isOn, on) == on)
        return;
    if (mark)
        mark->SetEnabled(on);
    if (!notifies)
        return;
    // Copied before the first handler runs, since a handler may change this toggle.
    const EventList calls = onValueChanged;
    ValueChanged.Raise(on);
    calls.Invoke(on);
}

void Toggle::OnPointerClick(PointerEvent &event) {
    if (event.button == PointerButton::Left && MayBeUsed())
        SetOn(!isOn);
}

}
