#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/INotificationsConfig.h"

namespace Tarrowby {

// Which local notifications the game may queue, and at what hours.
class NotificationsConfig final : public Norvex::AbstractConfigRoot, public Norvex::INotificationsConfig {
public:
    int32_t MinutesBetweenLocalNotifications() const override { return minutesBetweenLocalNotifications; }
    std::string QueueStartTime() const override { return queueStartTime; }
    std::string QueueEndTime() const override { return queueEndTime; }
    std::vector<std::string> LocalNotifications() const override { return localNotifications; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<NotificationsConfig> type);

private:
    void ReadNotifications(const Value &ids);

    int32_t minutesBetweenLocalNotifications = 0;
    std::string queueStartTime;
    std::string queueEndTime;
    // The ids of the reminders that may be queued, without duplicates.
    std::vector<std::string> localNotifications;
};

}
