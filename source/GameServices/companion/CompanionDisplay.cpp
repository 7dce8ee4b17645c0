#include "GameServices/companion/CompanionDisplay.h"

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace gs::companion {

template <typename T>
static T &AddCornerGraphic(std::string_view name, SceneObject &canvas, const Color &color) {
    SceneObject &object = *SceneObject::New<RectTransform>(name, canvas.GetTransform());
    RectTransform &rect = *object.GetComponent<RectTransform>();
    rect.SetAnchorMin({1, 1});
    rect.SetAnchorMax({1, 1});
    rect.SetPivot({1, 1});
    rect.SetAnchoredPosition({0, 0});
    rect.SetSizeDelta({50, 20});
    T &graphic = *object.AddComponent<T>();
    graphic.SetColor(color);
    graphic.SetRaycastTarget(false);
    return graphic;
}

void CompanionDisplay::SetVisible(bool visible) {
    if (visible && !canvas)
        Build();
    if (canvas)
        canvas->SetActive(visible);
}

void CompanionDisplay::Build() {
    canvas = SceneObject::New<RectTransform>("Canvas", GetTransform());
    canvas->AddComponent<Canvas>()->SetSortingOrder(INT16_MAX);
    AddCornerGraphic<Image>("Box", *canvas, {0, 0, 0, 0.7f});
    Label &label = AddCornerGraphic<Label>("DeviceId", *canvas, {1, 1, 1, 1});
    label.SetRich(false);
    label.SetFontSize(14);
    label.SetAlignment(Alignment::MiddleCenter);
    label.SetText(deviceId);
}

}
