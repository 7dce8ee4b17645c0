#pragma once

#include "Game/Notifications/BaseNotification.h"
#include "Game/UI/Validators/ValidatorBases.h"

namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

// The base class of the game's own reminders. None can be queued before the app is initialised.
class BaseLocalNotification : public BaseNotification {
public:
    // Overrides have to call the base class's CanQueue first.
    bool CanQueue() override { return initialized; }

    static void Describe(TypeDescription<BaseLocalNotification> type);

protected:
    void OnEnabled() override;
    virtual void Initialize() { initialized = true; }

private:
    bool initialized = false;
};

// Comes delayInSeconds after the player has left.
class DelayNotification : public BaseLocalNotification {
public:
    DateTime GetInitialQueueTime(const DateTime &now) override { return now + TimeSpan::FromSeconds(delayInSeconds); }

    static void Describe(TypeDescription<DelayNotification> type);

protected:
    int64_t delayInSeconds = 0;
};

// A reminder about a live event. Of the events of one class, it takes the first that still runs when the reminder
// comes.
class EventNotification : public BaseLocalNotification {
public:
    bool CanQueue() override;
    std::optional<DateTime> GetEndTime(const DateTime &now) override;
    // Throws if the delay overflows.
    DateTime GetInitialQueueTime(const DateTime &now) override;

    virtual bool CheckConditions(Norvex::IEventModel &eventModel) const;
    // In seconds.
    virtual int64_t Delay() const { return timeInSeconds; }

    static void Describe(TypeDescription<EventNotification> type);

protected:
    int64_t timeInSeconds = 0;
    // The event that CanQueue has chosen. Null again after GetInitialQueueTime.
    Norvex::IEventModel *currentEventModel = nullptr;

private:
    const Type *eventModelType = nullptr;
    // Further conditions for the event, such as that the player has something left to do in it.
    std::vector<Ref<AbstractModelValidator<Norvex::IEventModel>>> validators;
};

// Comes timeInSeconds before the event ends.
class EventBeforeEndNotification : public EventNotification {
public:
    int64_t Delay() const override;

    static void Describe(TypeDescription<EventBeforeEndNotification> type);

protected:
    // The name in the social network; empty for a guest.
    static std::string PlayersFirstName();
};

}
