/*
 * Drives a DefaultQuestManager through the lives of its quests, with hand-set structs in place of
 * most services around it. Start writes the definitions, then builds the manager; after that a
 * test changes the player's state, the configuration, the clock or another game's answer, and the
 * manager reacts in RunChecks or on an event. Saved reads the copy made at the last save, so a
 * change that was not saved fails the test. Recurring quests also need a time from ServersTime or
 * LastHeardTime before they can be activated.
 */
#include "Foundation/Json.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/configuration/HardcodedConfiguration.h"
#include "GameServices/configurationv2/HardcodedConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/quest/DefaultQuestManager.h"
#include "GameServices/quest/QuestTree.h"
#include "GameServices/quest/UpdateQuestsOp.h"
#include "GameServices/state/NullStateManager.h"
#include "GameServices/system/NullSystemServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::quest {

namespace {

using configuration::ConfigChangeType;
using testing::ElementsAre;
using testing::HasSubstr;

struct SettableConfiguration : configuration::NullConfiguration {
    Dictionary Data() const override { return tree; }
    using Configuration::RaiseChange;

    Dictionary tree;
};

struct SettableRoots : configurationv2::NullConfigurationV2 {
    Dictionary Gs() const override { return data::Data::Opt<Dictionary>(roots, "__gs", {}); }
    Dictionary GetConfig(std::string_view root) override { return data::Data::Opt<Dictionary>(roots, root, nullptr); }
    void SetConfig(std::string_view root, const Dictionary &data) override {
        roots.Set(root, data);
        RaiseConfigChanged(nullptr, [](const std::exception_ptr &error) { std::rethrow_exception(error); });
    }

    Dictionary roots;
};

// Remembers the state that was last saved.
struct SavingStateManager : state::NullStateManager {
    Dictionary UserState() const override { return tree; }
    // The copy is separate from tree, so later changes do not show in saved until the next save.
    void Update() override { saved = data::Data::Clone(tree); }
    // Runs the operation at once on the tree itself and then saves; an operation of another name
    // fails the test and changes nothing.
    void SyncOp(std::string_view name, const Dictionary &data) override {
        ASSERT_EQ(name, UpdateQuestsOp::Name);
        state::SyncOpServices services;
        UpdateQuestsOp().Execute(tree, data, services);
        Update();
    }
    void ChangeFromServer(const Dictionary &newTree) {
        tree = newTree;
        Raise(OnChange, {});
    }

    Dictionary tree = QuestTree("{level: 10, stats: {wins: 7}}");
    Dictionary saved;
};

// Keeps each callback until Answer, which also checks that exactly one request is open, so a test
// can look at a quest while it waits.
struct HeldOperations : async::AsyncOpManager {
    std::shared_ptr<async::AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &params,
                                                   AsyncOpCallback callback) override {
        EXPECT_EQ(std::string(name) + Json::Stringify(params), R"(quests.userState{"gid":"garden"})");
        waiting.push_back(callback);
        return nullptr;
    }
    void Answer(std::string_view response) {
        ASSERT_EQ(waiting.size(), 1u);
        // Emptied before the callback runs, so a request made inside the callback is kept for the
        // next Answer.
        std::exchange(waiting, {}).front()(QuestTree(response));
    }

    std::vector<AsyncOpCallback> waiting;
};

struct QuestTest : testing::Test {
    // OnStartup already gives the quests their records, so the definitions and the environment
    // have to be set before it.
    void Start(std::string_view definitions, std::string_view descriptor = "{version: 2}") {
        config.tree = {{"__gs", Dictionary{{"quests", QuestTree(definitions)}}}};
        environment.Init(QuestTree(descriptor));
        quests = di::MakeService<DefaultQuestManager>(sys, config, roots, player, parser, operations, environment);
        quests->OnStartup();
    }
    void Reconfigure(std::string_view path, const Value &value, ConfigChangeType type = ConfigChangeType::DELTA) {
        // Value(config.tree) shares the dictionary with tree, so Set changes the configuration
        // itself.
        data::Data::Set(Value(config.tree), path, value);
        // The engine's configuration service raises the event with the same arguments.
        config.RaiseChange(std::make_shared<configuration::ConfigChangedArgs>(type, std::vector<std::string>{"__gs"}));
    }
    // RunChecks comes first because ActivateQuest refuses a quest that is still Locked, even if
    // its unlock condition is met.
    void Play(const std::string &id) {
        quests->RunChecks();
        ASSERT_TRUE(quests->ActivateQuest(id));
    }
    void SetWins(int wins) {
        data::Data::Set(player.tree, "stats.wins", wins);
        quests->RunChecks();
    }
    template <typename T = int64_t>
    T Saved(const std::string &path) {
        return data::Data::Get<T>(player.saved, "quests." + path);
    }

