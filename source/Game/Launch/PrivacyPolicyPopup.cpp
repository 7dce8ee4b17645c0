/*
 * Brings the player's acceptance of a changed policy to the compliance service, with
 * PrivacyPolicyAffirmed in User marking one that is not yet confirmed. From the service's status,
 * ShowPrivacyPopupIfNeeded either clears that mark, sends the acceptance again or shows the popup
 * and waits. Affirmative and the repeated sending share TryMarkReadPrivacyPolicy, which sets the
 * mark first and clears it only after a success.
 */
#include "Game/Launch/PrivacyPolicyPopup.h"

#include "Game/Events/LoadingEvents.h"
#include "Game/Player/User.h"

#include "ComplianceSdk/IComplianceService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/PopupWatch.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::ComplianceSdk::IComplianceService;
using Kelvane::ComplianceSdk::PrivacyPolicyStatus;

PrivacyPolicyPopupConfig::PrivacyPolicyPopupConfig() {
    type = Tarrowby::CanvasViewType::PRIVACY_POLICY;
    title = "privacy_policy_change_title";
    mainText = "privacy_policy_change_popup_message";
    affirmativeText = "ok";
    AnalyticsName = "PrivacyPolicyPopup";
    usePooling = false;
}

static Routine AskToAcceptPolicy() {
    const auto config = std::make_shared<PrivacyPolicyPopupConfig>();
    bool isBlockingGameLaunch = true;
    PopupWatch watch;
    // The watch begins before the popup is displayed, so its end can't be missed. The captured
    // flag lives in the coroutine's frame and stays valid during the co_await.
    watch.Begin(config, [&isBlockingGameLaunch](bool) { isBlockingGameLaunch = false; });
    // If the popup can't be displayed, nothing would ever clear the flag, so the launch goes on
    // without waiting.
    if (Services::Popup()->DisplayImmediate(config))
        co_await WaitWhile([&] { return isBlockingGameLaunch; });
    else
        Services::Event()->Dispatch<RemoveTitleScreen>();
}

Routine PrivacyPolicyPopup::ShowPrivacyPopupIfNeeded() {
    const ServiceRef<IComplianceService> compliance;
    if (!compliance)
        co_return;
    const auto status = compliance->GetPrivacyPolicyStatus();
    co_await status;
    // There is nothing to ask on a device that has never heard from the backend: its status is empty.
    if (status->Exception() || status->Get() == PrivacyPolicyStatus())
        co_return;
    // Once the service has the acceptance, the mark has done its work. If only the mark is there,
    // the player has already agreed, so he isn't asked again.
    if (status->Get().PrivacyPolicyAccepted)
        ClearAffirmation();
    else if (HasAffirmationInUserState())
        TryMarkReadPrivacyPolicy();
    else
        co_await AskToAcceptPolicy();
}

void PrivacyPolicyPopup::Affirmative() {
    // A second tap while the popup is hiding must not send the acceptance again.
    if (!IsOpen() || Hiding())
        return;
    TryMarkReadPrivacyPolicy();
    Close();
}

void PrivacyPolicyPopup::TryMarkReadPrivacyPolicy() {
    // Saved before anything can fail: without a service, or after a failed request, the mark
    // remains and the next launch tries again.
    SaveAffirmation();
    const ServiceRef<IComplianceService> compliance;
    if (!compliance)
        return;
    const auto report = [](const std::exception_ptr &error) {
        Services::GetLogger<PrivacyPolicyPopup>().Error(error, "Failed to record privacy policy acceptance");
    };
    // A failure is only logged, and the mark stays.
    compliance->MarkReadPrivacyPolicy()->Then([](const PrivacyPolicyStatus &) { ClearAffirmation(); })->Catch(report);
}

bool PrivacyPolicyPopup::HasAffirmationInUserState() {
    const ServiceRef<User> user;
    // Without a User, nothing counts as affirmed.
    return user && user->PrivacyPolicyAffirmed();
}

static void SetPolicyAffirmation(bool isPending) {
    const ServiceRef<User> user;
    // Skips ApplyChanges if nothing would change, as when a launch clears a mark that isn't set.
    if (!user || user->PrivacyPolicyAffirmed() == isPending)
        return;
    user->SetPrivacyPolicyAffirmed(isPending);
    user->ApplyChanges();
}

void PrivacyPolicyPopup::SaveAffirmation() { SetPolicyAffirmation(true); }
void PrivacyPolicyPopup::ClearAffirmation() { SetPolicyAffirmation(false); }

void PrivacyPolicyPopupConfig::Describe(TypeDescription<PrivacyPolicyPopupConfig> type) {
    type.Base<BasicMessagePopupConfig>();
}
void PrivacyPolicyPopup::Describe(TypeDescription<PrivacyPolicyPopup> type) { type.Base<BasicMessagePopup>(); }
DESCRIBED_TYPE(PrivacyPolicyPopupConfig, "Tarrowby.PrivacyPolicyPopupConfig")
DESCRIBED_TYPE(PrivacyPolicyPopup, "Tarrowby.PrivacyPolicyPopup")

}
