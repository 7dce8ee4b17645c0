/*
 * Carries a box to the popup that shows its odds.
 */
#pragma once

#include "Game/UI/PlainPopupConfigs.h"

namespace Tarrowby {

class FomoBox;

struct FomoBoxOddsDisclosurePopupConfig : PlainPopupConfig<CanvasViewType::FOMO_BOX_ODDS_DISCLOSURE_POPUP> {
    static void Describe(TypeDescription<FomoBoxOddsDisclosurePopupConfig> type);

    /* Shared with the sender. When it is null, the popup's Setup fails. */
    std::shared_ptr<const FomoBox> Box;
};

}