    // Won at four more wins than at the start: from 7, ten wins give 3 of 4, or 75%, and eleven
    // complete it. A change of the definitions computes latest again but keeps start. The boolean
    // from no is not stored among the variables.
    static constexpr std::string_view fourWins = R"({wins: {unlock: {eval: "level", target: 10},
        vars: {start: {value: "stats.wins"}, latest: {value: "stats.wins", forceReconfig: true}, no: {value: "true"}},
        completion: {win: {eval: "stats.wins - start", target: 4}},
        rewards: {prize: {type: "coins", amount: 50}}}})";

    // This is 03:00 UTC, whatever the zone. A daily run that starts at 08:00 UTC is thus still
    // that of January 9, with five hours left.
    ManualClock clock{DateTime(2024, 1, 10, 3, 0), *TimeZone::Find("Europe/Berlin")};
    RecordedLog log;
    system::NullSystemServices sys;
    SettableConfiguration config;
    SettableRoots roots;
    SavingStateManager player;
    expr::EngineParser parser;
    HeldOperations operations;
    environment::DefaultEnvironment environment;
    // Declared last and so destroyed first, while the services it was built on still exist.
    std::unique_ptr<DefaultQuestManager> quests;
};

struct QuestVersionTest : QuestTest, testing::WithParamInterface<const char *> {};

}

