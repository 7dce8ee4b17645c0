/*
 * Fills a form with the current club's values and, on submit, finds what differs, has it checked
 * and sends it. Refresh loads the club into loaded; the submit button copies the fields into
 * written and marks differences in isChanged. After the checks SendFrom sends one text at a time,
 * each completion starting the next, and the icon goes last. continueButtonPressed stays true for
 * that whole run, and answers about the club that arrive after it has ended are dropped.
 */
#include "Game/Teams/Founding/ClubsEditBindable.h"

#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Founding/ClubsSetTeamIconBindable.h"
#include "Game/Teams/Settings/ClubSettingsActions.h"
#include "Game/Teams/Settings/ClubTextActions.h"
#include "Game/Teams/TeamIcons.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

template <typename T>
static void FindBeside(const Component &component, Ref<T> &reference) {
    if (!reference)
        reference = component.GetComponent<T>();
}

void ClubsEditBindable::OnCreated() {
    ClubTextsForm::OnCreated();
    // The three arrays follow the order of the Text enum: name, description, daily message.
    // loaded, Widgets and Caches do the same, so a swapped entry would mix up the texts.
    inputs = {teamNameText, teamDescText, teamMottoText};
    counters = {nameCharacterLimitText, descCharacterLimitText, mottoCharacterLimitText};
    invalidKeys = {invalidNameKey, invalidDescKey, invalidMottoKey};
    FindBeside(*this, setClubIconAction);
    FindBeside(*this, setClubNameAction);
    FindBeside(*this, setClubDescriptionAction);
    FindBeside(*this, setClubDailyMessageAction);
    if (auto *chooser = GetComponent<ClubsSetTeamIconBindable>())
        chooser->SelectIconCallback.Add(Delegate(this, &ClubsEditBindable::OnSetTeamIcon));
}

// --- The team's current values ---

void ClubsEditBindable::Setup() {
    for (size_t text = 0; text < TextCount; ++text)
        ShowCount(Text(text), "");
    TakeSettingsWidgets();
    imageIconSelection.clear();
}

void ClubsEditBindable::Bind() {
    // The reset comes first because it forgets the chosen icon, and ProcessClubUser shows the
    // team's icon only while none is chosen.
    ResetChangeFlags();
    Refresh();
}

void ClubsEditBindable::Refresh() {
    ServiceRef<ClubsServiceWrapper>()->CurrentClubUser()->Then(Delegate(this, &ClubsEditBindable::ProcessClubUser));
}

void ClubsEditBindable::ProcessClubUser(const ClubUserWrapper &user) {
    if (!user.CurrentClub)
        return;
    const ClubsSdk::Club &club = *user.CurrentClub;
    loaded = {club.Name, club.Description, club.Motto};
    const std::array caches = Caches();
    for (size_t text = 0; text < TextCount; ++text) {
        // A field with new text keeps it, but loaded has changed already, so submit compares with
        // the team's latest value. With "Hawks" typed and "Foxes" arriving, the field stays
        // "Hawks" and loaded becomes "Foxes".
        if (const ClubTextAction *widget = Widgets()[text]; widget && widget->HasNewText())
            continue;
        if (inputs[text])
            inputs[text]->SetTextWithoutNotify(loaded[text]);
        if (caches[text])
            *caches[text] = loaded[text];
        ShowCount(Text(text), loaded[text]);
    }
    // An icon that was chosen meanwhile stays.
    TeamIcons::Load(club.Image, true, {this, [this](Sprite *sprite) {
                                           if (teamIcon && imageIconSelection.empty())
                                               teamIcon->SetSprite(sprite);
                                       }});
}

// Returns the form to rest. The callbacks go first, so that an answer to an earlier submit can't
// continue the chain. StopSending only removes callbacks; it doesn't recall a request.
void ClubsEditBindable::ResetChangeFlags() {
    StopChecks();
    StopSending();
    imageIconSelection.clear();
    isChanged = {};
    SetContinueButtonPressed(false);
    LetWidgetsRefreshInputs(true);
}

// --- The buttons ---

void ClubsEditBindable::SetContinueButtonActive(bool active) {
    if (continueButton)
        continueButton->Host()->SetActive(active);
    if (waitingButton)
        waitingButton->Host()->SetActive(!active);
}

void ClubsEditBindable::SetContinueButtonPressed(bool pressed) {
    continueButtonPressed = pressed;
    SetReadOnly(pressed);
    SetContinueButtonActive(!pressed);
}

