/*
 * Opens floating panels on a canvas layer of their own and keeps them inside it. Open builds the
 * layer, takes the selection away from the event system and copies the model onto the layer; the
 * caller then positions the panel with PlaceBelow, PlaceBeside or PlaceAt. These work in the
 * layer's local coordinates, with y pointing up, and leave the clamping to Place. Popups stand in
 * a process-wide list while enabled, and its length sets the sorting order of the next one. Close
 * hands the selection back before it raises Closed.
 */
#include "Engine/UI/Desktop/DesktopPopup.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

void DesktopPopup::Describe(TypeDescription<DesktopPopup> type) { type.Base<RectComponent>(); }
DESCRIBED_TYPE(DesktopPopup, "Norvex.DesktopPopup")

static std::vector<DesktopPopup *> &OpenPopups() {
    static constinit ProcessWide<std::vector<DesktopPopup *>> popups;
    return popups.Get();
}

DesktopPopup *DesktopPopup::Topmost() { return OpenPopups().empty() ? nullptr : OpenPopups().back(); }

void DesktopPopup::OnEnabled() { OpenPopups().push_back(this); }

// Erases by value instead of popping the back, since popups need not close in the reverse order of
// opening.
void DesktopPopup::OnDisabled() { std::erase(OpenPopups(), this); }

DesktopPopup *DesktopPopup::Open(const SceneObject &model, const ComponentAccess &owner) {
    static constexpr int firstOrder = 30000;
    const Canvas *nearest = owner.GetComponentInParent<Canvas>(true);
    if (!nearest)
        throw InvalidOperationError("Only what stands on a canvas can open a popup");
    SceneObject *layer = SceneObject::New<RectTransform>("Popup", nearest->Root()->GetTransform());
    auto *canvas = layer->AddComponent<Canvas>();
    canvas->GetRectTransform()->Stretch();
    canvas->SetOverridesSorting(true);
    // A popup must not end up in a lower sorting layer than a canvas around its owner, so it takes
    // the highest one found.
    for (const Canvas *above : owner.GetComponentsInParent<Canvas>()) {
        if (above->IsSortedByItself())
            canvas->SetSortingLayer(std::max(canvas->SortingLayer(), above->SortingLayer()));
    }
    // The new popup is not in the list yet: the first gets 30000, and one opened on top of it
    // 30001.
    canvas->SetSortingOrder(firstOrder + int(OpenPopups().size()));
    layer->AddComponent<GraphicRaycaster>();
    // The invisible image gives the raycaster something to hit all over the layer, which is how
    // OnPointerDown learns of clicks outside the panels.
    layer->AddComponent<Image>()->SetColor(Color::Clear);
    auto *popup = layer->AddComponent<DesktopPopup>();
    if (EventSystem *events = EventSystem::Current()) {
        popup->selectedBefore = events->SelectedObject();
        events->SetSelectedObject(nullptr);
    }
    popup->panel = &popup->AddPanel(model);
    return popup;
}

RectTransform &DesktopPopup::AddPanel(const SceneObject &model) {
    SceneObject *copy = Instantiate(&model, GetTransform());
    copy->SetName(model.Name());
    copy->SetActive(true);
    RectTransform &rect = RequireRect(*copy);
    // Place depends on these three values: they make the anchored position the panel's upper left
    // corner, measured from the centre of the layer.
    rect.SetAnchorMin({0.5f, 0.5f});
    rect.SetAnchorMax({0.5f, 0.5f});
    rect.SetPivot({0, 1});
    return rect;
}

// --- Position ---

Rect DesktopPopup::AreaOf(const RectTransform &rect) const {
    const auto corners = rect.WorldCorners();
    return Rect::MinMax(GetTransform()->InverseTransformPoint(corners[0]).XY(),
                        GetTransform()->InverseTransformPoint(corners[2]).XY());
}

void DesktopPopup::Place(RectTransform &which, const Vector2 &upperLeft) const {
    const Rect room = GetRectTransform()->Rect();
    // If the panel is larger than the room, the outer max and min let its left and upper edges
    // win. With a room from -400 to 400, a panel 200 wide that is wanted at 300 goes to 200.
    const Vector2 size = which.Size();
    const float left = std::max(std::min(upperLeft.x, room.XMax() - size.x), room.x);
    const float top = std::min(std::max(upperLeft.y, room.y + size.y), room.YMax());
    which.SetAnchoredPosition(Vector2(left, top) - room.Center());
}

void DesktopPopup::PlaceBelow(RectTransform &which, const RectTransform &anchor) const {
    static constexpr float distance = 2;
    const Rect beside = AreaOf(anchor);
    // The width has to be set before the rebuild, so that the layout already reckons with it.
    if (LayoutElement *element = which.GetComponent<LayoutElement>())
        element->SetLength(RectTransform::Axis::Horizontal, {beside.width, -1, -1});
    Layout::RebuildImmediately(&which);
    if (which.Width() < beside.width)
        which.SetSize(RectTransform::Axis::Horizontal, beside.width);
    const Rect room = GetRectTransform()->Rect();
    const float below = beside.y - room.y, above = room.YMax() - beside.YMax();
    // A panel 200 high with 150 below and 300 above goes above. With 150 below and only 100 above
    // it stays below, and Place pushes it up over the anchor.
    const bool isBelow = below >= which.Height() + distance || below >= above;
    Place(which, {beside.x, isBelow ? beside.y - distance : beside.YMax() + distance + which.Height()});
}

void DesktopPopup::PlaceBeside(RectTransform &which, const RectTransform &anchor) const {
    Layout::RebuildImmediately(&which);
    const Rect beside = AreaOf(anchor);
    const bool fits = beside.XMax() + which.Width() <= GetRectTransform()->Rect().XMax();
    Place(which, {fits ? beside.XMax() : beside.x - which.Width(), beside.YMax()});
}

void DesktopPopup::PlaceAt(RectTransform &which, const Vector2 &screen) const {
    Layout::RebuildImmediately(&which);
    const Canvas *canvas = GetComponent<Canvas>();
    // If the screen position has no counterpart on the layer, the panel stays where it is.
    if (const auto point = GetRectTransform()->ScreenToLocal(screen, canvas->WorldCamera()))
        Place(which, *point);
}

// --- Closing ---

void DesktopPopup::OnPointerDown(PointerEvent &event) {
    if (event.hit.object == Host())
        Close();
}

void DesktopPopup::Close() {
    // The first call deactivates the object, so a repeated call ends here and does not raise
    // Closed again.
    if (!Host()->IsActiveSelf())
        return;
    const Ref<SceneObject> before = selectedBefore;
    Host()->SetActive(false);
    Destroy(Host());
    EventSystem *events = EventSystem::Current();
    // The selection goes back only if nothing else has been selected meanwhile and the former
    // object still exists and is active.
    if (events && !events->SelectedObject() && before && before->IsActiveInHierarchy())
        events->SetSelectedObject(before.Get());
    Closed.Raise();
}

}
