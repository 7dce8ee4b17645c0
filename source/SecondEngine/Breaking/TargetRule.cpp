/*
 * Registers the shared base of the target rules as an abstract component.
 */
#include "SecondEngine/Breaking/TargetRule.h"

#include "Foundation/Describe.h"

namespace PuzzleGame {

void TargetRule::Describe(TypeDescription<TargetRule> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(TargetRule, "PuzzleGame.TargetRule")

}
