/*
 * Describes the fields that the season-end popups share and names the configurations' types. The
 * tier popups' types reach the shared fields through their base, so a new field is listed once,
 * here.
 */
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LeaguesTierBasePopupConfig::Describe(TypeDescription<LeaguesTierBasePopupConfig> type) {
    using Self = LeaguesTierBasePopupConfig;
    type.Base<AchievementPopupConfig>()
        .Fields<&Self::teamName, &Self::tierName, &Self::tier, &Self::rank, &Self::motion>();
}
// Each alias is a type of its own, so each has its own name.
DESCRIBED_TYPE(LeaguesTierPromotePopupConfig, "Tarrowby.LeaguesTierPromotePopupConfig")
DESCRIBED_TYPE(LeaguesTierDemotePopupConfig, "Tarrowby.LeaguesTierDemotePopupConfig")
DESCRIBED_TYPE(LeaguesTierMaintainPopupConfig, "Tarrowby.LeaguesTierMaintainPopupConfig")
DESCRIBED_TYPE(LeaguesTierBenefitsInfoPopupConfig, "Tarrowby.LeaguesTierBenefitsInfoPopupConfig")
DESCRIBED_TYPE(LeaguesTierBenefitsPopupConfig, "Tarrowby.LeaguesTierBenefitsPopupConfig")

}
