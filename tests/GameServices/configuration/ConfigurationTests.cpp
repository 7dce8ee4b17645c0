/*
 * Checks how the client's configuration tree starts from the shipped one, follows the backend, and
 * can be overlaid, frozen, replaced or left out. The configuration rides on ordinary requests: it
 * adds a command or an acknowledgement to the body and reads trees or deltas from the answer.
 * Exchange makes one such round trip, NextAnswer scripts what comes back, and Shown and the
 * recorded changes reveal the effect. Later tests read the same settings through the newer
 * interface of roots, and the last one tests the view that joins the two.
 */
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/cache/CacheManager.h"
#include "GameServices/configuration/DefaultConfiguration.h"
#include "GameServices/configuration/HardcodedConfiguration.h"
#include "GameServices/configurationv2/ConfigResult.h"
#include "GameServices/configurationv2/ConfigV1Remapper.h"
#include "GameServices/configurationv2/HardcodedConfigurationV2.h"
#include "GameServices/configurationv2/TypedRoots.h"
#include "GameServices/data/Data.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace gs::configuration {
namespace {

using StandIns::Fault;
using StandIns::LiveConfiguration;
using testing::ElementsAre;

// The shipped tree and the backend's have different keys, so the text from Shown tells which of
// them is in use.
struct LiveTree : GSClientTest {
    LiveTree() {
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        descriptor.Set("config0", Tree("{shipped:1}"));
        backend.Steer<LiveConfiguration>()->Change("game", Tree("{lives:5}"));
    }

    // The cast throws if the service is of an unrelated type, which is why the tests with a
    // hardcoded or null configuration don't call this or Shown.
    DefaultConfiguration &Config() { return dynamic_cast<DefaultConfiguration &>(Service<Configuration>()); }
    std::string Shown() { return Json::Stringify(Config().Data()); }
    void Watch() {
        Config().OnChange.Add([this](const Configuration::ChangeArgs &args) {
            // An entry is the number of the type and the changed keys, such as "0:game.lives". In
            // these tests, 0 stands for a delta, 1 for a whole tree and 2 for an overlay.
            changes.push_back(ToText(int(args->Type)) + ":" + Join(",", args->KeysModified));
        });
    }
    // Sends a request, and returns what the configuration has added to it.
    std::string Exchange() {
        Service<connection::Connection>().Post("nop", {}, nullptr);
        Wait(0.1);
        // This is what was sent, not what came back. The answer has been taken in by now, too, so
        // its effect is seen in Shown, or in what the next Exchange returns. The text is "null" if
        // nothing was added.
        return Json::Stringify(data::Data::Opt<Value>(backend.Bodies("/nop").back(), "_.c", nullptr));
    }
    void NextAnswer(std::string_view payload) {
        const Dictionary answer{{"s", true}, {"_", Dictionary{{"c", Tree(payload)}}}};
        backend.AddFault("/nop", Fault::Scripted(StandIns::Answer::OfJson(answer)));
    }
    std::string Polled(int32_t timeout, double seconds) {
        std::string messages;
        // Messages are joined, so a callback that comes twice, or not at all, also fails the
        // comparison.
        Config().Poll([&](const ClientPollConfigResult &result) { messages += result.Message; }, timeout);
        Wait(seconds);
        return messages;
    }

