/*
 * Checks how an event takes part in its levels: a round left unfinished is reported as lost
 * progress, a level is picked from the event's pool, and a screen finds the event it belongs to.
 * The first two tests hand the model over directly through SetEventModel, and the model's
 * dictionaries show what the components stored. The screen test instead binds an event manager and
 * a context, and the order in which ids reach the context decides the result.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/EventKit/Popups/EventCanvasViewContext.h"
#include "Game/EventKit/Popups/StandardEventModelCanvasView.h"
#include "Game/GameFixture.h"
#include "Game/Levels/Rounds/RoundInProgressComponent.h"
#include "Game/Levels/Sources/EventLevelMappingComponents.h"

#include "Foundation/Json.h"

namespace Tarrowby {

namespace {

using EventLevelTest = GameTest;

struct EventWithLevels final : FakeEventModel, Target, IHasStateData, ILevelPoolQuestModel {
    Value GetStateData(std::string_view name, const Value &otherwise) const override {
        return state.Has(name) ? *state.Find(name) : otherwise;
    }
    void SetStateData(std::string_view name, const Value &value) override { state.Set(name, value); }
    // Tier 2 is the empty pool, and other tiers share the same three levels.
    List GetLevelPool(int32_t tier) const override { return tier == 2 ? List() : List{"a", "b", "c"}; }
    FAKE_PROPERTY(int32_t, CompletionCount)
    FAKE_PROPERTY(Dictionary, Config)

    Dictionary state;
};

TEST_F(EventLevelTest, ARoundThatNeverEndedIsReportedOnce) {
    EventWithLevels model;
    const auto round = CreateAsset<RoundInProgressComponent>();
    round->SetEventModel(&model);
    bool canLose = false;
    round->SubscribeToProgressLoss([&] { return canLose; });
    Play();
    // Starting a round leaves no mark while nothing can be lost.
    EXPECT_FALSE(model.state.Has("roundInProgress"));

    canLose = true;
    Leave();
    Play();
    EXPECT_TRUE(round->RoundInProgress());
    // Leaving properly clears the mark, so the next check finds no loss.
    Leave();
    EXPECT_FALSE(round->CheckProgressLoss());

    // This round is not left, which stands for a game that was closed in the middle of it. The
    // first check reports the loss and uses it up.
    Play();
    int losses = 0;
    EXPECT_TRUE(round->CheckProgressLoss([&] { ++losses; }));
    EXPECT_FALSE(round->CheckProgressLoss([&] { ++losses; }));
    EXPECT_EQ(losses, 1);
}

TEST_F(EventLevelTest, PoolsGoRoundAndAnEmptyOneNamesTheStandardLevel) {
    EventWithLevels model;
    model.theCompletionCount = 7;
    model.theConfig = Json::Parse(R"({"data":{"levelMapping":{}}})").AsDictionary();
    const auto pools = CreateAsset<LevelPoolMappingComponent>();
    pools->SetEventModel(&model);
    // Seven completions in a pool of three give 7 % 3 = 1, the second entry.
    EXPECT_EQ(pools->GetLevelMapping(1), "b");

    pools->SetLevelMapping(3, "forced");
    EXPECT_EQ(pools->GetLevelMapping(2), "dn1_1");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr(R"({"data":{"levelMapping":{"3":"forced"}}})")));
}

TEST_F(EventLevelTest, AnEventsScreenWaitsForItsEventAndKeepsIt) {
    struct Screen final : StandardEventModelCanvasView<EventWithLevels> {
        void OnEventModelResolved() override { ++resolved; }
        int resolved = 0;
    };
    const auto events = std::make_shared<FakeEventModelManager>();
    const auto context = std::make_shared<EventCanvasViewContext>();
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    Norvex::Services::Container().BindInstance<IEventCanvasViewContext>(context);
    events->Add<FakeEventModel>("of another class");
    events->Add<EventWithLevels>("over").theIsActive = false;
    const EventWithLevels &own = events->Add<EventWithLevels>("own");
    events->Add<EventWithLevels>("later");

    const Screen &screen = *SceneObject::New("Screen")->AddComponent<Screen>();
    Step();
    // The first three ids must be passed over: no such event, the wrong class, not active. The
    // first "own" settles the choice, so neither its repetition nor "later" may resolve the screen
    // again.
    for (const char *id : {"unknown", "of another class", "over", "own", "own", "later"})
        context->RegisterEvent(id);
    EXPECT_EQ(screen.EventModel(), &own);
    EXPECT_EQ(screen.resolved, 1);
}

}

}
