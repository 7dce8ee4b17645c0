/*
 * Checks events whose calls are written as JSON in content. SpeakerWith builds a template with a
 * speaker and three listeners below it, and the speaker's events find those listeners by name.
 * Whatever gets called writes to the shared list heard, so its contents show which calls were
 * made, in what order and with which values. One test reads the errors reported for calls that
 * don't fit.
 */
#include "Hostside/ContentFixture.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

namespace {

// Listeners are created from a template and hold no link to the test, so they share this list. The
// constructor of EventTest empties it, or entries of an earlier test would remain.
std::vector<std::string> heard;

struct Listener final : Component {
    static void Describe(TypeDescription<Listener> type) {
        // Content can call both kinds by name: Say is registered as a plain method, the others as
        // handlers.
        type.Base<Component>().Methods<&Listener::Say>().Mark(
            Handlers<&Listener::OnCell, &Listener::OnBlock, &Listener::OnNumber, &Listener::OnBoth, &Listener::Fail>());
    }
    void Add(const std::string &what) { heard.push_back(Name() + " " + what); }
    void OnCell(const Vector3Int &cell) { Add(ToText(cell)); }
    void OnBlock(const Block &) { Add("block"); }
    void OnNumber(int32_t number) { Add(ToText(number)); }
    void OnBoth(const Vector3Int &cell, Fix64 time) { Add(ToText(cell) + " " + ToText(time)); }
    void Fail() { throw Error("failed"); }
    void Say(std::string text) { Add(text); }
};
DESCRIBED_TYPE(Listener, "Tests.EventListener")

struct Speaker final : Component {
    static void Describe(TypeDescription<Speaker> type) {
        type.Base<Component>().Fields<&Speaker::ordered, &Speaker::active>();
    }
    OrderedEvent<Vector3Int, Fix64> ordered;
    ActiveEvent<Vector3Int, Fix64> active;
};
DESCRIBED_TYPE(Speaker, "Tests.EventSpeaker")

struct EventTest : ContentTest {
    EventTest() { heard.clear(); }

    // A speaker with listeners A, B and C below it.
    Speaker &SpeakerWith(std::string_view fields) {
        std::string text = R"({"type": "Template", "object": {"components": {"EventSpeaker": {)" + std::string(fields) +
                           R"(}}, "children": [)";
        // Each child but the first needs a comma before it; the text ends with the opening bracket
        // only before the first one.
        for (const char *name : {"A", "B", "C"})
            text += std::string(text.ends_with('[') ? "" : ", ") + R"({"name": ")" + name +
                    R"(", "components": {"EventListener": {}}})";
        const Template *model = Load<Template>("Events", text + "]}}");
        return *Instantiate(model->Root())->GetComponent<Speaker>();
    }
    static void Switch(const Speaker &speaker, std::string_view listener, bool isOn) {
        speaker.GetTransform()->Find(listener)->Host()->SetActive(isOn);
    }
};

}

TEST_F(EventTest, CallsComeInTheirOrderAndPassHiddenListenersBy) {
    Speaker &speaker = SpeakerWith(R"("ordered": [
        {"target": "A", "call": "OnBoth"},
        {"target": "B", "call": "EventListener.OnCell"},
        {"target": "C", "call": "OnNumber", "with": 5},
        {"target": "C", "call": "Say", "with": "hello"}])");
    speaker.ordered.Action.Add([](const Vector3Int &, Fix64) { heard.push_back("code"); });
    speaker.ordered.Invoke({1, 2, 3}, MsToSec(500));
    // The listener added in code comes first although it was added last. A handler may take both
    // arguments, as OnBoth does, or just the first, as OnCell does, or a fixed value given by
    // "with".
    EXPECT_THAT(heard, testing::ElementsAre("code", "A (1, 2, 3) 0.5", "B (1, 2, 3)", "C 5", "C hello"));

    heard.clear();
    Switch(speaker, "B", false);
    speaker.ordered.Invoke({}, {});
    EXPECT_THAT(heard, testing::ElementsAre("code", "A (0, 0, 0) 0", "C 5", "C hello"));
}

TEST_F(EventTest, TheFirstTargetDecidesForAnActiveEvent) {
    Speaker &speaker =
        SpeakerWith(R"("active": [{"target": "A", "call": "OnCell"}, {"target": "B", "call": "OnCell"}])");
    speaker.active.AddListener([](const Vector3Int &, Fix64) { heard.push_back("code"); });
    // A is the first target, and while it is hidden neither B nor the listener added in code is
    // called. Once A is destroyed, B becomes the first and is active, so the event goes through.
    // Here the listener added in code comes after the targets, unlike in an ordered event.
    Switch(speaker, "A", false);
    speaker.active.Invoke({}, {});
    EXPECT_TRUE(heard.empty());
    DestroyImmediate(speaker.GetTransform()->Find("A")->Host());
    speaker.active.Invoke({}, {});
    EXPECT_THAT(heard, testing::ElementsAre("B (0, 0, 0)", "code"));
}

TEST_F(EventTest, AnErrorEndsTheCallsAndReachesTheCaller) {
    Speaker &speaker =
        SpeakerWith(R"("ordered": [{"target": "A", "call": "Fail"}, {"target": "B", "call": "OnCell"}])");
    EXPECT_THROW(speaker.ordered.Invoke({}, {}), Error);
    // Fail throws before it writes anything, and B, which comes after it, isn't called.
    EXPECT_TRUE(heard.empty());
}

TEST_F(EventTest, WhatDoesNotFitIsReportedWithItsPlace) {
    // The first four calls each have one fault: a parameter of another type, a number that the
    // event doesn't supply, an unknown name, and a fixed value that is no cell. The fifth fits and
    // adds no error.
    SpeakerWith(R"("ordered": [
        {"target": "A", "call": "OnBlock"},
        {"target": "A", "call": "OnNumber"},
        {"target": "A", "call": "Missing"},
        {"target": "A", "call": "OnCell", "with": 3},
        {"target": "A", "call": "OnCell"}])");
    const std::vector<std::string> errors = TakeErrors();
    // Stops the test here if the count is wrong, as the checks below index into the list.
    ASSERT_EQ(errors.size(), 4);
    EXPECT_THAT(errors[0], testing::AllOf(testing::HasSubstr("Events.json:2"), testing::HasSubstr("ordered[0]"),
                                          testing::HasSubstr("OnBlock takes PuzzleGame.Block")));
    EXPECT_THAT(errors[2], testing::HasSubstr("\"A\" has no method Missing"));
}

}
