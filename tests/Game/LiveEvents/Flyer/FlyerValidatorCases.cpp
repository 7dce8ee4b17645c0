/*
 * Checks the sequenced popup validator of the flyer against a fake event, whose four counters are
 * facts that the case sets by text.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/ValidatorCases.h"

#include "Game/LiveEvents/Flyer/IModularFlyerGemModel.h"

namespace Tarrowby {
namespace {

struct FakeFlyer : EventOfFacts, IModularFlyerGemModel {
    static void Describe(TypeDescription<FakeFlyer>) {}
    FACT(int32_t, MaxAutoPopup)
    FACT(int32_t, NumAutoPopup)
    FACT(int32_t, PreviousAutoPopupSession)
    FACT(int32_t, CooldownSessions)
};
// The same name stands as eventTypeName in the case below, so the two must change together.
DESCRIBED_TYPE(FakeFlyer, "Tests.Flyer")

const ValidatorCases cases([] { ProvideEvent<FakeFlyer>(); },
                           {{"ModularFlyerSequencedPopupValidator",
                             "MaxAutoPopup=2 NumAutoPopup PreviousAutoPopupSession=0",
                             "NumAutoPopup=2 CooldownSessions", true, "", R"({"eventTypeName": "Tests.Flyer"})"}});

}
}
