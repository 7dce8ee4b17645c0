#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/crm/v3/AssetManagers.h"
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"
#include "GameServices/crm/v3/PersistablePendingPurchase.h"
#include "GameServices/crm/v3/actions/BundleActions.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/mtx/ItemHandler.h"
#include "GameServices/mtx/StorekitHandler.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"

// Tests the newer campaigns, from the service's answer until the client reports their end.
namespace gs::crm::v3 {

namespace {

using actions::ActionLifecycleState;
using actions::CustomerRelationshipAction;
using actions::CustomerRelationshipActions;
using actions::MapBadgeAction;
using testing::ElementsAre;
using testing::IsEmpty;

// A list of what campaigns have done: analytics events sent, items given, purchases begun.
struct Told {
    static std::vector<std::string> &Now() {
        static std::vector<std::string> told;
        return told;
    }
    // Empties the list while handing it over, so a later call returns just what has happened
    // since. The second call in the sale test must hold the completion alone.
    static std::vector<std::string> Take() { return std::exchange(Now(), {}); }
};

class TestAnalytics final : public analytics::Analytics {
public:
    // Other events are dropped, because the tests compare the whole list and would fail on
    // unrelated ones. An event without a state gets a dash, as in "CRM_ACTION_START gift -".
    void TrackEvent(std::string_view id, const Dictionary &values, bool) override {
        if (id.starts_with("CRM_ACTION"))
            Told::Now().push_back(Format("{0} {1} {2}", id, values["actionId"].AsText(),
                                         values.Has("state") ? values["state"].AsText() : "-"));
    }
    void TrackMTX(const analytics::MTXTrackingData &, Callback) override {}
    void Flush() override {}
    void PushGlobalParameter(std::string_view, const Value &) override {}
    void PushGlobalParameter(const Dictionary &) override {}
    void EmptyGlobalParameters() override {}
    void NotifyAdStarted() override {}
    void NotifyAdCompleted() override {}

    static void Describe(TypeDescription<TestAnalytics> type) { type.Constructor<>(); }
};
DESCRIBED_TYPE(TestAnalytics, "Tests.CampaignAnalytics")

class TestItems final : public mtx::ItemHandler {
public:
    bool IsValid(std::string_view itemId, const Dictionary &) override { return itemId != "Unknown"; }
    void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &) override {
        Told::Now().push_back(Format("{0} {1} {2}", isGift ? "given" : "sold", amount, itemId));
    }
    bool HasGivenGift(std::string_view id) override { return id == saved; }
    void ForgetGift(std::string_view) override { saved.clear(); }

    // The id of a gift that the game gave before it was last closed; empty for none.
    static inline std::string saved;

    static void Describe(TypeDescription<TestItems> type) { type.Constructor<>(); }
};
DESCRIBED_TYPE(TestItems, "Tests.CampaignItems")

// A store that is slow to start. Its purchases end when the test says so.
class TestStore final : public mtx::StorekitHandler {
public:
    bool IsReady() override { return isReady; }
    bool IsValid(std::string_view sku) override { return sku == "coins"; }
    OptionalText GetPrice(std::string_view) override { return "$1"; }
    // Only notes the request. The purchase stays pending until a test completes it, which leaves
    // room for a restart or a cancel in between.
    void StartPurchase(const std::shared_ptr<PendingPurchase> &purchase) override {
        Told::Now().push_back("asked for " + purchase->Sku());
    }
    // The flag is set before the event is raised, so that a listener which asks IsReady at once
    // gets true.
    void Initialize() {
        isReady = true;
        RaiseInitialized();
    }

