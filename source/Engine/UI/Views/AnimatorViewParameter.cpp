/*
 * Keeps the hash of a parameter asset in step with its name. The asset's name is thus the name of
 * the animator parameter, and applying it needs no new hashing.
 */
#include "Engine/UI/Views/AnimatorViewParameter.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AnimatorViewParameter::SetName(std::string name) {
    // Computed first, because name can't be relied on after the move below.
    hash = NameHash(name);
    DataAsset::SetName(std::move(name));
}

void AnimatorViewParameter::Describe(TypeDescription<AnimatorViewParameter> type) { type.Base<DataAsset>(); }
void TriggerAnimatorViewParameter::Describe(TypeDescription<TriggerAnimatorViewParameter> type) {
    type.Base<AnimatorViewParameter>();
}

DESCRIBED_TYPE(AnimatorViewParameter, "Norvex.AnimatorViewParameter")
DESCRIBED_TYPE(TriggerAnimatorViewParameter, "Norvex.TriggerAnimatorViewParameter")
DESCRIBED_TYPE(BoolAnimatorViewParameter, "Norvex.BoolAnimatorViewParameter")
DESCRIBED_TYPE(IntAnimatorViewParameter, "Norvex.IntAnimatorViewParameter")
DESCRIBED_TYPE(FloatAnimatorViewParameter, "Norvex.FloatAnimatorViewParameter")

}
