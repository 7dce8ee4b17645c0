#pragma once

#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Canvas;
}

// Screens with a layout for each orientation, and screens that stand in the world.
namespace Norvex {

// A screen with two layouts: shows the child view that fits the screen's orientation. Components must register with the
// children, not with this view.
class AutoRotatableCanvasView : public CanvasView {
public:
    void ShowView() override;
    void HideView() override;
    void BindComponents() override;
    void UnbindComponents() override;
    void RegisterComponentToBind(IBindableComponent &component) override;
    void UnregisterComponentToBind(IBindableComponent &component) override;

    void ChangeOrientation(ScreenOrientation orientation);
    virtual void ShowPortraitCanvas();
    virtual void ShowLandscapeCanvas();

    static void Describe(TypeDescription<AutoRotatableCanvasView> type);

protected:
    void OnCreated() override;

private:
    void OnOrientationChanged(ScreenOrientationChangeEvent &event);

    Ref<CanvasView> portraitCanvasView;
    Ref<CanvasView> landscapeCanvasView;
};

// A screen that stands in the world and fills the main camera's view.
class WorldSpaceCanvasView : public CanvasView {
public:
    void SizeForWorldSpaceCanvas();

    static void Describe(TypeDescription<WorldSpaceCanvasView> type);

protected:
    void OnStart() override;
};

}
