/*
 * Opens the dialog for the user's settings, fills it from the stored settings and writes them back
 * when the user applies them. Open creates the dialog and calls init, which fills the roles and
 * one tab for each part of the configuration that has a tab heading. These parts supply hooks that
 * fill their page and later apply it, and prefs links each tab to its hooks by index.
 * ApplySettings collects the changes, saves them and then tells the listeners of
 * OnAppliedSettings. The flags for follow-up work are shared by the whole process, so that hooks
 * can set them without knowing the dialog.
 */
#include "LevelEditor/UserSettings/DialogUserSettings.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/UserSettings/CopiedPages.h"
#include "LevelEditor/UserSettings/PexlarReleaseNotesManager.h"
#include "LevelEditor/Workbench/UserSandbox.h"

#include <algorithm>

namespace LevelEditor {

using Norvex::DesktopDialog;
using Norvex::DesktopTab;
using Norvex::DesktopTabs;
using Norvex::DialogSettings;

// --- Applying: shared state ---

namespace {

struct Applying {
    Signal<DialogUserSettings, const DialogUserSettings::Applied &> applied;
    bool updatesCanvasScale = false;
    bool fixesRootProjectContext = false;
};
// With constinit, this object is initialized before any code runs, so it can be used during the
// startup of other files.
constinit ProcessWide<Applying> applying;

}

Signal<DialogUserSettings, const DialogUserSettings::Applied &> &DialogUserSettings::OnAppliedSettings() {
    return applying.Get().applied;
}
// This accessor and the next return references: a hook sets the flag through them, and
// ApplySettings reads it after the last hook.
bool &DialogUserSettings::UpdateCanvasScale() { return applying.Get().updatesCanvasScale; }
bool &DialogUserSettings::FixupRootProjectContext() { return applying.Get().fixesRootProjectContext; }

// --- Filling the dialog ---

// The name of the button that each key presses; "None" for no button.
std::map<KeyCode, std::string> DialogUserSettings::Keys(bool areOn) {
    return {{KeyCode::Return, std::string(areOn ? DialogSettings::BUTTON_APPLY : "None")},
            {KeyCode::Escape, std::string(DialogSettings::BUTTON_CANCEL)}};
}

DialogUserSettings *DialogUserSettings::Open(Canvas *canvas, const AssetTypeInfo *releaseNotesOf) {
    PexlarConfig *const config = PexlarConfig::Instance();
    const std::string apply(DialogSettings::BUTTON_APPLY), cancel(DialogSettings::BUTTON_CANCEL);
    // The button's action has to be in the settings before the dialog exists. It therefore holds
    // this shared slot, which is filled once the dialog is open.
    const auto own = std::make_shared<Ref<DialogUserSettings>>();
    DialogSettings settings;
    settings.title = "User Settings";
    settings.message = "";
    settings.canvas = canvas;
    settings.focusButton = apply;
    settings.keyboardButtonNameMapping = Keys(true);
    const auto takeOver = [own] {
        (*own)->ApplySettings();
        // The result is true whether or not anything changed; listeners learn of that through
        // OnAppliedSettings.
        return true;
    };
    settings.actions = {{apply, DialogSettings::Action(takeOver)}, {cancel, {}}};
    const SceneObject *const model = config->MainConfig()->uiSettings.userSettingsDialogTemplate.Get();
    DesktopDialog *const dialog = DesktopDialog::Open(settings, model);
    *own = dialog->GetComponent<DialogUserSettings>();
    // Set before init, because init may go straight to the tab with the release notes.
    if (auto *const notes = dialog->GetComponentInChildren<PexlarReleaseNotesManager>(true))
        notes->AssetTypeOverride = releaseNotesOf;
    (*own)->init(config);
    return own->Get();
}

void DialogUserSettings::OnCreated() {
    userRoleList->SelectionChanged.Add(Delegate(this, &DialogUserSettings::OnRolesChanged));
    const auto nameGroup = [this](int, const Norvex::ListViewIconsItem &item) {
        // Choosing a group only copies its name into the text field. The device changes groups in
        // OnChangeTavroDeviceGroup, which reads that field.
        deviceGroupInputField->SetText(item->name);
    };
    deviceGroupNameCombo->OnSelect.Add({this, nameGroup});
    dynamicPrefsTabs->OnTabSelect.Add(Delegate(this, &DialogUserSettings::OnDynamicPrefsTabSelect));
}

void DialogUserSettings::init(PexlarConfig *config) {
    editorConfig = config;
    if (!config)
        return;
    const UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    userId->SetTextWithoutNotify(settings.name);
    onlyShowWorkspaceToggle->SetOnWithoutNotify(settings.onlyShowWorkspaceDir);
    RefreshDeviceGroupInfo();
    FillRoles();
    FillPrefsTabs();
    // Filling the lists above can raise the same events as a user's choice, so the flag is cleared
    // only afterwards.
    dirtySettings = false;
    config->RaiseOpenUserSettingsDialog();
    TryDoFtue();
}

void DialogUserSettings::FillRoles() {
    const std::vector<std::string> &chosen = UserSettingsDefinition::Instance().userRoles;
    std::vector<Norvex::ListViewIconsItem> roles;
    std::vector<int> selected;
    for (const EnumType::Item &member : EnumType::Of<UserRole>().Items()) {
        const auto role = UserRole(member.number);
        if (role == UserRole::None)
            continue;
        const auto *const look = editorConfig->MainConfig()->uiSettings.GetUserRoleSetting(role);
        // The role is added just below, so the present size is its index. If None, A and B are the
        // members and B was chosen, None is skipped, A gets 0 and B gets 1.
        if (std::ranges::count(chosen, member.name) > 0)
            selected.push_back(int(roles.size()));
        roles.push_back(std::make_shared<Norvex::IconListItem>(member.name));
        // A role without a look in the configuration gets a white icon.
        roles.back()->iconColor = look ? look->iconColor : Color::White;
    }
    userRoleList->SetDataSource(std::make_shared<Norvex::IconList>(std::move(roles)));
    userRoleList->SetSelectedIndices(selected);
}

Norvex::DesktopList *DialogUserSettings::ListOn(const SceneObject *page) {
    return page ? page->GetComponentInChildren<Norvex::DesktopList>(true) : nullptr;
}

void DialogUserSettings::FillPrefsTabs() {
    const size_t count = size_t(editorConfig->GetNumValidUserSettings());
    if (count == 0)
        return;
    // The name is remembered rather than the index, because the tabs are named anew below and
    // their order may differ.
    const std::string selected = dynamicPrefsTabs->SelectedTab() ? dynamicPrefsTabs->SelectedTab()->name : "";
    const std::vector<DesktopTabs::Tab> tabs = TabsWithPages(*dynamicPrefsTabs, count, firstPrefsPage.Get());
    prefs.clear();
    for (const Ref<PexlarAbstractConfig> &part : editorConfig->configDB) {
        // GetNumValidUserSettings must count at least the parts that pass this test, or the index
        // below would run past the end of tabs.
        if (!part || part->userSettingsInfo.tabHeading.empty())
            continue;
        DesktopTab &tab = *tabs[prefs.size()];
        tab.name = part->userSettingsInfo.tabHeading;
        // Stores a pointer into the part, so the part must outlive its use here. The position in
        // prefs equals that of the tab, and ApplySettings relies on this.
        prefs.push_back(&part->userSettingsInfo);
        Norvex::DesktopList *const list = ListOn(tab.tabObject.Get());
        if (list && prefs.back()->initializeUI.IsValid())
            prefs.back()->initializeUI.ExecuteStatic({ToValue(list)});
    }
    dynamicPrefsTabs->SetTabObjects(tabs);
    // Returns to the tab that was selected before, or to the first one if no tab has that name any
    // more.
    const auto before = std::ranges::find(tabs, selected, [](const DesktopTabs::Tab &tab) { return tab->name; });
    dynamicPrefsTabs->SelectTab(before == tabs.end() ? 0 : int32_t(before - tabs.begin()));
}

// Updates the page's list, which had no size while it was hidden.
void DialogUserSettings::OnDynamicPrefsTabSelect(int32_t) {
    const DesktopTabs::Tab tab = dynamicPrefsTabs->SelectedTab();
    if (Norvex::DesktopList *const list = tab ? ListOn(tab->tabObject.Get()) : nullptr)
        list->UpdateItems();
}

// The first time, the dialog opens with the release notes.
void DialogUserSettings::TryDoFtue() {
    UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    if (!settings.doFTUE)
        return;
    settingsTabs->SelectTab(int32_t(ETabs::ReleaseNotes));
    // Saved at once, so that the release notes don't come up again even if the user cancels the
    // dialog.
    settings.doFTUE = false;
    settings.SaveSettings();
}

// --- Applying ---

void DialogUserSettings::ShowMessage(std::string_view message, Norvex::InfoType logType) const {
    editorConfig->ShowNotifyAutohide(message, 3, Norvex::NotifySequence::None, logType);
}

// Stores the typed user id, if that can be the name of a folder. Returns whether the id has changed.
bool DialogUserSettings::TakeUserId(UserSettingsDefinition &settings) const {
    const std::string typed(Trim(userId->Text()));
    // Upper and lower case don't count: typing "anna" over "Anna" is no change, and the old
    // spelling stays.
    if (ToLower(typed) == ToLower(settings.name))
        return false;
    // An empty id is allowed. Testing for it first also keeps front from being called on an empty
    // string.
    const bool isPlain = typed.empty() || (AssetLoader::IsIdentifier(typed) && typed.find('/') == std::string::npos &&
                                           typed.find('#') == std::string::npos && typed.front() != '.');
    if (!isPlain) {
        ShowMessage("The user id must be one plain name, without any of / \\ #", Norvex::InfoType::Error);
        return false;
    }
    settings.name = typed;
    // The folder belongs to the former id, so it is dropped before the sandbox is set up. The new
    // name has to be stored by then.
    editorConfig->userSandboxFolder = nullptr;
    PexlarUtils::TrySetupUserSandbox();
    return true;
}

bool DialogUserSettings::ApplySettings() {
    UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    // The copy is taken before the first change, so that listeners can compare the old settings
    // with the new ones.
    const auto before = settings.Clone<UserSettingsDefinition>();
    bool isChanged = dirtySettings;
    settings.userRoles.clear();
    for (const Norvex::ListViewIconsItem &role : userRoleList->SelectedItems())
        settings.userRoles.push_back(role->name);
    // The operator |= evaluates its right side even if isChanged is true already, so the id is
    // taken in every case. A rejected id doesn't stop the other settings from being applied.
    isChanged |= TakeUserId(settings);
    // exchange stores the toggle's state and returns the old value. If false was stored and the
    // toggle is on, true is stored and false != true reports a change.
    isChanged |= std::exchange(settings.onlyShowWorkspaceDir, onlyShowWorkspaceToggle->IsOn()) !=
                 onlyShowWorkspaceToggle->IsOn();

    // Cleared first, since the flags outlive the dialog and may still be set from an earlier use.
    UpdateCanvasScale() = FixupRootProjectContext() = false;
    const std::vector<DesktopTabs::Tab> &tabs = dynamicPrefsTabs->TabObjects();
    for (size_t i = 0; i < prefs.size(); ++i) {
        Norvex::DesktopList *const list = ListOn(tabs[i]->tabObject.Get());
        if (!list || !prefs[i]->applyChanges.IsValid())
            continue;
        const PexlarError result = prefs[i]->applyChanges.ExecuteStatic({ToValue(list)});
        // A hook reports a change by returning true. An error, or a result that can't be read as a
        // bool, counts as no change.
        isChanged |= result.NoError() && TryConvert<bool>(result.data).value_or(false);
    }
    settings.SaveSettings();
    // The follow-up work waits until all hooks have run, so it happens once even if several of
    // them ask for it.
    if (UpdateCanvasScale())
        editorConfig->MainConfig()->UpdateCanvasScale(settings);
    if (FixupRootProjectContext() && editorConfig->configInjector)
        editorConfig->configInjector->FixupRootProjectContextTemplate();
    // Raised even if nothing has changed; listeners can tell by the first value.
    OnAppliedSettings().Raise({isChanged, *before, settings});
    return isChanged;
}

void DialogUserSettings::Describe(TypeDescription<DialogUserSettings> type) {
    type.Base<Component>()
        .Fields<&DialogUserSettings::userId, &DialogUserSettings::onlyShowWorkspaceToggle,
                &DialogUserSettings::userRoleList, &DialogUserSettings::deviceGroupNameCombo,
                &DialogUserSettings::deviceGroupInputField, &DialogUserSettings::deviceGroupStatus,
                &DialogUserSettings::deviceGroupRefreshButton, &DialogUserSettings::deviceGroupClearMarkingsButton,
                &DialogUserSettings::dynamicPrefsTabs, &DialogUserSettings::firstPrefsPage,
                &DialogUserSettings::settingsTabs>()
        .Methods<&DialogUserSettings::OnChangeTavroDeviceGroup, &DialogUserSettings::OnOpenDeviceGroupURL,
                 &DialogUserSettings::OnRefreshDeviceGroupInfo, &DialogUserSettings::OnClearTavroMarkings>();
}
DESCRIBED_TYPE(DialogUserSettings, "LevelEditor.DialogUserSettings")

}
