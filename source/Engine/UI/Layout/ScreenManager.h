#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

class AsyncService;

// Portrait or LandscapeLeft, however the device is turned. AutoRotation stands for everything else.
ScreenOrientation Simplified(ScreenOrientation orientation);

// The one place that decides whether the game is shown upright or wide. It tells the event bus when that or the shape
// of the screen changes (see the screen events in EngineEvents.h). Its orientations are simplified ones.
class IScreenManager {
public:
    virtual ~IScreenManager() = default;

    virtual bool IsPortrait() const = 0;
    virtual bool IsLandscape() const = 0;
    virtual ScreenOrientation CurrentScreenOrientation() const = 0;
    // Holds until the device itself is turned. Events tell of it when it is new, or when they are forced to.
    virtual void ForceScreenOrientation(ScreenOrientation newScreenOrientation, bool forceDispatch = false) = 0;
    virtual void DispatchScreenOrientationChangeEvent(ScreenOrientation newScreenOrientation) = 0;
    virtual void DispatchScreenResolutionChangeEvent(int32_t width, int32_t height) = 0;
    virtual ScreenOrientation GetDeviceScreenOrientation() const = 0;
};

class ScreenManager final : public Target, public IScreenManager, public IUpdateReceiver {
public:
    explicit ScreenManager(AsyncService &asyncService);

    // What everything on the screen is laid out for, in pixels. Debug tools may pretend another screen.
    static int32_t Width() { return Size().x; }
    static int32_t Height() { return Size().y; }
    static Vector2Int Size();
    static Rect SafeArea();
    // Without a size the real one holds again.
    static void OverrideScreenDim(int32_t screenWidth = 0, int32_t screenHeight = 0);
    // One without a height ends it.
    static void OverrideSafeArea(const Rect &safeArea);

    bool IsPortrait() const override { return currentScreenOrientation == ScreenOrientation::Portrait; }
    bool IsLandscape() const override { return currentScreenOrientation == ScreenOrientation::LandscapeLeft; }
    ScreenOrientation CurrentScreenOrientation() const override { return currentScreenOrientation; }
    void ForceScreenOrientation(ScreenOrientation newScreenOrientation, bool forceDispatch = false) override;
    void DispatchScreenOrientationChangeEvent(ScreenOrientation newScreenOrientation) override;
    void DispatchScreenResolutionChangeEvent(int32_t width, int32_t height) override;
    ScreenOrientation GetDeviceScreenOrientation() const override;

    void OnUpdate() override;

    static void Describe(TypeDescription<ScreenManager> type);

private:
    ScreenOrientation currentScreenOrientation = ScreenOrientation::Unknown;
    ScreenOrientation lastFramesScreenOrientation;
    // Of the main camera.
    float lastAspectRatio = 0;
};

}
