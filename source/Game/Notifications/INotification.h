#pragma once

#include "NotificationsSdk/NotificationWrapper.h"

namespace Tarrowby {

// A reminder that may be queued when the app goes to the background.
class INotification {
public:
    virtual ~INotification() = default;
    virtual const std::string &ID() const = 0;
    // Whether the reminder may be queued. Call it only to queue, as some reminders remember the call.
    virtual bool CanQueue() = 0;
    virtual std::string Title() const = 0;
    virtual std::string Message() const = 0;
    // Both may be empty.
    virtual const std::string &ChannelID() const = 0;
    virtual const std::string &ImageURL() const = 0;
    // When the reminder's subject is over, in local time; nullopt for never. Called before GetInitialQueueTime.
    virtual std::optional<DateTime> GetEndTime(const DateTime & /*now*/) { return std::nullopt; }
    // Returns when the reminder is due. This time and `now` are both local. Call it right after CanQueue has returned
    // true: some reminders only know the time then.
    virtual DateTime GetInitialQueueTime(const DateTime &now) = 0;
};

// Adds data to a message. The game gets them back when the message opens the app.
class IUserInfoSource {
public:
    virtual ~IUserInfoSource() = default;
    virtual void PopulateUserInfo(Kelvane::NotificationsSdk::NotificationWrapper &notification) const = 0;
};

}
