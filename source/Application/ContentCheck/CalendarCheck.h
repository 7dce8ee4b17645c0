#pragma once

#include "Application/ContentCheck/KnownNames.h"

namespace Tarrowby {

// The entries of the backend's calendar, whose settings only the models of their events know.
void CheckCalendar(const KnownNames &known);

}
