/*
 * Describes the base type of break actions, which adds no fields of its own.
 */
#include "MatchGame/Effects/BreakActionDefinition.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BreakActionDefinition::Describe(TypeDescription<BreakActionDefinition> type) { type.Base<NamedAsset>(); }
DESCRIBED_TYPE(BreakActionDefinition, "MatchGame.BreakActionDefinition")

}