    static void Describe(TypeDescription<TestStore> type) { type.Constructor<>(); }

private:
    bool isReady = false;
};
DESCRIBED_TYPE(TestStore, "Tests.CampaignStore")

// The campaigns of these tests, by the triggers that bring them.
constexpr std::pair<const char *, const char *> seed[] = {
    {"gift", R"({"triggers": ["gift"], "limit": 1, "action": {"type": "gift", "data": {"bundle": {"Coins": 50}},
        "popup": {"p": {"w": 100, "h": 100, "refRes": {"w": 100, "h": 100}}, "assets": [
            {"id": "go", "type": "btn", "onClick": [{"action": "gift"}],
             "p": {"x": 0, "y": 0, "w": 9, "h": 9, "url": "{server}/campaigns/dot.svg"}}]}}})"},
    {"a-broken", R"({"triggers": ["mixed"], "order": 1, "action": {"type": "custom", "popup": {}}})"},
    {"b-new-kind", R"({"triggers": ["mixed"], "order": 2, "action": {"type": "hologram"}})"},
    {"c-unknown-item", R"({"triggers": ["mixed"], "order": 3,
        "action": {"type": "gift", "data": {"bundle": {"Unknown": 1}}}})"},
    {"d-plain", R"({"triggers": ["mixed", "plain"], "order": 4, "action": {"type": "custom"}})"},
    {"sale", R"({"triggers": ["sale"], "limit": 1,
        "action": {"type": "sale", "data": {"sku": "coins", "bundle": {"Coins": 500}},
        "popup": {"p": {"w": 100, "h": 100, "refRes": {"w": 100, "h": 100}}, "assets": [
            {"id": "go", "type": "btn", "onClick": [{"action": "purchase"}],
             "p": {"x": 0, "y": 0, "w": 9, "h": 9, "url": "{server}/campaigns/dot.svg"}}]}}})"},
    {"badge", R"({"triggers": ["badge"], "limit": 1, "action": {"type": "mapBadge",
        "popup": {"p": {"w": 100, "h": 100, "refRes": {"w": 100, "h": 100}}, "assets": [
            {"id": "badge", "type": "btn", "onClick": [{"action": "open"}, {"action": "open"}],
             "p": {"x": 0, "y": 0, "w": 9, "h": 9, "url": "{server}/campaigns/dot.svg"}}]},
        "linkedAction": {"type": "custom"}}})"},
    {"dot", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><rect width="8" height="8"/></svg>)"},
};

// Runs for each test, as the fixture's constructor calls it. The process id in the folder's name
// keeps test processes that run side by side from overwriting each other's files.
std::filesystem::path WriteSeed() {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("Campaigns" + ToText(getpid()));
    std::filesystem::create_directories(folder / "campaigns");
    std::filesystem::create_directories(folder / "pages" / "campaigns");
    // The first character decides: dot starts with '<' and becomes a page, which the popups load
    // from {server}/campaigns/dot.svg. The others become campaigns/gift.json and so on, and the
    // file's name serves as the action's id, since the content holds none.
    for (const auto &[name, content] : seed)
        WriteFile(
            folder / (content[0] == '<' ? Format("pages/campaigns/{0}.svg", name) : Format("campaigns/{0}.json", name)),
            content);
    return folder;
}

class CampaignTest : public GSClientTest {
protected:
    CampaignTest() : GSClientTest(WriteSeed()) {
        Use("gs.crm.CustomerRelationshipManager", "gs.crm.v3.CustomerRelationshipManagerV3");
        Use("gs.crm.v3.AssetManager", "gs.crm.v3.MemoryAssetManager");
        Use("gs.analytics.Analytics", "Tests.CampaignAnalytics");
        Use("gs.mtx.ItemHandler", "Tests.CampaignItems");
        Use("gs.mtx.StorekitHandler", "Tests.CampaignStore");
        descriptor.Set("crm", Tree("{userId: 'me'}"));
        // The list is static and outlives a test, so what the previous one left is thrown away.
        Told::Take();
    }

