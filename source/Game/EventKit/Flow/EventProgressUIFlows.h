#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/IEventTraits.h"

// The flows that show an event's progress and rewards: after a won level, and on the map. Each is a component of the
// event's model, and is found there by its interface.
namespace Tarrowby {

// Shows the event's popup after any progress, or only at a milestone, as designers choose.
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

// Shows the event's popup at a milestone, and then the rewards from the event, from its sub-quests and from the further
// sources that a competition has.
class BaseEventProgressWithRewardsUIFlow : public PopupFlowOfEvent<AbstractRewardUIFlow>, public IEventUIFlow {
public:
    ~BaseEventProgressWithRewardsUIFlow() override;

    // Null if designers have switched the reward popup off.
    RewardConfig RewardPopupConfig() override;
    // Adds the rewards like the base class, and announces on the bus that this flow shows them.
    bool AddRewardsView() override;

    static void Describe(TypeDescription<BaseEventProgressWithRewardsUIFlow> type);

protected:
    void CreateQueue() override;
    Norvex::IRewardFlowManager::Sources RewardSources() const override;

    void EnqueueInfo() { EnqueueCopyOf(infoPopupConfig); }
    // Gives the reward popup the event's name as its title, and no subtitle.
    void NameRewardsAfterEvent();

private:
    bool useRewardPopup = true;
    PopupTemplate infoPopupConfig;
    // Whether the event's popup comes before rewards even without a milestone.
    bool alwaysShowInfoPopupWithRewards = false;
};

class DefaultEventProgressUIFlow : public BaseEventProgressWithRewardsUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventProgressUIFlow> type);
};

// Shows the rewards on the map and then, if the event has ended, its popup.
class EventRewardsOnlyMapUIFlow final : public BaseEventProgressWithRewardsUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<EventRewardsOnlyMapUIFlow> type);

protected:
    void CreateQueue() override;
};

// Shows on the map, one after the other: the event's popup for a milestone or for rewards, its final popup, the
// rewards, and the popup that follows rewards.
class MapProgressEventUIFlow : public BaseEventProgressWithRewardsUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<MapProgressEventUIFlow> type);

protected:
    void CreateQueue() override;

private:
    PopupTemplate finalPopupConfig;
    PopupTemplate postRewardPopupConfig;
};

// Shows on the map the popups that fit the state of the event's quest.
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
