#pragma once

#include "Game/Accounts/ILaunchSteps.h"

#include "Foundation/Types.h"

namespace Tarrowby {

// At the launch, links the player's account to the phone's game platform if he is signed in there; never asks him to
// sign in. Gives up after the configured number of attempts or failures on this device, and once the player has undone
// the link.
class AuthDeviceSocialLoginHelper final : public Target, public IAuthDeviceSocialLoginHelper {
public:
    static void Describe(TypeDescription<AuthDeviceSocialLoginHelper> type);

    bool IsActive() const override;
    // Always calls back, whatever the outcome.
    void TrySocialLogin(Action onComplete = {}) override;
    // Signs in for the achievements alone. The player is not asked, and nothing is linked.
    void TryAuthenticateCrossPlay() override;

    bool Unlinked() const;
    void SetUnlinked(bool isUnlinked);
    // Sets the number of attempts to 0, and forgets that the player has undone the link.
    void ResetAttemptsCounter();
};

}
