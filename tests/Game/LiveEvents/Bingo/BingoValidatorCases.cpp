/*
 * Runs the validators of the two bingo popups against a fake event, with facts that let a popup
 * through and facts that each hold it back.
 */
#include "Game/LiveEvents/Bingo/FakeBingo.h"
#include "Game/ValidatorCases.h"

namespace Tarrowby {
namespace {

// The eventTypeName below finds the fake by this name, so the two must agree.
DESCRIBED_TYPE(FakeBingo, "Tests.Bingo")

const ValidatorCases cases([] { ProvideEvent<FakeBingo>(); },
                           {{"BingoV2EventEndSequencedPopupValidator", "CurrentState=2 CoinPayout",
                             "Inactive EndAutoPopDisabled CurrentState=1 CoinPayout=0"},
                            {"BingoV2StartSequencedPopupValidator", "IsStartPopupDue", "IsStartPopupDue=0", true, "",
                             R"({"eventTypeName": "Tests.Bingo"})"}});

}
}
