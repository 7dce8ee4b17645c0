#pragma once

#include "Hostside/Canvas/ScrollView.h"

namespace Hostside {
class Animator;
class Graphic;
}

namespace Norvex {
class MotionController;
}

namespace Tarrowby {

// A bar of five buttons. The chosen one is highlighted, and the layout that belongs to it is scrolled into view. Wire
// each button to HighlightButton and ScrollToLayout.
class MapHudNavigation final : public Component {
public:
    // The animator's states have these names.
    enum class NavHudState : int32_t { Teams, Map, Home, Mastery, Settings };

    // Moves the highlight to this button, which must have the name of a NavHudState.
    void HighlightButton(RectTransform &destination);
    void ScrollToLayout(RectTransform &layout) { StartRoutine(ScrollToLayoutEnum(&layout)); }
    Routine ScrollToLayoutEnum(Ref<RectTransform> layout);
    void SetDestinationsForNavButtons(int32_t row);
    void UpdateAllDestinations();
    // The horizontal position at which the scrolled content shows this rectangle in the middle, as far as it can
    // scroll.
    float GetXPosForRect(const RectTransform &rect) const;

    static void Describe(TypeDescription<MapHudNavigation> type);

protected:
    void OnStart() override;

private:
    // Its first group moves the highlight. The nine others move the other parts of the bar.
    Ref<Norvex::MotionController> motionController;
    Ref<Animator> animator;
    // For each button, from the left, nine places: the parts of the bar move there when that button is chosen.
    std::vector<std::vector<Ref<Transform>>> destinationsArray;
    Ref<RectTransform> homeButtonRect;
    Ref<RectTransform> homeLayoutRect;
    Ref<ScrollView> layoutScrollRect;

    NavHudState _lastState = NavHudState::Home;
    NavHudState _currState = NavHudState::Home;
    // True until the first highlight.
    bool _init = true;
};

// Fades the arrows that say that a column of badges goes on. Wire the column's "onValueChanged" to UpdateArrowOpacity.
class MapHud_ArrowFade final : public Component {
public:
    void UpdateArrowOpacity(const Vector2 &position);

    static void Describe(TypeDescription<MapHud_ArrowFade> type);

protected:
    void OnStart() override { UpdateArrowOpacity(BadgeScrollRect->NormalizedPosition()); }

private:
    Ref<Graphic> ArrowUp;
    Ref<Graphic> ArrowDown;
    Ref<ScrollView> BadgeScrollRect;
    // The arrows' full opacity.
    float alphaOffset = 1;
};

}
