#pragma once

#include "PluginCoreSdk/PluginMessages.h"

#include <memory>
#include <vector>

namespace Kelvane::NotificationsSdk {

// What the native side says about a notification that was opened.
struct NotificationContainer final : PluginCore::PluginMessage {
    static void Describe(TypeDescription<NotificationContainer> type);

    // A JSON object.
    std::string userInfo;
    bool push = false;
};

// A notification that has opened the app.
class NotificationInfo {
public:
    NotificationInfo(bool push, Dictionary userInfo) : Push(push), UserInfo(std::move(userInfo)) {}
    explicit NotificationInfo(const NotificationContainer &container);
    // Reads {"push": true, "userInfo": "{...}"}, and throws if the text is malformed.
    explicit NotificationInfo(std::string_view json);
    virtual ~NotificationInfo() = default;

    // These let each part of the program handle the notification only once. `by` names the part.
    bool Seen(std::string_view by) const;
    void MarkAsSeen(std::string_view by);

    // Whether the notification came from a server.
    const bool Push;
    // May be null.
    const Dictionary UserInfo;

private:
    std::vector<std::string> seenBy;
};
using NotificationInfoPtr = std::shared_ptr<NotificationInfo>;

class ApplePushServiceNotificationInfo final : public NotificationInfo {
public:
    explicit ApplePushServiceNotificationInfo(const Dictionary &userInfo);

    static bool IsPushNotification(const Dictionary &userInfo) {
        return userInfo.Has("tracking") && userInfo.Has("aps");
    }

    // Both are empty if the notification doesn't name them.
    std::string PushId;
    std::string TypeId;
};

}
