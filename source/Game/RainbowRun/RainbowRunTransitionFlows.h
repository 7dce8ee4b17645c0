#pragma once

#include "Game/Map/Worlds/IslandTransitionFlows.h"

#include "CommonSdk/Logging/Logger.h"

namespace Hostside {
class Animator;
class Label;
}

namespace Tarrowby {

class IslandAirship;
class PlayerIconComponent;

// A trip through the clouds between the main map and the rainbow run. It begins in the world that the player leaves.
// The other one is built while the clouds hide everything; until it is there, the play button is hidden.
//
// Each part of the trip is an animation clip, which must end with the call that is named after it: there is no
// time-out.
class CloudTripIslandTransitionFlow : public BaseIslandTransitionFlow {
public:
    static void Describe(TypeDescription<CloudTripIslandTransitionFlow> type);

protected:
    // What is logged about the loading of a world.
    struct LoadingNotes {
        std::string_view start, missing, end;
        Kelvane::CommonSdk::LogLevel missingLevel;
    };

    Routine ExecuteCustomTransition(int32_t previousWorldType, int32_t newWorldType) override;
    void OnDisabled() override;

    virtual const LoadingNotes &NotesOnDeparture() const = 0;
    virtual const LoadingNotes &NotesOnArrival() const = 0;
    // Called before each trip, to fill in the texts and pictures of the flow's screen.
    virtual void PrepareScreen() {}
    // Fly up into the clouds, and down from them.
    virtual Routine Depart() = 0;
    virtual Routine Arrive() = 0;

    // Starts an animation, and waits for the call that sets isAnimating to false.
    Routine Animate(std::string_view trigger, bool &isAnimating) const;
    static IslandAirship *ShownAirship();

private:
    Routine LoadShownWorld(int32_t page, const LoadingNotes &notes, bool &isThere);
    void ShowWorld(int32_t worldType, bool hasPlayButton);
    void Note(Kelvane::CommonSdk::LogLevel level, std::string_view message) const;

    Ref<Animator> animator;

    bool hidesPlayButton = false;
};

// The trip to the rainbow run. Half way, in the clouds, the airship waits until the player presses a button.
class DefaultToRainbowRunIslandTransitionFlow final : public CloudTripIslandTransitionFlow {
public:
    static constexpr std::string_view DEFAULT_TO_CLOUDS = "defaultToClouds";
    static constexpr std::string_view CLOUDS_TO_RAINBOW_RUN = "cloudsToRainbowRun";
    static constexpr std::string_view RAINBOWRUN_COLOR = "DD5BDC";

    // The animation clips call the first two functions, the lift-off button the third.
    void OnAnimateDefaultWorldToCloudsComplete() { animatingDefaultToClouds = false; }
    void OnAnimateCloudsToRainbowRunComplete() { animatingCloudsToRainbowRun = false; }
    void OnLiftOffButtonClicked() { liftOffButtonClicked = true; }

    static void Describe(TypeDescription<DefaultToRainbowRunIslandTransitionFlow> type);

private:
    const LoadingNotes &NotesOnDeparture() const override;
    const LoadingNotes &NotesOnArrival() const override;
    void PrepareScreen() override;
    Routine Depart() override;
    Routine Arrive() override;
    Routine AnimateDefaultWorldToClouds();
    Routine AnimateCloudsToRainbowRun();

    Ref<PlayerIconComponent> playerIconComponent;
    Ref<Label> rainbowRunLabel;

    bool animatingDefaultToClouds = false;
    bool animatingCloudsToRainbowRun = false;
    bool liftOffButtonClicked = false;
};

class RainbowRunToDefaultIslandTransitionFlow final : public CloudTripIslandTransitionFlow {
public:
    static constexpr std::string_view RAINBOW_RUN_TO_CLOUDS = "rainbowRunToClouds";
    static constexpr std::string_view CLOUDS_TO_DEFAULT = "cloudsToDefault";

    // Called by the clips.
    void OnAnimateRainbowRunToCloudsComplete() { animatingRainbowRunToClouds = false; }
    void OnAnimateCloudsToDefaultComplete() { animatingCloudsToDefault = false; }

    static void Describe(TypeDescription<RainbowRunToDefaultIslandTransitionFlow> type);

private:
    const LoadingNotes &NotesOnDeparture() const override;
    const LoadingNotes &NotesOnArrival() const override;
    Routine Depart() override { return AnimateRainbowRunToClouds(); }
    Routine Arrive() override { return AnimateCloudsToDefault(); }
    Routine AnimateRainbowRunToClouds() { return Animate(RAINBOW_RUN_TO_CLOUDS, animatingRainbowRunToClouds); }
    Routine AnimateCloudsToDefault() { return Animate(CLOUDS_TO_DEFAULT, animatingCloudsToDefault); }

    bool animatingRainbowRunToClouds = false;
    bool animatingCloudsToDefault = false;
};

}
