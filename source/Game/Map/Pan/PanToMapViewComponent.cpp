/*
 * Takes the player on a tour to an event's target level. Play starts PlayCR, which shows a tooltip
 * if the map can't pan to the level; otherwise it pans there, lets the marker play its show
 * animation and pans back. The routines, the model, the callback and cameraMoved belong to one
 * run, and CleanupTracking clears them together. A run ends in Complete, whether PlayCR gets to
 * its end or Skip cuts the pan short.
 */
#include "Game/Map/Pan/PanToMapViewComponent.h"

#include "Game/Map/Island/IslandDefault.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Screens/UIComponentRegistry.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {

using Norvex::Services;

// The graphic's own enabled state is the switch, so there is no second flag to keep in step.
bool PassthroughTapHandler::Interactable() const { return raycastBlocker->IsEnabled(); }
void PassthroughTapHandler::SetInteractable(bool is) { raycastBlocker->SetEnabled(is); }

void PassthroughTapHandler::OnPointerUp(PointerEvent &event) {
    // The handler may be switched off between press and release, for instance when the tour ends
    // under the finger. Such a release is dropped.
    if (Interactable())
        OnTapRelease.Raise(event);
}

// --- The sequence ---

static const ILevelProgressionManager &ProgressionForPan() {
    return *Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

void PanToMapViewComponent::Setup() {
    // The detector is optional: without one, Skip returns early and the tour runs to its end.
    // CleanupTracking leaves the handlers in place, so a second Setup would meet them again.
    if (skipDetector) {
        skipDetector->SetInteractable(false);
        AddOnce(skipDetector->OnTap, {this, &PanToMapViewComponent::OnTap});
        AddOnce(skipDetector->OnTapRelease, {this, &PanToMapViewComponent::OnTapRelease});
    }
    tooltip->HideInstant();
}

Routine PanToMapViewComponent::Play(IMapPanAnimationModel &model, Action whenComplete) {
    // Both are stored before the check for disabled pans, because Complete takes the callback from
    // the field.
    savedModel = &model;
    onComplete = std::move(whenComplete);
    if (IsMapPanDisabled()) {
        Complete();
        return {};
    }
    mainRoutine = PlayCR(this, model.TargetLevelId());
    // A copy, because PlayCR can get to Complete without a single wait when there is no island,
    // and Complete clears mainRoutine.
    const Routine routine = mainRoutine;
    return Services::Async()->StartRoutine(routine);
}

// Static, and holds the component by Ref: the component or the island may be gone after a wait, so
// both are checked again before they are used.
Routine PanToMapViewComponent::PlayCR(Ref<PanToMapViewComponent> self, int32_t target) {
    const Ref<IslandDefault> island = CurrentEpisodeMap();
    if (island && self->skipDetector)
        self->skipDetector->SetInteractable(true);

    // The detector is on during the tooltip too. A tap then still reaches the play button, but
    // Skip does nothing because cameraMoved is false.
    if (island && self->SetupTooltip(*island, target)) {
        self->tooltip->Show(TAP_TO_SKIP_TOOLTIPS, true, GenericTooltip::standardAutoHideTime);
        co_await self->tooltip->YieldWhileShowing();
    } else if (const Routine there = island ? self->StartPanTo(*island, target) : Routine()) {
        co_await there;
        if (self && island)
            co_await WaitForSeconds(PlayShowAnimation(*island, self->savedModel.Get()));
        if (self && island) {
            // Replaces the outward pan in the field, so that Skip can stop the way back as well.
            const Routine back = self->panningRoutine = island->IslandPanToAirshipSpeed(PAN_SPEED);
            co_await back;
        }
    }
    if (self)
        self->Complete();
}

bool PanToMapViewComponent::SetupTooltip(const IslandDefault &island, int32_t target) {
    const ILevelProgressionManager &progression = ProgressionForPan();
    if (progression.Type() == WorldType::RAINBOW_RUN) {
        tooltip->SetupForRainbowRun(target);
        return true;
    }
    // On the shown island a tooltip is needed only while the island is being unlocked. Otherwise
    // the false result sends PlayCR on to the pan.
    if (target <= progression.GetEpisodeLevelRange(island.Id()).second) {
        if (island.IsUnlockingIsland())
            tooltip->SetupForThisIsland(target);
        return island.IsUnlockingIsland();
    }
    if (const int32_t episode = progression.GetEpisodeFromLevel(target); episode <= progression.MaxEpisode()) {
        // A target in episode 7, seen from island 4, is 3 islands ahead.
        tooltip->SetupForFutureIsland(target, episode - island.Id());
        return true;
    }
    // Levels past the last episode are named by their rainbow run number. If the map ends at level
    // 2000 and the player is at rainbow run level 15, target 2001 gives 0 + 15 = 15, and 2003
    // gives 17.
    const int32_t beyondMap = target - progression.GetEpisodeLevelRange(progression.MaxEpisode()).second - 1;
    tooltip->SetupForRainbowRun(std::max(1, beyondMap + progression.GetModel(WorldType::RAINBOW_RUN)->UnlockedLevel()));
    return true;
}

Routine PanToMapViewComponent::StartPanTo(IslandDefault &island, int32_t target) {
    const int32_t first = ProgressionForPan().GetEpisodeLevelRange(island.Id()).first;
    // The pips are counted from 0: on an island that starts at level 41, level 45 is pip 4.
    panningRoutine = island.IslandPanToLevelPipSpeed(target - first, PAN_SPEED);
    // Stays false if the island gives no routine. PlayCR then goes straight to Complete, and there
    // is no pan for Skip or Cleanup to end.
    cameraMoved = bool(panningRoutine);
    if (!cameraMoved)
        Services::GetLogger<PanToMapViewComponent>().Warn(
            "The island pan gave no routine. targetLevelId: {0}, startingLevelID: {1}", target, first);
    return panningRoutine;
}

float PanToMapViewComponent::PlayShowAnimation(const IslandDefault &island, const IMapPanAnimationModel *model) {
    auto *marker = island.FindButtonObject<PanTargetMapView>(
        [model](const PanTargetMapView &view) { return view.IsActiveForModel(model); });
    // With no marker for this model the wait is 0 seconds, and the map turns back right away.
    return marker ? marker->PlayShowAnimation() : 0;
}

// --- Skipping and completion ---

void PanToMapViewComponent::Skip() {
    if (!skipDetector || !skipDetector->Interactable() || !cameraMoved)
        return;
    // The pan is a routine of its own, so stopping the main one isn't enough. Both must stop
    // before the camera is sent back, or they would go on moving it.
    mainRoutine.Stop();
    panningRoutine.Stop();
    if (IslandDefault *island = CurrentEpisodeMap()) {
        Services::Async()->StartRoutine(island->IslandPanToAirship(0));
        // A tap on the way there comes before the marker has been revealed, so its show animation
        // starts here. Nothing waits for the returned time.
        PlayShowAnimation(*island, savedModel.Get());
    }
    Complete();
}

// During a pan, goes through Skip and so calls the callback. Otherwise the callback is dropped
// without a call.
void PanToMapViewComponent::Cleanup() {
    if (cameraMoved)
        Skip();
    else
        CleanupTracking();
}

// Cleans up before it calls back: the callback usually hides the popup, and then there must be nothing left to skip.
void PanToMapViewComponent::Complete() {
    // A copy, because CleanupTracking empties the field. A second Complete therefore finds no
    // callback to call.
    const Action callback = onComplete;
    CleanupTracking();
    if (callback)
        callback();
}

void PanToMapViewComponent::CleanupTracking() {
    onComplete = {};
    mainRoutine = panningRoutine = {};
    savedModel = nullptr;
    cameraMoved = false;
    if (skipDetector)
        skipDetector->SetInteractable(false);
}

// --- Taps ---

static ButtonStateController *MapPlayButton() {
    return Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get<ButtonStateController>(
        UIComponentRegistryKey::PlayButton);
}

static bool IsOver(const Component &button, const PointerEvent &pointer) {
    const auto *rect = button.GetComponent<RectTransform>();
    return rect && rect->ContainsScreenPoint(pointer.position, Camera::Main());
}

// The detector lies over the play button and takes its events, so they are passed on by hand:
// enter and press here, exit and release in OnTapRelease.
void PanToMapViewComponent::OnTap(PointerEvent &pointer) {
    if (ButtonStateController *button = MapPlayButton(); button && IsOver(*button, pointer)) {
        button->OnPointerEnter(pointer);
        button->OnPointerDown(pointer);
    }
}

void PanToMapViewComponent::OnTapRelease(PointerEvent &pointer) {
    if (ButtonStateController *button = MapPlayButton()) {
        button->OnPointerExit(pointer);
        // Counts as a click only if the finger is still over the button, as with an ordinary
        // button.
        if (auto *clicked = button->GetComponent<Button>(); clicked && IsOver(*button, pointer)) {
            button->OnPointerUp(pointer);
            if (clicked->IsInteractable())
                clicked->Click();
        }
    }
    // Comes last, for a release anywhere on the screen. If the click has already ended the tour,
    // cameraMoved is false and this does nothing.
    Skip();
}

// --- Descriptions ---

void PassthroughTapHandler::Describe(TypeDescription<PassthroughTapHandler> type) {
    type.Base<Component>().Fields<&PassthroughTapHandler::raycastBlocker>();
}
void PanToMapViewComponent::Describe(TypeDescription<PanToMapViewComponent> type) {
    type.Base<Component>().Fields<&PanToMapViewComponent::tooltip, &PanToMapViewComponent::skipDetector>();
}

DESCRIBED_TYPE(PassthroughTapHandler, "Tarrowby.PassthroughTapHandler")
DESCRIBED_TYPE(PanToMapViewComponent, "Tarrowby.PanToMapViewComponent")

}
