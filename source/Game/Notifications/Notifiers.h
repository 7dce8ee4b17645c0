#pragma once

#include "Game/Notifications/INotification.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// When a reminder is due.
struct NotificationDatePair {
    DateTime date;
    INotification *data = nullptr;
    // When the reminder's subject is over; nullopt for never.
    std::optional<DateTime> end = {};

    bool IsInTime() const { return !end || date <= *end; }
};

// Sends the reminders that the schedulers queue.
class INotifier {
public:
    virtual ~INotifier() = default;
    virtual void CancelAllLocal() = 0;
    virtual void Send(const NotificationDatePair &notification) = 0;
};

// The base class of notifiers that send the reminders through the INotificationService.
class BaseNotifier : public INotifier {
public:
    void CancelAllLocal() override;
};
class AndroidNotifier final : public BaseNotifier {
public:
    void Send(const NotificationDatePair &notification) override;
    static void Describe(TypeDescription<AndroidNotifier> type);
};
class IOSNotifier final : public BaseNotifier {
public:
    void Send(const NotificationDatePair &notification) override;
    static void Describe(TypeDescription<IOSNotifier> type);
};

// Only logs.
class NullNotifier final : public INotifier {
public:
    void CancelAllLocal() override;
    void Send(const NotificationDatePair &notification) override;
    static void Describe(TypeDescription<NullNotifier> type);
};

}
