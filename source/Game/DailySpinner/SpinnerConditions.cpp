/*
 * Answers each condition from a live service first and falls back on the waiver in
 * DailyRewardConfig, which is read only when the service says no.
 */
#include "Game/DailySpinner/SpinnerConditions.h"

#include "Game/Daily/DailyRewardConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

namespace Tarrowby {

using namespace Norvex;

// The result of Get is dereferenced unchecked, so the configuration must be there before a waiver
// is needed.
static const DailyRewardConfig &DailyRules() { return *Services::Config()->Get<DailyRewardConfig>(); }

bool IsSpinnersClockGood() {
    return Services::Client()->ServerTime().IsClockValid() || DailyRules().BypassClockValidation;
}
bool IsSpinnerConnected() {
    return ServiceRef<IConnectionService>()->Connected() || DailyRules().BypassConnectionValidation;
}

}
