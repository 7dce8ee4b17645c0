/*
 * Shows the stored choice on data sharing as a checkbox and sends the player's answer to the
 * compliance service. Setup fills the box from the service's current state, and confirming sends
 * whatever the box shows by then. The popup closes once the answer arrives without an exception;
 * otherwise it stays open with a message over it.
 */
#include "Game/Accounts/Age/CcpaPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/Controls/ToggleableButton.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "ComplianceSdk/ComplianceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;
namespace Compliance = Kelvane::ComplianceSdk;

bool CcpaPopup::Setup() {
    const Compliance::OptionMap &choices =
        Compliance::ComplianceService::Service()->ComplianceState()->ComplianceStatus();
    const auto choice = choices.find(Compliance::ComplianceOption::DataSharing);
    // A missing entry leaves the box unchecked. If there is an entry, each value except Restricted
    // checks it.
    checkbox->SetToggleState(choice != choices.end() && choice->second != Compliance::PermissionValue::Restricted,
                             false);
    // A player known to be under age gets no button, so he can't confirm from here.
    button->Host()->SetActive(!IAgeGateService::IsKnownToBeUnderAge());
    return true;
}

void CcpaPopup::OnToggeledOn() {
    if (!IAgeGateService::IsKnownToBeUnderAge())
        return;
    checkbox->SetToggleState(false, false);
    ShowMessage(UNDERAGE);
}

void CcpaPopup::OnConfirm() {
    const auto status =
        checkbox->IsToggled() ? Compliance::ComplianceStatus::OptIn : Compliance::ComplianceStatus::OptOut;
    const auto change = Compliance::ComplianceService::Service()->SetComplianceStatus(
        Compliance::ComplianceOption::DataSharing, status);
    // Runs after success and failure alike, so the exception tells the two apart.
    change->Finally(Action(this, [this, answer = change.get()] {
        if (answer->Exception())
            OnFailed(answer->Exception());
        else
            Close();
    }));
}

void CcpaPopup::OnFailed(const std::exception_ptr &error) {
    // An exception_ptr doesn't reveal its type, so it is thrown again to let the handlers sort it:
    // a timeout counts as being offline, the rest as a server error.
    try {
        std::rethrow_exception(error);
    } catch (const Kelvane::CommonSdk::HttpServiceTimeoutException &) {
        ShowMessage(OFFLINE);
    } catch (...) {
        ShowMessage(SERVER);
    }
}

void CcpaPopup::ShowMessage(std::string_view key) {
    overlayMessage->ShowMessage(Services::Translation()->Translate(key));
}

void CcpaPopup::Describe(TypeDescription<CcpaPopup> type) {
    type.Base<BasePopup>()
        .Fields<&CcpaPopup::bodyText, &CcpaPopup::checkbox, &CcpaPopup::overlayMessage, &CcpaPopup::button>()
        .Methods<&CcpaPopup::OnToggeledOn, &CcpaPopup::OnConfirm>();
}
DESCRIBED_TYPE(CcpaPopup, "Tarrowby.CcpaPopup")

}