TEST_P(QuestVersionTest, AQuestGoesFromLockedToItsReward) {
    Start(fourWins, GetParam());
    std::vector<int32_t> states;
    quests->OnQuestStateChanged.Add(
        [&](const QuestEventArgs &args) { states.push_back(quests->GetQuestState(args.Id)["state"].Get<int32_t>()); });
    EXPECT_EQ(Saved("wins.state"), QuestState::Locked);
    EXPECT_FALSE(quests->ActivateQuest("wins"));
    Play("wins");
    EXPECT_EQ(Json::Stringify(Saved<Dictionary>("wins.vars")), R"({"start":7,"latest":7})");

    SetWins(10);
    EXPECT_EQ(data::Data::Get<std::string>(quests->GetProgress("wins"), "win.label"), "75% done.");
    EXPECT_EQ(data::Data::Get<int>(quests->GetRawProgress("wins"), "win.progress"), 3);
    EXPECT_FALSE(quests->GetReward("wins"));
    SetWins(11);
    EXPECT_EQ(Saved("wins.state"), QuestState::Completed);
    EXPECT_EQ(Json::Stringify(quests->GetReward("wins")), R"({"prize":{"type":"coins","amount":50,"data":null}})");
    EXPECT_FALSE(quests->GetReward("wins"));

    quests->ResetQuest("wins");
    EXPECT_EQ(Json::Stringify(Saved<Dictionary>("wins.vars")), R"({"start":11,"latest":11,"recurrenceCount":1})");
    EXPECT_THAT(states, ElementsAre(1, 2, 4, 5, 0));

    player.ChangeFromServer(QuestTree("{quests: {wins: {state: 4}}}"));
    EXPECT_TRUE(quests->IsCompleted("wins"));
    player.ChangeFromServer(QuestTree("{level: 10, stats: {wins: 7}}"));
    Play("wins");
    EXPECT_THAT(log.Take(), testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(, QuestVersionTest, testing::Values("{version: 1}", "{version: 2}"));

TEST_F(QuestTest, WhatMeetsARequirement) {
    Start("{}");
    quests->SetSessionStore({{"seen", true}});
    const Dictionary globals{{"three", 3}, {"long", int64_t(3)}, {"owned", QuestTree("{hats: {red: 1}}")}};
    // Without a target the int 3 meets a requirement, but the same number as int64_t, the fraction
    // 0.5 and a text do not. With a target the value has to reach it, and three / 2 stays below 2.
    // A boolean is taken as it is, so the target 9 changes nothing. Each path under contains has
    // to be found, and an empty contains is not met.
    const std::pair<const char *, bool> cases[] = {
        {R"({eval: "three"})", true},
        {R"({eval: "long"})", false},
        {R"({eval: "long", target: 3})", true},
        {R"({eval: "three / 2", target: 2})", false},
        {R"({eval: "0.5"})", false},
        {R"({eval: "\"yes\""})", false},
        {R"({eval: "session.seen && now() == ts", target: 9})", true},
        {R"({eval: "for x in three: 1 - owned"})", false},
        {R"({eval: "installed"})", true},
        {R"({contains: {owned: "hats.red"}})", true},
        {R"({contains: {owned: "hats.red", three: "x"}})", false},
        {R"({contains: {}})", false},
    };
    // The evaluation writes here although the dictionary is const, since that does not cover its
    // contents. The loop variable x must not be left behind.
    const Dictionary variables;
    for (const auto &[requirement, isMet] : cases)
        EXPECT_EQ(quests->ParseAndEvalReq(QuestTree(requirement), globals, variables), isMet) << requirement;
    EXPECT_THAT(data::Data::GetKeys(variables), ElementsAre("ts")) << "they are saved, and nothing else stays in them";
    // Text that cannot be parsed throws, which sets a slip in the definition apart from a
    // condition that is not met.
    EXPECT_THROW(quests->ParseAndEvalReq(QuestTree(R"({eval: "1 2"})"), globals, nullptr), APIError);
}

TEST_F(QuestTest, AManualQuestWaitsAndCanFallBack) {
    // With manualcomplete a met condition leads to AbleToComplete, and losing it again, from 9
    // wins to 8, leads back to InProgress.
    Start(R"({hold: {unlock: {eval: "true"}, manualcomplete: true, completion: {c: {eval: "stats.wins > 8"}}}})");
    Play("hold");
    EXPECT_FALSE(quests->CompleteManualQuest("hold"));
    SetWins(9);
    EXPECT_EQ(Saved("hold.state"), QuestState::AbleToComplete);
    SetWins(8);
    EXPECT_EQ(Saved("hold.state"), QuestState::InProgress);
    SetWins(9);
    EXPECT_TRUE(quests->CompleteManualQuest("hold"));
    EXPECT_EQ(Saved("hold.state"), QuestState::Completed);
}

TEST_F(QuestTest, ADailyQuestExpiresWithItsOpenSubquests) {
    // day and open name each other as subquests, so a walk through them must not go round forever.
    // To expire, day needs both the time past expiresAt and done in state 4, Completed.
    Start(R"({day: {recurrence: {start: "2024/01/01 00:00:00", freq: "DAILY", count: -1, duration: "1:0:0:0"},
                    vars: {expiresAt: {value: "recurrenceStart + 86400000"}},
                    expiration: {eval: "ts > expiresAt && done.state == 4"}, subquests: ["open", "done"]},
              open: {subquests: ["day"]}, done: {}})");
    quests->RunChecks();
    EXPECT_FALSE(quests->ActivateQuest("day")) << "the device's clock may be wrong";
    ServersTime::Hear(clock.UtcNow());
    Play("day");
    // 1704787200000 is January 9, 08:00 UTC: with no zone in the rule, its midnight is read at
    // UTC-8. Counted from January 1, this is the ninth run.
    EXPECT_EQ(Saved("day.vars.expiresAt") - 86'400'000, 1704787200000);
    EXPECT_EQ(Saved("day.vars.recurrenceCount"), 9);
    EXPECT_EQ(quests->GetTimeToExpiration("day"), 5 * 3'600'000);
    EXPECT_EQ(quests->GetTimeToExpiration("open"), -1);

    // Without this, day would not expire. As a completed quest, done then stays out of the expired
    // ones, while open goes with day.
    quests->ForceComplete("done");
    clock.Advance(TimeSpan::FromHours(25));
    quests->RunChecks();
    EXPECT_THAT(data::Data::GetKeys(quests->GetQuestStates(QuestState::Expired)), ElementsAre("day", "open"));
    EXPECT_EQ(Saved("day.vars.recurrenceCount"), 10);
    quests->ResetQuest("day");
    EXPECT_EQ(quests->GetQuestStates(QuestState::Locked).Count(), 3u);

    // Summer time adds 60 minutes to baseMin. At 02:00 on March 10 the base of -480 still holds,
    // and at 01:59 on November 3 still -420.
    const Dictionary pacific{{"baseMin", -480}, {"DST", "US"}};
    EXPECT_EQ(DefaultQuestManager::ParseTimezoneOffset(pacific, DateTime(2024, 3, 10, 2, 0)), -480);
    EXPECT_EQ(DefaultQuestManager::ParseTimezoneOffset(pacific, DateTime(2024, 11, 3, 1, 59)), -420);
}

