/*
 * Gives the shared validator cases a fake pass made of settable facts, to check
 * BattlePassPremiumPurchasePopupValidator. The cases are a constant at namespace scope, so they
 * are built during static initialisation, before any test runs.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/ValidatorCases.h"

#include "Game/LiveEvents/IslandPass/IBattlePassMainQuestModel.h"

namespace Tarrowby {
namespace {

struct FakePass : QuestOfFacts, IBattlePassMainQuestModel {
    static void Describe(TypeDescription<FakePass>) {}
    FACT(bool, FeatureServiceReady)
    FACT(int32_t, SafeProgress)
    FACT(bool, HasQuestConfig)
    QUESTION(ShouldShowPremiumPurchasePopup)
};
// The eventTypeName in the case below has to be this same text.
DESCRIBED_TYPE(FakePass, "Tests.Pass")

const ValidatorCases cases([] { ProvideEvent<FakePass>(); },
                           {{"BattlePassPremiumPurchasePopupValidator",
                             "FeatureServiceReady State=2 SafeProgress HasQuestConfig ShouldShowPremiumPurchasePopup",
                             "State=4 SafeProgress=0 HasQuestConfig=0", true, "",
                             R"({"eventTypeName": "Tests.Pass"})"}});

}
}
