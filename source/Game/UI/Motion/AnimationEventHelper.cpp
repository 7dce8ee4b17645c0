#include "Game/UI/Motion/AnimationEventHelper.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AnimationEventHelper::Describe(TypeDescription<AnimationEventHelper> type) {
    type.Base<Component>().Method<&AnimationEventHelper::AnimEvent>("AnimEvent");
}
DESCRIBED_TYPE(AnimationEventHelper, "Tarrowby.AnimationEventHelper")

}
