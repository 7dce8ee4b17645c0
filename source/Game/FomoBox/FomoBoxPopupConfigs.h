#pragma once

#include "Game/UI/PlainPopupConfigs.h"

namespace Tarrowby {

class FomoBox;

struct FomoBoxOddsDisclosurePopupConfig : PlainPopupConfig<CanvasViewType::FOMO_BOX_ODDS_DISCLOSURE_POPUP> {
    static void Describe(TypeDescription<FomoBoxOddsDisclosurePopupConfig> type);

    // Of the player's boxes or of the configuration; may be none.
    const FomoBox *Box = nullptr;
};

}
