/*
 * Takes the player from one world to another in two halves, with clouds between them.
 * ExecuteCustomTransition is the common frame: it shows the old world once more, waits for Depart,
 * builds and loads the new world, announces it and waits for Arrive. The derived flows add the
 * animations, the log notes and the preparation of the screen. The levels, the built world and the
 * play button must change in step, so the order of the calls matters.
 */
#include "Game/RainbowRun/RainbowRunTransitionFlows.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerIconComponent.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void CloudTripIslandTransitionFlow::Note(LogLevel level, std::string_view message) const {
    const Type &type = Type::OfObject(*this);
    Services::GetLogger(type).Log(level, "{0} {1}", type.Name(), message);
}

Routine CloudTripIslandTransitionFlow::ExecuteCustomTransition(int32_t previousWorldType, int32_t newWorldType) {
    Note(LogLevel::Info, Format("Loading from {0} to new island {1}", previousWorldType, newWorldType));
    Tarrowby::IslandManager &worlds = IslandManager();
    ILevelProgressionManager &progression = *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    // Goes back to the old world's levels to show that world once more, because the player has already been put into
    // the new one.
    progression.SwitchModel(previousWorldType, true, false);
    // Comes after the switch, so that the levels and the world that is built belong together.
    worlds.DestroyPreviousAndBuildNewWorldType(previousWorldType);
    PrepareScreen();
    bool isThere = false;
    // The model has just been switched back, so this is the unlocked episode of the old world.
    co_await LoadShownWorld(progression.UnlockedEpisode(), NotesOnDeparture(), isThere);
    if (!isThere) {
        // The old world can't be shown, so the trip is dropped. The player must get the new
        // world's levels back, or he would stay on the old ones.
        progression.SwitchModel(newWorldType, true, false);
        co_return;
    }
    ShowWorld(previousWorldType, false);
    IslandTransitionInProgressEvent inProgress;
    inProgress.PreviousWorldType = previousWorldType;
    inProgress.NewWorldType = newWorldType;
    Services::Event()->Dispatch(inProgress);
    animator->Rebind();
    co_await Depart();

    // From here on the old world is gone. The levels are switched first, as the pagination below
    // goes to the unlocked episode, which must be that of the new world.
    progression.SwitchModel(newWorldType, true, false);
    worlds.DestroyPreviousAndBuildNewWorldType(newWorldType);
    if (IslandPagination *pagination = IslandPagination::Find())
        pagination->UpdateCurrentToUnlockedEpisode();
    co_await PreWarmPopups();
    co_await LoadShownWorld(worlds.CurrentEpisodeId(), NotesOnArrival(), isThere);
    // The play button is still hidden at this point, and OnDisabled gives it back.
    if (!isThere)
        co_return;
    ShowWorld(newWorldType, true);
    WorldTypeChanged changed;
    changed.Type = newWorldType;
    // Sent only once the new world is loaded and on screen, because listeners such as
    // RainbowRunTrackerView start their own show on it. The arrival is animated afterwards.
    Services::Event()->Dispatch(changed);
    LoadWorld loaded;
    loaded.Id = worlds.CurrentIsland()->Id();
    Services::Event()->Dispatch(loaded);
    co_await Arrive();
}

Routine CloudTripIslandTransitionFlow::LoadShownWorld(int32_t page, const LoadingNotes &notes, bool &isThere) {
    Note(LogLevel::Info, notes.start);
    const Ref<AbstractWorld> world = IslandManager().CurrentIsland();
    // The result goes out through a reference, so the caller's variable must live until the
    // routine has ended. The caller awaits it at once and keeps the variable in its own routine.
    isThere = bool(world);
    if (!isThere) {
        Note(notes.missingLevel, notes.missing);
        co_return;
    }
    co_await world->Load(page);
    Note(LogLevel::Info, notes.end);
}

void CloudTripIslandTransitionFlow::ShowWorld(int32_t worldType, bool hasPlayButton) {
    IslandManager().SwapAndRefreshRootCanvasView(worldType);
    ToggleMapHudPlayButton(hasPlayButton);
    // Remembers that the button is hidden, for the case that the flow is disabled before the
    // second half shows it again.
    hidesPlayButton = !hasPlayButton;
}

// Gives the play button back, even if the trip has failed.
void CloudTripIslandTransitionFlow::OnDisabled() {
    BaseIslandTransitionFlow::OnDisabled();
    // The exchange makes sure that the button is given back once at most. The service is checked
    // because the flow may be disabled when the user interface no longer exists.
    if (std::exchange(hidesPlayButton, false) && ServiceRef<IUserInterfaceService>())
        ToggleMapHudPlayButton(true);
}

Routine CloudTripIslandTransitionFlow::Animate(std::string_view trigger, bool &isAnimating) const {
    // Set before the trigger, so that an end reported right away isn't overwritten. The loop
    // doesn't clear the flag itself: it waits, frame by frame, until the flag is cleared from
    // outside.
    isAnimating = true;
    animator->SetTrigger(trigger);
    while (isAnimating)
        co_await Yielders::YieldNull();
}

IslandAirship *CloudTripIslandTransitionFlow::ShownAirship() {
    const auto *island = dynamic_cast<const IslandDefault *>(IslandManager().CurrentIsland());
    // Null if the current island is of another type, and the callers then play their animation
    // without an airship.
    return island ? island->Airship() : nullptr;
}

// --- To the rainbow run ---

