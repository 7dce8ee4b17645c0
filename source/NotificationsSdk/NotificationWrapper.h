#pragma once

#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <memory>
#include <string>
#include <vector>

namespace Kelvane::NotificationsSdk {

// One part of a notification's custom look.
struct CustomizationParam {
    static constexpr int32_t TYPE_LAYOUT = 0;
    static constexpr int32_t TYPE_BACKGROUND = 1;
    static constexpr int32_t TYPE_TEXT = 2;
    static constexpr int32_t TYPE_IMAGE = 3;

    CustomizationParam(int32_t type, std::string id, std::string value)
        : type(type), id(std::move(id)), value(std::move(value)) {}
    virtual ~CustomizationParam() = default;
    // All values are texts.
    virtual Dictionary GetMap() const;

    const int32_t type;
    const std::string id;
    std::string value;
};

struct CustomParamLayout final : CustomizationParam {
    explicit CustomParamLayout(std::string value) : CustomizationParam(TYPE_LAYOUT, "layout", std::move(value)) {}
};
struct CustomParamBackground final : CustomizationParam {
    explicit CustomParamBackground(std::string value)
        : CustomizationParam(TYPE_BACKGROUND, "background", std::move(value)) {}
};
struct CustomParamText final : CustomizationParam {
    // An empty colour means the usual one.
    CustomParamText(std::string id, std::string value, std::string color = {})
        : CustomizationParam(TYPE_TEXT, std::move(id), std::move(value)), color(std::move(color)) {}
    Dictionary GetMap() const override;

    const std::string color;
};
struct CustomParamImage final : CustomizationParam {
    CustomParamImage(std::string id, std::string url) : CustomizationParam(TYPE_IMAGE, std::move(id), std::move(url)) {}
};

// The custom look of a notification: collapsed in the list, and expanded.
class CustomizationParams {
public:
    using Param = std::shared_ptr<CustomizationParam>;

    // Adds a text or an image. Layouts and backgrounds are refused with a warning.
    void AddCollapsedParam(const Param &param) { AddParam(collapsed, param); }
    void AddExpandedParam(const Param &param) { AddParam(expanded, param); }
    void SetCollapsedLayout(const std::string &layoutName) { Set<CustomParamLayout>(collapsed, layoutName); }
    void SetExpandedLayout(const std::string &layoutName) { Set<CustomParamLayout>(expanded, layoutName); }
    void SetCollapsedBackground(const std::string &backgroundUrl) {
        Set<CustomParamBackground>(collapsed, backgroundUrl);
    }
    void SetExpandedBackground(const std::string &backgroundUrl) {
        Set<CustomParamBackground>(expanded, backgroundUrl);
    }

    // As JSON.
    std::string Serialize() const;

private:
    using List = std::vector<Param>;

    static void AddParam(List &list, const Param &param);
    template <typename T>
    static void Set(List &list, const std::string &value);

    List collapsed;
    List expanded;
};

// A notification that the phone is to show.
class NotificationWrapper {
public:
    static constexpr int32_t NoBadge = -1;

    NotificationWrapper(std::string title, std::string message, const DateTime &notificationTime, int32_t badgeCount)
        : Title(std::move(title)), Message(std::move(message)), NotifTime(notificationTime), BadgeCount(badgeCount) {}
    virtual ~NotificationWrapper() = default;

    // Whether to queue the notification, and for which time. Only called for the configuration's notifications, each
    // time that the app goes to the background.
    virtual bool CanQueue() const { return true; }
    virtual DateTime GetInitialQueueTime(const DateTime &) const { return NotifTime; }

    NotificationWrapper &AddAndroidImage(const std::string &url) { return AddAttachment(url); }
    NotificationWrapper &AddAttachment(const std::string &url) { return With(Attachment, url); }
    NotificationWrapper &AddAndroidChannelId(const std::string &id) { return With(ChannelId, id); }
    NotificationWrapper &AddAndroidLargeIcon(const std::string &url) { return With(LargeIcon, url); }
    NotificationWrapper &SetNotificationTime(const DateTime &time) { return With(NotifTime, time); }

    // The badge and the pictures, as JSON.
    std::string SerializeExtraParams() const;

    std::string Title;
    std::string Message;
    // Texts that the app gets back when the notification opens it. May be null.
    Dictionary UserInfo = nullptr;
    // In local time.
    DateTime NotifTime;
    // Not sent to the phone, unlike Attachment and LargeIcon.
    std::string Image;
    // The address of a large picture.
    std::string Attachment;
    std::string ChannelId;
    int32_t BadgeCount;
    std::string LargeIcon;
    NotificationsSdk::CustomizationParams CustomizationParams;

private:
    template <typename T>
    NotificationWrapper &With(T &member, const T &value) {
        member = value;
        return *this;
    }
};

// A notification that comes a given number of seconds after it was queued.
class DelayedNotification : public NotificationWrapper {
public:
    DelayedNotification(std::string title, std::string message, double secondsToDelay)
        : NotificationWrapper(std::move(title), std::move(message), DateTime::Now().AddSeconds(secondsToDelay),
                              NoBadge),
          secondsToDelay(secondsToDelay) {}

    DateTime GetInitialQueueTime(const DateTime &now) const override { return now.AddSeconds(secondsToDelay); }

private:
    const double secondsToDelay;
};

}
