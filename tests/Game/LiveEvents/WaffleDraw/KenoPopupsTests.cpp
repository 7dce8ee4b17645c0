/*
 * Checks which popup an event opens for the facts that hold: an error without a valid time, the
 * start popup before the drawing, and different ones once it is ready or skipped. FakeKeno
 * supplies these facts without a real model.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"

namespace Tarrowby {
namespace {

struct FakeKeno : EventOfFacts, Norvex::IPlayerFacingStateProvider, IKenoGemModel {
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, TimeValid)
    FACT(bool, ReadyForDrawing)
    FACT(bool, SkipToRewards)
};

TEST_F(EventPopupsTest, AfterTheDrawingItsResultsAreShown) {
    ExpectFlows<FakeKeno>({{"KenoPopupUIFlow", "", "", "all_error_server"},
                           {"KenoPopupUIFlow", "", "TimeValid", "start"},
                           {"KenoPopupUIFlow", "", "TimeValid ReadyForDrawing", "683"},
                           {"KenoPopupUIFlow", "", "TimeValid ReadyForDrawing SkipToRewards", "685"}});
}

}
}
