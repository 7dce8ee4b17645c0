#pragma once

#include "Game/Teams/HubPanels.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Puts a team's name together from words, one out of each list.
class ClubEnterTeamNameBindable final : public Norvex::AbstractBindableComponent, public IClubEnterTeamNamePanel {
public:
    // Preselects the words of the team's current name.
    void Setup() override;
    void SetupNameList(int32_t selector);
    void NameDropdownChanged(int32_t selector, int32_t option);
    void SetTeamNameButtonClicked();

    void Bind() override {}
    void Unbind() override;

    static void Describe(TypeDescription<ClubEnterTeamNameBindable> type);

protected:
    void OnCreated() override;

private:
    void NameDropdown0Changed(int option) { NameDropdownChanged(0, option); }
    void NameDropdown1Changed(int option) { NameDropdownChanged(1, option); }
    void NameDropdown2Changed(int option) { NameDropdownChanged(2, option); }
    // Chooses the word in the first dropdown that has it, from the index `first` on. Returns the index after that
    // dropdown, or `first` if none has the word.
    size_t Match(const std::string &word, size_t first);
    void Show(const std::string &name);

    std::vector<Ref<Dropdown>> nameDropdown;
    // The words chosen for the team's name, one in each label.
    std::vector<Ref<Label>> nameLabel;
    Ref<TextField> inputField;
    // The field that gets the finished name, in the form for a new team.
    Ref<TextField> targetInputField;
    Ref<Label> teamNameText;
};

}
