/*
 * Holds what forms with a team's name, description and motto share: counters, locking and a chain
 * of profanity checks. CheckTexts starts the chain, which runs one check at a time and remembers
 * its place in checkedText. It ends in one call to OnTextsAccepted, OnTextRefused or
 * OnCheckFailed, which the deriving form implements, or in none if StopChecks cuts it short. The
 * deriving form must fill inputs and counters before using them.
 */
#include "Game/Teams/Founding/ClubTextsForm.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Settings/ClubTextActions.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

void ClubTextsForm::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (!clubsBindable)
        clubsBindable = GetComponent<ClubsBindable>();
}

int32_t ClubTextsForm::Maximum(Text text) {
    // Works without the service or the configuration, too, by falling back on fixed limits.
    const auto configs = Norvex::Services::Config();
    const ClubsConfig *config = configs ? configs->Get<ClubsConfig>() : nullptr;
    switch (text) {
    case NameText:
        return config ? config->maxClubNameCharCount : 30;
    case DescriptionText:
        return config ? config->maxClubDescCharCount : 300;
    default:
        return config ? config->maxClubDailyMessageCount : 30;
    }
}

const std::string &ClubTextsForm::Written(Text text) const {
    // Static, because the function returns a reference that must outlive the call.
    static const std::string none;
    return inputs[text] ? inputs[text]->Text() : none;
}

void ClubTextsForm::TakeSettingsWidgets() {
    // In the order of the Text values, as the index also picks the field and the counter. Actions
    // that are missing are passed over.
    const std::array<ClubTextAction *, TextCount> widgets{GetComponent<SetClubNameAction>(),
                                                          GetComponent<SetClubDescriptionAction>(),
                                                          GetComponent<SetClubDailyMessageAction>()};
    for (size_t text = 0; text < TextCount; ++text) {
        if (!widgets[text])
            continue;
        widgets[text]->SetInputField(inputs[text].Get());
        widgets[text]->SetCharacterLimit(counters[text].Get());
    }
}

void ClubTextsForm::ShowCount(Text text, std::string_view shown) {
    // Counts UTF-16 units, so an emoji beyond the basic plane counts as two. This only shows the
    // limit and doesn't enforce it.
    if (counters[text])
        counters[text]->SetText(Format("{0}/{1}", Utf16Length(shown), Maximum(text)));
}

void ClubTextsForm::SetReadOnly(bool is) {
    for (const Ref<TextField> &input : inputs)
        if (input)
            input->SetReadOnly(is);
}

bool ClubTextsForm::IsImpossibleName(const std::string &name) const {
    // Must be asked before CheckTexts, which lets an empty name pass unchecked.
    return Trim(name).empty() || LabelTextUtility::IsForeignName(counters[NameText], name);
}

// --- Profanity checks ---

ProfanityCheckAction *ClubTextsForm::CheckOf(size_t text) const {
    switch (text) {
    case NameText:
        return GetComponent<ProfanityTeamNameCheckAction>();
    case DescriptionText:
        return GetComponent<ProfanityDescCheckAction>();
    default:
        return GetComponent<ProfanityMottoCheckAction>();
    }
}

void ClubTextsForm::CheckTeamProfanityFilter(ProfanityCheckAction &check, const std::string &text,
                                             const Action &completed,
                                             const Delegate<void(const std::exception_ptr &)> &failed) {
    // The handlers are added before the check starts, so that an answer given at once isn't
    // missed.
    AddOnce(check.ActionCompleteCB, completed);
    AddOnce(check.ActionFailCB, failed);
    check.CheckProfanityFilter(text);
}

void ClubTextsForm::CheckTexts() {
    // All results are reset before the first check, so that none from an earlier run counts as
    // ready.
    for (size_t text = 0; text < TextCount; ++text)
        CheckOf(text)->ResetResultReady();
    CheckFrom(NameText);
}

void ClubTextsForm::CheckFrom(size_t text) {
    // Returns as soon as a check is started, and OnCheckCompleted resumes with the next text. With
    // an empty description, the name's answer leads to CheckFrom(DescriptionText), which skips on
    // to the motto; the motto's answer leads to CheckFrom(TextCount), where the loop doesn't run
    // and the texts are accepted.
    for (; text < TextCount; ++text) {
        // Set before the check starts, since the handlers aren't told which text they answer for.
        checkedText = Text(text);
        std::string written = Written(checkedText);
        if (text == NameText)
            written = Hub().StripSpacesForValidation(written);
        if (!written.empty() && IsInQuestion(checkedText))
            return CheckTeamProfanityFilter(*CheckOf(text), written, Action(this, &ClubTextsForm::OnCheckCompleted),
                                            Delegate(this, &ClubTextsForm::OnCheckFailure));
        // A skipped text gets no answer, so its result is marked ready here for those who wait for
        // all of them.
        CheckOf(text)->ForceResultReady();
    }
    OnTextsAccepted();
}

void ClubTextsForm::StopChecks() {
    for (size_t text = 0; text < TextCount; ++text) {
        if (ProfanityCheckAction *check = CheckOf(text)) {
            // The handler is built anew and must name the same object and method as in CheckFrom,
            // or it isn't found.
            check->ActionCompleteCB.Remove(Action(this, &ClubTextsForm::OnCheckCompleted));
            check->ActionFailCB.Remove(Delegate(this, &ClubTextsForm::OnCheckFailure));
        }
    }
}

void ClubTextsForm::OnCheckCompleted() {
    // Comes first, because CheckFrom may add the handlers again for the next text, and removing
    // them afterwards would break the chain.
    StopChecks();
    if (CheckOf(checkedText)->IsValid())
        CheckFrom(checkedText + 1);
    else
        OnTextRefused(checkedText);
}

void ClubTextsForm::OnCheckFailure(const std::exception_ptr &) {
    StopChecks();
    OnCheckFailed(checkedText);
}

void ClubTextsForm::Describe(TypeDescription<ClubTextsForm> type) {
    type.Base<AbstractBindableComponent>().Fields<&ClubTextsForm::clubsBindable>();
}
DESCRIBED_TYPE(ClubTextsForm, "Tarrowby.ClubTextsForm")

}
