/*
 * Hands reminders from the schedulers to INotificationService, or only to the log in the case of
 * NullNotifier. The Android and iOS variants send the same title, message and date, and differ in
 * what they add to the SDK's wrapper through an initializer. The service is looked up at each
 * call, not kept.
 */
#include "Game/Notifications/Notifiers.h"

#include "Game/Notifications/INotificationService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Kelvane::NotificationsSdk::NotificationWrapper;
using Norvex::ServiceRef;

void BaseNotifier::CancelAllLocal() { ServiceRef<INotificationService>()->CancelAllLocal(); }

// The notification's data must not be null. The id that the service returns is dropped, so
// reminders sent here can be withdrawn only together, by CancelAllLocal. The lambda refers to the
// notification, which must still exist when the service runs it.
void AndroidNotifier::Send(const NotificationDatePair &notification) {
    const INotification &data = *notification.data;
    ServiceRef<INotificationService>()->Send(data.Title(), data.Message(), notification.date,
                                             [&](NotificationWrapper &wrapper) {
                                                 // An empty channel or image is not passed on, so the
                                                 // wrapper keeps what it had.
                                                 if (!data.ChannelID().empty())
                                                     wrapper.AddAndroidChannelId(data.ChannelID());
                                                 if (!data.ImageURL().empty())
                                                     wrapper.AddAndroidImage(data.ImageURL());
                                                 // Extra data is optional: the cast gives null for a
                                                 // notification that isn't an IUserInfoSource.
                                                 if (const auto *source = dynamic_cast<const IUserInfoSource *>(&data))
                                                     source->PopulateUserInfo(wrapper);
                                             });
}

void IOSNotifier::Send(const NotificationDatePair &notification) {
    const INotification &data = *notification.data;
    // Stays empty for a notification without user info, just like the default argument of the
    // service's Send. Channel and image are left out here.
    INotificationService::Initializer initializer;
    if (const auto *source = dynamic_cast<const IUserInfoSource *>(&data))
        initializer = [source](NotificationWrapper &wrapper) { source->PopulateUserInfo(wrapper); };
    ServiceRef<INotificationService>()->Send(data.Title(), data.Message(), notification.date, initializer);
}

void NullNotifier::CancelAllLocal() {
    Norvex::Services::GetLogger<NullNotifier>().Info("Local Notifications => CancelAllLocal called");
}

void NullNotifier::Send(const NotificationDatePair &notification) {
    Norvex::Services::GetLogger<NullNotifier>().Info(
        "Local Notifications => Send called : title - {0} | message - {1} | date - {2}", notification.data->Title(),
        notification.data->Message(), ToText(notification.date));
}

void AndroidNotifier::Describe(TypeDescription<AndroidNotifier> type) { type.Interface<INotifier>(); }
void IOSNotifier::Describe(TypeDescription<IOSNotifier> type) { type.Interface<INotifier>(); }
void NullNotifier::Describe(TypeDescription<NullNotifier> type) { type.Interface<INotifier>(); }
DESCRIBED_TYPE(AndroidNotifier, "Tarrowby.AndroidNotifier")
DESCRIBED_TYPE(IOSNotifier, "Tarrowby.IOSNotifier")
DESCRIBED_TYPE(NullNotifier, "Tarrowby.NullNotifier")

}
