/*
 * Reads the cup's settings level by level, from the root through the screens to the leagues, so a
 * new setting needs a field in the header and a line in the FromObject of its level.
 */
#include "Game/LiveEvents/Cup/TournamentConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void LeagueData::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("threshold", Threshold)
        .Read("lastEventOnly", LastEventOnly)
        .Read("showNormal", ShowNormal)
        .Read("showFinal", ShowFinal);
}

void TournamentRankData::FromObject(const Value &value) {
    ConfigReader(value).Read("leagueData", LeagueData).Read("encourageMaxDisplayCount", EncourageMaxDisplayCount);
}

void TournamentConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", Enabled)
        .Read("promotion", Promotion)
        .Read("demotion", Demotion)
        .Read("encourage", Encourage)
        .Read("intro", Intro);
}

// The root key must match the section's name in the configuration, or these settings aren't found.
void TournamentConfig::Describe(TypeDescription<TournamentConfig> type) {
    type.Mark(ConfigRootAttribute{"tournament"});
}
DESCRIBED_TYPE(TournamentConfig, "Tarrowby.TournamentConfig")
DESCRIBED_TYPE(ConfigRootHandler<TournamentConfig>, "Tarrowby.TournamentConfigHandler")

}
