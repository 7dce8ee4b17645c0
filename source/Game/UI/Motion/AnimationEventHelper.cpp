/*
 * Registers AnimEvent as a method that can be called by name, which animation clips rely on.
 */
#include "Game/UI/Motion/AnimationEventHelper.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AnimationEventHelper::Describe(TypeDescription<AnimationEventHelper> type) {
    type.Base<Component>().Methods<&AnimationEventHelper::AnimEvent>();
}
DESCRIBED_TYPE(AnimationEventHelper, "Tarrowby.AnimationEventHelper")

}
