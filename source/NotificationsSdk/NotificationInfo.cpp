/*
 * Turns the JSON that describes an opened notification into a NotificationInfo, whether it comes
 * as a plug-in message, as plain text or as an Apple push dictionary. The constructors all end in
 * the one that takes the push flag and a dictionary. Afterwards only the seen marks change, which
 * everyone holding the same object shares.
 */
#include "NotificationsSdk/NotificationInfo.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

#include <algorithm>

namespace Kelvane::NotificationsSdk {

// The user data is JSON inside a JSON text, so it needs a parse of its own. If it is missing or
// not a text, the result is null.
static Dictionary ReadUserInfo(const Value *json) {
    return json && json->IsText() ? Json::Parse(json->AsText()).AsDictionary() : nullptr;
}

NotificationInfo::NotificationInfo(const NotificationContainer &container)
    : NotificationInfo(container.push, Json::Parse(container.userInfo).AsDictionary()) {}

NotificationInfo::NotificationInfo(std::string_view json)
    : NotificationInfo(Json::Parse(json).AsDictionary()["push"].Get<bool>(),
                       ReadUserInfo(Json::Parse(json).AsDictionary().Find("userInfo"))) {}

bool NotificationInfo::Seen(std::string_view by) const { return std::ranges::count(seenBy, by) > 0; }

void NotificationInfo::MarkAsSeen(std::string_view by) {
    if (!Seen(by))
        seenBy.emplace_back(by);
}

ApplePushServiceNotificationInfo::ApplePushServiceNotificationInfo(const Dictionary &userInfo)
    : NotificationInfo(true, userInfo) {
    const Value *tracking = userInfo ? userInfo.Find("tracking") : nullptr;
    if (!tracking)
        return;
    // The tracking data may be a dictionary or a JSON text of one. Either way {"pushid": "7",
    // "type": "sale"} gives PushId "7" and TypeId "sale".
    const Dictionary ids = tracking->IsDictionary() ? tracking->AsDictionary()
                                                    : Json::Parse(Convert<std::string>(*tracking)).AsDictionary();
    const auto text = [&](std::string_view key) {
        // A value that is not a text counts as missing, so a pushid of the number 7 leaves PushId
        // empty.
        const Value *found = ids.Find(key);
        return found && found->IsText() ? std::string(found->AsText()) : std::string();
    };
    PushId = text("pushid");
    TypeId = text("type");
}

void NotificationContainer::Describe(TypeDescription<NotificationContainer> type) {
    type.Base<PluginMessage>()
        .Field<&NotificationContainer::userInfo>("userInfo")
        .Field<&NotificationContainer::push>("push");
}

}
