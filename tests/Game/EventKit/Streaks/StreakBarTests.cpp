/*
 * Checks the bar that shows a win streak as a row of multiplier tiers with a fill behind them. The
 * fixture builds the bar and one node by hand, setting their fields by name, and connects a real
 * progress coordinator to an EventState. A test plays wins, hands the coordinator to the bar,
 * steps frames and compares the text that Shown makes of the nodes and the fill. The coordinator
 * also remembers the fill last shown, which links one showing of the bar to the next.
 */
#include "Game/EventKit/Coordinators/CoordinatorFixture.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Format.h"
#include "Foundation/SetField.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {
namespace {

struct StreakBarTest : ProgressTest {
    StreakBarTest() {
        SceneObject *nodeObject = SceneObject::New<RectTransform>("Node");
        auto *nodeView = nodeObject->AddComponent<StandardizedMultiplierStreakNode>();
        // Makes a hidden child and stores it in the node's field of the same name, so the names
        // must match the fields exactly. Shown later finds the markers by the same names.
        const auto mark = [&](std::string_view field) {
            SceneObject *marker = SceneObject::New(field, nodeView->GetTransform());
            marker->SetActive(false);
            FieldOf<Ref<SceneObject>>(nodeView, field) = marker;
        };
        mark("redObj");
        mark("greenObj");
        SceneObject *text = SceneObject::New<RectTransform>("Text", nodeView->GetTransform());
        FieldOf<Ref<Label>>(nodeView, "multiplierLabel") = text->AddComponent<Label>();
        FieldOf<Ref<Animator>>(nodeView, "streakNodeAnimator") = nodeObject->AddComponent<Animator>();

        SceneObject *object = SceneObject::New<RectTransform>("Bar");
        bar = object->AddComponent<StandardizedMultiplierProgressionBarView>();
        fill = object->AddComponent<Norvex::SlicedFilledImage>();
        FieldOf<Ref<CanvasGroup>>(bar, "canvasGroup") = object->AddComponent<CanvasGroup>();
        FieldOf<Ref<SceneObject>>(bar, "streakNodeObj") = nodeObject;
        FieldOf<Ref<RectTransform>>(bar, "streakNodeContainerRect") = object->GetComponent<RectTransform>();
        FieldOf<Ref<Norvex::SlicedFilledImage>>(bar, "slicedFillImage") = fill;
        // The node is a pattern for the bar to copy. It lies outside the bar, so Shown does not
        // count it among the tiers.
        nodeObject->SetActive(false);

        // The key is the number of wins and the value the multiplier: 3 wins reach x2, the second
        // of three tiers, which fills the bar to 2/3.
        const Dictionary tiers{{"1", 1}, {"3", 2}, {"5", 3}};
        streak->SetData(
            WinStreakProgressCoordinatorDataContext(Dictionary{{"multiplierWinStreakConfig", tiers}}, &state));
        streak->SubscribeToScoreUpdates(0, [](int32_t) {});
    }
    // Returns all tiers, with the markers that they show, and how far the bar is filled: "x1 x2:green x3 0.67".
    std::string Shown() {
        std::string text;
        for (auto *node : bar->GetComponentsInChildren<StandardizedMultiplierStreakNode>()) {
            text += node->GetComponentInChildren<Label>()->Text();
            for (const char *marker : {"red", "green"})
                if (FieldOf<Ref<SceneObject>>(node, marker + std::string("Obj"))->IsActiveSelf())
                    text += ":" + std::string(marker);
            text += " ";
        }
        return text + Format("{0:0.00}", fill->FillAmount());
    }

    // The coordinator's data holds a pointer to this, so it is declared first and is destroyed
    // after the coordinator.
    EventState state;
    const Owned<MultiplierWinStreakProgressCoordinator> streak = CreateAsset<MultiplierWinStreakProgressCoordinator>();
    StandardizedMultiplierProgressionBarView *bar = nullptr;
    Norvex::SlicedFilledImage *fill = nullptr;
};

TEST_F(StreakBarTest, ItFillsFromWhereItWasLastSeenAndWarnsTierByTier) {
    Play("W");
    bar->InitializeAndAnimateMep(*streak);
    // The new fill is remembered as soon as the animation starts, not when it ends. The bar itself
    // is only halfway there after 20 steps, at 0.17.
    EXPECT_FLOAT_EQ(streak->LastMepFill(), 1 / 3.f);
    Step(20);
    EXPECT_EQ(Shown(), "x1 x2 x3 0.17");
    Step(40);
    EXPECT_EQ(Shown(), "x1 x2 x3 0.33");

    Play("WW");
    bar->InitializeAndAnimateInfo(*streak);
    Step();
    EXPECT_EQ(Shown(), "x1 x2:red x3 0.67") << "made anew, with the tier on which the next win stands";
    bar->AnimatePossibleProgressionLoss();
    std::vector<std::string> seen;
    // Notes each picture once, when it differs from the one before. Exactly three may come, so the
    // fill must jump between 0.67 and 0.00: a fill that slid down would leave values in between.
    for (int frame = 0; frame < 120; ++frame) {
        if (const std::string now = Shown(); seen.empty() || now != seen.back())
            seen.push_back(now);
        Step();
    }
    EXPECT_THAT(seen, testing::ElementsAre("x1 x2:green x3 0.67", "x1:red x2 x3 0.00", "x1 x2:green x3 0.67"));
    bar->StopPossibleProgressionLoss();
}

}
}
