/*
 * Checks the action that opens a popup from a flow's state and answers with a trigger on the
 * flow's Animator. Ask builds a flow with that single state and lets it run; the tests then read
 * the triggers left pending, as the flow has no transitions to use them up.
 */
#include "Game/Flow/DisplayPopup.h"

#include "Game/UI/PopupsFixture.h"

#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

namespace {

struct DisplayPopupTest : PopupsTest {
    // Runs a flow whose only state has a DisplayPopup action with these fields.
    Animator &Ask(const std::string &fields) {
        Animator &flow = *SceneObject::New("Flow")->AddComponent<Animator>();
        flow.SetController(&Make<AnimatorController>(R"({"type": "AnimatorController",
            "parameters": {"Affirmative": "trigger", "Negative": "trigger", "Bought": "trigger"},
            "states": [{"name": "Ask", "behaviours": [{"type": "DisplayPopup", )" +
                                                     fields + "}]}]}"));
        // Leaves an old answer behind. It must be gone once the action has run, or the flow would
        // take it for the new one.
        flow.SetTrigger("Affirmative");
        Step(4);
        return flow;
    }
};

TEST_F(DisplayPopupTest, AnswersWithItsOwnTriggerAndLeavesAnOpenPopupToAnswer) {
    Animator &flow = Ask(R"("popupType": 1, "affirmativeTrigger": "Bought")");
    // Enters the state again while the popup is open. This must neither give an answer nor open a
    // second popup, which would still be there at the end.
    flow.Play("Ask");
    Step(4);
    EXPECT_THAT(flow.PendingTriggers(), testing::IsEmpty());
    popups->CurrentPopup()->Affirmative();
    Step(4);
    EXPECT_THAT(flow.PendingTriggers(), testing::ElementsAre("Bought"));
    EXPECT_FALSE(popups->CurrentPopup());
}

TEST_F(DisplayPopupTest, APopupThatCannotComeIsAnErrorAndANo) {
    for (const char *fields : {R"("popupType": 99)", R"("popupType": 1, "popupConfig": "")"}) {
        EXPECT_THAT(Ask(fields).PendingTriggers(), testing::ElementsAre("Negative")) << fields;
        EXPECT_THAT(TakeErrors(), testing::Not(testing::IsEmpty())) << fields;
    }
}

}

}
