/*
 * Stands in for the notification service with methods that do nothing: there is no push token,
 * nothing has opened the app, and notifications are never allowed.
 */
#pragma once

#include "Game/Notifications/INotificationService.h"

namespace Tarrowby {

// For builds without notifications.
class NullNotificationService : public INotificationService {
public:
    std::string GetPushToken() override { return {}; }
    // No message is queued, so there is no real id to return. Passing the -1 to Cancel does no
    // harm, as that ignores its argument.
    int32_t Send(const std::string &, const std::string &, const DateTime &, const Initializer & = {}) override {
        return -1;
    }
    int32_t Send(RepeatInterval, const std::string &, const std::string &, const DateTime &,
                 const Initializer & = {}) override {
        return -1;
    }
    OpeningNotifications GetOpeningNotifications() const override { return {}; }
    void Cancel(int32_t) override {}
    void CancelAllLocal() override {}
    void Clear() override {}
    void Register(bool) override {}
    void Unregister() override {}
    bool NotificationsAllowed() override { return false; }

    static void Describe(TypeDescription<NullNotificationService> type);
};

}
