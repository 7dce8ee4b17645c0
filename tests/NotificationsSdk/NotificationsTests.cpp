/*
 * Runs the Notifications client against a fake device and compares the calls that reach it. The
 * fake manager notes calls as short texts in the global device and answers from fields that a test
 * has set there. So a test fills in the device, calls Start, acts, and compares what TakeCalls
 * returns. Events travel the other way, straight into OnEventReceived or as JSON through the
 * receiver on the scene object. The last tests do without the fake device and check customization,
 * the editor's alerts and the tracking address on their own.
 */
#include "NotificationsSdk/Notifications.h"

#include "CommonSdk/LoggedLines.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/AppIdentifier.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/StageFixture.h"
#include "NotificationsSdk/HostsideNotificationService.h"
#include "NotificationsSdk/NotificationsInjector.h"
#include "StandIns/Backend/TestBackend.h"

namespace Kelvane::NotificationsSdk {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = NotificationsPermissionStatus;

// Takes both calls and does nothing, so no event comes back unless a test feeds it in.
struct SilentNativeContext final : PluginCore::IHostsidePluginContext {
    void open(const std::string &) override {}
    void sendMessage(const std::string &, const std::string &) override {}
    static void Describe(TypeDescription<SilentNativeContext> type) { type.Interface<IHostsidePluginContext>(); }
};
DESCRIBED_TYPE(SilentNativeContext, PluginCore::IHostsidePluginContext::ClassName)

// The state of the device, set by the test, and the calls that it has got.
struct Device {
    std::vector<std::string> calls;
    IHostsideNotificationManager::Notification last;
    // Given by open() and sent back as CallbackId when a test plays a notification that opens the
    // running app.
    int64_t callbackId = 0;
    std::string token;
    // JSON of the notification that opened the app. Reading it through getNotification() empties
    // it, so one opening is handed out once.
    std::string opened;
    std::string active = "[]";
    std::string channels = R"({"channels": []})";
    bool isAllowed = false;
    bool wantsRationale = false;
} device;

struct FakeNotificationManager final : IHostsideNotificationManager {
    void open(std::shared_ptr<PluginCore::IHostsidePluginContext>, int64_t callbackId,
              const std::optional<FirebaseOptions> &) override {
        device.callbackId = callbackId;
    }
    int32_t setNotification(const Notification &notification) override {
        device.calls.push_back("send " + notification.title);
        // Kept here but not for repeating ones, so last still holds the latest single notification
        // after repeats have followed.
        device.last = notification;
        // Differs from the 8 for repeating ones, so the number that Send returns tells which of
        // the two calls was made.
        return 7;
    }
    int32_t setRepeatingNotification(const Notification &notification, int64_t intervalSeconds) override {
        device.calls.push_back("repeat " + notification.title + " " + ToText(intervalSeconds));
        return 8;
    }
    void cancelPendingNotification(int32_t id) override { device.calls.push_back("cancel " + ToText(id)); }
    void clearShowingNotifications() override { device.calls.push_back("clear"); }
    void cancelAllNotifications() override { device.calls.push_back("cancel all"); }
    std::string getNotification() override { return std::exchange(device.opened, ""); }
    std::string getActiveNotificationsIds() override { return device.active; }
    bool notificationsAllowed() override { return device.isAllowed; }
    bool shouldShowRequestNotificationsPermissionRationale() override { return device.wantsRationale; }
    void requestNotificationsPermission() override { device.calls.push_back("ask"); }
    // Leaves no trace, so an empty list of calls doesn't rule out that the client has registered.
    void registerForRemoteNotifications() override {}
    void unregisterForRemoteNotifications() override { device.calls.push_back("unregister"); }
    std::string getDeviceToken() override { return device.token; }
    void setChannelGroup(const std::string &channel) override {
        device.calls.push_back("channel " + std::string(Json::Parse(channel).AsDictionary()["channelId"].AsText()));
    }
    void deleteChannelGroup(const std::string &channelId) override { device.calls.push_back("delete " + channelId); }
    void setDefaultChannelGroup(const std::string &channel) override {
        // Notes the channelName, where setChannelGroup() notes the channelId.
        device.calls.push_back("default " + std::string(Json::Parse(channel).AsDictionary()["channelName"].AsText()));
    }
    std::string getNotificationChannels() override { return device.channels; }
    void clearBadgeCount() override { device.calls.push_back("clear badge"); }
    void setBadgeCount(int32_t) override {}
    static void Describe(TypeDescription<FakeNotificationManager> type) {
        type.Interface<IHostsideNotificationManager>();
    }
};
DESCRIBED_TYPE(FakeNotificationManager, IHostsideNotificationManager::ClassName)

struct HeardTracker final : IAnalyticsTracker {
    void TrackOpeningNotification(const NotificationInfo &) override { ++count; }
    int count = 0;
};

struct NotificationsTest : StageTest {
    // The device is a global and the permission status lies in the preferences, so without this
    // both could carry over from one test to the next. The folder is emptied before it becomes the
    // current one.
    NotificationsTest() {
        const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "Notifications";
        std::filesystem::remove_all(folder);
        Preferences::SetCurrentFolder(folder);
        device = {};
    }
    // Fields of the device that the client reads while it is being made, such as the channels,
    // have to be set before this call.
    Notifications &Start(const std::shared_ptr<NotificationsConfig> &config = nullptr) {
        client = std::make_unique<Notifications>(42, std::nullopt, config, tracker);
        return *client;
    }
    // Plays the device's answer to a permission request. The status goes as a number inside JSON
    // text, and straight to the client instead of through the scene object.
    void Answer(Status status) {
        PluginCore::PluginEvent event;
        event.Event = IHostsideNotificationManager::PermissionRequestFinalized;
        event.Data = Json::Stringify(Dictionary{{"Status", int32_t(status)}});
        client->OnEventReceived(event);
    }
    // Returns the calls noted since the last time and forgets them, so a test can also use it to
    // drop calls that don't matter to it.
    std::vector<std::string> TakeCalls() { return std::exchange(device.calls, {}); }

