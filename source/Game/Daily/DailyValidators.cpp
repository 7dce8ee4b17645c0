#include "Game/Daily/DailyReach.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Player/FreshState.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Connection/IConnectionService.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(DailyRewardPopupSequencerValidator, ServiceRule, IDailyRewardService &reward) {
    // The popup will want to know, so it is looked up ahead.
    const auto config = FindConfig<DailyRewardConfig>();
    const auto connection = FindService<IConnectionService>();
    if (config && !config->BypassConnectionValidation && connection && !connection->Connected())
        connection->Ping();
    return reward.IsEnabledForUser() && !reward.DidRewardForCurrentPeriod();
}

// For popups that come by themselves: they stay away rather than bring bad news, or what he has taken on another
// device.
RULE_VALIDATOR(DailyFeaturesReachableValidator, PlainRule, ) {
    const auto reward = FindService<IDailyRewardService>();
    return DailyReach::Current().IsGood() && IsStateFresh() && reward &&
           reward->ServiceState() == DailyRewardServiceState::Healthy;
}

}
