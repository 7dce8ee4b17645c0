/*
 * Connects the game to the compliance service: it asks whether the age must be requested, shows
 * the popup for it, and answers which features the player's age permits. Answers arrive later
 * through callbacks, so the constructor subscribes first and then starts the checks. When the
 * player turns out to be under age, the service reloads the inboxes, ends the notifications and
 * has his profile shown anew. One stored preference outlives the launch and tells the next one
 * that the policy has changed.
 */
#include "Game/Accounts/Age/AgeGateService.h"

#include "Game/Accounts/Age/AgeGatePopup.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Notifications/INotificationService.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Preferences.h"

namespace Tarrowby {

using Kelvane::ComplianceSdk::ComplianceService;
using Kelvane::ComplianceSdk::IComplianceService;
using Kelvane::ComplianceSdk::PrivacyPolicyStatus;
using Norvex::ServiceRef;
using Norvex::Services;

static constexpr std::string_view policyHasChangedKey = "privacyPolicyHasChanged";

// A change means that some version was accepted before but the current one isn't. A player who has
// never accepted any has no accepted version, so for him the key is deleted, as it is once he has
// accepted. Only the key's presence is tested later, not its value.
static void NoteChangeOfPolicy(const PrivacyPolicyStatus &status) {
    if (status.AcceptedPrivacyPolicyVersion && !status.PrivacyPolicyAccepted)
        Preferences::Current().SetInt(policyHasChangedKey, 1);
    else
        Preferences::Current().Delete(policyHasChangedKey);
}

// Starting wasUnderAge from the present state keeps the under-age actions from running again at
// each launch for a player already known to be under age.
AgeGateService::AgeGateService(Config &config)
    : enable(config.enable), compliance(ComplianceService::Service()), wasUnderAge(UnderAge()) {
    compliance->OnComplianceStateChanged.Add(Delegate(this, &AgeGateService::OnComplianceStateChanged));
    compliance->OnAgeGateSelected.Add(Delegate(this, &AgeGateService::OnAgeGateSelected));
    Services::Event()->AddEventHandler<PlayerSignedIn>(this, &AgeGateService::OnPlayerSignedIn);
    CheckAgeGate();
    privacyPolicyCheck = compliance->GetPrivacyPolicyStatus()->Then(&NoteChangeOfPolicy);
}

void AgeGateService::CheckAgeGate() {
    showAgeGateCheck =
        compliance->ShowAgeGate()->Then(Delegate<void(bool)>(this, [this](bool must) { showAgeGate = must; }));
}

// The earlier answer belongs to the state just cleared, so the question is asked again after the
// reset, not before.
void AgeGateService::Reset() {
    compliance->Reset();
    CheckAgeGate();
}

bool AgeGateService::UnderAgePermission(AgePermission permission) const {
    // With the service disabled, everything is permitted and the compliance state isn't consulted.
    return !enable || compliance->ComplianceState()->UnderAgePermission(permission);
}

// Whether the launch should wait for the check. If it isn't done yet, that may take long, and is only worth it when an
// earlier launch has learnt of a changed policy.
bool AgeGateService::IsPrivacyPolicyWorthWaitingFor() const {
    return privacyPolicyCheck->IsDone() || Preferences::Current().Has(policyHasChangedKey);
}

void AgeGateService::ShowPopup() {
    if (!Active() || isShowing)
        return;
    const auto config = std::make_shared<AgeGatePopupConfig>();
    // Set before the popup is displayed, because the watch may report its end during that very
    // call.
    isShowing = true;
    watch.Begin(config, {this, [this](bool) { isShowing = false; }});
    try {
        didShowAgeGate = config->Valid() && Services::Popup()->DisplayImmediate(config);
        // The &= keeps a false that the watch has set meanwhile. A plain assignment would turn it
        // back to true for a popup that is already gone, and later calls would return at the first
        // test.
        isShowing &= didShowAgeGate;
    } catch (...) {
        // Without this, a failed display would block the popup for good, as isShowing would stay
        // true.
        isShowing = false;
        throw;
    }
}

void AgeGateService::OnComplianceStateChanged(const Kelvane::ComplianceSdk::StatePtr &state) {
    // Acts only on the step from not under age to under age. The exchange returns the old value
    // and stores the new one before the right side reads it: false to true runs the actions, while
    // true to true and true to false don't.
    if (!std::exchange(wasUnderAge, state->UnderAge()) && wasUnderAge)
        ExecuteUnderAgeActions();
}

// Reloading drops the messages that the player may not see.
template <typename Inbox>
static void ReloadInbox() {
    if (const ServiceRef<Inbox> inbox; inbox) {
        inbox->GetLocalMessages();
        inbox->GetRemoteMessages();
    }
}

// Services that aren't available are skipped, so one missing service doesn't stop the other steps.
void AgeGateService::ExecuteUnderAgeActions() {
    ReloadInbox<IInboxManager>();
    ReloadInbox<IInboxV3Manager>();
    if (const ServiceRef<INotificationService> notifications; notifications)
        notifications->Unregister();
    if (const ServiceRef<User> user; user) {
        user->GetComponent<Stats>()->Purchase().SnapshotPayerType();
        user->ApplyChanges();
    }
    // Comes last, so that listeners find the inboxes and the user's data already updated.
    Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
}

void AgeGateService::OnPlayerSignedIn(PlayerSignedIn &event) {
    compliance->SetIdentifier(Kelvane::ComplianceSdk::IdentifierType::PlayerId, event.PlayerId);
}

void AgeGateService::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::enable>(); }

void AgeGateService::Describe(TypeDescription<AgeGateService> type) {
    type.Interface<IAgeGateService>().Interface<IAgeGatePrompt>().Constructor<Config &>();
    type.Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AgeGateService, "Tarrowby.AgeGateService")

class AgeGateServiceInstaller final : public Norvex::AbstractServiceInstaller<AgeGateService> {
public:
    using Config = AgeGateService::Config;

    static void Describe(TypeDescription<AgeGateServiceInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&AgeGateServiceInstaller::config>();
    }

private:
    void BindDependencies() override {
        // Hands out the instance that ComplianceService already provides, the same one the
        // constructor of AgeGateService uses, so both see one compliance state.
        Services().BindFromMethod<IComplianceService>([](const Type &) { return ComplianceService::Service(); });
        Services().Bind<IAgeGateService, AgeGateService>();
        Services().Bind<IAgeGatePrompt, AgeGateService>();
    }
    void SetConfigurationObject() override {
        // Passes on a copy, so later changes to the service's configuration don't reach the
        // installer's own.
        Services().SetServiceConfigurationObject<AgeGateService>(std::make_shared<Config>(config));
    }

    Config config;
};
DESCRIBED_TYPE(AgeGateServiceInstaller, "Tarrowby.AgeGateServiceInstaller")

}
