/*
 * Checks which popups the airship race's flow queues: the start popup followed by progress once
 * that has been appended, and for an event without a standardized layer no popup at all but an
 * error.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpUiFlow.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

TEST_F(EventPopupsTest, TheStartPopupOfTheAirshipsAppendsTheirProgress) {
    auto &flow = Flow<AirshipChaseGemPvpUiFlow>("AirshipChaseGemPvpUiFlow", events.Add<FakeStandardizedEvent>("race"),
                                                {"start", "progress"});
    flow.Begin({});
    // Has to come after Begin, as it appends to the queue that is already showing the start popup.
    flow.AddProgressPopupUiFlow();
    EXPECT_THAT(CloseAll(), testing::ElementsAre("start", "progress"));

    EXPECT_EQ(Play(Flow("AirshipChaseGemPvpUiFlow", events.Add<FakeEventModel>("bare"), {"start"})), "");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr(
                                  "AirshipChaseGemPvpUiFlow CreateQueue standardizedEventLayer is null!")));
}

}
}
