/*
 * Registers the descriptions of the word event's popup configurations under their type names; the
 * one for the explanation also covers its extra flag.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void HintWordsInfoPopupConfig::Describe(TypeDescription<HintWordsInfoPopupConfig> type) {
    // Described as state under the member's own name, apart from what the base class describes.
    type.Base<EventPopupConfig>().State<&HintWordsInfoPopupConfig::DisplayProgressPopupOnClose>(
        "DisplayProgressPopupOnClose");
}
DESCRIBED_EVENT_POPUP(HintWordsInfoPopupConfig)

DESCRIBED_EVENT_POPUP(HintWordsBonusPopupConfig)
DESCRIBED_EVENT_POPUP(HintWordsEndPopupConfig)
DESCRIBED_EVENT_POPUP(HintWordsStartPopupConfig)

// DESCRIBED_EVENT_POPUP isn't used here, since it would give the second type another name.
DESCRIBED_TYPE(HintWordsMainPopupConfig, "Tarrowby.HintWordsMainPopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<HintWordsMainPopupConfig>, "Tarrowby.ScriptableHintWordsProgressPopupConfig")

}
