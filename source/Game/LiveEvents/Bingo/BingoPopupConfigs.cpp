/*
 * Registers the three bingo popup configurations, describing the info popup by hand and the two
 * event popups through a macro.
 */
#include "Game/LiveEvents/Bingo/BingoPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BingoV2InfoPopupConfig::Describe(TypeDescription<BingoV2InfoPopupConfig> type) { type.Base<PopupConfig>(); }
DESCRIBED_TYPE(BingoV2InfoPopupConfig, "Tarrowby.BingoV2InfoPopupConfig")

DESCRIBED_EVENT_POPUP(BingoV2MainPopupConfig)
DESCRIBED_EVENT_POPUP(BingoV2StartPopupConfig)

}