    // Waits at most 50 times 0.1 seconds, which is 5. A failed ASSERT leaves this function but not
    // the test that called it.
    void Begin() {
        ASSERT_TRUE(Start());
        for (int i = 0; i < 50 && !Campaigns().IsInitialized(); ++i)
            Wait(0.1);
        ASSERT_TRUE(Campaigns().IsInitialized());
    }
    CustomerRelationshipManagerV3 &Campaigns() {
        return dynamic_cast<CustomerRelationshipManagerV3 &>(Service<CustomerRelationshipManager>());
    }
    // Asks for the trigger's actions. Stores them in `answer`, or the error's code in `error`.
    void Check(const std::string &trigger, double seconds = 1) {
        // Cleared first, so that a check without an answer leaves both empty instead of showing
        // the previous result. The sale test relies on this while the store isn't ready.
        answer.reset();
        error.reset();
        Campaigns().CheckForActions(
            trigger, [this](const CustomerRelationshipActions &actions) { answer = actions; },
            [this](const APIError &given) { error = given.Code(); });
        Wait(seconds);
    }
    // Throws std::bad_optional_access if no answer has come, so an empty list means that there was
    // an answer and it offered nothing.
    std::vector<std::string> Ids() const {
        std::vector<std::string> ids;
        for (const auto &action : answer.value())
            ids.push_back(action->ActionId());
        return ids;
    }
    // The asset of type btn with the id go is found as btn-go. It has to be in the scene already,
    // so the tests wait between Start and the tap.
    static void Tap(std::string_view button) {
        SceneObject *object = SceneObject::Find(button);
        ASSERT_TRUE(object) << button;
        object->GetComponent<Button>()->Click();
    }
    size_t Reports(std::string_view word) { return backend.Requests(word).size(); }

    std::optional<CustomerRelationshipActions> answer;
    std::optional<int32_t> error;
};

TEST_F(CampaignTest, GiftIsGivenOnceAndReported) {
    Begin();
    Check("gift");
    ASSERT_THAT(Ids(), ElementsAre("gift"));
    const auto gift = answer->front();
    gift->Start();
    Wait(0.5);
    Tap("btn-go");
    // The second tap comes while the completion is still being reported. It must not give the
    // bundle again, so the list below holds "given 50 Coins" once.
    Tap("btn-go");
    EXPECT_EQ(gift->State(), ActionLifecycleState::Started) << "Until the report has been answered";
    Wait(0.5);
    EXPECT_EQ(gift->State(), ActionLifecycleState::Completed);
    EXPECT_THAT(Told::Take(),
                ElementsAre("CRM_ACTION_START gift -", "given 50 Coins", "CRM_ACTION_COMPLETE gift Completed"));

    Check("gift");
    EXPECT_THAT(Ids(), IsEmpty()) << "The service has counted it";
}

TEST_F(CampaignTest, GiftThatTheGameCouldNotReportBeforeItsEndIsNotOfferedAgain) {
    // Set before the client starts, as if the game had been closed between giving the gift and
    // reporting it. The check must then send the missing completion, forget the id and leave the
    // gift out.
    TestItems::saved = "gift";
    Begin();
    Check("gift");
    EXPECT_THAT(Ids(), IsEmpty());
    EXPECT_EQ(Reports("/complete"), 1u);
    EXPECT_EQ(TestItems::saved, "");
}

// The trigger brings four campaigns: one with an empty popup, one of an unknown type, one with an
// item that TestItems refuses, and a plain one. Their order puts the good one last, so a bad entry
// must not end the reading of the list.
TEST_F(CampaignTest, WhatCannotRunIsLeftOut) {
    Begin();
    RecordedLog log;
    Check("mixed");
    EXPECT_THAT(Ids(), ElementsAre("d-plain"));
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("malformed")));
}

