/*
 * Checks which object on a canvas a touch or pointer reaches, and which events its handlers hear.
 * Touches go through the fixture's helpers to the event system, and the handlers write what they
 * hear into one shared list, which the tests take and compare. Other tests ask the ray casters
 * directly, without sending an event. Further cases cover taps that come too early, and handlers
 * that switch off or destroy what is calling them.
 */
#include "Hostside/Canvas/PriceTag.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/ShieldedRaycaster.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Drawing/Camera.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down which events reach which object.
class Witness : public Component, public IPointerDownHandler, public IPointerUpHandler, public IPointerClickHandler {
public:
    // Shared by all witnesses and visitors, so that it also shows the order of events between
    // different objects.
    static inline std::vector<std::string> seen;

    void OnPointerDown(PointerEvent &) override { seen.push_back("down " + Name()); }
    void OnPointerUp(PointerEvent &) override { seen.push_back("up " + Name()); }
    void OnPointerClick(PointerEvent &) override { seen.push_back("click " + Name()); }
};

class Visitor : public Component, public IPointerEnterHandler, public IPointerExitHandler, public ISelectHandler {
public:
    void OnPointerEnter(PointerEvent &) override { Witness::seen.push_back("enter " + Name()); }
    void OnPointerExit(PointerEvent &) override { Witness::seen.push_back("exit " + Name()); }
    void OnSelect() override { Witness::seen.push_back("select " + Name()); }
    void OnDeselect() override { Witness::seen.push_back("deselect " + Name()); }
};

class CanvasEventsTest : public CanvasTest {
protected:
    // The list is static and outlives a test, so whatever an earlier one left in it has to go.
    CanvasEventsTest() { Witness::seen.clear(); }

    // The area counts from the lower left corner of the parent, or of the canvas if there is none.
    // Later siblings lie on top of earlier ones, so the order of the calls matters.
    Image *AddImage(std::string name, const Rect &area, const Component *parent = nullptr) {
        auto *image = Add<Image>(area, parent);
        image->SetName(std::move(name));
        return image;
    }
    // The name of the object that a touch at this point would reach.
    std::string Under(const Vector2 &point) {
        // The hits come with the topmost first. An empty name means that nothing was hit.
        const std::vector<RaycastHit> hits = EventSystem::Current()->RaycastAll(point);
        return hits.empty() ? "" : hits.front().object->Name();
    }
    // Empties the list as well, so each check sees only what has happened since the one before.
    std::vector<std::string> TakeSeen() { return std::exchange(Witness::seen, {}); }
};

TEST_F(CanvasEventsTest, TheTopmostGraphicIsTouched) {
    const auto *back = AddImage("Back", {0, 0, 100, 100});
    auto *front = AddImage("Front", {0, 0, 50, 100});
    auto *inside = AddImage("Inside", {0, 0, 200, 10}, front);
    // Front is only 50 wide, so Back shows at x = 60. Inside is 200 wide and reaches past Front,
    // but only up to y = 10.
    EXPECT_EQ(Under({60, 50}), "Back");
    EXPECT_EQ(Under({20, 50}), "Front");
    // Children lie on top of their parents, even where they reach beyond them.
    EXPECT_EQ(Under({60, 5}), "Inside");
    EXPECT_EQ(Under({500, 500}), "");

    inside->SetRaycastTarget(false);
    EXPECT_EQ(Under({60, 5}), "Back");
    inside->SetRaycastTarget(true);
    // The mask cuts Inside off at Front's edge, x = 50.
    front->AddComponent<RectMask>();
    EXPECT_EQ(Under({60, 5}), "Back");
    // The group lets touches through Front and its children alike; (20, 5) lies on both of them.
    auto *group = front->AddComponent<CanvasGroup>();
    group->SetBlocksRaycasts(false);
    EXPECT_EQ(Under({20, 5}), "Back");
    group->SetBlocksRaycasts(true);
    // Scaled to zero, Front shrinks to the point (0, 0), its pivot. Even a touch on exactly that
    // point must miss it.
    RectOf(front)->SetLocalScale({0, 0, 0});
    EXPECT_EQ(Under({0, 0}), "Back");
    RectOf(front)->SetLocalScale(Vector3::One);

    // With a canvas of its own, the object has its own place in the sorting order, and needs a ray caster.
    auto *lifted = back->AddComponent<Canvas>();
    EXPECT_EQ(Under({60, 50}), "");
    // The ray caster makes Back touchable again, but without a sorting order of its own it stays
    // below Front.
    auto *raycaster = back->AddComponent<GraphicRaycaster>();
    EXPECT_EQ(Under({20, 50}), "Front");
    lifted->SetOverridesSorting(true);
    lifted->SetSortingOrder(1);
    EXPECT_EQ(Under({20, 50}), "Back");
    raycaster->SetEnabled(false);
    EXPECT_EQ(Under({20, 50}), "Front");
    lifted->SetEnabled(false);
    EXPECT_EQ(Under({60, 50}), "") << "nothing of it is shown";
}

