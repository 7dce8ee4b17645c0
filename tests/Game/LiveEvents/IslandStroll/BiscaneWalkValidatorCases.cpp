/*
 * Gives the shared validator cases a fake walk for BiscaneWalkRunOnceSequencedEventValidator, with
 * ResetQuest as the expected deed. The name described here and the eventTypeName in the JSON have
 * to stay equal.
 */
#include "Game/LiveEvents/IslandStroll/FakeWalk.h"
#include "Game/ValidatorCases.h"

namespace Tarrowby {
namespace {

// The validator only accepts events whose class has this name.
struct BiscaneWalkQuestModel : FakeWalk {
    static void Describe(TypeDescription<BiscaneWalkQuestModel>) {}
};
DESCRIBED_TYPE(BiscaneWalkQuestModel, "Tests.BiscaneWalkQuestModel")

const ValidatorCases cases([] { ProvideEvent<BiscaneWalkQuestModel>(); },
                           {{"BiscaneWalkRunOnceSequencedEventValidator", "State=5 CanShowIntroPopup",
                             "Inactive CanShowIntroPopup=0", false, "ResetQuest",
                             R"({"eventTypeName": "Tests.BiscaneWalkQuestModel"})"}});

}
}
