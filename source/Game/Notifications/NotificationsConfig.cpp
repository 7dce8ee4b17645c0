/*
 * Fills the settings of local notifications from the "notifications" part of the configuration.
 * FromObject reads the plain values itself and leaves the list of ids to ReadNotifications, which
 * drops duplicates. The schedulers later ask this list whether a reminder may be queued.
 */
#include "Game/Notifications/NotificationsConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/OfferingRootHandler.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace Norvex;

void NotificationsConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("minutesBetweenLocalNotifications", minutesBetweenLocalNotifications)
        .Read("queueStartTime", queueStartTime)
        .Read("queueEndTime", queueEndTime)
        .ReadWith("localNotifications", [&](const Value &ids) { ReadNotifications(ids); });
}

// A value that isn't a list leaves the ids as they were.
void NotificationsConfig::ReadNotifications(const Value &ids) {
    if (!ids.IsList())
        return;
    // Without this, ids from an earlier read would stay and be reported as duplicates.
    localNotifications.clear();
    for (const Value &item : ids.AsList()) {
        const auto id = ConfigReader::To<std::string>(item);
        // The first of equal ids keeps its place: a, b, a gives a, b and one logged error.
        if (std::ranges::find(localNotifications, id) == localNotifications.end())
            localNotifications.push_back(id);
        else
            Services::GetLogger<NotificationsConfig>().Error("NotificationsConfig.FromObject duplicate {0} found!", id);
    }
}

void NotificationsConfig::Describe(TypeDescription<NotificationsConfig> type) {
    type.Interface<INotificationsConfig>().Mark(ConfigRootAttribute{"notifications"});
}
using NotificationsConfigHandler = OfferingRootHandler<NotificationsConfig, INotificationsConfig>;
DESCRIBED_TYPE(NotificationsConfig, "Tarrowby.NotificationsConfig")
DESCRIBED_TYPE(NotificationsConfigHandler, "Tarrowby.NotificationsConfigHandler")

}
