/*
 * Turns the touches and mouse buttons of a frame into handler calls on the scene objects under
 * them. The current system gathers contacts, keeps a lasting PointerEvent for each pointer,
 * searches the raycasters for what lies below it, and then runs hover, press, move and release in
 * that order; a release may end in a click. Raycasters, systems and recent taps live in the shared
 * CanvasLoop, where the components sign on when enabled and off when disabled. Handlers may switch
 * the system off in the middle of a call, so the order in which targets are stored, cleared and
 * sent to matters.
 */
#include "Hostside/Canvas/EventSystem.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/PriceTag.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

#include <algorithm>
#include <tuple>

namespace Hostside {

// --- Objects under a point ---

void GraphicRaycaster::Describe(TypeDescription<GraphicRaycaster> type) { type.Base<Component>(); }
DESCRIBED_TYPE(GraphicRaycaster, "Hostside.GraphicRaycaster")

void GraphicRaycaster::OnEnabled() { CanvasLoop::Current().raycasters.push_back(this); }

void GraphicRaycaster::OnDisabled() { std::erase(CanvasLoop::Current().raycasters, this); }

// Whether a touch at this point can reach the graphic: the groups around it may let touches through, and masks may hide
// the point.
static bool IsReachable(const Graphic &graphic, const Vector2 &screen, const Camera *camera) {
    // Walks from the graphic itself up to the root. Each flag goes off where the levels above lose
    // their say: groups beyond one that ignores its parents, masks beyond a canvas that overrides
    // the sorting.
    bool asksGroups = true, asksMasks = true;
    for (const Transform *level = graphic.GetTransform(); level; level = level->Parent()) {
        const CanvasGroup *group = level->GetComponent<CanvasGroup>();
        if (asksGroups && group && group->IsActiveAndEnabled()) {
            if (!group->BlocksRaycasts())
                return false;
            asksGroups = !group->IgnoresParentGroups();
        }
        const Component *mask = level->GetComponent<RectMask>();
        if (!mask)
            mask = level->GetComponent<ShapeMask>();
        // Tested before the canvas on the same object can end the asking, so a mask beside such a
        // canvas still counts. The cast relies on masks sitting on objects with a RectTransform.
        if (asksMasks && mask && mask->IsActiveAndEnabled() &&
            !static_cast<const RectTransform *>(level)->ContainsScreenPoint(screen, camera))
            return false;
        // A canvas with a place of its own in the sorting order, such as the list of a drop-down, is drawn without the
        // masks around it.
        if (const Canvas *canvas = level->GetComponent<Canvas>(); canvas && canvas->OverridesSorting())
            asksMasks = false;
    }
    return true;
}

void GraphicRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    Canvas *canvas = GetComponent<Canvas>();
    if (!canvas || !canvas->IsActiveAndEnabled())
        return;
    const Camera *camera = canvas->WorldCamera();
    // A canvas in the world can only be hit through a camera, so the main one stands in. In the
    // other modes a null camera is allowed and marks the hits as overlay below.
    if (canvas->Mode() == CanvasMode::World && !camera) {
        camera = Camera::Main();
        if (!camera)
            return;
    }
    // A nested canvas without its own place in the sorting is ranked by the nearest one above that
    // has it. The loop relies on the chain ending in such a canvas.
    const Canvas *sorted = canvas;
    while (!sorted->IsSortedByItself())
        sorted = Canvas::Of(*sorted->GetTransform()->Parent());
    canvas->ForEachGraphic([&](const Graphic &graphic) {
        if (!graphic.IsRaycastTarget() || !graphic.GetRectTransform()->ContainsScreenPoint(screen, camera) ||
            !graphic.IsTouchedAt(screen, camera) || !IsReachable(graphic, screen, camera))
            return;
        RaycastHit hit;
        hit.object = graphic.Host();
        hit.camera = const_cast<Camera *>(camera);
        hit.isOverlay = !camera;
        hit.cameraDepth = camera ? camera->Depth() : 0;
        hit.sortingLayer = sorted->SortingLayer();
        hit.sortingOrder = sorted->SortingOrder();
        // Measured to the sorting canvas, not to the graphic, so that graphics sorted with it tie
        // here and the hierarchy decides between them.
        if (camera)
            hit.distance = camera->WorldToViewportPoint(sorted->GetTransform()->Position()).z;
        hits.push_back(hit);
    });
}

