/*
 * Tries the game's small controls with touches and passing time: buttons, bars, dropdowns,
 * tooltips, questions and parts that follow a screen. Most tests build one piece from JSON, whose
 * components refer to each other by path, and then read the scene as a player would see it. The
 * piece is the root object of what was last made, so helpers that look up a part search below it.
 * Times passed are chosen to fall within or after an animation, so they depend on its length. The
 * timer alone is tested in the game's fixture.
 */
#include "Engine/UI/PieceFixture.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/GameFixture.h"
#include "Game/Map/ISocialPanel.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/Countdowns.h"
#include "Game/UI/Controls/Dropdowns.h"
#include "Game/UI/Controls/HiddenWithScreen.h"
#include "Game/UI/Controls/PointerActions.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/Controls/ToggleableButton.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

namespace Tarrowby {
namespace {

struct ControlsTest : Norvex::PieceTest {
    // Blocks input as soon as it is created, so adding it to a piece is all a test has to do.
    struct Blocker : Norvex::CoreBehaviour {
        void OnCreated() override { Block(Norvex::BlockadeType::Input); }
    };

    GenericTooltip &MakeTooltip() {
        // The tooltip starts inactive. Its contents measure 400 by 100 and must keep 10 from the
        // edge of the screen, and the positions expected below follow from these sizes.
        return Make<GenericTooltip>(
            R"({"active": false, "components": {"CanvasGroup": {}, "GenericTooltip": {"canvasGroup": ".",
            "tooltipContainerRect": ".", "container": "Box", "contents": "Box/Contents", "backgroundImage": "Box/Contents",
            "ArrowTop": "Top", "ArrowBottom": "Bottom", "ArrowLeft": "Left", "ArrowRight": "Right",
            "keepOnScreen": true, "offscreenAdjustable": true, "screenEdgePadding": 10}}, "children": [
            {"name": "Box", "components": {"RectTransform": {}}, "children": [{"name": "Contents", "sizeDelta": [400, 100], "components": {"Image": {}}}]},
            {"name": "Top", "components": {"Image": {}}}, {"name": "Bottom", "components": {"Image": {}}},
            {"name": "Left", "components": {"Image": {}}}, {"name": "Right", "components": {"Image": {}}}]})");
    }
    RectTransform *TargetAt(const Vector2 &point) { return RectOf(Add<Image>({point, {}})); }
};

TEST_F(ControlsTest, AButtonShowsThePointerUnlessItIsSwitchedOff) {
    auto &states = Make<ButtonStateController>(
        R"({"components": {"CanvasGroup": {}, "Image": {"material": "drawing/FlashMaterial"}, "Button": {},
        "ButtonHighlight": {"image": "."}, "ButtonStateController": {"button": ".", "rootTransform": ".", "buttonHighlight": ".",
        "scaleOffset": 0.25, "highlightAmount": 0.5}}})");
    // Packs scale, flash and desaturation into one vector, in this order, so that one comparison
    // covers the whole look.
    const auto look = [&] {
        const Material &material = *piece->GetComponent<Image>()->SharedMaterial();
        return Vector3(states.GetTransform()->LocalScale().x, material.GetFloat("_FlashAmount"),
                       material.GetFloat("_Desaturate"));
    };
    Input::PostPointer({500, 500});
    Step();
    // A pointer resting on the button adds the scale offset, 1 + 0.25. A press takes it off
    // instead, 1 - 0.25.
    EXPECT_EQ(look(), Vector3(1.25f, 0.5f, 0));
    Touch(TouchPhase::Began, {500, 500});
    EXPECT_EQ(look(), Vector3(0.75f, 0.5f, 0));
    // The material in the content is untouched, so the button flashes a copy of its own and others
    // that share the asset do not flash with it.
    EXPECT_EQ(ContentLoader::Current().Load<Material>("drawing/FlashMaterial")->GetFloat("_FlashAmount"), 0);
    Touch(TouchPhase::Ended, {500, 500});
    EXPECT_EQ(look(), Vector3(1, 0, 0));

    states.SetInteractable(false);
    Touch(TouchPhase::Began, {500, 500});
    // A button that is switched off turns grey and ignores the press.
    EXPECT_EQ(look(), Vector3(1, 0, 1));
    EXPECT_FALSE(piece->GetComponent<Button>()->Interactable());
    states.SetInteractable(true);
    EXPECT_EQ(look(), Vector3(0.75f, 0.5f, 0)) << "The finger is still down";
    // The group above the button can switch it off as well, with the same look.
    piece->GetComponent<CanvasGroup>()->SetInteractable(false);
    EXPECT_EQ(look(), Vector3(1, 0, 1));
}

