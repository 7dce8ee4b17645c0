#pragma once

#include "Game/Notifications/INotification.h"

#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

// A reminder as designers author it: its texts are keys. It is only queued while the configuration's root
// "notifications" lists its id.
class BaseNotification : public DataAsset, public INotification, public IUserInfoSource {
public:
    ~BaseNotification() override;

    struct IOSMessage {
        static void Describe(TypeDescription<IOSMessage> type);

        std::string title;
        std::string message;
    };
    struct AndroidMessage {
        static void Describe(TypeDescription<AndroidMessage> type);

        std::string title;
        std::string message;
        std::string channelID;
        // The address of a large picture.
        std::string imageURL;
    };
    using UserInfoData = std::map<std::string, std::string>;

    const std::string &ID() const final { return id; }
    std::string Title() const override;
    std::string Message() const override;
    const std::string &ChannelID() const final { return android.channelID; }
    const std::string &ImageURL() const final { return android.imageURL; }
    void PopulateUserInfo(Kelvane::NotificationsSdk::NotificationWrapper &notification) const final;

    static void Describe(TypeDescription<BaseNotification> type);

protected:
    // The keys of the texts.
    const std::string &GetBaseTitle() const;
    const std::string &GetBaseMessage() const;

private:
    std::string id;
    // Used on every platform but Android.
    IOSMessage ios;
    AndroidMessage android;
    UserInfoData userInfo;
};

// Comes secondsToDelay after it was queued.
class DelayedNotification final : public BaseNotification {
public:
    bool CanQueue() override { return true; }
    DateTime GetInitialQueueTime(const DateTime &now) override { return now.AddSeconds(double(secondsToDelay)); }

    static void Describe(TypeDescription<DelayedNotification> type);

private:
    float secondsToDelay = 0;
};

// Comes when something has filled up.
class RefillNotification : public BaseNotification {
public:
    bool CanQueue() override { return SecondsUntilCapReached() > 0; }
    DateTime GetInitialQueueTime(const DateTime &now) override {
        return now + TimeSpan::FromSeconds(SecondsUntilCapReached());
    }

    static void Describe(TypeDescription<RefillNotification> type);

protected:
    virtual int64_t SecondsUntilCapReached() const = 0;
};

// Comes once, secondsToDelay after the install.
class SinceInstallNotification final : public BaseNotification {
public:
    bool CanQueue() override { return SecondsSinceInstall() < secondsToDelay; }
    DateTime GetInitialQueueTime(const DateTime &now) override {
        return now + TimeSpan::FromSeconds(secondsToDelay - SecondsSinceInstall());
    }

    static void Describe(TypeDescription<SinceInstallNotification> type);

private:
    static int64_t SecondsSinceInstall();

    int64_t secondsToDelay = 0;
};

// All reminders of the game, in the order in which they are checked and queued.
class NotificationList final : public DataAsset {
public:
    static void Describe(TypeDescription<NotificationList> type);

    std::vector<Ref<BaseNotification>> notifications;
};

}
