#pragma once

#include "PluginCoreSdk/PluginMessages.h"

#include <memory>
#include <vector>

namespace Kelvane::NotificationsSdk {

// What the native side tells of a notification that was opened.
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
    // {"push": true, "userInfo": "{...}"}. What is no such text throws.
    explicit NotificationInfo(std::string_view json);
    virtual ~NotificationInfo() = default;

    // So that each that is concerned takes it up once.
    bool Seen(std::string_view by) const;
    void MarkAsSeen(std::string_view by);

    // It came from a server.
    const bool Push;
    // May be none.
    const Dictionary UserInfo;

private:
    std::vector<std::string> seenBy;
};
using NotificationInfoPtr = std::shared_ptr<NotificationInfo>;

// One of the other platform's servers.
class ApplePushServiceNotificationInfo final : public NotificationInfo {
public:
    explicit ApplePushServiceNotificationInfo(const Dictionary &userInfo);

    static bool IsPushNotification(const Dictionary &userInfo) {
        return userInfo.Has("tracking") && userInfo.Has("aps");
    }

    // Empty where the notification doesn't name them.
    std::string PushId;
    std::string TypeId;
};

}
