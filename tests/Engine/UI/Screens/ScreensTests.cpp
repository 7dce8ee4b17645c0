/*
 * Drives the screen layer through its services and checks sibling order, active flags and stack
 * contents. A root view is first loaded by type and later swapped in, and further views are pushed
 * above it, with one shared overlay moving between them. The overlay can also carry a snapshot,
 * which lets the views and the world beneath be switched off. Work that is spread over frames
 * needs explicit steps, so the place of a step between two checks is part of what is tested. The
 * remaining tests cover popups, effects, sizing in the world, orientation and the lookup
 * registries.
 */
#include "Engine/ScreensFixture.h"

#include "Engine/UI/Binding/BindableComponents.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Engine/UI/Screens/CanvasViews.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Engine/UI/Screens/UIManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

namespace {

// Holds the latest state rather than a count, so a test can tell whether the view above it has
// bound or unbound its children.
struct BindCounter : BindableCanvasComponent {
    void Bind() override { isBound = true; }
    void Unbind() override { isBound = false; }
    bool isBound = false;
};

// Sets up two root templates and a manager that can load them as types 1 and 2. Type 3 is left
// undefined, so the tests use it for the failing paths.
class UIManagerTest : public ScreensTest {
protected:
    UIManagerTest() {
        Write("map", R"({"type": "Template", "object": {"components": {"CanvasView": {}}}})");
        Write("level", R"({"type": "Template", "object": {"components": {"CanvasView": {}}}})");
        services.BindInstance(Load<CanvasViewFactory>("views", R"({"type": "CanvasViewFactory",
            "definitions": ["#map", "#level"],
            "#map": {"type": "CanvasDefinition", "id": 1, "template": "map"},
            "#level": {"type": "CanvasDefinition", "id": 2, "template": "level"}})"));
        services.Bind<IUserInterfaceService, UIManager>();
        // Lets a test tell a stack that went back to its root from one that merely lost its top
        // view.
        Services::Event()->AddEventHandler<CanvasViewStackCleared>([this] { ++timesCleared; });
    }

    static std::shared_ptr<CanvasViewConfig> ConfigOf(int32_t type, bool useOverlay) {
        auto config = std::make_shared<CanvasViewConfig>();
        config->type = type;
        config->useOverlay = useOverlay;
        return config;
    }
    // Returns null both when the callback does not run within the two frames and when it is handed
    // null, so a null result covers a type that is loaded already as well as an unknown one.
    CanvasView *LoadRoot(int32_t type) {
        CanvasView *loaded = nullptr;
        ui->LoadRootCanvasView(ConfigOf(type, false), [&](CanvasView *view) { loaded = view; });
        Step(2);
        return loaded;
    }
    // Builds the view by hand instead of through the factory, hence a type of 100 that no
    // definition has. The config is set before the push, so the manager finds the overlay and
    // snapshot flags in place.
    CanvasView &Push(std::string_view name, bool useOverlay = true, bool useSnapshot = false) {
        const auto view = SceneObject::New<RectTransform>(name, screens)->AddComponent<CanvasView>();
        const auto config = ConfigOf(100, useOverlay);
        config->useSnapshotBackground = useSnapshot;
        view->SetViewConfig(config);
        ui->PushCanvasView(*view);
        return *view;
    }

    // Constructed before the constructor body binds UIManager, so it depends on the service being
    // looked up at use and not at construction.
    ServiceRef<IUserInterfaceService> ui;
    int timesCleared = 0;
};

}