TEST_F(CampaignTest, FailuresAreAnsweredAndTriedAgain) {
    // After two failures the client must try again by itself. Start is called directly, because
    // Begin would wait for the initialization and the early check would no longer fail.
    backend.AddFault("/init", StandIns::Fault::Status(500), 2);
    ASSERT_TRUE(Start());
    Check("plain", 0);
    EXPECT_EQ(error, CustomerRelationshipManagerV3::ERROR_CODE_NOT_INITIALIZED);
    Wait(8);
    backend.AddFault("/check", StandIns::Fault::Status(500));
    Check("plain");
    EXPECT_EQ(error, 500);

    // A new user means initializing again, and checks are refused until that is done. The refused
    // one is not sent, hence the single request for somebody-else at the end.
    Campaigns().SetUserId("somebody-else");
    Check("plain", 0);
    EXPECT_EQ(error, CustomerRelationshipManagerV3::ERROR_CODE_REINITIALIZING);
    Wait(1);
    Check("plain");
    EXPECT_THAT(Ids(), ElementsAre("d-plain"));
    EXPECT_EQ(backend.Requests("/devices/somebody-else/triggers/").size(), 1u);
}

// A report that is never accepted must not hold up the game.
TEST_F(CampaignTest, ReportsWaitForTheServiceButNobodyForThem) {
    Begin();
    Check("plain");
    const auto next = answer->front();
    Check("gift");
    // One refusal is enough: it hits the start, and the completion waits behind it to keep the
    // order.
    backend.AddFault("/events/", StandIns::Fault::Status(503), 1);
    const auto action = answer->front();
    action->Start();
    action->Complete();
    Wait(1);
    EXPECT_EQ(action->State(), ActionLifecycleState::Completed);
    EXPECT_EQ(Reports("/complete"), 0u);
    // The service has not heard of the completion and would still offer the gift, so the client
    // has to leave it out itself.
    Check("gift");
    EXPECT_THAT(Ids(), IsEmpty()) << "It would be given again";
    next->Start();
    next->Complete();
    Wait(0.1);
    EXPECT_EQ(next->State(), ActionLifecycleState::Completed) << "The next attempt is seconds away";

    ASSERT_TRUE(Restart());
    Wait(3);
    // The gift's refused start, the same start sent again, and the start of the plain action.
    EXPECT_EQ(Reports("/start"), 3u);
    EXPECT_EQ(Reports("/complete"), 2u) << "They have outlived the restart";
}

TEST_F(CampaignTest, SaleWaitsForTheStoreAndItsPurchaseOutlivesARestart) {
    Begin();
    Check("sale", 2);
    EXPECT_FALSE(answer) << "The store has not started";
    // The check was held back, not refused. The store's event releases it, and the answer comes
    // without asking again.
    dynamic_cast<TestStore &>(Service<mtx::StorekitHandler>()).Initialize();
    Wait(1);
    ASSERT_THAT(Ids(), ElementsAre("sale"));
    answer->front()->Start();
    Wait(0.5);
    Tap("btn-go");
    EXPECT_THAT(Told::Take(), ElementsAre("CRM_ACTION_START sale -", "asked for coins"));
    ASSERT_EQ(Campaigns().PendingPurchases().size(), 1u);
    const int64_t started = Campaigns().PendingPurchases().begin()->second->PurchaseStartTs();
    answer.reset();

    ASSERT_TRUE(Restart());
    Wait(3);
    ASSERT_EQ(Campaigns().PendingPurchases().size(), 1u);
    const std::shared_ptr<PendingPurchase> restored = Campaigns().PendingPurchases().begin()->second;
    EXPECT_EQ(Convert<int32_t>(restored->Items()["Coins"].AsDictionary()["amount"]), 500);
    // Deferring leaves the purchase pending. Completing it is what removes and reports it.
    restored->Defer();
    EXPECT_EQ(Campaigns().PendingPurchases().size(), 1u);
    restored->Complete();
    Wait(1);
    EXPECT_THAT(Campaigns().PendingPurchases(), IsEmpty());
    EXPECT_THAT(Told::Take(), ElementsAre("CRM_ACTION_COMPLETE sale Completed"));
    // The report carries the time at which the purchase began, not that of its completion after
    // the restart.
    EXPECT_EQ(Convert<int64_t>(backend.Bodies("/complete").back()["ts"]), started);
}

