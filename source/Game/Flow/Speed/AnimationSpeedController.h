#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

class GameSettings;
class WendalSmallFeatureConfig;

// How fast the player wants the game to run. The choice is kept in the player's settings; the configuration may map it
// to another time scale.
class AnimationSpeedController final : public Target {
public:
    static constexpr std::string_view SelectedAnimationSpeed = "selectedAnimationSpeed";
    static constexpr float minSpeed = 1;
    static constexpr float maxSpeed = 5;

    // Applies the stored choice, also that of a player who signs in later.
    AnimationSpeedController();
    static void Describe(TypeDescription<AnimationSpeedController> type);

    // The speeds to choose from. Until the player has chosen, the lowest possible speed applies, not DefaultSpeed.
    std::vector<float> SpeedOptions() const;
    float DefaultSpeed() const;

    // The player's choice.
    float CurrentSpeed() const;
    void SetCurrentSpeed(float speed);
    // The time scale for the player's choice.
    float ActualSpeed() const { return TimeScaleOf(CurrentSpeed()); }
    float CurrentTimeScale() const { return ActualSpeed(); }
    float OverrideOption(float option) const;

    void Apply(float speed) const;
    void ReApply() const { Apply(CurrentSpeed()); }
    // The game's time scale, apart from what a long turn or a celebration adds.
    static float PlayersTimeScale();

private:
    float TimeScaleOf(float speed) const;

    const GameSettings &gameSettings;
    const WendalSmallFeatureConfig &config;
};

}