    std::vector<std::string> changes;
};

TEST_F(LiveTree, FollowsTheBackendAndOutlivesIt) {
    backend.Steer<LiveConfiguration>()->SetLabels(List{"groupA", nullptr, 7});
    ASSERT_TRUE(Start());
    Watch();
    EXPECT_EQ(Shown(), R"({"shipped":1})");
    EXPECT_FALSE(Config().ConfigSourceReady());

    EXPECT_EQ(Exchange(), R"({"cmd":"bsp"})");
    // The null among the labels is dropped, and the number 7 becomes text.
    EXPECT_THAT(Config().Labels(), ElementsAre("groupA", "7"));
    EXPECT_TRUE(Config().ConfigSourceReady() && !Config().ConfigSourceBridgeEnabled());
    // Changing the data that a reader gets doesn't change the tree to which deltas are applied.
    Config().Data().Set("scribble", 1);
    backend.Steer<LiveConfiguration>()->Change("game.lives", 6);
    // Taken before the exchange, because the request acknowledges the version held until then, and
    // the answer to it brings the next one.
    const Dictionary acknowledgement{{"a", Config().Version()}};
    EXPECT_EQ(Exchange(), Json::Stringify(acknowledgement));
    EXPECT_THAT(changes, ElementsAre("1:game", "0:game.lives"));

    // With no backend, the restart has to rely on what was saved, including the delta: lives is 6,
    // and the shipped tree isn't used again.
    backend.Stop();
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Shown(), R"({"game":{"lives":6}})");
    EXPECT_EQ(Config().Version(), backend.Steer<LiveConfiguration>()->Version());
    EXPECT_THAT(Config().Labels(), ElementsAre("groupA", "7"));
}

TEST_F(LiveTree, TakesOnlyTheDeltasThatFit) {
    ASSERT_TRUE(Start());
    const RecordedLog log;
    // A case has a payload, the tree expected after it, and what the next request adds. The client
    // holds version 5 with n at 1. A delta from 5 to 6 fits. One up to 5 is old news and is just
    // acknowledged. One from 4 to 6 has the wrong base, so "sfc" is sent. A bad entry spoils the
    // whole delta, so n isn't set to 2 either. A null tree is ignored, but a real one is taken
    // even with the lower version 2.
    const std::tuple<const char *, const char *, const char *> cases[]{
        {"{b:5,v:6,d:[['n',2]]}", R"({"n":2})", R"({"a":6})"},
        {"{b:4,v:5,d:[['n',2]]}", R"({"n":1})", R"({"a":5})"},
        {"{b:4,v:6,d:[['n',2]]}", R"({"n":1})", R"({"cmd":"sfc"})"},
        {"{b:5,v:6,d:[['n',2],7]}", R"({"n":1})", R"({"cmd":"sfc"})"},
        {"{v:6,c:null}", R"({"n":1})", R"({"a":5})"},
        {"{v:2,c:{n:0}}", R"({"n":0})", R"({"a":2})"},
        {"{cf:'print'}", R"({"n":1})", "null"}};
    for (const auto &[payload, shown, next] : cases) {
        // The first answer puts the client back to version 5, whatever the case before has left.
        // The second request already acknowledges it, which is why nothing is left to send after
        // the fingerprint in the last case.
        for (const char *answer : {"{v:5,c:{n:1}}", payload}) {
            NextAnswer(answer);
            Exchange();
        }
        EXPECT_EQ(Shown(), shown) << payload;
        EXPECT_EQ(Exchange(), next) << payload;
    }
    EXPECT_EQ(Config().ConfigFingerprint(), "print");
}

TEST_F(LiveTree, AsksAgainUntilOneHasCome) {
    ASSERT_TRUE(Start());
    const RecordedLog log;
    // Three faults for three exchanges, so none of them brings a configuration.
    backend.AddFault("/nop", Fault::Scripted(StandIns::Answer::OfJson(Tree("{s:true}"))), 3);
    EXPECT_EQ(Exchange(), R"({"cmd":"bsp"})");
    // The second request leaves 9.6 seconds after the first and doesn't ask again. The third
    // leaves after 10.2 seconds and does, so the pause between two attempts lies between these.
    Wait(9.5);
    EXPECT_EQ(Exchange(), "null");
    Wait(0.5);
    EXPECT_EQ(Exchange(), R"({"cmd":"bsp"})");
}

TEST_F(LiveTree, CanBeToldToStay) {
    descriptor.Set("disableConfigUpdates", true);
    ASSERT_TRUE(Start());
    // A tree that would be taken otherwise, so the unchanged result is due to the setting.
    NextAnswer("{v:5,c:{n:1}}");
    EXPECT_EQ(Exchange(), R"({"cmd":"ign"})");
    EXPECT_EQ(Shown(), R"({"shipped":1})");
}

