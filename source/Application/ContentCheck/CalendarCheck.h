#pragma once

#include "Application/ContentCheck/KnownNames.h"

namespace Tarrowby {

class EventModels;

// The entries of the backend's calendar, whose settings only the models of their events know. At the start, the
// calendar itself names the settings that it leaves out; later this does.
void CheckCalendar(const KnownNames &known, const EventModels &models, bool isStart);

}
