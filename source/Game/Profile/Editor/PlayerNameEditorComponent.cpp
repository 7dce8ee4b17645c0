/*
 * Lets the player edit his name and has it checked for profanity before it is used. The text in
 * the field is turned into nameSubmission, where an empty value means that he has no name of his
 * own to save. RunProfanityCheck either answers at once from what is known or starts a request,
 * and both ways end in OnProfanityCheckComplete. Setup must run before an earlier submission is
 * restored, and Cleanup drops the listeners and a running check.
 */
#include "Game/Profile/Editor/PlayerNameEditorComponent.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ProfanityFilterServiceWrapper.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileBuilder.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Services/EventService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr int32_t longestName = 30;

void PlayerNameEditorComponent::Setup() {
    // Removes the listeners of an earlier Setup, which would otherwise be called twice for one
    // change.
    Cleanup();
    const bool isAllowed = IAgeGateService::IsGranted(AgePermission::SocialNetworks);
    const PlayerPtr player = PlayerProfileBuilder::BuildUpdatedPlayerProfile();
    fbName = player->RealName;
    inputField->SetCharacterLimit(longestName);
    inputField->SetText(isAllowed ? player->DisplayName : PlayerProfileUtil::GetFallbackUIDisplayName(player->Id));
    UpdateNameSubmission();
    ShowLength();
    profanityCheckPassed = true;
    hasNoVerdict = false;
    // With no checked name, lastVerdict can't be used either: it is read only when the submission
    // equals this name and isn't empty.
    lastCheckedName.clear();
    ShowChecking(false);
    // Must come after ShowChecking(false), which enables the field and shows the button without
    // regard to the permission.
    inputField->SetInteractable(isAllowed);
    submitButton->Host()->SetActive(isAllowed);

    inputField->ValueChanged.Add({this, [this](const std::string &) { OnNameValueChanged(); }});
    inputField->Submitted.Add({this, [this](const std::string &) { OnTextFieldSubmit(); }});
    submitButton->Clicked.Add(Delegate(this, &PlayerNameEditorComponent::OnEnterNameButtonClicked));
    handlers.Add<AuthLinkResultEvent>(this, &PlayerNameEditorComponent::HandleFbStatusChange);
    handlers.Add<ProfilePopulatedEvent>(this, &PlayerNameEditorComponent::HandleFbStatusChange);
}

void PlayerNameEditorComponent::SetupWithPreviousSubmission(const std::string &submission, bool passed,
                                                            bool wasChecked) {
    inputField->SetText(submission.empty() ? fbName : submission);
    // Set after the text, so that the restored values replace whatever the change handler made of
    // it.
    nameSubmission = submission;
    profanityCheckPassed = lastVerdict = passed;
    hasNoVerdict = !wasChecked;
    // A name that got no verdict is not remembered as checked, so the next check sends it again.
    lastCheckedName = wasChecked ? submission : "";
}

void PlayerNameEditorComponent::Cleanup() {
    runningCheck.reset();
    if (inputField) {
        inputField->ValueChanged.Clear();
        inputField->Submitted.Clear();
    }
    if (submitButton)
        submitButton->Clicked.Remove(Delegate(this, &PlayerNameEditorComponent::OnEnterNameButtonClicked));
    // The event service may already be gone when this runs.
    if (const auto events = Services::Event(); events) {
        handlers.Remove();
    }
}

// --- The name to save ---

void PlayerNameEditorComponent::OnNameValueChanged() {
    // Emptying the field brings the network's name back, if there is one. The rest is skipped for
    // the empty text.
    if (inputField->Text().empty() && !fbName.empty())
        return inputField->SetText(fbName);
    UpdateNameSubmission();
    ShowLength();
    OnSubmissionChanged.Raise();
}

// Reduces the text to what should be stored. The generated fallback name, blank text, and the
// network's name while no own name is stored all become empty. If "Ann" is the network's name and
// the stored name is empty, showing "Ann" gives "" and thus no unsaved change.
void PlayerNameEditorComponent::UpdateNameSubmission() {
    const std::string &text = inputField->Text();
    const bool isNetworksName = text == fbName && ServiceRef<User>()->Name().empty();
    nameSubmission = HasInvisibleInput() || isNetworksName || Trim(text).empty() ? "" : text;
}

// True while the field shows the generated fallback name, which must not be saved as if the player
// had chosen it.
bool PlayerNameEditorComponent::HasInvisibleInput() const {
    const std::string playerId = PlayerProfileUtil::LocalPlayerId();
    return !playerId.empty() && inputField->Text() == PlayerProfileUtil::GetFallbackUIDisplayName(playerId);
}

