#pragma once

namespace Tarrowby {

// Knows how fast the player wants the game to run. Where nothing is bound, that is 1.
class IAnimationSpeedController {
public:
    virtual ~IAnimationSpeedController() = default;
    virtual float CurrentTimeScale() const = 0;
};

}
