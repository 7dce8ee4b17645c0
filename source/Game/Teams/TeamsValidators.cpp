#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/IClubsService.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ClubsServiceValidator, ServiceRule, IClubsService &clubs) {
    const auto config = FindConfig<ClubsConfig>();
    return clubs.Initialized() && config && config->Enabled();
}

RULE_VALIDATOR(TeamsFtueSequencedPopupValidator, ServiceRule, ITeamsState &teams) {
    if (teams.FTUESurfaceCount() == 0) {
        teams.SetFTUEProcessTrackNumber(0);
        teams.SetFTUERequestTrackNumber(0);
    }
    const auto ftue = FindService<ITeamsFTUEUiController>();
    const auto config = FindConfig<ClubsConfig>();
    if (!ftue || !config || ftue->TrySkipFTUE() || !ftue->IsFTUERequestValid(false))
        return false;
    const int32_t timesAsked = teams.FTUESurfaceCount();
    const int64_t elapsed = DateTimeUtil::GetUnixTimeInMilliseconds() - teams.FTUELastShownTs();
    return timesAsked < config->ftueMaxSurfaceCount &&
           !IsInGrowingCooldown(config->ftueBaseCooldownHours * 3600000.0, config->ftueCooldownMultiplier, timesAsked,
                                elapsed);
}

}