TEST_F(ControlsTest, AButtonOfTheHudDropsClicksWhileInputIsBlocked) {
    auto &box = Make<ToggleCheckBox>(R"({"components": {"Image": {}, "ToggleCheckBox": {"toggleImage": "Mark"},
        "BlockadeRespectingButton": {"onClick": [{"target": ".", "call": "OnClicked"}]}}, "children": [{"name": "Mark", "components": {"Image": {}}}]})");
    Tap({500, 500});
    EXPECT_TRUE(IsOn("Mark"));
    piece->AddComponent<Blocker>();
    Tap({500, 500});
    // Still ticked, since the second tap was dropped; had it arrived, it would have cleared the
    // mark.
    EXPECT_TRUE(box.IsToggled());
    box.Unbind();
    // Binding starts the box afresh, without its tick.
    box.Bind();
    EXPECT_FALSE(IsOn("Mark"));
}

TEST_F(ControlsTest, ABarFillsOnlyUpwardsAndNoFurtherThanItsEnd) {
    auto &bar = Make<ProgressBarWithFillAnimation>(R"({"sizeDelta": [220, 20], "components": {"Label": {},
        "ProgressBarWithFillAnimation": {"barfillcontrol": "Fill", "barText": "."}}, "children": [{"name": "Fill",
        "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0], "components": {"Image": {}, "FillSlicedImageWithOffsets": {}}}]})");
    const Label &text = *piece->GetComponent<Label>();
    bar.SetInitialState(5, 0);
    // A goal of 0 is taken as 1, and 5 is cut down to it.
    EXPECT_EQ(text.Text(), "1/1");
    bar.SetInitialState(0, 10);
    // An empty bar hides its fill altogether, as the fill would otherwise keep a least width.
    EXPECT_FALSE(Part<Image>("Fill").IsEnabled());
    bar.SetInitialState(2, 10);
    EXPECT_TRUE(Part<Image>("Fill").IsEnabled());
    // The width runs from 20 to 220, so two tenths give 20 + 0.2 * 200 = 60 and not 44.
    EXPECT_NEAR(Part<RectTransform>("Fill").Width(), 60, 0.01f);

    int done = 0;
    // 1 is below the present 2, so nothing moves and the callback comes at once. 50 is cut to 10,
    // and halfway the bar stands at 2 + 8 / 2 = 6.
    bar.AnimateFill(1, [&] { ++done; });
    bar.AnimateFill(50, [&] { ++done; });
    Pass(0.5);
    EXPECT_EQ(std::pair(text.Text(), done), std::pair(std::string("6/10"), 1));
    Pass(0.6);
    EXPECT_EQ(std::pair(text.Text(), done), std::pair(std::string("10/10"), 2));
    EXPECT_NEAR(Part<RectTransform>("Fill").Width(), 220, 0.01f);
}

TEST_F(ControlsTest, ATypedTextChoosesItsOptionOrNoneAndTheListClosesWithThePanel) {
    auto &helper = Make<DropDownFixInputHelper>(
        R"({"components": {"DropDownFix": {}, "DropDownFixInputHelper": {"inputField": "Field"},
        "OverrideSortingDropdown": {"options": [{"text": "Tart"}, {"text": "Bun"}], "list": "List"}},
        "children": [{"name": "Field", "components": {"TextField": {}}}, {"name": "List", "active": false}]})");
    Dropdown &dropdown = *helper.Dropdown();
    std::string ended;
    helper.InputField()->EditEnded.Add([&](const std::string &text) { ended += text; });
    dropdown.SetValue(1);
    // The last argument decides whether the end of editing is reported, so only "Bun" is heard.
    // "Pie" matches no option and leaves the value at -1.
    helper.SetInputText("Bun", false, true);
    helper.SetInputText("Pie", false, false);
    EXPECT_EQ(ended, "Bun");
    EXPECT_EQ(dropdown.Value(), -1);

    dropdown.Open();
    EXPECT_EQ(Part<Canvas>(DropDownFix::DROPDOWN_LIST).SortingLayerName(), "Map_HUD_Main");
    // A press on the dropdown itself must not close its list; the panel going away must.
    piece->GetComponent<DropDownFix>()->OnPointerDown();
    EXPECT_TRUE(dropdown.IsOpen());
    Norvex::Services::Event()->Dispatch<HidingSocialPanelEvent>();
    EXPECT_FALSE(dropdown.IsOpen());
}

