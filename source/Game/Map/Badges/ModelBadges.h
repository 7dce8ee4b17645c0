#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/Map/Badges/AbstractBadge.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class Label;
}

// The plain bases of badges. Those of standardized events are a StandardEventModelBadge.
namespace Tarrowby {

// One whose event isn't running hides itself until it is. That may be soon: at a start the servers tell that a day is
// over, and the next one begins.
class BaseEventBadge : public AbstractModelBadge {
public:
    ~BaseEventBadge() override;

    Norvex::IComponentHolder *Model() const override { return eventModel.Get(); }
    Norvex::IEventModel *EventModel() const { return eventModel.Get(); }
    // In place of the one that its id names.
    void SetEventModel(Norvex::IEventModel *model) { eventModel = model; }
    void Deactivate() override;

    static void Describe(TypeDescription<BaseEventBadge> type);

protected:
    void OnStart() override;
    void Initialize() override;
    void FindEventModel();
    // Whether the event that was found has something to show.
    virtual bool IsReady() const;
    // Every second, where there is a countdown and it is seen.
    virtual void UpdateQuestBadgeTimer();
    // What it says.
    virtual std::string GetTimerText() const;
    // For derived classes, when they are done.
    void RemoveUpdateQuestBadgeTimer();

    // None on a badge without a countdown.
    Label *TimerLabel() const { return timer.Get(); }

private:
    void WaitForEvent(bool waits);
    void LookForEvent();

    Ref<Label> timer;
    Ref<Norvex::IEventModel> eventModel;
    Norvex::BusHandlers handlers;
};

// Also gives its quest to those of its parts that show one.
class BaseQuestBadge : public BaseEventBadge, public Norvex::IComponentBinderOf<IBaseQuestModel *> {
public:
    void BindComponents() override;

    static void Describe(TypeDescription<BaseQuestBadge> type);

protected:
    void Initialize() override;
    // None where the event is no quest.
    IBaseQuestModel *QuestModel() const { return dynamic_cast<IBaseQuestModel *>(EventModel()); }
};

class BaseAchievementBadge : public AbstractModelBadge {
public:
    Norvex::IComponentHolder *Model() const override { return AchievementModel(); }

    static void Describe(TypeDescription<BaseAchievementBadge> type);

protected:
    void OnStart() override;
    // That of now: all are made anew when the whole state of the player is replaced.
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
