/*
 * Reads the profile's settings and the overrides of avatars and frames from the configuration's
 * tree. Each class names its root in Describe, and FromObject fills the object from the value
 * found there.
 */
#include "Game/Profile/PlayerProfileConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void PlayerProfileConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("ftueEnabled", FtueEnabled)
        .Read("ftueMinLevel", FtueMinLevel)
        .Read("welcomeResurfaceOnLaunchEnabled", WelcomeResurfaceOnLaunchEnabled)
        .Read("welcomeResurfaceOnLaunchCooldownDays", WelcomeResurfaceOnLaunchCooldownDays)
        .Read("addMoreButtonEnabled", AddMoreButtonEnabled);
}

void DefinitionOverrideConfig::FromObject(const Value &value) {
    // Starts from nothing, so that an override which is gone from the configuration doesn't
    // survive a second reading.
    DefinitionOverrides.clear();
    for (const auto &[name, settings] : ConfigReader::To<Dictionary>(value)) {
        // Entries without any settings are skipped. From {"a": {"Enabled": false}, "b": {}, "c":
        // 5} only "a" is kept.
        if (settings.IsDictionary() && !settings.AsDictionary().IsEmpty())
            DefinitionOverrides[std::string(name)] = settings.AsDictionary();
    }
}

void PlayerProfileConfig::Describe(TypeDescription<PlayerProfileConfig> type) {
    type.Mark(ConfigRootAttribute{"playerProfile"});
}
DESCRIBED_TYPE(PlayerProfileConfig, "Tarrowby.PlayerProfileConfig")
DESCRIBED_TYPE(ConfigRootHandler<PlayerProfileConfig>, "Tarrowby.PlayerProfileConfigHandler")

void PlayerAvatarOverrideConfig::Describe(TypeDescription<PlayerAvatarOverrideConfig> type) {
    // Avatars and frames share FromObject and differ only in this root, which keeps equal ids in
    // the two apart.
    type.Mark(ConfigRootAttribute{"playerAvatarOverrides"});
}
DESCRIBED_TYPE(PlayerAvatarOverrideConfig, "Tarrowby.PlayerAvatarOverrideConfig")
DESCRIBED_TYPE(ConfigRootHandler<PlayerAvatarOverrideConfig>, "Tarrowby.PlayerAvatarOverrideConfigHandler")

void PlayerFrameOverrideConfig::Describe(TypeDescription<PlayerFrameOverrideConfig> type) {
    type.Mark(ConfigRootAttribute{"playerFrameOverrides"});
}
DESCRIBED_TYPE(PlayerFrameOverrideConfig, "Tarrowby.PlayerFrameOverrideConfig")
DESCRIBED_TYPE(ConfigRootHandler<PlayerFrameOverrideConfig>, "Tarrowby.PlayerFrameOverrideConfigHandler")

}
