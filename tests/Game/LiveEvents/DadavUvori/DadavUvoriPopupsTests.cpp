/*
 * Checks a popup validator and the end flow of the race event against a fake whose answers come
 * from facts set by name, so no real quest has to run.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/ValidatorCases.h"

#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"

namespace Tarrowby {
namespace {

struct FakeRace : EventOfFacts, Norvex::IStandardizedEventLayer, IDadavUvoriQuestModel {
    static void Describe(TypeDescription<FakeRace>) {}
    void BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &) override {}
    void StartEvent() override {}
    void TerminateEvent() override {}
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, MustPopOnActivate)
    FACT(bool, MustPopOnDeactivate)
    FACT(bool, IsOnLowTime)
    FACT(bool, HasTerminationBlockers)
    FACT(bool, TaskStarted)
    FACT(bool, Started)
    FACT(int32_t, TaskIndex)
    FACT(bool, HasUnseenResult)
    FACT(bool, DonutDuelEnabled)
};
// The validator case above all depends on this name: its JSON looks the event up as "Tests.Race",
// so the two must stay the same.
DESCRIBED_TYPE(FakeRace, "Tests.Race")

const ValidatorCases cases([] { ProvideEvent<FakeRace>(); },
                           {{"DadavUvoriAutoPopDeactivateEventPopupValidator", "MustPopOnActivate",
                             "TaskStarted MustPopOnActivate=0", true, "", R"({"eventTypeName": "Tests.Race"})"}});

TEST_F(EventPopupsTest, ARaceThatThePlayerHasNotJoinedEndsInAnotherWay) {
    // Same config, three outcomes: no facts give "start", CurrentState=3 alone gives "own", and
    // Started on top of it gives "end".
    ExpectFlows<FakeRace>(
        {{"DadavUvoriStandardizedUIFlow", "endPopupConfigNotOptedIn", "", "start"},
         {"DadavUvoriStandardizedUIFlow", "endPopupConfigNotOptedIn", "CurrentState=3", "own"},
         {"DadavUvoriStandardizedUIFlow", "endPopupConfigNotOptedIn", "CurrentState=3 Started", "end"}});
}

}
}
