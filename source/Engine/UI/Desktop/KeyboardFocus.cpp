#include "Engine/UI/Desktop/KeyboardFocus.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void KeyboardFocus::Describe(TypeDescription<KeyboardFocus> type) {
    type.Base<Component>().Field<&KeyboardFocus::ringTemplate>("ring");
}
DESCRIBED_TYPE(KeyboardFocus, "Norvex.KeyboardFocus")

void NoKeyboardFocus::Describe(TypeDescription<NoKeyboardFocus> type) { type.Base<Component>(); }
DESCRIBED_TYPE(NoKeyboardFocus, "Norvex.NoKeyboardFocus")

static bool IsStop(ISelectHandler *handler) {
    const auto &component = dynamic_cast<const Component &>(*handler);
    const auto *widget = dynamic_cast<const Selectable *>(handler);
    return component.IsActiveAndEnabled() && (!widget || widget->IsInteractable()) &&
           !dynamic_cast<const Scrollbar *>(handler) && !component.GetComponentInParent<NoKeyboardFocus>();
}

std::vector<SceneObject *> KeyboardFocus::Stops() const {
    const DesktopDialog *dialog = DesktopDialog::Topmost();
    const SceneObject *scope = dialog ? dialog->Host() : Host();
    std::vector<SceneObject *> stops;
    for (ISelectHandler *handler : scope->GetComponentsInChildren<ISelectHandler>()) {
        if (IsStop(handler))
            stops.push_back(dynamic_cast<Component &>(*handler).Host());
    }
    return stops;
}

void KeyboardFocus::MoveBy(int step) {
    EventSystem *events = EventSystem::Current();
    const std::vector<SceneObject *> stops = Stops();
    if (!events || stops.empty())
        return;
    const int count = int(stops.size());
    const auto known = std::ranges::find(stops, events->SelectedObject());
    const int now = known == stops.end() ? (step > 0 ? -1 : count) : int(known - stops.begin());
    SceneObject *next = stops[size_t(((now + step) % count + count) % count)];
    if (TextField *field = next->GetComponent<TextField>())
        field->Activate();
    else
        events->SetSelectedObject(next);
    ShowRing(next);
}

void KeyboardFocus::OnUpdate() {
    const EventSystem *events = EventSystem::Current();
    SceneObject *selected = events ? events->SelectedObject() : nullptr;
    if (ringed && (selected != ringed.Get() || !Input::Touches().empty()))
        ShowRing(nullptr);
    if (!Input::AnyWentDown() || DesktopPopup::IsAnyOpen())
        return;
    const bool isBack = Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift);
    if (Input::Take(KeyCode::Tab))
        MoveBy(isBack ? -1 : 1);
    else
        PressSelected();
}

void KeyboardFocus::PressSelected() {
    SceneObject *selected = EventSystem::Current() ? EventSystem::Current()->SelectedObject() : nullptr;
    const Selectable *widget = selected ? selected->GetComponent<Selectable>() : nullptr;
    if (!widget || !widget->IsInteractable() || dynamic_cast<const TextField *>(widget) ||
        !selected->GetComponent<IPointerClickHandler>())
        return;
    if (!Input::Take(KeyCode::Space) && !Input::Take(KeyCode::Return))
        return;
    PointerEvent click;
    EventSystem::Send(selected, &IPointerClickHandler::OnPointerClick, click);
}

// A text field shows by itself that it has the keyboard.
void KeyboardFocus::ShowRing(SceneObject *around) {
    ringed = around;
    Destroy(ring);
    ring = nullptr;
    if (around && ringTemplate && !around->GetComponent<TextField>())
        ring = Instantiate(ringTemplate, around->GetTransform());
}

}
