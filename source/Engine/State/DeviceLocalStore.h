#pragma once

#include "Foundation/Preferences.h"

namespace Norvex {

// Values that are stored on this device, apart from the player's state. They stay when that state is reset.
class DeviceLocalStore {
public:
    static int32_t LaunchCount() { return Preferences::Current().GetInt(launchCount); }
    static void IncrementLaunchCount() { Preferences::Current().SetInt(launchCount, LaunchCount() + 1); }

    static int32_t UnlockedLevel() { return Preferences::Current().GetInt(unlockedLevel); }
    static void SetUnlockedLevel(int32_t level) { Preferences::Current().SetInt(unlockedLevel, level); }

private:
    static constexpr std::string_view launchCount = "DLS_LaunchCount";
    static constexpr std::string_view unlockedLevel = "DLS_UnlockedLevel";
};

}
