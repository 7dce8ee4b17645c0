/*
 * Builds small pieces of UI from JSON or directly in code, lets frames pass and checks the sizes,
 * poses and calls that result. The tests don't depend on each other and share only the fixture's
 * helpers, such as `Make`, which creates the piece, and `Part`, which finds a child by name.
 */
#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Engine/UI/Controls/KeyboardEvent.h"
#include "Engine/UI/Layout/OrientationFitters.h"
#include "Engine/UI/Layout/ScrollAlignment.h"
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/Camera.h"

namespace Norvex {
namespace {

using FittingTest = PieceTest;

TEST_F(FittingTest, ASlicedImageIsCutWhereItsFillEnds) {
    const Owned<Texture2D> texture = Texture2D::Create(100, 100);
    // The left and right borders are 20 of 100 pixels, so they cover u 0 to 0.2 and 0.8 to 1. In
    // an image 200 wide they keep their 20, and the middle is stretched from 20 to 180.
    const Owned<Sprite> sprite = Sprite::Create(texture.get(), {0, 0, 100, 100}, {}, 128, {20, 0, 20, 0});
    SlicedFilledImage &image = *Add<SlicedFilledImage>({0, 0, 200, 50});
    image.SetSprite(sprite.get());
    using Direction = SlicedFilledImage::FillDirection;
    // Half of 200 ends at 100, the center of the middle part, hence u 0.5. With 0.05 the fill ends
    // at 10, halfway through the left border, hence u 0.1, and the other parts are left out. From
    // the left side, the fill begins at 100. A negative amount gives no corners.
    const std::tuple<Direction, float, std::string> cases[] = {
        {Direction::Right, 0.5f, "0-20 to u 0.20, 20-100 to u 0.50, "},
        {Direction::Right, 0.05f, "0-10 to u 0.10, "},
        {Direction::Left, 0.5f, "100-180 to u 0.80, 180-200 to u 1.00, "},
        {Direction::Right, -1, ""}};
    for (const auto &[direction, amount, expected] : cases) {
        image.SetDirection(direction);
        image.SetFillAmount(amount);
        std::vector<Vertex> corners;
        image.BuildShape(corners);
        std::string quads;
        // Four corners form a quad, and the first and third lie opposite each other, so these two
        // give its left and right edges.
        for (size_t i = 0; i < corners.size(); i += 4)
            quads += Format("{0:0}-{1:0} to u {2:0.00}, ", corners[i].position.x, corners[i + 2].position.x,
                            corners[i + 2].uv.x);
        EXPECT_EQ(quads, expected);
    }
}

TEST_F(FittingTest, PosesAndSizesFollowTheScreen) {
    Screen::SetSize({1080, 2400});
    Make<OrientationAnimation>(
        R"({"components": {"WorldSpaceCanvasSizer": {}, "ClipPlayer": {"clip": "#turn"}, "OrientationAnimation": {}},
        "children": [{"name": "Chef"}]})",
        R"("#turn": {"type": "AnimationClip", "animate": {"Chef": {"position.x": {"0": 1, "1": 9}}}})");
    // The clip would move Chef within this time if it were played. It must stay at its first pose,
    // because the clip's two ends serve as the poses for portrait and landscape.
    Pass(0.5);
    EXPECT_NEAR(piece->GetComponent<RectTransform>()->Width(), 600.3f, 0.01f);
    EXPECT_EQ(Part("Chef").LocalPosition().x, 1);
    // Landscape takes the end of the clip, 9, and turning back takes the start, 1, again.
    for (const auto &[size, pose] : {std::pair(Vector2Int(2400, 1080), 9), {{1080, 2400}, 1}}) {
        Screen::SetSize(size);
        Pass(0.1);
        EXPECT_EQ(Part("Chef").LocalPosition().x, pose);
    }
}

TEST_F(FittingTest, ScrollPaddingGoesInStepsOfHalfTheReference) {
    // 12.5% of 1000 is 125, and the nearest multiple of 20, half the reference, is 120. 25% of 520
    // is 130, exactly between two steps, and goes up to 140. 25% of 30 is 7.5, three steps of 2.5,
    // and is cut to 7. A reference of 0 gives no padding.
    for (const auto &[height, percent, reference, padding] :
         {std::tuple(1000, 12.5, 40, 120), {520, 25, 40, 140}, {30, 25, 5, 7}, {500, 25, 0, 0}}) {
        Make<ScrollAlignment>(
            Format(R"({{"sizeDelta": [10, {0}], "components": {{"VerticalLayoutGroup": {{}}, "ScrollAlignment": {{
            "AlignmentType": "Height", "layoutGroup": ".", "parentTransform": ".",
            "refPaddingValues": {{"landscapePercentage": {1}, "refPaddingLandscape": {2} }} }} }} }})",
                   height, percent, reference))
            .SetUpPadding();
        EXPECT_EQ(piece->GetComponent<LayoutGroup>()->Padding(), (LayoutPadding{.top = padding, .bottom = padding}));
    }
}

