/*
 * Ends the slow last part of a scroll view's movement by comparing its speed with a minimum.
 */
#include "Game/UI/Scrolling/ScrollRectOptimizer.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void ScrollRectOptimizer::RunOptimizer() {
    // Must come first, since it chooses the axis whose speed counts. A view that scrolls both ways
    // is judged by its vertical speed.
    CheckOrientations();
    const float speed = std::abs(isVertical ? scrollRect->Velocity().y : scrollRect->Velocity().x);
    // With the default of 60, a speed of 60 stops and 61 goes on. A resting view is left alone.
    if (speed != 0 && speed <= minimumVelocity)
        scrollRect->StopMovement();
}

void ScrollRectOptimizer::DebugGetVelocity() const {
    Console::Log(Format("Velocity is: ({0:F2}, {1:F2})", scrollRect->Velocity().x, scrollRect->Velocity().y));
}

void ScrollRectOptimizer::Describe(TypeDescription<ScrollRectOptimizer> type) {
    type.Base<Component>()
        .Fields<&ScrollRectOptimizer::scrollRect, &ScrollRectOptimizer::minimumVelocity>()
        .Methods<&ScrollRectOptimizer::RunOptimizer, &ScrollRectOptimizer::CheckOrientations,
                 &ScrollRectOptimizer::DebugGetVelocity>();
}
DESCRIBED_TYPE(ScrollRectOptimizer, "Tarrowby.ScrollRectOptimizer")

}
