/*
 * Reads the older settings into one dictionary for the parts of the workbench to pick from, and
 * looks up the initial device in the main configuration.
 */
#include "LevelEditor/Configuration/LegacyUserSettings.h"

#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

LegacyUserSettings::LegacyUserSettings() {
    const Preferences &stored = Preferences::Current();
    // Once the migrated marker exists, the older text is ignored even if it is still stored.
    if (!stored.Has(AbstractUserSettingsDefinition::LEGACY_PLAYERPREFS_KEY) ||
        stored.Has(AbstractUserSettingsDefinition::LEGACY_MIGRATED_KEY))
        return;
    // Text that can't be parsed leaves members null, which reads as no older settings.
    try {
        const Value older = Json::Parse(stored.GetText(AbstractUserSettingsDefinition::LEGACY_PLAYERPREFS_KEY));
        if (older.IsDictionary())
            members = older.AsDictionary();
    } catch (const JsonError &) {
    }
}

std::string InitialDevice() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    const PexlarConfigMain *const main = workbench ? workbench->MainConfig() : nullptr;
    return main ? main->deviceSettings.initialDevice : "";
}

}
