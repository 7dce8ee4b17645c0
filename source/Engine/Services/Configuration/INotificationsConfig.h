#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Norvex {

// Tells which local notifications may be queued, and between which times of the day ("09:00" or "09:00:00").
class INotificationsConfig {
public:
    virtual ~INotificationsConfig() = default;
    virtual int32_t MinutesBetweenLocalNotifications() const = 0;
    virtual std::string QueueStartTime() const = 0;
    virtual std::string QueueEndTime() const = 0;
    virtual std::vector<std::string> LocalNotifications() const = 0;
};

}
