/*
 * Supplies a case for the validator that decides whether the progress popup comes up by itself
 * when the portal opens or has just closed. A fake portal event answers it from named facts, and
 * its remaining members return empty values.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/ValidatorCases.h"

#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"

namespace Tarrowby {
namespace {

struct FakePortal : EventOfFacts, INewMechanicsRevealQuestModel {
    std::string OpenPortalBehaviorKey() const override { return {}; }
    const NewMechanicsAssets &Assets() const override { return assets; }
    FACT(bool, IsPortalOpen)
    FACT(bool, IsPortalVisuallyOpen)
    FACT(bool, PortalWasOpenOnBeginningOfTheLastLevelPlayed)
    FACT(bool, WillLoseProgressOnLoss)
    FACT(bool, CanAutoPopProgressPopup)
    FACT(bool, IsPreWarmed)
    FACT(bool, AllowInSideContent)
    NewMechanicsAssets assets;
};

// The facts in the strings bear the names of the FACT members above, so a member and its mentions
// here must be renamed together.
const ValidatorCases cases([] { ProvideEvent<FakePortal>(); },
                           {{"NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator",
                             "CanAutoPopProgressPopup IsPortalOpen PortalWasOpenOnBeginningOfTheLastLevelPlayed",
                             "IsPortalVisuallyOpen IsPortalOpen=0", true, "", R"({"triggerOnOpening": true})"}});

}
}
