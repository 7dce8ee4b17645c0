/*
 * Checks when the popups of the daily tasks and of the daily specials are due, and what the daily
 * tasks' popup claims. Fakes answer from facts, while the validator for new specials is driven by
 * dispatched events and keeps its state between them.
 */
#include "Game/EventKit/Gem/FakeGemModel.h"
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/GameFixture.h"
#include "Game/ValidatorCases.h"

#include "Game/Events/PopupEvents.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/UI/Validators/ValidatorBases.h"

#include "Engine/LiveEvents/Quests/QuestEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct FakeDailyTasks : EventOfFacts, FakeGemModel, IDailySpecialGemModel {
    static void Describe(TypeDescription<FakeDailyTasks>) {}
    const UserEvent &GemUserEvent() const override {
        // The state is read from the facts at each call, so a fact changed between two calls shows
        // in the next answer.
        userEvent->State = GemUserEventState(Facts::Of("UserEventState"));
        return userEvent;
    }
    FACT(int32_t, GetClaimableTaskCount)
    QUESTION(TryClaimAllTaskRewards)
};
DESCRIBED_TYPE(FakeDailyTasks, "Tests.DailyTasks")

const ValidatorCases cases([] { ProvideEvent<FakeDailyTasks>(); },
                           {{"DailySpecialRewardFlowPopupValidator", "UserEventState=4 GetClaimableTaskCount",
                             "Inactive UserEventState=3 GetClaimableTaskCount=0", false, "",
                             R"({"eventTypeName": "Tests.DailyTasks"})"}});

TEST_F(EventPopupsTest, DailyTasksPayWithoutTheirBadge) {
    ProvideEvent<FakeDailyTasks>();
    ExpectGrantWhenChosen("ScriptableDailySpecialRewardFlowSequencedEventPopup", "TryClaimAllTaskRewards", "gift");
}

struct FakeSpecials : QuestOfFacts, IDailySpecialsQuestModel {};

TEST_F(GameTest, NewSpecialsAreDueUntilTheMapHasBeenAtRest) {
    ProvideEvent<FakeSpecials>();
    const auto due = ValidatorNamed<ContextualAssetValidator>("DailySpecialsSequencedPopupValidator");
    QuestStateActivated activated;
    // Validity is checked before each dispatch, so the second round proves that the activation of
    // "another" quest changed nothing.
    for (const char *quest : {"another", "event"}) {
        EXPECT_FALSE(due->IsValid());
        activated.Key = quest;
        Services::Event()->Dispatch(activated);
    }
    GenericContext firstRun;
    firstRun.SetObject(MapEntryState::FIRST_RUN);
    // The specials are due by now, but a first run of the map still holds them back.
    EXPECT_FALSE(due->IsDataValid(&firstRun));
    PopupSequenceComplete complete;
    // The end of "PostLevel" leaves them due, and only that of "MapIdle" settles the matter.
    for (const char *sequence : {"PostLevel", "MapIdle"}) {
        EXPECT_TRUE(due->IsValid());
        complete.PopupSequenceId = sequence;
        Services::Event()->Dispatch(complete);
    }
    EXPECT_FALSE(due->IsValid());
}

}
}
