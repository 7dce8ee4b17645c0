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

// What the dialog with the user's settings does: who he is, what he prefers, and the notes on each release. Every part
// of the configuration may add a tab to the second page.
class DialogUserSettings final : public Component {
public:
    enum class ETabs : int32_t { UserProfile, Prefs, ReleaseNotes };

    // Over the canvas, and filled. The notes shown first are those of the type, if there is one.
    static DialogUserSettings *Open(Canvas *canvas, const AssetTypeInfo *releaseNotesOf = nullptr);

    // At the end of each apply: whether the project's tree looks different now, and the settings before and after.
    struct Applied {
        bool isChanged;
        const UserSettingsDefinition &before;
        const UserSettingsDefinition &after;
    };
    static Signal<DialogUserSettings, const Applied &> &OnAppliedSettings();
    // Set while settings are applied, by whoever needs it afterwards.
    static bool &UpdateCanvasScale();
    static bool &FixupRootProjectContext();

    // Fills it.
    void init(PexlarConfig *config);
    // Takes everything over and saves it. True when the project's tree looks different now.
    bool ApplySettings();

    // --- The device group that gets the modifications which a tester marks ---

    // Leaves the present group and joins the one whose name was chosen or typed, which is made if it doesn't exist.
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
    // For answers that may come after the dialog has been closed.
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
    // Off while a request is on its way: then nobody can begin a second one, and the enter key applies nothing.
    void SetTavroButtonsEnable(bool enabled = true);
    static std::map<KeyCode, std::string> Keys(bool areOn);
    bool TakeUserId(UserSettingsDefinition &settings) const;
    void TryDoFtue();
    void OnRolesChanged() { dirtySettings = true; }
    static Norvex::DesktopList *ListOn(const SceneObject *page);

    Ref<TextField> userId;
    Ref<Toggle> onlyShowWorkspaceToggle;
    // Each click switches one.
    Ref<Norvex::ListViewIcons> userRoleList;
    // Names those that there are; the field beside it takes any.
    Ref<Norvex::ComboBox> deviceGroupNameCombo;
    Ref<TextField> deviceGroupInputField;
    Ref<Label> deviceGroupStatus;
    Ref<Button> deviceGroupRefreshButton;
    Ref<Button> deviceGroupClearMarkingsButton;
    Ref<Norvex::DesktopTabs> dynamicPrefsTabs;
    // With a list of fields. Further tabs get copies.
    Ref<SceneObject> firstPrefsPage;
    Ref<Norvex::DesktopTabs> settingsTabs;

    Ref<PexlarConfig> editorConfig;
    // Beside the tabs of the second page, in their order.
    std::vector<const UserSettingsInfo *> prefs;
    bool dirtySettings = false;
    std::string currentDeviceGroupName;
    std::vector<std::shared_ptr<TavroDeviceGroup>> tavroAPIDeviceGroups;
};

}
