#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {
struct ScreenOrientationChangeEvent;
}

namespace Tarrowby {

// Shows screens that only have a portrait layout in a column in the middle of a landscape screen, between side bars.
class PortraitInLandscapeCanvases final : public Norvex::CoreBehaviour {
public:
    // Switches to the layout for this orientation. Upside-down portrait is ignored.
    void ChangeOrientation(ScreenOrientation orientation);
    // Both functions do nothing without a canvas scaler.
    void SwitchToLandscape();
    void SwitchToPortrait();

    static void Describe(TypeDescription<PortraitInLandscapeCanvases> type);

protected:
    void OnStart() override;

private:
    void OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event);
    void ShowSideBars(bool show) const;
    void Scale(const Vector2 &resolution, ScreenMatchMode mode, float match) const;
    void StartSwitchRoutine(ScreenOrientation orientation);
    void StopSwitchRoutine() { std::exchange(switchRoutine, {}).Stop(); }
    Routine SwitchCanvasesToOrientation(ScreenOrientation orientation);

    Ref<CanvasScaler> canvasScaler;
    Ref<CanvasGroup> sideBarsCanvasgroup;
    std::vector<Ref<RectTransform>> canvases;
    Vector2 portraitRefResolution{1080, 1920};
    ScreenMatchMode portraitMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    float portraitWidthOrHeight = 0;
    // The reference resolution in landscape. Its width is also the width of the column.
    Vector2 landscapeRefResolution{1080, 1920};
    ScreenMatchMode landscapeMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    float landscapeWidthOrHeight = 1;

    Routine switchRoutine;
};

}
