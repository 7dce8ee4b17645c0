#pragma once

namespace LevelEditor {

class PexlarConfig;

// The workbench's configuration, for its tools that also stand in the game: where no workbench has loaded it, that
// happens now. None where it can't be loaded.
PexlarConfig *ConfigInGame();

}
