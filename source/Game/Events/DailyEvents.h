#pragma once

#include "Game/Events/FlowEvent.h"

// The daily wheel and the timed boxes.
namespace Tarrowby {

struct DailySpinnerChanged : FlowEvent<DailySpinnerChanged> {};
struct DailySpinnerV2Changed : FlowEvent<DailySpinnerV2Changed> {};
struct DailySpinnerConsumeSpin : FlowEvent<DailySpinnerConsumeSpin> {};
struct DailySpinnerFTUEComplete : FlowEvent<DailySpinnerFTUEComplete> {};

// A box is earned by the score of one level.
struct FomoBoxEarnAttemptProgress : FlowEvent<FomoBoxEarnAttemptProgress> {
    int32_t CurrentScore = 0;
};
struct FomoBoxEarnAttemptComplete : FlowEvent<FomoBoxEarnAttemptComplete> {
    int32_t FinalScore = 0;
    bool EarnSuccess = false;
};
struct FomoBoxesUpdated : FlowEvent<FomoBoxesUpdated> {};

}
