#include "GameServices/popup/PopupCanvas.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Drawing/Camera.h"

namespace gs::popup {

void PopupCanvas::OnAttached() {
    auto *canvas = Host()->GetOrAddComponent<Canvas>();
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetSortingLayer(SORTING_LAYER);
    Host()->GetOrAddComponent<GraphicRaycaster>();
}

void PopupCanvas::OnLateUpdate() {
    auto *canvas = GetComponent<Canvas>();
    if (canvas->IsRoot() && canvas->WorldCamera() != Camera::Main())
        canvas->SetWorldCamera(Camera::Main());
}

void PopupCanvas::Describe(TypeDescription<PopupCanvas> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PopupCanvas, "gs.popup.PopupCanvas")

}
