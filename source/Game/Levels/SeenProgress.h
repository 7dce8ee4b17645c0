#pragma once

namespace Tarrowby {

// Marks the progress of live events and achievements as seen, except for events with a milestone that is only shown at
// the next return to the map.
void RefreshLastProgress();

}
