/*
 * Runs the form that founds a team. A press of the create button locks the form, turns away an
 * impossible name and hands the three texts to the checks of ClubTextsForm, which answer through
 * OnTextsAccepted, OnTextRefused or OnCheckFailed. Each of these unlocks the form, but only
 * acceptance starts CreateClubAction, whose callbacks then open the chat or deal with the failure.
 * OnCreated must run first, since it fills the arrays and hooks up the callbacks that the rest
 * relies on.
 */
#include "Game/Teams/Founding/ClubCreateBindable.h"

#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Founding/ClubsSetTeamIconBindable.h"
#include "Game/Teams/Settings/CreateClubAction.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

void ClubCreateBindable::OnCreated() {
    ClubTextsForm::OnCreated();
    // A Text value indexes all three arrays, so each must list name, description and motto in the
    // order of that enumeration.
    inputs = {nameInputField, descInputField, mottoInputField};
    counters = {nameCharacterLimitText, descCharacterLimitText, mottoCharacterLimitText};
    invalidKeys = {invalidNameKey, invalidDescKey, invalidMottoKey};
    // This action must be present, as it is used without a test. The icon chooser and the button
    // may be missing.
    createClubAction = GetComponent<CreateClubAction>();
    createClubAction->ActionCompleteCB.Add(Action(this, &ClubCreateBindable::ClubCreateActionComplete));
    createClubAction->ActionFailCB.Add(Delegate(this, &ClubCreateBindable::ClubCreateActionFail));
    if (auto *chooser = GetComponent<ClubsSetTeamIconBindable>())
        chooser->SelectIconCallback.Add(Delegate(this, &ClubCreateBindable::OnSetTeamIcon));
    if (createButton)
        createButton->Clicked.Add(Delegate(this, &ClubCreateBindable::OnCreateClubButtonPressed));
}

void ClubCreateBindable::Bind() {
    for (size_t text = 0; text < TextCount; ++text) {
        if (inputs[text])
            inputs[text]->SetTextWithoutNotify("");
        // The field was emptied without notifying, so the counter is set by hand: to "0/30" for
        // the name if there is no configuration.
        ShowCount(Text(text), "");
    }
    if (createTeamText)
        createTeamText->SetText(Services::Translation()->Translate("create_button"));
    CreateButtonPressed(false);
}

void ClubCreateBindable::GiveUp() {
    // Takes the handlers off, so that a check still under way can't reach OnTextsAccepted and
    // found a team after the player has left.
    StopChecks();
    CreateButtonPressed(false);
}

void ClubCreateBindable::CreateButtonPressed(bool pressed) {
    createButtonPressed = pressed;
    SetReadOnly(pressed);
    Hub().ShowLoadingIcon(loadingIcon.Get(), pressed, nullptr);
}

// --- Creating the team ---

void ClubCreateBindable::OnCreateClubButtonPressed() {
    if (createButtonPressed)
        return;
    // The lock comes before the checks because CheckTexts can finish at once: if no text needs a
    // check, OnTextsAccepted unlocks the form within that call, and a lock set afterwards would
    // stay.
    CreateButtonPressed(true);
    if (!IsImpossibleName(createClubAction->ClubName()))
        return CheckTexts();
    Tell(invalidNameKey, "");
    CreateButtonPressed(false);
}

void ClubCreateBindable::OnTextRefused(Text text) {
    Tell(invalidKeys[text], Written(text));
    CreateButtonPressed(false);
}

void ClubCreateBindable::OnCheckFailed(Text) {
    // A failed check says nothing about the text, so no team is founded and the player can press
    // the button again.
    Hub().CheckConnectionShowMessage(false);
    CreateButtonPressed(false);
}

void ClubCreateBindable::OnTextsAccepted() {
    CreateButtonPressed(false);
    createClubAction->ExecuteAction();
}

bool ClubCreateBindable::AllProfanityResultsReady() const {
    // Texts that were skipped don't hold this up, since CheckFrom forces their results ready.
    return std::ranges::all_of(GetComponents<ProfanityCheckAction>(), &ProfanityCheckAction::resultReady);
}

void ClubCreateBindable::CheckReleaseCreateButtonPress() {
    if (AllProfanityResultsReady())
        CreateButtonPressed(false);
}

// --- Success and failure ---

void ClubCreateBindable::ClubCreateActionComplete() {
    ServiceRef<ClubsServiceWrapper>()->RefreshUserData();
    Hub().ShowChat(true);
}

void ClubCreateBindable::ClubCreateActionFail(const std::exception_ptr &error) {
    Console::Error(MessageOf(error));
    const auto refusal = ClubsSdk::ClubException::In(error);
    // The refusal is tested first in each branch, because other kinds of errors have none. A
    // failure that fits no branch is only logged.
    if (refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::ClubNameAlreadyExistsError)
        Tell(clubNameExistExceptionKey, createClubAction->ClubName());
    else if (Kelvane::CommonSdk::IsFailureOf<ArgumentMissingError>(error))
        Tell(invalidNameKey, createClubAction->ClubName());
    else if (refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserInAnotherClubError)
        // An earlier try has succeeded, but its answer was lost.
        Hub().ReprocessClubUser();
}

void ClubCreateBindable::Tell(const std::string &key, const std::string &argument) const {
    Hub().ShowMessage(Services::Translation()->Translate(key, argument), ClubsBindable::SHOW_MSG_3S, false);
}

// --- The icon ---

void ClubCreateBindable::OnSetTeamIcon(Sprite *sprite, const std::string &context) {
    if (context != "Clubs_ChooseIconCreateClub")
        return;
    if (teamIcon)
        teamIcon->SetSprite(sprite);
    // The action gets the sprite's name rather than the sprite, so a sprite must be given even if
    // the form has no teamIcon.
    createClubAction->ClubIconName = sprite->Name();
    Hub().SetAnimatorTrigger("Icon_Hide");
}

void ClubCreateBindable::Describe(TypeDescription<ClubCreateBindable> type) {
    using Self = ClubCreateBindable;
    type.Base<ClubTextsForm>()
        .Fields<&Self::teamIcon, &Self::nameInputField, &Self::descInputField, &Self::mottoInputField,
                &Self::nameCharacterLimitText, &Self::descCharacterLimitText, &Self::mottoCharacterLimitText,
                &Self::clubNameExistExceptionKey, &Self::invalidNameKey, &Self::invalidDescKey, &Self::invalidMottoKey,
                &Self::createTeamText, &Self::createButton, &Self::loadingIcon>()
        .Methods<&Self::GiveUp, &Self::CreateButtonPressed, &Self::CheckReleaseCreateButtonPress>();
}
DESCRIBED_TYPE(ClubCreateBindable, "Tarrowby.ClubCreateBindable")

}
