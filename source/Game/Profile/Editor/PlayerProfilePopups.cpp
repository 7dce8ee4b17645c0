/*
 * Runs three popups: the profile editor, the question about unsaved changes, and the welcome. The
 * editor sends a changed name through a check, and the check's callback then saves and closes,
 * closes without saving, or updates the save button, depending on two flags set before the check
 * was started. If changes remain at closing, the editor copies them into a config and queues the
 * unsaved changes popup, which can save from that config or send it back to a new editor. The next
 * popup has to be queued before the current one closes.
 */
#include "Game/Profile/Editor/PlayerProfilePopups.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerProfileTracking.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// A check without a result says nothing about the name, so the text then speaks of the connection
// instead.
static std::string_view ReasonOf(bool wasChecked) {
    return wasChecked ? PlayerNameEditorComponent::INVALID_NAME : PlayerNameEditorComponent::CHECK_CONNECTION;
}

// Ends the guides to the editor, and the invitations to it.
static void MarkProfileAsEdited() {
    User &user = *ServiceRef<User>();
    const UserIcon &icon = *user.GetComponent<UserIcon>();
    icon.SetHasSeenFTUE(true);
    icon.SetHasEditedProfile(true);
    user.ApplyChanges();
}

// Shows the popup after the current one, unless another popup is waiting already.
static void QueuePopup(const std::shared_ptr<PopupConfig> &config) {
    // A popup that waits already keeps its place, and this config is dropped with the submission
    // in it.
    if (const auto popups = Services::Popup(); !popups->NextPopup())
        popups->SetNextPopup(config);
}

void ProfileSaveButton::SetEnabled(bool isEnabled) const {
    saveButton->SetInteractable(isEnabled);
    // The two states are opposites: the overlying button has to be active just while the real one
    // is dead, or it would take the taps meant for saving.
    disabledSaveButton->SetActive(!isEnabled);
}

void ProfileSaveButton::ShowOverlayMessage(std::string_view textKey) const {
    overlayMessage->ShowMessage(Services::Translation()->Translate(textKey));
}

// --- The editor ---

bool PlayerProfileEditPopup::Setup() {
    nameEditor->Setup();
    // Clearing before adding leaves one handler, even if Setup runs again on the same popup.
    nameEditor->OnProfanityCheckComplete.Clear();
    nameEditor->OnProfanityCheckComplete.Add(Delegate(this, &PlayerProfileEditPopup::OnProfanityCheckComplete));
    nameEditor->OnSubmissionChanged.Clear();
    nameEditor->OnSubmissionChanged.Add(Delegate(this, &PlayerProfileEditPopup::OnNameSubmissionChanged));
    iconSelector->Setup();
    iconSelector->OnSelectionChanged.Clear();
    iconSelector->OnSelectionChanged.Add(Delegate(this, &PlayerProfileEditPopup::OnProfileChanged));
    // Nothing has changed yet, so saving starts disabled. A restored submission may enable it
    // further down.
    saving.SetEnabled(false);
    closeOnProfanityCheckComplete = closeOnProfanityCheckPass = false;
    profanityCheckValue.reset();

    const PlayerProfileEditPopupConfig &config = Config();
    if (config.FromUnsavedChangesPopup) {
        nameEditor->SetupWithPreviousSubmission(config.NameSubmission, config.ProfanityCheckPassed,
                                                config.NameWasChecked);
        PlayerIconSelectorComponent::SetupWithPreviousSubmission(config.AvatarSubmission, config.FrameSubmission);
        // Without a result the value stays empty, which OnProfileChanged reads as no objection to
        // the name.
        if (config.NameWasChecked)
            profanityCheckValue = config.ProfanityCheckPassed;
        // A refused name (passed false, checked true) keeps the button disabled. A check lost to
        // the connection (passed false, checked false) enables it, so that saving can start a new
        // check.
        saving.SetEnabled(config.ProfanityCheckPassed || !config.NameWasChecked);
    } else {
        PlayerProfileTracking::TrackCheckProfile();
    }
    return true;
}

void PlayerProfileEditPopup::Display() {
    BasePopup::Display();
    // The player comes back to an editor he has just left, so the guide doesn't start again.
    if (Config().FromUnsavedChangesPopup)
        return;
    ftueController->ResetFtue();
    ftueController->TryShowFtue();
}