void ClubsEditBindable::OnXButtonClicked() { Hub().SetAnimatorTrigger("EditTeam_Hide"); }

void ClubsEditBindable::OnSetIconButtonClicked() {
    Hub().SetAnimatorTrigger("EditTeam_Hide");
    Hub().SetAnimatorTrigger("Icon_Show");
}

void ClubsEditBindable::OnCloseIconPanel() {
    Hub().SetAnimatorTrigger("Icon_Hide");
    Hub().SetAnimatorTrigger("EditTeam_Show");
}

void ClubsEditBindable::OnSetTeamIcon(Sprite *sprite, const std::string &context) {
    // The context is "Clubs_" and the state in which the icon was picked. One picked while
    // founding a team comes as "Clubs_ChooseIconCreateClub" and is ignored.
    if (context != "Clubs_ChooseIconEditClub")
        return;
    imageIconSelection = sprite->Name();
    if (teamIcon)
        teamIcon->SetSprite(sprite);
    Hub().SetAnimatorTrigger("Icon_Hide");
}

// --- Checking the changes ---

void ClubsEditBindable::OnSubmitButtonClicked() {
    // A second press during a run would overwrite written and isChanged while SendFrom still needs
    // them.
    if (continueButtonPressed)
        return;
    SetContinueButtonPressed(true);
    const std::array caches = Caches();
    for (size_t text = 0; text < TextCount; ++text) {
        // SendFrom later sends this copy, not the fields. If only the description differs from
        // loaded, isChanged becomes {false, true, false}, and the other two texts are neither
        // checked nor sent.
        written[text] = Written(Text(text));
        isChanged[text] = written[text] != loaded[text];
        if (caches[text])
            *caches[text] = written[text];
    }
    // Nothing has to be sent, so the form closes as it does after a success.
    if (imageIconSelection.empty() && std::ranges::none_of(isChanged, std::identity()))
        return OnIconActionComplete();
    const auto user = ServiceRef<ClubsServiceWrapper>()->CurrentClubUser();
    user->Then(Delegate(this, &ClubsEditBindable::CheckChanges));
    user->Catch({this, [this](const std::exception_ptr &) { OnTeamUnknown(); }});
}

void ClubsEditBindable::CheckChanges(const ClubUserWrapper &user) {
    // If the player has left the screen meanwhile, the button is no longer pressed.
    if (!continueButtonPressed)
        return;
    // An unchanged name isn't tested, so an old name that IsImpossibleName would refuse doesn't
    // block a new description.
    if (!user.CurrentClub)
        OnTeamUnknown();
    else if (isChanged[NameText] && IsImpossibleName(written[NameText]))
        OnTextRefused(NameText);
    else
        CheckTexts();
}

void ClubsEditBindable::OnTeamUnknown() {
    // A failed request gets here without passing CheckChanges, so the flag is tested here too.
    if (!continueButtonPressed)
        return;
    Hub().ShowMessageOperationFailed(1, true);
    SetContinueButtonPressed(false);
}

void ClubsEditBindable::OnTextRefused(Text text) {
    const std::string message = Services::Translation()->Translate(invalidKeys[text], written[text]);
    Hub().ShowOverlayMessage(message, ClubsBindable::SHOW_MSG_3S);
    LetHimWriteOn();
}

// Called if the check itself has failed. The text may be fine, so the player can try again.
void ClubsEditBindable::OnCheckFailed(Text) {
    Hub().CheckConnectionShowMessage(true);
    LetHimWriteOn();
}

// Lets the player go on writing, and keeps what he has written.
void ClubsEditBindable::LetHimWriteOn() {
    // This stays off until ResetChangeFlags turns it on again, so the player's text survives the
    // time between two attempts.
    LetWidgetsRefreshInputs(false);
    SetContinueButtonPressed(false);
}

// --- Sending the changes ---

void ClubsEditBindable::OnTextsAccepted() {
    LetWidgetsRefreshInputs(false);
    SendFrom(NameText);
}

std::array<ClubTextAction *, ClubTextsForm::TextCount> ClubsEditBindable::Widgets() const {
    return {setClubNameAction.Get(), setClubDescriptionAction.Get(), setClubDailyMessageAction.Get()};
}

// An entry is null exactly where Widgets has a null, since both test the same references. SendFrom
// relies on this when it writes through the pointer.
std::array<std::string *, ClubTextsForm::TextCount> ClubsEditBindable::Caches() const {
    return {setClubNameAction ? &setClubNameAction->cachedName : nullptr,
            setClubDescriptionAction ? &setClubDescriptionAction->cachedDescription : nullptr,
            setClubDailyMessageAction ? &setClubDailyMessageAction->cachedMessage : nullptr};
}

