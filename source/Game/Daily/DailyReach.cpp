/*
 * Takes a snapshot of clock and connection at the moment of the call; nothing is kept between
 * calls.
 */
#include "Game/Daily/DailyReach.h"

#include "Game/Daily/DailyRewardConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

namespace Tarrowby {

using Norvex::Services;

DailyReach DailyReach::Current() {
    const DailyRewardConfig &config = *Services::Config()->Get<DailyRewardConfig>();
    // The clock's bypass is merged into isClockGood, but the connection's stays separate, so
    // isConnected still tells what the service reported.
    return {config.BypassClockValidation || Services::Client()->ServerTime().IsClockValid(),
            Norvex::ServiceRef<Norvex::IConnectionService>()->Connected(), config.BypassConnectionValidation};
}

}
