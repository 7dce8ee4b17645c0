/*
 * Builds small pieces from JSON, changes the size, margins, camera or number of objects they
 * depend on, and compares the resulting rectangles with figures worked out by hand. Several tests
 * run one piece through a series of states, so a value left over from the state before shows up as
 * a wrong result. Some components react to a new size or to a layout pass, while others are called
 * directly, and these calls come after the size or margin has been set.
 */
#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Format.h"
#include "Game/GameFixture.h"
#include "Game/Hud/HudLayout.h"
#include "Game/UI/Layout/GroupAdapters.h"
#include "Game/UI/Layout/HeightSharing.h"
#include "Game/UI/Layout/MultiRowLayoutManager.h"
#include "Game/UI/Layout/OrientationSwitches.h"
#include "Game/UI/Layout/SafeAreaComponents.h"
#include "Game/UI/Layout/Scalers.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Drawing/LineRenderer.h"

namespace Tarrowby {
namespace {

using LayoutPiecesTest = Norvex::PieceTest;

TEST_F(LayoutPiecesTest, TheLowestPanelsGiveWayFirst) {
    // Each panel, from the top down, gets what is left after the minimums of those below it, kept
    // within its own limits. At 400, A gets 400 - 100 - 50 = 250, and B and C stay at 100 and 50.
    // At 200 the minimums add up to 250, so they are kept and the panels overflow. C has no
    // maximum and takes the remaining 500 at 1000.
    Make<ExpandPanelsWithLimits>(
        R"({"components": {"RectTransform": {}, "ExpandPanelsWithLimits": {"rectTransform": ".", "panels": [
        {"rectTransform": "A", "min": 100, "max": 300}, {"rectTransform": "B", "min": 100, "max": 200}, {"rectTransform": "C", "min": 50}]}},
        "children": [{"name": "A", "components": {"Image": {}}}, {"name": "B", "components": {"Image": {}}}, {"name": "C", "components": {"Image": {}}}]})");
    // The first entry spells out its type, and the plain braces after it are converted to that
    // type.
    for (const auto &[height, panels] : {std::pair(1000.0f, Vector3(300, 200, 500)),
                                         {500, {300, 150, 50}},
                                         {400, {250, 100, 50}},
                                         {200, {100, 100, 50}}}) {
        piece->GetComponent<RectTransform>()->SetSize({100, height});
        EXPECT_EQ(Vector3(Part<RectTransform>("A").Height(), Part<RectTransform>("B").Height(),
                          Part<RectTransform>("C").Height()),
                  panels)
            << height;
        // B hangs directly below A, so its position is the height of A, counted downwards.
        EXPECT_EQ(Part<RectTransform>("B").AnchoredPosition().y, -panels.x);
    }
}

TEST_F(LayoutPiecesTest, AScreenThatWasTurnedWhileItWasHiddenFitsWhenItIsShown) {
    Make<LimitedContent>(R"({"sizeDelta": [1000, 500], "components": {
        "LimitedContent": {"content": "Content", "minSize": [1000, 500], "maxSize": [1200, 600]}},
        "children": [{"name": "Content", "components": {"Image": {}}}]})");
    piece->SetActive(false);
    // The size changes while the piece is inactive, so the fit has to come from showing it again.
    // A width of 500 holds the minimum of 1000 at a scale of 0.5, whereas the height would allow
    // 2; the smaller one counts.
    piece->GetComponent<RectTransform>()->SetSize({500, 1000});
    piece->SetActive(true);
    EXPECT_EQ(Part<RectTransform>("Content").LocalScale(), Vector3::One * 0.5f);
}

TEST_F(LayoutPiecesTest, RowsTakeAsManyAsTheirNumberAllows) {
    // The default limit of three gives 3 + 3 + 1 for seven objects. The override for a total of
    // exactly five lowers the limit to two and gives 2 + 2 + 1. The same rows are set up again
    // with smaller counts, so objects and whole rows from the earlier count have to disappear.
    auto &rows = Make<MultiRowLayoutManager>(
        R"({"components": {"MultiRowLayoutManager": {"rows": ["1", "2", "3"], "defaultRowLimit": 3,
        "rowLimitOverrides": [{"totalObjects": 5, "limitOverride": 2}]}},
        "children": [{"name": "1", "template": "#row"}, {"name": "2", "template": "#row"}, {"name": "3", "template": "#row"}]})",
        R"("#row": {"type": "Template", "object": {"components": {"MultiRowLayoutRow": {"objects": ["a", "b", "c", "d"]}},
        "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}, {"name": "d"}]}})");
    for (const auto &[count, expected] : {std::pair(7, "1abc2abc3a"), {5, "1ab2ab3a"}, {3, "1abc"}, {0, ""}}) {
        rows.Setup(count);
        std::string shown;
        for (const Transform *part : piece->GetComponentsInChildren<Transform>())
            shown += part->Host() == piece.Get() ? "" : part->Name();
        EXPECT_EQ(shown, expected);
        // Objects are counted from zero, so the index equal to the count is one past the last and
        // yields null.
        EXPECT_EQ(rows.GetEnabledObject(count), nullptr);
    }
}

