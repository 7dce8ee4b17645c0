/*
 * Prepares the canvas a popup is drawn on, keeps it on the current main camera, and decides
 * whether a press of the back key belongs to the popup.
 */
#include "GameServices/popup/PopupCanvas.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/ShieldedRaycaster.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

namespace gs::popup {

void PopupCanvas::OnAttached() {
    auto *canvas = Host()->GetOrAddComponent<Canvas>();
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetSortingLayer(SORTING_LAYER);
    Host()->GetOrAddComponent<ShieldedRaycaster>();
}

void PopupCanvas::OnLateUpdate() {
    auto *canvas = GetComponent<Canvas>();
    if (canvas->IsRoot() && canvas->WorldCamera() != Camera::Main())
        canvas->SetWorldCamera(Camera::Main());
}

bool PopupCanvas::TakeBackKey() const {
    if (!Input::WentDown(KeyCode::Escape))
        return false;
    const EventSystem *fingers = EventSystem::Current();
    const Vector2 middle = Vector2(float(Screen::Width()), float(Screen::Height())) / 2;
    const std::vector<RaycastHit> hits = fingers ? fingers->RaycastAll(middle) : std::vector<RaycastHit>();
    // Compares what lies at the middle of the screen with this canvas. A first hit on a higher
    // sorting layer means that something covers the popup.
    const bool isOnTop = hits.empty() || hits.front().sortingLayer <= GetComponent<Canvas>()->SortingLayer();
    // The key is taken only if the popup is on top; otherwise it stays available to others.
    return isOnTop && Input::Take(KeyCode::Escape);
}

void PopupCanvas::Describe(TypeDescription<PopupCanvas> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PopupCanvas, "gs.popup.PopupCanvas")

}
