/*
 * Fills the mini game's settings and its level boards from the configuration root "miniGame".
 */
#include "Game/Configuration/MiniGameConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void MiniGameConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    reader.Read("enabled", Enabled)
        .Read("firstSessionMiniGameEnabled", FirstSessionMiniGameEnabled)
        .Read("probabilityEnabled", ProbabilityEnabled)
        .Read("timedProbabilities", TimedProbabilities);
    // Emptied first so that no level of an earlier configuration survives. This comes after the
    // return above, so a value that gives no reader leaves the old levels in place.
    DefaultProgression.clear();
    reader.Section("levelMapping").Read("dp", DefaultProgression);
}

void MiniGameConfig::Describe(TypeDescription<MiniGameConfig> type) { type.Mark(ConfigRootAttribute{"miniGame"}); }
DESCRIBED_TYPE(MiniGameConfig, "Tarrowby.MiniGameConfig")
DESCRIBED_TYPE(ConfigRootHandler<MiniGameConfig>, "Tarrowby.MiniGameConfigHandler")

}
