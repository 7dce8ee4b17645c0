#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ILaunchSteps.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Launch/PrivacyConsentController.h"
#include "Game/Launch/PrivacyPolicyPopup.h"
#include "Game/Retention/IIncentivizedUpdateService.h"

#include "Engine/Native/Attribution.h"
#include "Engine/Native/KvUsercentrics.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Settles what is due before the game begins, in this order: the player's age, the privacy policy, consent, an update
// that is required, signing in, and progress from another device. Then sets the trigger "Affirmative" of the game's
// flow.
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
        // A step that fails doesn't stop the others.
        static constexpr Routine (*steps[])() = {&AskAge, &AskToAcceptPolicy, &BeginConsent, &AskForUpdate,
                                                 &SignIn, &OfferProgress};
        for (const auto settle : steps) {
            try {
                co_await settle();
            } catch (...) {
                Norvex::CaughtExceptionLogger::Error<GameLaunchBehaviour>();
            }
        }
        HideOverlay();
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::AFFIRMATIVE);
    }

    // A new player has to tell his age, so this tries again whenever the popup can't open.
    static Routine AskAge() {
        constexpr float pause = 5;
        const ServiceRef<IAgeGatePrompt> ageGate;
        while (ageGate && !ageGate->IsShowAgeGateCheckDone())
            co_await NextFrame();
        while (ageGate && ageGate->Active()) {
            try {
                co_await Ask(&IAgeGatePrompt::Active);
            } catch (...) {
                Norvex::CaughtExceptionLogger::Error<GameLaunchBehaviour>();
            }
            if (ageGate->Active())
                co_await WaitForSecondsRealtime(pause);
        }
    }

    static Routine AskToAcceptPolicy() {
        const ServiceRef<IAgeGatePrompt> ageGate;
        // A player who answers the age gate accepts the policy, too. But the gate may have ended without him, as the
        // phone has told his age.
        const bool hasAccepted =
            ageGate && ageGate->DidShowAgeGate() && PrivacyPolicyPopup::HasAffirmationInUserState();
        if (!ageGate || (!hasAccepted && ageGate->IsPrivacyPolicyWorthWaitingFor()))
            co_await PrivacyPolicyPopup::ShowPrivacyPopupIfNeeded();
    }

    static Routine BeginConsent() {
        const bool isUnderAge = IAgeGateService::IsKnownToBeUnderAge();
        Norvex::AdjustInitializer::OnAgeGateComplete(isUnderAge);
        HideOverlay();
        if (!isUnderAge)
            PrivacyConsentController::InitCmp(false);
        while (Norvex::KvUsercentrics::IsAsking())
            co_await NextFrame();
    }

    static Routine AskForUpdate() {
        co_await Ask(&IIncentivizedUpdateService::IsRequired);
        HideOverlay();
    }

    static Routine SignIn() {
        if (const ServiceRef<IAuthDeviceSocialLoginHelper> login; login && IAgeGateService::IsKnownToBeOfAge()) {
            if (login->IsActive())
                login->TrySocialLogin();
            else
                login->TryAuthenticateCrossPlay();
        }
        co_return;
    }

    static Routine OfferProgress() { co_await Ask(&IRestoreProgressPrompt::Active); }

    // Shows the popup of the service Prompt if it is due, and waits until it has gone. Before that, waits for open
    // messages, such as that the disk is full.
    template <typename Prompt>
    static Routine Ask(bool (Prompt::*isDue)() const) {
        const ServiceRef<Prompt> prompt;
        if (prompt && (*prompt.*isDue)()) {
            while (Services::Popup()->Showing())
                co_await NextFrame();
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
