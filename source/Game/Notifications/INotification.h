#pragma once

#include "NotificationsSdk/NotificationWrapper.h"

namespace Tarrowby {

// A reminder that may be queued when the app goes to the background.
class INotification {
public:
    virtual ~INotification() = default;
    virtual const std::string &ID() const = 0;
    // Some remember that they were asked.
    virtual bool CanQueue() = 0;
    virtual std::string Title() const = 0;
    virtual std::string Message() const = 0;
    // Both may be empty.
    virtual const std::string &ChannelID() const = 0;
    virtual const std::string &ImageURL() const = 0;
    // When what it tells of is over, in local time. None: never. Asked before the next one.
    virtual std::optional<DateTime> GetEndTime(const DateTime & /*now*/) { return std::nullopt; }
    // Local, as the given time. Some reminders only know it right after they could be queued.
    virtual DateTime GetInitialQueueTime(const DateTime &now) = 0;
};

// Tells the message what it is to bring back when it opens the app.
class IUserInfoSource {
public:
    virtual ~IUserInfoSource() = default;
    virtual void PopulateUserInfo(Kelvane::NotificationsSdk::NotificationWrapper &notification) const = 0;
};

}
