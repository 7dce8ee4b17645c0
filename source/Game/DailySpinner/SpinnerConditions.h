#pragma once

// Both versions of the daily spinner need a clock that can be trusted, and a connection. DailyRewardConfig can waive
// either.
namespace Tarrowby {

bool IsSpinnersClockGood();
bool IsSpinnerConnected();

}