void PlayerProfileEditPopup::OnNameSubmissionChanged() {
    // The old result belongs to the old text. It has to go before OnProfileChanged, which would
    // otherwise keep the button disabled for the new name.
    profanityCheckValue.reset();
    OnProfileChanged();
}

void PlayerProfileEditPopup::OnProfileChanged() {
    // A missing result counts as passed. With a new frame chosen and the name refused, this gives
    // false && true, so the button stays disabled until the name changes.
    saving.SetEnabled(profanityCheckValue.value_or(true) &&
                      (iconSelector->HasVisibleUnsavedChanges() || nameEditor->HasVisibleUnsavedChanges()));
}

void PlayerProfileEditPopup::ExplainRefusal() const {
    saving.ShowOverlayMessage(ReasonOf(!nameEditor->HasNoVerdict()));
}

void PlayerProfileEditPopup::OnDisabledSaveButtonClicked() {
    // Without a refused name the button is disabled for want of changes, and the tap gets no
    // message.
    if (!profanityCheckValue.value_or(true))
        ExplainRefusal();
}

void PlayerProfileEditPopup::OnSaveButtonClicked() {
    const bool isNameChanged = nameEditor->HasUnsavedChanges();
    if (isNameChanged && nameEditor->NeedsProfanityCheck()) {
        // Tells OnProfanityCheckComplete to save and close if the name passes. It is set before
        // the check starts, because the callback reads it.
        closeOnProfanityCheckPass = true;
        return nameEditor->RunProfanityCheck();
    }
    // This name has been checked and refused already, so the player gets the reason without
    // another check.
    if (isNameChanged && nameEditor->NameSubmission() == nameEditor->LastCheckedName() &&
        !nameEditor->ProfanityCheckPassed()) {
        saving.SetEnabled(false);
        return ExplainRefusal();
    }
    // Saving comes before Close, which looks for unsaved changes and could otherwise start a check
    // or queue the popup about them.
    SaveSelections();
    Close();
}

void PlayerProfileEditPopup::SaveSelections() const {
    // Read before the two saves below, because they may settle the very differences it looks for.
    const bool isChanged = nameEditor->HasUnsavedChanges() || iconSelector->HasUnsavedChanges();
    if (isChanged)
        MarkProfileAsEdited();
    nameEditor->SaveSelection();
    iconSelector->SaveSelection();
    if (isChanged)
        PlayerProfileTracking::TrackUpdateProfile();
    Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
}

void PlayerProfileEditPopup::OnProfanityCheckComplete(bool passed) {
    // The exchange clears the flag while reading it. If the check fails after a tap on save, the
    // editor stays open, and a later check doesn't save by itself.
    if (std::exchange(closeOnProfanityCheckPass, false) && passed) {
        SaveSelections();
        return Close();
    }
    // The player was closing, so the result isn't shown here. FinishClosing hands it on in the
    // next popup's config.
    if (std::exchange(closeOnProfanityCheckComplete, false))
        return FinishClosing();
    // After a check without a result the player may try again.
    profanityCheckValue = nameEditor->HasNoVerdict() ? std::nullopt : std::optional(passed);
    // Has to follow the new result, which decides whether the button is enabled.
    OnProfileChanged();
    if (!passed)
        ExplainRefusal();
}

void PlayerProfileEditPopup::Close() {
    // A player who closes the popup during the check doesn't wait for its result.
    if (nameEditor->CheckingName()) {
        // Giving up raises no callback, so the closing is finished here. A flag that is still set
        // is reset by the next Setup.
        nameEditor->GiveUpProfanityCheck();
        return FinishClosing();
    }
    if (nameEditor->HasUnsavedChanges() && nameEditor->NeedsProfanityCheck()) {
        // The popup stays open until the check ends, and OnProfanityCheckComplete then finishes
        // the closing.
        closeOnProfanityCheckComplete = true;
        return nameEditor->RunProfanityCheck();
    }
    FinishClosing();
}

