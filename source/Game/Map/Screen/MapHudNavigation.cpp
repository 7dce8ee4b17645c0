#include "Game/Map/Screen/MapHudNavigation.h"

#include "Game/UI/Motion/Tweens.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Graphic.h"

namespace Tarrowby {

static constexpr std::array<std::string_view, 5> navHudNames{"Teams", "Map", "Home", "Mastery", "Settings"};

void MapHudNavigation::OnStart() {
    animator->Play(navHudNames[size_t(_currState)], 0);
    HighlightButton(*homeButtonRect);
    ScrollToLayout(*homeLayoutRect);
}

void MapHudNavigation::HighlightButton(RectTransform &destination) {
    // The animator's states for teams and mastery are named the wrong way round.
    static constexpr std::array stateOfButton{NavHudState::Mastery, NavHudState::Map, NavHudState::Home,
                                              NavHudState::Teams, NavHudState::Settings};
    const auto row = size_t(std::ranges::find(navHudNames, destination.Name()) - navHudNames.begin());
    if (row < navHudNames.size()) {
        _currState = stateOfButton[row];
        SetDestinationsForNavButtons(int32_t(row));
    }
    if (_currState == _lastState && !_init)
        return;
    motionController->motionGroups.at(0).groupDestination = &destination;
    UpdateAllDestinations();
    motionController->TweenAllMotionGroups();
    animator->Play(navHudNames[size_t(_lastState)], 1);
    animator->Play(navHudNames[size_t(_currState)], 0);
    _lastState = _currState;
    _init = false;
}

void MapHudNavigation::SetDestinationsForNavButtons(int32_t row) {
    static constexpr std::array<size_t, 9> placeOfPart{0, 1, 2, 3, 7, 5, 6, 4, 8};
    const std::vector<Ref<Transform>> &places = destinationsArray.at(size_t(row));
    for (size_t part = 0; part < placeOfPart.size(); ++part)
        motionController->motionGroups.at(part + 1).groupDestination = places.at(placeOfPart[part]);
}

void MapHudNavigation::UpdateAllDestinations() {
    for (Norvex::MotionGroup &group : motionController->motionGroups)
        Norvex::MotionController::UpdateDestination(group);
}

Routine MapHudNavigation::ScrollToLayoutEnum(Ref<RectTransform> layout) {
    co_await Tweens::LinearScrollToHorizontal(*layoutScrollRect, GetXPosForRect(*layout), 0.25f);
}

float MapHudNavigation::GetXPosForRect(const RectTransform &rect) const {
    const RectTransform &strip = *layoutScrollRect->Content();
    const float window = layoutScrollRect->Viewport()->Width();
    const Vector2 middle = rect.Rect().Center();
    const float x = strip.InverseTransformPoint(rect.TransformPoint({middle.x, middle.y, 0})).x;
    return -std::clamp(x - window / 2, 0.0f, std::max(0.0f, strip.Width() - window));
}

void MapHud_ArrowFade::UpdateArrowOpacity(const Vector2 &position) {
    const bool scrolls = BadgeScrollRect->Viewport()->Height() < BadgeScrollRect->Content()->Height();
    const auto fade = [full = scrolls ? std::abs(alphaOffset) : 0](Graphic &arrow, float part) {
        Color color = arrow.Color();
        color.a = Math::Clamp01(part) * full;
        arrow.SetColor(color);
    };
    fade(*ArrowUp, 1 - position.y);
    fade(*ArrowDown, position.y);
}

void MapHudNavigation::Describe(TypeDescription<MapHudNavigation> type) {
    using Self = MapHudNavigation;
    type.Base<Component>()
        .Fields<&Self::motionController, &Self::animator, &Self::destinationsArray, &Self::homeButtonRect,
                &Self::homeLayoutRect, &Self::layoutScrollRect>()
        .Methods<&Self::HighlightButton, &Self::ScrollToLayout>();
}
void MapHud_ArrowFade::Describe(TypeDescription<MapHud_ArrowFade> type) {
    using Self = MapHud_ArrowFade;
    type.Base<Component>()
        .Fields<&Self::ArrowUp, &Self::ArrowDown, &Self::BadgeScrollRect, &Self::alphaOffset>()
        .Methods<&Self::UpdateArrowOpacity>();
}
DESCRIBED_TYPE(MapHudNavigation, "Tarrowby.MapHudNavigation")
DESCRIBED_TYPE(MapHud_ArrowFade, "Tarrowby.MapHud_ArrowFade")

}
