/*
 * Tests the ways a tutorial darkens the screen and leaves holes over chosen targets. One is a
 * scrim with child objects as holes, which follow their targets and pass clicks on; the other is
 * an overlay that paints its holes into a texture and filters touches itself. The fixture provides
 * one button as the common target, and the tests compare hole positions, pixels and the object
 * touched at a point. The overlays are driven through events, the scrim mostly by direct calls.
 */
#include "Engine/EngineFixture.h"
#include "Engine/UI/Layout/UIExtensions.h"
#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Engine/UI/Tutorials/TutorialOverlay.h"
#include "Foundation/SetField.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

namespace {

// A button of 100 x 60 pixels at (10, 20), and the game's scrim.
struct ScrimTest : EngineTest {
    ScrimTest() {
        Screen::SetSize({1080, 1920});
        SceneObject::New("Input")->AddComponent<EventSystem>();
        canvas->AddComponent<Canvas>();
        canvas->AddComponent<GraphicRaycaster>();
        RectTransform &rect = *image->GetRectTransform();
        rect.SetSize({100, 60});
        // The position is that of the middle: 60 - 50 = 10 and 50 - 30 = 20 give the lower left
        // corner, and the button reaches up to (110, 80).
        rect.SetPosition({60, 50, 0});
    }

    // Switches the object off while the fields are set, so that the component finds them filled
    // when it first becomes active. The object is active afterwards, whatever it was before.
    template <typename T>
    static T *Add(SceneObject &object, const std::vector<std::pair<std::string, Value>> &fields) {
        object.SetActive(false);
        T *component = object.AddComponent<T>();
        for (const auto &[name, value] : fields)
            SetField(component, name, value);
        object.SetActive(true);
        return component;
    }
    // Takes the first hit as the object that receives the touch, and gives null when nothing lies
    // there.
    static SceneObject *TouchedAt(const Vector2 &point) {
        const std::vector<RaycastHit> hits = EventSystem::Current()->RaycastAll(point);
        return hits.empty() ? nullptr : hits.front().object.Get();
    }
    // Each hole is a child of the cutout image. Inactive objects are searched too, so the count
    // also works while the scrim is hidden.
    int Holes() const { return scrim.GetComponentInChildren<CutoutScrimImage>(true)->GetTransform()->ChildCount(); }

