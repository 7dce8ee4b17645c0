/*
 * Tests how the screen's size and orientation, and the main camera, are announced, and how
 * interface pieces react to them. The fixture turns three kinds of event into short texts in one
 * log, so tests can check which events came and in which order. Turn changes the screen size and
 * steps frames, since the change is noticed while frames run. The last two tests write a template
 * to a temporary folder, load it and compare its objects before and after a turn.
 */
#include "Engine/EngineFixture.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/OrientationComponents.h"
#include "Engine/UI/Layout/ScreenFitters.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Format.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Also the size that the tests expect before the first Turn.
constexpr Vector2Int upright{1080, 1920};
constexpr Vector2Int wide{1920, 1080};

// Tests take the log between actions, so that each expectation covers just what happened since the
// last one.
class ScreenTest : public EngineTest {
protected:
    // The handlers are added before a test resolves the screen manager, because the manager
    // announces its first orientation right then.
    ScreenTest() {
        services.Bind<ICameraService, CameraService>();
        services.Bind<IScreenManager, ScreenManager>();
        const auto events = Services::Event();
        // Both landscape orientations are logged as "wide", so a change between them can't be told
        // from the text.
        events->AddEventHandler<ScreenOrientationChangeEvent>([this](const ScreenOrientationChangeEvent &event) {
            log.push_back(event.NewScreenOrientation == ScreenOrientation::Portrait ? "upright" : "wide");
        });
        events->AddEventHandler<ScreenResolutionChangeEvent>([this](const ScreenResolutionChangeEvent &event) {
            log.push_back(Format("{0} x {1}", event.newScreenWidth, event.newScreenHeight));
        });
        events->AddEventHandler<MainCameraChangedEvent>(
            [this](const MainCameraChangedEvent &event) { log.push_back("sees " + event.NewMainCamera->Name()); });
    }

    // The camera isn't registered with the service. Its object belongs to the scene, so the
    // reference is valid until that object is destroyed.
    static Camera &MakeCamera(std::string_view name) { return *SceneObject::New(name)->AddComponent<Camera>(); }
    // Several frames pass, so the events have been sent and handled when this returns.
    void Turn(const Vector2Int &size) {
        Screen::SetSize(size);
        Step(3);
    }
    // Empties the log as it returns it, so calling this also discards entries that a test doesn't
    // care about.
    std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

    std::vector<std::string> log;
};

}

// An orientation set by the program counts until the device itself turns; events come when
// portrait and landscape change places.
TEST_F(ScreenTest, AForcedOrientationHoldsUntilTheDeviceTurns) {
    IScreenManager &screen = *services.Resolve<IScreenManager>();
    EXPECT_THAT(TakeLog(), ElementsAre("upright"));
    Step(2);
    EXPECT_THAT(TakeLog(), IsEmpty());

    // Two calls give one entry, because the second goes from one landscape orientation to the
    // other.
    screen.ForceScreenOrientation(ScreenOrientation::LandscapeRight);
    screen.ForceScreenOrientation(ScreenOrientation::LandscapeLeft);
    Step(2);
    EXPECT_THAT(TakeLog(), ElementsAre("wide")) << "the device stays upright";
    EXPECT_TRUE(screen.IsLandscape());
    // The screen now agrees with what was forced, so there is nothing to announce. The turn back
    // then ends the forced orientation.
    Turn(wide);
    EXPECT_THAT(TakeLog(), IsEmpty());
    Turn(upright);
    EXPECT_THAT(TakeLog(), ElementsAre("upright"));

    // Still portrait, so it stays silent. The call below passes true and is announced although the
    // orientation is the same.
    screen.ForceScreenOrientation(ScreenOrientation::PortraitUpsideDown);
    EXPECT_THAT(TakeLog(), IsEmpty());
    screen.ForceScreenOrientation(ScreenOrientation::Portrait, true);
    EXPECT_THAT(TakeLog(), ElementsAre("upright"));

    // The override is static and would outlast this test, so it is taken back by the call without
    // arguments.
    ScreenManager::OverrideScreenDim(1920, 1080);
    EXPECT_EQ(screen.GetDeviceScreenOrientation(), ScreenOrientation::LandscapeLeft);
    ScreenManager::OverrideScreenDim();
    EXPECT_EQ(ScreenManager::Width(), 1080);
}

