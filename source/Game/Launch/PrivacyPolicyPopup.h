#pragma once

#include "Game/UI/BasicMessagePopup.h"

namespace Tarrowby {

struct PrivacyPolicyPopupConfig : BasicMessagePopupConfig {
    PrivacyPolicyPopupConfig();
    static void Describe(TypeDescription<PrivacyPolicyPopupConfig> type);
};

// Asks the player to accept a changed privacy policy, and cannot be left in another way. His state keeps the acceptance
// until the compliance service has confirmed it, so that it can be sent again at the next launch.
class PrivacyPolicyPopup final : public BasicMessagePopup {
public:
    // Shows the popup if the player still has to accept the policy. If the backend doesn't tell, the status that it
    // told last decides. The launch waits until he has accepted, but not for the backend to confirm it.
    static Routine ShowPrivacyPopupIfNeeded();

    static bool HasAffirmationInUserState();
    static void TryMarkReadPrivacyPolicy();
    static void SaveAffirmation();
    static void ClearAffirmation();

    // Accepts the policy: closes the popup and runs its close actions.
    void Affirmative() override;

    static void Describe(TypeDescription<PrivacyPolicyPopup> type);

protected:
    void OnAndroidBackButton() override {}
};

}
