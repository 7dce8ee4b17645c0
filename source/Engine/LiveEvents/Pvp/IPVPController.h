#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"

namespace Norvex {

// Knows the competitions of the backend, the player's group in each, and what he has won. All are by the events' ids;
// what it points to is good until the backend answers again. What changes is told on the bus (PVPEvents.h).
class IPVPController {
public:
    using EventMap = IPVPEventResponse::EventMap;
    using GroupMap = ConfigMap<std::shared_ptr<IPVPGroup>>;

    virtual ~IPVPController() = default;
    // While it isn't, it asks for nothing and knows of no event.
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;

    virtual const EventMap &Events() const = 0;
    virtual const GroupMap &Groups() const = 0;
    // The last ones of each event.
    virtual const ConfigMap<std::vector<IntermediateReward>> &IntermediateRewards() const = 0;
    virtual const ConfigMap<FinalReward> &FinalRewards() const = 0;
    virtual IPVPEvent *GetEvent(std::string_view eventId) const = 0;
    virtual IPVPGroup *GetGroup(std::string_view eventId) const = 0;
    // Its final reward may still come: the backend lists it, and has not told yet how it has ended for this player.
    virtual bool MayBeClaimed(std::string_view eventId) const = 0;

    // Asks for events and groups, in any case or unless it has just done so.
    virtual void ForceCheck() = 0;
    virtual void Check() = 0;
    virtual void UpdateScore() = 0;

    // The two steps of a final reward, while it is being claimed: work it out, and tell that it was granted.
    virtual void ClaimFinalReward(const std::string &eventId) = 0;
    virtual void AckFinalReward(const std::string &eventId) = 0;
    // For developers: as if every running competition had ended with the player in this place.
    virtual void TestRewardFlow(int32_t rank) = 0;
};

// Which final rewards the player has got though the backend may not know it yet. It is noted in the player's state,
// where the rewards themselves are, so that neither is saved without the other.
struct GrantedFinalRewards {
    static constexpr std::string_view STATE_KEY = "grantedPvpRewards";

    static bool Has(std::string_view eventId);
    static void Add(std::string_view eventId);
    // Forgets those of events that the backend doesn't list any more.
    static void KeepOnly(const IPVPController::EventMap &listed);
};

}
