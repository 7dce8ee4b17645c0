/*
 * Counts invited friends and turns the count into tiers. Initialize() and the FriendsListUpdated
 * event run CheckForFulfilledInvites(), which raises fulfilledInvites in the state; TierUp() takes
 * a full tier's requirement off again. The Mark methods record how much of the count has been
 * shown, and the conditions for popups and the pip compare the count with those records. State
 * changes are followed by ApplyChanges() on the user, through TellAndSave() where listeners have
 * to hear of them too.
 */
#include "Game/Invites/InviteFlowModel.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Friends/InviteTracking.h"
#include "Game/Friends/SocialHelper.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

static const WendalSmallFeatureConfig &Switches() { return *Services::Config()->Get<WendalSmallFeatureConfig>(); }

static int32_t SessionCount() { return ServiceRef<User>()->GetComponent<Sessions>()->SessionCount(); }

static int32_t OwnLevel() { return ServiceRef<User>()->UnlockedLevel(); }

void InviteFlowModel::Initialize(std::string id, Entry config, StateData state) {
    // The base comes first, because the check below reads both the config and the state.
    BaseTBAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    CheckForFulfilledInvites();
}

void InviteFlowModel::AddEventListeners() {
    BaseTBAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelWinEvent>(this, &InviteFlowModel::OnLevelWin);
    handlers.Add<FriendsListUpdated>(this, &InviteFlowModel::CheckForFulfilledInvites);
}

// --- Tiers ---

int32_t InviteFlowModel::numTiers() const {
    const Dictionary tiers = ConfigData<Dictionary>("tiers", nullptr);
    return tiers ? int32_t(tiers.Count()) : 0;
}

Dictionary InviteFlowModel::TierConfig(int32_t tier) const {
    // Tiers are keyed by their number as text. Capping the number makes the last tier repeat: with
    // 3 tiers, tier 5 reads the entry "3".
    return DictionaryAt(ConfigData<Dictionary>("tiers", nullptr), ToText(std::min(tier, numTiers())));
}

int32_t InviteFlowModel::GetTierInvitesReq(int32_t tier) const {
    // Stays -1 if the config has no number to read, which HasTierToFill() treats as nothing to
    // fill.
    int32_t required = -1;
    ConfigReader(TierConfig(tier)).Read("invitesReq", required);
    return required;
}

RewardModels InviteFlowModel::GetTierRewards(int32_t tier) const {
    RewardModels rewards;
    ConfigReader(TierConfig(tier)).Read("rewards", rewards);
    return rewards;
}

void InviteFlowModel::TierUp() {
    const int32_t required = GetTierInvitesReq(CurrentTier());
    if (FulfilledInvites() < required)
        return;
    // Tracking depends on the order: progress is reported while the state still names the full
    // tier, and the start once the next one is stored.
    TrackProgress();
    // With 7 friends and 5 required, 2 carry over, and InvitesUsedUp() rises from 0 to 5 if these
    // were the first 7. The seen numbers return to 0, so the 2 count as unseen in the new tier.
    SetCounts(FulfilledInvites() - required, 0, 0);
    SetStateData("currentTier", std::min(CurrentTier() + 1, numTiers()));
    TellAndSave();
    TrackStart();
}

void InviteFlowModel::SetCounts(int32_t fulfilled, int32_t pipSeen, int32_t animationSeen) {
    SetStateData("fulfilledInvites", fulfilled);
    SetStateData("pipLastSeenFulfilledInvites", pipSeen);
    SetStateData("animLastSeenFulfilledInvites", animationSeen);
}

void InviteFlowModel::TellAndSave() const {
    Services::Event()->Dispatch<InviteUpdateEvent>();
    ServiceRef<User>()->ApplyChanges();
}

// --- Friends ---

static bool Lists(const List &ids, const std::string &id) {
    return std::ranges::any_of(ids.Items(), [&](const Value &each) { return each.IsText() && each.AsText() == id; });
}

void InviteFlowModel::CheckForFulfilledInvites() {
    const List counted = InvitedPlayerIds();
    for (const PlayerPtr &player : SocialHelper::GetAllFriends()) {
        // The cheap tests come before the search of the list. As each id is added at once, a
        // friend who appears twice in this loop still counts once.
        if (!SocialHelper::InstalledFromMyInvite(player->Id) || player->Level < InviteFulfillmentLevel() ||
            Lists(counted, player->Id))
            continue;
        counted.Add(player->Id);
        SetStateData("fulfilledInvites", FulfilledInvites() + 1);
    }
    // The list may be the new, empty default from InvitedPlayerIds(), so it has to be stored for
    // the additions to last.
    SetStateData("invitedPlayerIds", counted);
    TellAndSave();
    TrackProgress();
}

// Tells analytics when the player himself reaches the level at which his inviter is rewarded.
void InviteFlowModel::OnLevelWin(MatchGame::LevelWinEvent &event) {
    // Tests for equality, so that wins at higher levels don't report the invitation again.
    if (!event.isLevelingUp || OwnLevel() != InviteFulfillmentLevel() ||
        ServiceRef<ILevelProgressionManager>()->Type() != WorldType::DEFAULT)
        return;
    const SocialRecordPtr record = OwnSocialRecord();
    for (const auto &[inviter, invite] : record->InvitesReceived)
        if (invite.Channel == DeepLinkFriendHelper::INSTALL_CHANNEL)
            InviteTracking::DispatchInviteCompletedAnalytics(invite);
}

