/*
 * Decides whether popups about rewards may join a popup sequence. The answers come from what the
 * services report at the moment of the check: the list of unclaimed rewards for one popup, and the
 * current timeboxes for another.
 */
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(UnclaimedRewardsSequencedPopupValidator, ServiceRule, IUnclaimedRewardsService &rewards) {
    return !rewards.GetRewards().empty();
}

// Valid while the player has the timed reward "UnlimitedLives" or "DailyDouble".
class UnlimitedBoostersSequencedPopupValidator final : public RunOnceValidator {
public:
    // A missing timebox service counts as having no such reward. The base class is asked last, so
    // RunOnceValidator is consulted only while a matching timebox is active.
    bool IsDataValid(const IContext *const &context) override {
        const auto timeboxes = FindService<ITimeboxService>();
        return timeboxes && std::ranges::any_of(timeboxes->GetEvents(), IsUnlimitedReward) &&
               RunOnceValidator::IsDataValid(context);
    }

    static void Describe(TypeDescription<UnlimitedBoostersSequencedPopupValidator> type) {
        type.Base<RunOnceValidator>();
    }

private:
    // Being in the service's list is not enough: a timebox with one of the two ids counts only
    // while it is active.
    static bool IsUnlimitedReward(const ITimeboxService::Timebox &timebox) {
        return timebox->IsActive() && (timebox->Id() == "DailyDouble" || timebox->Id() == "UnlimitedLives");
    }
};
DESCRIBED_TYPE(UnlimitedBoostersSequencedPopupValidator, "Tarrowby.UnlimitedBoostersSequencedPopupValidator")

// Never holds, so sequences never offer this popup.
class UnlimitedLivesEventSequencedPopupValidator final : public InitializedValidator {
public:
    bool IsDataValid(const IContext *const &) override { return false; }

    static void Describe(TypeDescription<UnlimitedLivesEventSequencedPopupValidator> type) {
        type.Base<InitializedValidator>();
    }
};
DESCRIBED_TYPE(UnlimitedLivesEventSequencedPopupValidator, "Tarrowby.UnlimitedLivesEventSequencedPopupValidator")

}
