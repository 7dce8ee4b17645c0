#pragma once

#include "Application/ContentCheck/KnownNames.h"

namespace Tarrowby {

// The entries of the backend's calendar, whose settings only the models of their events know. At the start, the
// calendar itself names the settings that it leaves out; later this does.
void CheckCalendar(const KnownNames &known, bool isStart);

}
