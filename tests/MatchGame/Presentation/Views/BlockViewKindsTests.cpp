/*
 * Plays animations on small block views built from JSON and checks the outcome after stepping the
 * clock. The fixture loads the trigger and the clip first, because the JSON in the tests refers to
 * both by name. Each test then makes its view through Make, sets it going and steps through time.
 */
#include "MatchGame/PresentedBoard.h"

#include "MatchGame/Presentation/Views/BlockViewKinds.h"

using namespace MatchGame;

namespace {

struct BlockViewKindsTest : PresentedBoardTest {
    BlockViewKindsTest() {
        trigger = Load<Norvex::AnimatorViewParameter>("Jump", R"({"type": "Norvex.TriggerAnimatorViewParameter"})");
        Load<AnimationClip>("Up", R"({"type": "AnimationClip", "animate": {".": {"position.y": {"0": 0, "0.1": 5}}}})");
    }

    template <typename T>
    T *Make(const std::string &object) {
        return Instantiate(Load<T>("Made", R"({"type": "Template", "object": )" + object + "}"));
    }

    Norvex::AnimatorViewParameter *trigger;
};

TEST_F(BlockViewKindsTest, ClipsOfALayerFollowTheBlock) {
    auto *block = Make<BlockView>(R"({"components": {"BlockView": {}}, "children": [{"name": "Layer", "components": {
        "BlockView": {}, "BlockViewAnimationController": {"clips": [{"key": "Jump", "value": "Up"}]}}}]})");
    // The trigger goes to the parent, while the clip belongs to the child's controller. The clip
    // ends at y = 5 after 0.1 s, well within the 0.4 s stepped.
    block->TriggerAnimation(trigger);
    StepSeconds(0.2);
    StepSeconds(0.2);
    EXPECT_EQ(block->GetTransform()->Find("Layer")->LocalPosition().y, 5);
}

TEST_F(BlockViewKindsTest, SomethingExtraWhileItIdles) {
    Load<AnimatorController>("Machine", R"({"type": "AnimatorController", "parameters": {"Jump": "trigger"},
        "states": [{"name": "Idle", "to": {"Up": "Jump"}}, {"name": "Up", "clip": "Up", "to": {"Idle": "end"},
            "behaviours": [{"type": "TriggeredStateExitBehavior", "trigger": "Jump"}]}]})");
    Load<Norvex::AnimatorViewParameter>("Idle", R"({"type": "Norvex.TriggerAnimatorViewParameter"})");
    auto *view = Make<StochasticView>(R"({"components": {"Animator": {"controller": "Machine"},
        "StochasticView": {"idle": "Idle", "triggerParameter": "Jump", "timeMin": 1, "timeMax": 2}}})");
    int jumps = 0;
    EXPECT_TRUE(view->SetAnimationCallback(*trigger, [&] { jumps++; }));
    // These 0.9 s are shorter than the shortest wait of 1 s. The 10.9 s in total leave room for at
    // most 10 waits of 1 s.
    Step(9, TimeSpan::FromSeconds(0.1));
    EXPECT_EQ(jumps, 0);
    Step(100, TimeSpan::FromSeconds(0.1));
    EXPECT_GE(jumps, 4);
    EXPECT_LE(jumps, 10);
}

}