TEST_F(CanvasEventsTest, GraphicsMayLieBelowOrdinaryTransforms) {
    Transform *outer = SceneObject::New("Outer", canvas->GetTransform())->GetTransform();
    Transform *inner = SceneObject::New("Inner", outer)->GetTransform();
    AddImage("Image", {0, 0, 100, 100}, SceneObject::New("Further", inner)->GetTransform());
    // The image starts at the middle of the canvas, where the plain transforms stand, and so
    // covers 500 to 600 both ways.
    EXPECT_EQ(Under({550, 550}), "Image");
    // Takes away Further, which is neither the image itself nor a child of the canvas. The canvas
    // must still notice that the image has left it.
    inner->Child(0)->SetParent(nullptr);
    EXPECT_EQ(Under({550, 550}), "");
}

TEST_F(CanvasEventsTest, TheNearestHandlerAboveHears) {
    const auto *outer = AddImage("Outer", {0, 0, 100, 100});
    outer->AddComponent<Witness>();
    const auto *inner = AddImage("Inner", {0, 0, 50, 50}, outer);
    AddImage("Icon", {0, 0, 20, 20}, inner);
    // The touch hits Icon, which has no handler, and neither has Inner, so the events climb to
    // Outer.
    Tap({10, 10});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Outer", "up Outer", "click Outer"));

    auto *witness = inner->AddComponent<Witness>();
    Tap({10, 10});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Inner", "up Inner", "click Inner"));

    // A release somewhere else is no click.
    Touch(TouchPhase::Began, {10, 10});
    // (70, 70) is outside Inner, but the release still goes to the object that was pressed, so
    // that every "down" gets its "up".
    Touch(TouchPhase::Ended, {70, 70});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Inner", "up Inner"));
    Touch(TouchPhase::Began, {10, 10});
    Touch(TouchPhase::Canceled, {10, 10});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Inner", "up Inner"));

    // A disabled handler is passed over as if it weren't there, and the search goes on to the
    // parent.
    witness->SetEnabled(false);
    Tap({10, 10});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Outer", "up Outer", "click Outer"));
    // A finger that slips a little still taps. One that wanders off doesn't, even when it has come back.
    Touch(TouchPhase::Began, {10, 10});
    // The finger slips by 40 and 20 pixels, about 45 in all, and stays on Outer.
    Touch(TouchPhase::Ended, {50, 30});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Outer", "up Outer", "click Outer"));
    Touch(TouchPhase::Began, {10, 10});
    // 80 pixels are too far, although (90, 10) still lies on Outer: the distance counts here, not
    // the object.
    Touch(TouchPhase::Moved, {90, 10});
    Touch(TouchPhase::Ended, {10, 10});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Outer", "up Outer"));
    Tap({500, 500});
    EXPECT_THAT(TakeSeen(), IsEmpty());
    EXPECT_FALSE(EventSystem::TakesTouchAt({500, 500}));
}

