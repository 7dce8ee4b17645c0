#pragma once

#include "Application/ContentCheck/KnownNames.h"

namespace Tarrowby {

// Checks the entries of the backend's calendar, and their settings with the models of their events. At the start, this
// leaves out the slips that the backend reports itself.
void CheckCalendar(const KnownNames &known, bool isStart);

}
