/*
 * Builds a team's name from up to three dropdowns of configured words. Setup fills the lists and
 * preselects the words of the name in targetInputField; each later choice goes into that
 * dropdown's label, and the labels are joined into the name on show. That name stays in inputField
 * until SetTeamNameButtonClicked copies it to targetInputField, so leaving without that click
 * keeps the old name. The labels, not the dropdowns, are what the name is rebuilt from.
 */
#include "Game/Teams/Founding/ClubEnterTeamNameBindable.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"

namespace Tarrowby {

using namespace Norvex;

void ClubEnterTeamNameBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const std::array handlers{Delegate(this, &ClubEnterTeamNameBindable::NameDropdown0Changed),
                              Delegate(this, &ClubEnterTeamNameBindable::NameDropdown1Changed),
                              Delegate(this, &ClubEnterTeamNameBindable::NameDropdown2Changed)};
    // The event passes only the chosen option, so each dropdown gets a handler that knows its
    // index. A fourth dropdown would get none.
    for (size_t i = 0; i < std::min(nameDropdown.size(), handlers.size()); ++i)
        nameDropdown[i]->ValueChanged.Add(handlers[i]);
}

void ClubEnterTeamNameBindable::Unbind() {
    for (const Ref<Dropdown> &selector : nameDropdown)
        selector->ClearOptions();
}

void ClubEnterTeamNameBindable::SetupNameList(int32_t selector) {
    // Starts with one blank option, so index 0 means "no word". It is the only option if the
    // configuration has no entry for this selector.
    std::vector<DropdownOption> options(1);
    const ClubsConfig &config = *Services::Config()->Get<ClubsConfig>();
    if (const ClubsPredefinedNameData *names = config.ClubNames.Find(ToText(selector))) {
        // The upper bound is excluded: 1 and 4 give the words 1, 2 and 3. Words without a
        // translation are left out, so an option's index can't be turned back into its number.
        for (int32_t number = names->UsernameIndexMin; number < names->UsernameIndexMax; ++number)
            if (std::string word = Services::Translation()->Translate(names->LocalizeKey + ToText(number));
                !word.empty())
                options.push_back({std::move(word), {}});
    }
    nameDropdown[size_t(selector)]->SetOptions(std::move(options));
}

void ClubEnterTeamNameBindable::Setup() {
    for (size_t i = 0; i < nameDropdown.size(); ++i) {
        SetupNameList(int32_t(i));
        // Without notifying, as NameDropdownChanged would otherwise rebuild the shown name from
        // half-filled labels.
        nameDropdown[i]->SetValueWithoutNotify(0);
        nameLabel[i]->SetText("");
    }
    const std::string name = targetInputField->Text();
    // Shows the whole name, even words that no list has. Those vanish at the next choice, when the
    // name is rebuilt from the labels.
    Show(name);
    size_t next = 0;
    for (const std::string &word : Split(name, ' ')) {
        // An empty word would match the blank option, so the matching ends here.
        if (word.empty())
            break;
        // Words are matched from left to right: if the first is found in dropdown 1, the second is
        // looked for from dropdown 2 on, and dropdown 0 stays blank. A word that isn't found uses
        // up no dropdown.
        next = Match(word, next);
    }
}

size_t ClubEnterTeamNameBindable::Match(const std::string &word, size_t first) {
    for (size_t i = first; i < nameDropdown.size(); ++i) {
        const std::vector<DropdownOption> &options = nameDropdown[i]->Options();
        const auto found = std::ranges::find(options, word, &DropdownOption::text);
        if (found == options.end())
            continue;
        nameDropdown[i]->SetValueWithoutNotify(int(found - options.begin()));
        nameLabel[i]->SetText(word);
        if (EventSystem *events = EventSystem::Current())
            events->SetSelectedObject(nameDropdown[i]->Host());
        return i + 1;
    }
    return first;
}

void ClubEnterTeamNameBindable::NameDropdownChanged(int32_t selector, int32_t option) {
    const std::vector<DropdownOption> &options = nameDropdown[size_t(selector)]->Options();
    // A negative option becomes a huge number in the cast, so this one test covers both ends.
    if (size_t(option) >= options.size())
        return;
    nameLabel[size_t(selector)]->SetText(options[size_t(option)].text);
    std::vector<std::string> words;
    // Blank labels are skipped so that they leave no extra space: "Red", "" and "Foxes" give "Red
    // Foxes".
    for (const Ref<Label> &label : nameLabel)
        if (!label->Text().empty())
            words.push_back(label->Text());
    Show(Join(" ", words));
}

void ClubEnterTeamNameBindable::Show(const std::string &name) {
    inputField->SetText(name);
    teamNameText->SetText(name);
}

void ClubEnterTeamNameBindable::SetTeamNameButtonClicked() {
    GetComponent<ClubsBindable>()->SetAnimatorTrigger("TeamName_Hide");
    targetInputField->SetText(inputField->Text());
}

void ClubEnterTeamNameBindable::Describe(TypeDescription<ClubEnterTeamNameBindable> type) {
    using Self = ClubEnterTeamNameBindable;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::nameDropdown, &Self::nameLabel, &Self::inputField, &Self::targetInputField,
                &Self::teamNameText>()
        .Methods<&Self::SetTeamNameButtonClicked>();
}
DESCRIBED_TYPE(ClubEnterTeamNameBindable, "Tarrowby.ClubEnterTeamNameBindable")

}
