#pragma once

#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/UIComponentRegistry.h"

#include <vector>

namespace Norvex {

class IScreenManager;

// At most the root view is left.
struct CanvasViewStackCleared : ContextlessEvent {};

// What is on the screen: one root view, such as the map or a level, and over it a stack of popups.
//
//     ServiceRef<IUserInterfaceService>()->SwapRootCanvasView(CanvasViewType::LEVEL_CANVAS);
class IUserInterfaceService {
public:
    // Gets none where there is no such view.
    using ViewAction = Delegate<void(CanvasView *)>;

    virtual ~IUserInterfaceService() = default;

    // The size of the screen that layouts are made for.
    virtual int32_t ReferenceWidth() const = 0;
    virtual int32_t ReferenceHeight() const = 0;
    virtual UIComponentRegistry &ComponentRegistry() = 0;
    virtual IScreenManager &ScreenManager() const = 0;
    virtual void ForceScreenOrientation(ScreenOrientation newScreenOrientation) = 0;

    // The topmost one, or none.
    virtual CanvasView *CurrentView() const = 0;
    // From the bottom to the top; the root view is the first.
    virtual const std::vector<Ref<CanvasView>> &CurrentViewStack() const = 0;
    virtual CanvasView *CurrentRootCanvasView() const = 0;

    // Once for each type; the view stays until the app ends.
    virtual void LoadRootCanvasView(std::shared_ptr<CanvasViewConfig> config, ViewAction onLoadComplete = {}) = 0;
    // Hides the present one with all popups. The world that belongs to the new one is switched off while a picture of
    // it is enough.
    virtual void SwapRootCanvasView(int32_t canvasViewType, SceneObject *root = nullptr) = 0;
    virtual void RefreshRootCanvasView(int32_t canvasViewType) = 0;

    // On top of all others. It leaves the stack when it is hidden.
    virtual void PushCanvasView(CanvasView &view) = 0;
    // Also hides the popups.
    virtual void ClearViewStack() = 0;

    virtual void PlayCanvasEffect(int32_t effectType, Action onComplete = {}, int32_t loopTimes = 0) = 0;
};

}
