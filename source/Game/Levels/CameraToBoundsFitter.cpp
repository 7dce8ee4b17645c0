#include "Game/Levels/CameraToBoundsFitter.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

void CameraToBoundsFitter::SetBounds(const Bounds &bounds) {
    cachedBounds = bounds;
    lastScreenSize = Screen::Size();
    FitToBounds();
}

void CameraToBoundsFitter::OnLateUpdate() {
    if (lastScreenSize != Screen::Size() && cachedBounds.Size() != Vector3())
        SetBounds(cachedBounds);
}

void CameraToBoundsFitter::FitToBounds() {
    const Vector2 size = cachedBounds.Size().XY();
    if (!targetCamera)
        return Console::Warning("Target camera is null.");
    if (size.x == 0 || size.y == 0)
        return Console::Error(
            Format("Zero bound size detected ({0}, {1}), cannot fit camera if X or Y size is zero.", size.x, size.y));

    const Vector2 pixels = targetCamera->PixelRect().Size();
    const float unit = GetComponent<CanvasScaler>()->ScaleFactorFor(pixels);
    const padding &margins = pixels.x / pixels.y < aspectRatioThreshold ? ltPadding : geqPadding;
    // What the interface and the edges of the device cover, as parts of the view.
    const Rect safe = targetCamera->TargetTexture() ? Rect{0, 0, pixels.x, pixels.y} : Screen::SafeArea();
    const float left = (safe.x + unit * margins.Left) / pixels.x;
    const float right = (pixels.x - safe.x - safe.width + unit * margins.Right) / pixels.x;
    const float bottom = (safe.y + unit * margins.Bottom) / pixels.y;
    const float top = (pixels.y - safe.y - safe.height + unit * margins.Top) / pixels.y;

    const float aspect = targetCamera->Aspect();
    const float width = size.x / (1 - left - right) * scale;
    const float height = size.y / (1 - top - bottom) * scale;
    const float viewHeight = std::max(height, width / aspect);
    targetCamera->SetOrthographicSize(viewHeight / 2);
    // Away from the middle, as far as the free part lies on the other side of it.
    const Vector3 center = cachedBounds.center;
    targetCamera->GetTransform()->SetPosition({center.x + (right - left) / 2 * viewHeight * aspect,
                                               center.y + (top - bottom) / 2 * viewHeight,
                                               -targetCamera->FarClip() / 2});
}

void OrientedPlace::OnUpdate() {
    if (lastScreenSize == Screen::Size())
        return;
    lastScreenSize = Screen::Size();
    const Place &place = lastScreenSize.x < lastScreenSize.y ? portrait : landscape;
    GetRectTransform()->SetAnchorMin(place.anchor);
    GetRectTransform()->SetAnchorMax(place.anchor);
    GetRectTransform()->SetAnchoredPosition(place.position);
}

void CameraToBoundsFitter::padding::Describe(TypeDescription<padding> type) {
    type.Field<&padding::Top>("Top")
        .Field<&padding::Bottom>("Bottom")
        .Field<&padding::Left>("Left")
        .Field<&padding::Right>("Right");
}
void CameraToBoundsFitter::Describe(TypeDescription<CameraToBoundsFitter> type) {
    type.Base<Component>()
        .Field<&CameraToBoundsFitter::targetCamera>("targetCamera")
        .Field<&CameraToBoundsFitter::aspectRatioThreshold>("aspectRatioThreshold")
        .Field<&CameraToBoundsFitter::ltPadding>("ltPadding")
        .Field<&CameraToBoundsFitter::geqPadding>("geqPadding")
        .Field<&CameraToBoundsFitter::scale>("scale");
}
void OrientedPlace::Place::Describe(TypeDescription<Place> type) {
    type.Field<&Place::anchor>("anchor").Field<&Place::position>("position");
}
void OrientedPlace::Describe(TypeDescription<OrientedPlace> type) {
    type.Base<RectComponent>()
        .Field<&OrientedPlace::portrait>("portrait")
        .Field<&OrientedPlace::landscape>("landscape");
}
DESCRIBED_TYPE(CameraToBoundsFitter, "Tarrowby.CameraToBoundsFitter")
DESCRIBED_TYPE(OrientedPlace, "Tarrowby.OrientedPlace")

}
