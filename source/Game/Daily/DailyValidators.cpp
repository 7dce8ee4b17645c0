#include "Game/Daily/DailyReach.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Player/FreshState.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Connection/IConnectionService.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(DailyRewardPopupSequencerValidator, ServiceRule, IDailyRewardService &reward) {
    // While the device counts as offline, tests the connection again now, as the popup will need it.
    const auto config = FindConfig<DailyRewardConfig>();
    const auto connection = FindService<IConnectionService>();
    if (config && !config->BypassConnectionValidation && connection && !connection->Connected())
        connection->Ping();
    return reward.IsEnabledForUser() && !reward.DidRewardForCurrentPeriod();
}

// For popups that open by themselves: valid only if the daily features work, and if the player's state is up to date,
// so that nothing is offered which he has already taken on another device.
RULE_VALIDATOR(DailyFeaturesReachableValidator, PlainRule, ) {
    const auto reward = FindService<IDailyRewardService>();
    return DailyReach::Current().IsGood() && IsStateFresh() && reward &&
           reward->ServiceState() == DailyRewardServiceState::Healthy;
}

}
