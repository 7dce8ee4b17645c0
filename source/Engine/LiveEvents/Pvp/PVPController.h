#pragma once

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/LiveEvents/Pvp/PVPValidators.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Routine.h"

#include <map>
#include <set>

namespace Norvex {

struct ApplicationPauseEvent;
struct SocialConnectCompleteEvent;

// A game's own settings derive from it.
struct PVPControllerConfig {
    virtual ~PVPControllerConfig() = default;
    static void Describe(TypeDescription<PVPControllerConfig>) {}

    bool Enabled = false;
    // The classes of the records that are made of the answers.
    const Type *PvpEventResponseType = &Type::Of<PVPEventResponse>();
    const Type *PvpGetGroupResponseType = &Type::Of<PVPGetGroupResponse>();
    const Type *PvpUpdateScoreResponseType = &Type::Of<PVPUpdateScoreResponse>();
    const Type *PvpClaimRewardResponseType = &Type::Of<PVPClaimRewardResponse>();
    // So much time lies between two checks, and between two requests for one group.
    int32_t RefreshTimeMillis = 0;
    std::vector<Ref<AbstractPVPCheckGroupValidator>> CheckGroupValidators;
};

// The only one who talks with the backend about competitions. It has no timer: it checks when the app comes back, the
// player is shown in another way or logs in, and whenever the game asks.
//
// An event that has ended is claimed as soon as its group is heard of, then its model grants the reward, and that is
// acknowledged. Whatever of this fails is begun anew at a later check, also after a restart; what was granted by then
// is only acknowledged. All that it knows is one player's: another one's events, groups and claims are asked for anew.
class PVPController : public IPVPController, public Target {
public:
    // Names of the player's state and of the configuration that concern competitions.
    static constexpr std::string_view PvpUserStateRootKey = "pvp";
    static constexpr std::string_view __GsRootKey = "__gs";
    static constexpr std::string_view EventsConfigRootKey = "events";
    static constexpr std::string_view SmallFeatureConfigRootKey = "smallFeature";

    explicit PVPController(const PVPControllerConfig &config);

    bool Enabled() const override { return enabled; }
    void SetEnabled(bool isEnabled) override { enabled = isEnabled; }
    const EventMap &Events() const override { return events; }
    const GroupMap &Groups() const override { return groups; }
    const ConfigMap<std::vector<IntermediateReward>> &IntermediateRewards() const override {
        return intermediateRewards;
    }
    const ConfigMap<FinalReward> &FinalRewards() const override { return finalRewards; }
    IPVPEvent *GetEvent(std::string_view eventId) const override;
    IPVPGroup *GetGroup(std::string_view eventId) const override;
    bool MayBeClaimed(std::string_view eventId) const override;

    void ForceCheck() override;
    void Check() override;
    void UpdateScore() override;
    void ClaimFinalReward(const std::string &eventId) override;
    void AckFinalReward(const std::string &eventId) override;
    void TestRewardFlow(int32_t rank) override;

    // The backend knows that it was granted.
    bool AckedFinalRewards(std::string_view eventId) const { return ackedRewardsForFinishedEvents.contains(eventId); }

    static void Describe(TypeDescription<PVPController> type);

protected:
    virtual void OnGetEventsFail(const gs::APIError &error);
    virtual void OnGetEventsSuccess(const Dictionary &response);
    virtual void CheckGroups();
    virtual void CheckForExpiredEvents();
    virtual void OnGetGroupFail(const std::string &eventId, const gs::APIError &error);
    virtual void OnGetGroupSuccess(const Dictionary &response);
    virtual void CheckClaimFinalReward(const std::string &eventId, int64_t ackedAt);
    virtual void CheckAddEvents(const EventMap &listed);
    virtual void CheckRemoveEvents(const EventMap &listed);
    virtual void OnUpdateScoreFail(const gs::APIError &error);
    virtual void OnUpdateScoreSuccess(const Dictionary &response);
    virtual void CheckIntermediateRewards(const std::string &eventId, const std::vector<IntermediateReward> &rewards);
    virtual void OnCalculateRewardFail(const gs::APIError &error);
    virtual void OnCalculateRewardSuccess(const Dictionary &response);
    virtual void OnAckRewardFail(const std::string &eventId, const gs::APIError &error);
    virtual void OnAckRewardSuccess(const Dictionary &response);

private:
    void RegisterValidators(const std::vector<Ref<AbstractPVPCheckGroupValidator>> &validators);
    void Initialized();
    void OnGetEventsAnswer(const Dictionary &answer);
    void OnApplicationPause(ApplicationPauseEvent &event);
    void OnSocialConnected(SocialConnectCompleteEvent &event);
    void OnPVPControllerGetGroup(PVPControllerGetGroup &event);
    void OnSocialIdConfirmed();
    Routine CheckForNewPlayer();

    bool IsValidFor(const std::string &eventId, const IPVPEvent &event, bool hasGroup) const;
    // What the device has kept of a group holds until the answer comes. It may be damaged: then it is logged and passed
    // over, or no answer would ever be asked for.
    std::shared_ptr<IPVPGroup> CachedGroup(const std::string &eventId);
    void TakeProvisional(const Dictionary &response);
    // Takes up what was kept of the group. False where the reward turns out to be acknowledged.
    bool TakeCachedGroup(const std::string &eventId, bool &hasGroup);
    void StoreGroup(const std::string &eventId, const std::shared_ptr<IPVPGroup> &group);
    void StopClaiming(std::string_view what, const gs::APIError &error);
    template <typename Response>
    static std::shared_ptr<Response> Read(const Type &type, const Dictionary &response);

    bool enabled;
    const PVPControllerConfig config;
    std::map<std::string, Ref<AbstractPVPCheckGroupValidator>, std::less<>> checkGroupValidators;
    gs::pvp::PVPEventManager &pvpEventManager;

    EventMap events;
    GroupMap groups;
    ConfigMap<std::vector<IntermediateReward>> intermediateRewards;
    ConfigMap<FinalReward> finalRewards;

    // None before the first login.
    std::optional<std::string> player;
    bool isChangingPlayer = false;
    // In Unix milliseconds.
    std::optional<int64_t> lastCheck;
    std::map<std::string, int64_t> checkGroupTimestamp;
    std::set<std::string> getGroupCallInProgress;
    std::set<std::string> claimFinalRewardRequestsInProgress;
    std::set<std::string, std::less<>> ackedRewardsForFinishedEvents;
    // The backend says that these are over.
    std::set<std::string, std::less<>> ignoreEvents;
    // The servers know of no event any more, so nothing is to be heard of those that are still here.
    bool isNoneListed = false;
};

}
