/*
 * Builds an ordered list of the widgets that the keyboard can reach and moves the selection of the
 * event system through it. The list is made anew for each move, so it follows widgets that come
 * and go. MoveBy picks the next stop from the present selection, BringIntoView scrolls to it, and
 * MoveTo selects it and puts the ring around it. OnUpdate removes a ring that no longer fits the
 * selection and handles the pressing keys, while Tab waits for OnLateUpdate.
 */
#include "Engine/UI/Desktop/KeyboardFocus.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopList.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void KeyboardFocus::Describe(TypeDescription<KeyboardFocus> type) {
    // The described name "ring" belongs to the template. The field called ring holds the copy made
    // from it at run time and isn't described.
    type.Base<Component>().Field<&KeyboardFocus::ringTemplate>("ring");
}
DESCRIBED_TYPE(KeyboardFocus, "Norvex.KeyboardFocus")

void NoKeyboardFocus::Describe(TypeDescription<NoKeyboardFocus> type) { type.Base<Component>(); }
DESCRIBED_TYPE(NoKeyboardFocus, "Norvex.NoKeyboardFocus")

static bool IsStop(ISelectHandler *handler) {
    // The cast to a reference throws if the handler isn't a component. A handler that isn't a
    // Selectable can still be a stop, as only a Selectable is asked whether it is interactable.
    const auto &component = dynamic_cast<const Component &>(*handler);
    const auto *widget = dynamic_cast<const Selectable *>(handler);
    return component.IsActiveAndEnabled() && (!widget || widget->IsInteractable()) &&
           CanvasGroup::AllowInteraction(component) && !dynamic_cast<const Scrollbar *>(handler) &&
           !component.GetComponentInParent<NoKeyboardFocus>();
}

// Sorts the widgets by their rows, since the scene objects of a list's rows are in no order.
static void SortRows(std::vector<SceneObject *> &stops) {
    const auto rowOf = [](const SceneObject *stop) { return stop->GetComponentInParent<DesktopRow>(); };
    for (auto first = stops.begin(); first != stops.end();) {
        const DesktopRow *row = rowOf(*first);
        // Ends the run of neighbouring stops that lie in rows of the same list. If the first stop
        // is in no row, the run is empty, which is why the loop then steps on by one itself.
        const auto end = std::find_if(first, stops.end(), [&](const SceneObject *stop) {
            const DesktopRow *other = rowOf(stop);
            return !row || !other || other->List() != row->List();
        });
        // Has to be stable, so that widgets within one row keep their order: stops in the rows 2,
        // 0, 0 become 0, 0, 2, with the two of row 0 as they were. Each stop in the run has a row,
        // so rowOf isn't null here.
        std::stable_sort(first, end, [&](const SceneObject *a, const SceneObject *b) {
            return rowOf(a)->Index() < rowOf(b)->Index();
        });
        first = row ? end : first + 1;
    }
}

std::vector<SceneObject *> KeyboardFocus::Stops() const {
    // An open dialog replaces the own object as the scope, so widgets outside it are no stops.
    const DesktopDialog *dialog = DesktopDialog::Topmost();
    const SceneObject *scope = dialog ? dialog->Host() : Host();
    std::vector<SceneObject *> stops;
    for (ISelectHandler *handler : scope->GetComponentsInChildren<ISelectHandler>()) {
        if (IsStop(handler))
            stops.push_back(dynamic_cast<Component &>(*handler).Host());
    }
    SortRows(stops);
    return stops;
}

void KeyboardFocus::MoveBy(int step) {
    EventSystem *events = EventSystem::Current();
    const std::vector<SceneObject *> stops = Stops();
    if (!events || stops.empty())
        return;
    const int count = int(stops.size());
    const auto known = std::ranges::find(stops, events->SelectedObject());
    // A selection that is no stop counts as lying just outside the list: a step of 1 goes from -1
    // to the first stop, a step of -1 from count to the last.
    const int now = known == stops.end() ? (step > 0 ? -1 : count) : int(known - stops.begin());
    // The remainder of a negative number is negative in C++, so count is added before the second
    // remainder. With 5 stops, going back from 0 gives -1, then 4.
    SceneObject &next = *stops[size_t(((now + step) % count + count) % count)];
    // Passes the step, unlike the call in MoveTo, so that the row after the next stop is scrolled
    // to as well and can be found by the following move.
    BringIntoView(next, step);
    MoveTo(next);
}

void KeyboardFocus::MoveToFound(SceneObject &widget) {
    MoveTo(widget);
    // Must come after MoveTo, which clears it.
    found = &widget;
}

