/*
 * Reads the "coinFlip" part of the configuration, with the general limits in CoinFlipConfig and
 * one CoinDefinition for each coin. The order of the coins matters: CoinFlipLiveDebug works out
 * their chances from the last to the first, so a later coin goes before an earlier one.
 */
#include "Game/OutOfMoves/CoinFlipConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void CoinFlipConfig::CoinDefinition::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", Enabled)
        .Read("id", Id)
        .Read("headsMoves", HeadsMoves)
        .Read("tailsMoves", TailsMoves)
        .Read("a", A)
        .Read("b", B);
}

void CoinFlipConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", Enabled)
        .Read("minLevel", MinLevel)
        .Read("globalProbabilityMultiplier", GlobalProbabilityMultiplier)
        .Read("minimumDisplayProbability", MinimumDisplayProbability)
        .Read("maximumDisplayProbability", MaximumDisplayProbability)
        .Read("coinFlipsPerLevelAttempt", CoinFlipsPerLevelAttempt)
        .ReadWith("coinDefinitions", [&](const Value &coins) {
            // Coins from an earlier read must not remain beside the new ones.
            CoinDefinitions.clear();
            ConfigReader::Into(coins, CoinDefinitions);
        });
}

void CoinFlipConfig::Describe(TypeDescription<CoinFlipConfig> type) { type.Mark(ConfigRootAttribute{"coinFlip"}); }
DESCRIBED_TYPE(CoinFlipConfig, "Tarrowby.CoinFlipConfig")
DESCRIBED_TYPE(ConfigRootHandler<CoinFlipConfig>, "Tarrowby.CoinFlipConfigHandler")

}
