/*
 * Checks that the colour event opens the same popup flow in both cases, with "start" by default
 * and with "all_error_server" once its state is Inactive.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"

namespace Tarrowby {
namespace {

struct FakeColors : EventOfFacts, IColorScrambleGemModel {
    const MultiTimedEventBonusComponent *TimedBonuses() const override { return nullptr; }
    FACT(Norvex::PlayerFacingStates, CurrentState)
    QUESTION(CanSurfaceStartPopupInMapIdle)
};

TEST_F(EventPopupsTest, ColorsThatHaveEndedAreAnError) {
    ExpectFlows<FakeColors>(
        {{"ColorScrambleUIFlow", "", "", "start"}, {"ColorScrambleUIFlow", "", "Inactive", "all_error_server"}});
}

}
}
