#include "Game/LiveEvents/HoneyWords/HintWordsPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void HintWordsInfoPopupConfig::Describe(TypeDescription<HintWordsInfoPopupConfig> type) {
    type.Base<EventPopupConfig>().State<&HintWordsInfoPopupConfig::DisplayProgressPopupOnClose>(
        "DisplayProgressPopupOnClose");
}
DESCRIBED_EVENT_POPUP(HintWordsInfoPopupConfig)

DESCRIBED_EVENT_POPUP(HintWordsBonusPopupConfig)
DESCRIBED_EVENT_POPUP(HintWordsEndPopupConfig)
DESCRIBED_EVENT_POPUP(HintWordsStartPopupConfig)

// The asset's name differs from the class name.
DESCRIBED_TYPE(HintWordsMainPopupConfig, "Tarrowby.HintWordsMainPopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<HintWordsMainPopupConfig>, "Tarrowby.ScriptableHintWordsProgressPopupConfig")

}
