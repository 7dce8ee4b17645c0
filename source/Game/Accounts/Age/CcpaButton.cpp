/*
 * Each click makes a new popup configuration and hands it to the popup service for immediate
 * display, so nothing is kept between clicks.
 */
#include "Game/Accounts/Age/CcpaButton.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void CcpaButton::OnClicked() { Norvex::Services::Popup()->DisplayImmediate(std::make_shared<CCPAPopupConfig>()); }

void CcpaButton::Describe(TypeDescription<CcpaButton> type) {
    type.Base<Component>().Methods<&CcpaButton::OnClicked>();
}
DESCRIBED_TYPE(CCPAPopupConfig, "Tarrowby.CCPAPopupConfig")
DESCRIBED_TYPE(CcpaButton, "Tarrowby.CcpaButton")

}
