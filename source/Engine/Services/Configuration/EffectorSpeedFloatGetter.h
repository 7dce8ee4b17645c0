#pragma once

#include "Engine/Utilities/DataId.h"

namespace Norvex {

// Gives designers access to the configured speed of an effect.
class EffectorSpeedFloatGetter : public DataId {
public:
    enum class EffectorSpeedType : int32_t {
        NONE,
        LINE_BREAKER,
        BOMB_BREAKER,
        X_BREAKER,
        RAINBOW_BREAKER,
        CROSS_BREAKER,
        EIGHT_BREAKER,
        BIG_CROSS_BREAKER,
        X_BOMB_BREAKER,
        BIG_BOMB_BREAKER,
        SEEKER_BREAKER
    };

    // Returns 1 if no speed is configured.
    float GetSpeed(EffectorSpeedType type) const;
    static void Describe(TypeDescription<EffectorSpeedFloatGetter> type);
};

}