// Counts the ancestors: 0 for a root, 2 for its grandchild.
static int DepthOf(const Transform *transform) {
    int depth = 0;
    while ((transform = transform->Parent()))
        ++depth;
    return depth;
}

// Compares by the order of the hierarchy, parents first.
static bool IsDrawnBefore(const SceneObject &a, const SceneObject &b) {
    const Transform *inA = a.GetTransform();
    const Transform *inB = b.GetTransform();
    // Lifts the deeper object to the level of the other; at most one loop runs. With a at depth 2
    // and b at depth 4, inB climbs twice; the other way round deeper is -2 and inA climbs.
    const int deeper = DepthOf(inB) - DepthOf(inA);
    for (int i = 0; i < deeper; ++i)
        inB = inB->Parent();
    for (int i = 0; i > deeper; --i)
        inA = inA->Parent();
    // One is an ancestor of the other, or both are the same. The same object gives false, which
    // the sort in FindHits needs for a strict order.
    if (inA == inB)
        return deeper > 0;
    // Climbs in step until both share a parent, or are roots with a null one, so that their
    // sibling indices can be compared.
    while (inA->Parent() != inB->Parent()) {
        inA = inA->Parent();
        inB = inB->Parent();
    }
    return inA->SiblingIndex() < inB->SiblingIndex();
}

std::vector<RaycastHit> EventSystem::RaycastAll(const Vector2 &screen) const {
    FindHits(screen);
    return hits;
}

void EventSystem::FindHits(const Vector2 &screen) const {
    hits.clear();
    const std::vector<GraphicRaycaster *> &raycasters = CanvasLoop::Current().raycasters;
    // Goes by index and asks for the size anew, since a derived Raycast that switches raycasters
    // on or off would invalidate an iterator.
    for (size_t i = 0; i < raycasters.size(); ++i)
        Guarded([&] { raycasters[i]->Raycast(screen, hits); });
    // Must come before the sort, which dereferences the objects when the rest ties.
    std::erase_if(hits, [](const RaycastHit &hit) { return !hit.object; });
    std::ranges::sort(hits, [](const RaycastHit &a, const RaycastHit &b) {
        const auto order = [](const RaycastHit &hit) {
            // Greater tuples come first. The distance is negated so that the nearer hit wins: 3
            // and 5 become -3 and -5, and -3 is greater. On a full tie the object drawn later lies
            // on top, hence the swapped arguments.
            return std::tuple(hit.isOverlay, hit.cameraDepth, hit.sortingLayer, hit.sortingOrder, -hit.distance);
        };
        return order(a) != order(b) ? order(a) > order(b) : IsDrawnBefore(*b.object, *a.object);
    });
}

// --- Pointers and selection ---

void EventSystem::Describe(TypeDescription<EventSystem> type) { type.Base<Component>(); }
DESCRIBED_TYPE(EventSystem, "Hostside.EventSystem")

EventSystem *EventSystem::Current() {
    const std::vector<EventSystem *> &systems = CanvasLoop::Current().eventSystems;
    return systems.empty() ? nullptr : systems.front();
}

void EventSystem::OnEnabled() { CanvasLoop::Current().eventSystems.push_back(this); }

void EventSystem::OnDisabled() {
    // Signs off first, so that the handlers called below no longer get this system from Current().
    // A canceled release sends no click.
    std::erase(CanvasLoop::Current().eventSystems, this);
    for (const std::unique_ptr<PointerEvent> &pointer : pointers) {
        Release(*pointer, true);
        Hover(*pointer, nullptr);
    }
}

void EventSystem::SetSelectedObject(SceneObject *object) {
    if (selected == object)
        return;
    // The field changes before OnDeselect is sent, so its handler already sees the new selection.
    const Ref<SceneObject> before = std::exchange(selected, object);
    Send<ISelectHandler>(before.Get(), &ISelectHandler::OnDeselect);
    // The object that was deselected may have selected another one.
    if (selected == object)
        Send<ISelectHandler>(object, &ISelectHandler::OnSelect);
}

