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

// The controller's settings. A game can add its own in a subclass.
struct PVPControllerConfig {
    virtual ~PVPControllerConfig() = default;
    static void Describe(TypeDescription<PVPControllerConfig>) {}

    bool Enabled = false;
    // The classes of the records that are made from the backend's answers.
    const Type *PvpEventResponseType = &Type::Of<PVPEventResponse>();
    const Type *PvpGetGroupResponseType = &Type::Of<PVPGetGroupResponse>();
    const Type *PvpUpdateScoreResponseType = &Type::Of<PVPUpdateScoreResponse>();
    const Type *PvpClaimRewardResponseType = &Type::Of<PVPClaimRewardResponse>();
    // The shortest time between two requests for the events, and between two for the same group.
    int32_t RefreshTimeMillis = 0;
    std::vector<Ref<AbstractPVPCheckGroupValidator>> CheckGroupValidators;
};

// Sends all requests about competitions to the backend. There is no timer: the controller checks for new data when the
// app comes back, when the player logs in or his name or picture changes, and whenever the game asks.
//
// When an event has ended and its group has arrived, the controller claims the final reward, the event's model grants
// it, and the controller acknowledges it. A step that fails is repeated at a later check, also after a restart; a
// reward that was granted is only acknowledged. When another player logs in, all data is requested again.
class PVPController : public IPVPController, public Target {
public:
    // Keys about competitions in the player's state and in the configuration.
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

    // Whether the backend knows that the event's final reward was granted.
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
    // Returns the group that was stored on the device, to be used until the backend answers. Returns null if there is
    // none. Damaged data is logged and counts as none, so that the group is requested again.
    std::shared_ptr<IPVPGroup> CachedGroup(const std::string &eventId);
    void TakeProvisional(const Dictionary &response);
    // Uses the group that is stored on the device, and sets hasGroup if there is one. Returns false if the final reward
    // is acknowledged already.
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

    // The social id of the player; nullopt before the first login.
    std::optional<std::string> player;
    bool isChangingPlayer = false;
    // In Unix milliseconds.
    std::optional<int64_t> lastCheck;
    std::map<std::string, int64_t> checkGroupTimestamp;
    std::set<std::string> getGroupCallInProgress;
    std::set<std::string> claimFinalRewardRequestsInProgress;
    std::set<std::string, std::less<>> ackedRewardsForFinishedEvents;
    // The events that the backend has reported as over.
    std::set<std::string, std::less<>> ignoreEvents;
    // Whether the backend's last list of events was empty. If so, the events that this device still knows bring no more
    // final rewards.
    bool isNoneListed = false;
};

}
