#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/Map/Badges/AbstractBadge.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class Label;
}

// Base classes of badges. The badges of standardized events derive from StandardEventModelBadge instead.
namespace Tarrowby {

// Hides itself until its event runs. After the program's start, that may take until the servers have told the time.
class BaseEventBadge : public AbstractModelBadge {
public:
    ~BaseEventBadge() override;

    Norvex::IComponentHolder *Model() const override { return eventModel.Get(); }
    Norvex::IEventModel *EventModel() const { return eventModel.Get(); }
    // Shows this event in place of the one with the badge's id.
    void SetEventModel(Norvex::IEventModel *model) { eventModel = model; }
    void Deactivate() override;

    static void Describe(TypeDescription<BaseEventBadge> type);

protected:
    void OnStart() override;
    void Initialize() override;
    void FindEventModel();
    // Whether the event that was found has something to show.
    virtual bool IsReady() const;
    // Called every second if there is a visible countdown.
    virtual void UpdateQuestBadgeTimer();
    // The countdown's text: the time left, or that the event has ended.
    virtual std::string GetTimerText() const;
    // Called by derived classes that no longer need the countdown.
    void RemoveUpdateQuestBadgeTimer();

    // Null on a badge without a countdown.
    Label *TimerLabel() const { return timer.Get(); }

private:
    void WaitForEvent(bool waits);
    void LookForEvent();

    Ref<Label> timer;
    Ref<Norvex::IEventModel> eventModel;
    Norvex::BusHandlers handlers;
};

// The badge of a quest. It also gives the quest to those of its components that show one.
class BaseQuestBadge : public BaseEventBadge, public Norvex::IComponentBinderOf<IBaseQuestModel *> {
public:
    void BindComponents() override;

    static void Describe(TypeDescription<BaseQuestBadge> type);

protected:
    void Initialize() override;
    // Null if the event is no quest.
    IBaseQuestModel *QuestModel() const { return dynamic_cast<IBaseQuestModel *>(EventModel()); }
};

class BaseAchievementBadge : public AbstractModelBadge {
public:
    Norvex::IComponentHolder *Model() const override { return AchievementModel(); }

    static void Describe(TypeDescription<BaseAchievementBadge> type);

protected:
    void OnStart() override;
    // Looks the model up each time, since all models are made anew when the player's whole state is replaced.
    IAchievementModel *AchievementModel() const;
};

class BaseTimeboxBadge : public AbstractBadge {
public:
    static void Describe(TypeDescription<BaseTimeboxBadge> type);

protected:
    virtual void OnUIFlowComplete();

    std::string timeboxEventID;
};

}
