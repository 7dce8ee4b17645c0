/*
 * Turns pinches, the wheel and drags into a target scale and a target position for the map, and
 * has RepositionIsland apply them. Gestures pass a gate, CanZoom or CanDrag, which is closed in a
 * level and while input is blocked. On a map that refocuses by itself, the end of a drag starts a
 * timer, and OnLateUpdate moves the view back once the delay is over. CancelRefocus stops both the
 * timer and that movement, so it comes before a new movement or drag.
 */
#include "Game/Map/Island/IslandDefault.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Map/IMapPages.h"
#include "Game/Map/Island/IslandInput.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Window/Input.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

static constexpr float zoomPerNotch = 1.1f;
// Drags move the map as if each frame lasted this long, whatever its real length.
static constexpr float usualFrameSeconds = 1.0f / 60;

void IslandDefault::PanZoomEnabled(bool enabled) {
    for (Component *part :
         std::initializer_list<Component *>{zoomListener.Get(), releaseListener.Get(), islandCollider.Get()}) {
        if (part)
            part->SetEnabled(enabled);
    }
}

// --- Zoom ---

bool IslandDefault::CanZoom() const {
    // The debug tools are optional: without that service, no menu counts as open.
    const ServiceRef<IDebugService> tools;
    return !isInLevel && !Blockade().IsBlocked(BlockadeType::Input) && !isSocialPanelOpen &&
           !(tools && tools->IsAnyMenuOpen());
}

// Whether the wheel is meant for the map. Over a popup, on another page and over a list, such as the badges, it is for
// what lies there.
static bool IsWheelForTheMap() {
    if (Services::Popup()->Showing() || IMapPages::IsOnOtherPage())
        return false;
    const EventSystem *const events = EventSystem::Current();
    const std::vector<RaycastHit> hits =
        events ? events->RaycastAll(Input::PointerPosition()) : std::vector<RaycastHit>();
    // Only the front hit decides. The walk up through its parents makes a button inside a vertical
    // list count as part of that list.
    const Transform *level = hits.empty() ? nullptr : hits.front().object->GetTransform();
    for (; level; level = level->Parent())
        if (const auto list = level->Host()->GetComponent<ScrollView>(); list && list->ScrollsVertically())
            return false;
    return true;
}

void IslandDefault::IslandZoom() {
    if (!CanZoom())
        return;
    const std::span<const Touch> fingers = Input::Touches();
    if (fingers.size() == 2) {
        const float magnitude = Math::Distance(fingers[0].position, fingers[1].position);
        // The first frame of a pinch only records the distance, as there is no earlier one to
        // compare. After that the change counts: fingers going from 200 to 230 apart add 30 *
        // zoomSpeedCoef to the scale.
        if (std::exchange(isZooming, true))
            ZoomTo(islandScale + (magnitude - previousMagnitude) * zoomSpeedCoef);
        previousMagnitude = magnitude;
    } else if (IsWheelForTheMap()) {
        // The wheel multiplies the scale, so equal turns cancel out: a delta of 1 gives the factor
        // 1.1, -1 gives 1 / 1.1, and no turn gives 1.
        ZoomTo(islandScale * std::pow(zoomPerNotch, Input::ScrollDelta().y));
    }
}

void IslandDefault::ZoomTo(float scale) {
    islandTargetScale = scale;
    RepositionIsland(true, false, 1);
}

// Ends the pinch, so that the next one measures from its own first frame. Otherwise the map would
// jump by the difference from the old distance.
void IslandDefault::IslandRelease() {
    if (Input::Touches().size() != 2)
        isZooming = false;
}

// --- Pan ---

bool IslandDefault::CanDrag() const {
    const ServiceRef<ITutorialManager> tutorials;
    return !isInLevel && !Blockade().IsBlocked(BlockadeType::Input) && !(tutorials && tutorials->IsRunning());
}

// A drag that isn't allowed leaves a pending or running refocus alone.
void IslandDefault::OnBeginDrag(PointerEvent &) {
    if (RefocusesByItself() && CanDrag())
        CancelRefocus();
}

void IslandDefault::OnDrag(PointerEvent &pointer) {
    // Drags that begin on the map's buttons come here even while zooming and panning are disabled.
    if (!panZoomEnabled || !CanDrag() || !pointer.isDragging)
        return;
    // Makes a drag independent of the resolution: with a reference height of 1000 on a screen 2000
    // pixels high, 10 pixels count as 5. Without a reference height, pixels count as they are.
    const float pixelSize = dragReferenceHeight > 0 ? dragReferenceHeight / float(ScreenManager::Height()) : 1;
    const float speed = worldCamera->OrthographicSize() * usualFrameSeconds * dragSpeedCoef / islandScale;
    const Vector2 wanted = islandTargetPosition.XY() - pointer.delta * pixelSize * speed;
    // Keeps a part of the map in the middle of the screen, so that the player can always drag it back.
    const Vector3 upperRight = CalculateMapPosition(1, 0, 0);
    islandTargetPosition.x = std::clamp(wanted.x, -upperRight.x, upperRight.x);
    islandTargetPosition.y = std::clamp(wanted.y, -upperRight.y, upperRight.y);
    RepositionIsland(true, false, 1);
}

void IslandDefault::OnEndDrag(PointerEvent &) {
    if (!RefocusesByItself())
        return;
    // Counting begins again with each drag, so the full delay passes after the last one.
    refocusTimer = 0;
    isRefocusing = true;
}

// --- Back to the airship ---

void IslandDefault::CancelRefocus() {
    isRefocusing = false;
    refocusRoutine.Stop();
}

void IslandDefault::OnLateUpdate() {
    // In a level the count stands still, and it goes on afterwards.
    if (!isRefocusing || isInLevel)
        return;
    refocusTimer += FrameTime::Delta();
    // The flag stays set here, so if only RefocusesByItself() holds the move back, it starts as
    // soon as that changes.
    if (refocusTimer < refocusDelay || !RefocusesByItself())
        return;
    // Clears the flag, so that the next frame doesn't start the move again, and stops an earlier
    // move before its handle is replaced.
    CancelRefocus();
    const TimeSpan duration = TimeSpan::FromSeconds(IslandConfig().islandAutoRefocusDuration);
    refocusRoutine =
        StartRoutine(FramesAll() ? IslandZoomToPosition(Vector3::Zero, CalculateFramedIslandScale(), duration)
                                 : ZoomToObject(airShip, duration));
}

void IslandDefault::Reframe() {
    if (isInLevel && Type() == WorldType::DEFAULT)
        return FrameIslandInLevel();
    if (FramesAll())
        return RepositionIsland(false, true, 1);
    // The position must be set first, as ZoomTo repositions the island right away.
    islandTargetPosition = airShip->Position();
    ZoomTo(initialIslandScale());
}

}
