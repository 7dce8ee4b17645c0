/*
 * Controls where drop-down lists are drawn, when they close, and how a choice is matched with a
 * text field. Each DropDownFix announces a touch through the event service, and the others close
 * their lists in answer. DropDownFixInputHelper works in both directions: a choice becomes text,
 * and text set by code selects the option that matches it.
 */
#include "Game/UI/Controls/Dropdowns.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

SceneObject *OverrideSortingDropdown::CreateList(const SceneObject &model) {
    SceneObject *created = Dropdown::CreateList(model);
    // The list must have a Canvas, since it is used without a test. The sorting is set after the
    // base class has built the list, so it replaces what was set there.
    Canvas &canvas = *created->GetComponent<Canvas>();
    canvas.SetSortingLayer(sortingLayer);
    canvas.SetSortingOrder(orderInLayer);
    return created;
}

void DropDownFix::OnCreated() {
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<HidingSocialPanelEvent>(this, &DropDownFix::OnHidingSocialPanelEvent);
    events.AddEventHandler<CloseDropDownListSocialPanelEvent>(this, &DropDownFix::OnCloseDropDownListSocialPanelEvent);
}

void DropDownFix::OnDropDownClicked() {
    if (Dropdown *dropdown = GetComponent<Dropdown>())
        dropdown->SetListSorting(sortingLayer, orderInLayer);
}

void DropDownFix::OnPointerDown() {
    CloseDropDownListSocialPanelEvent event;
    // The event reaches its sender as well. The id of the sender's own object keeps that list from
    // closing.
    event.dontCloseInstance = Host()->InstanceId();
    Norvex::Services::Event()->Dispatch(event);
}

void DropDownFix::OnCloseDropDownListSocialPanelEvent(const CloseDropDownListSocialPanelEvent &event) {
    if (event.dontCloseInstance != Host()->InstanceId())
        RemoveDropDownList();
}

void DropDownFix::RemoveDropDownList() {
    if (Dropdown *dropdown = GetComponent<Dropdown>())
        dropdown->Close();
}

void DropDownFixInputHelper::OnCreated() {
    Dropdown()->ValueChanged.Add(Delegate(this, &DropDownFixInputHelper::OnDropDownValueChanged));
}

// The choice goes through SetInputText with notify, so listeners of the text field learn of it as
// they would of typed text.
void DropDownFixInputHelper::OnDropDownValueChanged(int) { SetInputText(Dropdown()->ChosenText(), false, true); }

void DropDownFixInputHelper::SetInputText(const std::string &text, bool forced, bool notify) {
    // This also skips the selection of the option. After the options have changed, the same text
    // must be forced to be matched again.
    if (!forced && inputField->Text() == text)
        return;
    if (notify) {
        inputField->SetText(text);
        inputField->EndEdit();
    } else {
        inputField->SetTextWithoutNotify(text);
    }
    const std::vector<DropdownOption> &options = Dropdown()->Options();
    const auto found = std::ranges::find(options, text, &DropdownOption::text);
    // Of several options with the same text, the first is chosen. With the options A, B and C, the
    // text B gives 1 and an unknown text gives -1. The value is set without notice because
    // ValueChanged would lead back into this function.
    Dropdown()->SetValueWithoutNotify(found == options.end() ? -1 : int(found - options.begin()));
}

void DropDownFixInputHelper::SetInteractable(bool interactable) {
    inputField->SetEnabled(interactable);
    Dropdown()->SetInteractable(interactable);
    // The field is enabled or disabled now, but its interactable setting follows at the end of the
    // frame. The lambda holds copies, since this call has returned by then.
    Norvex::Services::Async()->AtEndOfFrame(
        {inputField.Get(), [field = inputField.Get(), interactable] { field->SetInteractable(interactable); }});
}

void OverrideSortingDropdown::Describe(TypeDescription<OverrideSortingDropdown> type) {
    type.Base<Dropdown>().Fields<&OverrideSortingDropdown::sortingLayer, &OverrideSortingDropdown::orderInLayer>();
}
void DropDownFix::Describe(TypeDescription<DropDownFix> type) {
    type.Base<Component>()
        .Fields<&DropDownFix::sortingLayer, &DropDownFix::orderInLayer>()
        .Methods<&DropDownFix::OnDropDownClicked, &DropDownFix::OnPointerDown, &DropDownFix::RemoveDropDownList>();
}
void DropDownFixInputHelper::Describe(TypeDescription<DropDownFixInputHelper> type) {
    type.Base<Component>()
        .Fields<&DropDownFixInputHelper::inputField, &DropDownFixInputHelper::dropdown>()
        .Methods<&DropDownFixInputHelper::SetInteractable>();
}

DESCRIBED_TYPE(OverrideSortingDropdown, "Tarrowby.OverrideSortingDropdown")
DESCRIBED_TYPE(DropDownFix, "Tarrowby.DropDownFix")
DESCRIBED_TYPE(DropDownFixInputHelper, "Tarrowby.DropDownFixInputHelper")

}
