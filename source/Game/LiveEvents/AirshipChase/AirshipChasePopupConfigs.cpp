#include "Game/EventKit/Pvp/PVPPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

struct AirshipChaseProgressPopupConfig : PVPPopupConfig {
    AirshipChaseProgressPopupConfig() { type = CanvasViewType::AIRSHIP_CHASE_PVP_LEADERBOARD; }
    static void Describe(TypeDescription<AirshipChaseProgressPopupConfig> type) { type.Base<PVPPopupConfig>(); }
};
DESCRIBED_TYPE(AirshipChaseProgressPopupConfig, "Tarrowby.AirshipChaseProgressPopupConfig")

}
