/*
 * Shows the device group that this device belongs to, and lets the user change it or clear its
 * markings. Each change turns the controls off, sends a request and ends in
 * RefreshDeviceGroupInfo, whose answer reaches ShowDeviceGroups and turns them on again. The last
 * known groups and currentDeviceGroupName are the state that these steps share. Answers that touch
 * the dialog go through IfShown, because the user may have closed it while a request was under
 * way.
 */
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/LiveOps/OwnDeviceGroup.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"

#include <algorithm>

// The part of the user's settings that says which device group this device belongs to.
namespace LevelEditor {

using GroupPtr = std::shared_ptr<TavroDeviceGroup>;
using Norvex::InfoType;

static constexpr std::string_view noGroup = PexlarFuncRPC::NoNamespace;

// Returns the manager of the game's environment, even while the tools work in another one.
static PexlarTavroManager &OfTheGame() {
    return *PexlarTavroManager::For(PexlarTavroManager::EnvironmentType::Production);
}

// Prefers the text that came with the answer, and falls back to the general error message.
static std::string TextOf(const PexlarError &result) {
    return result.data.IsText() ? std::string(result.data.AsText()) : result.ErrorMessage();
}

void DialogUserSettings::SetTavroButtonsEnable(bool enabled) {
    for (Selectable *control :
         std::initializer_list<Selectable *>{deviceGroupClearMarkingsButton.Get(), deviceGroupRefreshButton.Get(),
                                             deviceGroupNameCombo.Get(), deviceGroupInputField.Get()})
        control->SetInteractable(enabled);
    // With the controls off, Return no longer applies the settings in the middle of a request,
    // while Escape still cancels.
    GetComponent<Norvex::DesktopDialog>()->SetKeyMapping(Keys(enabled));
}

void DialogUserSettings::SetCurrentDeviceGroup(const std::string &name) {
    currentDeviceGroupName = name;
    // Both controls are set without notifying, so that showing a group isn't taken for a choice by
    // the user.
    deviceGroupInputField->SetTextWithoutNotify(name == noGroup ? "" : name);
    // A name that isn't in the list selects item 0, which ShowDeviceGroups reserves for noGroup.
    deviceGroupNameCombo->SetSelectedIndexWithoutNotify(std::max(deviceGroupNameCombo->FindItem(name), 0));
}

void DialogUserSettings::RefreshDeviceGroupInfo() {
    // The error color is the starting point. ShowDeviceGroups replaces it only once it has found
    // the device's own group, so its other messages keep this color.
    deviceGroupStatus->SetColor(Norvex::DesktopStyle::Current().colors.error);
    if (!PexlarTavroManager::GetDeviceIdentifier().IsValid())
        ShowMessage("No Tavro device identifier found", InfoType::Error);
    OfTheGame().GetAPIDeviceGroups()->Then(IfShown([this](const PexlarError &listed) { ShowDeviceGroups(listed); }));
}

void DialogUserSettings::ShowDeviceGroups(const PexlarError &listed) {
    // Comes before the check for errors, so that the user can try again after a failed request.
    SetTavroButtonsEnable();
    if (!listed.NoError()) {
        SetCurrentDeviceGroup(std::string(noGroup));
        return deviceGroupStatus->SetText(TextOf(listed));
    }
    // If the answer holds no groups, the list from the previous answer stays in use.
    if (const auto *const groups = listed.data.Unbox<DeviceGroups>())
        tavroAPIDeviceGroups = *groups;
    // Must stay the first entry, since SetCurrentDeviceGroup falls back to index 0.
    std::vector<std::string> names{std::string(noGroup)};
    for (const GroupPtr &group : tavroAPIDeviceGroups)
        names.push_back(group->Name.value_or(""));
    deviceGroupNameCombo->SetTexts(names);

    const GroupPtr own = FindOwnDeviceGroup(tavroAPIDeviceGroups);
    SetCurrentDeviceGroup(own ? own->Name.value_or("") : std::string(noGroup));
    if (!own)
        return deviceGroupStatus->SetText("No device group set; Choose one from dropdown or create new one");
    deviceGroupStatus->SetText(Format("id={0}; {1} marked; {2} Ostrel(s); deviceId={3}", own->Id.value_or(""),
                                      own->NumMarked(), own->Ostrels ? own->Ostrels->size() : 0,
                                      PexlarTavroManager::GetDeviceIdentifier().ToString()));
    deviceGroupStatus->SetColor(Norvex::DesktopStyle::Current().colors.success);
}

void DialogUserSettings::ShowGroupResult(const PexlarError &result, std::string_view failure, std::string_view success,
                                         const std::string &group) const {
    // This error means that there was no group to leave or to join, so no message is shown.
    if (result.errorType == PexlarError::ErrorType::InvalidFilename)
        return;
    // The parameter success is a prefix and failure a format. With the group "Testers", the prefix
    // "Device group created/updated: " gives "Device group created/updated: Testers".
    if (result.NoError())
        ShowMessage(Format("{0}{1}", success, group));
    else
        ShowMessage(Format(failure, TextOf(result)), InfoType::Error);
}

void DialogUserSettings::OnChangeTavroDeviceGroup() {
    const std::string typed(Trim(deviceGroupInputField->Text()));
    const std::string name = typed.empty() ? std::string(noGroup) : typed;
    if (name == currentDeviceGroupName)
        return;
    if (name.size() < 5)
        return ShowMessage(Format("Invalid name: {0}; must be at least 5 characters", name), InfoType::Error);
    // The requests use an empty name for no group. Going from noGroup to "Testers" gives an empty
    // left and "Testers" as joined.
    const std::string left = currentDeviceGroupName == noGroup ? "" : currentDeviceGroupName;
    const std::string joined = name == noGroup ? "" : name;
    ShowMessage(Format("Removing: {0}  Creating/Updating: {1}", left, joined));
    SetTavroButtonsEnable(false);

    // Refreshes after a failure too, since only the refresh turns the controls on again.
    const auto showJoined = IfShown([this, joined](const PexlarError &result) {
        ShowGroupResult(result, "Device group creation failed: {0}", "Device group created/updated: ", joined);
        RefreshDeviceGroupInfo();
    });
    const auto showLeft = IfShown([this, left](const PexlarError &result) {
        ShowGroupResult(result, "Device group removal failed: {0}",
                        "Device Identifier removed from Device group: ", left);
    });
    // The device changes groups even if the user closes the dialog meanwhile.
    OfTheGame().RemoveIdentifierFromDeviceGroup(left)->Then([=](const PexlarError &result) {
        showLeft(result);
        OfTheGame().CreateDeviceGroup(joined)->Then([=](const PexlarError &created) {
            OfTheGame().deviceGroupUpdateArtifacts().ClearPrevMarkingsHash();
            showJoined(created);
        });
    });
}

void DialogUserSettings::OnOpenDeviceGroupURL() {
    if (!OpenOwnDeviceGroup(OfTheGame(), tavroAPIDeviceGroups))
        ShowMessage("Can't open device group: " + currentDeviceGroupName, InfoType::Error);
}

void DialogUserSettings::OnRefreshDeviceGroupInfo() {
    SetTavroButtonsEnable(false);
    RefreshDeviceGroupInfo();
}

void DialogUserSettings::OnClearTavroMarkings() {
    SetTavroButtonsEnable(false);
    // Sends a marking in which nothing but the enabled flag is set, to replace the present ones.
    PexlarDeviceGroupMarking nothing;
    nothing.enabled = true;
    const auto onCleared = [this](const PexlarError &result) {
        if (!result.NoError())
            ShowMessage(TextOf(result), InfoType::Error);
        // Runs after an error as well, or the controls would stay off.
        RefreshDeviceGroupInfo();
    };
    OfTheGame().UpdateDeviceGroupMarkings(nothing, currentDeviceGroupName, true)->Then(IfShown(onCleared));
}

}
