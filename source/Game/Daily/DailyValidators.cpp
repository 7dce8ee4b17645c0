#include "Game/Daily/DailyReach.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Player/FreshState.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Connection/IConnectionService.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(DailyRewardPopupSequencerValidator, ServiceRule, IDailyRewardService &reward) {
    // Checks the connection ahead, since the popup will need it.
    const auto config = FindConfig<DailyRewardConfig>();
    const auto connection = FindService<IConnectionService>();
    if (config && !config->BypassConnectionValidation && connection && !connection->Connected())
        connection->Ping();
    return reward.IsEnabledForUser() && !reward.DidRewardForCurrentPeriod();
}

// For popups that come by themselves: valid if the popup would neither bring bad news, nor offer what the player has
// taken on another device.
RULE_VALIDATOR(DailyFeaturesReachableValidator, PlainRule, ) {
    const auto reward = FindService<IDailyRewardService>();
    return DailyReach::Current().IsGood() && IsStateFresh() && reward &&
           reward->ServiceState() == DailyRewardServiceState::Healthy;
}

}
