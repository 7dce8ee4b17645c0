/*
 * Checks which facts the popup validators of both hunts look at and which start popup the V2 flow
 * picks, with fakes so that no real hunt has to be played into those states.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/LiveEvents/TreasureHunt/FakeTreasureHunts.h"
#include "Game/ValidatorCases.h"

namespace Tarrowby {
namespace {

// The eventTypeName in the validator's settings below refers to the fake by this name.
DESCRIBED_TYPE(FakeTreasureHunt, "Tests.TreasureHunt")

const ValidatorCases cases([] { ProvideEvent<FakeTreasureHunt>(); },
                           {{"TreasureHuntV2SequencedPopupValidator", "ShowClaimPopup", "Inactive ShowClaimPopup=0",
                             true, "", R"({"eventTypeName": "Tests.TreasureHunt"})"}});

const ValidatorCases
    casesOfTheFirstHunt([] { ProvideEvent<FakeFirstHunt>(); },
                        {{"TreasureHuntSequencedPopupValidator", "HasWon AutoPopupOnWin", "Inactive HasWon=0"}});

TEST_F(EventPopupsTest, TheHuntInvitesThePlayerFirst) {
    ExpectFlows<FakeTreasureHunt>(
        {{"TreasureHuntV2StandardizedUIFlow", "startEventPopupConfig", "", "own"},
         {"TreasureHuntV2StandardizedUIFlow", "startEventPopupConfig", "EventWasStarted", "start"}});
}

}
}
