/*
 * Feeds events through the analytics dispatcher and checks what reaches the analytics service,
 * with which fields and in what order. Report sets the definitions and builds a dispatcher, Click
 * and Group send events through the event service, and Reports takes the recorded lines and
 * empties the record, so an expectation sees just what came since the last one. Field values come
 * from the sample source by way of the aggregator. A test that calls Report a second time destroys
 * the first dispatcher before that.
 */
#include "Engine/Analytics/AnalyticsDispatcher.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/Json.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/analytics/Analytics.h"

namespace Norvex {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Writes tracked events and flushes into one list, so a test can also check their order relative
// to each other. An event becomes its id, a space and its values as JSON, for example "CLICK {}".
struct ReportedEvents final : gs::analytics::Analytics {
    void TrackEvent(std::string_view id, const Dictionary &values, bool) override {
        events.push_back(std::string(id) + " " + Json::Stringify(values));
    }
    void TrackMTX(const gs::analytics::MTXTrackingData &, Callback) override {}
    void Flush() override { events.push_back("flush"); }
    void PushGlobalParameter(std::string_view, const Value &) override {}
    void PushGlobalParameter(const Dictionary &) override {}
    void EmptyGlobalParameters() override {}
    void NotifyAdStarted() override {}
    void NotifyAdCompleted() override {}

    std::vector<std::string> events;
};

class SampleSource final : public AnalyticsDataSource {
public:
    SampleSource() {
        // The key "item" has two providers, here and in the next line, told apart by the type of
        // the event: a click yields its item ID, an ABGroupEvent its TestID.
        Provide({"item", "name"}, &IItemIDEvent::ItemID);
        Provide<ABGroupEvent>({"item"}, &ABGroupEvent::TestID);
        // A known key without a value. This differs from a key that no provider has, such as
        // "unheard" in the tests below.
        Provide({"nothing"}, [] { return std::optional<int32_t>(); });
        Provide({"pairs"}, [] { return std::vector<std::vector<int32_t>>{{1, 2}, {3}}; });
        // The pointer is null when the event being reported is of another type, so a click gets
        // "none" here and no error.
        Provide({"group"}, [](const ABGroupEvent *event) { return event ? event->GroupID : "none"; });
    }
};

struct DispatcherTest : GSClientTest {
    DispatcherTest() {
        services.BindInstance(std::make_shared<LoggingService>());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
        EXPECT_TRUE(Start());
        gs::GS::GetInjector()->InitService<gs::analytics::Analytics>(reports);
    }

    void Report(std::vector<AnalyticsEventDefinitions::AnalyticsEvent> events, bool omitNullValues = true) {
        definitions->events = std::move(events);
        AnalyticsDispatcher::Config config;
        config.omitNullValues = omitNullValues;
        config.eventDefinitions = definitions.get();
        // The new dispatcher is built before the assignment destroys the old one. Without a reset
        // beforehand, both would exist for a moment and share the same definitions.
        dispatcher = std::make_unique<AnalyticsDispatcher>(
            *Services::Event(), Services::GetLogger<AnalyticsDispatcher>(), *Services::Async(), *Services::Blockade(),
            aggregator, *gs::GS::GetAPI(), config);
    }
    static void Click(const std::string &item) {
        AppItemClickedEvent event;
        event.itemID = item;
        Services::Event()->Dispatch(event);
    }
    static void Group(const std::string &test) {
        ABGroupEvent event;
        event.TestID = test;
        event.GroupID = "b";
        Services::Event()->Dispatch(event);
    }
    std::vector<std::string> Reports() { return std::exchange(reports->events, {}); }

