/*
 * Tests how quest models are built from configuration text, move through their states, pay rewards
 * and end by time. A test hands JSON to StartQuests, changes the values that its expressions read,
 * lets the change take effect with Check or Step, and then compares states, logged events, granted
 * rewards and reported errors. TakeLog and TakeErrors hand over what has gathered since their last
 * call, so where they stand decides what an expectation sees. Small model types beside the tests
 * are the classes that className refers to. The last test turns to timeboxes, whose models are
 * copied from a template.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/EventKit/Quests/BaseQuestStandardizedEventLayer.h"
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/EventKit/Quests/QuestGuides.h"

#include "Engine/LiveEvents/EventModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

struct PlainQuest : BaseQuestModel {
    static void Describe(TypeDescription<PlainQuest> type) { type.Base<BaseQuestModel>(); }
};
DESCRIBED_TYPE(PlainQuest, "Tarrowby.PlainQuest")

struct QuestLifeTest : QuestsTest {
    // Gives the type a second name, so className may say "Party" or "PlainQuest" for the same C++
    // type.
    QuestLifeTest() { Add<PlainQuest>("Party"); }

    // Logs the events of quests from now on.
    void WriteDown() {
        // Expiry has no handler here, so a quest that expires leaves no line in the log.
        Write<QuestModelCreated>("created");
        Write<QuestModelRemoved>("removed");
        Write<QuestModelActivated>("activated");
        Write<QuestModelCompleted>("completed");
        Services::Event()->AddEventHandler<QuestStateReset>(
            [this](QuestStateReset &event) { log.push_back("reset " + event.Key); });
    }
    template <typename Event>
    void Write(std::string what) {
        // The handler runs after Write has returned, so it holds its own copy of the word. It
        // reaches the log through this and so depends on the fixture being alive.
        Services::Event()->AddEventHandler<Event>(
            [this, what](Event &event) { log.push_back(what + " " + event.QuestModel->Id()); });
    }
    // Leaves the log empty, so the next call returns just the events that came in between.
    std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

    std::vector<std::string> log;
};

TEST_F(QuestLifeTest, ModelsComeAndGoWithTheConfiguration) {
    WriteDown();
    const char *party = R"({party: {className: "PlainQuest", subquests: ["a", "b"], unlock: {eval: "1 == 2"}},
        a: {className: "Party", subquests: ["c"], unlock: {eval: "1 == 2"}},
        b: {className: "PlainQuest", unlock: {eval: "1 == 2"}}, c: {className: "PlainQuest", unlock: {eval: "1 == 2"}},
        odd: {className: "Unknown", unlock: {eval: "1 == 2"}}})";
    StartQuests(party);
    // A subquest is created before the quest that names it: party needs a and b, and a needs c,
    // which gives c, a, b, party. The quest odd names an unregistered class and gets no model.
    EXPECT_THAT(TakeLog(), ElementsAre("created c", "created a", "created b", "created party"));
    EXPECT_EQ(Quest<PlainQuest>("party").GetSubQuests<PlainQuest>().at("a"), &Quest<PlainQuest>("a"));
    Quest<PlainQuest>("c").RefreshLastProgress();

    // Turns false once the removed model is destroyed, which is checked one Step after its removal
    // was logged.
    const Ref<PlainQuest> gone = &Quest<PlainQuest>("b");
    Configure(R"({c: {className: "PlainQuest", unlock: {eval: "1 == 2"}},
        d: {className: "PlainQuest", unlock: {eval: "1 == 2"}}})");
    Step();
    // The quest c stands in both configurations, so its model is neither removed nor created
    // again.
    EXPECT_THAT(TakeLog(), testing::UnorderedElementsAre("removed a", "removed b", "removed party", "created d"));
    Step();
    EXPECT_FALSE(gone);
    EXPECT_THAT(gs::data::Data::GetKeys(State()["quests"]), testing::UnorderedElementsAre("c", "d"))
        << "None had begun";
}

TEST_F(QuestLifeTest, QuestsThatNameEachOtherAreStopped) {
    StartQuests(R"({egg: {className: "PlainQuest", subquests: ["hen"], unlock: {eval: "1 == 2"}},
        hen: {className: "PlainQuest", subquests: ["egg"], unlock: {eval: "1 == 2"}}})");
    // What egg must list depends on hen: if hen's entry for its subquest holds a model, egg lists
    // hen, and if the entry is null, egg lists nothing. Either way hen's map needs an entry,
    // because begin() is dereferenced.
    EXPECT_EQ(Quest<PlainQuest>("egg").SubQuestIds(),
              Quest<PlainQuest>("hen").GetSubQuests<PlainQuest>().begin()->second ? std::vector<std::string>{"hen"}
                                                                                  : std::vector<std::string>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("own subquest: egg > hen > egg")));
}

TEST_F(QuestLifeTest, AQuestIsBegunPaidAndComesAgain) {
    State().Set("pies", 0);
    TestRewards rewards;
    rewards.Add("Coins");
    // With pies at 0, bake begins with start = 0 and so needs pies = 2. The quest held completes
    // at 1 pie but has a rule on its Completed state, and odd has a rule that can't be read as a
    // number.
    StartQuests(R"({
        bake: {className: "PlainQuest", unlock: {eval: "pies >= 0"}, vars: {start: {value: "0 + pies"}}, resettable: true,
               completion: {all: {eval: "pies - start", target: 2}}, rewards: {prize: {type: "Coins", amount: 50}}},
        step: {className: "PlainQuest", mainQuest: "bake", unlock: {eval: "pies >= 1"}, completion: {all: {eval: "pies >= 1"}}},
        held: {className: "PlainQuest", unlock: {eval: "pies >= 0"}, completion: {all: {eval: "pies >= 1"}},
               stateChangeRules: {Completed: {IsAllowed: 5}}, rewards: {prize: {type: "Coins", amount: 7}}},
        odd: {className: "PlainQuest", unlock: {eval: "pies >= 1"}, stateChangeRules: {InProgress: {IsAllowed: "soon"}}},
        own: {className: "PlainQuest", std: true, unlock: {eval: "pies >= 0"}}})");
    PlainQuest &bake = Quest<PlainQuest>("bake");
    EXPECT_TRUE(bake.IsActive());
    EXPECT_EQ(Quest<PlainQuest>("own").State(), QuestModelState::Available) << "it is moved on by its own model";
    EXPECT_EQ(bake.LastCompletionTracked(), -1);

    struct Judge : ContextualAssetValidator {
        // The context carries the value written beside IsAllowed in the configuration, 5 for held.
        // The cast to a reference throws if another kind of context arrives.
        bool IsDataValid(const IContext *const &context) override {
            return Convert<int64_t>(dynamic_cast<const GenericContext &>(*context).Object()) == judged;
        }
        int64_t judged = 0;
    };
    const Owned<Judge> judge = CreateAsset<Judge>();
    ServiceRef<QuestStateChangeRules>()->RegisterRequirement("IsAllowed", judge.get());
    // The log starts after StartQuests, so the first activation of bake is not in it.
    WriteDown();
    State().Set("pies", 1);
    Check();
    EXPECT_THAT(TakeLog(), ElementsAre("activated step", "completed step"));
    EXPECT_TRUE(bake.MilestoneReached()) << "it was a step of this one";
    EXPECT_TRUE(bake.HasProgressed());
    // One pie of the two needed: (1 - 0) / 2.
    EXPECT_EQ(bake.Progress(), 0.5f);
    bake.RefreshLastProgress();
    EXPECT_FALSE(bake.HasProgressed() || bake.MilestoneReached());
    // The state is Completed, yet neither the event nor the reward has come out: judged is still 0
    // and the rule asks for 5.
    EXPECT_EQ(Quest<PlainQuest>("held").State(), QuestModelState::Completed);
    EXPECT_EQ(rewards.TakeGranted(), "");

    // Must be set before Check, which asks the judge again and now lets held go on to its reward.
    judge->judged = 5;
    State().Set("pies", 2);
    Check();
    EXPECT_THAT(TakeLog(), testing::IsSupersetOf({"completed bake", "reset bake", "activated bake", "completed held"}));
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 50, Coins: 7");
    // The reset works out start anew as 0 + 2, so pies - start is 0 again. Without that the quest
    // would complete and pay once more in the Check below.
    EXPECT_EQ(bake.Progress(), 0);
    Check();
    EXPECT_THAT(TakeLog(), ElementsAre());
    EXPECT_EQ(rewards.TakeGranted(), "");
    EXPECT_EQ(Quest<PlainQuest>("odd").State(), QuestModelState::Available);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("QuestStateController"))) << "its rule is no number";
}

TEST_F(QuestLifeTest, WhatHasEndedCanBeSeenForAWhileBeforeItComesAgain) {
    State().Set("pies", 0);
    // The text breaks off before the value of resettableAfter. The line that uses it adds the
    // number and the closing brace.
    const std::string pie = R"({className: "PlainQuest", unlock: {eval: "pies < 1"}, vars: {expiresAt: {value: "5000"}},
        expiration: {eval: "pies > 0"}, expQuestState: false, resettable: true, resettableAfter: )";
    StartQuests("{short: " + pie + "1000}, long: " + pie + "9000000000000}}");
    WriteDown();
    State().Set("pies", 1);
    Check();
    // Both expire when pies becomes 1. For short, 5000 + 1000 is long past, so it is reset at
    // once; for long, the sum lies centuries ahead. The reset quest is not activated, since its
    // unlock wants pies < 1.
    EXPECT_THAT(TakeLog(), ElementsAre("reset short"));
    EXPECT_EQ(Quest<PlainQuest>("long").State(), QuestModelState::Expired);
}

TEST_F(QuestLifeTest, ARewardWithoutATypeHoldsUpNothing) {
    StartQuests(R"({odd: {className: "PlainQuest", unlock: {eval: "1 == 1"}, completion: {all: {eval: "1 == 1"}},
        rewards: {prize: {amount: 5}}}})");
    EXPECT_EQ(Quest<PlainQuest>("odd").State(), QuestModelState::RewardsGranted) << "it is over";
}

TEST_F(QuestLifeTest, APrizeWithoutANameOfItsOwnIsReported) {
    TestRewards rewards;
    int32_t coins = 0;
    // Counts the payments itself, so coins shows how often a prize was really applied and not just
    // how often Pay was called.
    rewards.Add("Coins").afterApply = [&] {
        State().Set("wallet", Dictionary{{"Coins", Dictionary{{"soft", coins += 5}}}});
    };
    StartQuests(R"({party: {className: "PlainQuest", unlock: {eval: "1 == 2"}}})");
    PlainQuest &party = Quest<PlainQuest>("party");
    // The third name repeats the first. That payment is refused and reported, so coins ends at 2 *
    // 5 = 10.
    for (const std::string_view name : {"first", "second", "first"})
        party.Pay(name, {{"Coins", 5}});
    EXPECT_EQ(coins, 10);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("first")));
    // Goes past Pay, so no prize name has been given when the quest is asked for its reward
    // source.
    rewards->Apply("Coins", 5, party.RewardSource());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("party pays a prize without a name")));
}

TEST_F(QuestLifeTest, AQuestRemembersOverARestart) {
    // The mainQuest is a number where a quest id belongs, and the quest must start all the same.
    const char *quests = R"({q: {className: "PlainQuest", unlock: {eval: "1 == 1"}, mainQuest: 5,
        data: {priority: 5, name: "12", list: [1], no: null, word: "x"}}})";
    StartQuests(quests);
    PlainQuest *quest = &Quest<PlainQuest>("q");
    EXPECT_EQ(quest->MapBadgePriority(), 5);
    EXPECT_EQ(quest->ConfigData<int32_t>("name", 1), 12);
    EXPECT_EQ(quest->ConfigData<int32_t>("word", 1), 1);
    // Asks through the interface as well, because both ways must fall back to 1 and report the
    // unreadable word. That makes the two errors below.
    EXPECT_EQ(static_cast<const IHasConfigData *>(quest)->ConfigData<int32_t>("word", 1), 1);
    EXPECT_THAT(TakeErrors(), SizeIs(2));
    EXPECT_EQ(quest->ConfigData<int32_t>("no", 1), 1);
    quest->SetStateData("wins", int64_t(3));
    quest->SetStateDataAtPath("stars", 2, {"levels", "seven"});
    quest->SetVarsData("expiresAt", clock.UnixMilliseconds() + 5000);
    EXPECT_EQ(quest->TimeLeft(), 5000);

    Restart();
    StartQuests(quests);
    // The restart builds a new model, so the earlier pointer must not be used any more.
    quest = &Quest<PlainQuest>("q");
    EXPECT_TRUE(quest->IsActive());
    EXPECT_EQ(quest->GetStateData<int32_t>("wins", 0), 3);
    EXPECT_EQ(quest->GetStateDataAtPath<int32_t>("stars", 0, {"levels", "seven"}), 2);
    EXPECT_EQ(quest->GetStateDataAtPath<int32_t>("stars", 9, {"levels", "eight"}), 9);
    // Allows for up to a second of the 5000 ms to pass during the restart.
    EXPECT_GT(quest->TimeLeft(), 4000);

    EventModelManager events;
    EXPECT_EQ(events.GetEventById("q"), quest);
    EXPECT_EQ(events.GetFirstEventByTypeName("PlainQuest"), quest);
    EXPECT_EQ(events.GetEventsByType<IBaseQuestModel>().size(), 1u);
    // Asking by Type does not find the quest under its base class, while the template call above
    // finds it by an interface.
    EXPECT_TRUE(events.GetEventsByType(Type::Of<BaseQuestModel>()).empty());
    // A quest that exists but has another type throws instead of giving null.
    EXPECT_THROW(events.GetEventById<BaseTBQuestModel>("q"), CastError);
}

// A quest whose end is left to QuestTerminationControl. EventComplete is false throughout, so
// completion can't end it, and the blocker is read from the state data, where a test can switch it
// on and off.
struct StandardQuest : BaseStandardizedQuestModel {
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    QuestModelManager &questModelManager) override {
        BaseStandardizedQuestModel::Initialize(id, questManager, questModelManager);
        TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
        // A model built anew for a started event may already be past its end, so it is checked at
        // once. The base must be initialized before this.
        if (EventWasStarted())
            TerminationChecker->CheckTermination();
    }
    bool EventComplete() const override { return false; }
    void StartEvent() override { SetEventWasStarted(true); }
    void TerminateEvent() override { SetIsTerminated(true); }
    bool HasTerminationBlockers() const override { return GetStateData<bool>("hasPrize", false); }
    PlayerFacingStates CurrentState() const override { return {}; }
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    static void Describe(TypeDescription<StandardQuest> type) { type.Base<BaseStandardizedQuestModel>(); }
};
DESCRIBED_TYPE(StandardQuest, "Tarrowby.StandardQuest")

struct EndedQuestTest : QuestsTest {
    EndedQuestTest() { Add<StandardQuest>(); }

    // Starts the game an hour after a started quest has ended.
    StandardQuest &StartAfterItsEnd() {
        const char *quests = R"({q: {className: "StandardQuest", unlock: {eval: "1 == 1"}}})";
        StartQuests(quests);
        Quest<StandardQuest>("q").StartEvent();
        Quest<StandardQuest>("q").SetVarsData("startAt", clock.UnixMilliseconds());
        Quest<StandardQuest>("q").SetVarsData("endAt", clock.UnixMilliseconds() + 1000);
        Restart();
        clock.Advance(TimeSpan::FromSeconds(3600));
        Restart();
        Player().Sessions().SetCurrentStartAt(DateTime::UtcNow().UnixSeconds());
        // The quests start again only after the hour has passed, so the new model finds an end
        // that is already about 3599 seconds old.
        StartQuests(quests);
        return Quest<StandardQuest>("q");
    }
};

TEST_F(EndedQuestTest, GoesAfterTenMinutesOfPlay) {
    StandardQuest &quest = StartAfterItsEnd();
    EXPECT_TRUE(quest.IsActive());
    EXPECT_TRUE(quest.IsOnLowTime());
    // Nine minutes are too few. The two further steps make eleven and pass the limit of ten.
    Step(9, TimeSpan::FromSeconds(60));
    EXPECT_TRUE(quest.IsActive());
    Step(2, TimeSpan::FromSeconds(60));
    EXPECT_FALSE(quest.IsActive());
}

TEST_F(EndedQuestTest, GoesAtTheSecondLevelButNotWithAPrize) {
    StandardQuest &quest = StartAfterItsEnd();
    quest.SetStateData("hasPrize", true);
    // Two levels would be enough to end the quest, but the prize holds it. Once the prize is gone,
    // no third level is needed.
    Load(1);
    Load(1);
    Step(5);
    EXPECT_TRUE(quest.IsActive());
    quest.SetStateData("hasPrize", false);
    Step(2);
    EXPECT_FALSE(quest.IsActive());
}

TEST_F(EndedQuestTest, AStepHasTheTimesOfItsMainQuest) {
    StartQuests(
        R"({main: {className: "StandardQuest", unlock: {eval: "1 == 1"}, vars: {startTime: {value: "86400000"}}},
        step: {className: "StandardQuest", mainQuest: "main", unlock: {eval: "1 == 2"}},
        egg: {className: "StandardQuest", mainQuest: "hen", unlock: {eval: "1 == 2"}},
        hen: {className: "StandardQuest", mainQuest: "egg", unlock: {eval: "1 == 2"}}})");
    // The quest step has no startTime of its own. It takes 86400000 ms from main, which is one day
    // after 1970-01-01, even though it is still locked.
    EXPECT_EQ(Quest<StandardQuest>("step").StartDate(), "1970-01-02");
    EXPECT_EQ(Quest<StandardQuest>("egg").StartTime(), 0);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("main quests of each other")));
    // The circle is reported at the first question only; asking again gives 0 without another
    // error.
    EXPECT_EQ(Quest<StandardQuest>("egg").StartTime(), 0);
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

struct GameQuest : BaseTBQuestModel {
    static void Describe(TypeDescription<GameQuest> type) { type.Base<BaseTBQuestModel>(); }
};
DESCRIBED_TYPE(GameQuest, "Tarrowby.GameQuest")

TEST_F(QuestsTest, ALayerAndGuidesKeepTheirBooksInTheQuest) {
    Add<GameQuest>();
    State().Set("pies", 0);
    StartQuests(R"({q: {className: "GameQuest", unlock: {eval: "pies >= 1"}, data: {ftue_show_count: 2},
        completion: {all: {eval: "pies >= 2"}}, manualcomplete: true}})");
    GameQuest &quest = Quest<GameQuest>("q");
    const auto layer = CreateAsset<BaseQuestStandardizedEventLayer>();
    EXPECT_EQ(layer->CurrentState(), PlayerFacingStates::LOCKED);
    layer->SetEventModel(&quest);
    // Setting the same model twice must not subscribe twice, or the two changes counted below
    // would be four.
    layer->SetEventModel(&quest);
    int changes = 0;
    layer->StateChanged.Add([&] { ++changes; });
    State().Set("pies", 1);
    Check();
    EXPECT_EQ(layer->CurrentState(), PlayerFacingStates::PROGRESS);
    EXPECT_EQ(changes, 2) << "from locked over available";
    State().Set("pies", 2);
    Check();
    // Because of manualcomplete the quest stops here instead of completing by itself. The layer
    // shows the same state as before, so StateChanged stays quiet.
    EXPECT_EQ(quest.State(), QuestModelState::AbleToComplete);
    EXPECT_EQ(changes, 2) << "which is all the same to the player";

    const auto guide = CreateAsset<SnoozableQuestFtue>();
    EXPECT_TRUE(guide->ShouldShow(&quest, true));
    guide->Snooze(&quest);
    EXPECT_FALSE(guide->ShouldShow(&quest, false));
    // Sets the servers' time back by 31 days, which leaves the snooze lying in the future. Such a
    // snooze must not hide the guide for a month.
    ServersTime::Hear(ServersTime::Now().AddDays(-31));
    Step();
    EXPECT_TRUE(guide->ShouldShow(&quest, false)) << "that was by a clock that was a month ahead";
    for (int time = 0; time < 2; ++time) {
        guide->Snooze(&quest);
        EXPECT_FALSE(guide->ShouldShow(&quest, false));
        // This is 399 seconds short of a full day and yet enough for a snooze to run out.
        Step(1, TimeSpan::FromSeconds(86001));
    }
    EXPECT_FALSE(guide->CanSnooze(&quest));
    EXPECT_TRUE(guide->ShouldShow(&quest, true));
    EXPECT_TRUE(guide->IsCompleted(&quest));
}

struct PartyModel : AbstractTimeboxModel {
    static void Describe(TypeDescription<PartyModel> type) { type.Base<AbstractTimeboxModel>(); }
};
DESCRIBED_TYPE(PartyModel, "Tarrowby.PartyModel")

TEST_F(PlayerTest, ATimeboxWithATemplateHasAModelAsLongAsItRuns) {
    const auto design = CreateAsset<PartyModel>();
    ASSERT_TRUE(Instance::Of(*design).Set("identifier", "party"));
    const auto party = CopyOf(*design);
    const TimeboxModelManager models({{party.get()}});
    Step(2);
    int created = 0;
    // Added after the first steps, so it counts just the models that AddEvent brings about.
    Services::Event()->AddEventHandler<TimeboxModelCreated>([&] { ++created; });
    const ServiceRef<ITimeboxService> timeboxes;
    for (const char *id : {"other", "party", "party"})
        timeboxes->AddEvent({id, 60});
    // There is no template for "other", so it gets no model. The second "party" lengthens the
    // first instead of making another: 60 + 60 seconds are 120,000 ms.
    EXPECT_EQ(created, 1);
    EXPECT_EQ(models.Get<PartyModel>("party")->TimeLeft(), 120'000);
    timeboxes->RemoveEvent("party");
    EXPECT_FALSE(models.Get<PartyModel>("party"));
}

}
}