bool InviteFlowModel::ShouldHideFriend(const PlayerProfile &player) const {
    // Friends already counted stay visible, whatever the tests below would say, for instance after
    // the required level is raised.
    if (Lists(InvitedPlayerIds(), player.Id))
        return false;
    if (SocialHelper::InstalledFromMyInvite(player.Id) && player.Level < InviteFulfillmentLevel())
        return true;
    // The other direction: here the player is the newcomer, and his inviter is hidden until he
    // reaches the level himself.
    const SocialRecordPtr record = OwnSocialRecord();
    const bool hasInvitedMe = std::ranges::any_of(record->InvitesReceived, [&](const auto &entry) {
        return entry.second.PlayerId == player.Id && entry.second.Channel == DeepLinkFriendHelper::INSTALL_CHANNEL;
    });
    return hasInvitedMe && OwnLevel() < InviteFulfillmentLevel();
}

// --- What the player has seen ---

void InviteFlowModel::MarkProgressBarSeen() {
    // Capped at what the tier needs. With 7 friends and 5 required, 5 are marked as seen, so the
    // surplus 2 still light the pip.
    const int32_t seen = std::min(FulfilledInvites(), GetTierInvitesReq(CurrentTier()));
    SetCounts(FulfilledInvites(), seen, seen);
    TellAndSave();
}

void InviteFlowModel::MarkWelcomePopupSeen() {
    // Has to be tested before the session is stored below, as -1 is what marks the first showing.
    if (previousSurfaceSessionCount() == -1)
        TrackStart();
    SetStateData("previousSurfaceSessionCount", SessionCount());
    MarkProgressBarSeen();
}

void InviteFlowModel::MarkInviteReceivedAnimSeen() {
    // Takes the whole count, without the cap of MarkProgressBarSeen(), and leaves the pip's number
    // alone.
    SetStateData("animLastSeenFulfilledInvites", FulfilledInvites());
    ServiceRef<User>()->ApplyChanges();
}

// --- Conditions for popups ---

bool InviteFlowModel::ShouldBlockWelcome() {
    // True while a full tier or unseen friends wait to be shown; the welcome popup gives way to
    // them.
    const bool isTierWaiting = FulfilledInvites() >= GetTierInvitesReq(CurrentTier()) ||
                               PipLastSeenFulfilledInvites() < FulfilledInvites() ||
                               AnimLastSeenFulfilledInvites() < FulfilledInvites();
    return OwnLevel() < ConfigData<int32_t>("surfaceMinLevel", 1) || !HasTierToFill() ||
           ServiceRef<IRewardFlowManager>()->HasRewards({RewardSource()}) || isTierWaiting ||
           PlayerProfileUtil::StoredProfile()->Id.empty() || !Switches().inviteShareEnabled ||
           !Switches().friendsTabEnabled;
}

bool InviteFlowModel::CanShowWelcomeOnMapEntry() {
    if (!IsActive() || ShouldBlockWelcome())
        return false;
    // The first showing ignores the launch switch and the cooldown. After that, with the default
    // of 40, a popup last shown in session 12 is due again from session 52.
    return previousSurfaceSessionCount() == -1 ||
           (ConfigData<bool>("surfaceOnLaunch", true) &&
            SessionCount() - previousSurfaceSessionCount() >= ConfigData<int32_t>("surfaceOnLaunchCooldown", 40));
}

bool InviteFlowModel::CanShowWelcomeOnOOL() {
    if (!IsActive() || ShouldBlockWelcome())
        return false;
    // No cooldown applies here, only the config's switch after the first showing.
    return previousSurfaceSessionCount() == -1 || ConfigData<bool>("surfaceOnOOL", true);
}

bool InviteFlowModel::CanShowInviteReceivedOnMapEntry() {
    return IsActive() && Switches().friendsTabEnabled && AnimLastSeenFulfilledInvites() < FulfilledInvites();
}

bool InviteFlowModel::CanShowProfilePip() const {
    return IsActive() && Switches().friendsTabEnabled && PipLastSeenFulfilledInvites() < FulfilledInvites();
}

// --- For testers ---

void InviteFlowModel::DebugIncreaseFulfilledInvites() {
    SetStateData("fulfilledInvites", FulfilledInvites() + 1);
    TellAndSave();
}

void InviteFlowModel::DebugResetFulfilledInvites() {
    // The list of counted ids stays, so the same friends aren't counted again by the next check.
    SetCounts(0, 0, 0);
    TellAndSave();
}

void InviteFlowModel::DebugIncreaseTier() {
    // The counts are cleared even on the last tier, where the tier number stays as it is.
    SetCounts(0, 0, 0);
    if (CurrentTier() < numTiers())
        SetStateData("currentTier", CurrentTier() + 1);
    TellAndSave();
}

void InviteFlowModel::DebugResetTier() {
    SetCounts(0, 0, 0);
    SetStateData("currentTier", 1);
    TellAndSave();
}

void InviteFlowModel::DebugResetFTUE() {
    SetStateData("previousSurfaceSessionCount", -1);
    ServiceRef<User>()->ApplyChanges();
}

void InviteFlowModel::Describe(TypeDescription<InviteFlowModel> type) {
    type.Base<BaseTBAchievementModel>().Interface<IInviteFlowModel>();
}
DESCRIBED_TYPE(InviteFlowModel, "Tarrowby.InviteFlowModel")

}
