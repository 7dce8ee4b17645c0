#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

class AsyncService;

// Returns Portrait or LandscapeLeft, even if the device is turned upside down. Returns AutoRotation for all other
// values.
ScreenOrientation Simplified(ScreenOrientation orientation);

// Decides whether the game is shown in portrait or landscape, and sends events (see EngineEvents.h) when this or the
// shape of the screen changes. Its functions work only with the orientations that Simplified returns.
class IScreenManager {
public:
    virtual ~IScreenManager() = default;

    virtual bool IsPortrait() const = 0;
    virtual bool IsLandscape() const = 0;
    virtual ScreenOrientation CurrentScreenOrientation() const = 0;
    // Sets the orientation until the device itself is turned. Events are sent if it is new, or if forceDispatch is
    // true.
    virtual void ForceScreenOrientation(ScreenOrientation newScreenOrientation, bool forceDispatch = false) = 0;
    virtual void DispatchScreenOrientationChangeEvent(ScreenOrientation newScreenOrientation) = 0;
    virtual void DispatchScreenResolutionChangeEvent(int32_t width, int32_t height) = 0;
    virtual ScreenOrientation GetDeviceScreenOrientation() const = 0;
};

class ScreenManager final : public Target, public IScreenManager, public IUpdateReceiver {
public:
    explicit ScreenManager(AsyncService &asyncService);

    // The size in pixels for which everything is laid out. Debug tools may simulate another screen.
    static int32_t Width() { return Size().x; }
    static int32_t Height() { return Size().y; }
    static Vector2Int Size();
    static Rect SafeArea();
    // Simulates a screen size. 0 restores the real one.
    static void OverrideScreenDim(int32_t screenWidth = 0, int32_t screenHeight = 0);
    // Simulates a safe area. A height of 0 restores the real one.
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
    // The aspect ratio of the main camera.
    float lastAspectRatio = 0;
};

}
