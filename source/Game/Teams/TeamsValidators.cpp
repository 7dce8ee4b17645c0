/*
 * Defines conditions on the clubs service, the player's membership and the popup that introduces
 * the teams. The last one reads the count and time that TeamsFTUEPopup::Setup writes, so one
 * showing affects whether another may follow.
 */
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Player/User.h"
#include "Game/Teams/Guides/TeamsFTUEUiController.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ClubsServiceValidator, ServiceRule, IClubsService &clubs) {
    const auto config = FindConfig<ClubsConfig>();
    return clubs.Initialized() && config && config->Enabled();
}

// Looks at the club id alone, unlike IsMemberOfATeam of the tab, which also asks for the feature
// and the player's level.
RULE_VALIDATOR(TeamMemberValidator, ServiceRule, User &user) {
    return !user.GetComponent<Teams>()->ClubId().value_or("").empty();
}

RULE_VALIDATOR(TeamsFtueSequencedPopupValidator, PlainRule) {
    const auto user = FindService<User>();
    if (!user)
        return false;
    const Teams &teams = *user->GetComponent<Teams>();
    if (teams.FTUESurfaceCount() == 0) {
        teams.SetFTUEProcessTrackNumber(0);
        teams.SetFTUERequestTrackNumber(0);
    }
    const auto config = FindConfig<ClubsConfig>();
    if (!config || TeamsFTUEUiController::TrySkipFTUE(teams, *config) ||
        !TeamsFTUEUiController::IsFTUERequestValid(teams, *config, TeamsFTUEUiController::PROCESS_POPUP))
        return false;
    const int32_t timesAsked = teams.FTUESurfaceCount();
    const int64_t elapsed = TimeSince(teams.FTUELastShownTs(), DateTimeUtil::GetUnixTimeInMilliseconds());
    // With an ftueMaxSurfaceCount of 3, counts 0 to 2 pass this limit and 3 doesn't. elapsed is in
    // milliseconds, so the base cooldown is converted from hours: 24 give 86,400,000.
    return timesAsked < config->ftueMaxSurfaceCount &&
           !IsInGrowingCooldown(config->ftueBaseCooldownHours * 3600000.0, config->ftueCooldownMultiplier, timesAsked,
                                elapsed);
}

}