TEST_F(UIManagerTest, ShowsOneRootViewAtATime) {
    std::vector<CanvasView *> maps;
    // The second request arrives while the first is still loading. It must join that load instead
    // of making a second instance, and both callbacks must run.
    for (int i = 0; i < 2; ++i)
        ui->LoadRootCanvasView(ConfigOf(1, false), [&](CanvasView *view) { maps.push_back(view); });
    // The frames stepped in here also finish the two pending requests for type 1, so maps is
    // filled when its front is read below.
    CanvasView *level = LoadRoot(2);
    CanvasView *map = maps.front();
    ASSERT_TRUE(map && level);
    EXPECT_THAT(maps, ElementsAre(map, map)) << "both wait for the same one";
    EXPECT_THAT(Order(), ElementsAre("Overlay", "map(Clone)", "level(Clone)"));
    EXPECT_FALSE(map->Host()->IsActiveSelf()) << "loaded for later";
    EXPECT_EQ(LoadRoot(1), nullptr) << "loaded already";
    EXPECT_EQ(LoadRoot(3), nullptr) << "unknown";
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Attempted to load CanvasView 3 but it returned null")));

    // The map is still inactive at this point, so the part can become bound only through the swap
    // that follows.
    const auto part = SceneObject::New("Part", map->GetTransform())->AddComponent<BindCounter>();
    ui->SwapRootCanvasView(1);
    EXPECT_TRUE(map->IsShowing() && part->isBound);
    EXPECT_EQ(ui->CurrentRootCanvasView(), map);

    CanvasView &popup = Push("Popup");
    // Swapping the root takes down the whole stack and not just the old root: the popup goes too,
    // and the level is the one entry left.
    ui->SwapRootCanvasView(2);
    EXPECT_FALSE(map->IsShowing() || map->Host()->IsActiveSelf() || part->isBound || popup.IsShowing());
    EXPECT_THAT(ui->CurrentViewStack(), ElementsAre(level));

    // A swap to a type that was not loaded still removes the current root, so the result is no
    // root at all plus a logged error, not the old view.
    ui->SwapRootCanvasView(3);
    EXPECT_EQ(ui->CurrentRootCanvasView(), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("not loaded yet")));
}

TEST_F(UIManagerTest, ARootViewInTheWorldIsNotStretched) {
    // Replaces the fixture's template after the factory was bound. The scale of 2 expected below
    // comes from this version, so the template is read when the view is loaded.
    Write("level", R"({"type": "Template", "object": {"position": [3, 4, 5], "scale": [2, 2, 2],
        "components": {"Canvas": {"mode": "World"}, "CanvasView": {}}}})");
    // Keeps the view's own World canvas from being nested in the canvas of its parent.
    DestroyImmediate(screens->GetComponent<Canvas>());
    const Transform &view = *LoadRoot(2)->GetTransform();
    // Of the position (3, 4, 5) only x and y are reset; the depth of 5 and the scale are kept. A
    // view stretched over the screen would lose them.
    EXPECT_EQ(view.Position(), Vector3(0, 0, 5));
    EXPECT_EQ(view.LocalScale(), Vector3(2, 2, 2));
}

// The overlay has to sit directly beneath the highest view whose config asks for it, so its
// sibling index changes with pushes and hides.
TEST_F(UIManagerTest, KeepsTheOverlayBehindTheTopmostViewThatWantsIt) {
    CanvasView *root = LoadRoot(1);
    ui->SwapRootCanvasView(1);
    EXPECT_FALSE(overlay->IsActive());

    CanvasView &first = Push("First");
    CanvasView &second = Push("Second");
    EXPECT_THAT(Order(), ElementsAre("map(Clone)", "First", "Overlay", "Second"));
    // A view without the overlay leaves it where it was, beneath Second, although Plain is now on
    // top.
    CanvasView &plain = Push("Plain", false);
    EXPECT_THAT(Order(), ElementsAre("map(Clone)", "First", "Overlay", "Second", "Plain"));

    plain.Hide();
    second.Hide();
    EXPECT_EQ(ui->CurrentView(), &first);
    // With Plain and Second gone, First is the topmost view that wants the overlay, so the overlay
    // moves down to the place just beneath it.
    EXPECT_EQ(first.GetTransform()->SiblingIndex(), overlay->GetTransform()->SiblingIndex() + 1);
    EXPECT_TRUE(Services::Blockade()->IsBlocked(BlockadeType::Popups));
    EXPECT_EQ(timesCleared, 0);

    // A countdown of 1 makes the overlay ignore one attempt to hide it. It stays active after
    // First has gone, while the stack is already back to its root and the cleared event has been
    // sent.
    overlay->SetHideAttemptsCountdown(1);
    first.Hide();
    StepSeconds(1);
    EXPECT_TRUE(overlay->IsActive()) << "held once";
    EXPECT_EQ(timesCleared, 1);
    EXPECT_THAT(ui->CurrentViewStack(), ElementsAre(root));

    // Third starts a fade and Fourth restarts it 0.25 s later. After another 0.4 s, 0.65 s have
    // passed since the first hide but just 0.4 s since the second, and the overlay is still there.
    // With 0.2 s more, 0.6 s after the second hide, it is gone.
    Push("Third").Hide();
    StepSeconds(0.25);
    Push("Fourth").Hide();
    StepSeconds(0.4);
    EXPECT_TRUE(overlay->IsActive()) << "the second one began its fade anew";
    StepSeconds(0.2);
    Step();
    EXPECT_FALSE(overlay->IsActive());
    // The blockade on popups lasts as long as the overlay does and is not lifted when the stack
    // empties, so nothing that waits for it starts during the fade.
    EXPECT_FALSE(Services::Blockade()->IsBlocked(BlockadeType::Popups));
}

