/*
 * Hands notifications to the service and mirrors its alerts as a short list of buttons. The
 * service's OnAlertsChanged signal drives the display: each time, Show throws the old buttons away
 * and builds new ones. A click goes back to the service, and the title is then read from the
 * notification's user info.
 */
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "NotificationsSdk/HostsideNotificationService.h"

namespace Tarrowby {

using namespace Kelvane::NotificationsSdk;

// Sends notifications without a phone, and shows those that are due as buttons.
class NotificationsDemo final : public Component {
public:
    void Remind() { service->SendNotification(MakeNotification("Once")); }
    void RemindAgainAndAgain() {
        service->SendRepeatingNotification(MakeNotification("Again and again"), RepeatInterval::Second);
    }
    void CancelAll() { service->CancelAllLocalNotifications(); }

    static void Describe(TypeDescription<NotificationsDemo> type) {
        type.Base<Component>()
            .Fields<&NotificationsDemo::service, &NotificationsDemo::alerts, &NotificationsDemo::alert,
                    &NotificationsDemo::opened>()
            .Methods<&NotificationsDemo::Remind, &NotificationsDemo::RemindAgainAndAgain,
                     &NotificationsDemo::CancelAll>();
    }

private:
    void OnStart() override { service->OnAlertsChanged.Add(Delegate(this, &NotificationsDemo::Show)); }

    // One counter serves both kinds, so titles stay distinct: "Once 1", then "Again and again 2".
    // The title is also put into the user info, where the click handler looks for it.
    NotificationWrapper MakeNotification(const std::string &title) {
        NotificationWrapper notification(title + " " + ToText(++count), "", DateTime::Now().AddSeconds(2),
                                         NotificationWrapper::NoBadge);
        notification.UserInfo = {{"title", notification.Title}};
        return notification;
    }
    void Show() {
        for (Transform *old : alerts->Children())
            Destroy(old->Host());
        // Shows only the newest alerts; there is no room for more.
        const size_t length = service->Alerts().size();
        // Of six alerts it shows those at 2 to 5. The inner minimum keeps the unsigned subtraction
        // from wrapping when there are fewer than four.
        for (size_t i = length - std::min<size_t>(length, 4); i < length; ++i) {
            Button *button = Instantiate(alert, alerts.Get());
            button->GetComponentInChildren<Label>(true)->SetText(service->Alerts()[i].Title);
            // The index is that of the alert in the service's list, not of the button in the row.
            // Click comes before the info is read, as that info should belong to the clicked
            // alert.
            button->Clicked.Add(Action(this, [this, i] {
                service->Click(i);
                opened->SetText(std::string(service->GetNotificationInfo()->UserInfo["title"].AsText()));
            }));
        }
    }

    Ref<HostsideNotificationService> service;
    Ref<Transform> alerts;
    Ref<Button> alert;
    Ref<Label> opened;
    int count = 0;
};
DESCRIBED_TYPE(NotificationsDemo, "Tarrowby.NotificationsDemo")

}
