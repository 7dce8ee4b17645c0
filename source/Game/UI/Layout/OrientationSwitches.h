#pragma once

#include "Engine/UI/Layout/OrientationComponents.h"

namespace Hostside {
class CanvasScaler;
class Scrollbar;
class ScrollView;
}

// Set something up for the way in which the screen is held.
namespace Tarrowby {

// Each moves one edge to so far inside its anchor.
struct RectTransUtility {
    static void Left(RectTransform &rect, float value) { rect.SetOffsetMin({value, rect.OffsetMin().y}); }
    static void Right(RectTransform &rect, float value) { rect.SetOffsetMax({-value, rect.OffsetMax().y}); }
    static void Top(RectTransform &rect, float value) { rect.SetOffsetMax({rect.OffsetMax().x, -value}); }
    static void Bottom(RectTransform &rect, float value) { rect.SetOffsetMin({rect.OffsetMin().x, value}); }
};

// Gives a rectangle its margins when it is created, and when a detector is wired to SetOffsets.
class OrientationOffsetSwitcher final : public Component {
public:
    void SetOffsets();

    static void Describe(TypeDescription<OrientationOffsetSwitcher> type);

protected:
    void OnCreated() override { SetOffsets(); }

private:
    Ref<RectTransform> rectTransform;
    // Left, right, top and bottom.
    std::array<float, 4> portraitOffsets{};
    std::array<float, 4> landscapeOffsets{};
};

// Turns the reference resolution of a canvas scaler with the screen. It needs no services, so it serves in tools.
class EditorCanvasScalarOrienter final : public Component {
public:
    using Orientation = Norvex::OrientationDetector::Orientation;

    static Orientation CurrentOrientation() {
        return Screen::Width() >= Screen::Height() ? Orientation::Landscape : Orientation::Portrait;
    }

    static void Describe(TypeDescription<EditorCanvasScalarOrienter> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;

    Ref<CanvasScaler> canvasScaler;
    Orientation startOrientation = Orientation::Portrait;
    // Gets the orientation, also in the first frame.
    EventList onOrientationChanged;

    Vector2 startResolution;
    std::optional<Orientation> priorOrientation;
};

struct ToggleScrollbarData {
    // For designers.
    std::string name;
    Ref<ScrollView> scrollRect;
    Ref<Scrollbar> scrollbar;

    static void Describe(TypeDescription<ToggleScrollbarData> type);
};

// Gives scroll views their upright bars in some orientations only. Wire ToggleOn to a detector.
class ToggleScrollbar final : public Component {
public:
    void ToggleOn(Norvex::OrientationDetector::Orientation orientation);
    void ShowScrollBars() { SetBarsShown(true); }
    void HideScrollBars() { SetBarsShown(false); }

    static void Describe(TypeDescription<ToggleScrollbar> type);

private:
    void SetBarsShown(bool areShown);

    bool landscape = false;
    bool portrait = false;
    bool webOnly = true;
    std::vector<ToggleScrollbarData> scrollData;
};

}
