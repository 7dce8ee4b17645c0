/*
 * Adds a debug tool that lists the reminders of a NotificationList and sends the chosen one
 * through INotifier. The page is only built if the list and the notifier are there, and the same
 * check runs again at each press of the button. The position in the choice is used directly as the
 * index into the list, so both have to keep the same order and length.
 */
#include "Game/Notifications/BaseNotification.h"
#include "Game/Notifications/Notifiers.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Services/Services.h"
#include "Foundation/Time.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Sends any of the reminders in five seconds.
class LocalNotifsWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        if (!IsReady())
            return;
        std::vector<std::string> ids;
        // Unusable entries get a placeholder instead of being skipped, to keep the positions
        // aligned. If the second of three is null, index 2 still means the third.
        for (const Ref<BaseNotification> &reminder : Notifs->notifications)
            ids.push_back(reminder && !reminder->ID().empty() ? reminder->ID() : "Invalid");
        const DebugRow chosen = page.Choice("Notification", ids, {.name = "NotifsUi"});
        page.Button("Trigger", [this, chosen] { OnTriggerButton(chosen.Chosen()); });
    }

    static void Describe(TypeDescription<LocalNotifsWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&LocalNotifsWidget::Notifs>();
    }

private:
    // Tests the list's reference before its contents, as the later test dereferences it. An empty
    // text means that nothing is missing.
    bool IsReady() const {
        const std::string_view missing = !Notifs ? "No NotificationList set in LocalNotifsWidget"
                                         : Notifs->notifications.empty() ? "NotificationList.Items is empty set in "
                                                                           "LocalNotifsWidget"
                                         : !ServiceRef<INotifier>()      ? "No INotifier set in LocalNotifsWidget"
                                                                         : "";
        if (!missing.empty())
            Console::Log(missing);
        return missing.empty();
    }

    void OnTriggerButton(int chosen) const {
        // The cast turns a negative choice into a huge number, so one comparison rejects both ends
        // of the range. A null entry is refused, but one that merely lacks an id can be sent.
        if (!IsReady() || size_t(chosen) >= Notifs->notifications.size() || !Notifs->notifications[size_t(chosen)])
            return;
        // Neither CanQueue nor GetInitialQueueTime is called here, so the reminder's own
        // conditions and delay do not hold it back.
        ServiceRef<INotifier>()->Send({DateTime::Now().AddSeconds(5), Notifs->notifications[size_t(chosen)].Get()});
    }

    Ref<NotificationList> Notifs;
};
DESCRIBED_TYPE(LocalNotifsWidget, "Tarrowby.LocalNotifsWidget")

}