TEST_F(QuestTest, RunsAreCountedAnewInEachRoundOfTheEvent) {
    ServersTime::Hear(clock.UtcNow());
    Start(R"({cake: {recurrence: {start: "2024/01/01 00:00:00", freq: "DAILY", count: -1, duration: "1:0:0:0"},
                     vars: {startTime: {value: "0 + recurrenceStart"}}}, run: {mainQuest: "cake", unlock: {eval: "level", target: 10}}})");
    int64_t firstRound = 0;
    for (const int32_t day : {0, 1}) {
        for (const int32_t run : {1, 2}) {
            // cake goes first, so that its startTime belongs to the current day when run is
            // played.
            for (const std::string id : {"cake", "run"}) {
                quests->ResetQuest(id);
                Play(id);
                EXPECT_EQ(Saved(id + ".run"), run);
            }
        }
        EXPECT_EQ(Saved("run.round"), Saved("cake.vars.startTime"));
        // On day 0 the saved value is stored in firstRound and compared with itself; the real
        // check comes on day 1, when the round must be one day later.
        EXPECT_EQ(Saved("run.round"), day == 0 ? firstRound = Saved("run.round") : firstRound + 86'400'000);
        clock.Advance(TimeSpan::FromDays(1));
    }
}

TEST_F(QuestTest, WithoutAConnectionQuestsStandAtTheLastTimeThatWasHeard) {
    const int64_t heard = clock.UnixMilliseconds();
    // A restored time lets the quest be activated without a connection, but it stands still: the
    // nine days on the device's clock do not count until the server is heard.
    LastHeardTime::Restore(heard);
    clock.Advance(TimeSpan::FromDays(9));
    Start(R"({day: {recurrence: {start: "2024/01/01 00:00:00", freq: "DAILY", count: -1, duration: "1:0:0:0"},
                    vars: {begun: {value: "0 + ts"}, expiresAt: {value: "recurrenceStart + 86400000"}},
                    expiration: {eval: "ts > expiresAt"}}})");
    Play("day");
    EXPECT_EQ(Saved("day.vars.begun"), heard);
    EXPECT_EQ(quests->GetTimeToExpiration("day"), 5 * 3'600'000);
    quests->RunChecks();
    EXPECT_EQ(Saved("day.state"), QuestState::InProgress);
    ServersTime::Hear(clock.UtcNow());
    quests->RunChecks();
    EXPECT_EQ(Saved("day.state"), QuestState::Expired);
}

TEST_F(QuestTest, NewDefinitionsKeepProgressReopenRewardsAndHideTheRest) {
    Start(fourWins);
    std::vector<std::string> heard;
    quests->RewardConfigChanged.Add(
        [&](const QuestEventArgs &args) { heard.push_back("reward " + args.IdList.at(0)); });
    quests->QuestRemoved.Add([&](const QuestEventArgs &args) { heard.emplace_back(args.QuestObj["id"].AsText()); });
    Play("wins");
    SetWins(9);
    // OVERLAY is not taken up, so other stays unknown although the tree holds it; the DELTA change
    // brings it in.
    Reconfigure("__gs.quests.other", Dictionary(), ConfigChangeType::OVERLAY);
    EXPECT_FALSE(quests->GetQuestState("other"));
    Reconfigure("__gs.quests.other", Dictionary());
    EXPECT_EQ(Json::Stringify(Saved<Dictionary>("wins.vars")), R"({"start":7,"latest":9})");
    EXPECT_EQ(Saved("other.state"), QuestState::Locked);

    SetWins(11);
    EXPECT_TRUE(quests->GetReward("wins"));
    // A new rewardsVersion opens a quest that was already paid, so its reward can be fetched
    // again.
    Reconfigure("__gs.quests.wins.rewardsVersion", 2);
    EXPECT_TRUE(quests->GetReward("wins"));
    Reconfigure("__gs.quests.other", nullptr);
    EXPECT_EQ(Saved("wins.state"), QuestState::RewardsGranted);
    EXPECT_FALSE(player.saved["quests"].AsDictionary().Has("other")) << "nothing was done in it";
    // wins is hidden, but there was progress in it, so unlike other it is not reported as removed.
    Reconfigure("__gs", Dictionary(), ConfigChangeType::FULL_SYNC);
    EXPECT_FALSE(quests->IsCompleted("wins"));
    EXPECT_THAT(heard, ElementsAre("reward wins", "other"));
}