void KeyboardFocus::MoveTo(SceneObject &widget) {
    found = nullptr;
    if (TextField *field = widget.GetComponent<TextField>())
        field->Activate();
    else if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(&widget);
    BringIntoView(widget);
    ShowRing(&widget);
}

SceneObject *KeyboardFocus::FirstIn(const SceneObject &object) const {
    // Searches only the present stops, so the result is null for an object outside an open dialog.
    const std::vector<SceneObject *> stops = Stops();
    const auto first = std::ranges::find_if(
        stops, [&](const SceneObject *stop) { return stop->GetTransform()->IsChildOf(object.GetTransform()); });
    return first == stops.end() ? nullptr : *first;
}

// Scrolls to the object. In a list, also scrolls to the next row, which otherwise might not exist yet.
void KeyboardFocus::BringIntoView(const SceneObject &object, int step) {
    if (const DesktopRow *row = object.GetComponentInParent<DesktopRow>()) {
        DesktopList &list = *row->List();
        const int index = row->Index();
        // Visits the neighbouring row first and the row itself last, so that the list ends at the
        // latter. In the last of 10 rows, a step of 1 is clamped to index 9.
        list.ScrollTo(std::clamp(index + step, 0, list.ItemsCount() - 1));
        list.ScrollTo(index);
    }
    ScrollView *scroll = object.GetComponentInParent<ScrollView>();
    const auto *rect = dynamic_cast<const RectTransform *>(object.GetTransform());
    if (!scroll || !scroll->Content() || !rect)
        return;
    const RectTransform &view = *scroll->Viewport();
    const auto corners = rect->WorldCorners();
    const float bottom = view.InverseTransformPoint(corners[0]).y, top = view.InverseTransformPoint(corners[1]).y;
    // Positive for a part above the view, negative for one below it. If the view reaches from -100
    // to 100 and the widget from 110 to 130, this is 30. With a content height of 500, way is 300,
    // and the position rises by 0.1.
    const float hidden = std::max(top - view.Rect().YMax(), 0.0f) + std::min(bottom - view.Rect().y, 0.0f);
    const float way = scroll->Content()->Height() - view.Height();
    if (hidden != 0 && way > 0)
        scroll->SetNormalizedPosition(RectTransform::Axis::Vertical,
                                      Math::Clamp01(scroll->VerticalNormalizedPosition() + hidden / way));
}

void KeyboardFocus::OnUpdate() {
    const EventSystem *events = EventSystem::Current();
    SceneObject *selected = events ? events->SelectedObject() : nullptr;
    // The selection can also change without MoveTo, for instance by a click, and then the ring
    // would stay at the wrong widget.
    if (ringed && (selected != ringed.Get() || !Input::Touches().empty()))
        ShowRing(nullptr);
    if (!Input::Touches().empty())
        found = nullptr;
    if (Input::AnyWentDown() && !DesktopPopup::IsAnyOpen())
        PressSelected();
}

// In OnLateUpdate, since the widget that has the keyboard focus may use the Tab key itself.
void KeyboardFocus::OnLateUpdate() {
    // Take comes last, so Tab isn't taken while a popup is open.
    if (!Input::AnyWentDown() || DesktopPopup::IsAnyOpen() || !Input::Take(KeyCode::Tab))
        return;
    const bool isBack = Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift);
    MoveBy(isBack ? -1 : 1);
}

static bool CanPress(const SceneObject &object) {
    const Selectable *widget = object.GetComponent<Selectable>();
    return widget && widget->IsInteractable() && !dynamic_cast<const TextField *>(widget) &&
           object.GetComponent<IPointerClickHandler>();
}

void KeyboardFocus::Press(SceneObject &widget) {
    PointerEvent click;
    if (CanPress(widget))
        EventSystem::Send(&widget, &IPointerClickHandler::OnPointerClick, click);
}

void KeyboardFocus::PressSelected() {
    SceneObject *selected = EventSystem::Current() ? EventSystem::Current()->SelectedObject() : nullptr;
    // CanPress is tested before the keys are taken, so they stay available if the widget can't be
    // pressed. For a found widget, Space isn't even asked for.
    if (selected && CanPress(*selected) &&
        ((selected != found.Get() && Input::Take(KeyCode::Space)) || Input::Take(KeyCode::Return)))
        Press(*selected);
}

// A text field needs no ring, since it shows a cursor.
void KeyboardFocus::ShowRing(SceneObject *around) {
    // Remembered even if no ring is made, as for a text field.
    ringed = around;
    Destroy(ring);
    ring = nullptr;
    if (around && ringTemplate && !around->GetComponent<TextField>())
        ring = Instantiate(ringTemplate, around->GetTransform());
}

}
