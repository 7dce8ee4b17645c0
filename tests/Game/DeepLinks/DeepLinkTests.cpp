/*
 * Tests how a notification that opened the game leads to a deep link. A fake notification service
 * supplies the opening notifications, and the manager looks up the link by type number or key,
 * asks whether it is valid, and applies it with a callback for going on. The same fake link stands
 * behind both configured keys and counts how often it is applied.
 */
#include "Game/DeepLinks/DeepLinkManager.h"

#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Notifications/NullNotificationService.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

struct OpenedBy final : NullNotificationService {
    OpeningNotifications GetOpeningNotifications() const override { return opening; }
    OpeningNotifications opening;
};

struct CountingLink final : AbstractDeepLinkObject {
    bool IsValid(const Dictionary &) const override { return isValid; }
    bool TryApplyDeepLink(const Dictionary &, Action callback) override {
        ++count;
        // Kept rather than called, so that the test decides when the player comes back from the
        // link.
        onReturn = std::move(callback);
        return true;
    }
    bool isValid = true;
    int count = 0;
    Action onReturn;
};

struct DeepLinkManagerTest : testing::Test {
    DeepLinkManagerTest() {
        // The members are made before this body runs, so the manager is built while neither
        // service is bound yet.
        Norvex::Services::Container().BindInstance<INotificationService>(notifications);
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
    }
    ~DeepLinkManagerTest() override { Norvex::Services::Container().ResetServicesContainer(); }

    const std::shared_ptr<OpenedBy> notifications = std::make_shared<OpenedBy>();
    const Owned<CountingLink> link = CreateAsset<CountingLink>();
    // Takes the link's bare pointer, so link has to be declared before it.
    DeepLinkManager manager{DeepLinkManager::Config{{{"dailySpecials", 2, link.get()}, {"store", 0, link.get()}}}};
};

}

TEST_F(DeepLinkManagerTest, ANotificationLeadsOnceToWhatItNames) {
    struct Case {
        Value type;
        // Only 2 is followed, as a text that reads as a number. 3 belongs to no entry, and 0 isn't
        // followed although "store" has it. "abc" and null give no number.
        int followed;
    } const cases[] = {{"2", 1}, {"3", 0}, {"0", 0}, {"abc", 0}, {nullptr, 0}};
    for (const Case &each : cases) {
        // A manager remembers that it has checked, so each case starts from a copy of the unused
        // one.
        DeepLinkManager fresh = manager;
        link->count = 0;
        // The first notification has no data at all and must be passed over to reach the second.
        notifications->opening = {
            std::make_shared<Kelvane::NotificationsSdk::NotificationInfo>(false, nullptr),
            std::make_shared<Kelvane::NotificationsSdk::NotificationInfo>(false, Dictionary{{"type", each.type}})};
        int wentOn = 0;
        const Action goOn = [&] { ++wentOn; };
        fresh.CheckDeepLink(goOn);
        EXPECT_EQ(link->count, each.followed);
        // Going on happens at once if no link is followed; otherwise it waits for onReturn. Either
        // way the second check adds one more, which makes 2.
        EXPECT_EQ(wentOn, 1 - each.followed);
        if (each.followed)
            link->onReturn();
        fresh.CheckDeepLink(goOn);
        EXPECT_EQ(link->count, each.followed) << "Not again in this run";
        EXPECT_EQ(wentOn, 2);
    }
}

TEST_F(DeepLinkManagerTest, ALinkWaitsForItsEventUntilTheNextLevel) {
    notifications->opening = {
        std::make_shared<Kelvane::NotificationsSdk::NotificationInfo>(false, Dictionary{{"type", 2}})};
    for (const bool hasPlayed : {false, true}) {
        DeepLinkManager fresh = manager;
        link->count = 0;
        link->isValid = false;
        // The link isn't valid yet, so it is kept for a later check. The callback may be empty.
        fresh.CheckDeepLink({});
        link->isValid = true;
        if (hasPlayed)
            Norvex::Services::Event()->Dispatch<EnteringLevel>();
        // The first of these checks follows the kept link and the second finds it used, so the
        // count is 1. If a level was entered in between, the link has been dropped and the count
        // stays 0.
        for (int time = 0; time < 2; ++time)
            fresh.CheckDeepLink({});
        EXPECT_EQ(link->count, hasPlayed ? 0 : 1);
    }
}

TEST_F(DeepLinkManagerTest, KeysThatLeadNowhereNowAreRefused) {
    EXPECT_TRUE(manager.IsValid("store", nullptr));
    EXPECT_FALSE(manager.IsValid("", nullptr));
    EXPECT_FALSE(manager.IsValid("bingo", nullptr));
    link->isValid = false;
    // The key is known, but its link isn't valid now. The answer is false before the link is
    // applied, by key as well as by number.
    EXPECT_FALSE(manager.TryApplyDeepLink("store", nullptr, {}));
    EXPECT_FALSE(manager.TryApplyDeepLink(2, nullptr, {}));
    EXPECT_EQ(link->count, 0);
}

}
