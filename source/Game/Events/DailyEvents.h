#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the daily wheel and the timed boxes.
namespace Tarrowby {

struct DailySpinnerChanged : FlowEvent<DailySpinnerChanged> {};
struct DailySpinnerV2Changed : FlowEvent<DailySpinnerV2Changed> {};
struct DailySpinnerConsumeSpin : FlowEvent<DailySpinnerConsumeSpin> {};
struct DailySpinnerFTUEComplete : FlowEvent<DailySpinnerFTUEComplete> {};

// How many pieces a move has broken so far. Enough of them earn a box.
struct FomoBoxEarnAttemptProgress : FlowEvent<FomoBoxEarnAttemptProgress> {
    int32_t CurrentScore = 0;
};
struct FomoBoxEarnAttemptComplete : FlowEvent<FomoBoxEarnAttemptComplete> {
    int32_t FinalScore = 0;
    bool EarnSuccess = false;
};
struct FomoBoxesUpdated : FlowEvent<FomoBoxesUpdated> {};

}
