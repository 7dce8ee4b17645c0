#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ILaunchSteps.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Launch/PrivacyConsentController.h"
#include "Game/Launch/PrivacyPolicyPopup.h"
#include "Game/Retention/IIncentivizedUpdateService.h"

#include "Engine/Native/Attribution.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/CanvasOverlay.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// What has to be settled before the game begins, in its order: the player's age, the privacy policy, consent, an update
// that is required, signing in, and progress from another device. "Affirmative" afterwards.
class GameLaunchBehaviour final : public PlainStateBehaviour<GameLaunchBehaviour> {
    void OnEnabled(Animator &) override {
        Services::Event()->OnNextDispatch<GameLoadingScreenInitialized>(this, &GameLaunchBehaviour::OnLoadingScreen);
    }
    void OnLoadingScreen() { gameLoadingScreenInitialized = true; }
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override { Services::Async()->StartRoutine(Launch()); }

    Routine Launch() {
        while (!gameLoadingScreenInitialized)
            co_await NextFrame();
        GameEventLoadingStarted loading;
        loading.Type = LoadingType::Map;
        Services::Event()->Dispatch(loading);
        try {
            co_await SettleAgeAndPrivacy();
            co_await SettleVersionAndAccount();
        } catch (...) {
            Norvex::CaughtExceptionLogger::Error<GameLaunchBehaviour>();
        }
        HideOverlay();
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::AFFIRMATIVE);
    }

    static Routine SettleAgeAndPrivacy() {
        const ServiceRef<IAgeGatePrompt> ageGate;
        while (ageGate && !ageGate->IsShowAgeGateCheckDone())
            co_await NextFrame();
        co_await Ask(&IAgeGatePrompt::Active);
        if (!ageGate || (!ageGate->DidShowAgeGate() && ageGate->IsPrivacyPolicyWorthWaitingFor()))
            co_await PrivacyPolicyPopup::ShowPrivacyPopupIfNeeded();
        const bool isUnderAge = IAgeGateService::IsKnownToBeUnderAge();
        Norvex::AdjustInitializer::OnAgeGateComplete(isUnderAge);
        HideOverlay();
        if (!isUnderAge)
            PrivacyConsentController::InitCmp(false);
    }

    static Routine SettleVersionAndAccount() {
        co_await Ask(&IIncentivizedUpdateService::IsRequired);
        HideOverlay();
        if (const ServiceRef<IAuthDeviceSocialLoginHelper> login; login && IAgeGateService::IsKnownToBeOfAge()) {
            if (login->IsActive())
                login->TrySocialLogin();
            else
                login->TryAuthenticateCrossPlay();
        }
        co_await Ask(&IRestoreProgressPrompt::Active);
    }

    // Has the service show its popup, if there is one and that is due, and waits until it has gone.
    template <typename Prompt>
    static Routine Ask(bool (Prompt::*isDue)() const) {
        const ServiceRef<Prompt> prompt;
        if (prompt && (*prompt.*isDue)()) {
            Services::Event()->Dispatch<RemoveTitleScreen>();
            prompt->ShowPopup();
            co_await NextFrame();
        }
        while (prompt && prompt->IsShowing())
            co_await NextFrame();
    }

    static void HideOverlay() { ServiceRef<Norvex::CanvasOverlay>()->HideOverlay(false); }

    bool gameLoadingScreenInitialized = false;
};
DESCRIBED_TYPE(GameLaunchBehaviour, "Tarrowby.GameLaunchBehaviour")

}
