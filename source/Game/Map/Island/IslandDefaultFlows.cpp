#include "Game/Map/Island/IslandDefault.h"

#include "Game/Events/HudEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Objects/IslandDot.h"
#include "Game/Map/Objects/IslandLandingPad.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/CubicBezierPath.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// How many seconds after the airship the view arrives at the next level.
static constexpr float glideLag = 0.3f;
// How far to the left the airship begins when it comes from the main map to the rainbow run.
static constexpr float approachDistance = 6;

static void PlayIslandSound(const Ref<SoundDefinition> &sound) {
    if (sound)
        Services::Sound()->PlaySound(sound.Get(), 0.5f);
}

void IslandDefault::OnPreWinLevel(MatchGame::LevelPreWinEvent &event) {
    // After the last level, there is no next one to fly to.
    isLevelingUp = event.isLevelingUp && event.levelNumber < LevelProgression().MaxLevel();
    isUnlockingIsland = event.isUnlockingIsland;
}

// --- To the next level ---

Routine IslandDefault::EnterFlow() {
    const int32_t completedLevel = LevelProgression().UnlockedLevel() - 1;
    // Progress flies from the completed level's button to the Island Pass's badge. If nothing flies, as after the last
    // level of an island, the badge shows it at once.
    if (!isLevelingUp || !FindButton(completedLevel))
        Services::Event()->Dispatch<SkipAirShipFlow>();
    if (isLevelingUp) {
        levelUp = StartRoutine(LevelUp(completedLevel));
        co_await levelUp;
        co_await Yielders::YieldNull();
    }
    wantAirshipFlow = isLevelingUp = isUnlockingIsland = false;
    co_await Yielders::YieldNull();
}

Routine IslandDefault::LevelUp(int32_t completedLevel) {
    const Ref<LevelButton> unlocking = FindButton(completedLevel + 1);
    if (!unlocking)
        co_return;
    if (LevelButton *completed = FindButton(completedLevel))
        co_await completed->CompleteLevel();
    PlayProgressionEffects();
    co_await FlyTo(unlocking);
    co_await unlocking->UnlockButton();
    isLevelingUp = false;
    co_await Yielders::YieldNull();
}

// Whoever wants to play doesn't wait for the airship, which is at the next level at once, nor for the badges' notices.
void IslandDefault::SkipLevelUp() {
    if (levelUp.IsOver())
        return;
    levelUp.Stop();
    CancelRefocus();
    wantAirshipFlow = isLevelingUp = false;
    StartRoutine(AddUserDataToIslandObjects());
    ServiceRef<Greeting>()->Hasten();
}

// The way from the button before this one, or from the landing pad, over the dots between them.
IslandDefault::Path IslandDefault::RouteTo(LevelButton &button) const {
    Path route;
    if (LevelButton *before = FindButton(button.LevelNum() - 1))
        route.emplace_back(before);
    else if (landingPad->IsSelfActive())
        route.emplace_back(landingPad);
    for (const Ref<IslandDot> &dot : dotList) {
        if (dot->ButtonID() == button.LevelNum())
            route.emplace_back(dot);
    }
    route.emplace_back(&button);
    return route;
}

Routine IslandDefault::FlyTo(Ref<LevelButton> button) {
    const Path route = RouteTo(*button);
    const Vector3 mooring = MooringAt(*button);
    CancelRefocus();
    if (!FramesAll())
        refocusRoutine = StartRoutine(GlideTo(mooring, airshipFlightTime + glideLag));
    if (route.size() > 1) {
        const Vector2 offset = (mooring - button->Position()).XY();
        co_await TweenObjectOnPath(airShip, route, false, TimeSpan::FromSeconds(airshipFlightTime), offset);
    }
}

Routine IslandDefault::GlideTo(Vector3 position, float seconds) {
    const Vector3 start = islandTargetPosition;
    for (float elapsed = 0; elapsed < seconds;) {
        co_await Yielders::YieldNull();
        elapsed += FrameTime::UnscaledDelta();
        islandTargetPosition = Math::Lerp(start, position, Math::SmoothStep(0, 1, elapsed / seconds));
        RepositionIsland(true, false, 1);
    }
}

// --- To the next island ---

Routine IslandDefault::UnlockFlow() {
    if (!std::exchange(isUnlockingIsland, false))
        co_return;
    const TimeSpan zoomTime = TimeSpan::FromSeconds(islandUnlockZoomOutTime);
    const Routine zoomOut = StartRoutine(IslandZoomToPosition(islandCenterPosition, islandScaleZoomedOut, zoomTime));
    co_await Yielders::WaitForSeconds(islandUnlockCloudDelayTime);
    co_await ClearClouds();

    // These calls don't depend on the island's own routines: the HUD must come back even if a popup has switched the
    // world off.
    Services::Async()->AfterDelay(islandCanvasShowDelay, Delegate(this, &IslandDefault::FadeInUnlockIslandCanvas));
    Services::Async()->AfterDelay(islandCanvasUnlockFxDelay, Delegate(this, &IslandDefault::PlayIslandCanvasUnlockFx));
    // The first zoom may still run, since speeding up the game doesn't shorten it. It would disturb the next one.
    zoomOut.Stop();
    if (FramesAll()) {
        const TimeSpan framingTime = TimeSpan::FromSeconds(islandUnlockFramedZoomOutTime);
        co_await IslandZoomToPosition(Vector3::Zero, CalculateFramedIslandScale(), framingTime);
    } else {
        co_await ZoomToObject(airShip, zoomTime);
    }
}

