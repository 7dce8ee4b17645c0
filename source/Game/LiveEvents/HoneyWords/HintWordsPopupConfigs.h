/*
 * Gives each popup of the word event a configuration type of its own, tied to its view type, so
 * that a popup can be chosen by type.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using HintWordsMainPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_MAIN_POPUP>;
using HintWordsStartPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_START_EVENT_POPUP>;
using HintWordsBonusPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_BONUS_POPUP>;
using HintWordsEndPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_END_POPUP>;

struct HintWordsInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::HINT_WORDS_INFO_POPUP> {
    static void Describe(TypeDescription<HintWordsInfoPopupConfig> type);

    /* If set, closing the explanation leads on to the main popup. */
    bool DisplayProgressPopupOnClose = false;
};

}
