/*
 * Reads the root "preLevelPopup". Each setting has a fallback taken from a newly built object, so
 * the defaults are written only once, in the class.
 */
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
    // Thrown before a field is written, so a null list leaves the whole object as it was.
    if (names && names->IsNull())
        throw CastError("preGameBoosters is null");
    // A missing list, a value that is no list and an empty list all bring back the three default
    // boosters.
    if (names && names->IsList() && !names->AsList().IsEmpty())
        ReadBoosterNames(*names);
    else
        PreGameBoosterNames = defaults.PreGameBoosterNames;
    reader.ReadDefaulted("playShowAnimation", PlayShowAnimation, defaults.PlayShowAnimation)
        .ReadDefaulted("maxBoosterUsesPerAttempt", MaxBoosterUsesPerAttempt, defaults.MaxBoosterUsesPerAttempt);
}

// A faulty list is logged and changes nothing.
void PreLevelPopupConfig::ReadBoosterNames(const Value &names) {
    try {
        // The list is converted in full before the assignment, so an error can't leave half of it
        // behind. FromObject() then goes on with the other settings.
        PreGameBoosterNames = Norvex::ConfigReader::To<std::vector<std::string>>(names);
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
