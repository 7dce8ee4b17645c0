#include "Game/GameFixture.h"

#include "Game/Notifications/INotificationService.h"
#include "Game/Notifications/INotificationSettings.h"
#include "Game/Notifications/Kinds/BaseLocalNotification.h"
#include "Game/Notifications/NotificationsConfig.h"
#include "Game/Notifications/Schedulers.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "StandIns/Phone/NotificationShade.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;
using StandIns::NotificationShade;
using StandIns::PhoneSheet;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class NotificationServiceTest : public GameTest {
protected:
    // Without this, an empty sheet could simply mean that the phone does not ask. It has to be set
    // before Register.
    NotificationServiceTest() { NotificationShade::Current().asksOwner = true; }

    // The sheet can be answered only after these steps, so callers choose "Allow" after this
    // returns and then step again for the token.
    void Register() {
        service->Register(true);
        Step(5);
    }
    // The new value is announced separately through NotifyListeners, and the steps let the service
    // act on it before anything is checked.
    void Switch(bool isOn) {
        const ServiceRef<INotificationSettings> settings;
        settings->SetEnabled(isOn);
        settings->NotifyListeners();
        Step(5);
    }
    // No step runs between the two calls, so callers step afterwards if the return has to take
    // effect.
    static void LeaveAndReturn() {
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
    }
    // An empty identifier counts as no token, which is also what switching off must leave behind.
    static bool HasToken() { return !Services::Client()->GetIdentifier<std::string>("deviceToken").empty(); }

    ServiceRef<INotificationService> service;
};

}

TEST_F(NotificationServiceTest, ThePlayersSwitchTakesBackAllThatWasToCome) {
    Register();
    EXPECT_TRUE(PhoneSheet::Choose("Allow"));
    Step(5);
    EXPECT_TRUE(HasToken());
    // A positive result means the notification was queued; a refused one gives -1, as below when
    // the switch is off.
    EXPECT_GT(service->Send("soon", "", DateTime::Now().AddHours(1)), 0);
    EXPECT_EQ(NotificationShade::Pending().size(), 1u);

    Switch(false);
    EXPECT_THAT(NotificationShade::Pending(), IsEmpty());
    EXPECT_FALSE(HasToken());
    EXPECT_EQ(service->Send("soon", "", DateTime::Now().AddHours(1)), -1);
    Switch(true);
    EXPECT_TRUE(HasToken());
    EXPECT_THAT(PhoneSheet::Shown(), IsEmpty()) << "He has allowed it before";
}

TEST_F(NotificationServiceTest, AChildIsNeverAsked) {
    // The age must be known before registering, since that is when the question would come up.
    Kelvane::ComplianceSdk::ComplianceService::Service()->SetAge(8);
    Register();
    EXPECT_THAT(PhoneSheet::Shown(), IsEmpty());
}

TEST_F(NotificationServiceTest, TheGameHearsOnceWhatHasOpenedIt) {
    Register();
    EXPECT_TRUE(PhoneSheet::Choose("Allow"));
    Step(5);
    // Holds one entry per event, namely how many notifications opened the game. A single 1
    // therefore shows both that one event came and that it carried one notification.
    std::vector<size_t> heard;
    Services::Event()->AddEventHandler<Norvex::LaunchedFromNotificationEvent>(
        [&](const Norvex::LaunchedFromNotificationEvent &event) {
            heard.push_back(event.openingNotifications.size());
        });
    EXPECT_TRUE(NotificationShade::Receive("A present", "", {{"type", "2"}}));
    LeaveAndReturn();
    EXPECT_TRUE(PhoneSheet::Choose("A present"));
    Step(5);
    // A second return without a new tap must not report the same opening again.
    LeaveAndReturn();
    Step(5);
    EXPECT_THAT(heard, ElementsAre(1u));
}

// --- What is queued when the player leaves ---

namespace {

// Filled by Dated::CanQueue in the order of the calls, and cleared before the pause so that it
// shows only what that pause asked about.
std::vector<std::string> asked;

// Uses its asset name as ID and title, so the same word can be followed through the settings, the
// asked list and the notifier's record.
struct Dated final : DataAsset, INotification {
    const std::string &ID() const override { return Name(); }
    bool CanQueue() override {
        asked.push_back(Name());
        return true;
    }
    std::string Title() const override { return Name(); }
    std::string Message() const override { return ""; }
    const std::string &ChannelID() const override { return none; }
    const std::string &ImageURL() const override { return none; }
    std::optional<DateTime> GetEndTime(const DateTime &) override { return end; }
    DateTime GetInitialQueueTime(const DateTime &) override { return date; }