TEST_F(LiveTree, ShowsOverlaysOfTheCompanion) {
    ASSERT_TRUE(Start());
    Watch();
    auto &notifier = Service<companion::CompanionMessagesNotifier>();
    notifier.Notify("update", Tree("{overlay:{x:1}}"));
    notifier.Notify("reset", Tree("{}"));
    EXPECT_EQ(Shown(), R"({"shipped":1})");
    notifier.Notify("update", Tree("{overlay:{y:2}}"));
    // The reset has hidden x, but the next overlay brings it back. It goes for good when the
    // exchange replaces the whole tree, while y is laid over the new tree again.
    EXPECT_EQ(Shown(), R"({"shipped":1,"x":1,"y":2})");
    Exchange();
    EXPECT_EQ(Shown(), R"({"game":{"lives":5},"y":2})");
    // The reset is announced as well, with no keys.
    EXPECT_THAT(changes, ElementsAre("2:x", "2:", "2:y", "1:game"));

    // With modifyConfig, the overlays outlast a restart, and y, which came earlier without it, is
    // kept along with z.
    notifier.Notify("update", Tree("{overlay:{z:3},modifyConfig:true}"));
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Shown(), R"({"game":{"lives":5},"y":2,"z":3})");
}

TEST_F(LiveTree, AnswersEveryPoll) {
    ASSERT_TRUE(Start());
    const RecordedLog log;
    // Every change of the configuration restarts the count of polls.
    Exchange();
    EXPECT_EQ(Polled(-1, 0.1), "Poll(): completed");
    EXPECT_EQ(Polled(-1, 0.1), "Poll(): completed");
    // The third poll in a row is refused. After the 41 seconds polls are sent again, or the two
    // faults below wouldn't be met.
    EXPECT_EQ(Polled(-1, 41), "Poll(): rate limit reached");
    backend.AddFault("/nop", Fault::Status(400));
    EXPECT_THAT(Polled(-1, 1), testing::StartsWith("Poll(): nop request failed, statusCode=400, error="));
    backend.AddFault("/nop", Fault::Silent());
    // A timeout of -1 stands for the default of 5000 ms, so the wait is slightly longer.
    EXPECT_EQ(Polled(-1, 5.1), "Timed out after 5000ms");
}

TEST_F(LiveTree, ComesWithTheBootstrapOnTheWeb) {
    Use("gs.configuration.Configuration", "gs.configuration.WebConfiguration");
    Use("gs.bootstrap.Bootstrap", "gs.bootstrap.ServerBootstrap");
    // Without this setting, the configuration would also come with the answers to other requests.
    descriptor.Set("disableConfigUpdates", true);
    ASSERT_TRUE(Start());
    // No Exchange was made, so the tree must have come during the start.
    EXPECT_EQ(Shown(), R"({"game":{"lives":5}})");
}

TEST_F(LiveTree, GivesTheClientItsOwnSettings) {
    using configurationv2::ConfigResult;
    backend.Steer<LiveConfiguration>()->Change("__gs", Tree("{cache:{enabled:false}}"));
    ASSERT_TRUE(Start());
    auto &roots = Service<configurationv2::ConfigurationV2>();
    int announced = 0;
    std::vector<ConfigResult::Code> results;
    roots.ConfigChanged.Add([&](const auto &) { ++announced; });
    for (int round = 0; round < 2; ++round) {
        roots.Poll([&](const ConfigResult &result) { results.push_back(result.Result); });
        Wait(0.1);
    }
    EXPECT_THAT(results, ElementsAre(ConfigResult::Code::Changed, ConfigResult::Code::Unchanged));
    // The change is announced once for the tree, and once for the labels.
    EXPECT_EQ(announced, 2);
    EXPECT_EQ(Json::Stringify(roots.Gs()), R"({"cache":{"enabled":false}})");
    // The tree does have a "game", but this implementation doesn't give it out as a root.
    EXPECT_THROW(roots.GetConfig("game"), APIError);
}

