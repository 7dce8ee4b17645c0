#pragma once

#include "Game/Teams/Founding/ClubTextsForm.h"
#include "Game/Teams/HubPanels.h"

namespace Tarrowby {

class SetClubIconAction;
class ClubTextAction;
class SetClubDailyMessageAction;
class SetClubDescriptionAction;
class SetClubNameAction;

// The form for changing the player's team. Nothing is sent before all texts are accepted, and then only what has
// changed, one thing after another.
class ClubsEditBindable final : public ClubTextsForm, public IClubsEditPanel {
public:
    // Setup is called before the form is shown; Refresh then fills in what the team has.
    void Setup() override;
    void Refresh() override;
    void ProcessClubUser(const ClubUserWrapper &user);
    void Bind() override;
    void Unbind() override {}

    void OnSubmitButtonClicked();
    void OnXButtonClicked();
    void OnSetIconButtonClicked();
    void OnCloseIconPanel();
    // Takes only icons that were chosen for this form.
    void OnSetTeamIcon(Sprite *sprite, const std::string &context);
    void ResetChangeFlags();
    void SetContinueButtonActive(bool active);

    static void Describe(TypeDescription<ClubsEditBindable> type);

protected:
    void OnCreated() override;

    bool IsInQuestion(Text text) const override { return isChanged[text]; }
    void OnTextsAccepted() override;
    void OnTextRefused(Text text) override;
    void OnCheckFailed(Text text) override;

private:
    void SetContinueButtonPressed(bool pressed);
    void CheckChanges(const ClubUserWrapper &user);
    void OnTeamUnknown();
    void LetHimWriteOn();

    std::array<ClubTextAction *, TextCount> Widgets() const;
    std::array<std::string *, TextCount> Caches() const;
    void LetWidgetsRefreshInputs(bool allow);
    void SendFrom(size_t text);
    void StopSending();
    void OnTextSent();
    void OnSendingFailed(const std::exception_ptr &);
    void OnIconActionComplete();
    void OnIconActionFailed(const std::exception_ptr &);

    Ref<TextField> teamNameText;
    Ref<TextField> teamDescText;
    Ref<TextField> teamMottoText;
    Ref<Label> nameCharacterLimitText;
    Ref<Label> descCharacterLimitText;
    Ref<Label> mottoCharacterLimitText;
    Ref<Image> teamIcon;
    Ref<SetClubIconAction> setClubIconAction;
    Ref<SetClubNameAction> setClubNameAction;
    Ref<SetClubDescriptionAction> setClubDescriptionAction;
    Ref<SetClubDailyMessageAction> setClubDailyMessageAction;
    std::string invalidNameKey = "clubs_name_invalid";
    std::string invalidDescKey = "clubs_desc_invalid";
    std::string invalidMottoKey = "clubs_motto_invalid";
    Ref<Button> continueButton;
    Ref<Button> waitingButton;

    // The texts as they came from the team, and as they were when the continue button was pressed.
    std::array<std::string, TextCount> loaded;
    std::array<std::string, TextCount> written;
    std::array<bool, TextCount> isChanged{};
    // The name of a newly chosen icon.
    std::string imageIconSelection;
    bool continueButtonPressed = false;
    Text sentText{};
};

}
