#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// The player has gone on with another device, and this one has not heard of it until now. What becomes of the two
// states is told in Engine/State/Versions.h: whoever adds something to the player's state need do nothing for it,
// unless both devices' numbers are to be added up. Those stand in the table of the .cpp file.
//
// An event's quests are not mixed. All of them stay as on the device where they have come further, a newer round first;
// what the other one has paid out isn't paid again (PaidOnce), and a pass that was bought there waits.
class OtherDevice final : public gs::state::StateMerger {
public:
    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
};

}
