#include "Game/LiveEvents/Bingo/BingoPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BingoV2InfoPopupConfig::Describe(TypeDescription<BingoV2InfoPopupConfig> type) { type.Base<PopupConfig>(); }
DESCRIBED_TYPE(BingoV2InfoPopupConfig, "Tarrowby.BingoV2InfoPopupConfig")

PLAIN_EVENT_POPUP(BingoV2MainPopupConfig, BINGO_V2_MAIN_POPUP)
PLAIN_EVENT_POPUP(BingoV2StartPopupConfig, BINGO_V2_START_POPUP)

}
