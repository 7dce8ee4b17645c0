/*
 * Runs the offer to restore progress, from the popup's opening to the message about its outcome.
 * ShowPopup opens it, and OnPopupShown then subscribes to the results of the next sign-in. The
 * results, a new user state, a timeout or the choice to go on as a guest all end in
 * RestoreProgressCompleteEvent, whose handler closes the popup. The handler sends a message only
 * if isProcessing is set, so this flag must be set before the event is dispatched.
 */
#include "Game/Accounts/RestoreProgressService.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

namespace {

bool HasAnySignIn() {
    const ServiceRef<IPlayerInfo> links;
    return links && links->HasConnectedWithAnyProvider();
}

// True once the loaded state belongs to the signed-in account: for the player id "42" the state's
// social id must be "pid42".
bool PlaysOnStateOfAccount() {
    const ServiceRef<IPlayerInfo> account;
    return account && ServiceRef<User>()->SocialId() == "pid" + account->PlayerId();
}

bool HasProgress() { return ServiceRef<User>()->UnlockedLevel() > 1; }

void LogRestoreError(std::string_view message) { Services::GetLogger<RestoreProgressService>().Error(message); }

}

RestoreProgressPopupConfig::RestoreProgressPopupConfig() { type = CanvasViewType::RESTORE_PROGRESS; }
bool RestoreProgressPopupConfig::Valid() const { return !HasAnySignIn(); }
void RestoreProgressPopupConfig::Describe(TypeDescription<RestoreProgressPopupConfig> type) {
    type.Base<PopupConfig>();
}
DESCRIBED_TYPE(RestoreProgressPopupConfig, "Tarrowby.RestoreProgressPopupConfig")

RestoreProgressService::RestoreProgressService() {
    if (Platform::IsWeb)
        return;
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &RestoreProgressService::OnUserStateUpdated);
    events->AddEventHandler<SocialConnectEnd>(this, &RestoreProgressService::OnSocialConnectEnd);
    events->AddEventHandler<RestoreProgressCompleteEvent>(this,
                                                          &RestoreProgressService::OnRestoreProgressCompleteEvent);
    events->AddEventHandler<ContinueAsGuest>(this, &RestoreProgressService::OnContinueAsGuest);
}

// A missing age gate counts as permission here, unlike in IAgeGateService::IsGranted.
bool RestoreProgressService::Active() const {
    const ServiceRef<IAgeGateService> gate;
    return !wasOffered && !Platform::IsWeb && ServiceRef<User>()->Sessions().FirstSession() && !HasProgress() &&
           !HasAnySignIn() && (!gate || gate->UnderAgePermission(AgePermission::SocialNetworks));
}

void RestoreProgressService::ShowPopup() {
    if (!Active() || isShowing)
        return;
    // Set before the popup is requested, so that a second call can't open another one while the
    // first is still on its way.
    isShowing = true;
    const auto config = std::make_shared<RestoreProgressPopupConfig>();
    config->closeActions.push_back(Action(this, [this] { isShowing = false; }));
    nextShow =
        Services::Event()->OnNextDispatch<Norvex::CanvasViewShowComplete>(this, &RestoreProgressService::OnPopupShown);
    watch.Begin(config, Delegate(this, &RestoreProgressService::OnPopupEnded));
    // If the popup can't be displayed, the cleanup has to run here. wasOffered is still false
    // then, so the offer can be made later in the same session.
    if (!config->Valid() || !Services::Popup()->DisplayImmediate(config))
        OnPopupEnded(false);
}

void RestoreProgressService::OnPopupShown() {
    popup = Services::Popup()->CurrentPopup();
    wasOffered = true;
    const auto events = Services::Event();
    events->OnNextDispatch<AuthAlreadyLinkToAnotherPlayerEvent>(this, &RestoreProgressService::OnAlreadyLinked);
    events->OnNextDispatch<AuthLinkResultEvent>(this, &RestoreProgressService::OnLinkResult);
}

// Cleans up after a popup that was skipped, since that runs no close actions.
void RestoreProgressService::OnPopupEnded(bool wasShown) {
    if (wasShown)
        return;
    // Without removing the handler, the next screen to finish showing would be taken for this
    // popup.
    watch.Cancel();
    Services::Event()->RemoveEventHandler<Norvex::CanvasViewShowComplete>(nextShow);
    isShowing = false;
}

void RestoreProgressService::OnAlreadyLinked() {
    // Must precede Complete, or the completion handler would send no message about the failure.
    isProcessing = true;
    Complete(false);
    LogRestoreError("AuthAlreadyLinkToAnotherPlayerEvent");
}

void RestoreProgressService::OnLinkResult(AuthLinkResultEvent &event) {
    isProcessing = true;
    if (!event.Success)
        return Complete(false);
    // Covers the case that the account's state doesn't come. The timer isn't cancelled on
    // completion; OnTimeout does nothing once the popup is no longer showing.
    Services::Async()->AfterDelay(TIMEOUT, Delegate(this, &RestoreProgressService::OnTimeout));
    // The account's state may already be loaded, and then there is nothing to wait for. At level 1
    // the wait goes on, since the progress may still arrive.
    if (PlaysOnStateOfAccount() && HasProgress())
        Complete(true);
}

// Completes the restoring with the state that follows a sign-in. Earlier states are ignored, such as a new guest's
// first one, which arrives while the popup still waits for the player.
void RestoreProgressService::OnUserStateUpdated() {
    if (isProcessing)
        Complete(true);
}

void RestoreProgressService::OnTimeout() {
    if (!IsPopupShowing())
        return;
    // The sign-in itself may have worked though no state came, so a linked provider still counts
    // as success.
    Complete(HasAnySignIn());
    LogRestoreError("TIMEOUT");
}

void RestoreProgressService::OnContinueAsGuest() {
    // Cleared first, so that the completion closes the popup without a message about a sign-in.
    isProcessing = false;
    Services::Event()->Dispatch<RestoreProgressQuickPopupHideEvent>();
    Services::Event()->Dispatch<RestoreProgressCompleteEvent>();
}

void RestoreProgressService::Complete(bool hasSucceeded) {
    result = hasSucceeded;
    Services::Event()->Dispatch<RestoreProgressCompleteEvent>();
}

void RestoreProgressService::OnRestoreProgressCompleteEvent() {
    if (IsPopupShowing()) {
        popup->Close();
        // The launch waits while isShowing is true. This timer clears it as well, so that the
        // launch doesn't depend on the close action alone.
        Services::Async()->AfterDelay(POPUP_CLOSE_TIMEOUT, Action(this, [this] { isShowing = false; }));
    }
    // Clears the flag while reading it, so that one sign-in gives one message even if several
    // events complete it.
    if (!std::exchange(isProcessing, false))
        return;
    // Progress is judged by the state at this moment: level 2 or higher reports retrieved
    // progress, level 1 only a successful sign-in.
    const std::string_view success = HasProgress() ? "progress_retrieved" : "sign_in_success_description";
    RestoreProgressPopupFloatUpText message;
    message.Text = Services::Translation()->Translate(result ? success : "sign_in_fail_description");
    Services::Event()->Dispatch(message);
}

void RestoreProgressService::Describe(TypeDescription<RestoreProgressService> type) {
    type.Interface<IRestoreProgressPrompt>().Constructor<>();
}
DESCRIBED_TYPE(RestoreProgressService, "Tarrowby.RestoreProgressService")

}