TEST_F(UIManagerTest, APictureOfTheScreenTakesThePlaceOfWhatLiesBelow) {
    CanvasView *root = LoadRoot(1);
    SceneObject *world = SceneObject::New("World");
    // The world object is handed over with the root, which lets the manager switch it off together
    // with the views.
    ui->SwapRootCanvasView(1, world);
    CanvasView &below = Push("Below");
    CanvasView &full = Push("Full", true, true);
    // The picture must show what lies below, so the new view stays hidden until the picture
    // exists; otherwise it would appear in its own background.
    EXPECT_FALSE(full.IsShowing()) << "before the picture is taken";
    Step();
    EXPECT_TRUE(full.IsShowing());
    EXPECT_FALSE(root->IsShowing() || below.IsShowing() || world->IsActiveSelf());
    // Views covered by the picture are hidden but keep their places on the stack, which is how
    // they can be brought back.
    EXPECT_THAT(ui->CurrentViewStack(), ElementsAre(root, &below, &full));

    full.Hide();
    EXPECT_TRUE(below.IsShowing());
    // Sent by hand, so the root must be visible from the moment the hide of Below begins, not from
    // its end.
    Services::Event()->Dispatch(CanvasViewHideBegin(&below));
    EXPECT_TRUE(root->IsShowing());
}

TEST_F(UIManagerTest, TheWorldIsNeverOffWithoutItsPicture) {
    CanvasView *root = LoadRoot(1);
    SceneObject *world = SceneObject::New("World");
    ui->SwapRootCanvasView(1, world);
    // Two ways for a picture to end while its view stays open: another view that wants the overlay
    // is pushed on top, or the resolution changes and the picture no longer fits.
    const std::vector<Action> ends{[this] { Push("Reward"); },
                                   [] { Services::Event()->Dispatch<ScreenResolutionChangeEvent>(); }};
    // Nothing is closed between the rounds, so the second Full is pushed over the first one and
    // Reward, and the picture has to work from a deeper stack too.
    for (const Action &end : ends) {
        CanvasView &full = Push("Full", true, true);
        Step();
        EXPECT_TRUE(overlay->ShowsPicture());
        EXPECT_FALSE(world->IsActiveSelf());
        end();
        EXPECT_FALSE(overlay->ShowsPicture());
        // Dropping the picture and switching the world back on must happen together and at once;
        // there is no step in between, since a frame with neither would show an empty background.
        EXPECT_TRUE(world->IsActiveSelf() && root->IsShowing() && full.IsShowing());
    }
}

TEST_F(UIManagerTest, TheCameraOfTheScreensStaysOnAndTheWorldComesBackWithoutThePicture) {
    LoadRoot(1);
    SceneObject *world = SceneObject::New("World");
    SceneObject *level = SceneObject::New("Level", world->GetTransform());
    SceneObject *board = SceneObject::New("Board", level->GetTransform());
    // The camera lies two levels down, next to Board. Switching off World or Level as a whole
    // would take the camera along, so the world has to be hidden around the camera's ancestors.
    Camera *camera = SceneObject::New("Camera", level->GetTransform())->AddComponent<Camera>();
    services.Bind<ICameraService, CameraService>();
    ServiceRef<ICameraService>()->RegisterCamera(*camera, true);
    ui->SwapRootCanvasView(1, world);
    CanvasView &below = Push("Below");
    Push("Full", true, true);
    Step();
    EXPECT_TRUE(camera->IsActiveAndEnabled());
    EXPECT_FALSE(board->IsActiveInHierarchy());

    // When a covered view closes, the world is shown again in place of its snapshot.
    below.Hide();
    EXPECT_TRUE(board->IsActiveInHierarchy());
}