TEST_F(ControlsTest, ATooltipFindsASideWhereItFits) {
    // Above a low target the contents start at 200 + 20 = 220, and below a high one at 800 - 20 -
    // 100 = 680. They are centred, 500 - 200 = 300. For a target at 150 the left edge would be -50
    // and is pushed to 10. At 30 and 970 the contents go beside the target, with an arrow at their
    // side.
    const std::tuple<Vector2, std::string, Vector2> cases[] = {{{500, 200}, "Bottom", {300, 220}},
                                                               {{500, 800}, "Top", {300, 680}},
                                                               {{150, 200}, "Bottom", {10, 220}},
                                                               {{30, 200}, "Left", {30, 170}},
                                                               {{970, 800}, "Right", {570, 730}}};
    GenericTooltip &tooltip = MakeTooltip();
    for (const auto &[target, arrow, corner] : cases) {
        tooltip.SetTargetRectPosition(TargetAt(target));
        tooltip.Show();
        Pass(0.6);
        EXPECT_EQ(tooltip.CurrentArrow()->Name(), arrow);
        // The background and one arrow; the other three arrows are inactive and not found.
        EXPECT_EQ(piece->GetComponentsInChildren<Image>().size(), 2u);
        EXPECT_LT(Math::Distance(AreaOf(&Part("Box/Contents")).Min(), corner), 0.01f) << target.x;
    }
}

TEST_F(ControlsTest, ATooltipStaysOnTheScreenWhenItsTargetIsPushedAside) {
    GenericTooltip &tooltip = MakeTooltip();
    RectTransform *target = TargetAt({500, 200});
    tooltip.SetTargetRectPosition(target);
    tooltip.Show();
    Pass(0.6);
    // The target moves from 500 to 150 while the tooltip is open. Following it would put the left
    // edge at -50, so it stops at the padding of 10.
    target->SetPosition(target->Position() - Vector3(350, 0));
    Step();
    EXPECT_LT(Math::Distance(AreaOf(&Part("Box/Contents")).Min(), Vector2(10, 220)), 0.01f);
}

TEST_F(ControlsTest, ATooltipShrinksOnceAtATapOrAfterItsTimeAndCanComeAgain) {
    GenericTooltip &tooltip = MakeTooltip();
    int hidden = 0;
    // A negative delay means that the tooltip does not hide by itself, so the tap has to do it.
    // With 0.2 its time runs out first.
    for (const float delay : {-1.0f, 0.2f}) {
        // Added anew in each pass. The total of 2 shows that a listener is dropped once it was
        // called; otherwise the second pass would bring the count to 3.
        tooltip.HideTweenComplete.Add([&] { ++hidden; });
        tooltip.Show(true, delay);
        Pass(0.7);
        Tap({1, 1});
        Pass(0.1);
        // Hiding has already begun, and this further call must not start it again: the box goes on
        // shrinking and is gone on time.
        tooltip.Hide();
        EXPECT_TRUE(piece->IsActiveSelf());
        EXPECT_LT(Part("Box").LocalScale().x, 0.8f);
        Pass(0.2);
        EXPECT_FALSE(piece->IsActiveSelf());
    }
    EXPECT_EQ(hidden, 2);
}

TEST_F(ControlsTest, ASharedTooltipMovesOnOnlyWhenItHasHidden) {
    auto &tooltip = Make<SimpleTooltip>(
        R"({"active": false, "components": {"CanvasGroup": {}, "SimpleTooltip": {"canvasGroup": ".", "container": "."}}})");
    int starts = 0;
    for (const float x : {100.0f, 200.0f}) {
        // The second request comes while the first tooltip is showing. It waits, and the position
        // changes only after the tap has hidden the first.
        tooltip.ShowSharedToolTipAtTarget(Vector3(x, 0), true, false, 0, [&] { ++starts; });
        Pass(0.6);
    }
    EXPECT_EQ(tooltip.GetTransform()->Position().x, 100);
    Tap({1, 1});
    Pass(1);
    EXPECT_EQ(tooltip.GetTransform()->Position().x, 200);
    EXPECT_EQ(starts, 1);
    EXPECT_TRUE(tooltip.IsShowing());
    EXPECT_EQ(tooltip.GetTransform()->LocalScale(), Vector3::One);
}

