/*
 * Switches an outline on and off and, while it shows, fits it to the screen's safe area. The
 * static entry finds the widget through its object's name, so callers need no reference to it.
 */
#include "Game/Debug/SafeAreaDebugWidget.h"

#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void SafeAreaDebugWidget::ToggleSafeArea() {
    SceneObject *object = SceneObject::Find(GO_NAME);
    if (auto *widget = object ? object->GetComponent<SafeAreaDebugWidget>() : nullptr)
        widget->Toggle();
}

void SafeAreaDebugWidget::Toggle() {
    isDrawSafeArea = !isDrawSafeArea;
    outline->Host()->SetActive(isDrawSafeArea);
}

void SafeAreaDebugWidget::OnUpdate() {
    if (!isDrawSafeArea)
        return;
    // Read anew at each update, so the outline follows when the area changes, as on rotation.
    const Rect area = Norvex::ScreenManager::SafeArea();
    outline->SetAnchoredPosition({area.x, area.y});
    outline->SetSizeDelta(area.Size());
}

void SafeAreaDebugWidget::Describe(TypeDescription<SafeAreaDebugWidget> type) {
    type.Base<Component>().Fields<&SafeAreaDebugWidget::outline>().Method<&SafeAreaDebugWidget::Toggle>("Toggle");
}
DESCRIBED_TYPE(SafeAreaDebugWidget, "Tarrowby.SafeAreaDebugWidget")

}
