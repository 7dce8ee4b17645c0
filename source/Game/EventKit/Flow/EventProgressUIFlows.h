#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/IEventTraits.h"

// The flows that show what an event has gained: after a won level, and on the map. Each is a component of the event's
// model, and the flow of the game finds it there by its interface.
namespace Tarrowby {

// Shows the event's popup when the event has come on, or has reached a milestone.
class BaseEventProgressUIFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    enum class ShowProgressType : int32_t { HasProgressed, MilestonReached };

    static void Describe(TypeDescription<BaseEventProgressUIFlow> type);

protected:
    void CreateQueue() override;
    virtual bool ShouldShowHasProgressed(const IProgressEvent &event) const { return event.HasProgressed(); }
    virtual bool ShouldShowMilestoneReached(const IProgressEvent &event) const { return event.MilestoneReached(); }

private:
    bool ShouldShowProgress(const IProgressEvent &event) const;

    PopupTemplate infoPopupConfig;
    ShowProgressType showProgressType = ShowProgressType::HasProgressed;
};

class BasicEventProgressUIFlow final : public BaseEventProgressUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<BasicEventProgressUIFlow> type);
};

// Shows the event's popup at a milestone, and then what the event has granted: itself, its sub-quests, or who else
// grants in its name.
class BaseEventProgressWithRewardsUIFlow : public PopupFlowOfEvent<AbstractRewardUIFlow>, public IEventUIFlow {
public:
    ~BaseEventProgressWithRewardsUIFlow() override;

    // None where designers don't want it.
    RewardConfig RewardPopupConfig() override;
    // Also tells others that these rewards have their popup.
    bool AddRewardsView() override;

    static void Describe(TypeDescription<BaseEventProgressWithRewardsUIFlow> type);

protected:
    void CreateQueue() override;
    Norvex::IRewardFlowManager::Sources RewardSources() const override;

    void EnqueueInfo() { EnqueueCopyOf(infoPopupConfig); }
    // The rewards' popup says the name of the event, and nothing below it.
    void NameRewardsAfterEvent();

private:
    bool useRewardPopup = true;
    PopupTemplate infoPopupConfig;
    // Its own popup comes before rewards even without a milestone.
    bool alwaysShowInfoPopupWithRewards = false;
};

class DefaultEventProgressUIFlow : public BaseEventProgressWithRewardsUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventProgressUIFlow> type);
};

// On the map: the rewards, and then how the event has ended.
class EventRewardsOnlyMapUIFlow final : public BaseEventProgressWithRewardsUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<EventRewardsOnlyMapUIFlow> type);

protected:
    void CreateQueue() override;
};

// On the map: the event's popup for a milestone or for rewards, its final popup, the rewards, and what comes after.
class MapProgressEventUIFlow : public BaseEventProgressWithRewardsUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<MapProgressEventUIFlow> type);

protected:
    void CreateQueue() override;

private:
    PopupTemplate finalPopupConfig;
    PopupTemplate postRewardPopupConfig;
};

// On the map, by the state of the event's quest.
class AbstractQuestStateBasedMapProgressEventUIFlow : public EventPopupUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<AbstractQuestStateBasedMapProgressEventUIFlow> type);

protected:
    void CreateQueue() override;

    virtual void CreateLockedStateQueue() = 0;
    virtual void CreateAvailableStateQueue() = 0;
    virtual void CreateInProgressStateQueue() = 0;
    virtual void CreateAbleToCompleteStateQueue() = 0;
    virtual void CreateCompletedStateQueue() = 0;
    virtual void CreateRewardsGrantedStateQueue() = 0;
    virtual void CreateExpiredStateQueue() = 0;
};

}