// Follows two cameras through registration, a change of the main camera and destruction, and
// checks the events after each step.
TEST_F(ScreenTest, TheMainCameraIsAnnouncedAndSoIsWhatItShows) {
    services.Resolve<IScreenManager>();
    ICameraService &cameras = *services.Resolve<ICameraService>();
    Camera &first = MakeCamera("first");
    Camera &second = MakeCamera("second");
    // Drops the orientation that was announced while the services were resolved.
    TakeLog();
    cameras.RegisterCamera(first, true);
    EXPECT_THAT(TakeLog(), ElementsAre("sees first", "1080 x 1920"));
    Step();
    EXPECT_THAT(TakeLog(), ElementsAre("sees first")) << "its size is new";

    // Both calls are refused with an error: the second camera isn't registered, and the first
    // can't be unregistered while it is the main one. Taking the errors confirms that there were
    // two.
    cameras.SetRegisteredCameraAsMain(second);
    cameras.UnregisterCamera(first);
    EXPECT_EQ(TakeErrors().size(), 2);
    EXPECT_EQ(ICameraService::Main(), &first);

    cameras.RegisterCamera(second, false);
    // A repeated registration is ignored as a whole, including its wish to become the main camera.
    cameras.RegisterCamera(second, true);
    EXPECT_EQ(ICameraService::Main(), &first) << "it was registered already";
    // Once another camera is the main one, the first can be unregistered. The screen size is the
    // same for both, so no resolution is logged.
    cameras.SetRegisteredCameraAsMain(second.InstanceId());
    cameras.UnregisterCamera(first);
    EXPECT_EQ(cameras.GetCamera(first.InstanceId()), nullptr);
    EXPECT_THAT(TakeLog(), ElementsAre("sees second"));

    // A new size of the main camera is announced with the same event as a new main camera.
    cameras.SetMainCameraSize(7);
    EXPECT_THAT(TakeLog(), ElementsAre("sees second"));
    Turn(wide);
    EXPECT_THAT(TakeLog(), ElementsAre("1920 x 1080", "wide"));
    // Main is cleared without a call to UnregisterCamera, so nobody is handed a destroyed camera.
    DestroyImmediate(second.Host());
    EXPECT_EQ(ICameraService::Main(), nullptr);
}

