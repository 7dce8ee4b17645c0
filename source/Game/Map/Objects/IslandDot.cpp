/*
 * Switches a road dot between its lit and unlit looks and can hide both through their shared
 * container. Visibility and state are separate, so a hidden dot still keeps its state.
 */
#include "Game/Map/Objects/IslandDot.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void IslandDot::SetDotData(int32_t buttonIdentifier, IslandDotState state, bool wantInvisible) {
    buttonId = buttonIdentifier;
    isInvisible = wantInvisible;
    Show(dotContainer, !isInvisible);
    ChangeState(state);
}

// Hides both looks first, so that the new one starts its animation from the beginning.
void IslandDot::ChangeState(IslandDotState state) {
    dotState = state;
    Show(onObject, false);
    Show(offObject, false);
    Show(state == IslandDotState::On ? onObject : offObject, true);
}

void IslandDot::Reset() {
    // This shows the container again, ready for reuse; the base class then hides the whole object.
    SetDotData(0, IslandDotState::Off, false);
    IslandObject::Reset();
}

void IslandDot::Describe(TypeDescription<IslandDot> type) {
    type.Base<IslandObject>().Fields<&IslandDot::dotContainer, &IslandDot::onObject, &IslandDot::offObject>();
}
DESCRIBED_TYPE(IslandDot, "Tarrowby.IslandDot")

}
