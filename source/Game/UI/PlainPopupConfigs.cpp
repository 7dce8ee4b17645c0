/*
 * Defines the type descriptions of popup configurations that need no code of their own beyond
 * naming their base.
 */
#include "Game/UI/PlainPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The id isn't used here. An entry named Foo is described as "Tarrowby.Foo".
#define POPUP(Name, id) DESCRIBED_TYPE(Name, "Tarrowby." #Name)
PLAIN_POPUPS(POPUP)
#undef POPUP

void DailySpinnerV2FTUEPopupConfig::Describe(TypeDescription<DailySpinnerV2FTUEPopupConfig> type) {
    type.Base<PopupConfig>();
}
DESCRIBED_TYPE(DailySpinnerV2FTUEPopupConfig, "Tarrowby.DailySpinnerV2FTUEPopupConfig")

void DesperateBuyOfferPopup_V2Config::Describe(TypeDescription<DesperateBuyOfferPopup_V2Config> type) {
    type.Base<PopupConfig>();
}
DESCRIBED_TYPE(DesperateBuyOfferPopup_V2Config, "Tarrowby.DesperateBuyOfferPopup_V2Config")

}
