/*
 * Turns the authored data of a reminder into what is sent: it picks the text keys for the
 * platform, translates them and copies the extra data into the message. It also works out the age
 * of the install, on which SinceInstallNotification bases both its check and its due time. The
 * Describe methods name the fields and base class of each type, and the types that can be
 * instantiated are registered at the end.
 */
#include "Game/Notifications/BaseNotification.h"

#include "Engine/Services/Services.h"
#include "Engine/State/IUserStateService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using Norvex::Services;

BaseNotification::~BaseNotification() = default;

// Returns a translation key, not text to show. The reference points into this reminder and must
// not outlive it.
const std::string &BaseNotification::GetBaseTitle() const { return Platform::IsAndroid ? android.title : ios.title; }
const std::string &BaseNotification::GetBaseMessage() const {
    return Platform::IsAndroid ? android.message : ios.message;
}

// Translates anew on each call, so nothing has to be refreshed here if the translations change.
std::string BaseNotification::Title() const { return Services::Translation()->Translate(GetBaseTitle()); }
std::string BaseNotification::Message() const { return Services::Translation()->Translate(GetBaseMessage()); }

// Leaves the message untouched if there is nothing to add. Otherwise a dictionary is created only
// if the message has none, which keeps entries that were put there before.
void BaseNotification::PopulateUserInfo(Kelvane::NotificationsSdk::NotificationWrapper &notification) const {
    if (userInfo.empty())
        return;
    if (!notification.UserInfo)
        notification.UserInfo = Dictionary();
    for (const auto &[key, value] : userInfo)
        notification.UserInfo.Set(key, value);
}

// CanQueue and GetInitialQueueTime both subtract this from the delay's point of view. With a delay
// of 86400 and an install 3600 seconds ago, 3600 < 86400 allows queuing, and the reminder is due
// in 82800 seconds. Once the age reaches the delay, it is no longer queued.
int64_t SinceInstallNotification::SecondsSinceInstall() {
    return Norvex::DateTimeUtil::GetUnixTime() -
           Norvex::ServiceRef<Norvex::IUserStateService>()->Sessions().InstallDate();
}

// --- Descriptions ---

void BaseNotification::IOSMessage::Describe(TypeDescription<IOSMessage> type) {
    type.Fields<&IOSMessage::title, &IOSMessage::message>();
}
void BaseNotification::AndroidMessage::Describe(TypeDescription<AndroidMessage> type) {
    using Self = AndroidMessage;
    type.Fields<&Self::title, &Self::message, &Self::channelID, &Self::imageURL>();
}
void BaseNotification::Describe(TypeDescription<BaseNotification> type) {
    using Self = BaseNotification;
    type.Base<DataAsset>().Abstract().Fields<&Self::id, &Self::ios, &Self::android, &Self::userInfo>();
}
void DelayedNotification::Describe(TypeDescription<DelayedNotification> type) {
    type.Base<BaseNotification>().Fields<&DelayedNotification::secondsToDelay>();
}
// Has no fields of its own; a subclass supplies SecondsUntilCapReached, so the type stays abstract
// and is not registered below.
void RefillNotification::Describe(TypeDescription<RefillNotification> type) {
    type.Base<BaseNotification>().Abstract();
}
void SinceInstallNotification::Describe(TypeDescription<SinceInstallNotification> type) {
    type.Base<BaseNotification>().Fields<&SinceInstallNotification::secondsToDelay>();
}
void NotificationList::Describe(TypeDescription<NotificationList> type) {
    type.Base<DataAsset>().Fields<&NotificationList::notifications>();
}
DESCRIBED_TYPE(DelayedNotification, "Tarrowby.DelayedNotification")
DESCRIBED_TYPE(SinceInstallNotification, "Tarrowby.SinceInstallNotification")
DESCRIBED_TYPE(NotificationList, "Tarrowby.NotificationList")

}
