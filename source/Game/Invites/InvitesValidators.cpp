/*
 * Rules that decide whether an invite popup may come up in a sequence. Each finds the invite
 * model, fails without one, and leaves the question of timing to it. The two rules for entering
 * the map also require the age permission for social networks.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Invites/IInviteFlowModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(InviteFlowInviteReceivedSequencedPopupValidator, PlainRule, ) {
    const auto invites = FindFirstAchievement<IInviteFlowModel>();
    return invites && invites->CanShowInviteReceivedOnMapEntry() &&
           IAgeGateService::IsGranted(AgePermission::SocialNetworks);
}

RULE_VALIDATOR(InviteFlowWelcomeMapIdleSequencedPopupValidator, PlainRule, ) {
    const auto invites = FindFirstAchievement<IInviteFlowModel>();
    return invites && invites->CanShowWelcomeOnMapEntry() && IAgeGateService::IsGranted(AgePermission::SocialNetworks);
}

RULE_VALIDATOR(InviteFlowWelcomeOOLSequencedPopupValidator, PlainRule, ) {
    const auto invites = FindFirstAchievement<IInviteFlowModel>();
    return invites && invites->CanShowWelcomeOnOOL();
}

}