void ClubsEditBindable::LetWidgetsRefreshInputs(bool allow) {
    for (ClubTextAction *widget : Widgets())
        if (widget)
            widget->AllowUpdateInputOnUserSet = allow;
}

// Starts at most one request per call, and OnTextSent goes on behind the text that was sent. If
// name and daily message changed, SendFrom(0) sends the name, SendFrom(1) skips the description
// and sends the message, and SendFrom(3) skips the loop and turns to the icon.
void ClubsEditBindable::SendFrom(size_t text) {
    for (; text < TextCount; ++text) {
        ClubTextAction *widget = Widgets()[text];
        if (!isChanged[text] || !widget)
            continue;
        // Set before ExecuteAction, since both callbacks read sentText to know which text the
        // answer belongs to.
        sentText = Text(text);
        *Caches()[text] = written[text];
        widget->ActionCompleteCB.Add(Action(this, &ClubsEditBindable::OnTextSent));
        widget->ActionFailCB.Add(Delegate(this, &ClubsEditBindable::OnSendingFailed));
        return widget->ExecuteAction();
    }
    if (imageIconSelection.empty() || !setClubIconAction)
        return OnIconActionComplete();
    setClubIconAction->ActionCompleteCB.Add(Action(this, &ClubsEditBindable::OnIconActionComplete));
    setClubIconAction->ActionFailCB.Add(Delegate(this, &ClubsEditBindable::OnIconActionFailed));
    setClubIconAction->SetIconName(imageIconSelection, true);
}

// Removes the callbacks from all widgets, whichever was sending. They are attached only while a
// request runs, so a widget that is used in another way doesn't move the chain on.
void ClubsEditBindable::StopSending() {
    for (ClubTextAction *widget : Widgets()) {
        if (!widget)
            continue;
        widget->ActionCompleteCB.Remove(Action(this, &ClubsEditBindable::OnTextSent));
        widget->ActionFailCB.Remove(Delegate(this, &ClubsEditBindable::OnSendingFailed));
    }
    if (setClubIconAction) {
        setClubIconAction->ActionCompleteCB.Remove(Action(this, &ClubsEditBindable::OnIconActionComplete));
        setClubIconAction->ActionFailCB.Remove(Delegate(this, &ClubsEditBindable::OnIconActionFailed));
    }
}

void ClubsEditBindable::OnTextSent() {
    StopSending();
    SendFrom(sentText + 1);
}

void ClubsEditBindable::OnSendingFailed(const std::exception_ptr &error) {
    StopSending();
    // A ClubException counts as a refusal of this text, any other error as a failed attempt. Texts
    // sent earlier in the run aren't taken back.
    if (ClubsSdk::ClubException::In(error))
        OnTextRefused(sentText);
    else
        OnCheckFailed(sentText);
}

// The common end of a run, also reached if nothing had changed or no icon was chosen.
void ClubsEditBindable::OnIconActionComplete() {
    Hub().SetAnimatorTrigger("EditTeam_Hide");
    ResetChangeFlags();
}

// Unlike a refused text, a failed icon is forgotten: ResetChangeFlags clears the selection, so the
// player has to choose again. The form isn't hidden.
void ClubsEditBindable::OnIconActionFailed(const std::exception_ptr &) {
    Hub().ShowMessageOperationFailed(1, true);
    ResetChangeFlags();
}

void ClubsEditBindable::Describe(TypeDescription<ClubsEditBindable> type) {
    using Self = ClubsEditBindable;
    type.Base<ClubTextsForm>()
        .Fields<&Self::teamNameText, &Self::teamDescText, &Self::teamMottoText, &Self::nameCharacterLimitText,
                &Self::descCharacterLimitText, &Self::mottoCharacterLimitText, &Self::teamIcon,
                &Self::setClubIconAction, &Self::setClubNameAction, &Self::setClubDescriptionAction,
                &Self::setClubDailyMessageAction, &Self::invalidNameKey, &Self::invalidDescKey, &Self::invalidMottoKey,
                &Self::continueButton, &Self::waitingButton>()
        .Methods<&Self::OnSubmitButtonClicked, &Self::OnXButtonClicked, &Self::OnSetIconButtonClicked,
                 &Self::OnCloseIconPanel, &Self::SetContinueButtonActive>();
}
DESCRIBED_TYPE(ClubsEditBindable, "Tarrowby.ClubsEditBindable")

}
