/*
 * Describes the popup configurations of the hint words event and registers them under fixed names.
 */
#include "Game/LiveEvents/HintWords/HintWordsPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void HintWordsInfoPopupConfig::Describe(TypeDescription<HintWordsInfoPopupConfig> type) {
    // Gives EventPopupConfig as the base, not the PlainEventPopupConfig from which the struct
    // directly derives.
    type.Base<EventPopupConfig>().State<&HintWordsInfoPopupConfig::DisplayProgressPopupOnClose>(
        "DisplayProgressPopupOnClose");
}
DESCRIBED_EVENT_POPUP(HintWordsInfoPopupConfig)

PLAIN_EVENT_POPUP(HintWordsBonusPopupConfig, HINT_WORDS_BONUS_POPUP)
PLAIN_EVENT_POPUP(HintWordsEndPopupConfig, HINT_WORDS_END_POPUP)
PLAIN_EVENT_POPUP(HintWordsStartPopupConfig, HINT_WORDS_START_EVENT_POPUP)

// Its asset has another name.
using HintWordsMainPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_MAIN_POPUP>;
// The registered names differ: the configuration's says "Main", that of its scriptable form says
// "Progress".
DESCRIBED_TYPE(HintWordsMainPopupConfig, "Tarrowby.HintWordsMainPopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<HintWordsMainPopupConfig>, "Tarrowby.ScriptableHintWordsProgressPopupConfig")

}