// A price takes only a tap from somebody who can have read it, however it has come under the finger.
TEST_F(CanvasEventsTest, NobodyBuysByMistake) {
    const Vector2 place{50, 50}, elsewhere{500, 500};
    auto *price = AddImage("Price", {0, 0, 100, 100});
    price->AddComponent<Witness>();
    price->AddComponent<PriceTag>();
    // Tells whether a whole tap ended in a click on the price. It takes the list each time, so an
    // earlier click is never counted again.
    const auto buys = [&](const Vector2 &point) {
        Tap(point);
        return std::ranges::count(TakeSeen(), "click Price") > 0;
    };
    // Counts 60 frames to the second, so 0.1 is 6 frames.
    const auto wait = [this](float seconds) { Step(int(seconds * 60)); };

    EXPECT_FALSE(buys(place)) << "at once";
    wait(0.1f);
    EXPECT_GT(RectOf(price)->LocalScale().x, 1) << "it nods";
    wait(0.8f);
    EXPECT_EQ(RectOf(price)->LocalScale(), Vector3::One);
    EXPECT_TRUE(buys(place));
    EXPECT_TRUE(buys(place)) << "again, since it has stayed in sight";

    // A window lies over it and closes, and one or two thumbs go on tapping.
    auto *window = AddImage("Window", {0, 0, 1000, 1000});
    // The first point is tapped while the window is still open. Afterwards the taps alternate,
    // beginning with the second point, so the price is hit by every tap or by every other one.
    for (const auto &[first, second] : {std::pair(place, place), {place, elsewhere}, {elsewhere, place}}) {
        // Even the longest pause is shorter than the 0.9 seconds without a tap that make the price
        // buyable below. At 0.7 the taps go on for 40 * 0.7 = 28 seconds and all of them must
        // fail, though the price has long been in sight.
        for (const float pause : {0.1f, 0.35f, 0.7f}) {
            window->Host()->SetActive(true);
            wait(1);
            buys(first);
            window->Host()->SetActive(false);
            for (int tap = 0; tap < 40; ++tap) {
                wait(pause);
                EXPECT_FALSE(buys(tap % 2 ? first : second)) << first.x << ", " << second.x << ", " << pause;
            }
            wait(0.9f);
            EXPECT_TRUE(buys(place));
        }
    }

    // Whoever comes from elsewhere needs no pause, even after a tap that came too early.
    window->Host()->SetActive(true);
    wait(1);
    buys(elsewhere);
    window->Host()->SetActive(false);
    wait(0.5f);
    EXPECT_FALSE(buys(place));
    // 0.5 + 0.4 = 0.9 seconds after the window has closed. The early tap in between must not start
    // the wait anew, unlike the steady tapping above.
    wait(0.4f);
    EXPECT_TRUE(buys(place));

    // A button that nods while it comes in is as large afterwards as it shall be.
    price->Host()->SetActive(false);
    price->Host()->SetActive(true);
    RectOf(price)->SetLocalScale(Vector3::One * 0.5f);
    // At half size the price covers only 50 by 50, so the tap has to be nearer to the corner than
    // `place`.
    EXPECT_FALSE(buys({20, 20}));
    RectOf(price)->SetLocalScale(Vector3::One);
    wait(1);
    // The nod must not bring back the 0.5 that was in force when the tap came.
    EXPECT_EQ(RectOf(price)->LocalScale(), Vector3::One);

    // Half of it is scrolled out of sight.
    auto *view = AddImage("View", {0, 0, 100, 40});
    view->AddComponent<RectMask>();
    RectOf(price)->SetParent(RectOf(view), true);
    wait(1);
    // The mask leaves the lowest 40 units of the price, so the tap is at y = 30; `place` would be
    // hidden.
    EXPECT_TRUE(buys({50, 30}));
}

// Nobody can mean a button that he hasn't seen yet, and a frame that opens a window can take long.
TEST_F(CanvasEventsTest, AShieldedCanvasTakesNoTapsInItsFirstMoment) {
    auto *window = Add<Canvas>({0, 0, 1000, 1000});
    AddImage("Play", {0, 0, 100, 100}, window)->AddComponent<Witness>();
    // A canvas inside another needs a ray caster of its own to be touched at all; this one also
    // serves as that.
    window->AddComponent<ShieldedRaycaster>();
    for (const bool isNew : {true, false}) {
        // The first round relies on the shield that is up from the start, the second raises it
        // again on a canvas that has long been open.
        if (!isNew)
            window->GetComponent<ShieldedRaycaster>()->RaiseShield();
        StepSeconds(0.33);
        Tap({50, 50});
        EXPECT_THAT(TakeSeen(), IsEmpty());
        Step(60);
        Tap({50, 50});
        EXPECT_THAT(TakeSeen(), ElementsAre("down Play", "up Play", "click Play"));
    }
}