TEST_F(QuestTest, OfAllQuestsOnlyTheOneWithTheSlipStandsStill) {
    // substr(1) cuts the opening brace of fourWins, so wins joins this dictionary, behind the two
    // faulty quests.
    Start(R"({locked: {unlock: {eval: "level >= ("}}, running: {unlock: {eval: "level > 1"},
        completion: {win: {eval: "stats.wins >= ("}}}, )" +
          std::string(fourWins.substr(1)));
    quests->RunChecks();
    ASSERT_TRUE(quests->ActivateQuest("running"));
    Play("wins");
    SetWins(11);
    EXPECT_EQ(Saved("wins.state"), QuestState::Completed);
    EXPECT_EQ(Saved("running.state"), QuestState::InProgress);
    // Each quest is logged once, however often it is checked.
    EXPECT_THAT(log.Take(),
                ElementsAre(HasSubstr("The quest locked stands still"), HasSubstr("The quest running stands still")));

    // A sound quest follows each faulty one and must still get its record. Its name changes, so a
    // record from the first round cannot pass for one of the second.
    const struct {
        const char *definition, *behind, *problem;
    } slips[] = {
        {R"({subquests: ["missing"]})", "first", "Error. Subquest missing was not defined in the quest config."},
        {R"({vars: {start: {value: "stats.wins >= ("}}})", "second", "Expression error"},
    };
    for (const auto &[definition, behind, problem] : slips) {
        Reconfigure("__gs.quests", Dictionary{{"running", QuestTree(definition)}, {behind, Dictionary()}});
        EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(problem)));
        EXPECT_TRUE(player.saved["quests"].AsDictionary().Has(behind));
    }
}

TEST_F(QuestTest, ARecordWaitsForADefinitionThatIsMissingUntilAWeekAfterItsEnd) {
    // expiresAt is January 11, 03:00 UTC, one day after the start of the clock. No expiration is
    // defined, so pass stays InProgress after it.
    const std::string_view definitions =
        R"({pass: {unlock: {eval: "true"}, vars: {expiresAt: {value: "1704942000000"}}},
                                             always: {unlock: {eval: "true"}}})";
    ServersTime::Hear(clock.UtcNow());
    Start(definitions);
    std::vector<std::string> removed;
    quests->QuestRemoved.Add([&](const QuestEventArgs &args) { removed.emplace_back(args.QuestObj["id"].AsText()); });
    Play("pass");
    Play("always");
    quests->GetQuestState("pass").Set("bought", true);
    for (const Value &missing : {Value(Dictionary()), Value()}) {
        Reconfigure("__gs.quests", missing);
        quests->RunChecks();
        EXPECT_FALSE(quests->GetQuestState("pass"));
        Reconfigure("__gs.quests", QuestTree(definitions));
        EXPECT_TRUE(Saved<bool>("pass.bought"));
        EXPECT_EQ(Saved("pass.state"), QuestState::InProgress);
    }

    // The quest ends a day later, and its record is removed a week after that.
    clock.Advance(TimeSpan::FromDays(7.9));
    // This is 6.9 days after the end, so the record still waits; 0.2 days more make it 7.1. always
    // has no expiresAt and is kept.
    Reconfigure("__gs.quests", nullptr);
    EXPECT_THAT(removed, ElementsAre());
    clock.Advance(TimeSpan::FromDays(0.2));
    Reconfigure("__gs.quests", Dictionary());
    EXPECT_THAT(removed, ElementsAre("pass"));
    EXPECT_THAT(data::Data::GetKeys(player.saved["quests"]), ElementsAre("always"));
}

TEST_F(QuestTest, WhatIsLongOverIsForgottenAsSoonAsTheTimeIsKnown) {
    Start(R"({cup: {unlock: {eval: "true"}, vars: {expiresAt: {value: "1704942000000"}}}})");
    Play("cup");
    clock.Advance(TimeSpan::FromDays(30));
    Reconfigure("__gs.quests", Dictionary());
    EXPECT_TRUE(player.saved["quests"].AsDictionary().Has("cup"));
    // Hearing the time is enough to remove the record and save, without RunChecks.
    ServersTime::Hear(clock.UtcNow());
    EXPECT_FALSE(player.saved["quests"].AsDictionary().Has("cup"));
}