void PlayerProfileEditPopup::FinishClosing() {
    // Such a name is saved without a question. This comes before the next test, which then looks
    // at what is still unsaved.
    if (nameEditor->HasUnsavedChanges() && nameEditor->HasInvisibleInput())
        nameEditor->SaveSelection();
    if (nameEditor->HasUnsavedChanges() || iconSelector->HasUnsavedChanges())
        QueueUnsavedChangesPopup();
    // The components are read for the config above, so they are cleaned up afterwards. The base's
    // Close is called directly, since this class's own Close would begin the whole decision again.
    Cleanup();
    BasePopup::Close();
}

void PlayerProfileEditPopup::QueueUnsavedChangesPopup() const {
    const auto config = std::make_shared<PlayerProfileUnsavedChangesPopupConfig>();
    config->NameSubmission = nameEditor->NameSubmission();
    // Without unsaved changes the name has passed: the last result may be about a change that the player has undone.
    config->ProfanityCheckPassed = nameEditor->ProfanityCheckPassed() || !nameEditor->HasUnsavedChanges();
    config->NameWasChecked = !nameEditor->HasNoVerdict();
    config->AvatarSubmission = PlayerIconSelectorComponent::AvatarSubmission();
    config->FrameSubmission = PlayerIconSelectorComponent::FrameSubmission();
    QueuePopup(config);
}

void PlayerProfileEditPopup::Cleanup() {
    ftueController->ResetFtue();
    // The handlers go before the components are cleaned up, so that the cleanup can't call back
    // into this popup.
    nameEditor->OnProfanityCheckComplete.Clear();
    nameEditor->OnSubmissionChanged.Clear();
    nameEditor->Cleanup();
    iconSelector->OnSelectionChanged.Clear();
    iconSelector->Cleanup();
}

// --- Unsaved changes ---

bool PlayerProfileUnsavedChangesPopup::Setup() {
    // Stricter than the editor: a name without a result can't be saved here either, because this
    // popup runs no check. The player has to go back to the editor for that.
    saving.SetEnabled(Config().ProfanityCheckPassed);
    return true;
}

void PlayerProfileUnsavedChangesPopup::OnSaveButtonClicked() {
    const PlayerProfileSubmission &submission = Config();
    if (!submission.ProfanityCheckPassed)
        return OnDisabledSaveButtonClicked();
    // The values come from the config, as the editor's components were cleaned up when it closed.
    ServiceRef<User>()->SetName(submission.NameSubmission);
    ServiceRef<PlayerAvatarService>()->SelectAvatar(submission.AvatarSubmission);
    ServiceRef<PlayerFrameService>()->SelectFrame(submission.FrameSubmission);
    Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
    MarkProfileAsEdited();
    PlayerProfileTracking::TrackUpdateProfile();
    Close();
}

void PlayerProfileUnsavedChangesPopup::OnDisabledSaveButtonClicked() {
    saving.ShowOverlayMessage(ReasonOf(Config().NameWasChecked));
}

void PlayerProfileUnsavedChangesPopup::OnCloseButtonClicked() {
    const auto config = std::make_shared<PlayerProfileEditPopupConfig>();
    // Copies just the part that both configs share. The new config keeps its own popup type.
    static_cast<PlayerProfileSubmission &>(*config) = Config();
    // Makes the editor's Setup restore the submission instead of starting afresh.
    config->FromUnsavedChangesPopup = true;
    QueuePopup(config);
    Close();
}

void PlayerProfileUnsavedChangesPopup::OnAndroidBackButton() {
    // While the popup is hiding, a second press would otherwise queue the editor once more.
    if (Services::Popup()->CurrentPopup() != this || Hiding())
        return;
    DispatchAndroidBackButtonEvent();
    // The back button leads to the editor, like the close button. It doesn't discard the changes.
    OnCloseButtonClicked();
}

// --- The welcome ---

bool PlayerProfileWelcomePopup::Setup() {
    const ServiceRef<User> user;
    const UserIcon *icon = user ? user->GetComponent<UserIcon>() : nullptr;
    if (!icon)
        return false;
    // The scroll is tied to closing, so the continue button needs no more than Close. The action
    // is static and doesn't depend on this popup object.
    Config().closeActions = {Action(&PlayerProfileWelcomePopup::ScrollToProfileTab)};
    // Noted when the popup is set up, whatever the player answers afterwards.
    icon->SetWelcomeLastSeenTimestamp(DateTimeUtil::GetUnixTimeInMilliseconds());
    user->ApplyChanges();
    MakeMapPage::LoadAhead("profile");
    return true;
}