TEST_F(CanvasEventsTest, CamerasSeeTheirCanvases) {
    auto *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->Host()->SetTag("MainCamera");
    camera->GetTransform()->SetPosition({7, 0, -10});
    camera->SetOrthographicSize(5);
    const auto *overlaid = AddImage("Overlaid", {0, 0, 100, 100});

    // The canvas fills the view, whatever the camera does.
    auto *front = SceneObject::New("Front")->AddComponent<Canvas>();
    front->AddComponent<GraphicRaycaster>();
    front->SetMode(CanvasMode::Camera);
    front->SetWorldCamera(camera);
    AddImage("Corner", {0, 0, 200, 200}, front);
    // Neither the smaller view nor the turn may move the canvas: Corner still ends at y = 200, and
    // the canvas still measures 1000 units.
    camera->SetOrthographicSize(2);
    camera->GetTransform()->SetEulerAngles({0, 90, 0});
    Step();
    EXPECT_EQ(Under({50, 50}), "Overlaid");
    EXPECT_EQ(Under({150, 199}), "Corner");
    EXPECT_EQ(Under({150, 201}), "");
    EXPECT_EQ(RectOf(front)->Size(), Vector2(1000, 1000));

    // A canvas in the world doesn't fill the view, but stands at its own place.
    camera->GetTransform()->SetEulerAngles({0, 0, 0});
    auto *sign = SceneObject::New("Sign")->AddComponent<Canvas>();
    sign->SetMode(CanvasMode::World);
    sign->SetSortingOrder(1);
    sign->AddComponent<GraphicRaycaster>();
    sign->AddComponent<Image>();
    RectOf(sign)->SetSizeDelta({100, 100});
    sign->GetTransform()->SetPosition({7, 1, 0});
    // 100 units scaled by 1 / 100 make a sign 1 unit wide.
    sign->GetTransform()->SetLocalScale(Vector3::One / 100);
    Step();
    // The view is 2 * 2 = 4 units high, so a unit takes 1000 / 4 = 250 pixels. The sign stands 1
    // unit above the camera's height, at 500 + 250 = 750.
    EXPECT_EQ(Under({500, 750}), "Sign");
    EXPECT_EQ(Under({500, 500}), "");
    overlaid->Host()->SetActive(false);
    EXPECT_EQ(Under({50, 50}), "Corner");
}

TEST_F(CanvasEventsTest, PointersEnterAndLeave) {
    const auto *outer = AddImage("Outer", {0, 0, 100, 100});
    outer->AddComponent<Visitor>();
    const auto *inner = AddImage("Inner", {50, 0, 50, 100}, outer);
    inner->AddComponent<Visitor>();
    // A posted pointer takes effect only with the next frame, hence the step before the list is
    // taken.
    const auto pointAt = [this](const Vector2 &point) {
        Input::PostPointer(point);
        Step();
        return TakeSeen();
    };
    EXPECT_THAT(pointAt({70, 50}), ElementsAre("enter Inner", "enter Outer"));
    // The pointer is still on Outer, so only Inner is left.
    EXPECT_THAT(pointAt({20, 50}), ElementsAre("exit Inner"));
    EXPECT_THAT(pointAt({200, 50}), ElementsAre("exit Outer"));
    // Puts the pointer back on both; the events this causes are taken and dropped.
    pointAt({70, 50});
    // A resting pointer notices a little later what comes and goes under it.
    inner->Host()->SetActive(false);
    StepSeconds(0.2);
    inner->Host()->SetActive(true);
    StepSeconds(0.2);
    // There is no "exit Inner", since Inner was already inactive when the pointer lost it.
    EXPECT_THAT(TakeSeen(), ElementsAre("enter Inner"));
}