bool EventSystem::TakesTouchAt(const Vector2 &screen) {
    const EventSystem *system = Current();
    return system && !system->RaycastAll(screen).empty();
}

static float ShorterSide() { return float(std::min(Screen::Width(), Screen::Height())); }

// On a screen of 1920 by 1080 this means less than 1080 / 8 = 135 pixels.
bool TappedPlace::IsNear(const Vector2 &screen) const { return Math::Distance(screen, point) < ShorterSide() / 8; }

static std::vector<TappedPlace> &RecentTaps() {
    constexpr float pause = 0.8f;
    std::vector<TappedPlace> &taps = CanvasLoop::Current().taps;
    // The last entry is the latest tap, because RememberTap appends. If that was at 2.0 s, the
    // list is whole at 2.7 and dropped at 2.9, even if it is only read through Taps().
    if (!taps.empty() && FrameTime::UnscaledSinceStart() >= taps.back().last + pause)
        taps.clear();
    return taps;
}

const std::vector<TappedPlace> &EventSystem::Taps() { return RecentTaps(); }

static void RememberTap(const Vector2 &screen) {
    const float now = FrameTime::UnscaledSinceStart();
    TappedPlace tap{screen, now, now};
    std::vector<TappedPlace> &taps = RecentTaps();
    if (const auto known = std::ranges::find_if(taps, [&](const TappedPlace &place) { return place.IsNear(screen); });
        known != taps.end()) {
        // A tap near a known place replaces it but keeps its first time: taps at 1.0 and 1.3 s
        // leave one entry with first 1.0 and last 1.3. Appending it again keeps the latest tap at
        // the end.
        tap.first = known->first;
        taps.erase(known);
    }
    taps.push_back(tap);
}

float EventSystem::DragThreshold() const { return ShorterSide() / 60; }

void EventSystem::OnUpdate() {
    if (Current() != this)
        return;
    FindContacts();
    for (size_t i = 0; i < contacts.size(); ++i) {
        Process(contacts[i]);
        // A handler switched the system off, and OnDisabled has released the pointers. Going on
        // could start new presses.
        if (!IsActiveAndEnabled())
            return;
    }
    Scroll();
    // Fingers that have left the screen are forgotten.
    std::erase_if(pointers, [&](const std::unique_ptr<PointerEvent> &pointer) {
        // A contact that goes up is still listed in this frame, so its pointer outlives the
        // release and goes once the contact is missing.
        return std::ranges::none_of(contacts, [&](const Contact &c) { return c.pointerId == pointer->pointerId; });
    });
    Send<ISelectHandler>(selected.Get(), &ISelectHandler::OnUpdateSelected);
}

void EventSystem::FindContacts() {
    contacts.clear();
    bool hasMouse = false;
    for (const Touch &touch : Input::Touches()) {
        const bool isCanceled = touch.phase == TouchPhase::Canceled;
        contacts.push_back({touch.fingerId, PointerButton::Left, touch.position, touch.phase == TouchPhase::Began,
                            isCanceled || touch.phase == TouchPhase::Ended, isCanceled});
        hasMouse = hasMouse || touch.fingerId == 0;
    }
    // The mouse is a pointer even while no button is held.
    const Vector2 position = Input::PointerPosition();
    // This contact never goes down, so it can hover and scroll; presses of pointer 0 arrive as a
    // touch with finger 0, which replaces it.
    if (!hasMouse)
        contacts.push_back({0, PointerButton::Left, position, false, false, false});
    static constexpr std::pair<KeyCode, PointerButton> otherButtons[] = {{KeyCode::Mouse1, PointerButton::Right},
                                                                         {KeyCode::Mouse2, PointerButton::Middle}};
    for (const auto &[key, button] : otherButtons) {
        // WentUp is asked as well, so that a contact carries the release to Process even if the
        // key no longer counts as held.
        if (Input::IsHeld(key) || Input::WentUp(key))
            contacts.push_back({-int(button), button, position, Input::WentDown(key), Input::WentUp(key), false});
    }
}