TEST_F(LiveTree, CanBeSetByTheHost) {
    Use("gs.configuration.Configuration", "gs.configuration.HardcodedConfiguration");
    ASSERT_TRUE(Start());
    auto &config = dynamic_cast<HardcodedConfiguration &>(Service<Configuration>());
    auto &roots = Service<configurationv2::ConfigurationV2>();
    std::vector<std::string> heard;
    roots.ConfigChanged.Add([&](const auto &) { heard.push_back(Json::Stringify(roots.Gs())); });
    EXPECT_EQ(Exchange(), "null");

    // The handlers of OnChange must accept null from NotifyUpdate: if one throws, the log shows it.
    RecordedLog log;
    // SetData and NotifyUpdate together make one announcement. The handler reads the roots while
    // it is called, so the new data must be in place before that.
    config.SetData(Tree("{__gs:{a:1}}"));
    config.NotifyUpdate();
    EXPECT_THAT(heard, ElementsAre(R"({"a":1})"));
    EXPECT_THAT(log.Take(), testing::IsEmpty());
}

TEST_F(LiveTree, CanBeDoneWithout) {
    Use("gs.configuration.Configuration", "gs.configuration.NullConfiguration");
    Use("gs.configurationv2.ConfigurationV2", "gs.configurationv2.NullConfigurationV2");
    ASSERT_TRUE(Start());
    EXPECT_EQ(Exchange(), "null");
    auto &roots = Service<configurationv2::ConfigurationV2>();
    EXPECT_EQ(roots.GetConfig<int>("game", 7, nullptr), 7);
    std::optional<configurationv2::ConfigResult::Code> polled;
    // There is no wait: the callback comes during the call. The optional tells a missing callback
    // from an answer.
    roots.Poll([&](const configurationv2::ConfigResult &result) { polled = result.Result; });
    EXPECT_EQ(polled, configurationv2::ConfigResult::Code::Unchanged);
}

TEST_F(LiveTree, CanGiveWayToSettingsThatTheHostInjects) {
    using Injectable = configurationv2::InjectableHardcodedConfigurationV2;
    Use("gs.configurationv2.ConfigurationV2", "gs.configurationv2.InjectableHardcodedConfigurationV2");
    // Has to be set before the start, which creates the instance that takes it over.
    Injectable::SetNextGs(Tree("{cache:{enabled:true}}"));
    ASSERT_TRUE(Start());
    auto &assets = Service<cache::CacheManager>();
    std::vector<std::string> refusals;
    assets.AssetCacheFailure.Add([&](const cache::CacheEventArgs &args) { refusals.push_back(MessageOf(args.Error)); });
    // Caching null fails either way, and the message tells why: an enabled cache complains about
    // the object, a disabled one about itself. So no file is needed to see the setting change.
    assets.Cache("a", nullptr);
    Require(Injectable::Instance()).SetGs({});
    Injectable::Instance()->NotifyUpdate();
    assets.Cache("a", nullptr);
    EXPECT_THAT(refusals, ElementsAre("Object to be cached is null", "Cache is disabled"));

    GS::Reset();
    Wait(0.1);
    // The static pointer must not keep the service alive or dangle after the reset.
    EXPECT_FALSE(Injectable::Instance());
}

TEST(ConfigV1Remapper, GathersSectionsFromAcrossTheTree) {
    const HardcodedConfiguration config(
        Json::Parse(Json::ToStrict("{logging:{l:1},_gs:{analytics:{a:1}},__gs:{config:{url:'u'}}}")));
    const configurationv2::ConfigV1Remapper view(config);
    // "config" comes from __gs, "analytics" from _gs and "logging" from the top level, and the
    // keys are listed in that order.
    EXPECT_THAT(view.Keys(), ElementsAre("config", "analytics", "logging"));
    EXPECT_EQ(view["config.url"], Value("u"));
    // TryGetValue reports an absent section by its result, whereas the index operator throws.
    EXPECT_FALSE(view.TryGetValue("logging_filter"));
    EXPECT_THROW(view["missing"], data::DataError);
    EXPECT_THROW(configurationv2::ConfigV1Remapper(NullConfiguration()).Count(), MissingReferenceError);
}

}
}
