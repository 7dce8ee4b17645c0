#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"

namespace Norvex {

// Knows the backend's competitions, and the player's group and rewards in each, by the event's id. Pointers are valid
// until the backend answers again. Changes are reported on the bus (PVPEvents.h).
class IPVPController {
public:
    using EventMap = IPVPEventResponse::EventMap;
    using GroupMap = ConfigMap<std::shared_ptr<IPVPGroup>>;

    virtual ~IPVPController() = default;
    // A disabled controller sends no requests and returns no events.
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;

    virtual const EventMap &Events() const = 0;
    virtual const GroupMap &Groups() const = 0;
    // The latest rewards of each event.
    virtual const ConfigMap<std::vector<IntermediateReward>> &IntermediateRewards() const = 0;
    virtual const ConfigMap<FinalReward> &FinalRewards() const = 0;
    virtual IPVPEvent *GetEvent(std::string_view eventId) const = 0;
    virtual IPVPGroup *GetGroup(std::string_view eventId) const = 0;
    // Whether a final reward may still come: the backend lists the event, but has not yet reported this player's
    // result.
    virtual bool MayBeClaimed(std::string_view eventId) const = 0;

    // Requests the events and groups from the backend. Check does so only if the last request was long enough ago.
    virtual void ForceCheck() = 0;
    virtual void Check() = 0;
    virtual void UpdateScore() = 0;

    // The two steps of a claim that the controller has begun. The first has the backend calculate the reward; the
    // second tells it that the player has got the reward.
    virtual void ClaimFinalReward(const std::string &eventId) = 0;
    virtual void AckFinalReward(const std::string &eventId) = 0;
    // For developers: acts as if every running competition had ended with the player in this place.
    virtual void TestRewardFlow(int32_t rank) = 0;
};

// Remembers which final rewards were granted, even if the backend doesn't know it yet. Part of the player's state, like
// the rewards themselves, so that neither is saved without the other.
struct GrantedFinalRewards {
    static constexpr std::string_view STATE_KEY = "grantedPvpRewards";

    static bool Has(std::string_view eventId);
    static void Add(std::string_view eventId);
    // Forgets the rewards of events that the backend doesn't list any more.
    static void KeepOnly(const IPVPController::EventMap &listed);
};

}