TEST_F(ControlsTest, ATooltipInTheWorldMovesWithoutBeingHiddenFirst) {
    GenericTooltip &tooltip = MakeTooltip();
    for (const auto &[point, arrow, corner] :
         {std::tuple(Vector2(500, 200), "Bottom", Vector2(300, 220)), {{400, 800}, "Top", {200, 680}}}) {
        // The second point is taken at once, with no tap between. The contents move to 400 - 200 =
        // 200 and find a new side for their arrow.
        tooltip.ShowInWorldSpace(point, true);
        Pass(0.6);
        EXPECT_EQ(tooltip.CurrentArrow()->Name(), arrow);
        EXPECT_LT(Math::Distance(AreaOf(&Part("Box/Contents")).Min(), corner), 0.01f) << arrow;
    }
}

TEST_F(ControlsTest, AQuestionTakesTapsOnlyWhileItIsAskedAndAnswersEachTime) {
    auto &question = Make<YesNoMessageController>(R"({"components": {"Image": {}, "YesNoMessageController": {},
        "OnClickForMouseDown": {"OnPress": [{"target": ".", "call": "OnYesButton"}]}}})");
    std::string answers;
    question.OnComplete = [&](bool isYes) { answers += isYes ? "yes " : "no "; };
    // The question has not been asked yet, so this tap must give no answer.
    Tap({500, 500});
    question.Show();
    // The answer comes with the press, before the finger is lifted.
    Touch(TouchPhase::Began, {500, 500});
    EXPECT_EQ(answers, "yes ");
    // The callback stays in place after an answer, so a second one is reported too.
    question.OnNoButton();
    EXPECT_EQ(answers, "yes no ");
}

TEST_F(ControlsTest, ATapBesideThePanelClosesItUnlessInputIsBlocked) {
    struct Panel : Component, ISocialPanel {
        void ClosePanel() override { ++closings; }
        int closings = 0;
    };
    auto &catcher = Make<CloseSocialPanelOnBackgroundClick>(
        R"({"components": {"Image": {}, "CloseSocialPanelOnBackgroundClick": {}}})");
    Panel *panel = piece->AddComponent<Panel>();
    catcher.socialPanel = panel;
    Tap({500, 500});
    // The next tap is made under the blockade and must not be counted as a closing.
    piece->AddComponent<Blocker>();
    Tap({500, 500});
    EXPECT_EQ(panel->closings, 1);
}

TEST_F(ControlsTest, PartsOfAScreenRunOnlyWhileItIsShown) {
    auto &screen = Make<Norvex::CanvasView>(
        R"({"components": {"CanvasGroup": {}, "CanvasView": {}}, "children": [{"name": "Badge", "components": {"Tarrowby.DisableSelfOnHide": {}}},
        {"name": "Chef", "components": {"Animator": {}, "DisableAnimatorOnHide": {"animator": "."},
        "ClipPlayer": {"clip": "#wave"}, "AnimationPlayer": {"animationComponent": "."}}}]})",
        R"("#wave": {"type": "AnimationClip", "length": 9})");
    EXPECT_FALSE(Part<Animator>("Chef").IsEnabled());
    // The badge switches off its own object, so the last pass shows that it still hears the screen
    // while inactive. The clip is 9 seconds long and cannot end by itself during the test.
    for (const bool isShown : {true, false, true}) {
        isShown ? screen.ShowView() : screen.OnHideComplete();
        Pass(0.1);
        EXPECT_EQ(Part("Badge").Host()->IsActiveSelf(), isShown);
        EXPECT_EQ(Part<Animator>("Chef").IsEnabled(), isShown);
        EXPECT_EQ(Part<ClipPlayer>("Chef").IsPlaying(), isShown);
    }
}

using CountdownTest = GameTest;

TEST_F(CountdownTest, ATimerIsRedInItsLastQuarterButNotAfterItsEnd) {
    Image &bar = *SceneObject::New<RectTransform>("Bar")->AddComponent<Image>();
    auto &timer = *bar.AddComponent<SimpleTimer>();
    // Image and label are wired up by field name, since this object is built in code and not from
    // JSON.
    Instance::Of(timer).Set("baseBarImage", ToValue(&bar));
    Instance::Of(timer).Set("textUi", ToValue(SceneObject::New<RectTransform>("Time")->AddComponent<Label>()));
    // Times are in minutes. The bar turns red within the last quarter, but no earlier than 15
    // minutes before the end: 5 of 30 is below 7.5, while 16 of 120 is not red although a quarter
    // would be 30. At 0 the time is over and the colour is normal again.
    for (const auto &[left, length, isLow] :
         {std::tuple(10, 30, false), {5, 30, true}, {0, 30, false}, {16, 120, false}, {15, 120, true}}) {
        timer.UpdateTimerS(left * 60, length * 60);
        EXPECT_EQ(bar.Color() == SimpleTimer::LowTimeColor, isLow) << left;
    }
}

}
}
