#include "Game/Map/Screen/SwipeSheet.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"

namespace Tarrowby {

SceneObject *SwipeSheet::FindBelow(const Vector2 &screen) const {
    const EventSystem *const fingers = EventSystem::Current();
    const std::vector<RaycastHit> hits = fingers ? fingers->RaycastAll(screen) : std::vector<RaycastHit>();
    const auto own = std::ranges::find(hits, Host(), [](const RaycastHit &hit) { return hit.object.Get(); });
    return own == hits.end() || own + 1 == hits.end() ? nullptr : (own + 1)->object.Get();
}

void SwipeSheet::OnPointerDown(PointerEvent &event) {
    touched = FindBelow(event.position);
    EventSystem::Send(EventSystem::FindHandler<IPointerDownHandler>(touched.Get()), &IPointerDownHandler::OnPointerDown,
                      event);
}

void SwipeSheet::OnPointerUp(PointerEvent &event) {
    EventSystem::Send(EventSystem::FindHandler<IPointerUpHandler>(touched.Get()), &IPointerUpHandler::OnPointerUp,
                      event);
}

void SwipeSheet::OnPointerClick(PointerEvent &event) {
    SceneObject *const pressed = EventSystem::FindHandler<IPointerClickHandler>(touched.Get());
    if (pressed == EventSystem::FindHandler<IPointerClickHandler>(FindBelow(event.position)))
        EventSystem::Send(pressed, &IPointerClickHandler::OnPointerClick, event);
}

void SwipeSheet::Describe(TypeDescription<SwipeSheet> type) { type.Base<Component>(); }
DESCRIBED_TYPE(SwipeSheet, "Tarrowby.SwipeSheet")

}
