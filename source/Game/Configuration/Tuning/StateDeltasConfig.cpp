/*
 * Binds the configuration root "stateDeltas" to a map of state changes, each of which reads its
 * own fields by key.
 */
#include "Game/Configuration/Tuning/StateDeltasConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// Reads both forms of a change, `op` with its key and value as well as `delta`, without choosing
// between them.
void StateDelta::FromObject(const Value &source) {
    ConfigReader(source)
        .Read("id", id)
        .Read("executeCount", executeCount)
        .Read("key", key)
        .Read("op", op)
        .Read("isValidExpression", isValidExpression)
        .Read("value", value)
        .Read("delta", delta);
}

void StateDeltasConfig::Describe(TypeDescription<StateDeltasConfig> type) {
    type.Mark(ConfigRootAttribute{"stateDeltas"});
}
DESCRIBED_TYPE(StateDeltasConfig, "Tarrowby.StateDeltasConfig")
DESCRIBED_TYPE(ConfigRootHandler<StateDeltasConfig>, "Tarrowby.StateDeltasConfigHandler")

}
