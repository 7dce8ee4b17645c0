#pragma once

#include "Game/Achievements/BaseTBAchievementModel.h"
#include "Game/Invites/IInviteFlowModel.h"

namespace MatchGame {
struct LevelWinEvent;
}

namespace Tarrowby {

// Rewards the player for friends who installed the game through his link and have reached a level. These friends fill
// tiers: surplus ones count towards the next tier, and the last tier repeats. Also tells when its popups and the
// profile page's pip are due.
class InviteFlowModel final : public BaseTBAchievementModel, public IInviteFlowModel {
public:
    void Initialize(std::string id, Entry config, StateData state) override;

    bool IsActive() const override { return BaseTBAchievementModel::IsActive() && FeatureServiceReady(); }

    // The level that a friend has to reach.
    int32_t InviteFulfillmentLevel() const { return ConfigData<int32_t>("inviteFulfillmentLevel", 30); }
    int32_t GetTierInvitesReq(int32_t tier) const override;
    Norvex::RewardModels GetTierRewards(int32_t tier) const override;

    int32_t CurrentTier() const override { return GetStateData<int32_t>("currentTier", 1); }
    int32_t FulfilledInvites() const override { return GetStateData<int32_t>("fulfilledInvites", 0); }
    // The friends who have been counted. Nobody counts twice.
    List InvitedPlayerIds() const { return GetStateData<List>("invitedPlayerIds", List()); }
    // The number of friends who filled the earlier tiers. Each tier's prize is recorded as paid under this number, as
    // the last tier can be filled several times.
    int32_t InvitesUsedUp() const { return int32_t(InvitedPlayerIds().Count()) - FulfilledInvites(); }
    int32_t PipLastSeenFulfilledInvites() const override {
        return GetStateData<int32_t>("pipLastSeenFulfilledInvites", 0);
    }
    int32_t AnimLastSeenFulfilledInvites() const { return GetStateData<int32_t>("animLastSeenFulfilledInvites", 0); }

    void CheckForFulfilledInvites();
    // Begins the next tier if this one is full; surplus friends count for it. Grant the full tier's rewards before.
    void TierUp();

    void MarkWelcomePopupSeen();
    void MarkProgressBarSeen() override;
    void MarkInviteReceivedAnimSeen();

    bool ShouldBlockWelcome();
    bool CanShowWelcomeOnMapEntry() override;
    bool CanShowWelcomeOnOOL() override;
    bool CanShowInviteReceivedOnMapEntry() override;
    bool CanShowProfilePip() const override;
    bool ShouldHideFriend(const Kelvane::WendalPlayerProfileSdk::Player &player) const override;

    void DebugIncreaseFulfilledInvites();
    void DebugResetFulfilledInvites();
    void DebugIncreaseTier();
    void DebugResetTier();
    void DebugResetFTUE();

    static void Describe(TypeDescription<InviteFlowModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnLevelWin(MatchGame::LevelWinEvent &event);

    int32_t numTiers() const;
    Dictionary TierConfig(int32_t tier) const;
    // The player's SessionCount when the welcome popup last came; -1 before the first time.
    int32_t previousSurfaceSessionCount() const { return GetStateData<int32_t>("previousSurfaceSessionCount", -1); }
    void SetCounts(int32_t fulfilled, int32_t pipSeen, int32_t animationSeen);
    void TellAndSave() const;
};

}
