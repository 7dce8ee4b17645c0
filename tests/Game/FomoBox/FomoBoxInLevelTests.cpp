/*
 * Checks the widgets that show a box being earned during a level: the meter that fills with the
 * score of a move, and the tray that the new box slides into. Both are built from small templates
 * written as text, with a box service whose state the tests set by hand. Events move the meter and
 * animation clips call the tray back, so each check depends on how many frames have been stepped
 * before it.
 */
#include "Engine/ScreensFixture.h"

#include "Game/Configuration/Economy/FomoBox.h"
#include "Game/Events/DailyEvents.h"
#include "Game/FomoBox/FomoBoxInLevelTray.h"
#include "Game/FomoBox/IFomoBoxService.h"

#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

// Answers with the same box, however many are owned, so it takes the index to tell two slots
// apart. A test varies owned and obtained; the other answers are fixed or follow from these two.
struct Boxes final : IFomoBoxService, Target {
    bool Enabled() const override { return true; }
    std::vector<const FomoBox *> OwnedBoxes() const override { return std::vector<const FomoBox *>(owned, &box); }
    const FomoBox *CurrentBox() const override { return nullptr; }
    int32_t CurrentBoxIndex() const override { return -1; }
    bool CanFitNewBoxInInventory() const override { return owned < 3; }
    const FomoBox *PotentialBox() const override { return obtained ? nullptr : &box; }
    bool PotentialBoxObtained() const override { return obtained; }
    // A score of 12 thus stands for 12 / 20 = 0.6 of the meter.
    int32_t PotentialBoxMinBrokenPieces() const override { return 20; }
    void OnInLevelFillShown() override {}
    bool CanShowInLevelFTUE() const override { return false; }
    void OnInLevelFTUEStarted() override {}
    void OnInLevelFTUECompleted() override {}
    void OnInLevelFTUEQuit() override {}
    bool CanSurfaceMainPopupPostLose() override { return false; }
    bool CanSurfaceMainPopupPostWin() override { return false; }
    bool CanSurfaceStartPopupInMapIdle() override { return false; }
    double ChooseNotificationDelay() const override { return 0; }
    bool CanQueueChooseNotification() override { return false; }
    double ReadyNotificationDelay() const override { return 0; }
    bool CanQueueReadyNotification() const override { return false; }
    Dictionary GetRoundEndTrackingData() const override { return {}; }

    Boxes() { box.AssetKey = "silver"; }
    FomoBox box;
    size_t owned = 0;
    bool obtained = false;
};

class FomoBoxInLevelTest : public Norvex::ScreensTest {
protected:
    FomoBoxInLevelTest() {
        services.BindInstance<IFomoBoxService>(boxes);
        // Each slide clip calls its method on the tray after 0.2 seconds, so the tray learns from
        // the animation that a slide is over.
        Write(
            "tray",
            R"({"type": "Template", "object": {"components": {"RectTransform": {}, "Animator": {"controller": "#moves"},
            "FomoBoxInLevelTray": {"animator": ".", "slots": ["A", "B", "C"], "spareBox": "New", "spareBoxTransform": "New",
                "slotTargetTransforms": ["A", "B", "C"], "failBoxTransform": "A", "failBoxTransformEnd": "Off",
                "spareBoxTransformStart": "Off", "noRoom": "Full"}},
            "children": [{"name": "A", "anchoredPosition": [0, 0], "components": {"RectTransform": {}, "FomoBoxBaseSlot": {}}},
                {"name": "B", "anchoredPosition": [100, 0], "components": {"RectTransform": {}, "FomoBoxBaseSlot": {}}},
                {"name": "C", "anchoredPosition": [200, 0], "components": {"RectTransform": {}, "FomoBoxBaseSlot": {}}},
                {"name": "New", "components": {"RectTransform": {}, "FomoBoxBaseSlot": {}}},
                {"name": "Off", "anchoredPosition": [0, 500], "components": {"RectTransform": {}}}, {"name": "Full"}]},
            "#moves": {"type": "AnimatorController", "parameters": {"FlyIn": "trigger", "FlyOut": "trigger"},
                "states": [{"name": "Away", "to": {"In": "FlyIn"}}, {"name": "In", "clip": "#in", "to": {"Out": "FlyOut"}},
                           {"name": "Out", "clip": "#out"}]},
            "#in": {"type": "AnimationClip", "calls": [{"at": 0.2, "call": "OnSlideInComplete"}]},
            "#out": {"type": "AnimationClip", "calls": [{"at": 0.2, "call": "OnSlideOutComplete"}]}})");
        // Filling has no clip; the test reads its progress from the FillProgress parameter.
        // Reverse Fill can lead back to Filling, so a new attempt may begin while the old one
        // drains. The tray is contained by the name of its template, so that one has to be written
        // before the meter is loaded.
        Write("meter", R"({"type": "Template", "object": {"components": {"Animator": {"controller": "#filling"},
            "FomoBoxInLevelMeter": {"animator": ".", "fillAnim": "#fill", "mysteryBox": "Box", "ftueBuilder": "Box",
                "portraitTray": "Tray", "landscapeTray": "Tray"}},
            "children": [{"name": "Box", "components": {"SimpleFtueBuilder": {}}}, {"name": "Tray", "template": "tray"}]},
            "#filling": {"type": "AnimatorController",
                "parameters": {"Fill": "trigger", "Complete": "trigger", "FillProgress": 0.0},
                "states": [{"name": "Empty", "to": {"Filling": "Fill"}}, {"name": "Filling", "to": {"Full": "Complete"}},
                           {"name": "Reverse Fill", "clip": "#fill", "to": {"Filling": "Fill"}}, {"name": "Full"}]},
            "#fill": {"type": "AnimationClip", "length": 2}})");
    }
    // The pointer to member names both the event type and the field for the score. Events without
    // EarnSuccess skip that part at compile time, and success is then ignored.
    template <typename T>
    static void Tell(int32_t T::*score, int32_t value, bool success = false) {
        T event;
        event.*score = value;
        if constexpr (requires { event.EarnSuccess; })
            event.EarnSuccess = success;
        Norvex::Services::Event()->Dispatch(event);
    }

    std::shared_ptr<Boxes> boxes = std::make_shared<Boxes>();
};

