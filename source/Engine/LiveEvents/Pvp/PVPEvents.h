#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Engine/Services/IGameEvent.h"

namespace gs {
class APIError;
namespace pvp {
class PVPEventManager;
}
}

// What happens to the competitions. Whatever an event points to is good while it is handled.
namespace Norvex {

class IPVPController;
class IPVPModel;

// --- What the backend lists ---

struct BasePVPEvent : IGameEvent {
    explicit BasePVPEvent(std::string key = {}, IPVPEvent *pvpEvent = nullptr)
        : PvpEvent(pvpEvent), Key(std::move(key)) {}
    void Reset() override { *this = BasePVPEvent(); }

    IPVPEvent *PvpEvent;
    // Its id.
    std::string Key;
};
// Also for those that were there before: each answer tells of all.
struct PVPEventAdded : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
struct PVPEventRemoved : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
// It is over, and still listed.
struct PVPEventExpired : BasePVPEvent {
    using BasePVPEvent::BasePVPEvent;
};
struct PVPCheckExpiredEventsComplete : GameEvent<PVPCheckExpiredEventsComplete> {
    bool hasExpiredEvents = false;
};
// At the end of every answer that lists some.
struct PVPControllerCheckComplete : GameEvent<PVPControllerCheckComplete> {
    bool Success = false;
};

// --- What has failed ---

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
// Claiming it, or telling that it was granted.
struct PVPClaimedFinalRewardFailed : BasePVPFailedEvent {
    using BasePVPFailedEvent::BasePVPFailedEvent;
};

// --- Groups and scores ---

// Asks the controller for the player's group, which lets him in.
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

// Once, when the app is initialised.
struct PVPControllerInitialized : GameEvent<PVPControllerInitialized> {
    gs::pvp::PVPEventManager *PvpEventManager = nullptr;
    IPVPController *PvpController = nullptr;
};

// --- Rewards ---

// One is being claimed.
struct PVPClaimFinalReward : ContextlessEvent {};
// The model of the event is to grant it. There may be no reward.
struct PVPClaimedFinalReward : GameEvent<PVPClaimedFinalReward> {
    std::string EventId;
    const FinalReward *Reward = nullptr;
    // The backend waits to hear that it was granted.
    bool AckReward = false;
    bool Testing = false;
};
// It is over, and the player has too few points for any reward.
struct PVPEventEndedWithoutScore : GameEvent<PVPEventEndedWithoutScore> {
    std::string EventId;
};
// The reward of a standardized event is ready, whose player takes it himself.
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
