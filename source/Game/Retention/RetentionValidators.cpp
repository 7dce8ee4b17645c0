/*
 * Decides whether popups about returning players, app updates and ratings may appear in a popup
 * sequence. The two rules for returning players read achievement models. The two validator classes
 * ask services, and the one for updates also changes state, so calling it is more than a question.
 * A missing model, service or user makes the answer false.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Player/User.h"
#include "Game/Retention/IIncentivizedUpdateService.h"
#include "Game/Retention/IRetentionModels.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

// One model that has a gift ready and trusts its time is enough. Without a model the range is
// empty, which gives false.
RULE_VALIDATOR(LapsedPlayerV2SequencedRewardPopupValidator, PlainRule, ) {
    return std::ranges::any_of(FindAchievements<ILapsedPlayerV2AchievementModel>(),
                               [](const auto *gifts) { return gifts->ReadyForReward() && gifts->IsTimeValid(); });
}

RULE_VALIDATOR(LapsedUserSequencedPopupValidator, PlainRule, ) {
    const auto gifts = FindFirstAchievement<ILapsedUserAchievementModel>();
    if (!gifts || !gifts->IsActive() || !gifts->SuppressPopup())
        return false;
    // With a valid time, today's gift must still be open. Otherwise the model decides whether the
    // player is told about the invalid time.
    return gifts->IsTimeValid() ? !gifts->RewardEarnedToday() : gifts->ShouldShowTimeInvalidPopup();
}

// Whether the popup about updates of the app has anything to show. Only the first call can return true. It also grants
// the rewards for an update that was installed.
class IncentivizedUpdatePopupSequencedValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto update = FindService<IIncentivizedUpdateService>();
        // The exchange comes first, so a first call uses up the single run even if the service
        // isn't there.
        if (!std::exchange(oneTimeRun, false) || !update)
            return false;
        update->GrantRewards();
        return update->IsRequired() || update->IsOptional() || update->IsUpdated();
    }

    static void Describe(TypeDescription<IncentivizedUpdatePopupSequencedValidator> type) {
        type.Base<AssetValidator>();
    }

private:
    bool oneTimeRun = true;
};
DESCRIBED_TYPE(IncentivizedUpdatePopupSequencedValidator, "Tarrowby.IncentivizedUpdatePopupSequencedValidator")

class RateAppSequencedPopupValidator final : public AssetValidator {
public:
    // The user is tested first because the later conditions read from it. The date compared here
    // is the one that RateUsPopup::Setup writes.
    bool IsValid() override {
        User *user = FindService<User>();
        if (!user || !IAgeGateService::IsKnownToBeOfAge() || Platform::IsWeb || user->UnlockedLevel() < minLevel)
            return false;
        ISessions &sessions = user->Sessions();
        const int64_t elapsed = TimeSince(sessions.LastRateRequestDate(), DateTimeUtil::GetUnixTime());
        // The comparison is strict: with cooldownInDays at 3, more than 3 * 86400 = 259200 seconds
        // must have passed.
        return !sessions.FirstSession() && !sessions.HasRated() && elapsed > cooldownInDays * secondsPerDay &&
               IAgeGateService::IsGranted(AgePermission::SocialNetworks);
    }

    static void Describe(TypeDescription<RateAppSequencedPopupValidator> type) {
        type.Base<AssetValidator>()
            .Fields<&RateAppSequencedPopupValidator::cooldownInDays, &RateAppSequencedPopupValidator::minLevel>();
    }

private:
    int32_t cooldownInDays = 0;
    int32_t minLevel = 0;
};
DESCRIBED_TYPE(RateAppSequencedPopupValidator, "Tarrowby.RateAppSequencedPopupValidator")

}
