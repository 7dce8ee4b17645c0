#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

struct DailySpecialsPopupConfig : PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS> {
    DailySpecialsPopupConfig() { ID = "ds_main"; }
    static void Describe(TypeDescription<DailySpecialsPopupConfig> type) { type.Base<EventPopupConfig>(); }
};
DESCRIBED_EVENT_POPUP(DailySpecialsPopupConfig)

PLAIN_EVENT_POPUP(DailySpecialRewardFlowPopupConfig, DAILY_SPECIALS_REWARD_FLOW)
PLAIN_EVENT_POPUP(DailySpecialsV2PopupConfig, DAILY_SPECIALS_V2)

}