TEST_F(LayoutPiecesTest, PinnedRectanglesGrowByTheUnsafeMarginOnce) {
    auto &expander =
        Make<ExpandBySafeArea>(R"({"sizeDelta": [500, 500], "components": {"RectTransform": {}, "ExpandBySafeArea": {
        "fullScreenRectTransform": ".", "expandingRectTransforms": ["Top", null, "Middle"]}},
        "children": [{"name": "Top", "pivot": [0.5, 1], "components": {"Image": {}}}, {"name": "Middle", "components": {"Image": {}}}]})");
    for (const float margin : {80.0f, 40.0f}) {
        Screen::SetUnsafeMargins({10, 10, 10, margin});
        expander.ApplySafeArea();
        // The fourth margin is the top one. A margin of 80 makes the height 140, and the following
        // 40 makes it 120 rather than 160, because the growth starts again from the original
        // height.
        EXPECT_EQ(Part<RectTransform>("Top").Size(), Vector2(100, 100 + margin / 2));
        EXPECT_EQ(Part<RectTransform>("Middle").Size(), Vector2(100, 100));
    }
}

TEST_F(LayoutPiecesTest, AGroupIsPaddedToCenterItsEndsAndItsSizeIsPassedOn) {
    Make<CenterLayoutPadding>(R"({"components": {"ContentSizeFitter": {"horizontalFit": "PreferredSize"},
        "PassThroughLayoutGroup": {"layoutGroup": "Row", "paddingLeft": 4}}, "children": [{"name": "View", "components": {"Image": {}}},
        {"name": "Row", "components": {"HorizontalLayoutGroup": {}, "CenterLayoutPadding": {"parent": "View", "layoutGroup": "."}},
        "children": [{"sizeDelta": [75, 9], "components": {"Image": {}}}, {"sizeDelta": [73, 9], "components": {"Image": {}}}]}]})");
    Step(3);
    // Padding puts the centres of the first and last child half a view from the ends of the row.
    // The view is 100 wide, so the left side needs 50 - 37.5 = 12.5 and the right side 50 - 36.5 =
    // 13.5; they end up as 12 and 14.
    EXPECT_EQ(Part<LayoutGroup>("Row").Padding(), (LayoutPadding{.left = 12, .right = 14}));
    EXPECT_EQ(piece->GetComponent<RectTransform>()->Width(), 4 + 12 + 75 + 73 + 14);
}

TEST_F(LayoutPiecesTest, ResolutionsMarginsAndScrollBarsTurnWithTheScreen) {
    Screen::SetSize({500, 1000});
    Make<ToggleScrollbar>(R"({"components": {"ScrollView": {},
        "OrientationDetector": {"onOrientationChanged": [{"target": ".", "call": "SetOffsets"}, {"target": ".", "call": "ToggleOn", "passes": true}]},
        "OrientationOffsetSwitcher": {"rectTransform": "Bar", "portraitOffsets": [1, 2, 3, 4], "landscapeOffsets": [5, 6, 7, 8]},
        "ToggleScrollbar": {"landscape": true, "webOnly": false, "scrollData": [{"scrollRect": ".", "scrollbar": "Bar"}]}}, "children": [
        {"name": "Bar", "components": {"Scrollbar": {}}},
        {"name": "Game", "components": {"Canvas": {}, "CanvasScaler": {"referenceResolution": [750, 1334]}, "CanvasScalerOrienter": {"canvasScaler": "."}}},
        {"name": "Tool", "components": {"Canvas": {}, "CanvasScaler": {"referenceResolution": [750, 1334]}, "EditorCanvasScalarOrienter": {"canvasScaler": "."}}}]})");
    for (const bool isWide : {false, true, false}) {
        Screen::SetSize(isWide ? Vector2Int(1000, 500) : Vector2Int(500, 1000));
        // The new size is set before the event goes out, so that the handlers find it. The loop
        // returns to portrait at the end to cover both directions of the turn.
        Norvex::Services::Event()->Dispatch<Norvex::ScreenOrientationChangeEvent>();
        Step(2);
        EXPECT_EQ(IsOn("Bar"), isWide);
        // The offsets are listed as left, right, top, bottom. The right and top ones are negated
        // in OffsetMax because they are insets.
        EXPECT_EQ(Part<RectTransform>("Bar").OffsetMin(), isWide ? Vector2(5, 8) : Vector2(1, 4));
        EXPECT_EQ(Part<RectTransform>("Bar").OffsetMax(), isWide ? Vector2(-6, -7) : Vector2(-2, -3));
        for (const char *name : {"Game", "Tool"})
            EXPECT_EQ(Part<CanvasScaler>(name).ReferenceResolution().x, isWide ? 1334 : 750) << name;
    }
}

