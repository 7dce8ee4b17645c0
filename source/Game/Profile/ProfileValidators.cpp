#include "Game/Profile/IPlayerProfile.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// Holds when the player is to be invited to edit the profile: the first time, and again after each pause, until he has
// edited it.
RULE_VALIDATOR(PlayerProfileWelcomeMapIdleSequencedPopupValidator, ServiceRule, IUserIcon &profile) {
    const auto config = FindConfig<PlayerProfileConfig>();
    if (!config || PlayersUnlockedLevel() < config->FtueMinLevel || profile.HasEditedProfile())
        return false;
    if (config->FtueEnabled && !profile.HasSeenFTUE())
        return true;
    const int64_t elapsed = TimeSince(profile.WelcomeLastSeenTimestamp(), DateTimeUtil::GetUnixTimeInMilliseconds());
    return config->WelcomeResurfaceOnLaunchEnabled &&
           elapsed > config->WelcomeResurfaceOnLaunchCooldownDays * secondsPerDay * 1000;
}

}
