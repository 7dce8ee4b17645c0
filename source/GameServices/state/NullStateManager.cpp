/*
 * Describes a state manager that does nothing as an implementation of the StateManager interface.
 */
#include "GameServices/state/NullStateManager.h"

#include "Foundation/Describe.h"

namespace gs::state {

void NullStateManager::Describe(TypeDescription<NullStateManager> type) { type.Interface<StateManager>(); }
DESCRIBED_TYPE(NullStateManager, "gs.state.NullStateManager")

}
