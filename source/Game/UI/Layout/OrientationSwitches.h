#pragma once

#include "Engine/UI/Layout/OrientationComponents.h"

namespace Hostside {
class CanvasScaler;
class Scrollbar;
class ScrollView;
}

// Components that set something up for portrait or landscape.
namespace Tarrowby {

// Each function puts one edge of a rectangle this far inside its anchor.
struct RectTransUtility {
    static void Left(RectTransform &rect, float value) { rect.SetOffsetMin({value, rect.OffsetMin().y}); }
    static void Right(RectTransform &rect, float value) { rect.SetOffsetMax({-value, rect.OffsetMax().y}); }
    static void Top(RectTransform &rect, float value) { rect.SetOffsetMax({rect.OffsetMax().x, -value}); }
    static void Bottom(RectTransform &rect, float value) { rect.SetOffsetMin({rect.OffsetMin().x, value}); }
};

// Sets a rectangle's margins for the current orientation, at the start and whenever SetOffsets is called. Wire
// SetOffsets to an OrientationDetector.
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

// Swaps the width and the height of a canvas scaler's reference resolution when the screen is turned. It needs no
// services, so that tools can use it.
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
    // Invoked with the new orientation; also in the first frame.
    EventList onOrientationChanged;

    Vector2 startResolution;
    std::optional<Orientation> priorOrientation;
};

struct ToggleScrollbarData {
    // Only for designers, to recognise the entry.
    std::string name;
    Ref<ScrollView> scrollRect;
    Ref<Scrollbar> scrollbar;

    static void Describe(TypeDescription<ToggleScrollbarData> type);
};

// Shows the vertical scrollbars of scroll views only in certain orientations. Wire ToggleOn to an OrientationDetector.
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