TEST_F(CanvasEventsTest, OneObjectIsSelected) {
    const auto *a = AddImage("A", {0, 0, 50, 50});
    a->AddComponent<Visitor>();
    const auto *b = AddImage("B", {50, 0, 50, 50});
    b->AddComponent<Visitor>();
    EventSystem *events = EventSystem::Current();
    events->SetSelectedObject(a->Host());
    // Selecting the same object again must tell nobody.
    events->SetSelectedObject(a->Host());
    events->SetSelectedObject(b->Host());
    EXPECT_THAT(TakeSeen(), ElementsAre("select A", "deselect A", "select B"));
    // The press alone takes the selection away; no release is needed.
    Touch(TouchPhase::Began, {500, 500});
    EXPECT_THAT(TakeSeen(), ElementsAre("deselect B"));
    EXPECT_EQ(events->SelectedObject(), nullptr);
}

TEST_F(CanvasEventsTest, ADragTakesThePressAway) {
    auto *view = Add<ScrollView>({0, 0, 100, 100});
    // The content is 400 high in a view of 100, and its top is level with the view's, as -300 +
    // 400 = 100. It can therefore be dragged upwards.
    const auto *content = AddImage("Content", {0, -300, 100, 400}, view);
    view->SetContent(RectOf(content));
    auto *button = AddImage("Button", {0, 0, 100, 400}, content)->AddComponent<Button>();
    int clicks = 0;
    button->Clicked.Add([&clicks] { ++clicks; });

    // A click may move a little, since a finger never rests quite still.
    Touch(TouchPhase::Began, {50, 50});
    Touch(TouchPhase::Moved, {52, 51});
    Touch(TouchPhase::Ended, {52, 51});
    EXPECT_EQ(clicks, 1);

    Touch(TouchPhase::Began, {50, 20});
    EXPECT_EQ(button->State(), SelectionState::Pressed);
    // 60 pixels make it a drag, which goes to the view above the button. The button is still under
    // the finger, yet it must lose its press.
    Touch(TouchPhase::Moved, {50, 80});
    EXPECT_NE(button->State(), SelectionState::Pressed);
    Touch(TouchPhase::Ended, {50, 80});
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(AreaOf(content).y, -300);
}

TEST_F(CanvasEventsTest, AHandlerMaySwitchTheInputOff) {
    // Switches the input off when it is pressed; the press must not become a drag once the input is back.
    struct Closer : Component, IPointerDownHandler, IDragHandler {
        void OnPointerDown(PointerEvent &) override { EventSystem::Current()->SetEnabled(false); }
        void OnDrag(PointerEvent &) override { Witness::seen.push_back("drag"); }
    };
    EventSystem *events = EventSystem::Current();
    auto *button = AddImage("Button", {0, 0, 100, 100})->AddComponent<Button>();
    button->AddComponent<Witness>();
    // Switches the input off in the middle of the click. The witness on the same object must still
    // hear all three events.
    button->Clicked.Add([events] { events->SetEnabled(false); });
    Tap({50, 50});
    EXPECT_THAT(TakeSeen(), ElementsAre("down Button", "up Button", "click Button"));

    events->SetEnabled(true);
    AddImage("Closer", {200, 0, 100, 100})->AddComponent<Closer>();
    Touch(TouchPhase::Began, {250, 50});
    events->SetEnabled(true);
    // Moves 40 pixels but stays on Closer, so a press that was still remembered would show up as a
    // drag.
    Touch(TouchPhase::Moved, {290, 50});
    EXPECT_THAT(TakeSeen(), IsEmpty());
}

TEST_F(CanvasEventsTest, HandlersMayEndEverything) {
    auto *button = AddImage("Button", {0, 0, 100, 100})->AddComponent<Button>();
    // A reference that turns false once the canvas is destroyed. The fixture's own pointer
    // doesn't, and must not be used after the tap.
    const Ref<Canvas> ended = canvas;
    // Destroys the button too, and with it the very handler that is running.
    button->Clicked.Add([ended] { DestroyImmediate(ended->Host()); });
    Tap({50, 50});
    EXPECT_FALSE(ended);
    Tap({50, 50});
}
