#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LeaguesTierBasePopupConfig::Describe(TypeDescription<LeaguesTierBasePopupConfig> type) {
    type.Base<AchievementPopupConfig>()
        .Field<&LeaguesTierBasePopupConfig::teamName>("teamName")
        .Field<&LeaguesTierBasePopupConfig::tierName>("tierName")
        .Field<&LeaguesTierBasePopupConfig::tier>("tier")
        .Field<&LeaguesTierBasePopupConfig::rank>("rank")
        .Field<&LeaguesTierBasePopupConfig::motion>("motion");
}
DESCRIBED_TYPE(LeaguesTierPromotePopupConfig, "Tarrowby.LeaguesTierPromotePopupConfig")
DESCRIBED_TYPE(LeaguesTierDemotePopupConfig, "Tarrowby.LeaguesTierDemotePopupConfig")
DESCRIBED_TYPE(LeaguesTierMaintainPopupConfig, "Tarrowby.LeaguesTierMaintainPopupConfig")
DESCRIBED_TYPE(LeaguesTierBenefitsInfoPopupConfig, "Tarrowby.LeaguesTierBenefitsInfoPopupConfig")
DESCRIBED_TYPE(LeaguesTierBenefitsPopupConfig, "Tarrowby.LeaguesTierBenefitsPopupConfig")

}
