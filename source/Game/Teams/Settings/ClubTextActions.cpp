/*
 * Edits one text of the club, with the derived classes supplying the storage, the limit and the
 * request. Typing goes through OnTextChange, which either accepts the text into Cache or puts the
 * last accepted one back, and Run sends what Cache holds. The hasNewText flag guards the player's
 * typing against a club that loads later.
 */
#include "Game/Teams/Settings/ClubTextActions.h"

#include "Game/Configuration/ClubsConfig.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

void ClubTextAction::SetInputField(TextField *input) {
    inputField = input;
    // The flag belongs to the previous field. This is the only place that clears it, so it stays
    // set even after the text has been sent.
    hasNewText = false;
    Cache() = input ? input->Text() : "";
}

void ClubTextAction::ClubUserSet(const ClubUserWrapper &user) {
    SetStatus(user.CurrentClub ? user.CurrentClub->Name : "No Club");
    if (!AllowUpdateInputOnUserSet || hasNewText)
        return;
    Cache() = user.CurrentClub ? TextOf(*user.CurrentClub) : "";
    if (inputField && !Cache().empty())
        inputField->SetTextWithoutNotify(Cache());
    ShowCount(Cache());
}

void ClubTextAction::OnTextChange() {
    if (!inputField)
        return;
    // Length is counted in UTF-16 units, so many emoji count as two. With a limit of 15, a text of
    // 16 is replaced by the accepted one. A negative limit is raised to 0, because the cast would
    // turn it into a huge number.
    if (Utf16Length(inputField->Text()) > size_t(std::max(Maximum(), 0))) {
        inputField->SetTextWithoutNotify(Cache());
        return;
    }
    hasNewText = true;
    Cache() = inputField->Text();
    ShowCount(Cache());
}

void ClubTextAction::ShowCount(std::string_view text) {
    if (characterLimitText)
        characterLimitText->SetText(Format("{0}/{1}", Utf16Length(text), ShownMaximum()));
}

ServiceAction::Request ClubTextAction::Run() {
    // Copied, since typing may change Cache before the reply arrives.
    const std::string sent = Cache();
    return Send(sent)->Then(Action(this, [this, sent] { SetStatus(std::string(SuccessStatus()) + sent); }));
}

int32_t SetClubNameAction::Maximum() const { return Config().maxClubNameCharCount; }
int32_t SetClubDescriptionAction::Maximum() const { return Config().maxClubDescCharCount; }
int32_t SetClubDailyMessageAction::Maximum() const { return Config().maxClubDailyMessageCount; }

void ClubTextAction::Describe(TypeDescription<ClubTextAction> type) {
    type.Base<ClubsActionUIWidget>().Fields<&ClubTextAction::inputField, &ClubTextAction::characterLimitText>();
}
void SetClubNameAction::Describe(TypeDescription<SetClubNameAction> type) {
    type.Base<ClubTextAction>().Methods<&SetClubNameAction::SubmitName, &SetClubNameAction::OnNameTextChange>();
}
void SetClubDescriptionAction::Describe(TypeDescription<SetClubDescriptionAction> type) {
    type.Base<ClubTextAction>()
        .Methods<&SetClubDescriptionAction::SubmitDescription, &SetClubDescriptionAction::OnDescTextChange>();
}
void SetClubDailyMessageAction::Describe(TypeDescription<SetClubDailyMessageAction> type) {
    type.Base<ClubTextAction>()
        .Methods<&SetClubDailyMessageAction::SubmitMotto, &SetClubDailyMessageAction::OnMessageChange>();
}
DESCRIBED_TYPE(ClubTextAction, "Tarrowby.ClubTextAction")
DESCRIBED_TYPE(SetClubNameAction, "Tarrowby.SetClubNameAction")
DESCRIBED_TYPE(SetClubDescriptionAction, "Tarrowby.SetClubDescriptionAction")
DESCRIBED_TYPE(SetClubDailyMessageAction, "Tarrowby.SetClubDailyMessageAction")

}