    const std::shared_ptr<HeardTracker> tracker = std::make_shared<HeardTracker>();
    std::unique_ptr<Notifications> client;
};

TEST_F(NotificationsTest, TheAnswerToARequestDependsOnWhatWasAnsweredBefore) {
    // The rows run in order on one client and build on each other. The first and the third give
    // the same answer with the same flags, yet the first is heard as NotDetermined and the third
    // as BlockedForApp, because a denial with a rationale came in between.
    struct Case {
        Status answer;
        bool isAllowed, wantsRationale;
        Status heard;
    } const cases[] = {{Status::Denied, false, false, Status::NotDetermined},
                       {Status::Denied, false, true, Status::Denied},
                       {Status::Denied, false, false, Status::BlockedForApp},
                       {Status::Allowed, true, false, Status::Allowed}};
    Start();
    EXPECT_EQ(client->GetNotificationsPermissionStatus(), Status::NotDetermined);
    for (const Case &each : cases) {
        std::vector<Status> heard;
        client->RequestNotificationsPermission([&](Status status, const std::string &) { heard.push_back(status); },
                                               true);
        // An answer without data throws and must leave the request waiting, as the proper answer
        // below still has to reach the same callback.
        PluginCore::PluginEvent damaged;
        damaged.Event = IHostsideNotificationManager::PermissionRequestFinalized;
        EXPECT_THROW(client->OnEventReceived(damaged), FormatError);
        EXPECT_THAT(heard, IsEmpty());
        // Set only now, so during the request the device still shows the flags of the row before.
        device.isAllowed = each.isAllowed;
        device.wantsRationale = each.wantsRationale;
        Answer(each.answer);
        // The second answer finds no request waiting, so heard must still hold one entry.
        Answer(each.answer);
        EXPECT_THAT(heard, ElementsAre(each.heard)) << "once";
    }
    device.token = "T";
    // Drops what the requests above have noted, or the check for an empty list would fail on it.
    TakeCalls();
    std::string token;
    client->RegisterForRemoteNotifications([&](const std::string &given) { token = given; });
    EXPECT_EQ(token, "T");
    EXPECT_THAT(TakeCalls(), IsEmpty()) << "Nobody is asked who has answered";
}

TEST_F(NotificationsTest, OnlyWhatLiesAheadIsSentAndNothingWhileSwitchedOff) {
    Start(NotificationsConfigBuilder::Create().AllowEnableDisableInRuntime(true).Build());
    // The check for exactly 60'000 milliseconds below holds only while the test's clock stands
    // still between here and Send.
    const DateTime soon = DateTime::Now().AddMinutes(1);
    EXPECT_EQ(client->Send("early", "", soon), -1) << "The player has not allowed it";
    // Both are changed after Start and the client isn't made anew, so Send has to look at the
    // present state to succeed.
    Preferences::Current().SetInt(Notifications::PermissionStatusKey, 2);
    device.isAllowed = true;
    TakeCalls();

    // The present moment doesn't count as ahead: -1 is returned, and "late" is missing from the
    // calls checked below.
    EXPECT_EQ(client->Send("late", "", DateTime::Now()), -1);
    EXPECT_EQ(client->Send("a", "b", soon,
                           [](NotificationWrapper &notification) {
                               notification.AddAndroidChannelId("c").AddAttachment("large").UserInfo = {{"type", "2"}};
                           }),
              7);
    // The interval reaches the device in seconds: a week is 7 * 86400 = 604800, and a month counts
    // as 30 days, 30 * 86400 = 2592000, whatever the calendar says.
    EXPECT_EQ(client->Send(RepeatInterval::Week, "w", "", soon), 8);
    EXPECT_EQ(client->Send(RepeatInterval::Month, "m", "", soon), 8);
    EXPECT_THAT(TakeCalls(), ElementsAre("send a", "repeat w 604800", "repeat m 2592000"));
    EXPECT_EQ(device.last.millisecondsUntil, 60'000);
    // Four fields joined into one text: the channel "c", the user info, the extra parameters and
    // the customization. A badge count that nobody has set goes out as "-1", and a look that
    // nobody has set as two empty lists.
    EXPECT_EQ(device.last.channelId + device.last.userInfo + device.last.extraParams + device.last.customization,
              R"(c{"type":"2"}{"badgeCount":"-1","largeImage":"large"}{"collapsed":[],"expanded":[]})");

    // Disabling cancels what is pending, and the Send after it returns -1 without reaching the
    // device, so "cancel all" stands alone. After Enable the same Send works again with no new
    // permission.
    client->Disable();
    EXPECT_EQ(client->Send("a", "", soon), -1);
    EXPECT_EQ(client->GetPushToken(), "");
    EXPECT_THAT(TakeCalls(), ElementsAre("cancel all"));
    client->Enable();
    EXPECT_EQ(client->Send("a", "", soon), 7);
}

TEST_F(NotificationsTest, TheDeviceKeepsOnlyTheChannelsThatAreWanted) {
    // Has to be set before Start, since the calls are compared right after it, without a Step.
    device.channels = R"({"channels": [{"channelId": "default-channel"}, {"channelId": "a"}, {"channelId": "c"}]})";
    Start(NotificationsConfigBuilder::Create().AndroidChannels({{.channelId = "a"}, {.channelId = "b"}}).Build());
    // "a" is sent again although the device has it, "b" is new, and "c" is deleted because the
    // configuration doesn't name it. The default channel isn't named there either, but it is set
    // and not deleted.
    EXPECT_THAT(TakeCalls(), ElementsAre("default default-channel", "channel a", "channel b", "delete c"));
}

TEST_F(NotificationsTest, ItsOwnRemindersAreQueuedWithinTheHoursOfTheDay) {
    // Both ends belong to the allowed hours. 6:30 moves up to 7:00 of the same day and 20:00
    // stays, but one second later is too late and moves to 7:00 of the next day.
    struct Case {
        DateTime due, moved;
    } const cases[] = {{DateTime(2024, 1, 5, 6, 30), DateTime(2024, 1, 5, 7, 0)},
                       {DateTime(2024, 1, 5, 12, 0), DateTime(2024, 1, 5, 12, 0)},
                       {DateTime(2024, 1, 5, 20, 0), DateTime(2024, 1, 5, 20, 0)},
                       {DateTime(2024, 1, 5, 20, 0, 1), DateTime(2024, 1, 6, 7, 0)}};
    for (const Case &each : cases)
        EXPECT_EQ(DateTimeHelper::AdjustToHours(each.due, TimeSpan::FromHours(7), TimeSpan::FromHours(20)), each.moved)
            << ToText(each.due);

    // A reminder that is put off until the morning comes at seven, even if the clocks change in the night.
    clock.SetZone(*TimeZone::Find("Europe/Berlin"));
    // These are UTC times, each 22:00 in Berlin, so an hour later is past 20:00 and moves to the
    // next morning. In March seven o'clock is 05:00 UTC, 8 hours away; in October it is 06:00 UTC,
    // 10 hours away. Subtracting local times would give 9 hours for both.
    for (const DateTime &evening : {DateTime(2024, 3, 30, 21, 0), DateTime(2024, 10, 26, 20, 0)}) {
        clock.SetUtcNow(evening);
        const DateTime moved =
            DateTimeHelper::AdjustToHours(DateTime::Now().AddHours(1), TimeSpan::FromHours(7), TimeSpan::FromHours(20));
        // Goes by the time that really passes: the wait is added in UTC and only the result is
        // turned into local time.
        const DateTime comes = clock.UtcNow() + TimeSpan::FromMilliseconds(DateTimeHelper::MsUntil(moved));
        EXPECT_EQ(comes.ToLocal().TimeOfDay(), TimeSpan::FromHours(7)) << ToText(evening);
    }
    clock.SetZone(TimeZone());

    // The delay is given in seconds, so 3 hours become 10800.
    const auto reminder = [](std::string title, int hours) {
        return std::make_shared<DelayedNotification>(std::move(title), "", hours * 3600);
    };
    device.active = "[3]";
    // The window leaves out only the last second of the day, so neither reminder is put off. They
    // are listed with the later one first, to show that they are sent in the order in which they
    // are due.
    Start(NotificationsConfigBuilder::Create()
              .QueueStartTime("00:00:00")
              .QueueEndTime("23:59:59")
              .AutoClearBadgeCount(true)
              .LocalNotifications({reminder("later", 3), reminder("soon", 1)})
              .Build());
    Step();
    // What starting has called is dropped, so the next check sees only what pausing adds.
    TakeCalls();
    Stage::Current().SetPaused(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("send soon", "send later"));
    device.active = "[]";
    // Coming back cancels the queued reminders and clears the badge, and the next pause queues
    // both again. Without the cancelling each pause would add a second set.
    Stage::Current().SetPaused(false);
    Stage::Current().SetPaused(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("cancel all", "clear badge", "send soon", "send later"));
}

TEST_F(NotificationsTest, WhatHasOpenedTheAppIsRecordedAndTracked) {
    // The userInfo is itself JSON text inside the JSON, so it has to be parsed a second time
    // before its type can be read.
    device.opened = R"({"push": true, "userInfo": "{\"type\": \"2\"}"})";
    Start();
    Step();
    ASSERT_EQ(client->GetOpeningNotifications().size(), 1u);
    NotificationInfo &info = *client->GetOpeningNotifications()[0];
    EXPECT_TRUE(info.Push);
    EXPECT_EQ(info.UserInfo["type"], Value("2"));
    // Seen is kept by name: marking it for "shop" leaves "map" unseen.
    info.MarkAsSeen("shop");
    EXPECT_TRUE(info.Seen("shop"));
    EXPECT_FALSE(info.Seen("map"));

    const CommonSdk::LoggedLines lines;
    // Broken JSON, an object without fields, and a push of the wrong type. None of them may add to
    // the list or reach the tracker, so both counts stay at 1.
    for (const std::string_view text : {"{", "{}", R"({"push": 1})"}) {
        device.opened = text;
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
    }
    EXPECT_EQ(client->GetOpeningNotifications().size(), 1u);
    EXPECT_EQ(tracker->count, 1);

    std::vector<std::string> heard;
    client->SubscribeToAndroidNotifications(
        [&](const NotificationInfo &opened) { heard.emplace_back(opened.UserInfo["type"].AsText()); });
    for (const std::string_view userInfo : {R"({"type": "3"})", "damaged"}) {
        // Wrapped twice: the userInfo text goes into an object that becomes the text of Data, next
        // to the CallbackId that the client gave to open(). The damaged userInfo must not reach
        // the subscriber, so only "3" is heard.
        const std::string data = Json::Stringify(Dictionary{{"userInfo", userInfo}});
        SceneObject::Find("GsNotifications")
            ->GetComponent<PluginCore::PluginContextManager>()
            ->OnCallbackReceived(Json::Stringify(Dictionary{{"CallbackId", device.callbackId}, {"Data", data}}));
    }
    EXPECT_THAT(heard, ElementsAre("3"));
}

// Setting a layout again replaces the first, so "wide" remains and "small" is gone. Layout and
// background are entries in the same lists as the added parameters, told apart by type: "0"
// layout, "1" background, "2" text and "3" image.
TEST_F(NotificationsTest, ALookHasOneLayoutAndOneBackground) {
    CustomizationParams look;
    look.SetCollapsedLayout("small");
    look.SetCollapsedLayout("wide");
    look.SetExpandedBackground("sky");
    look.AddCollapsedParam(std::make_shared<CustomParamText>("title", "Hi", "#FFF"));
    look.AddExpandedParam(std::make_shared<CustomParamImage>("cake", "url"));
    // A layout can't come in as an added parameter: it is dropped silently and is missing from the
    // expanded list.
    look.AddExpandedParam(std::make_shared<CustomParamLayout>("refused"));
    EXPECT_EQ(look.Serialize(), R"({"collapsed":[{"type":"0","id":"layout","value":"wide"},)"
                                R"({"type":"2","id":"title","value":"Hi","color":"#FFF"}],)"
                                R"("expanded":[{"type":"1","id":"background","value":"sky"},)"
                                R"({"type":"3","id":"cake","value":"url"}]})");
}

TEST_F(NotificationsTest, TheEditorShowsWhatIsDueAsAlerts) {
    auto &editor = *SceneObject::New("editor")->AddComponent<HostsideNotificationService>();
    const auto notification = [](int seconds) {
        NotificationWrapper made("", "", DateTime::Now().AddSeconds(seconds), NotificationWrapper::NoBadge);
        made.UserInfo = {{"after", ToText(seconds)}};
        return made;
    };
    EXPECT_EQ(editor.SendNotification(notification(1)), 1);
    EXPECT_EQ(editor.SendNotification(notification(2)), 2);
    EXPECT_EQ(editor.SendRepeatingNotification(notification(1), RepeatInterval::Second), 3);
    editor.CancelNotification(1);
    // Numbers start at 1 and three have been given out, so 4 and 0 both lie outside.
    EXPECT_THROW(editor.CancelNotification(4), OutOfRangeError);
    EXPECT_THROW(editor.CancelNotification(0), OutOfRangeError);
    // 32 steps of 100 milliseconds make 3.2 seconds. The first notification was cancelled, so the
    // second shows once and the repeating one twice.
    Step(32, TimeSpan::FromMilliseconds(100));
    ASSERT_EQ(editor.Alerts().size(), 3u) << "One, and the first two of the row";
    // A click takes the alert away and leaves its notification as the current info, a local one
    // and not a push. With all others cancelled, another 3.2 seconds add nothing, so 3 - 1 = 2
    // remain.
    editor.Click(0);
    EXPECT_FALSE(editor.GetNotificationInfo()->Push);
    editor.CancelAllLocalNotifications();
    Step(32, TimeSpan::FromMilliseconds(100));
    EXPECT_EQ(editor.Alerts().size(), 2u);
}

// --- Tracking of opened pushes ---

TEST(PushTracking, TellsTheIdsOfPushAppAndDevice) {
    // A pushid that is text is sent as it is. One that isn't text leaves the bare key without "=",
    // and missing user info gives "<unknown>", percent-encoded as %3Cunknown%3E.
    struct Case {
        Dictionary userInfo;
        std::string query;
    } const cases[] = {{{{"pushid", "p1"}}, "pushid=p1&appid=42&event_cd=OPEN_PUSH&uid"},
                       {{{"pushid", 1}}, "pushid&appid=42&event_cd=OPEN_PUSH&uid"},
                       {nullptr, "pushid=%3Cunknown%3E&appid=42&event_cd=OPEN_PUSH&uid"}};
    const Av1AnalyticsTracker tracker(42);
    for (const Case &each : cases)
        EXPECT_TRUE(tracker.GenerateGet(NotificationInfo(true, each.userInfo))
                        .AbsoluteUri()
                        .find("/save_pushes.php?" + each.query) != std::string::npos)
            << tracker.GenerateGet(NotificationInfo(true, each.userInfo)).AbsoluteUri();
    // The tracking entry is JSON text within the user info. Its type is a number and not text, so
    // TypeId stays empty and the two joined give just "a".
    const ApplePushServiceNotificationInfo apple({{"tracking", R"({"pushid": "a", "type": 3})"}, {"aps", 1}});
    EXPECT_EQ(apple.PushId + apple.TypeId, "a");
    EXPECT_TRUE(ApplePushServiceNotificationInfo::IsPushNotification(apple.UserInfo));
    // Without a tracking entry the push id is empty, which gives the bare key and not "<unknown>".
    EXPECT_NE(tracker.GenerateGet(ApplePushServiceNotificationInfo({{"aps", 1}})).AbsoluteUri().find("?pushid&appid"),
              std::string::npos);
}

}
}
