#pragma once

#include "NotificationsSdk/INotificationsService.h"

namespace Tarrowby {

// The messages that the phone shows while the game is closed, and the player's permission to send them.
class INotificationService {
public:
    using PermissionStatus = Kelvane::NotificationsSdk::NotificationsPermissionStatus;
    using RepeatInterval = Kelvane::NotificationsSdk::RepeatInterval;
    using OpeningNotifications = std::vector<Kelvane::NotificationsSdk::NotificationInfoPtr>;
    // Changes the message before it is sent.
    using Initializer = Kelvane::NotificationsSdk::IClientNotificationService::Initializer;

    virtual ~INotificationService() = default;

    // Raised when the player has been asked for permission, or had given it before. The token may be empty.
    Signal<INotificationService, PermissionStatus, const std::string &> OnRegistered;

    // The token by which servers reach this device; empty if it has none.
    virtual std::string GetPushToken() = 0;
    // These return the id of the message, or -1 if none is sent.
    virtual int32_t Send(const std::string &title, const std::string &message, const DateTime &time,
                         const Initializer &initializer = {}) = 0;
    virtual int32_t Send(RepeatInterval interval, const std::string &title, const std::string &message,
                         const DateTime &time, const Initializer &initializer = {}) = 0;
    // The messages that have opened the app in this run, oldest first.
    virtual OpeningNotifications GetOpeningNotifications() const = 0;
    virtual void Cancel(int32_t id) = 0;
    // Cancels all messages that are still to come.
    virtual void CancelAllLocal() = 0;
    // Removes all messages that are shown now.
    virtual void Clear() = 0;
    // Asks the player for permission, once it is known that he is old enough.
    virtual void Register(bool isFromInitFlow) = 0;
    // Whether the phone's dialog that asks for permission is open. It lies over everything else.
    virtual bool IsAsking() const { return false; }
    // Stops all messages from being shown.
    virtual void Unregister() = 0;
    virtual bool NotificationsAllowed() = 0;

protected:
    void RaiseRegistered(PermissionStatus status, const std::string &token) { OnRegistered.Raise(status, token); }
};

}
