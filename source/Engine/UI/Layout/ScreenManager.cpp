/*
 * Tracks the size, safe area and orientation of the screen and announces changes as events. The
 * static getters prefer simulated values, shared by the whole process, to the real ones. OnUpdate
 * compares the present state with the last one it saw; it needs a main camera to notice a new
 * resolution, but not to notice a turn. Each announcement sends the general ScreenChangeEvent
 * first and then an event with the details.
 */
#include "Engine/UI/Layout/ScreenManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Norvex {

namespace {

// Values that debug tools simulate; 0 stands for the real screen.
struct Overrides {
    Vector2Int size;
    Rect safeArea;
};
constinit ProcessWide<Overrides> overrides;

}

// Merges both directions of portrait and of landscape, so a half turn of the device isn't a
// change. Landscape becomes LandscapeLeft, the same value that GetDeviceScreenOrientation returns.
ScreenOrientation Simplified(ScreenOrientation orientation) {
    switch (orientation) {
    case ScreenOrientation::Portrait:
    case ScreenOrientation::PortraitUpsideDown:
        return ScreenOrientation::Portrait;
    case ScreenOrientation::LandscapeLeft:
    case ScreenOrientation::LandscapeRight:
        return ScreenOrientation::LandscapeLeft;
    default:
        return ScreenOrientation::AutoRotation;
    }
}

ScreenManager::ScreenManager(AsyncService &asyncService) : lastFramesScreenOrientation(GetDeviceScreenOrientation()) {
    asyncService.AddUpdateReceiver(*this);
    // Needed because lastFramesScreenOrientation already holds the device's orientation, so
    // OnUpdate wouldn't see a turn.
    ForceScreenOrientation(lastFramesScreenOrientation);
    if (ICameraService::Main())
        OnUpdate();
    else
        Services::Event()->OnNextDispatch<MainCameraChangedEvent>(this, &ScreenManager::OnUpdate);
}

Vector2Int ScreenManager::Size() {
    const Vector2Int &pretended = overrides.Get().size;
    // Each dimension falls back on its own: an override of 800 x 0 gives a width of 800 with the
    // real height.
    return {pretended.x ? pretended.x : Screen::Width(), pretended.y ? pretended.y : Screen::Height()};
}

Rect ScreenManager::SafeArea() {
    const Rect &pretended = overrides.Get().safeArea;
    // The height alone decides whether the override counts, so a rectangle without height restores
    // the real safe area.
    return pretended.height != 0 ? pretended : Screen::SafeArea();
}

void ScreenManager::OverrideScreenDim(int32_t screenWidth, int32_t screenHeight) {
    overrides.Get().size = {screenWidth, screenHeight};
}

void ScreenManager::OverrideSafeArea(const Rect &safeArea) { overrides.Get().safeArea = safeArea; }

ScreenOrientation ScreenManager::GetDeviceScreenOrientation() const {
    // A square screen counts as portrait here.
    return Height() < Width() ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

void ScreenManager::ForceScreenOrientation(ScreenOrientation newScreenOrientation, bool forceDispatch) {
    const ScreenOrientation orientation = Simplified(newScreenOrientation);
    if (orientation == currentScreenOrientation && !forceDispatch)
        return;
    // Set before the dispatch, so a handler that forces the same orientation again returns early
    // instead of dispatching endlessly.
    currentScreenOrientation = orientation;
    DispatchScreenOrientationChangeEvent(orientation);
}

void ScreenManager::OnUpdate() {
    const Camera *camera = ICameraService::Main();
    // A new resolution is recognized by the camera's aspect ratio. Going from 1080 x 1920 to 720 x
    // 1280 keeps it at 0.5625 and dispatches nothing.
    if (camera && !Math::Approximately(camera->Aspect(), lastAspectRatio)) {
        lastAspectRatio = camera->Aspect();
        DispatchScreenResolutionChangeEvent(Width(), Height());
    }
    // A forced orientation is kept as long as the device isn't turned.
    const ScreenOrientation device = GetDeviceScreenOrientation();
    if (std::exchange(lastFramesScreenOrientation, device) != device)
        ForceScreenOrientation(device);
}

void ScreenManager::DispatchScreenOrientationChangeEvent(ScreenOrientation newScreenOrientation) {
    // If the resolution and the orientation change in one update, this event is sent twice, so its
    // handlers should tolerate repeats, as SafeAreaAnchor does by comparing areas.
    Services::Event()->Dispatch<ScreenChangeEvent>();
    ScreenOrientationChangeEvent event;
    event.NewScreenOrientation = newScreenOrientation;
    Services::Event()->Dispatch(event);
}

void ScreenManager::DispatchScreenResolutionChangeEvent(int32_t width, int32_t height) {
    Services::Event()->Dispatch<ScreenChangeEvent>();
    ScreenResolutionChangeEvent event;
    event.newScreenWidth = width;
    event.newScreenHeight = height;
    Services::Event()->Dispatch(event);
}

void ScreenManager::Describe(TypeDescription<ScreenManager> type) {
    // The parameter types here have to match those of the constructor.
    type.Interface<IScreenManager>().Constructor<AsyncService &>();
}
DESCRIBED_TYPE(ScreenManager, "Norvex.ScreenManager")

}
