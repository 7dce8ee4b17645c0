/*
 * Binds the player's segmentation state and has the overrides in it applied if they are meant to
 * stay.
 */
#include "Game/Player/Segmentation/Segmentation.h"

#include "Game/Player/Segmentation/StateSegmentationManager.h"

namespace Tarrowby {

void Segmentation::UpdateStateDictionary(const Dictionary &state) {
    // Must come first, since the flag below is read from the newly bound state.
    Bind(state);
    if (StickyOverridesEnabled())
        Norvex::ServiceRef<StateSegmentationManager>()->TryPullVariableDebugValuesFromState();
}

Dictionary Segmentation::DebugOverrides() const {
    const Dictionary stored = GetSubDictionary("debugOverrides", false);
    return stored ? stored : Dictionary();
}

}