PointerEvent &EventSystem::PointerOf(const Contact &contact) {
    const auto known = std::ranges::find_if(pointers, [&](const auto &p) { return p->pointerId == contact.pointerId; });
    if (known != pointers.end())
        return **known;
    PointerEvent &pointer = *pointers.emplace_back(std::make_unique<PointerEvent>());
    pointer.pointerId = contact.pointerId;
    pointer.button = contact.button;
    // Makes the first delta in Process zero instead of a jump from the default position.
    pointer.position = contact.position;
    return pointer;
}

// The seconds between two searches for the objects under a resting pointer. To search in every frame would take longer
// than everything else here.
static constexpr float lookAtRest = 0.1f;

// Pressing, releasing and scrolling need the hit of this very frame, so none of them counts as
// rest.
bool EventSystem::Rests(const PointerEvent &pointer, const Contact &contact) const {
    return pointer.delta == Vector2::Zero && !contact.goesDown && !contact.goesUp && !pointer.pressTarget &&
           !pointer.dragTarget && Input::ScrollDelta() == Vector2::Zero;
}

void EventSystem::Process(const Contact &contact) {
    PointerEvent &pointer = PointerOf(contact);
    pointer.delta = contact.position - pointer.position;
    pointer.position = contact.position;
    if (Rests(pointer, contact)) {
        // Until the next search, the hit and the hovered objects stay as they are. After a search
        // at 2.00 s, a frame at 2.05 returns here and one at 2.11 searches again.
        if (FrameTime::UnscaledSinceStart() < lastLook + lookAtRest)
            return;
        lastLook = FrameTime::UnscaledSinceStart();
    }
    FindHits(pointer.position);
    pointer.hit = hits.empty() ? RaycastHit() : hits.front();
    // Only the left button's pointer hovers.
    if (pointer.button == PointerButton::Left)
        Hover(pointer, pointer.hit.object.Get());
    // Press comes before Move and Release because a contact may go down and up in one frame, which
    // still has to give a whole click.
    if (contact.goesDown)
        Press(pointer);
    Move(pointer);
    if (contact.goesUp)
        Release(pointer, contact.isCanceled);
}

void EventSystem::Hover(PointerEvent &pointer, SceneObject *object) {
    if (object && !pointer.hovered.empty() && pointer.hovered.front() == object)
        return;
    // Holds the object and its ancestors, innermost first. Moving between two buttons of one panel
    // sends an exit to the first and an enter to the second; the panel is in both lists and gets
    // neither. Null leaves the list empty, so everything is exited.
    std::vector<Ref<SceneObject>> now;
    for (const Transform *level = object ? object->GetTransform() : nullptr; level; level = level->Parent())
        now.emplace_back(level->Host());
    const std::vector<Ref<SceneObject>> before = std::exchange(pointer.hovered, now);
    const auto isIn = [](const std::vector<Ref<SceneObject>> &list, const Ref<SceneObject> &entry) {
        return std::ranges::find(list, entry) != list.end();
    };
    for (const Ref<SceneObject> &left : before) {
        if (!isIn(now, left))
            Send(left.Get(), &IPointerExitHandler::OnPointerExit, pointer);
    }
    for (const Ref<SceneObject> &entered : now) {
        if (!isIn(before, entered))
            Send(entered.Get(), &IPointerEnterHandler::OnPointerEnter, pointer);
    }
}

void EventSystem::Press(PointerEvent &pointer) {
    SceneObject *object = pointer.hit.object.Get();
    pointer.pressPosition = pointer.position;
    pointer.pressHit = pointer.hit;
    pointer.isDragging = false;
    pointer.mayClick = true;
    // A press outside the selected object clears the selection.
    if (FindHandler<ISelectHandler>(object) != selected.Get())
        SetSelectedObject(nullptr);

    SceneObject *handler = FindHandler<IPointerDownHandler>(object);
    // Without a handler for the press, the click's handler becomes the target, which also keeps
    // the pointer from resting. It is set before the send, so that a Release from within finds it.
    pointer.pressTarget = handler ? handler : FindHandler<IPointerClickHandler>(object);
    Send(handler, &IPointerDownHandler::OnPointerDown, pointer);
    pointer.dragTarget = FindHandler<IDragHandler>(object);
    Send(pointer.dragTarget.Get(), &IDragHandler::OnPotentialDrag, pointer);
    // One of the handlers may have switched the system off.
    if (!IsActiveAndEnabled())
        Release(pointer, true);
}