    SceneObject *canvas = SceneObject::New("Canvas");
    // These members build on one another and are initialised in the order of their declaration:
    // the image needs the canvas, the button the image, and the scrim the binding.
    Image *image = SceneObject::New("Button", canvas->GetTransform())->AddComponent<Image>();
    Button *button = image->AddComponent<Button>();
    Ref<CutoutScrimBinding> binding = ContentLoader::Current().Load<CutoutScrimBinding>("ui/kit/bubbles/Scrim#Binding");
    CutoutScrim &scrim = binding->Instance();
};

TEST_F(ScrimTest, AHideTakesAShowAlongButAShowTakesThePlaceOfAHide) {
    std::string heard;
    // The scrim is hidden from the start, yet the callback must still run, or a caller waiting for
    // it would never go on.
    scrim.Hide([&] { heard += "hidden already, "; });
    scrim.Show([&] { heard += "show, "; });
    Step(2);
    // Comes two frames after the show began. Both callbacks are heard, that of the show first.
    scrim.Hide([&] { heard += "hide, "; });
    Step(20);
    EXPECT_FALSE(scrim.Host()->IsActiveSelf());

    scrim.Show();
    scrim.Hide([&] { heard += "never"; });
    // Replaces the hide before it has run, so the callback of the hide is dropped for good and the
    // scrim ends up visible.
    scrim.Show("Debug", 3, [&] { heard += "again"; });
    Step(20);
    EXPECT_EQ(heard, "hidden already, show, hide, again");
    EXPECT_NEAR(scrim.Color().a, 0.6f, 0.01f);
    EXPECT_EQ(scrim.Canvas().SortingLayerName(), "Debug");
    // A call without arguments goes back to the default layer instead of keeping Debug from the
    // call before.
    scrim.Show();
    EXPECT_EQ(scrim.Canvas().SortingLayerName(), "Popup_Tutorials");
}

TEST_F(ScrimTest, HolesFollowTheirLeadersAndPressButtons) {
    scrim.Show();
    scrim.AddCutout(image);
    // A second cutout for the same leader gives one hole, not two, and one removal is meant to
    // undo both calls.
    const Image *hole = scrim.AddCutout(image);
    Step();
    EXPECT_EQ(Holes(), 1);
    EXPECT_NEAR(hole->GetRectTransform()->Width(), 101, 0.1f);
    scrim.RemoveCutout(image);

    int clicks = 0;
    button->Clicked.Add([&] { ++clicks; });
    // The cast selects the overload for a plain Object, which has to find out for itself what kind
    // of target it was given.
    scrim.AddCutout(static_cast<Object *>(button), {});
    image->GetTransform()->SetPosition({500, 500, 0});
    Step();
    PointerEvent pointer;
    // The first point is where the button has moved to, the second where it was. One click in
    // total means that the hole moved along and left none behind.
    for (const Vector2 point : {Vector2(500, 500), Vector2(60, 50)})
        EventSystem::Send(TouchedAt(point), &IPointerClickHandler::OnPointerClick, pointer);
    EXPECT_EQ(clicks, 1);

    // A bare Transform is not a target the scrim can cut out, so it is reported and adds no hole.
    scrim.AddCutout(static_cast<Object *>(SceneObject::New("Plain")->GetTransform()), {});
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Transform not supported, this")));
    // The hole must go with its leader although nobody calls RemoveCutout.
    Destroy(button->Host());
    Step(2);
    EXPECT_EQ(Holes(), 0);
}

TEST_F(ScrimTest, TheSecondOverlayCutsOutImages) {
    // The component sits on the button's own object, and the image there is what gets cut out.
    const auto target = Add<TutorialComponentV2>(*image->Host(), {{"bindAllCutoutImagesFromChildren", true}});
    Add<TutorialOverlayV2>(*SceneObject::New("Overlay"), {{"cutoutScrimBinding", ToValue(binding.Get())}});
    ShowTutorialOverlayV2 show;
    show.cutouts = {target};
    bool isShown = false;
    show.onComplete = [&] { isShown = true; };
    Services::Event()->Dispatch(show);
    Step(20);
    EXPECT_TRUE(isShown);
    EXPECT_EQ(Holes(), 1);
    // One event has to take away the holes and hide the scrim, without a direct call to either.
    Services::Event()->Dispatch<ResetTutorialComponents>();
    Step(20);
    EXPECT_EQ(Holes(), 0);
    EXPECT_FALSE(scrim.Host()->IsActiveSelf());
}

TEST_F(ScrimTest, ThePaintedOverlayOpensItsHolesAfterTheStep) {
    const auto circle =
        Add<TutorialComponent>(*image->Host(), {{"rectTransform", ToValue(image->GetTransform())}, {"type", "Circle"}});
    // Created after the button under the same canvas, so it lies above it and gets the touches
    // first.
    SceneObject &shade = *SceneObject::New("Shade", canvas->GetTransform());
    const auto picture = shade.AddComponent<RawImage>();
    picture->GetRectTransform()->Stretch();
    Add<TutorialOverlay>(shade, {{"canvas", ToValue(shade.AddComponent<Canvas>())},
                                 {"backgroundImage", ToValue(picture)},
                                 {"raycaster", ToValue(shade.AddComponent<TutorialGraphicRaycaster>())}});
    const auto events = Services::Event();
    events->Dispatch<ShowTutorialOverlay>();
    Step(2);
    // Hide and show follow each other without a frame between them, and the later show has to win.
    events->Dispatch<HideTutorialOverlay>();
    events->Dispatch<ShowTutorialOverlay>();
    UpdateTutorialOverlayCutouts update;
    update.NewCutouts = {circle};
    events->Dispatch(update);
    Step(2);

    // A circle needs a square box, so the 100 x 60 button gets the longer side both ways around
    // its middle (60, 50): from 10 to 110 and from 0 to 100.
    EXPECT_EQ(circle->GetBoundingBox(), Rect(10, 0, 100, 100));
    const auto &pixels = static_cast<Texture2D &>(*picture->Texture()).Pixels();
    // The circle has a radius of 50 around (60, 50). The first two points lie exactly 50 away and
    // are clear, (60, 101) is 51 away and dark, and (12, 2) is dark because it lies in a corner of
    // the box, about 68 away.
    for (const auto &[x, y, alpha] : {std::tuple(60, 100, 0), {110, 50, 0}, {60, 101, 220}, {12, 2, 220}})
        EXPECT_EQ(pixels[size_t(y * 1080 + x)].a, alpha) << x << ", " << y;
    // The hole can be seen already, but touches stay blocked until the step is finished.
    EXPECT_EQ(TouchedAt({60, 50}), &shade);
    events->Dispatch<FinishedTutorialStep>();
    EXPECT_EQ(TouchedAt({60, 50}), image->Host());
    // Inside the button but about 57 from the middle of the circle, so the shade still takes the
    // touch.
    EXPECT_EQ(TouchedAt({11, 21}), &shade);
    // With true the hole closes while the shade stays and blocks. The reset without an argument
    // further down removes the shade as well, and then even the button's corner can be touched.
    events->Dispatch(ResetTutorialComponents(true));
    EXPECT_EQ(TouchedAt({60, 50}), &shade);
    events->Dispatch<ResetTutorialComponents>();
    Step();
    EXPECT_EQ(TouchedAt({11, 21}), image->Host());
}

TEST_F(ScrimTest, ThingsOfTheWorldAreFittedAndFramed) {
    const auto square = SceneObject::New("Square")->AddComponent<SpriteRenderer>();
    square->SetSprite(ContentLoader::Current().Load<Sprite>("pictures/ui/white").Get());
    // The square keeps its proportions, so the shorter side of the 100 x 60 leader decides: 60 x
    // 60 around the same middle.
    Add<MeshRectTransformConstraint>(*SceneObject::New("Fit"), {{"follower", ToValue(square->GetTransform())},
                                                                {"leader", ToValue(image->GetTransform())}});
    Step();
    EXPECT_EQ(square->Bounds().Size().XY(), Vector2(60, 60));
    EXPECT_EQ(square->Bounds().center.XY(), Vector2(60, 50));

    Camera &camera = *SceneObject::New("Camera")->AddComponent<Camera>();
    UIExtensions::Constrain(camera, square->Bounds());
    const Rect seen = UIExtensions::GetScreenRect(square->Bounds(), camera);
    EXPECT_NEAR(seen.width, 1080, 0.1f);
    // The square fills the width of 1080 and is therefore 1080 high, which leaves (1920 - 1080) /
    // 2 = 420 beneath it.
    EXPECT_NEAR(seen.y, 420, 0.1f);

    // Holes over things in the world have to be placed through a camera, so it is set before the
    // cutout is added.
    SetField(&scrim.MeshConstraint(), "cameraComponent", ToValue(&camera));
    scrim.Show();
    scrim.Canvas().SetWorldCamera(&camera);
    scrim.AddCutout(square);
    Step(2);
    const auto corners = scrim.MeshConstraint().GetPairFromLeader(square->GetTransform())->follower->WorldCorners();
    // The hole covers the square itself: 60 - 30 = 30 on the left and 50 + 30 = 80 at the top.
    EXPECT_NEAR(corners[0].x, 30, 0.1f);
    EXPECT_NEAR(corners[2].y, 80, 0.1f);
}

}

}
