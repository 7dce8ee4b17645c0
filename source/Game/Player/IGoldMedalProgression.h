#pragma once

#include <cstdint>

namespace Tarrowby {

enum class GoldMedalStateEnum : int32_t { NotAttempted, Attempted, Failed, Success };

// A world of levels in which winning at the first attempt earns a medal.
class IGoldMedalProgression {
public:
    virtual ~IGoldMedalProgression() = default;
    virtual GoldMedalStateEnum GetCurrentGoldMedalState() const = 0;
    virtual bool IsGoldMedalActive() const = 0;
    virtual bool ShowGoldMedalCelebration() const = 0;
};

}