void PlayerProfileWelcomePopup::Decline() {
    // Has to come before Close, or the map would scroll to the profile in spite of the refusal.
    Config().closeActions.clear();
    const ServiceRef<User> user;
    // Unlike MarkProfileAsEdited, this leaves HasEditedProfile alone, since nothing was edited.
    user->GetComponent<UserIcon>()->SetHasSeenFTUE(true);
    user->ApplyChanges();
    Close();
}

void PlayerProfileWelcomePopup::ScrollToProfileTab() {
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    RequestIslandCanvasScrollToPage request;
    request.PageId = "profile";
    Services::Event()->Dispatch(request);
}

void ProfileSaveButton::Describe(TypeDescription<ProfileSaveButton> type) {
    using Self = ProfileSaveButton;
    type.Fields<&Self::overlayMessage, &Self::saveButton, &Self::disabledSaveButton>();
}
// The submission and FromUnsavedChangesPopup aren't described. The popups fill them in code.
void PlayerProfileEditPopupConfig::Describe(TypeDescription<PlayerProfileEditPopupConfig> type) {
    type.Base<PopupConfig>();
}
void PlayerProfileUnsavedChangesPopupConfig::Describe(TypeDescription<PlayerProfileUnsavedChangesPopupConfig> type) {
    type.Base<PopupConfig>();
}
void PlayerProfileWelcomePopupConfig::Describe(TypeDescription<PlayerProfileWelcomePopupConfig> type) {
    type.Base<PopupConfig>();
}
// The handlers are registered under literal names, so renaming a method in C++ leaves its
// registered name as it was.
void PlayerProfileEditPopup::Describe(TypeDescription<PlayerProfileEditPopup> type) {
    type.Base<BasePopup>()
        .Fields<&PlayerProfileEditPopup::ftueController, &PlayerProfileEditPopup::iconSelector,
                &PlayerProfileEditPopup::nameEditor, &PlayerProfileEditPopup::saving>()
        .Method<&PlayerProfileEditPopup::OnSaveButtonClicked>("OnSaveButtonClicked")
        .Method<&PlayerProfileEditPopup::OnDisabledSaveButtonClicked>("OnDisabledSaveButtonClicked");
}
void PlayerProfileUnsavedChangesPopup::Describe(TypeDescription<PlayerProfileUnsavedChangesPopup> type) {
    using Self = PlayerProfileUnsavedChangesPopup;
    type.Base<BasePopup>()
        .Fields<&Self::saving>()
        .Method<&Self::OnCloseButtonClicked>("OnCloseButtonClicked")
        .Method<&Self::OnSaveButtonClicked>("OnSaveButtonClicked")
        .Method<&Self::OnDisabledSaveButtonClicked>("OnDisabledSaveButtonClicked")
        .Method<&Self::OnDiscardButtonClicked>("OnDiscardButtonClicked");
}
void PlayerProfileWelcomePopup::Describe(TypeDescription<PlayerProfileWelcomePopup> type) {
    type.Base<BasePopup>()
        .Method<&PlayerProfileWelcomePopup::OnContinueButtonClicked>("OnContinueButtonClicked")
        .Method<&PlayerProfileWelcomePopup::Decline>("Decline");
}
DESCRIBED_TYPE(PlayerProfileEditPopupConfig, "Tarrowby.PlayerProfileEditPopupConfig")
DESCRIBED_TYPE(PlayerProfileUnsavedChangesPopupConfig, "Tarrowby.PlayerProfileUnsavedChangesPopupConfig")
DESCRIBED_TYPE(PlayerProfileWelcomePopupConfig, "Tarrowby.PlayerProfileWelcomePopupConfig")
DESCRIBED_TYPE(PlayerProfileEditPopup, "Tarrowby.PlayerProfileEditPopup")
DESCRIBED_TYPE(PlayerProfileUnsavedChangesPopup, "Tarrowby.PlayerProfileUnsavedChangesPopup")
DESCRIBED_TYPE(PlayerProfileWelcomePopup, "Tarrowby.PlayerProfileWelcomePopup")

}
