#pragma once

namespace Tarrowby {

// What canvases show: a bar with a counter, a list to scroll, a button that breathes and opens a popup, and a sign that
// stands in the world.
void BuildCanvasDemo();

}
