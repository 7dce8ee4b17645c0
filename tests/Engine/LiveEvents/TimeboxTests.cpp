/*
 * Checks the arithmetic of repeating timeboxes and the components that follow a running one. The
 * schedule tests read a model from JSON and compare the calculated times with its start. The
 * component tests bind OneTimebox as the timebox service; its end is set directly, or through
 * AddEvent and RemoveEvent, which also dispatch the events that components listen to.
 */
#include "Engine/EngineFixture.h"

#include "Engine/LiveEvents/TimeboxComponents.h"
#include "Engine/LiveEvents/TimeboxModel.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"

namespace Norvex {
namespace {

using testing::ElementsAre;

TimeboxModel Schedule(std::string_view json) {
    TimeboxModel model;
    model.FromObject(Json::Parse(json));
    return model;
}

struct TimeboxScheduleTest : EngineTest {};

TEST_F(TimeboxScheduleTest, IterationsFollowTheirUnits) {
    // The last day of January shows how a month is added: one month later is February 28, which is
    // 28 days.
    const int64_t january = DateTimeUtil::GetUnixTimeOf(DateTime(2023, 1, 31));
    // Three iterations of two hours are 3 * 2 * 3600 = 21600 seconds. The interval may be a text,
    // the frequency a number of seconds, and -1 repeats set no limit. With no repeats or an
    // unknown frequency, the start stays where it is.
    const std::tuple<const char *, int64_t, int64_t> cases[] = {
        {R"({"repeats": 5, "interval": 2, "frequency": "hourly"})", 3, 21600},
        {R"({"repeats": -1, "interval": "1", "frequency": 86400})", 40, 40 * 86400},
        {R"({"repeats": 3, "interval": 1, "frequency": "Monthly"})", 1, 28 * 86400},
        {R"({"repeats": 3, "interval": 1, "frequency": "Yearly"})", 1, 365 * 86400},
        {R"({"repeats": 0, "interval": 1, "frequency": "Daily"})", 2, 0},
        {R"({"repeats": 3, "interval": 1, "frequency": "Sometimes"})", 2, 0}};
    for (const auto &[json, iteration, later] : cases) {
        TimeboxModel model = Schedule(json);
        model.SetStartTime(january);
        model.SetDuration(10);
        EXPECT_EQ(TimeboxModelExtensions::CalculateStartTime(model, iteration) - january, later) << json;
        EXPECT_EQ(TimeboxModelExtensions::CalculateEndTime(model, iteration) - january, later + 10) << json;
    }
    const TimeboxModel model = Schedule(R"({"startTime": 7, "repeats": 3, "interval": 1, "frequency": "Daily"})");
    // Three repeats allow the iterations 0 to 3. For iteration 4 the unchanged start comes back
    // and an error is logged.
    EXPECT_EQ(TimeboxModelExtensions::CalculateStartTime(model, 4), 7);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Cannot calculate out-of-bounds iteration '4'")));
}

TEST_F(TimeboxScheduleTest, ItGoesOnToTheIterationThatRuns) {
    TimeboxModel model = Schedule(R"({"duration": 60, "repeats": 3, "interval": 1, "frequency": "Hourly"})");
    // The iterations begin on the hour after the start, so number 2 began 5 seconds ago and has 60
    // - 5 = 55 seconds left.
    model.SetStartTime(DateTimeUtil::GetUnixTime() - 2 * 3600 - 5);
    EXPECT_TRUE(TimeboxModelExtensions::FastForwardToLatestIteration(model));
    EXPECT_EQ(model.CurrentIterationIndex(), 2);
    EXPECT_TRUE(TimeboxModelExtensions::CanRepeat(model));
    EXPECT_EQ(TimeboxModelExtensions::CalculateCurrentEndTime(model), DateTimeUtil::GetUnixTime() + 55);
    // Now 4 hours and 5 seconds have passed since the start. Iteration 3, the last one, ended an
    // hour ago, so there is nothing to go on to and the index stays at 2.
    Step(1, TimeSpan::FromHours(2));
    EXPECT_FALSE(TimeboxModelExtensions::FastForwardToLatestIteration(model));
    EXPECT_EQ(model.CurrentIterationIndex(), 2);
}

// A service with a single timebox, whose end the test can set.
struct OneTimebox : ITimeboxService, ITimeboxEventModel, std::enable_shared_from_this<OneTimebox> {
    std::string Id() const override { return "party"; }
    bool IsActive() const override { return TimeLeft() > 0; }
    // Clamped at 0, so the timebox counts as expired from the very second of its end.
    int64_t TimeLeft() const override { return std::max<int64_t>(0, end - DateTimeUtil::GetUnixTime()); }
    bool IsExpired() const override { return !IsActive(); }
    int64_t EndTime() const override { return end; }
    void SetEndTime(int64_t endTime) override { end = endTime; }
    Dictionary Data() const override { return {}; }
    void SetData(const Dictionary &) override {}
    const std::vector<Owned<DataAsset>> &Components() const override { return NoComponents(); }

