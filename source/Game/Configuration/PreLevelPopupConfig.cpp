#include "Game/Configuration/PreLevelPopupConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

void PreLevelPopupConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    if (!reader)
        return;
    const PreLevelPopupConfig defaults;
    const Value *names = reader.Find("preGameBoosters");
    if (names && names->IsList() && !names->AsList().IsEmpty())
        ReadBoosterNames(names->AsList());
    else
        PreGameBoosterNames = defaults.PreGameBoosterNames;
    PlayShowAnimation = defaults.PlayShowAnimation;
    MaxBoosterUsesPerAttempt = defaults.MaxBoosterUsesPerAttempt;
    reader.Read("playShowAnimation", PlayShowAnimation).Read("maxBoosterUsesPerAttempt", MaxBoosterUsesPerAttempt);
}

// A list with a gap in it changes nothing.
void PreLevelPopupConfig::ReadBoosterNames(const List &names) {
    try {
        std::vector<std::string> read;
        for (const Value &name : names) {
            if (name.IsNull())
                throw CastError("A booster of preGameBoosters has no name");
            read.push_back(Convert<std::string>(name));
        }
        PreGameBoosterNames = std::move(read);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<PreLevelPopupConfig>();
    }
}

void PreLevelPopupConfig::Describe(TypeDescription<PreLevelPopupConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"preLevelPopup"});
}
DESCRIBED_TYPE(PreLevelPopupConfig, "Tarrowby.PreLevelPopupConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<PreLevelPopupConfig>, "Tarrowby.PreLevelPopupConfigHandler")

}
