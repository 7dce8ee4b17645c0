#include "Hostside/Canvas/ShieldedRaycaster.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Frames/FrameTime.h"

#include <limits>

namespace Hostside {

void ShieldedRaycaster::GuardFirstMoment(float longestAnswer) {
    constexpr float firstMoment = 0.5f;
    const float now = FrameTime::UnscaledSinceStart();
    const bool isAnswer = now - CanvasLoop::Current().lastClick <= longestAnswer;
    endOfFirstMoment = isAnswer ? now : now + firstMoment;
}

bool ShieldedRaycaster::IsShieldUp() const { return FrameTime::UnscaledSinceStart() < endOfFirstMoment; }

void ShieldedRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    const size_t others = hits.size();
    GraphicRaycaster::Raycast(screen, hits);
    if (!IsShieldUp())
        return;
    for (size_t i = others; i < hits.size(); ++i) {
        hits[i].object = Host();
        // With the highest sorting order, the hit lies above those from nested canvases that have a raycaster of their
        // own.
        hits[i].sortingOrder = std::numeric_limits<int>::max();
    }
}

void ShieldedRaycaster::Describe(TypeDescription<ShieldedRaycaster> type) { type.Base<GraphicRaycaster>(); }
DESCRIBED_TYPE(ShieldedRaycaster, "Hostside.ShieldedRaycaster")

}
