/*
 * Declares the info popup's configuration, which adds one described flag to a plain popup
 * configuration.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct HintWordsInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::HINT_WORDS_INFO_POPUP> {
    static void Describe(TypeDescription<HintWordsInfoPopupConfig> type);

    bool DisplayProgressPopupOnClose = false;
};

}