// Puts the components that react to a turn on one canvas and checks them upright, square and wide.
TEST_F(ScreenTest, PiecesOfTheInterfaceFollowTheScreen) {
    services.Resolve<IScreenManager>();
    services.Resolve<ICameraService>()->RegisterCamera(MakeCamera("camera"), true);
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "PiecesOfTheInterface";
    std::filesystem::create_directories(folder);
    // Must be set before the template is loaded by its name "Hud".
    ContentLoader::SetFolder(folder);
    std::ofstream(folder / "Hud.json") << R"({"type": "Template", "object": {
        "components": {
            "Canvas": {},
            "OrientationDetector": {"onOrientationChanged": [
                {"target": ".", "call": "Reposition"}, {"target": ".", "call": "Apply"}]},
            "OrientationPositioner": {"positionComponents": [{
                "rectTransform": "Moves", "portraitPosition": [0, -50], "landscapePosition": [70, 0],
                "overrideRefPoint": true,
                "anchorMinPortrait": [0, 1], "anchorMaxPortrait": [1, 1], "anchorPivotPortrait": [0.5, 0.5],
                "anchorMinLandscape": [0, 0.5], "anchorMaxLandscape": [0, 0.5], "anchorPivotLandscape": [0, 0.5],
                "stretchesXPortrait": true, "portraitOffsets": {"left": 10, "right": 30}}]},
            "OrientationRotator": {"orientations": [{"target": "Arrow", "landscapeRotation": [0, 0, 90]}]},
            "ScreenOrientationChanger": {"portraitSceneObjects": ["Moves"], "landscapeSceneObjects": ["Arrow"]},
            "CanvasScaler": {},
            "CanvasScalerByAspectRatio": {"canvasScaler": ".",
                "geqThreshold": {"referenceResolution": [1920, 1080], "matchMode": "Expand"}}},
        "children": [{"name": "Moves", "components": {"Image": {}}}, {"name": "Arrow"},
            {"name": "Safe", "components": {"Image": {}, "SafeAreaAnchor": {"rootTransform": "."}}}]}})";
    // The margin takes 192 of 1920, a tenth of the height at the top, so the safe area ends at
    // 0.9.
    Screen::SetUnsafeMargins({0, 0, 0, 192});
    // The instance no longer needs the file, so the folder can be removed right after.
    SceneObject &hud = *Instantiate(ContentLoader::Current().Load<Template>("Hud")->Root());
    std::filesystem::remove_all(folder);
    // The cast requires an object with a RectTransform. "Arrow" is declared without components and
    // is therefore fetched as a plain Transform below.
    const auto rectOf = [&](const char *name) { return static_cast<RectTransform *>(hud.GetTransform()->Find(name)); };
    const RectTransform &moves = *rectOf("Moves");
    const RectTransform &safe = *rectOf("Safe");

    Step(3);
    // Stretched across the canvas, less the offsets of 10 on the left and 30 on the right.
    EXPECT_EQ(moves.Width(), 1080 - 40);
    EXPECT_EQ(moves.AnchoredPosition(), Vector2(0, -50));
    EXPECT_TRUE(moves.Host()->IsActiveSelf());
    EXPECT_EQ(safe.AnchorMax(), Vector2(1, 0.9f));

    // With equal sides the earlier orientation is kept, so the portrait position still holds.
    Turn({1000, 1000});
    EXPECT_EQ(moves.AnchoredPosition(), Vector2(0, -50)) << "a square screen is no turn";
    Turn(wide);
    // The landscape values are applied even though the same turn hides the object.
    EXPECT_EQ(moves.AnchorMax(), Vector2(0, 0.5f));
    EXPECT_EQ(moves.AnchoredPosition(), Vector2(70, 0));
    EXPECT_FALSE(moves.Host()->IsActiveSelf());
    const Transform &arrow = *hud.GetTransform()->Find("Arrow");
    EXPECT_TRUE(arrow.Host()->IsActiveSelf());
    // Compared with a tolerance, because the angle has been through a rotation and back.
    EXPECT_NEAR(arrow.LocalEulerAngles().z, 90, 0.001f);
    EXPECT_EQ(hud.GetComponent<CanvasScaler>()->ReferenceResolution(), Vector2(1920, 1080));
}

// Landscape values replace single properties for a while; the template's own values have to return
// afterwards.
TEST_F(ScreenTest, ValuesForLandscapeHoldAtOnceAndAreTakenBack) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "ValuesForLandscape";
    std::filesystem::create_directories(folder);
    ContentLoader::SetFolder(folder);
    std::ofstream(folder / "Card.json") << R"({"type": "Template", "object": {
        "sizeDelta": [900, 500], "children": [{"name": "Picture"}],
        "components": {
            "RectTransform": {},
            "InLandscape": {"values": {"sizeDelta.x": 1400, "Picture:active": false}}}}})";
    // The screen is wide before the card exists, so no turn happens that could apply the values
    // later.
    Turn(wide);
    SceneObject &card = *Instantiate(ContentLoader::Current().Load<Template>("Card")->Root());
    const SceneObject &picture = *card.GetTransform()->Find("Picture")->Host();
    // Checked without a step. Just x is replaced, so the height stays 500.
    EXPECT_EQ(RequireRect(card).SizeDelta(), Vector2(1400, 500));
    EXPECT_FALSE(picture.IsActiveSelf());

    // A popup in a pool is inactive while the screen turns.
    card.SetActive(false);
    Turn(upright);
    card.SetActive(true);
    // The card missed the turn while it was inactive, so activating it has to bring back 900 and
    // the picture, again without a step.
    EXPECT_EQ(RequireRect(card).SizeDelta(), Vector2(900, 500));
    EXPECT_TRUE(picture.IsActiveSelf());
}
