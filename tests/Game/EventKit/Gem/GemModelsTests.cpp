/*
 * Drives the game's models through the real client and checks which user events get one, when
 * models start, refresh and go, how fetches are spaced, and how state data, scores and rewards are
 * saved. One model class logs its calls, one throws at a chosen step, and one stands on the older
 * base class. A test usually adds templates and events, calls StartEvents, and then reads the log,
 * the errors or the requests. Reading these through the Take functions empties them, so each such
 * check covers only what is new.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Gem/BaseTBGemModel.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/NetworkEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

struct PieEvent : AbstractGemModel {
    void Activate() override {
        // The base call comes first, so a line in the log means that it did not throw.
        AbstractGemModel::Activate();
        Log("activate");
    }
    void Refresh() override { Log("refresh"); }
    void Dispose() override {
        AbstractGemModel::Dispose();
        Log("dispose");
    }
    void Log(const char *what) { log.push_back(std::string(what) + " " + Id()); }
    static void Describe(TypeDescription<PieEvent> type) { type.Base<AbstractGemModel>(); }

    // Static, so that one list shows the order of calls across models, and can still be read when
    // the models themselves are gone.
    static inline std::vector<std::string> log;
};
DESCRIBED_TYPE(PieEvent, "Tarrowby.PieEvent")

struct PicnicEvent : BaseTBGemModel {
    static void Describe(TypeDescription<PicnicEvent> type) { type.Base<BaseTBGemModel>(); }
};
DESCRIBED_TYPE(PicnicEvent, "Tarrowby.PicnicEvent")

// An event that fails at the step that its id names.
struct BurntPieEvent : PieEvent {
    void OnGemUserEventSet() override { FailAt("event"); }
    bool ValidateAndStart(StartSucceeded success, StartFailed fail) override {
        FailAt("start");
        return PieEvent::ValidateAndStart(std::move(success), std::move(fail));
    }
    void Activate() override {
        FailAt("activate");
        PieEvent::Activate();
    }
    void Refresh() override {
        FailAt("refresh");
        PieEvent::Refresh();
    }
    // Compares the step with the event's id. The event "start" thus gets past OnGemUserEventSet
    // and throws in ValidateAndStart, while an id that names no step behaves like a PieEvent.
    void FailAt(std::string_view step) const {
        if (Id() == step)
            throw Error("Burnt at " + Id());
    }
    static void Describe(TypeDescription<BurntPieEvent> type) { type.Base<PieEvent>(); }
};
DESCRIBED_TYPE(BurntPieEvent, "Tarrowby.BurntPieEvent")

constexpr const char *pies = "className: \"PieEvent\"";

struct GemModelTest : GemModelsTest {
    ~GemModelTest() override { PieEvent::log.clear(); }

    static std::vector<std::string> TakeLog() { return std::exchange(PieEvent::log, {}); }
};

TEST_F(GemModelTest, EventsGetModelsAreStartedAndGo) {
    // Otherwise the class would get a single model, and the three events below need one each.
    Add<PieEvent>().allowMultipleInstances = true;
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<GemModelsUpdatedEvent>([&](GemModelsUpdatedEvent &event) {
        std::string text;
        for (const IEventModel *model : event.GemModelsUpdated)
            text += model->Id() + " ";
        told.push_back(text);
    });
    Give("running", "InProgress", pies);
    Give("ready", "Ready", pies);
    Give("early", "Upcoming", pies);
    Give("odd", "InProgress", "cakes: 1");
    Give("unknown", "InProgress", "className: \"CakeEvent\"");
    StartEvents();
    EXPECT_THAT(told, ElementsAre("running ready early "));
    // Only the event that was Ready is activated: "running" had begun before, and "early" is not
    // due. All three are refreshed, and that comes after the activation.
    EXPECT_THAT(TakeLog(), ElementsAre("activate ready", "refresh running", "refresh ready", "refresh early"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Missing classname over gemUserEvent - eventId:pies"),
                                          HasSubstr("Missing gem model template for gemUserEvent - eventId:pies "
                                                    "className:CakeEvent")));
    EXPECT_TRUE(Model<PieEvent>("running").IsActive());
    EXPECT_FALSE(Model<PieEvent>("early").IsActive());

    // A badge may still refer to a model that has been removed.
    const Ref<PieEvent> gone = &Model<PieEvent>("running");
    // Keeps "running" and "ready", the first two that were given. So one model goes because its
    // event was rewarded, and "early" because its event is no longer there.
    servers->events.resize(2);
    servers->Event("running").State = GemUserEventState::Rewarded;
    // Handlers of the update may still look at a removed model, so it has to exist while they run.
    // It is freed by the end of the next step.
    Services::Event()->OnNextDispatch<GemModelsUpdatedEvent>([&] { EXPECT_TRUE(gone); });
    Fetch();
    Step();
    EXPECT_FALSE(gone);
    EXPECT_THAT(TakeLog(), ElementsAre("dispose running", "dispose early", "refresh ready"));

    Services::Event()->Dispatch<PlayerIdChanged>();
    // There is no second "activate", as the event had already been started.
    EXPECT_THAT(TakeLog(), ElementsAre("dispose ready", "refresh ready")) << "for the new player it is another model";
}

TEST_F(GemModelTest, AModelThatFailsKeepsNoOtherFromItsEvent) {
    Add<BurntPieEvent>().allowMultipleInstances = true;
    Add<PieEvent>().allowMultipleInstances = true;
    for (const char *uuid : {"event", "start", "activate", "refresh"})
        Give(uuid, "Ready", "className: \"BurntPieEvent\"");
    // Given after the four that fail, so it gets its model only if none of their errors ended the
    // work on the list.
    Give("last", "Ready", pies);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<GemModelsUpdatedEvent>([&](GemModelsUpdatedEvent &event) {
        for (const IEventModel *model : event.GemModelsUpdated)
            told.push_back(model->Id());
    });
    StartEvents();
    // A model whose refresh threw is not reported as updated. Nothing is claimed here about the
    // other three that fail, and the matchers below allow further lines and errors.
    EXPECT_THAT(told, testing::AllOf(testing::Contains("last"), testing::Not(testing::Contains("refresh"))));
    EXPECT_THAT(TakeLog(), testing::IsSupersetOf({"activate last", "refresh last"}));
    EXPECT_THAT(TakeErrors(), testing::IsSupersetOf({HasSubstr("Burnt at event"), HasSubstr("Burnt at start"),
                                                     HasSubstr("Burnt at activate"), HasSubstr("Burnt at refresh")}));
}

TEST_F(GemModelTest, OnlyOneModelOfAClassUnlessMoreAreAllowed) {
    struct FirstPies : GemUserEventScriptableDataValidator {
        bool IsDataValid(const IGemModel::UserEvent &event) override { return event->Uuid != "refused"; }
    };
    const Owned<FirstPies> validator = CreateAsset<FirstPies>();
    // Has no start validator, whereas the second template has one. That the event stays Ready
    // below thus shows that the first template is kept and the duplicate is ignored.
    Add<PieEvent>(false).gemUserEventValidator = validator.get();
    Add<PieEvent>();
    for (const char *uuid : {"refused", "a", "b"})
        Give(uuid, "Ready", pies);
    StartEvents();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Duplicate GEM model template: PieEvent")));
    // The validator turns down "refused", "a" takes the only place, and "b" finds it taken.
    EXPECT_EQ(Models().Models().size(), 1);
    EXPECT_EQ(Model<PieEvent>("a").GemUserEvent()->State, GemUserEventState::Ready) << "nothing lets it begin";
    EXPECT_EQ(manager->Get<PieEvent>(), &Model<PieEvent>("a"));
    // The lookup wants the exact class: a base class of the model does not find it.
    EXPECT_EQ(Models().TryGetModelByType(Type::Of<AbstractGemModel>()), nullptr);
    // Removes "a", at index 1. Its place is then free, and the next fetch gives it to "b".
    servers->events.erase(servers->events.begin() + 1);
    Fetch();
    EXPECT_TRUE(Models().GetById("b"));
}

TEST_F(GemModelTest, FetchesThatAreAskedForTooSoonBecomeOne) {
    StartEvents();
    std::string fetches;
    for (int second = 0; second < 12; ++second) {
        // Asks for three fetches besides that of the start, at second 0.
        if (second == 1 || second == 3 || second == 7)
            manager->RefreshModelInstances();
        // Looked at before the step, so a fetch that goes out during the step of second 5 is noted
        // as 6.
        if (!servers->TakeSent().empty())
            fetches += ToText(second) + " ";
        Step(60);
    }
    // The requests of seconds 1 and 3 share the fetch noted at 6, and that of second 7 goes out at
    // once.
    EXPECT_EQ(fetches, "0 6 7 ");
}

TEST_F(GemModelTest, WhatFailedIsFetchedAgainWhenTheConnectionIsBack) {
    Add<PieEvent>();
    Give("a", "InProgress", pies);
    servers->isDown = true;
    StartEvents();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The servers are down")));
    servers->isDown = false;
    // Lets enough time pass that the next fetch is not put off for coming too soon after the
    // first.
    clock.Advance(TimeSpan::FromSeconds(6));
    servers->TakeSent();
    Services::Event()->Dispatch<NetworkOnline>();
    EXPECT_THAT(servers->TakeSent(), ElementsAre("fetch"));
    EXPECT_THAT(TakeLog(), ElementsAre("refresh a"));
    clock.Advance(TimeSpan::FromSeconds(6));
    Services::Event()->Dispatch<NetworkOnline>();
    Services::Event()->Dispatch<PlayerSignedIn>();
    // The last fetch succeeded, so neither event asks for another. The six seconds before them
    // rule out that one was merely put off.
    EXPECT_THAT(servers->TakeSent(), ElementsAre());
}

TEST_F(GemModelTest, AnAnswerForAnotherPlayerIsNotLookedAt) {
    Add<PieEvent>();
    Give("his", "InProgress", pies);
    servers->isSlow = true;
    StartEvents();
    servers->isSlow = false;
    // The servers have no events while the player changes, so an answer given then is empty. They
    // are put back before the waiting answer is given, which therefore does contain "his" and
    // would create a model if it were used.
    const auto events = std::exchange(servers->events, {});
    Services::Event()->Dispatch<PlayerIdChanged>();
    servers->events = events;
    servers->Answer();
    EXPECT_TRUE(Models().Models().empty());
}

TEST_F(GemModelTest, OneEventIsRefreshedUnlessItIsGone) {
    Add<PieEvent>();
    Give("u", "InProgress", pies);
    StartEvents();
    std::string outcome;
    const auto refresh = [&] {
        manager->RefreshModelInstance<PieEvent>(
            &Model<PieEvent>("u"), [&](PieEvent &event) { outcome += event.Id() + " "; }, [&] { outcome += "gone "; });
    };
    refresh();
    // The first refresh was answered at once and added "u ". This one waits until the model has
    // been removed and freed, so the callback for a missing model must run in place of the one
    // that takes a PieEvent.
    servers->isSlow = true;
    refresh();
    Models().RemoveModelInstances();
    Step(2);
    servers->Answer();
    EXPECT_EQ(outcome, "u gone ");
}

TEST_F(GemModelTest, WhatAnEventRemembersGoesAtTheEndOfEachFrame) {
    Add<PieEvent>();
    Give("u", "InProgress", "className: \"PieEvent\", priority: 7, list: [1], word: \"x\"", "data: {old: 1},");
    StartEvents();
    PieEvent &event = Model<PieEvent>("u");
    // For this class the priority setting is that of the popup, and the badge stays at 0.
    // PicnicEvent, in a later test, uses the same setting for its badge.
    EXPECT_EQ(event.PopupPriority(), 7);
    EXPECT_EQ(event.MapBadgePriority(), 0);
    EXPECT_EQ(event.ConfigData<List>("list", nullptr), event.GemUserEvent()->Event->Data["list"].AsList()) << "no copy";
    // The setting is a text, so asking for a number gives the default, 3, and reports one error.
    EXPECT_EQ(event.ConfigData<int32_t>("word", 3), 3);
    EXPECT_EQ(TakeErrors().size(), 1);

    servers->TakeSent();
    event.SetStateData("a", 1);
    event.SetStateData("b", GemUserEventState::Completed);
    EXPECT_EQ(event.GetStateData<int32_t>("a", 0), 1);
    servers->isSlow = true;
    Step();
    event.SetStateData("a", 2);
    EXPECT_EQ(event.GetStateData<int32_t>("a", 0), 2);
    Step();
    // Both changes of the first frame go out in one request. Each request carries the whole data
    // and not just what changed: "old" was there before, "b" is the enum value as a number, and
    // the model adds "played" itself.
    EXPECT_THAT(servers->TakeSent(), ElementsAre(R"(u InProgress {"old":1,"a":1,"b":4,"played":true})",
                                                 R"(u InProgress {"old":1,"a":2,"b":4,"played":true})"))
        << "also while an answer is awaited";
    // The first of the two answers still has 1 for "a". It must not undo the newer 2.
    servers->Answer();
    EXPECT_EQ(event.GetStateData<int32_t>("a", 0), 2);

    servers->isDown = true;
    event.SetStateData("a", 3);
    Step();
    EXPECT_FALSE(TakeErrors().empty());
    servers->isDown = false;
    // A failed save must not keep the event from taking further changes. What becomes of the 3 in
    // "a" is not checked.
    event.SetStateData("c", 5);
    EXPECT_EQ(event.GetStateData<int32_t>("c", 0), 5);
}

TEST_F(GemModelTest, NeitherWhatARunIsDealtNorWhatWindowsNoteIsPlay) {
    Add<PieEvent>();
    Give("u", "InProgress", "className: \"PieEvent\"");
    StartEvents();
    PieEvent &event = Model<PieEvent>("u");
    // Sets one value, lets a frame pass so that the model deals with the change, and tells whether
    // the event now counts as played.
    const auto isPlayedWith = [&](std::string_view name, const Value &value) {
        event.SetStateData(name, value);
        Step();
        return event.GetStateData<bool>(PieEvent::PLAYED, false);
    };
    // The second round matters because "played" is still true from the wins of the first: a new
    // card and run must clear it again.
    for (const int32_t run : {1, 2}) {
        event.SetStateData("card", run);
        EXPECT_FALSE(isPlayedWith("run", run));
        EXPECT_FALSE(isPlayedWith("isSeen", run == 1));
        EXPECT_FALSE(isPlayedWith("shownAt", 1'700'000'000 + run));
        EXPECT_FALSE(isPlayedWith("losses", 0));
        EXPECT_TRUE(isPlayedWith("wins", run));
        // The opposite of the value set above, so it is a real change, yet it leaves the flag that
        // the wins have set.
        EXPECT_TRUE(isPlayedWith("isSeen", run == 2));
    }
}

TEST_F(GemModelTest, TheOlderEventsCountClaimAndCleanUp) {
    Add<PicnicEvent>();
    servers->Add(
        R"({eventId: "picnic", eventUUID: "u", state: "InProgress", scores: {wins: 12}, rewards: {a: {}, b: {}},
        startedAt: 1, endsAt: 99999999999999,
        event: {eventId: "picnic", eventCategory: "Solo", rewards: {a: {}, b: {}},
                data: {className: "PicnicEvent", priority: 7}}})");
    StartEvents();
    PicnicEvent &picnic = Model<PicnicEvent>("u");
    EXPECT_EQ(picnic.MapBadgePriority(), 7);
    EXPECT_EQ(picnic.UserEventClassName(), "PicnicEvent");
    std::string outcome;
    const Action success = [&] { outcome += "won "; }, fail = [&] { outcome += "lost "; };
    picnic.IncrementScore(5, "wins", success, fail);
    EXPECT_EQ(picnic.RawScore("wins"), 17);
    // Neither reward has been won yet, so this calls fail. The success callback is empty and must
    // not be needed.
    picnic.CollectPendingReward({}, fail);
    // Won on the servers only: the model learns of it through the fetch. It stays the same object,
    // so the reference to it remains good.
    servers->Event("u").Rewards->Find("a")->AwardedAt = DateTime::UtcNow();
    Fetch();
    EXPECT_THAT(picnic.RewardsIdsToClaim(), ElementsAre("a"));
    picnic.CollectPendingReward([&](const std::vector<std::string> &ids) { outcome += ids.at(0); }, fail);
    EXPECT_EQ(outcome, "won lost a");

    // The event has ended with nothing to claim, so it is completed.
    servers->Event("u").EndsAt = DateTime::UtcNow() - TimeSpan::FromSeconds(1);
    // Reward "a" has been collected and "b" was never won, so nothing holds the event open.
    Fetch();
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Completed);
}

TEST_F(GemModelTest, OnlyTheNewestLevelCounts) {
    Add<PicnicEvent>();
    Give("u", "Ready", "className: \"PicnicEvent\"", "rewards: {a: {}}, endsAt: 99999999999999,");
    Get<ILevelProgressionManager>().SetUnlockedLevel(5);
    Load(2);
    StartEvents();
    PicnicEvent &picnic = Model<PicnicEvent>("u");
    EXPECT_TRUE(picnic.IsActive());
    EXPECT_EQ(picnic.RoundsSinceStart(), 0);
    auto &levels = *ServiceRef<ILevelDataPayload>();
    // Level 5 is the newest one unlocked, so a win there counts. Level 4 lies behind the player
    // and does not.
    levels.SetCurrentLevel(5);
    EXPECT_TRUE(picnic.CanMakeProgressOnLevelWin());
    levels.SetCurrentLevel(4);
    EXPECT_FALSE(picnic.CanMakeProgressOnLevelWin());
}

}
}