    DateTime date;
    std::optional<DateTime> end;
    // ChannelID and ImageURL return references, so the text has to live as long as the asset.
    const std::string none;
};

struct HeardNotifier final : INotifier {
    void CancelAllLocal() override { heard.emplace_back("cancel"); }
    void Send(const NotificationDatePair &notification) override {
        heard.push_back(notification.data->Title() + ToText(notification.date, " dd HH:mm"));
    }
    // Empties the record as well, so each expectation covers only the calls since the one before.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }
    std::vector<std::string> heard;
};

}

struct NeverDue final : EventNotification {
    bool CanQueue() override { return true; }
    // So large a delay cannot be added to a date, which forces the scheduler onto its error path.
    int64_t Delay() const override { return std::numeric_limits<int64_t>::max(); }
    std::string Title() const override { return "never"; }
    static void Describe(TypeDescription<NeverDue> type) { type.Base<EventNotification>(); }
};
DESCRIBED_TYPE(NeverDue, "Tarrowby.NeverDue")

TEST_F(NotificationServiceTest, RemindersKeepTheirOrderAndTheHoursOfTheDayUpToOneWithoutASoundTime) {
    const auto configure = [](std::string_view start) {
        Services::Config()->Get<NotificationsConfig>()->FromObject(
            Dictionary{{"queueStartTime", start},
                       {"queueEndTime", "21:00:00"},
                       {"localNotifications", List{"night", "past", "morning", "noon", "", "after"}}});
    };
    const auto at = [](std::string name, const DateTime &date) {
        auto notification = CreateAsset<Dated>(std::move(name));
        notification->date = date;
        return notification;
    };
    // Noon is the dividing line: "past" at 11:59 is dropped, while "noon" at exactly 12:00 is
    // still sent.
    clock.SetUtcNow(DateTime(2025, 3, 4, 12, 0));
    const Owned<Dated> dated[] = {
        at("night", DateTime(2025, 3, 4, 22, 15)), at("unlisted", DateTime(2025, 3, 4, 13, 0)),
        at("past", DateTime(2025, 3, 4, 11, 59)),  at("morning", DateTime(2025, 3, 5, 7, 40)),
        at("noon", DateTime(2025, 3, 4, 12, 0)),   at("after", DateTime(2025, 3, 4, 14, 0)),
    };
    const auto never = CreateAsset<NeverDue>();
    DefaultScheduler::Config config;
    for (const Owned<Dated> &each : dated)
        config.Notifications.emplace_back(each.get());
    // Goes in just before "after", so that there is a valid reminder behind the failing one.
    config.Notifications.insert(config.Notifications.end() - 1, Ref<INotification>(never.get()));

    // Declared before the schedulers and so destroyed after them.
    HeardNotifier notifier;
    // Installs the service as the launch does.
    const auto install = [&] {
        // The token lives until the return value is built, so the scheduler is constructed while
        // it still exists.
        Norvex::BlockadeToken launch(nullptr, int(Norvex::BlockadeType::AppInitialized));
        Services::Blockade()->Add(launch);
        return std::make_unique<LocalNotificationsScheduler>(config, notifier);
    };
    configure("09:00:00");
    const auto scheduler = install();
    EXPECT_THAT(notifier.Take(), ElementsAre("cancel"));
    asked.clear();
    Stage::Current().SetPaused(true);
    // The old queue is cancelled first. With hours from 09:00 to 21:00, 22:15 on the 4th moves to
    // 09:00 on the 5th, and 07:40 on the 5th waits until 09:00. The order is that of the list and
    // not of the dates, so "noon" comes last.
    EXPECT_THAT(notifier.Take(), ElementsAre("cancel", "night 05 09:00", "morning 05 09:00", "noon 04 12:00"));
    // "unlisted" is not even asked because the settings do not name it, and "after" is not reached
    // because the failure before it ends the pass.
    EXPECT_THAT(asked, ElementsAre("night", "past", "morning", "noon"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Notification (NeverDue) Delay (9223372036854775807) caused")));
    Stage::Current().SetPaused(false);
    EXPECT_THAT(notifier.Take(), ElementsAre("cancel"));

    // An unreadable start time is reported, yet the scheduler is still built.
    configure("soon");
    const auto lenient = install();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not parse queue start time: soon")));
}

}
