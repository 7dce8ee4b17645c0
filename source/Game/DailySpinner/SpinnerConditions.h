#pragma once

// What both wheels need. The configuration of the daily reward can do without either.
namespace Tarrowby {

bool IsSpinnersClockGood();
bool IsSpinnerConnected();

}
