#pragma once

namespace LevelEditor {

class PexlarConfig;

// The workbench's configuration, for tools that also exist in the game. Loads the configuration if no workbench has
// done so. Null if it can't be loaded.
PexlarConfig *ConfigInGame();

}
