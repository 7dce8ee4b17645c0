#pragma once

// Both wheels need a clock that can be trusted, and a connection. The configuration of the daily reward can waive
// either.
namespace Tarrowby {

bool IsSpinnersClockGood();
bool IsSpinnerConnected();

}
