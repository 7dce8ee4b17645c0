#pragma once

namespace Tarrowby {

// Marks the progress of live events and achievements as seen, except for events whose milestone the map had no room
// for.
void RefreshLastProgress();

}
