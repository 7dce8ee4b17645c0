#pragma once

#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

namespace LevelEditor {

// Fills the templates of actions with what the rows of a sheet say. The schemas in the workbench's configuration name
// these functions. What they can't fill in stays in the text, and then no action is made of it.
class PexlarProjectHelpers_Tavro {
public:
    using SyncInfo = std::shared_ptr<PexlarTavroGSheetSyncSettings::ActionSyncInfo>;
    using JsonText = std::shared_ptr<std::string>;
    using Logger = PexlarTavroGSheetSyncSettings::LogAction;

    // "%deltas" gets an entry for each row: the cells "path" and "value".
    static void ProcessConfigChange(SyncInfo syncInfo, JsonText json, Ref<PexlarTavroGSheetSyncSettings> settings,
                                    Logger logger);

    static void Describe(TypeDescription<PexlarProjectHelpers_Tavro> type);
};

}
