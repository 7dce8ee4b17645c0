#include "Game/Configuration/PreLevelPopupConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

void PreLevelPopupConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    PlayShowAnimation = false;
    MaxBoosterUsesPerAttempt = 3;
    reader.Read("playShowAnimation", PlayShowAnimation).Read("maxBoosterUsesPerAttempt", MaxBoosterUsesPerAttempt);
    PreGameBoosterNames.clear();
    if (const Value *names = reader.Find("preGameBoosters"); names && names->IsList())
        for (const Value &name : names->AsList())
            PreGameBoosterNames.push_back(Convert<std::string>(name));
    if (PreGameBoosterNames.empty())
        PreGameBoosterNames = {"BombBreakerBooster", "PlusFiveMovesBooster", "RainbowCakeBooster"};
}

void PreLevelPopupConfig::Describe(TypeDescription<PreLevelPopupConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"preLevelPopup"});
}
DESCRIBED_TYPE(PreLevelPopupConfig, "Tarrowby.PreLevelPopupConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<PreLevelPopupConfig>, "Tarrowby.PreLevelPopupConfigHandler")

}
