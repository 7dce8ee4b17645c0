/*
 * Checks that a Task, a behaviour on an animator state, starts one run for all who enter it and
 * calls them back in order when the state is left.
 */
#include "MatchGame/Presentation/Motion/StateObservers.h"

#include "Hostside/ContentFixture.h"

namespace MatchGame {

namespace {

using StateTaskTest = ContentTest;

TEST_F(StateTaskTest, AllWhoAskWaitForOneRun) {
    auto *animator = SceneObject::New("Worker")->AddComponent<Animator>();
    animator->SetController(Load<AnimatorController>("Work", R"({"type": "AnimatorController",
        "parameters": {"Go": "trigger", "Stop": "trigger"},
        "states": [{"name": "Idle", "to": {"Work": "Go"}},
                   {"name": "Work", "to": {"Idle": "Stop"}, "behaviours": [{"type": "MatchGame.Task"}]}]})"));
    Task &task = *animator->GetBehaviour<Task>();
    std::string trace;
    bool isAllowed = false;
    task.Bind(
        [&] {
            trace += "start ";
            animator->SetTrigger("Go");
        },
        [&] { return isAllowed; });
    // A refused callback is dropped: it does not turn up in the trace of the later runs.
    EXPECT_FALSE(task.Enter([&] { trace += "refused "; }));
    isAllowed = true;
    // The second round would repeat the callbacks of the first if they were kept. "start" appears
    // once because the second Enter finds the run under way.
    for (int run = 0; run < 2; run++) {
        EXPECT_TRUE(task.Enter([&] { trace += "first "; }));
        Step(2);
        EXPECT_TRUE(task.Enter([&] { trace += "second "; }));
        animator->SetTrigger("Stop");
        Step(2);
        EXPECT_EQ(std::exchange(trace, {}), "start first second ");
    }
}

}

}
