#pragma once

#include "Engine/LiveEvents/IHasConfigData.h"
#include "Engine/Utilities/ComponentHolder.h"

#include <string>
#include <string_view>

// What others may know of an event that runs for a time.
namespace Norvex {

class IPVPController;
class IPVPEvent;
class IPVPGroup;
class IRewardSource;
class PVPModelManager;
struct FinalReward;
struct IntermediateReward;

// The interfaces of its kinds derive from this one virtually.
class IEventModel : public virtual IComponentHolder {
public:
    virtual std::string Id() const = 0;
    virtual bool IsActive() const = 0;
    // In milliseconds; 0 or less once it has ended.
    virtual int64_t TimeLeft() const = 0;
    // What its rewards are granted as; none for an event without any.
    virtual IRewardSource *RewardSource() { return nullptr; }

    bool IsActiveWithTimeLeft() const { return IsActive() && TimeLeft() > 0; }
    // The model itself if it is a T, else its component that is, or none.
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

// The kinds of events: a task for the player alone, a competition, and one that the server keeps for this player.
class IQuestModel : public virtual IEventModel, public virtual IHasConfigData {
public:
    // The whole definition, and the record in the player's state. Empty where there is none.
    virtual Dictionary Config() const = 0;
    virtual Dictionary StateObject() const = 0;
    // The quests that belong to it.
    virtual std::vector<std::string> SubQuestIds() const = 0;
    virtual QuestModelState State() const = 0;
    virtual float Progress() const = 0;
    virtual bool PreviouslyCompleted() const = 0;
    virtual bool PreviouslyExpired() const = 0;
};
class IPVPModel : public virtual IEventModel {
public:
    // Before anything else. Derived classes call their base's.
    virtual void Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) = 0;
    // There may be no reward. Unless it is a test, the backend may have to be told that it was granted.
    virtual void GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) = 0;
    virtual void GrantIntermediateRewards(const std::vector<IntermediateReward> &intermediateRewards) = 0;
    // See Pvp/PVPRecords.h. Each may be none, and is good until the backend answers again.
    virtual IPVPEvent *PvpEvent() const = 0;
    virtual IPVPGroup *PvpGroup() const = 0;
};
class ILegacyGemModel : public virtual IEventModel {
public:
    virtual std::string UserEventClassName() const = 0;
};

// A designers' component of a model that wants to know its model. The model outlives it.
class IEventModelHolder {
public:
    virtual ~IEventModelHolder() = default;
    virtual IEventModel *EventModel() const = 0;
    virtual void SetEventModel(IEventModel *model) = 0;
};

}