    Services &services = Services::Container();
    const std::shared_ptr<ReportedEvents> reports = std::make_shared<ReportedEvents>();
    DataSourceAggregator aggregator{{{std::make_shared<SampleSource>()}}, Services::GetLogger<DataSourceAggregator>()};
    const Owned<AnalyticsEventDefinitions> definitions = CreateAsset<AnalyticsEventDefinitions>();
    // Declared last, so it is destroyed first, while the aggregator and the definitions that it
    // was given still exist.
    std::unique_ptr<AnalyticsDispatcher> dispatcher;
};

TEST_F(DispatcherTest, AnEventIsReportedByEachOfItsDefinitionsWithTheirFields) {
    const Type *const clicked = &Type::Of<AppItemClickedEvent>();
    Report({{&Type::Of<AppInitStartEvent>(), "START"},
            {clicked, "FIRST", false, {"name", "nothing", "pairs"}},
            {clicked, "SECOND", false, {"item", "group"}},
            {&Type::Of<ABGroupEvent>(), "GROUP", false, {"item", "group"}}});
    // The test dispatches no start event itself: building the dispatcher is enough for this
    // report.
    EXPECT_THAT(Reports(), ElementsAre("START {}"));
    Click("oven");
    Group("chests");
    // One click gives two reports, in the order of the definitions. FIRST lacks "nothing" because
    // null values are omitted by default.
    EXPECT_THAT(Reports(),
                ElementsAre(R"(FIRST {"name":"oven","pairs":[[1,2],[3]]})", R"(SECOND {"item":"oven","group":"none"})",
                            R"(GROUP {"item":"chests","group":"b"})"));

    dispatcher.reset();
    // With omitNullValues off, a field without a value stays in the report as null, in the order
    // the definition lists its fields.
    Report({{clicked, "ALL", false, {"nothing", "item"}}}, false);
    Click("");
    EXPECT_THAT(Reports(), ElementsAre(R"(ALL {"nothing":null,"item":null})"));
}

TEST_F(DispatcherTest, AFaultyDefinitionLosesOnlyItsOwnReport) {
    const Type *const group = &Type::Of<ABGroupEvent>();
    // The four definitions are, in order: no event type, the same field twice, a field that an
    // ABGroupEvent can't provide, and a field that nobody provides. The last one just loses that
    // field and is still reported.
    Report({{nullptr, "UNKNOWN"},
            {group, "DOUBLED", false, {"item", "item"}},
            {group, "UNREADABLE", false, {"name"}},
            {group, "GOOD", false, {"item", "unheard"}}});
    int heard = 0;
    // Counts deliveries, to show that a failing report doesn't keep the event from other handlers.
    Services::Event()->AddEventHandler<ABGroupEvent>([&] { ++heard; });
    Group("chests");
    EXPECT_EQ(heard, 1);
    EXPECT_THAT(Reports(), ElementsAre(R"(GOOD {"item":"chests"})"));
    // The definition without a type adds no error to this list; the two others are named in
    // theirs.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("DOUBLED"), HasSubstr("UNREADABLE")));

    dispatcher.reset();
    bool isReady = false;
    // Has to listen before Report, because the result is checked right after the dispatcher is
    // built, without a Step in between.
    Services::Event()->AddEventHandler<AnalyticsReadyEvent>([&] { isReady = true; });
    Report({});
    EXPECT_FALSE(isReady);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("AnalyticsEventDefinitions.events was null or empty.")));
}

TEST_F(DispatcherTest, WhatIsUrgentIsSentOnceAndInNoHeavyFrame) {
    Report({{&Type::Of<AppItemClickedEvent>(), "CLICK", true}});
    // Stands for a heavy frame. While this blockade is in force, events are still tracked but not
    // flushed.
    BlockadeToken heavy(nullptr, int(BlockadeType::LowPerformance));
    Services::Blockade()->Add(heavy);
    Click("a");
    Click("b");
    Step(5);
    EXPECT_THAT(Reports(), ElementsAre("CLICK {}", "CLICK {}"));
    Services::Blockade()->Remove(heavy);
    Step(3);
    // Two urgent clicks were waiting, yet a single flush sends both.
    EXPECT_THAT(Reports(), ElementsAre("flush"));
    Click("c");
    EXPECT_THAT(Reports(), ElementsAre("CLICK {}"));
    Step(2);
    EXPECT_THAT(Reports(), ElementsAre("flush"));
}

TEST_F(DispatcherTest, TypedAnswersKeepTheirKind) {
    ABGroupEvent event;
    event.TestID = "chests";
    EXPECT_EQ(aggregator.GetData<std::string>("item", &event), "chests");
    // The same key without a value gives nullopt when asked for as a string, but throws when asked
    // for as a number.
    EXPECT_EQ(aggregator.GetData<std::string>("nothing"), std::nullopt);
    EXPECT_THROW(aggregator.GetData<int32_t>("nothing"), MissingReferenceError);
    EXPECT_THROW(aggregator.GetData<int32_t>("unheard"), MissingReferenceError);
    EXPECT_THROW(aggregator.GetData<int32_t>("item", &event), CastError);
    // The type asked for is right here, but the provider of "name" reads an IItemIDEvent and can't
    // use this event.
    EXPECT_THROW(aggregator.GetData<std::string>("name", &event), CastError);

    const auto source = std::make_shared<SampleSource>();
    // Adding one source twice doubles its keys, which the constructor refuses.
    EXPECT_THROW(DataSourceAggregator({{source, source}}, Services::GetLogger<DataSourceAggregator>()),
                 DuplicateKeyError);
}

}
}
