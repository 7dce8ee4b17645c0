/*
 * Names the events about the daily wheel and the timed boxes.
 */
#include "Game/Events/DailyEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// DailySpinnerChanged and DailySpinnerV2Changed are unrelated types, so a handler of one doesn't
// hear the other.
DESCRIBED_TYPE(DailySpinnerChanged, "Tarrowby.DailySpinnerChanged")
DESCRIBED_TYPE(DailySpinnerV2Changed, "Tarrowby.DailySpinnerV2Changed")
DESCRIBED_TYPE(DailySpinnerConsumeSpin, "Tarrowby.DailySpinnerConsumeSpin")
DESCRIBED_TYPE(DailySpinnerFTUEComplete, "Tarrowby.DailySpinnerFTUEComplete")
DESCRIBED_TYPE(FomoBoxEarnAttemptProgress, "Tarrowby.FomoBoxEarnAttemptProgress")
DESCRIBED_TYPE(FomoBoxEarnAttemptComplete, "Tarrowby.FomoBoxEarnAttemptComplete")
DESCRIBED_TYPE(FomoBoxesUpdated, "Tarrowby.FomoBoxesUpdated")

}
