#include "Hostside/Canvas/ShieldedRaycaster.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

#include <limits>

namespace Hostside {

void ShieldedRaycaster::RaiseShield() { raisedAt = FrameTime::UnscaledSinceStart(); }

void ShieldedRaycaster::LowerShield() { raisedAt = -std::numeric_limits<float>::infinity(); }

bool ShieldedRaycaster::IsShieldUp(const Vector2 &screen, Hits hits) const {
    // In seconds. Nobody reacts sooner to a new window, and a finger that is busy on the board needs longer to stop.
    constexpr float quickestReaction = 0.3f, quickestPurchase = 0.75f;
    constexpr float shortPause = 0.4f, longestImpatience = 0.8f;
    if (Sells(hits))
        return EventSystem::TapsSince(screen) < raisedAt + quickestPurchase;
    return FrameTime::UnscaledSinceStart() < raisedAt + longestImpatience &&
           EventSystem::TapsSince(screen, shortPause) < raisedAt + quickestReaction;
}

void ShieldedRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    const size_t others = hits.size();
    GraphicRaycaster::Raycast(screen, hits);
    if (!IsShieldUp(screen, Hits(hits).subspan(others)))
        return;
    for (size_t i = others; i < hits.size(); ++i) {
        hits[i].object = Host();
        // With the highest sorting order, the hit lies above those from nested canvases that have a raycaster of their
        // own.
        hits[i].sortingOrder = std::numeric_limits<int>::max();
    }
}

void ShieldedRaycaster::Describe(TypeDescription<ShieldedRaycaster> type) { type.Base<GraphicRaycaster>().Abstract(); }
DESCRIBED_TYPE(ShieldedRaycaster, "Hostside.ShieldedRaycaster")

}