bool PlayerNameEditorComponent::HasUnsavedChanges() const { return nameSubmission != ServiceRef<User>()->Name(); }

void PlayerNameEditorComponent::SaveSelection() const { ServiceRef<User>()->SetName(nameSubmission); }

// The account's name replaces what the player has typed, because he has asked for it by linking the account.
void PlayerNameEditorComponent::HandleFbStatusChange() {
    const PlayerPtr player = PlayerProfileBuilder::BuildUpdatedPlayerProfile();
    // Updated before the text, because the submission is worked out by comparing the text with
    // fbName.
    fbName = player->RealName;
    inputField->SetText(nameSubmission.empty() && !fbName.empty() ? fbName : player->DisplayName);
}

// --- Profanity check ---

bool PlayerNameEditorComponent::NeedsProfanityCheck() const {
    // Empty names and the network's name need no check, and a name equal to the last checked one
    // already has its verdict.
    return !nameSubmission.empty() && nameSubmission != fbName && nameSubmission != lastCheckedName;
}

void PlayerNameEditorComponent::RunProfanityCheck() {
    if (CheckingName())
        return;
    UpdateNameSubmission();
    if (!NeedsProfanityCheck()) {
        const bool isTrusted = nameSubmission.empty() || nameSubmission == fbName;
        // Getting here without a trusted name means it was the last one checked, so its verdict is
        // used again. A rejected "Bob" submitted twice fails the second time without a request.
        profanityCheckPassed = isTrusted || lastVerdict;
        return OnProfanityCheckComplete.Raise(profanityCheckPassed);
    }
    // Kept apart from nameSubmission, which an account event can still change while the request
    // runs. The verdict belongs to the name that was sent.
    lastNameSubmittedForCheck = nameSubmission;
    // Counts as not passed until the answer comes, and stays so if the check is given up.
    profanityCheckPassed = false;
    runningCheck.emplace();
    ShowChecking(true);
    const auto check = ServiceRef<ProfanityFilterServiceWrapper>()->CheckUserName(nameSubmission);
    const auto onDone = [this, answer = check.get()] {
        using Kelvane::ProfanityFilterSdk::ValidationResultType;
        if (answer->Exception())
            OnRunProfanityCheckFinished({});
        else
            OnRunProfanityCheckFinished(answer->Get().Result == ValidationResultType::Valid);
    };
    // The callback is bound to runningCheck, not to the component, so resetting runningCheck also
    // lets go of the pending answer.
    check->Finally({&*runningCheck, onDone});
}

void PlayerNameEditorComponent::GiveUpProfanityCheck() {
    runningCheck.reset();
    ShowChecking(false);
    hasNoVerdict = true;
}

// An empty isValid means the check itself failed. That counts as not passed, but the name isn't
// remembered as checked, so it can be sent again; hasNoVerdict tells this from a rejection.
void PlayerNameEditorComponent::OnRunProfanityCheckFinished(std::optional<bool> isValid) {
    runningCheck.reset();
    ShowChecking(false);
    hasNoVerdict = !isValid;
    if (isValid) {
        lastCheckedName = lastNameSubmittedForCheck;
        lastVerdict = *isValid;
    }
    profanityCheckPassed = isValid.value_or(false);
    OnProfanityCheckComplete.Raise(profanityCheckPassed);
}

void PlayerNameEditorComponent::ShowChecking(bool isChecking) {
    inputField->SetInteractable(!isChecking);
    submitButton->Host()->SetActive(!isChecking);
    loadingIcon->SetActive(isChecking);
}

void PlayerNameEditorComponent::ShowLength() {
    // Counts UTF-16 units, not visible characters: "Bob" shows 3/30, while one emoji outside the
    // basic plane already shows 2/30.
    nameCharacterLimitText->SetText(Format("{0}/{1}", Utf16Length(inputField->Text()), longestName));
}

void PlayerNameEditorComponent::Describe(TypeDescription<PlayerNameEditorComponent> type) {
    type.Base<Component>()
        .Fields<&PlayerNameEditorComponent::inputField, &PlayerNameEditorComponent::nameCharacterLimitText,
                &PlayerNameEditorComponent::submitButton, &PlayerNameEditorComponent::loadingIcon>();
}
DESCRIBED_TYPE(PlayerNameEditorComponent, "Tarrowby.PlayerNameEditorComponent")

}
