#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Engine/Services/IGameEvent.h"

namespace gs {
class APIError;
namespace pvp {
class PVPEventManager;
}
}

// Events on the bus about competitions. Their pointers are valid only while they are handled.
namespace Norvex {

class IPVPController;
class IPVPModel;

// --- Listed competitions ---

struct BasePVPEvent : IGameEvent {
    explicit BasePVPEvent(std::string key = {}, IPVPEvent *pvpEvent = nullptr)
        : PvpEvent(pvpEvent), Key(std::move(key)) {}
    void Reset() override { *this = BasePVPEvent(); }

    IPVPEvent *PvpEvent;
    // The id of the competition.
    std::string Key;
};
// Sent for each competition in every answer of the backend, also for those known before.
struct PVPEventAdded : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
struct PVPEventRemoved : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
// The competition is over, but the backend still lists it.
struct PVPEventExpired : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
struct PVPCheckExpiredEventsComplete : GameEvent<PVPCheckExpiredEventsComplete> {
    bool hasExpiredEvents = false;
};
// Sent after every answer of the backend that lists competitions.
struct PVPControllerCheckComplete : GameEvent<PVPControllerCheckComplete> {
    bool Success = false;
};

// --- Failures ---

struct BasePVPFailedEvent : IGameEvent {
    explicit BasePVPFailedEvent(const gs::APIError *error = nullptr) : Error(error) {}
    void Reset() override { Error = nullptr; }

    const gs::APIError *Error;
};
struct PVPControllerCheckFailed : BasePVPFailedEvent {
    using BasePVPFailedEvent::BasePVPFailedEvent;
};
struct PVPControllerGetGroupFailed : BasePVPFailedEvent {
    explicit PVPControllerGetGroupFailed(const gs::APIError *error = nullptr, std::string eventId = {})
        : BasePVPFailedEvent(error), EventId(std::move(eventId)) {}
    void Reset() override { *this = PVPControllerGetGroupFailed(); }

    std::string EventId;
};
struct PVPControllerUpdateScoreFailed : BasePVPFailedEvent {
    using BasePVPFailedEvent::BasePVPFailedEvent;
};
// Claiming or acknowledging a final reward has failed.
struct PVPClaimedFinalRewardFailed : BasePVPFailedEvent {
    using BasePVPFailedEvent::BasePVPFailedEvent;
};

// --- Groups and scores ---

// Asks the controller for the player's group, which makes him join the competition.
struct PVPControllerGetGroup : GameEvent<PVPControllerGetGroup> {
    std::string eventId;
};
struct PVPControllerGetGroupComplete : GameEvent<PVPControllerGetGroupComplete> {
    std::string EventId;
    IPVPEvent *PvpEvent = nullptr;
    IPVPGroup *PvpGroup = nullptr;
};
struct PVPControllerUpdateScoreComplete : GameEvent<PVPControllerUpdateScoreComplete> {
    IPVPGroup *PvpGroup = nullptr;
};

// Sent once, when the app is initialised.
struct PVPControllerInitialized : GameEvent<PVPControllerInitialized> {
    gs::pvp::PVPEventManager *PvpEventManager = nullptr;
    IPVPController *PvpController = nullptr;
};

// --- Rewards ---

// A final reward is being claimed.
struct PVPClaimFinalReward : ContextlessEvent {};
// The final reward has been claimed: the competition's model grants it. The reward may be null.
struct PVPClaimedFinalReward : GameEvent<PVPClaimedFinalReward> {
    std::string EventId;
    const FinalReward *Reward = nullptr;
    // Whether the backend is to be told that the reward was granted.
    bool AckReward = false;
    bool Testing = false;
};
// The competition is over, and the player has too few points for any reward.
struct PVPEventEndedWithoutScore : GameEvent<PVPEventEndedWithoutScore> {
    std::string EventId;
};
// The final reward of a standardized competition is ready for the player to claim.
struct StandardizedPvpFinalCalledClaimSuccessfully : GameEvent<StandardizedPvpFinalCalledClaimSuccessfully> {
    std::string EventId;
};
struct PVPClaimedIntermediateReward : GameEvent<PVPClaimedIntermediateReward> {
    std::string EventId;
    std::vector<IntermediateReward> Rewards;
};

// --- Models ---

struct BasePVPModelEvent : IGameEvent {
    explicit BasePVPModelEvent(IPVPModel *model = nullptr) : PvpModel(model) {}
    void Reset() override { PvpModel = nullptr; }

    IPVPModel *PvpModel;
};
struct PVPModelAdded : BasePVPModelEvent {
    using BasePVPModelEvent::BasePVPModelEvent;
};
struct PVPModelRemoved : BasePVPModelEvent {
    using BasePVPModelEvent::BasePVPModelEvent;
};

}