TEST_F(CampaignTest, ASaleThatWasClosedBeforeItsPaymentIsReportedAllTheSame) {
    Begin();
    dynamic_cast<TestStore &>(Service<mtx::StorekitHandler>()).Initialize();
    Check("sale");
    answer->front()->Start();
    Wait(0.5);
    Tap("btn-go");
    answer->front()->Cancel();
    // The answer to this check still offers the sale.
    Check("sale", 0);
    // Completes while the check's answer is on its way. That answer doesn't know of the completion
    // yet, so the client has to filter it on arrival. The cancel above has not taken the purchase
    // off the pending ones.
    Campaigns().PendingPurchases().begin()->second->Complete();
    Wait(2);
    EXPECT_EQ(Reports("/complete"), 1u);
    EXPECT_THAT(Ids(), IsEmpty()) << "It would be sold again";
}

TEST_F(CampaignTest, BadgeLeadsToItsActionAndEndsWithIt) {
    Begin();
    Check("badge");
    const auto badge = std::dynamic_pointer_cast<MapBadgeAction>(answer.value().at(0));
    int started = 0;
    badge->OnLinkedActionStarted.Add([&] { ++started; });
    badge->Start();
    Wait(0.5);
    Tap("btn-badge");
    Wait(0.5);
    EXPECT_EQ(started, 1) << "Though its button names two actions";
    EXPECT_EQ(badge->LinkedAction()->State(), ActionLifecycleState::Started);
    // The limit of 1 counts completions, so the badge is still offered while its linked action is
    // merely running.
    Check("badge");
    EXPECT_THAT(Ids(), ElementsAre("badge")) << "A tap alone does not use it up";

    badge->LinkedAction()->Complete();
    Wait(1);
    EXPECT_EQ(badge->State(), ActionLifecycleState::Completed);
    Check("badge");
    EXPECT_THAT(Ids(), IsEmpty());
}

TEST_F(CampaignTest, ABadgeThatWentBeforeItsTapWasAnsweredLeadsNowhere) {
    Begin();
    Check("badge");
    const auto badge = std::dynamic_pointer_cast<MapBadgeAction>(answer.value().at(0));
    badge->Start();
    Wait(0.5);
    Tap("btn-badge");
    // There is no wait between tap and cancel, so the opening is still under way. When it
    // finishes, it must find the badge cancelled and leave the linked action Ready.
    badge->Cancel();
    Wait(0.5);
    EXPECT_EQ(badge->State(), ActionLifecycleState::Cancelled);
    EXPECT_EQ(badge->LinkedAction()->State(), ActionLifecycleState::Ready);
}

// The names come from the server, so they can't be trusted.
TEST(CampaignAssetsTest, NoNameLeadsOutOfTheDownloads) {
    // Records the manifest and puts a folder before any path without looking at it. Whether a name
    // may leave that folder is thus decided by the asset manager alone.
    struct Downloads : dlc::DLC {
        void Start(const OptionalText &, const Dictionary &manifest, int32_t, bool) override { started = manifest; }
        OptionalText ResolvePath(const std::string &pathname, bool) override { return "/downloads/" + pathname; }
        Listing GetDirectoryListing(const std::string &) override { return {}; }
        void SetFileDownloadPriority(const std::string &, int32_t, const std::string &) override {}
        void FetchManifest(const std::string &) override {}
        Dictionary started = nullptr;
    } downloads;
    DLCAssetManager assets(downloads);
    assets.LoadAssets({"http://a/b.png"});
    EXPECT_EQ(downloads.started["dlc"].AsDictionary()["files"].AsList()[0].AsDictionary()["name"],
              Value("http://a/b.png"));
    EXPECT_EQ(assets.resolvePath("http://a/my%20b.png"), "file:///downloads/http:/a/my b.png");
    // Decodes to ../../secret, which would climb out of /downloads, so the name has to be judged
    // after the decoding and not before.
    EXPECT_EQ(assets.resolvePath("..%2F..%2Fsecret"), std::nullopt);
}

}

}
