#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include "Foundation/ProcessState.h"

namespace LevelEditor {

static constinit ProcessWide<UserSettingsDefinition> settings;

UserSettingsDefinition &UserSettingsDefinition::Instance() { return settings.Get(); }

}
