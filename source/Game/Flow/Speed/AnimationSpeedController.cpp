/*
 * Turns the player's chosen speed into the game's time scale. The choice is read from the settings
 * each time, replaced by the configuration's override if there is one, limited, and handed to
 * FrameTime. Nothing is cached here, so ReApply is enough after any change to the user's state.
 * Other code that alters the time scale for a while gets the value to return to from
 * PlayersTimeScale or ReApply.
 */
#include "Game/Flow/Speed/AnimationSpeedController.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Player/Sessions/GameSettings.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

// NaN counts as the lowest speed.
static float WithinSpeedLimits(float speed) {
    using Limits = AnimationSpeedController;
    return speed > Limits::minSpeed ? std::min(speed, Limits::maxSpeed) : Limits::minSpeed;
}

// Keeps references to the settings and the configuration, so both have to outlive this object.
AnimationSpeedController::AnimationSpeedController()
    : gameSettings(*Norvex::ServiceRef<User>()->GetComponent<GameSettings>()),
      config(*Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()) {
    Norvex::Services::Event()->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this,
                                                                                   &AnimationSpeedController::ReApply);
    ReApply();
}

std::vector<float> AnimationSpeedController::SpeedOptions() const {
    return config.animationSpeed ? config.animationSpeed->options : std::vector<float>();
}

// Passes on the configured value without applying the limits.
float AnimationSpeedController::DefaultSpeed() const {
    return config.animationSpeed ? config.animationSpeed->defaultValue : 0;
}

float AnimationSpeedController::CurrentSpeed() const {
    // A player who has never chosen has 0 here, which the limits turn into 1.
    return WithinSpeedLimits(gameSettings.Get<float>(SelectedAnimationSpeed, 0));
}

void AnimationSpeedController::SetCurrentSpeed(float speed) {
    // Stored before ReApply, which reads the choice back from the settings.
    gameSettings.Set(SelectedAnimationSpeed, WithinSpeedLimits(speed));
    Norvex::ServiceRef<User>()->ApplyChanges();
    ReApply();
}

float AnimationSpeedController::OverrideOption(float option) const {
    if (config.animationSpeed) {
        for (const auto &[configSpeed, actualSpeed] : config.animationSpeed->optionsOverrideList) {
            // Compares exactly, so an entry only works if it has the very value of the option. The
            // first match wins.
            if (configSpeed == option)
                return actualSpeed;
        }
    }
    return option;
}

// Limits the result once more, as an override may lie outside the range: a choice of 3 that is
// mapped to 8 gives 5.
float AnimationSpeedController::TimeScaleOf(float speed) const { return WithinSpeedLimits(OverrideOption(speed)); }

// Works without a controller too: the speed is then the normal 1.
float AnimationSpeedController::PlayersTimeScale() {
    const auto *const speed = Norvex::Services::Container().ResolveOpt<AnimationSpeedController>();
    return speed ? speed->CurrentTimeScale() : 1;
}

void AnimationSpeedController::Apply(float speed) const { FrameTime::SetScale(TimeScaleOf(speed)); }

void AnimationSpeedController::Describe(TypeDescription<AnimationSpeedController> type) { type.Constructor<>(); }
DESCRIBED_TYPE(AnimationSpeedController, "Tarrowby.AnimationSpeedController")

}
