/*
 * Gives the type system the base class and full name of BgOverlay.
 */
#include "Game/UI/BgOverlay.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BgOverlay::Describe(TypeDescription<BgOverlay> type) { type.Base<CanvasOverlay>(); }
DESCRIBED_TYPE(BgOverlay, "Tarrowby.BgOverlay")

}
