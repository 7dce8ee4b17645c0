#pragma once

namespace Tarrowby {

class LevelCanvasView;

// The screen of the level that is played; none on the map.
LevelCanvasView *ShownLevel();
// If there is one.
void CloseShownPopup();

}
