#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// The player has gone on with another device, and this one has not heard of it until now. That state counts as a whole,
// or streaks, lists and two rounds of an event would be mixed. Over it is laid what was bought, won and spent here
// since the last state that both knew. To have something of a new feature laid over, give it a row in the table of the
// .cpp file.
//
// If levels were played only here since, what playing writes stays as it is here, all together.
class OtherDevice final : public gs::state::StateMerger {
public:
    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
    // Takes a price and pays for it. Hearts and events' tickets that are bought or spent in it count, though the others
    // give way with the rounds.
    static void NoteTrade(const Action &trade);
};

}