TEST_F(LayoutPiecesTest, TheSafeAreaIsAppliedOnceForEachShow) {
    auto &binder = Make<SafeAreaAnchorBinder>(R"({"components": {"RectTransform": {}, "SafeAreaAnchorBinder": {}}})");
    Screen::SetUnsafeMargins({0, 125, 0, 250});
    binder.Bind();
    EXPECT_EQ(RectOf(&binder)->AnchorMin(), Vector2(0, 0.125f));
    // This overwrites the anchor as a probe: a second Bind without an Unbind must leave it alone,
    // and the Bind after Unbind must set it to 1 - 250 / 1000 = 0.75.
    RectOf(&binder)->SetAnchorMax({1, 1});
    binder.Bind();
    EXPECT_EQ(RectOf(&binder)->AnchorMax(), Vector2(1, 1));
    binder.Unbind();
    binder.Bind();
    EXPECT_EQ(RectOf(&binder)->AnchorMax(), Vector2(1, 0.75f));
}

TEST_F(LayoutPiecesTest, ASquareGivesWayToWhatLiesBelowItAndOthersScaleWithIt) {
    auto &scaler = Make<ScaleTransformByRectRatio>(R"({"components": {"RectTransform": {},
        "RectTransFillVertical": {"parentRectTrans": ".", "sourceRectTrans": "Square", "targetRectTrans": ["Rest"], "minTargetSpace": 100, "targetOffset": 5},
        "ScaleTransformByRectRatio": {"mainRect": "Square", "referenceRect": ".", "transformToScale": "Rest"}}, "children": [
        {"name": "Square", "components": {"Image": {"sprite": "pictures/ui/card"},
            "ImagePixelUnitSetter": {"rectTransform": ".", "image": ".", "sourceDimensions": [1, 600]}}},
        {"name": "Rest", "components": {"Image": {}}}]})");
    // At a height of 800 the square takes the full width of 400, and the rest gets 400 plus the
    // offset of 5. At 400 the minimum space of 100 cuts the square to 300, and the rest gets 105.
    // The scales are then 400 / 800 = 0.5 and 300 / 400 = 0.75.
    for (const auto &[height, square, rest] : {std::tuple(800.0f, 400.0f, 405.0f), {400, 300, 105}}) {
        RectOf(&scaler)->SetSize({400, height});
        scaler.ScaleTransformByRatio();
        EXPECT_EQ(Part<RectTransform>("Square").Height(), square);
        EXPECT_EQ(Part<RectTransform>("Rest").Height(), rest);
        EXPECT_EQ(Part("Rest").LocalScale(), Vector3(square / height, square / height, 1));
        EXPECT_FLOAT_EQ(Part<Image>("Square").PixelsPerUnitMultiplier(), 600 / square);
    }
}

TEST_F(LayoutPiecesTest, TrailsAndCurvesGrowWithWhatTheCameraShows) {
    const auto cameras = std::make_shared<Norvex::CameraService>(*Norvex::Services::Async());
    Norvex::Services::Container().BindInstance<Norvex::ICameraService>(cameras);
    cameras->SetMainCamera(*SceneObject::New("Eye")->AddComponent<Camera>());
    // The camera and its size are set before the piece is made, because the trail is checked right
    // after Make without a frame in between.
    cameras->SetMainCameraSize(10);
    const auto &trail = Make<TrailRenderer>(
        R"({"components": {"TrailRenderer": {}, "VisualScalarComponent": {"trailRenderers": ["."]}}})");
    EXPECT_FLOAT_EQ(trail.WidthMultiplier(), 2);
    // The old key values of 7 are replaced, not scaled: with a camera size of 10, the given 1 and
    // 2 become 10 and 20, while the key times stay as they were.
    EXPECT_EQ(VisualScalarComponent::ReconstructCurve(AnimationCurve::EaseInOut(0, 7, 1, 7), {1, 2}),
              AnimationCurve::EaseInOut(0, 10, 1, 20));
}

using ContentScalerTest = GameTest;

TEST_F(ContentScalerTest, ContentIsScaledAgainstTheReferenceWhileItIsBound) {
    auto &scaler = *SceneObject::New<RectTransform>("Content")->AddComponent<AxisBoundContentScaler>();
    auto &rect = *scaler.GetComponent<RectTransform>();
    // The scale comes from the width alone: 375 gives 0.5, which means a reference of 750. The
    // height of 1 would stand out if it counted.
    rect.SetSize({375, 1});
    Instance::Of(scaler).Set("referenceRoot", ToValue(&rect));
    scaler.Bind();
    EXPECT_EQ(rect.LocalScale(), Vector3::One * 0.5f);
    scaler.Unbind();
    EXPECT_EQ(rect.LocalScale(), Vector3::One);
}

}
}
