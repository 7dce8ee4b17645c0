#pragma once

namespace Tarrowby {

class LevelCanvasView;

// The screen of the level that is played; null on the map.
LevelCanvasView *ShownLevel();
// Does nothing if no popup is shown.
void CloseShownPopup();

}
