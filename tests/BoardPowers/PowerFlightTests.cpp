/*
 * Collects pieces from a live board into a power's charge meter and checks what the meter is told
 * and when. The power waits for four pieces; a test then breaks blocks and lets time pass in small
 * steps. The charge itself changes at once, while the meter hears of it only when the pieces
 * arrive. Handlers on the meter's event broker record the values, and a note marks the full
 * charge.
 */
#include "BoardPowers/PowerFixture.h"

#include "BoardPowers/Actions/ActionLists.h"
#include "BoardPowers/Actions/CollectActions.h"
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/UI/Motion/TweenViews.h"
#include "Foundation/Conversion.h"
#include "MatchGame/PresentedBoard.h"

namespace BoardPowers {
namespace {

struct PowerFlightTest : MatchGame::PresentedBoardTest, PowerTree {
    using PowerTree::Run;

    // Starts a power that charges up by collecting any four pieces.
    void Collect() {
        Start({"RGBR"});
        PowerTree::board = std::make_shared<LivePowersBoardCommunicator>(*PresentedBoardTest::board);
        auto &charging = Make<ChargingModuleDefinition>("Charge");
        charging.count = 4;
        charging.views = {&meter};
        charging.progressEvent = &progress;
        charging.fullEvent = &full;
        auto &views = Make<ViewsModuleDefinition>("Views");
        SceneObject *shown = SceneObject::New("Meter");
        shown->AddComponent<Norvex::EventBroker>();
        views.viewPrototypes = {{&meter, shown->AddComponent<Norvex::View>()},
                                {&crumb, SceneObject::New("Crumb")->AddComponent<Norvex::FireworkView>()}};
        power->modules = {&charging, &views};
        collect.fireworkViewIndex = &crumb;
        collect.fireworkDestinationViewIndex = &meter;
        auto &condition = Make<ConditionalRaceActionListDefinition>("Condition");
        // The condition has no follow-up action, so once the charge is full the sequence goes
        // straight on to the note. Until then Run has no notes to return.
        condition.conditions = {{&collect, nullptr}};
        EXPECT_EQ(Run(ListOf<PowerActionSequenceDefinition>({&condition, &Note("full", true)})), "");
    }
    void ShowMeter() {
        auto *broker = ModuleOfPower<ViewsModule>().CreateView(meter, false)->GetComponent<Norvex::EventBroker>();
        for (const Norvex::EventDefinition *event : {&progress, &full})
            broker->AddHandler(*event, [this](const Value &value) { shown.push_back(Convert<float>(value)); });
    }
    void Break(int32_t goals) {
        MatchGame::BreakContext context;
        context.numGoalsToCollect = goals;
        PresentedBoardTest::board->ExecuteCommand<MatchGame::BreakBlock>({}, *test.At(0, 0), context, 0u, true);
    }

    PowerViewId &meter = Make<PowerViewId>("Meter");
    PowerViewId &crumb = Make<PowerViewId>("Crumb");
    Norvex::EventDefinition &progress = Make<Norvex::EventDefinition>("Progress");
    Norvex::EventDefinition &full = Make<Norvex::EventDefinition>("Full");
    GoalCollectActionDefinition &collect = Make<GoalCollectActionDefinition>("Collect");
    std::vector<float> shown;
};

TEST_F(PowerFlightTest, TheMeterShowsAPieceWhenItHasLanded) {
    Collect();
    ShowMeter();
    Break(2);
    EXPECT_EQ(ModuleOfPower<ChargingModule>().Count(), 2);
    // Two of the four pieces are counted already, but after 0.05 s they are still in flight. By
    // 0.15 s they have landed, and the meter gets 2 / 4 = 0.5.
    StepSeconds(0.05);
    EXPECT_THAT(shown, testing::IsEmpty());
    StepSeconds(0.1);
    EXPECT_THAT(shown, testing::ElementsAre(0.5f));
    // A break for no goals adds no value to the list. The three pieces after it are one more than
    // is missing, and progress stops at 1 instead of 1.25.
    Break(0);
    Break(3);
    EXPECT_EQ(TakeNotes(), "");
    StepSeconds(0.2);
    EXPECT_THAT(shown, testing::ElementsAre(0.5f, 1.0f));
    EXPECT_EQ(TakeNotes(), "full");
    EXPECT_EQ(Stage::Current().FindComponents<Norvex::FireworkView>().size(), 1) << "Only the template is left";
}

TEST_F(PowerFlightTest, WithoutAMeterItChargesAtOnce) {
    Collect();
    Break(4);
    // Without a view to fly to, the error is logged and the pieces are counted with no time
    // passing.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("destinationView=null")));
    EXPECT_EQ(TakeNotes(), "full");
}

}
}
