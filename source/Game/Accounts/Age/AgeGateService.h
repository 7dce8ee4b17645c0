#pragma once

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ILaunchSteps.h"

#include "ComplianceSdk/IComplianceService.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

struct PlayerSignedIn;

// The game's side of compliance: asks a new player for the age, tells the features what it allows, and withdraws
// messages and notifications from a player who turns out to be under age.
class AgeGateService final : public Target, public IAgeGateService, public IAgeGatePrompt {
public:
    struct Config {
        static void Describe(TypeDescription<Config> type);

        // Without the gate nobody is asked, and everything is permitted.
        bool enable = true;
    };

    static Norvex::ServiceRef<AgeGateService> Service() { return {}; }
    explicit AgeGateService(Config &config);

    bool UnderAge() const override { return compliance->ComplianceState()->UnderAge(); }
    bool UnderAgePermission(AgePermission permission) const override;
    void ExecuteUnderAgeActions();

    // Done once it is known whether the player has to be asked for his age.
    const Kelvane::CommonSdk::FuturePtr<> &ShowAgeGateCheck() const { return showAgeGateCheck; }
    bool IsShowAgeGateCheckDone() const override { return showAgeGateCheck->IsDone(); }
    bool Active() const override { return enable && showAgeGate; }
    void ShowPopup() override;
    bool IsShowing() const override { return isShowing; }
    bool DidShowAgeGate() const override { return didShowAgeGate; }
    bool IsPrivacyPolicyWorthWaitingFor() const override;

    // Forgets the player's age, so that he is asked again.
    void Reset();

    static void Describe(TypeDescription<AgeGateService> type);

private:
    void CheckAgeGate();
    void OnComplianceStateChanged(const Kelvane::ComplianceSdk::StatePtr &state);
    void OnAgeGateSelected(const Kelvane::ComplianceSdk::StatePtr &) { showAgeGate = false; }
    void OnPlayerSignedIn(PlayerSignedIn &event);

    const bool enable;
    const std::shared_ptr<Kelvane::ComplianceSdk::IComplianceService> compliance;
    Kelvane::CommonSdk::FuturePtr<> showAgeGateCheck;
    Kelvane::CommonSdk::FuturePtr<> privacyPolicyCheck;
    Norvex::PopupWatch watch;
    bool wasUnderAge;
    bool showAgeGate = false;
    bool isShowing = false;
    bool didShowAgeGate = false;
};

}