void EventSystem::Move(PointerEvent &pointer) {
    SceneObject *target = pointer.dragTarget.Get();
    if (!target) {
        // A finger that slips a little still taps, but a swipe is meant for something else.
        if (Math::Distance(pointer.position, pointer.pressPosition) > ShorterSide() / 20)
            pointer.mayClick = false;
        return;
    }
    if (!pointer.isDragging) {
        // With a shorter side of 1080 the drag begins 18 pixels from the press. The distance
        // counts from the press, so slow movement adds up.
        if (Math::Distance(pointer.position, pointer.pressPosition) < DragThreshold())
            return;
        pointer.isDragging = true;
        Send(target, &IDragHandler::OnBeginDrag, pointer);
        // If the dragged object isn't the pressed one, the press ends.
        if (pointer.pressTarget != target) {
            Send(pointer.pressTarget.Get(), &IPointerUpHandler::OnPointerUp, pointer);
            pointer.pressTarget = nullptr;
            // Keeps Release from clicking after the drag. If one object takes both press and drag,
            // the press goes on and may still end in a click.
            pointer.mayClick = false;
        }
    }
    // Reads the target again: if OnBeginDrag switched the system off, Release has cleared it.
    if (pointer.delta != Vector2::Zero)
        Send(pointer.dragTarget.Get(), &IDragHandler::OnDrag, pointer);
}

void EventSystem::Release(PointerEvent &pointer, bool isCanceled) {
    // Clears pressTarget first, so that OnPointerUp isn't sent twice if its handler switches the system off: that
    // releases all pointers, too.
    Send(std::exchange(pointer.pressTarget, nullptr).Get(), &IPointerUpHandler::OnPointerUp, pointer);
    // If OnPointerUp switched the system off, the nested Release has cleared mayClick and
    // isDragging, so no click or second OnEndDrag follows. Click needs pressHit, which is
    // therefore cleared later.
    if (pointer.mayClick && !isCanceled)
        Click(pointer);
    if (pointer.isDragging)
        Send(std::exchange(pointer.dragTarget, nullptr).Get(), &IDragHandler::OnEndDrag, pointer);
    pointer.dragTarget = nullptr;
    pointer.pressHit = {};
    pointer.isDragging = false;
    pointer.mayClick = false;
}

void EventSystem::Click(PointerEvent &pointer) {
    SceneObject *clicked = FindHandler<IPointerClickHandler>(pointer.hit.object.Get());
    // Press and release must lead to the same click handler, not to the same graphic: a press on a
    // button's label may end on its icon. Otherwise nothing is clicked, but the tap is still
    // remembered.
    if (clicked != FindHandler<IPointerClickHandler>(pointer.pressHit.object.Get()))
        clicked = nullptr;
    PriceTag *price = clicked ? clicked->GetComponent<PriceTag>() : nullptr;
    const bool isMeant = !price || price->IsMeantAt(pointer.position);
    // Comes after the price tag was asked, so Taps() doesn't yet hold this tap at that moment.
    // Refused taps are remembered, too.
    RememberTap(pointer.position);
    if (isMeant)
        Send(clicked, &IPointerClickHandler::OnPointerClick, pointer);
    else
        price->Nod();
}

void EventSystem::Scroll() {
    const Vector2 lines = Input::ScrollDelta();
    const auto mouse = std::ranges::find_if(pointers, [](const auto &pointer) { return pointer->pointerId == 0; });
    if (lines == Vector2::Zero || mouse == pointers.end())
        return;
    (*mouse)->scrollDelta = lines;
    // The hit is fresh, since scrolling ends the rest in Process. The delta stays in the event
    // only for this call.
    Send(FindHandler<IScrollHandler>((*mouse)->hit.object.Get()), &IScrollHandler::OnScroll, **mouse);
    (*mouse)->scrollDelta = {};
}

}
