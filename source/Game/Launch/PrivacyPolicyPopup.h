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
    // The launch waits until this ends. So it ends at once if the service doesn't answer, and never waits for the
    // confirmation.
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
