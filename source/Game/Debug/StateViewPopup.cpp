/*
 * Fills a popup's two labels with the title and main text of its configuration. Setup passes both
 * through the static SetText, which other code can also call with a label of its own, and reports
 * success even if a text is missing.
 */
#include "Game/Debug/StateViewPopup.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void StateViewPopup::SetText(const Ref<Label> &text, std::string_view replacement) {
    LabelTextUtility::SetText(text, replacement);
}

bool StateViewPopup::Setup() {
    SetText(bannerText, Config().title);
    SetText(mainText, Config().mainText);
    return true;
}

void StateViewerPopupConfig::Describe(TypeDescription<StateViewerPopupConfig> type) { type.Base<GenericPopupConfig>(); }
void StateViewPopup::Describe(TypeDescription<StateViewPopup> type) {
    type.Base<BasePopup>().Fields<&StateViewPopup::bannerText, &StateViewPopup::mainText>();
}
DESCRIBED_TYPE(StateViewerPopupConfig, "Tarrowby.StateViewerPopupConfig")
DESCRIBED_TYPE(StateViewPopup, "Tarrowby.StateViewPopup")

}