TEST_F(FomoBoxInLevelTest, TheMeterFillsAsFarAsTheMoveHasCome) {
    auto &meter = *Instantiate(ContentLoader::Current().Load<SceneObject>("meter"))
                       ->GetComponent<Norvex::AbstractModelBindableObject<>>();
    const Animator &animator = *meter.GetComponent<Animator>();
    meter.Activate();
    // The meter climbs towards 0.6 and passes about 0.5 after sixty steps; sixty more let it
    // arrive and stop there.
    Tell(&FomoBoxEarnAttemptProgress::CurrentScore, 12);
    Step(60);
    EXPECT_NEAR(animator.GetFloat("FillProgress"), 0.5f, 0.03f);
    Step(60);
    EXPECT_FLOAT_EQ(animator.GetFloat("FillProgress"), 0.6f);
    Tell(&FomoBoxEarnAttemptComplete::FinalScore, 12);
    Step(2);
    EXPECT_TRUE(animator.CurrentState().Is("Reverse Fill"));

    // 25 of 20 pieces would be 1.25, but the meter stops at 1. It is still in Filling after sixty
    // steps and becomes Full within the seventy that follow.
    Tell(&FomoBoxEarnAttemptComplete::FinalScore, 25, true);
    Step(60);
    EXPECT_TRUE(animator.CurrentState().Is("Filling"));
    Step(70);
    EXPECT_FLOAT_EQ(animator.GetFloat("FillProgress"), 1);
    EXPECT_TRUE(animator.CurrentState().Is("Full"));
    // The box is won.
    Tell(&FomoBoxEarnAttemptProgress::CurrentScore, 3);
    Step(5);
    EXPECT_TRUE(animator.CurrentState().Is("Full"));
}

// Each row gives the boxes owned, whether the new one is among them already, and the index shown
// in A, B and C at the end, with -1 for an empty slot. With 2 owned and obtained, B stays empty
// until the box lands there. With 1 owned and not obtained, the new box still lands in B. With 3,
// the slots stay as they were and the box falls off.
TEST_F(FomoBoxInLevelTest, TheNewBoxLandsInItsPlaceOrFallsOffAFullTray) {
    for (const auto &[owned, obtained, places] :
         {std::tuple(size_t(2), true, std::vector{0, 1, -1}), {1, false, {0, 1, -1}}, {3, false, {0, 1, 2}}}) {
        boxes->owned = owned;
        boxes->obtained = obtained;
        auto &tray =
            *Instantiate(ContentLoader::Current().Load<SceneObject>("tray"))->GetComponent<FomoBoxInLevelTray>();
        const Transform &spare = *tray.GetTransform()->Find("New");
        bool isOver = false;
        tray.ActivateAndSlideIn([&] { isOver = true; });
        const auto shownAt = [&](const char *name) {
            const auto *slot = tray.GetTransform()->Find(name)->GetComponent<FomoBoxBaseSlot>();
            return slot->Box() ? slot->CurrentBoxIndex() : -1;
        };
        EXPECT_EQ(shownAt("B"), owned == 3 ? 1 : -1);
        EXPECT_EQ(tray.GetTransform()->Find("Full")->Host()->IsActiveSelf(), owned == 3);
        // The box is still on its way after 170 steps and has landed, or fallen, after 260.
        Step(170);
        EXPECT_TRUE(spare.Host()->IsActiveSelf() && !isOver);
        Step(90);
        EXPECT_TRUE(!spare.Host()->IsActiveSelf() && isOver);
        std::vector<int> shown;
        for (const char *name : {"A", "B", "C"})
            shown.push_back(shownAt(name));
        EXPECT_EQ(shown, places);
    }
}

}
}