TEST_F(UIManagerTest, AViewThatGoesBeforeItsPictureIsTakenLeavesNothingBehind) {
    CanvasView *root = LoadRoot(1);
    ui->SwapRootCanvasView(1);
    // Being switched off and being destroyed are different paths out of the stack, and neither
    // goes through Hide.
    const std::vector<void (*)(SceneObject *)> ends{[](SceneObject *view) { view->SetActive(false); },
                                                    [](SceneObject *view) { DestroyImmediate(view); }};
    for (const auto &end : ends) {
        // No frame passes between the push and the end, so the picture is still outstanding when
        // its view disappears.
        end(Push("Full", true, true).Host());
        Step();
        // Longer than the overlay's fade, so an overlay that is still active afterwards was left
        // behind and is not just fading.
        StepSeconds(1);
        Step();
        EXPECT_THAT(ui->CurrentViewStack(), ElementsAre(root));
        EXPECT_FALSE(overlay->IsActive());
    }
}

TEST_F(UIManagerTest, PartsThatAreOffOnHiddenScreensComeWithTheirScreen) {
    const auto view = SceneObject::New<RectTransform>("Screen", screens)->AddComponent<CanvasView>();
    SceneObject *part = SceneObject::New("Part", view->GetTransform());
    const auto behaviour = part->AddComponent<BindCounter>();
    // Turns its object off as soon as it is added, because the view is not showing yet.
    part->AddComponent<DisableSelfOnHide>();
    EXPECT_FALSE(part->IsActiveSelf());
    view->SetViewConfig(ConfigOf(100, true));
    ui->PushCanvasView(*view);
    Step(2);
    // Binding has to reach a part that was inactive when its screen was shown, so being active
    // alone is not enough.
    EXPECT_TRUE(part->IsActiveSelf() && behaviour->isBound);
    // Called directly, without Hide, to show that the end of the hide is what switches the part
    // off again.
    view->OnHideComplete();
    EXPECT_FALSE(part->IsActiveSelf());
}

TEST_F(ScreensTest, APopupTakesInputWithoutAnAnimatorToo) {
    SceneObject *object = SceneObject::New<RectTransform>("Notice", screens);
    const auto raycaster = object->AddComponent<GraphicRaycaster>();
    const auto popup = object->AddComponent<AbstractPopup>();
    // Adding the popup leaves the raycaster beside it disabled, so an undisplayed popup takes no
    // touches. Display must enable it even though no animator is there to report the end of an
    // opening animation.
    EXPECT_FALSE(raycaster->IsEnabled());
    EXPECT_TRUE(popup->Setup(std::make_shared<PopupConfig>()));
    popup->Display();
    EXPECT_TRUE(raycaster->IsEnabled());
}

TEST_F(UIManagerTest, PlaysAnEffectOnce) {
    // The clip does not start by itself, so it is PlayCanvasEffect that has to play it.
    Write("cheer", R"({"type": "Template", "object": {
        "components": {"CanvasEffect": {}, "ClipPlayer": {"clip": "cheer#clip", "playsAutomatically": false}}},
        "#clip": {"type": "AnimationClip", "length": 0.5}})");
    services.BindInstance(
        Load<CanvasEffectFactory>("effects", R"({"type": "CanvasEffectFactory", "definitions": ["#cheer"],
        "#cheer": {"type": "CanvasDefinition", "id": 7, "template": "cheer"}})"));
    int timesOver = 0;
    ui->PlayCanvasEffect(7, [&] { ++timesOver; });
    // After 20 frames the clip of 0.5 s is still running and after 40 it is over, which holds for
    // frames between 1/80 and 1/40 of a second. The effect's object exists just for that time.
    Step(20);
    EXPECT_EQ(timesOver, 0);
    EXPECT_THAT(Order(), ElementsAre("Overlay", "cheer(Clone)"));
    Step(20);
    EXPECT_EQ(timesOver, 1);
    EXPECT_THAT(Order(), ElementsAre("Overlay"));
}

// The expected sizes are for a camera with an orthographic size of 1 / 0.0015.
TEST_F(ScreensTest, AScreenInTheWorldFillsTheMainCamera) {
    services.Bind<ICameraService, CameraService>();
    const auto camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->SetOrthographic(true);
    camera->SetOrthographicSize(1 / 0.0015f);
    ServiceRef<ICameraService>()->RegisterCamera(*camera, true);
    const auto canvas = SceneObject::New("World")->AddComponent<Canvas>();
    canvas->SetMode(CanvasMode::World);
    const auto view = canvas->AddComponent<WorldSpaceCanvasView>();

    // In each row the height times the scale comes to about 1334, the height the camera sees:
    // 797.87 x 1.6719 and 1666.67 x 0.8004 both do. The width follows from the screen's
    // proportions, as in 1334 x 1080 / 1920 = 750.375.
    static constexpr struct {
        Vector2Int screen;
        Vector2 size;
        float scale;
    } cases[] = {
        {{1080, 1920}, {750.375f, 1334}, 1},
        {{1920, 1080}, {1418.44f, 797.87f}, 1.6719f},
        {{1080, 2400}, {750, 1666.67f}, 0.8004f},
    };
    for (const auto &[screen, size, scale] : cases) {
        Screen::SetSize(screen);
        // Called by hand after each change of size, so the rows do not depend on a frame or an
        // event.
        view->SizeForWorldSpaceCanvas();
        EXPECT_NEAR(canvas->GetRectTransform()->Size().x, size.x, 0.01f);
        EXPECT_NEAR(canvas->GetRectTransform()->Size().y, size.y, 0.01f);
        EXPECT_NEAR(canvas->GetTransform()->LocalScale().x, scale, 0.0001f);
    }
}

