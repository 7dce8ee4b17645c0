#pragma once

#include "Engine/LiveEvents/IHasConfigData.h"
#include "Engine/Utilities/ComponentHolder.h"

#include <string>
#include <string_view>

// Interfaces through which the rest of the game uses live events.
namespace Norvex {

class IPVPController;
class IPVPEvent;
class IPVPGroup;
class IRewardSource;
class PVPModelManager;
struct FinalReward;
struct IntermediateReward;

// The base of all kinds of events, whose interfaces derive from it virtually.
class IEventModel : public virtual IComponentHolder {
public:
    virtual std::string Id() const = 0;
    virtual bool IsActive() const = 0;
    // In milliseconds; 0 or less once the event has ended.
    virtual int64_t TimeLeft() const = 0;
    // The source to name when the event's rewards are granted; null for an event without rewards.
    virtual IRewardSource *RewardSource() { return nullptr; }

    bool IsActiveWithTimeLeft() const { return IsActive() && TimeLeft() > 0; }
    // Returns the model itself if it is a T, or else its component of this type, or null.
    template <typename T>
    T *Find() {
        T *itself = dynamic_cast<T *>(this);
        return itself ? itself : GetComponent<T>();
    }
};

enum class QuestModelState : int32_t {
    Locked,
    Available,
    InProgress,
    AbleToComplete,
    Completed,
    RewardsGranted,
    Expired
};

// A quest for the player alone. Other kinds are competitions (IPVPModel) and events that the server keeps for each
// player (ILegacyGemModel).
class IQuestModel : public virtual IEventModel, public virtual IHasConfigData {
public:
    // The quest's definition; StateObject is its record in the player's state. Both are empty if there is none.
    virtual Dictionary Config() const = 0;
    virtual Dictionary StateObject() const = 0;
    virtual std::vector<std::string> SubQuestIds() const = 0;
    virtual QuestModelState State() const = 0;
    virtual float Progress() const = 0;
    virtual bool PreviouslyCompleted() const = 0;
    virtual bool PreviouslyExpired() const = 0;
};
class IPVPModel : public virtual IEventModel {
public:
    // Called first. Subclasses must call the base class's function.
    virtual void Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) = 0;
    // The reward may be null. With ackReward the backend is told that it was granted, except while testing.
    virtual void GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) = 0;
    virtual void GrantIntermediateRewards(const std::vector<IntermediateReward> &intermediateRewards) = 0;
    // The backend's records (PVPRecords.h), or null. The pointers are valid until the backend answers again.
    virtual IPVPEvent *PvpEvent() const = 0;
    virtual IPVPGroup *PvpGroup() const = 0;
};
class ILegacyGemModel : public virtual IEventModel {
public:
    virtual std::string UserEventClassName() const = 0;
};

// A designers' component that gets a pointer to the model it belongs to. The model outlives it.
class IEventModelHolder {
public:
    virtual ~IEventModelHolder() = default;
    virtual IEventModel *EventModel() const = 0;
    virtual void SetEventModel(IEventModel *model) = 0;
};

}
