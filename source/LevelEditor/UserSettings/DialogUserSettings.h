#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Window/KeyCode.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace Hostside {
class Button;
class Label;
class TextField;
class Toggle;
}

namespace Norvex {
class ComboBox;
class DesktopList;
class DesktopTabs;
class ListViewIcons;
}

namespace LevelEditor {

class PexlarReleaseNotesManager;
class UserSettingsDefinition;

// The dialog with the user's profile, his preferences and the release notes. Every part of the configuration may add a
// tab to the preferences.
class DialogUserSettings final : public Component {
public:
    enum class ETabs : int32_t { UserProfile, Prefs, ReleaseNotes };

    // Opens the dialog over the canvas. Its release notes begin with those on the given type.
    static DialogUserSettings *Open(Canvas *canvas, const AssetTypeInfo *releaseNotesOf = nullptr);

    // What the user has applied: whether the project's tree looks different now, and the settings before and after.
    struct Applied {
        bool isChanged;
        const UserSettingsDefinition &before;
        const UserSettingsDefinition &after;
    };
    static Signal<DialogUserSettings, const Applied &> &OnAppliedSettings();
    // Requests that can be set while settings are applied. They are carried out at the end.
    static bool &UpdateCanvasScale();
    static bool &FixupRootProjectContext();

    // Fills the dialog.
    void init(PexlarConfig *config);
    // Applies and saves all settings of the dialog. Returns true if the project's tree looks different now.
    bool ApplySettings();

    // --- The device group that gets the modifications which a tester marks ---

    // Leaves the current group and joins the one whose name was chosen or typed, which is made if it doesn't exist.
    void OnChangeTavroDeviceGroup();
    void OnOpenDeviceGroupURL();
    void OnRefreshDeviceGroupInfo();
    void OnClearTavroMarkings();

    Norvex::DesktopTabs *SettingsTabs() const { return settingsTabs.Get(); }
    void OnDynamicPrefsTabSelect(int32_t tabIdx);

    static void Describe(TypeDescription<DialogUserSettings> type);

protected:
    void OnCreated() override;

private:
    using UserSettingsInfo = PexlarAbstractConfig::UserSettingsInfo;

    void ShowMessage(std::string_view message, Norvex::InfoType logType = Norvex::InfoType::Normal) const;
    void FillRoles();
    void FillPrefsTabs();
    // Wraps a callback for an answer that may come after the dialog has been closed: it does nothing then.
    template <typename F>
    auto IfShown(F answer) {
        return [self = Ref<DialogUserSettings>(this), answer](const PexlarError &result) {
            if (self)
                answer(result);
        };
    }
    void RefreshDeviceGroupInfo();
    void ShowDeviceGroups(const PexlarError &listed);
    void SetCurrentDeviceGroup(const std::string &name);
    void ShowGroupResult(const PexlarError &result, std::string_view failure, std::string_view success,
                         const std::string &group) const;
    // Disables the buttons while a request is running: then nobody can begin a second one, and the enter key applies
    // nothing.
    void SetTavroButtonsEnable(bool enabled = true);
    static std::map<KeyCode, std::string> Keys(bool areOn);
    bool TakeUserId(UserSettingsDefinition &settings) const;
    void TryDoFtue();
    void OnRolesChanged() { dirtySettings = true; }
    static Norvex::DesktopList *ListOn(const SceneObject *page);

    Ref<TextField> userId;
    Ref<Toggle> onlyShowWorkspaceToggle;
    // Each click switches one role on or off.
    Ref<Norvex::ListViewIcons> userRoleList;
    // Lists the existing groups. The field beside it takes any name.
    Ref<Norvex::ComboBox> deviceGroupNameCombo;
    Ref<TextField> deviceGroupInputField;
    Ref<Label> deviceGroupStatus;
    Ref<Button> deviceGroupRefreshButton;
    Ref<Button> deviceGroupClearMarkingsButton;
    Ref<Norvex::DesktopTabs> dynamicPrefsTabs;
    // The page with a list of fields. Further tabs get copies of this page.
    Ref<SceneObject> firstPrefsPage;
    Ref<Norvex::DesktopTabs> settingsTabs;

    Ref<PexlarConfig> editorConfig;
    // The settings of each tab of the preferences, in the same order.
    std::vector<const UserSettingsInfo *> prefs;
    bool dirtySettings = false;
    std::string currentDeviceGroupName;
    std::vector<std::shared_ptr<TavroDeviceGroup>> tavroAPIDeviceGroups;
};

}