    Timebox GetEvent(std::string_view) const override {
        return std::const_pointer_cast<OneTimebox>(shared_from_this());
    }
    std::vector<Timebox> GetEvents() const override { return {GetEvent({})}; }
    void AddEvent(const TimeboxEventConfig &config) override {
        const bool wasActive = IsActive();
        // A running timebox is extended from its end, an expired one starts from now: with 2
        // seconds left, adding 10 gives 12. The end is set before the dispatch, because handlers
        // read the time left from it.
        end = (wasActive ? end : DateTimeUtil::GetUnixTime()) + config.Duration;
        if (wasActive)
            Services::Event()->Dispatch(TimeboxEventUpdatedEvent(GetEvent({})));
        else
            Services::Event()->Dispatch(TimeboxEventStartedEvent(GetEvent({})));
    }
    void RemoveEvent(std::string_view) override {
        // Also set before the dispatch, so that handlers already find the timebox inactive.
        end = 0;
        Services::Event()->Dispatch(TimeboxEventFinishedEvent(GetEvent({})));
    }
    void RemoveExpiredEvents() override {}

    int64_t end = 0;
};

struct TimeboxComponentsTest : EngineTest {
    TimeboxComponentsTest() { services.BindInstance<ITimeboxService>(timeboxes); }

    // Adds a component to an inactive object, sets its fields by name as a template would, and
    // only then activates it, so that it starts with its fields filled. A field name that doesn't
    // exist fails the test.
    template <typename T>
    T &Add(std::initializer_list<std::pair<const char *, Value>> fields) {
        SceneObject *object = SceneObject::New("Component");
        object->SetActive(false);
        T *component = object->AddComponent<T>();
        EXPECT_TRUE(Instance::Of(*component).Set("eventName", "party"));
        for (const auto &[name, value] : fields)
            EXPECT_TRUE(Instance::Of(*component).Set(name, value));
        object->SetActive(true);
        return *component;
    }

    const std::shared_ptr<OneTimebox> timeboxes = std::make_shared<OneTimebox>();
};

TEST_F(TimeboxComponentsTest, ATimerCountsDownLikeAClock) {
    Label *label = SceneObject::New("Time")->AddComponent<Label>();
    // Days and hours appear only when needed, minutes always. 400,000 seconds are 4 days
    // (345,600), 15 hours (54,000), 6 minutes and 40 seconds.
    const std::pair<int64_t, const char *> cases[] = {{3725, "01:02:05"},    {90061, "1:01:01:01"},
                                                      {86400, "1:00:00:00"}, {3599, "59:59"},
                                                      {59, "00:59"},         {400000, "4:15:06:40"}};
    for (const auto &[seconds, text] : cases) {
        timeboxes->end = DateTimeUtil::GetUnixTime() + seconds;
        auto &timer = Add<EventTimer>({{"text", ToValue(label)}});
        // A frame of no length updates the timer without moving the clock, so the full number of
        // seconds is still left.
        Step(1, TimeSpan());
        EXPECT_EQ(label->Text(), text);
        // Destroyed at once, since the next timer writes to the same label.
        DestroyImmediate(timer.Host());
    }
    timeboxes->end = DateTimeUtil::GetUnixTime() + 2;
    Add<EventTimer>({{"text", ToValue(label)}});
    Step(1, TimeSpan());
    timeboxes->AddEvent({"party", 10});
    // The text changes with the event itself, without waiting for a frame: 2 + 10 = 12 seconds.
    EXPECT_EQ(label->Text(), "00:12");
    // 30 half seconds are 15 seconds, 3 more than were left, so the timer has to stop at zero.
    for (int half = 0; half < 30; ++half)
        StepSeconds(0.5);
    EXPECT_EQ(label->Text(), "00:00");
}

TEST_F(TimeboxComponentsTest, WiredCallsFollowTheStartAndTheEndOnce) {
    SceneObject *lamp = SceneObject::New("Lamp");
    lamp->SetActive(false);
    auto &handler = Add<TimeboxEventHandler>({});
    // Adds a call of the lamp's SetActive to the handler's event list, as wiring in a template
    // would. The list is reached by its field name through an untyped address, so the name must be
    // that of an EventList.
    const auto wire = [&](std::string_view event, bool on) {
        static_cast<EventList *>(Instance::Of(handler).Find(event).address)->emplace_back(lamp, "SetActive", on);
    };
    wire("onEventEnabled", true);
    wire("onEventDisabled", false);
    // With no timebox running, the first frame must not switch the lamp on.
    Step();
    EXPECT_FALSE(lamp->IsActiveSelf());
    // The wired calls run during the dispatch, so no frame is needed before the checks.
    timeboxes->AddEvent({"party", 10});
    EXPECT_TRUE(lamp->IsActiveSelf());
    timeboxes->RemoveEvent("party");
    EXPECT_FALSE(lamp->IsActiveSelf());
}

}
}