Routine IslandDefault::ClearClouds() {
    PlayIslandSound(episodeCompleteSoundDefinition);
    if (!stageUnlockAnimation || stageUnlockAnims.size() < CloudClipCount)
        co_return;
    const CloudClip parting = isMapVertical ? PartingVertical : Parting;
    PlayClouds(parting);
    while (stageUnlockAnimation->IsPlaying(stageUnlockAnims[parting]))
        co_await Yielders::YieldNull();
    PlayClouds(Cleared);
    co_await Yielders::YieldNull();
}

void IslandDefault::FadeInUnlockIslandCanvas() {
    IslandCanvasShowEvent event;
    event.Fade = true;
    Services::Event()->Dispatch(event);
}

void IslandDefault::PlayIslandCanvasUnlockFx() {
    IslandHudUnlockEvent event;
    event.PlayState = IslandHudUnlockEvent::IslandCanvasState::TransInBottomHud;
    Services::Event()->Dispatch(event);
}

// --- Moving the view and the airship ---

Routine IslandDefault::IslandPanToAirship(float seconds) {
    return IslandZoomToPosition(airShip->Position(), islandScale, TimeSpan::FromSeconds(seconds));
}

Routine IslandDefault::IslandPanToAirshipSpeed(float speed) {
    return IslandZoomToPosition(airShip->Position(), islandScale, speed);
}

Routine IslandDefault::ZoomToObject(Ref<IslandObject> object, TimeSpan duration) {
    co_await IslandZoomToPosition(object->Position(), initialIslandScale(), duration);
}

Routine IslandDefault::LandAirshipOnObject(Ref<IslandObject> target) {
    const Vector3 scale = Vector3::One * ObjectScale(islandData->levelButtonsScaleX);
    airShip->Reset();
    airShip->GetTransform()->SetLocalScale(scale);
    if (const ServiceRef<IRainbowRunManager> rainbowRun; rainbowRun && rainbowRun->TransitionToRainbowRun())
        airShip->GetTransform()->SetLocalPosition(target->Position() - Vector3::Right * approachDistance);
    airShip->SetActive(true);
    co_await airShip->LandAirship(target);

    airShip->Reset();
    airShip->SetIslandObjectData(0, target->Position(), scale, 0);
    airShip->SetActive(true);
    co_await Yielders::YieldNull();
}

Routine IslandDefault::TweenObjectOnPath(Ref<IslandObject> movingObject, Path path, bool followObject, TimeSpan time,
                                         Vector2 offset) {
    if (path.size() < 2) {
        Console::Log("There are too few objects in this Airship's path. Airship will not move.");
        co_return;
    }
    std::vector<Vector3> knots;
    for (const Ref<IslandObject> &object : path)
        knots.push_back(object->Position());
    const CubicBezierPath curve(knots, CubicBezierPath::Type::Open);
    TypedBlockadeToken<BlockadeType> inputBlockade(this, BlockadeType::Input);
    Services::Blockade()->Add(inputBlockade);

    const TimeSpan start = Clock::Current().Monotonic();
    for (size_t passed = 0;;) {
        const TimeSpan elapsed = Clock::Current().Monotonic() - start;
        const float progress = elapsed < time ? float(elapsed.TotalSeconds() / time.TotalSeconds()) : 1;
        const float knot = progress * float(curve.SegmentCount());
        const Vector2 point = curve.GetPoint(knot).XY() + offset;
        movingObject->GetTransform()->SetLocalPosition({point.x, point.y, movingObject->Position().z});
        // In a long frame, several dots are passed.
        for (; passed < path.size() && float(passed) <= knot; ++passed) {
            auto *dot = dynamic_cast<IslandDot *>(path[passed].Get());
            if (dot)
                dot->ChangeState(IslandDot::IslandDotState::On);
            if (dot && passed + 2 == path.size())
                PlayIslandSound(airshipSoundDefinition);
        }
        if (progress == 1)
            co_return;
        if (followObject)
            co_await IslandZoomToPosition(movingObject->Position(), maxIslandScale(), elapsed);
        // Waits for the next frame, unless the zoom has already taken a frame.
        if (!followObject || elapsed <= TimeSpan())
            co_await Yielders::YieldNull();
    }
}

}
