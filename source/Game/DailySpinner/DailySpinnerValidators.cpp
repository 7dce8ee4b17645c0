/*
 * Decides whether spinner popups and features may show, asking the configuration and player
 * progress for the first wheel and the manager for the V2 wheel.
 */
#include "Game/DailySpinner/DailySpinnerConfigs.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

RULE_VALIDATOR(DailySpinnerFTUESequencedPopupValidator, PlainRule) {
    const auto spinner = FindConfig<DailySpinnerConfig>();
    // A missing configuration fails first, so its fields are read only when it exists.
    return spinner && spinner->Enabled && PlayersUnlockedLevel() >= spinner->minimumLevel &&
           !HasCompletedTutorial("dailySpinner");
}

RULE_VALIDATOR(DailySpinnerV2EnabledValidator, ServiceRule, IDailySpinnerV2Manager &spinner) {
    return spinner.Enabled();
}

RULE_VALIDATOR(DailySpinnerV2FTUESequencedPopupValidator, ServiceRule, IDailySpinnerV2Manager &spinner) {
    return spinner.CanShowFTUE();
}

}
