#pragma once

namespace Tarrowby {

// A piece of a board with everything that the engine layer draws: sorted and masked sprites, light, particles, a line
// and a stretched card. It brings the main camera, which shows 9 units across.
void BuildDrawingDemo();

}
