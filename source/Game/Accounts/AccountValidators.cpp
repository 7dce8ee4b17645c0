/*
 * Decides whether the account popups may be suggested to the player now. The checks combine the
 * player's session data, the feature configuration and the state of the social network, and a
 * missing user or configuration mostly means no. The link check can be asked repeatedly and is
 * limited by a stored count and a growing cooldown, while the two sequenced validators also limit
 * themselves through state of their own, which is why the order of their conditions matters.
 */
#include "Game/Accounts/AccountValidators.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Accounts/ISocialHelper.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/IFacebookService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

// Both invitations write this date when they are set up, so the time counts from whichever was
// shown last.
static int64_t SecondsSinceSocialConnectRequest(User &user) {
    return TimeSince(user.Sessions().LastSocialConnectRequestDate(), DateTimeUtil::GetUnixTime());
}

bool LinkPopupValidator::ShouldPromptSocialConnect() {
    const auto user = FindService<User>();
    const auto links = FindService<IPlayerInfo>();
    const auto features = FindConfig<WendalSmallFeatureConfig>();
    // One linked provider of any kind is enough to end the invitations, as the progress can then
    // be restored through it.
    if (Platform::IsWeb || !user || !links || !features || links->HasConnectedWithAnyProvider())
        return false;
    if (user->UnlockedLevel() < features->saveProgressMinLevel ||
        !IAgeGateService::IsGranted(AgePermission::SocialNetworks))
        return false;
    // Used when no cooldowns are configured: with a maximum of 1, only a player who was never
    // asked passes. A configured set replaces this one as a whole, including the maximum.
    SmallFeatureConfig::CooldownConstants pauses{.signInPopupMaxSurfaceCount = 1};
    if (const auto config = FindConfig<SmallFeatureConfig>(); config && config->cooldownConstants)
        pauses = *config->cooldownConstants;
    // LinkAccountPopup::Setup raises this count at each showing. With a maximum of 3, the counts
    // 0, 1 and 2 can still pass, and from 3 on the answer is no, however long ago the last request
    // was.
    const int32_t timesAsked = user->Sessions().SocialConnectSurfaceCount();
    return timesAsked < pauses.signInPopupMaxSurfaceCount &&
           !IsInGrowingCooldown(double(pauses.signInPopupDays * secondsPerDay), pauses.signInPopupCooldownMultiplier,
                                timesAsked, SecondsSinceSocialConnectRequest(*user));
}

void LinkPopupValidator::Describe(TypeDescription<LinkPopupValidator> type) { type.Base<AssetValidator>(); }
DESCRIBED_TYPE(LinkPopupValidator, "Tarrowby.LinkPopupValidator")

RULE_VALIDATOR(FacebookConnectionValidator, ServiceRule, IFacebookService &network) { return network.LoggedIn(); }

// Never valid, so no sequence shows the popup of an expired session.
RULE_VALIDATOR(FacebookSessionExpiredValidator, PlainRule, ) { return false; }

// Whether to suggest the social network to the player. True at the first check at most, and only if he was never
// connected to it.
class SocialConnectionSequencedPopupValidator final : public InitializedValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        const auto user = FindService<User>();
        const auto client = FindService<gs::Client>();
        // The exchange must stay last. Thanks to the short circuit, a call before Initialize,
        // without a user or with a social id already present doesn't use up the single attempt. A
        // call that gets past it does, even if the conditions below then fail.
        if (!isInitialized || !user || (client && client->SocialId()) || std::exchange(hasBeenShown, true))
            return false;
        const auto config = FindConfig<SmallFeatureConfig>();
        const auto network = FindService<IFacebookService>();
        // The comparison is strict: with a cooldown of 2 days, 172800 seconds are still too few
        // and 172801 are enough.
        return config && config->facebookConnectEnabled && network && !network->LoggedIn() &&
               SecondsSinceSocialConnectRequest(*user) > cooldownInDays * secondsPerDay;
    }

    static void Describe(TypeDescription<SocialConnectionSequencedPopupValidator> type) {
        type.Base<InitializedValidator>().Fields<&SocialConnectionSequencedPopupValidator::cooldownInDays>();
    }

private:
    void Initialize() override {
        const auto user = FindService<User>();
        // A player who was connected once counts as having seen the popup, so the exchange in
        // IsDataValid turns him away from the first check on.
        hasBeenShown = user && user->HasConnectedFacebook();
        isInitialized = true;
    }

    int32_t cooldownInDays = 0;
    bool isInitialized = false;
    bool hasBeenShown = false;
};
DESCRIBED_TYPE(SocialConnectionSequencedPopupValidator, "Tarrowby.SocialConnectionSequencedPopupValidator")

class SendLivesSequencedPopupValidator final : public RunOnceValidator {
public:
    bool IsDataValid(const IContext *const &context) override {
        const auto links = FindService<IPlayerInfo>();
        const auto profiles = FindService<IFacebookProfileService>();
        const auto network = FindService<IFacebookService>();
        const auto social = FindService<ISocialHelper>();
        // The base class is asked last, so its run-once check is reached only when there are
        // visible friends to send lives to. Friends must be initialized before the list is read.
        return links && links->HasConnectedWithFacebook() && profiles && profiles->IsFriendsInited() && network &&
               network->LoggedIn() && social && !social->GetVisibleFriends().empty() &&
               RunOnceValidator::IsDataValid(context);
    }

    static void Describe(TypeDescription<SendLivesSequencedPopupValidator> type) { type.Base<RunOnceValidator>(); }
};
DESCRIBED_TYPE(SendLivesSequencedPopupValidator, "Tarrowby.SendLivesSequencedPopupValidator")

}