const CloudTripIslandTransitionFlow::LoadingNotes &DefaultToRainbowRunIslandTransitionFlow::NotesOnDeparture() const {
    // Static, because the caller gets a reference that it uses after this method has returned.
    static constexpr LoadingNotes notes{.start = "Start Load WorldType.DEFAULT",
                                        .missing = "tried doing a load on WorldType.DEFAULT, but its null!",
                                        .end = "End Load WorldType.DEFAULT",
                                        .missingLevel = LogLevel::Info};
    return notes;
}

const CloudTripIslandTransitionFlow::LoadingNotes &DefaultToRainbowRunIslandTransitionFlow::NotesOnArrival() const {
    // A missing world is an error here but only a piece of information on departure: there the
    // trip is dropped before anything is shown, while here the old world has already been
    // replaced.
    static constexpr LoadingNotes notes{.start = "Start Load WorldType.RAINBOW_RUN",
                                        .missing = "tried doing a load on WorldType.RAINBOW_RUN, but its null!",
                                        .end = "End Load WorldType.RAINBOW_RUN",
                                        .missingLevel = LogLevel::Error};
    return notes;
}

void DefaultToRainbowRunIslandTransitionFlow::PrepareScreen() {
    playerIconComponent->SetupWithLocalPlayer();
    rainbowRunLabel->SetText(Services::Translation()->Translate("rainbowrun_intro2", RAINBOWRUN_COLOR));
}

Routine DefaultToRainbowRunIslandTransitionFlow::Depart() {
    // Reset before the animation, so that a click from an earlier trip doesn't count, but one made
    // during the animation does.
    liftOffButtonClicked = false;
    co_await AnimateDefaultWorldToClouds();
    // The rainbow run is built only after Depart has ended, so the old world stays until the
    // player clicks.
    while (!liftOffButtonClicked)
        co_await Yielders::YieldNull();
}

Routine DefaultToRainbowRunIslandTransitionFlow::Arrive() { return AnimateCloudsToRainbowRun(); }

Routine DefaultToRainbowRunIslandTransitionFlow::AnimateDefaultWorldToClouds() {
    // This method is no coroutine itself. The airship sets off as soon as it is called, and the
    // caller awaits only the routine that Animate returns.
    if (IslandAirship *airship = ShownAirship()) {
        airship->SetActive(true);
        airship->AirshipToRainbowRun();
    }
    return Animate(DEFAULT_TO_CLOUDS, animatingDefaultToClouds);
}

Routine DefaultToRainbowRunIslandTransitionFlow::AnimateCloudsToRainbowRun() {
    // The new world has been built by now, so this looks for the airship on its island and not on
    // the one the player has left.
    if (IslandAirship *airship = ShownAirship()) {
        airship->SetActive(true);
        airship->AirshipFromRainbowRun();
    }
    return Animate(CLOUDS_TO_RAINBOW_RUN, animatingCloudsToRainbowRun);
}

// --- Back to the main map ---

const CloudTripIslandTransitionFlow::LoadingNotes &RainbowRunToDefaultIslandTransitionFlow::NotesOnDeparture() const {
    static constexpr LoadingNotes notes{.start = "Start WorldType.RAINBOW_RUN",
                                        .missing = "Tried doing a load on WorldType.RAINBOW_RUN, but its null!",
                                        .end = "End WorldType.RAINBOW_RUN",
                                        .missingLevel = LogLevel::Info};
    return notes;
}

const CloudTripIslandTransitionFlow::LoadingNotes &RainbowRunToDefaultIslandTransitionFlow::NotesOnArrival() const {
    // The same split as on the way out: information if the old world is missing, an error if the
    // new one is.
    static constexpr LoadingNotes notes{.start = "Start load WorldType.DEFAULT",
                                        .missing = "tried doing a load on WorldType.DEFAULT, but its null!",
                                        .end = "End WorldType.DEFAULT",
                                        .missingLevel = LogLevel::Error};
    return notes;
}

void CloudTripIslandTransitionFlow::Describe(TypeDescription<CloudTripIslandTransitionFlow> type) {
    type.Base<BaseIslandTransitionFlow>().Fields<&CloudTripIslandTransitionFlow::animator>();
}
void DefaultToRainbowRunIslandTransitionFlow::Describe(TypeDescription<DefaultToRainbowRunIslandTransitionFlow> type) {
    using Self = DefaultToRainbowRunIslandTransitionFlow;
    type.Base<CloudTripIslandTransitionFlow>()
        .Fields<&Self::playerIconComponent, &Self::rainbowRunLabel>()
        .Methods<&Self::OnAnimateDefaultWorldToCloudsComplete, &Self::OnAnimateCloudsToRainbowRunComplete,
                 &Self::OnLiftOffButtonClicked>();
}
void RainbowRunToDefaultIslandTransitionFlow::Describe(TypeDescription<RainbowRunToDefaultIslandTransitionFlow> type) {
    using Self = RainbowRunToDefaultIslandTransitionFlow;
    // The way back lists handlers for its two animations only, as it has no click on a lift-off
    // button to wait for.
    type.Base<CloudTripIslandTransitionFlow>()
        .Methods<&Self::OnAnimateRainbowRunToCloudsComplete, &Self::OnAnimateCloudsToDefaultComplete>();
}
DESCRIBED_TYPE(CloudTripIslandTransitionFlow, "Tarrowby.CloudTripIslandTransitionFlow")
DESCRIBED_TYPE(DefaultToRainbowRunIslandTransitionFlow, "Tarrowby.DefaultToRainbowRunIslandTransitionFlow")
DESCRIBED_TYPE(RainbowRunToDefaultIslandTransitionFlow, "Tarrowby.RainbowRunToDefaultIslandTransitionFlow")

}
