#include "Hostside/Canvas/ShieldedRaycaster.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>

namespace Hostside {

void ShieldedRaycaster::OnEnabled() {
    GraphicRaycaster::OnEnabled();
    RaiseShield();
}

void ShieldedRaycaster::RaiseShield() {
    raisedAt = notYet;
    raisedInFrame = FrameTime::FrameCount();
}

void ShieldedRaycaster::LowerShield() { raisedAt = -notYet; }

// What a frame has made is seen when it is over, and one that opens a window can take long.
void ShieldedRaycaster::OnUpdate() {
    if (raisedAt == notYet && FrameTime::FrameCount() > raisedInFrame)
        raisedAt = FrameTime::UnscaledSinceStart();
}

bool ShieldedRaycaster::IsShieldUp(const Vector2 &screen) const {
    // In seconds. Nobody reacts sooner to a new window.
    constexpr float quickestReaction = 0.3f, shortPause = 0.4f, longestImpatience = 0.6f;
    const float now = FrameTime::UnscaledSinceStart();
    const auto goesOn = [&](const TappedPlace &place) {
        return place.IsNear(screen) && place.first < raisedAt + quickestReaction && now < place.last + shortPause;
    };
    return now < raisedAt + quickestReaction ||
           (now < raisedAt + longestImpatience && std::ranges::any_of(EventSystem::Taps(), goesOn));
}

void ShieldedRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    const size_t others = hits.size();
    GraphicRaycaster::Raycast(screen, hits);
    if (!IsShieldUp(screen))
        return;
    for (size_t i = others; i < hits.size(); ++i) {
        hits[i].object = Host();
        // With the highest sorting order, the hit lies above those from nested canvases that have a raycaster of their
        // own.
        hits[i].sortingOrder = std::numeric_limits<int>::max();
    }
}

void ShieldedRaycaster::Describe(TypeDescription<ShieldedRaycaster> type) {
    type.Base<GraphicRaycaster>().Methods<&ShieldedRaycaster::RaiseShield>();
}
DESCRIBED_TYPE(ShieldedRaycaster, "Hostside.ShieldedRaycaster")

}