TEST_F(ScreensTest, AnAutoRotatingViewShowsTheChildForTheOrientation) {
    services.Bind<ICameraService, CameraService>();
    services.Bind<IScreenManager, ScreenManager>();
    const ServiceRef<IScreenManager> screen;
    screen->ForceScreenOrientation(ScreenOrientation::Portrait);
    Write("level", R"({"type": "Template", "object": {
        "components": {"AutoRotatableCanvasView": {"portraitCanvasView": "Upright", "landscapeCanvasView": "Wide"}},
        "children": [{"name": "Upright", "components": {"CanvasView": {}}}, {"name": "Wide", "components": {"CanvasView": {}}}]
    }})");
    const auto view = Instantiate(ContentLoader::Current().Load<AutoRotatableCanvasView>("level"), screens);
    const auto upright = view->GetTransform()->Find("Upright")->GetComponent<CanvasView>();
    const auto wide = view->GetTransform()->Find("Wide")->GetComponent<CanvasView>();

    // The turn comes before the view is shown. It must not show a child by itself, yet ShowView
    // must then pick the landscape one.
    screen->ForceScreenOrientation(ScreenOrientation::LandscapeRight);
    EXPECT_FALSE(wide->IsShowing()) << "nothing is shown yet";
    view->ShowView();
    EXPECT_TRUE(wide->IsShowing() && !upright->IsShowing());
    screen->ForceScreenOrientation(ScreenOrientation::Portrait);
    EXPECT_TRUE(!wide->IsShowing() && upright->IsShowing());
    // Both portrait orientations share one child, so this change leaves the upright view showing.
    view->ChangeOrientation(ScreenOrientation::PortraitUpsideDown);
    EXPECT_TRUE(upright->IsShowing());
    view->HideView();
    EXPECT_FALSE(upright->IsShowing());
}

TEST_F(StageTest, PartsOfTheScreenAreFoundByOrientationAndKey) {
    UIComponentRegistry registry;
    Transform &upright = *SceneObject::New("Upright")->GetTransform();
    Transform &always = *SceneObject::New("Always")->GetTransform();
    // Registered as upside down but found below while the screen is upright: the two portrait
    // orientations count as the same.
    registry.Register(upright, ScreenOrientation::PortraitUpsideDown, 1);
    // AutoRotation stands for whichever orientation is asked for, which is why key 2 is found in
    // landscape while key 1 is not.
    registry.Register(always, ScreenOrientation::AutoRotation, 2);
    EXPECT_EQ(registry.Get(1), &upright) << "the screen is upright";
    EXPECT_EQ(registry.Get(ScreenOrientation::LandscapeLeft, 1), nullptr);
    EXPECT_EQ(registry.Get(ScreenOrientation::LandscapeLeft, 2), &always);
    EXPECT_EQ(registry.Get<Canvas>(2), nullptr) << "another class";
    // Key 1 is already taken in portrait by the upside-down entry, and a second owner is refused
    // instead of replacing the first.
    EXPECT_THROW(registry.Register(always, ScreenOrientation::Portrait, 1), ArgumentError);

    TransformService transforms;
    transforms.Register("board-container-portrait", upright);
    EXPECT_THROW(transforms.Register("board-container-portrait", always), ArgumentError);
    // Unregistering needs the transform that holds the name. With another one the call does
    // nothing, so a late caller cannot remove its successor's entry.
    transforms.Unregister("board-container-portrait", always);
    EXPECT_EQ(transforms.Get("board-container-portrait"), &upright);
    EXPECT_EQ(transforms.Get(6), nullptr);
}

}
