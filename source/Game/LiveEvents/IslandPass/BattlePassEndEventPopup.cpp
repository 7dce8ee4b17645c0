#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/IslandPass/BattlePassPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Tells that the season is over. A button leads to the pass's popup, where rewards can still be claimed.
class BattlePassEndEventPopup final : public BaseEventPopup<BattlePassEndPopupConfig>, public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return "PastryPass_EndScreen"; }

    static void Describe(TypeDescription<BattlePassEndEventPopup> type) { type.Base<BasePopup>(); }
};
DESCRIBED_TYPE(BattlePassEndEventPopup, "Tarrowby.BattlePassEndEventPopup")

}
