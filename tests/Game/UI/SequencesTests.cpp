/*
 * Runs popup, trigger and campaign sequences built from JSON and checks what they show, in which
 * order, and that completion is reported. Popup tests describe candidates as name and settings,
 * start them through Run, then let CloseAll play the run out and return the names that appeared.
 * Configure supplies live settings and has to come before the Run that should use them. The
 * completion callbacks add to timesComplete, which is not reset between runs in one test, so later
 * expectations include earlier runs. Errors are collected and taken with TakeErrors.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/UI/PopupsFixture.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/ScriptableCRMSequence.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Player/ISessionCounts.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"
#include "Game/UI/Sequences/UnaskedPopups.h"
#include "Game/UI/Validators/Cooldowns.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

using testing::ElementsAre;
using testing::HasSubstr;

using namespace Norvex;

namespace Tarrowby {

namespace {

// A candidate whose outcome is set from JSON. Its name becomes the AnalyticsName of the popup,
// which is how the tests recognise it in the list from CloseAll.
struct NamedCandidate : SequencedPopup {
    bool IsDataValid(const IContext *context) override {
        // A candidate with canCome false has to be ruled out by its session window or the limit
        // before its validators are asked. Reaching this line with such a candidate fails the
        // test.
        EXPECT_TRUE(canCome) << name << " was asked for nothing";
        return SequencedPopup::IsDataValid(context);
    }
    std::shared_ptr<PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        const auto config = std::make_shared<TestConfig>(popupType);
        config->AnalyticsName = name;
        config->isValid = isValid;
        config->isAccepted = isAccepted;
        return config;
    }
    static void Describe(TypeDescription<NamedCandidate> type) {
        using Self = NamedCandidate;
        type.Base<SequencedPopup>()
            .Fields<&Self::name, &Self::popupType, &Self::isValid, &Self::isAccepted, &Self::canCome>();
    }

    std::string name;
    int32_t popupType = Gift;
    // isValid and isAccepted are handed on to the config, so they make a popup fail after its
    // candidate was chosen, not while candidates are being judged.
    bool isValid = true;
    bool isAccepted = true;
    bool canCome = true;
};
DESCRIBED_TYPE(ScriptableSequencedPopup<NamedCandidate>, "Tests.NamedCandidate")

struct CountedRest : CooldownDefinition {
    bool IsDataValid(const IContext *const &) override { return true; }
    void Reset() override { ++count; }
    static void Describe(TypeDescription<CountedRest> type) { type.Base<CooldownDefinition>(); }
    int count = 0;
};
DESCRIBED_TYPE(CountedRest, "Tests.CountedRest")

struct FakeSessionCounts : ISessionCounts {
    FAKE_PROPERTY(int32_t, SessionsPerDay)
    FAKE_PROPERTY(int32_t, RoundsPerSession)
};

// Makes Complete public, so a test decides when a step ends and can look at the sequence while it
// is still waiting.
struct TriggerByHand : ScriptableSequencedTrigger {
    using ScriptableSequencedTrigger::Complete;
    static void Describe(TypeDescription<TriggerByHand> type) { type.Base<ScriptableSequencedTrigger>(); }
};
DESCRIBED_TYPE(TriggerByHand, "Tests.TriggerByHand")

struct BrokenTrigger : ScriptableSequencedTrigger {
    void Execute(Action) override { throw Error("broken"); }
    static void Describe(TypeDescription<BrokenTrigger> type) { type.Base<ScriptableSequencedTrigger>(); }
};
DESCRIBED_TYPE(BrokenTrigger, "Tests.BrokenTrigger")

class SequencesTest : public PopupsTest {
protected:
    // The sequencer's decisions are kept in this storage, and the first test reads them back from
    // it.
    SequencesTest() { services.Bind<ISessionDataStorage, SessionDataStorage>(); }

    // Runs a sequence. Each candidate is a name and its settings.
    ScriptablePopupSequencer &Run(std::string_view settings,
                                  const std::vector<std::pair<std::string, std::string>> &candidates) {
        // For the pair A and "priority": 30, list gains "#A" and parts gains , "#A": {...} with
        // the name and priority under "data". Every part begins with a comma because parts follows
        // the closing bracket of "popups". For the same reason a non-empty settings string has to
        // end with its own comma.
        std::string list, parts;
        for (const auto &[name, data] : candidates) {
            list += Format(R"({0}"#{1}")", list.empty() ? "" : ",", name);
            parts +=
                Format(R"(, "#{0}": {{"type": "Tests.NamedCandidate", "data": {{"name": "{0}", {1} }} }})", name, data);
        }
        auto &sequence = Make<ScriptablePopupSequencer>(Format(
            R"({{"type": "ScriptablePopupSequencer", "id": "Map", "overrideKey": "Map", {0} "popups": [{1}] {2} }})",
            settings, list, parts));
        // The run has already started when the caller gets the sequence, but its popups still need
        // Step or CloseAll to come and go.
        sequence.Execute([this] { ++timesComplete; });
        return sequence;
    }
    void Configure(std::string_view sequences) {
        const Dictionary config = Json::Parse(Format(R"({{"popupSequences": {0} }})", sequences)).AsDictionary();
        // A new cache is bound on each call, so settings from an earlier call do not linger. The
        // handler has to be registered by Initialize before Update can pass it the configuration.
        const auto roots = std::make_shared<ConfigRootCache>();
        roots->Initialize(config, {&Make<ConfigRootHandlerBase>(R"({"type": "PopupSequenceConfigHandler"})")});
        roots->Update(config, {});
        services.BindInstance(roots);
    }

    int timesComplete = 0;
};

}

// By priority the order is E, B, C, A, F, D. E is outside its session window. B and A use up the
// limit of 2, while C does not count towards it. F then finds no room, and D comes because it
// ignores the limit.
TEST_F(SequencesTest, ShowsByPriorityWithinWindowsAndLimit) {
    Run(R"("limitPerExecution": true, "limitCount": 2,)", {{"A", R"("priority": 30)"},
                                                           {"B", R"("priority": 10)"},
                                                           {"C", R"("priority": 20, "ignoredByLimit": true)"},
                                                           {"D", R"("priority": 40, "ignoresLimit": true)"},
                                                           {"E", R"("priority": 5, "minSession": 2, "canCome": false)"},
                                                           {"F", R"("priority": 35, "canCome": false)"},
                                                           {"G", R"("enabled": false)"}});
    // The first popup needs a few steps to open before its config can be read.
    Step(4);
    EXPECT_EQ(popups->CurrentPopupConfig()->AnalyticsSource, "sequencer_Map");
    EXPECT_THAT(CloseAll(), ElementsAre("B", "C", "A", "D"));
    EXPECT_EQ(timesComplete, 1);

    std::string decisions;
    const Value *tracked = ServiceRef<ISessionDataStorage>()->Values().Find(PopupSequencer::TRACKED_POPUPS);
    // Blocked candidates are written in brackets, in the order they were judged. The disabled G
    // leaves no entry at all.
    for (const TrackedSequencedPopup &popup : tracked->Unbox<TrackedPopupsPerSequence>()->at("Map"))
        decisions += popup.Blocked ? "(" + popup.Id + ")" : popup.Id;
    EXPECT_EQ(decisions, "(E)BCA(F)D");
}

// The first two candidates fail to open, so they neither use the limit of 1 nor reset the shared
// cooldown. "seen" does both, which leaves no room for "late". Hence one reset and two errors.
TEST_F(SequencesTest, OnlyWhatWasSeenCountsAndRests) {
    const CountedRest &rest = *Load<CountedRest>("rest", R"({"type": "Tests.CountedRest"})");
    Run(R"("limitPerExecution": true, "limitCount": 1,)", {{"refused", R"("isAccepted": false, "cooldowns": ["rest"])"},
                                                           {"missing", R"("popupType": 3, "cooldowns": ["rest"])"},
                                                           {"seen", R"("cooldowns": ["rest"])"},
                                                           {"late", R"("canCome": false, "cooldowns": ["rest"])"}});
    EXPECT_THAT(CloseAll(), ElementsAre("seen"));
    EXPECT_EQ(rest.count, 1);
    EXPECT_EQ(TakeErrors().size(), 2);
}

// A repeatable candidate that cannot be shown must not be tried again and again, or "last" would
// not get its turn. Exactly two errors show that "missing" and "refused" were each tried once.
TEST_F(SequencesTest, NothingHoldsARunUpForEver) {
    Run("", {{"invalid", R"("repeatable": true, "isValid": false)"},
             {"missing", R"("repeatable": true, "popupType": 3)"},
             {"refused", R"("repeatable": true, "isAccepted": false)"},
             {"offline", R"("repeatable": true, "popupType": 5)"},
             {"last", R"("priority": 1)"}});
    Step(8);
    // "offline" waits for an answer about the connection. Refusing it brings up a message without
    // a name in its place, which is the empty string in the list below.
    connection->Answer(false);
    EXPECT_THAT(CloseAll(), testing::UnorderedElementsAre("", "last")) << "the message has no name";
    EXPECT_EQ(timesComplete, 1);
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("futurePopup value is null: 3"), HasSubstr("Setup returned false")));

    // None of these mistakes may stop the run: a validator that yields the number 2, a config
    // class that does not exist, and one popup listed twice. The repeated popup is shown once, and
    // completion raises the count from 1 to 2.
    Make<ScriptablePopupSequencer>(
        R"({"type": "ScriptablePopupSequencer", "popups": ["#wrong", "#unknown", "#plain", "#plain"],
        "#wrong": {"type": "BaseScriptableSequencedPopup", "validator": "#number"},
        "#number": {"type": "ExpressionValidator", "evalExpression": "1 + 1"},
        "#unknown": {"type": "BaseScriptableSequencedPopup", "data": {"popupConfig": "Nothing"}},
        "#plain": {"type": "BaseScriptableSequencedPopup", "data": {"popupConfig": "Tests.TestConfig"}}})")
        .Execute([this] { ++timesComplete; });
    EXPECT_EQ(CloseAll().size(), 1);
    EXPECT_EQ(timesComplete, 2);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no class \"Nothing\""), HasSubstr("two popups named"),
                                          HasSubstr("neither true nor false")));
}

// Each showing counts towards the limit, so one candidate fills all three places.
TEST_F(SequencesTest, ARepeatableCandidateComesUntilTheLimit) {
    Run(R"("limitPerExecution": true, "limitCount": 3,)", {{"again", R"("repeatable": true)"}});
    EXPECT_THAT(CloseAll(), ElementsAre("again", "again", "again"));
    EXPECT_EQ(timesComplete, 1);
}

TEST_F(SequencesTest, OthersMayPushWaitAndEnd) {
    ScriptablePopupSequencer &sequence =
        Run(R"("deferToExternalPopups": true, "limitPerExecution": true, "limitCount": 3,)",
            {{"again", R"("repeatable": true)"}});
    Step(2);
    // A pushed popup is taken by the sequence whose ID it names. "Store" is not running here, so
    // its popup does not appear.
    for (const char *id : {"Map", "Store"}) {
        EnqueuePopupForSequencer push;
        push.SequencerID = id;
        push.PopupConfig = ConfigOf(Gift, id);
        Services::Event()->Dispatch(push);
    }
    popups->SetNextPopup(ConfigOf(Quiz, "outside"));
    // "outside" goes before the pushed "Map" because the sequence defers to external popups, and
    // it uses no place. "again", "Map" and "again" make up the limit of 3.
    EXPECT_THAT(CloseAll(), ElementsAre("again", "outside", "Map", "again"));

    sequence.Execute([this] { timesComplete += 10; });
    // Ending the run stops it at once, yet the popup it had already requested still appears. The
    // callback is called once all the same: 1 from the first run plus 10 gives 11.
    Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
    EXPECT_FALSE(sequence.Running());
    EXPECT_THAT(CloseAll(), ElementsAre("again"));
    EXPECT_EQ(timesComplete, 11);
}

TEST_F(SequencesTest, TheLiveConfigurationReplacesSettingsAndLimits) {
    auto &counts = Provide<ISessionCounts, FakeSessionCounts>();
    // The keys of limitCountPerSessionRound are session and round ranges joined by an underscore,
    // and "2_" means session 2 onwards in any round. "abc" and the number too large for 32 bits
    // must match nothing, since their limit of 0 would leave no popup. An entry under "popups"
    // replaces the candidate's own settings, so "off" loses both its disabling and its minSession.
    Configure(
        R"({"Map": {"popups": {"off": {"priority": 1}, "first": {"priority": 9}, "unknown": {}}, "limitPerExecution": true,
        "limitCount": 3, "limitCountPerSessionRound": {"abc": 0, "99999999999_": 0, "2-3_1-2": 1, "2_": 2}}})");
    // Session 1 matches no key and falls back to limitCount 3. Session 2 round 1 fits two keys and
    // gets the limit of 1. Round 3 lies outside 1-2, and session 4 outside 2-3, so both get 2 from
    // "2_".
    const std::tuple<int, int, std::string> cases[] = {
        {1, 0, "off,second,first"}, {2, 1, "off"}, {2, 3, "off,second"}, {4, 1, "off,second"}};
    for (const auto &[session, round, expected] : cases) {
        counts.theSessionsPerDay = session;
        counts.theRoundsPerSession = round;
        Run("", {{"first", R"("priority": 0)"},
                 {"second", R"("priority": 5)"},
                 {"off", R"("enabled": false, "minSession": 9)"}});
        EXPECT_EQ(Join(",", CloseAll()), expected) << session << " " << round;
    }

    // With enforcesLimitCount, a candidate's own ignoresLimit no longer helps "news". The same
    // flag given in the live configuration still lets "allowed" through, although no limitCount
    // leaves any room.
    Configure(R"({"Map": {"popups": {"allowed": {"ignoresLimit": true}}, "limitPerExecution": true,
        "enforcesLimitCount": true}})");
    Run("", {{"news", R"("ignoresLimit": true)"}, {"allowed", R"("priority": 1)"}});
    EXPECT_THAT(CloseAll(), ElementsAre("allowed"));

    // A limit that is not a number is reported, and the sequence then runs by its own settings,
    // which have no limit.
    Configure(R"({"Map": {"limitPerExecution": true, "limitCount": "many"}})");
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("popupSequences")));
    Run("", {{"first", R"("priority": 0)"}});
    EXPECT_THAT(CloseAll(), ElementsAre("first")) << "as designed";
}

// Popups that came unasked since the last level load share the BetweenLevels limit of 2 with the
// sequence's own.
TEST_F(SequencesTest, WhatHasComeSinceTheLastLevelLeavesLessRoom) {
    Configure(R"({"BetweenLevels": {"limitPerExecution": true, "limitCount": 2},
        "Map": {"limitPerExecution": true, "limitCount": 2}})");
    const auto run = [&] {
        Run("", {{"first", R"("priority": 1)"},
                 {"second", R"("priority": 2)"},
                 {"must", R"("priority": 3, "ignoresLimit": true)"}});
        return Join(",", CloseAll());
    };
    auto &unasked = Provide<UnaskedPopups, UnaskedPopups>();
    Open(ConfigOf(Gift, "asked for"));
    CloseAll();
    // The popup opened before this flag is set was asked for and takes no place. "news" takes one,
    // so the first run has room for one more and the second for none. "must" ignores the limit and
    // comes each time.
    unasked.areComing = true;
    Open(ConfigOf(Gift, "news"));
    CloseAll();
    EXPECT_EQ(run(), "first,must");
    EXPECT_EQ(run(), "must");
    // Loading a level empties the count, so both places are free again.
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    EXPECT_EQ(run(), "first,second,must");
}

// Popups that explain points ignore the limit, but they may not come later than third. Without
// news, rules 1 to 3 fill the places and rules 4 is dropped. After two news popups, rules 1 is
// third and rules 2 would be fourth. The offer comes last by priority and finds its limit of 1
// already used.
TEST_F(SequencesTest, RulesComeAsTheThirdPopupAtTheLatest) {
    const std::string rules = R"("ignoresLimit": true, "explainsPoints": true, "priority": )";
    const auto run = [&](std::string_view limits, int32_t news) {
        Configure(Format(R"({{"Map": {{"limitPerExecution": true, {0} }} }})", limits));
        std::vector<std::pair<std::string, std::string>> popups{{"offer", R"("priority": 9)"}};
        for (int32_t i = 0; i < news; ++i)
            popups.emplace_back(Format("news {0}", i), R"("ignoresLimit": true)");
        for (int32_t i = 1; i <= 4; ++i)
            popups.emplace_back(Format("rules {0}", i), rules + Format("{0}", i));
        // Asked in a statement of its own because CloseAll plays the run out, and the order in
        // which the arguments of the pair below are evaluated is not fixed.
        const bool wouldExplain = Run("", popups).WouldShowOneThat(&SequencedPopup::explainsPoints);
        return std::pair(wouldExplain, Join(",", CloseAll()));
    };
    EXPECT_EQ(run(R"("limitCount": 1)", 0), std::pair(true, std::string("rules 1,rules 2,rules 3")));
    EXPECT_EQ(run(R"("limitCount": 1)", 2), std::pair(true, std::string("news 0,news 1,rules 1")));
    // An enforced limit of 0 blocks even candidates that ignore limits, and the forecast has to
    // agree.
    EXPECT_EQ(run(R"("limitCount": 0, "enforcesLimitCount": true)", 1), std::pair(false, std::string()));
}

TEST_F(SequencesTest, TriggersRunOneAfterTheOther) {
    const Action count = [this] { ++timesComplete; };
    // The sequences below name this asset, so they wait on the same object that the test completes
    // by hand.
    auto &step = *Load<TriggerByHand>("step", R"({"type": "Tests.TriggerByHand"})");
    Make<ScriptableTriggerSequencer>(R"({"type": "ScriptableTriggerSequencer", "triggers": ["step"]})").Execute(count);
    EXPECT_EQ(timesComplete, 1) << "without a validator it runs nothing";

    auto &sequence = Make<ScriptableTriggerSequencer>(R"({"type": "ScriptableTriggerSequencer", "validator": "#yes",
        "triggers": ["step", "step"], "#yes": {"type": "ConstantValidator", "value": true}})");
    // The second Execute arrives while the first run is waiting. It must not add another run: two
    // calls of Complete, one per listed step, end everything with a single callback.
    sequence.Execute(count);
    sequence.Execute(count);
    step.Complete();
    EXPECT_EQ(timesComplete, 1);
    step.Complete();
    EXPECT_EQ(timesComplete, 2);
}

// A trigger that throws is reported and the next one still runs. Two broken triggers in two runs
// make the four errors.
TEST_F(SequencesTest, TriggersGoOnAfterWhateverFailed) {
    auto &sequence = Make<ScriptableTriggerSequencer>(R"({"type": "ScriptableTriggerSequencer", "validator": "#yes",
        "triggers": ["#broken", "#broken"], "#yes": {"type": "ConstantValidator", "value": true},
        "#broken": {"type": "Tests.BrokenTrigger"}})");
    // Swallows an error that escapes from the callback and returns the number of completions,
    // setting it back to 0 for the next run.
    const auto runs = [&](const Action &onComplete) {
        try {
            sequence.Execute(onComplete);
        } catch (const Error &) {
        }
        return std::exchange(timesComplete, 0);
    };
    // Even if the callback itself throws, the sequence must be left able to run again, which the
    // second call checks.
    EXPECT_EQ(runs([this] {
                  ++timesComplete;
                  throw Error("afterwards");
              }),
              1);
    EXPECT_EQ(runs([this] { ++timesComplete; }), 1);
    EXPECT_EQ(TakeErrors().size(), 4);

    // A validator that yields 2 instead of a truth value is reported, and completion still comes.
    Make<ScriptableTriggerSequencer>(R"({"type": "ScriptableTriggerSequencer", "validator": "#wrong",
        "#wrong": {"type": "ExpressionValidator", "evalExpression": "1 + 1"}})")
        .Execute([this] { ++timesComplete; });
    EXPECT_EQ(timesComplete, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("neither true nor false")));
}

// A campaign sequence asks for its triggers one by one, moving on when the manager answers. An
// open popup of another kind does not hold it up, but one of its own kind does until it closes.
TEST_F(SequencesTest, CampaignsWaitOnlyForTheirOwnKindsOfPopup) {
    struct Campaigns : ICRMv3Manager {
        void CheckTrigger(const std::string &trigger, Action done) override {
            asked.push_back(trigger);
            // Keeps the callback unanswered, so the test chooses when the campaign check ends.
            answer = done;
        }
        std::vector<std::string> asked;
        Action answer;
    };
    auto &campaigns = Provide<ICRMv3Manager, Campaigns>();
    Make<ScriptableCRMSequence>(R"({"type": "ScriptableCRMSequence", "popups": ["#a", "#b"],
        "#a": {"type": "ScriptableCRMSequencedPopup", "trigger": "a"}, "#b": {"type": "ScriptableCRMSequencedPopup", "trigger": "b"}})")
        .Execute([this] { ++timesComplete; });
    const auto config = ConfigOf(Gift, "gift");
    Open(config);
    // Calls a copy, because the answer to "a" leads straight to CheckTrigger for "b", which
    // overwrites the stored action while it would still be running.
    Action(campaigns.answer)();
    EXPECT_THAT(campaigns.asked, ElementsAre("a", "b"));
    // The open popup shares this config, so changing the type here turns it into one that the
    // sequence has to wait for.
    config->type = CanvasViewType::TEMPLATE_SALE_POPUP;
    Action(campaigns.answer)();
    EXPECT_EQ(timesComplete, 0);
    CloseAll();
    EXPECT_EQ(timesComplete, 1);
}

}
