#pragma once

#include "Game/Teams/Founding/ClubTextsForm.h"
#include "Game/Teams/HubPanels.h"

namespace Tarrowby {

class CreateClubAction;

// The form for a new team.
class ClubCreateBindable final : public ClubTextsForm, public IClubCreatePanel {
public:
    // Called before the form is shown.
    void Setup() override { TakeSettingsWidgets(); }
    void Bind() override;
    void Unbind() override { GiveUp(); }
    // Called when the player leaves: no team may be founded after that.
    void GiveUp();

    void OnCreateClubButtonPressed();
    // Locks the form and shows its loading icon. With false, ends both.
    void CreateButtonPressed(bool pressed);
    void CheckReleaseCreateButtonPress();
    // Sets the new team's icon, unless the context says that the icon was chosen for another form.
    void OnSetTeamIcon(Sprite *sprite, const std::string &context);

    static void Describe(TypeDescription<ClubCreateBindable> type);

protected:
    void OnCreated() override;

    void OnTextsAccepted() override;
    void OnTextRefused(Text text) override;
    void OnCheckFailed(Text text) override;

private:
    void ClubCreateActionComplete();
    void ClubCreateActionFail(const std::exception_ptr &error);
    bool AllProfanityResultsReady() const;
    void Tell(const std::string &key, const std::string &argument) const;

    Ref<Image> teamIcon;
    Ref<TextField> nameInputField;
    Ref<TextField> descInputField;
    Ref<TextField> mottoInputField;
    Ref<Label> nameCharacterLimitText;
    Ref<Label> descCharacterLimitText;
    Ref<Label> mottoCharacterLimitText;
    std::string clubNameExistExceptionKey = "clubs_name_exist";
    std::string invalidNameKey = "clubs_name_invalid";
    std::string invalidDescKey = "clubs_desc_invalid";
    std::string invalidMottoKey = "clubs_motto_invalid";
    Ref<Label> createTeamText;
    Ref<Button> createButton;
    Ref<Transform> loadingIcon;

    Ref<CreateClubAction> createClubAction;
    bool createButtonPressed = false;
};

}
