#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// What the player may take into a level.
class PreLevelPopupConfig : public Norvex::AbstractConfigRoot {
public:
    // In the order in which they are offered.
    std::vector<std::string> PreGameBoosterNames{"BombBreakerBooster", "PlusFiveMovesBooster", "RainbowCakeBooster"};
    // Whether the boosters' buttons appear with an animation.
    bool PlayShowAnimation = false;
    int32_t MaxBoosterUsesPerAttempt = 3;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PreLevelPopupConfig> type);

private:
    void ReadBoosterNames(const Value &names);
};

}
