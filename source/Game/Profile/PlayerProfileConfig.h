#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// When a player is invited to fill in the profile: once, and again after each pause.
class PlayerProfileConfig final : public Norvex::AbstractConfigRoot {
public:
    bool FtueEnabled = false;
    int32_t FtueMinLevel = 14;
    bool WelcomeResurfaceOnLaunchEnabled = false;
    int32_t WelcomeResurfaceOnLaunchCooldownDays = 30;
    bool AddMoreButtonEnabled = false;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PlayerProfileConfig> type);
};

// Settings that override those in the definitions of avatars or frames, by the definitions' ids.
class DefinitionOverrideConfig : public Norvex::AbstractConfigRoot {
public:
    // Don't change these dictionaries, because they are parts of the configuration's tree.
    Norvex::ConfigMap<Dictionary> DefinitionOverrides;

    void FromObject(const Value &value) override;
};

class PlayerAvatarOverrideConfig final : public DefinitionOverrideConfig {
public:
    static void Describe(TypeDescription<PlayerAvatarOverrideConfig> type);
};

class PlayerFrameOverrideConfig final : public DefinitionOverrideConfig {
public:
    static void Describe(TypeDescription<PlayerFrameOverrideConfig> type);
};

}
