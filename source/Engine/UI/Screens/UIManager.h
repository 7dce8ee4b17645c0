#pragma once

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

#include <map>

namespace Norvex {

// Keeps the views of the screen in order, with the CanvasOverlay directly behind the topmost view that wants it. All
// are children of one object, drawn in the order of the children.
class UIManager : public Target, public IUserInterfaceService {
public:
    UIManager();

    int32_t ReferenceWidth() const override { return 750; }
    int32_t ReferenceHeight() const override { return 1334; }
    UIComponentRegistry &ComponentRegistry() override { return componentRegistry; }
    IScreenManager &ScreenManager() const override;
    ScreenOrientation CurrentScreenOrientation() const;
    void ForceScreenOrientation(ScreenOrientation newScreenOrientation) override;

    CanvasView *CurrentView() const override {
        return canvasViewStack.empty() ? nullptr : canvasViewStack.back().Get();
    }
    const std::vector<Ref<CanvasView>> &CurrentViewStack() const override { return canvasViewStack; }
    CanvasView *CurrentRootCanvasView() const override { return currentRootCanvasView.Get(); }

    void LoadRootCanvasView(std::shared_ptr<CanvasViewConfig> config, ViewAction onLoadComplete = {}) override;
    void SwapRootCanvasView(int32_t canvasViewType, SceneObject *root = nullptr) override;
    void RefreshRootCanvasView(int32_t canvasViewType) override;
    void PushCanvasView(CanvasView &view) override;
    void ClearViewStack() override;
    void PlayCanvasEffect(int32_t effectType, Action onComplete = {}, int32_t loopTimes = 0) override;

    static void Describe(TypeDescription<UIManager> type);

protected:
    CanvasView *FindRootCanvasView(int32_t canvasViewType) const;

private:
    void AddRootCanvasView(CanvasView &view, const std::shared_ptr<CanvasViewConfig> &config);
    void HideAndDisableRootViews(int32_t exceptType);
    void PushAndShowNewRootView(int32_t canvasViewType);

    void FinishPush(CanvasView &view);
    void PlaceOverlayBehind(const CanvasView *view);
    void HideAllSubViews();

    void OnCanvasViewHideBegin(CanvasViewHideBegin &event);
    void OnCanvasViewHideComplete(CanvasViewHideComplete &event);
    void OnScreenChange();
    // Shows all views on the stack again. With endsPicture, also removes the snapshot of the screen, and switches on
    // the scene objects that were off behind it.
    void ClearViewManagementState(bool endsPicture);
    void SwitchWorldOff(SceneObject &part);
    void SwitchWorldOn();
    void RemoveViewFromStack(size_t index);
    // Shows the view that is on top now, after another one has gone.
    void ShowTopView();

    ServiceRef<CanvasOverlay> canvasOverlay;
    UIComponentRegistry componentRegistry;
    std::vector<Ref<CanvasView>> canvasViewStack;
    std::map<int32_t, Ref<CanvasView>> rootCanvasViews;
    Ref<CanvasView> currentRootCanvasView;
    // The world behind the current root view, and the objects that are switched off while a snapshot is shown in place
    // of it.
    Ref<SceneObject> root3DHierarchy;
    std::vector<Ref<SceneObject>> disabledWorld;
    bool hidingSubViews = false;
};

}
