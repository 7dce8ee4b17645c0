#pragma once

#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/UIComponentRegistry.h"

#include <vector>

namespace Norvex {

class IScreenManager;

// Sent when no view, or only the root view, is left.
struct CanvasViewStackCleared : ContextlessEvent {};

// Manages the views on the screen: one root view, such as the map or a level, and a stack of popups over it.
//
//     ServiceRef<IUserInterfaceService>()->SwapRootCanvasView(CanvasViewType::LEVEL_CANVAS);
class IUserInterfaceService {
public:
    // The view is null if it could not be loaded.
    using ViewAction = Delegate<void(CanvasView *)>;

    virtual ~IUserInterfaceService() = default;

    // The screen size that layouts are designed for.
    virtual int32_t ReferenceWidth() const = 0;
    virtual int32_t ReferenceHeight() const = 0;
    virtual UIComponentRegistry &ComponentRegistry() = 0;
    virtual IScreenManager &ScreenManager() const = 0;
    virtual void ForceScreenOrientation(ScreenOrientation newScreenOrientation) = 0;

    // The topmost view, or null.
    virtual CanvasView *CurrentView() const = 0;
    // From bottom to top, beginning with the root view.
    virtual const std::vector<Ref<CanvasView>> &CurrentViewStack() const = 0;
    virtual CanvasView *CurrentRootCanvasView() const = 0;

    // Loads a root view, once for each type; it stays loaded until the app ends.
    virtual void LoadRootCanvasView(std::shared_ptr<CanvasViewConfig> config, ViewAction onLoadComplete = {}) = 0;
    // Changes to another loaded root view, and hides all popups. `root` is the world that is seen behind the view, or
    // null. It is switched off while a popup covers it with a snapshot of the screen.
    virtual void SwapRootCanvasView(int32_t canvasViewType, SceneObject *root = nullptr) = 0;
    virtual void RefreshRootCanvasView(int32_t canvasViewType) = 0;

    // Puts the view on top of all others. It leaves the stack when it is hidden.
    virtual void PushCanvasView(CanvasView &view) = 0;
    // Hides all popups, and removes all views from the stack.
    virtual void ClearViewStack() = 0;

    virtual void PlayCanvasEffect(int32_t effectType, Action onComplete = {}, int32_t loopTimes = 0) = 0;
};

}