TEST_F(QuestTest, DefinitionsCanComeFromARootOfTheVersionedConfiguration) {
    Start(fourWins);
    // Set raises no event, so tasks must be in place before SetConfig announces the root that
    // points to it.
    roots.roots.Set("tasks", QuestTree("{task: {}}"));
    roots.SetConfig("__gs", QuestTree(R"({quests: {UseConfigV2: true, ConfigRoot: "tasks"}})"));
    Reconfigure("__gs.quests.ignored", Dictionary());
    EXPECT_THAT(data::Data::GetKeys(player.saved["quests"]), ElementsAre("task"));
    // Without a ConfigRoot the definitions lie beside UseConfigV2 itself, which is not taken for a
    // quest.
    roots.SetConfig("__gs", QuestTree("{quests: {UseConfigV2: true, own: {}}}"));
    EXPECT_THAT(data::Data::GetKeys(player.saved["quests"]), ElementsAre("own"));
}

TEST_F(QuestTest, RewardsComeFromTheDefinitionOrTheStateAndAreNotLostToAMistake) {
    player.tree.Set("gift", QuestTree(R"({hat: {type: "hat", value: 1}})"));
    // Each reward gets its values in another way: old has a source that leads nowhere and falls
    // back to its own type and value, path reads the player's state, and computed evaluates its
    // source against the definition. broken lacks a type, which holds back the other three as
    // well.
    Start(R"({q: {table: {best: {type: "gem", amount: 9}},
                  rewards: {old: {type: "coins", value: 5, source: "no.such"}, path: {source: "gift.hat"},
                            computed: {source: "table[\\\"best\\\"]", useExpr: true}, broken: {amount: 1}}}})");
    quests->ForceComplete("q");
    EXPECT_FALSE(quests->GetReward("q"));
    EXPECT_THAT(log.Take(), testing::Contains(testing::StartsWith("rewards and/or rewardsVersion")));

    // The reward "broken" still lacks its type, so the quest can't be paid again yet.
    Reconfigure("__gs.quests.q.rewards.broken.amount", 2);
    EXPECT_EQ(Saved("q.state"), QuestState::RewardsGranted);
    Reconfigure("__gs.quests.q.rewards.broken.type", "jam");
    EXPECT_EQ(Json::Stringify(quests->GetReward("q")),
              R"({"old":{"type":"coins","amount":5,"data":null},"path":{"type":"hat","amount":1},)"
              R"("computed":{"type":"gem","amount":9},"broken":{"type":"jam","amount":2,"data":null}})");
    Reconfigure("__gs.quests.other", Dictionary());
    EXPECT_EQ(Saved("q.state"), QuestState::RewardsGranted);
}

TEST_F(QuestTest, AQuestInAnotherGameGoesByThatGamesState) {
    Start(R"({visit: {xPromoGameId: "garden", unlock: {eval: "true"}, vars: {start: {value: "level"}},
                      completion: {there: {eval: "installed"}, rise: {eval: "level - start", target: 2}}}})");
    const auto atLevel = [](int level) { return "{r: {userState: {level: " + ToText(level) + "}}}"; };
    // A failure reported in place of the answer and one inside it both leave the quest Available,
    // so Play can be tried again.
    for (const char *failure : {R"({_error: {message: "Timeout"}})", R"({r: {error: {code: 404}}})"}) {
        Play("visit");
        operations.Answer(failure);
        EXPECT_EQ(Saved("visit.state"), QuestState::Available);
    }
    Play("visit");
    operations.Answer(atLevel(3));
    EXPECT_EQ(Saved("visit.xPromoVars.start"), 3);

    // The quest goes back to Available and garden is asked again, but the start of 3 is kept:
    // level 4 gives 1 of 2, or 50%, where a new start would give 0.
    Reconfigure("__gs.quests.visit.rewardsVersion", 1);
    EXPECT_EQ(Saved("visit.state"), QuestState::Available);
    operations.Answer(atLevel(4));
    quests->RunChecks();
    EXPECT_EQ(data::Data::Get<int>(quests->GetProgress("visit"), "rise.progress"), 50);
    // This event makes the manager ask once more, or Answer would find no open request. Level 5
    // then reaches the target, 5 - 3 = 2.
    sys.NotifyEvent("mapReady");
    operations.Answer(atLevel(5));
    quests->RunChecks();
    EXPECT_EQ(Saved("visit.state"), QuestState::Completed);
}

}