TEST_F(FittingTest, ADriverHandsItsModelDownAndIsBoundByTheBinderBesideIt) {
    struct Shown : BindableModelComponent<int> {
        void Setup(const int &model) override { log += ToText(model); }
        void Bind() override { log += " bound"; }
        void Unbind() override { log += " unbound"; }
        std::string log;
    };
    SceneObject &panel = *SceneObject::New("Panel");
    auto &binder = *panel.AddComponent<AbstractComponentBinder>();
    auto &driver = *panel.AddComponent<AbstractComponentDriver<int>>();
    Shown &shown = *SceneObject::New("Shown", panel.GetTransform())->AddComponent<Shown>();
    driver.RegisterComponentToBind(shown);
    // The driver passes the model to its registered components, while binding comes from the
    // binder on the same object. The log also proves that setup comes before binding.
    driver.SetupComponents(7);
    binder.BindComponents();
    binder.UnbindComponents();
    EXPECT_EQ(shown.log, "7 bound unbound");
    // A destroyed component must leave the driver's list, or the driver would go on using a dead
    // object.
    DestroyImmediate(&shown);
    EXPECT_THAT(driver.Components(), testing::IsEmpty());
}

TEST_F(FittingTest, TwoDriversBesideEachOtherAreBothBound) {
    struct Counted : IBindableComponent {
        void Bind() override { ++bound; }
        void Unbind() override {}
        int bound = 0;
    } ofFirst, ofSecond;
    SceneObject &panel = *SceneObject::New("Panel");
    // Inactive while it is put together, so that whatever the components do on activation happens
    // with both drivers and the binder in place.
    panel.SetActive(false);
    panel.AddComponent<AbstractComponentDriver<int>>()->RegisterComponentToBind(ofFirst);
    panel.AddComponent<AbstractComponentDriver<float>>()->RegisterComponentToBind(ofSecond);
    auto &binder = *panel.AddComponent<AbstractComponentBinder>();
    panel.SetActive(true);
    binder.BindComponents();
    // A count of exactly 1 shows that neither driver was skipped and neither was bound twice.
    EXPECT_EQ(std::pair(ofFirst.bound, ofSecond.bound), std::pair(1, 1));
}

TEST_F(FittingTest, AnAspectFitterGivesTheOldSizeBack) {
    auto &fitter = Make<ResettingAspectRatioFitter>(R"({"sizeDelta": [200, 50], "components": {
        "ResettingAspectRatioFitter": {"mode": "WidthControlsHeight"}}})");
    Step();
    // No ratio is given, and the height becomes equal to the width of 200. The 50 must be
    // remembered for when the fitter is disabled.
    EXPECT_EQ(RectOf(&fitter)->Size(), Vector2(200, 200));
    fitter.SetEnabled(false);
    Step(2);
    EXPECT_EQ(RectOf(&fitter)->Size(), Vector2(200, 50));
}

TEST_F(FittingTest, ACameraShowsAllItsViews) {
    const auto &camera = Make<Camera>(R"({"components": {"Camera": {},
        "OrthographicCameraFitter": {"cameraComponent": ".", "views": ["A", null, "B"]}}, "children": [
        {"name": "A", "components": {"SpriteRenderer": {"sprite": "pictures/ui/card", "drawMode": "Sliced", "size": [2, 2]}}},
        {"name": "B", "position": [8, 0, 0], "components": {"SpriteRenderer": {"sprite": "pictures/ui/card", "drawMode": "Sliced", "size": [2, 2]}}}]})");
    // A covers x from -1 to 1 and B from 7 to 9, together -1 to 9. Half of that width is 5 and its
    // middle is 4. The null between the views must be skipped.
    EXPECT_NEAR(camera.OrthographicSize(), 5, 0.01f);
    EXPECT_NEAR(camera.GetTransform()->LocalPosition().x, 4, 0.01f);
}

TEST_F(FittingTest, AKeyThatContentNamesCallsWhenItGoesDownAndUp) {
    Make<KeyboardEvent>(
        R"({"children": [{"name": "Lamp", "active": false}], "components": {"KeyboardEvent": {"keys": [{"keyCode": "R",
        "onDown": [{"target": "Lamp", "call": "SetActive", "with": true}], "onUp": [{"target": "Lamp", "call": "SetActive", "with": false}]}]}}})");
    // Lamp starts inactive, so the first round proves that `onDown` was called and the second that
    // `onUp` was.
    for (const bool isDown : {true, false}) {
        Input::PostKey(KeyCode('r'), isDown);
        Step();
        EXPECT_EQ(IsOn("Lamp"), isDown);
    }
}

}
}
