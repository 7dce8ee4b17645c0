#pragma once

#include "Game/UI/DebugTools/DebugForm.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"
#include "LevelEditor/LiveOps/OwnDeviceGroup.h"

namespace Hostside {
class Button;
}

namespace Norvex {
class ListViewIcons;
}

namespace LevelEditor {

// Puts this device into a device group, and activates modifications and A/B tests of the live configuration for that
// group before other players get them. Shows what the device has got, and logs each step.
//
// Always uses the production environment, since the game does. Testers find the widget on the game's canvas, designers
// beside the game that runs in the workbench.
class TavroDebugWidget final : public Component {
public:
    enum class State : int32_t {
        TavroNotInitialized,
        Idle,
        // The device is in no group.
        IdleInvalidDeviceGroup,
        CreatingDeviceGroup,
        RemovingDeviceGroup,
        UpdatingDeviceGroup
    };
    enum class ResourceDisplayMode : int32_t { Combined, ActiveFingerprintOnly, AllReleased, ReleasedInactive };

    struct TavroDebugWidgetSettings final : AbstractUserSettingsDefinition {
        static constexpr int32_t VERSION = 1;
        static TavroDebugWidgetSettings &Instance() { return LoadedOnce<TavroDebugWidgetSettings>(); }
        std::string PlayerPrefsKey() const override { return "TavroDebugWidgetSettings"; }

        // Whether a resource goes only to the devices that its cohorts allow. Otherwise all devices of the group get
        // it.
        bool useCohorts = false;
        bool blockMods = false;
        bool blockABTests = false;
        // The resources to activate, and the default ones that are always added. Those for staging are stored, but not
        // used.
        std::string modsAndTestsStaging;
        std::string defaultModsAndTestsStaging = "wendal_debug_tool";
        std::string modsAndTestsProd;
        std::string defaultModsAndTestsProd = "Wendal - QA Debug Tools";

        static void Describe(TypeDescription<TavroDebugWidgetSettings> type);
    };

    using Mods = std::vector<PexlarDeviceGroupMarking::TavroItemInfo>;
    using ABTests = std::vector<PexlarDeviceGroupMarking::ABTestInfo>;
    // Parses a list separated by line breaks or commas: "TEST:VARIANT" is an A/B test, anything else the name of a mod
    // or the link to its page in the console. Entries that begin with "-" are left out.
    static std::pair<Mods, ABTests> ParseModsAndABTests(std::string_view allResourcesRaw, bool doCohortCheck);

    // Updates what the widget shows, and makes the game ask for its configuration.
    void RefreshTavroInfo();
    // Leaves the current group, and joins the one of this name, which is made if there is none. "<None>" only leaves.
    void OnDeviceGroupNameChanged(const std::string &input);
    void OnOpenDeviceGroupURL();
    void OnChangedResourceDisplayMode(ResourceDisplayMode mode);
    void OnActivateModsTests();
    void OnCopyTavroInfo();
    // Copies the shown modifications and A/B tests to the clipboard, as a table with the actions of each.
    void OnCopyActiveModsAndTests();
    void OnCopyConsole();
    void OnClearConsole();
    void OnShowHelp() const;
    // A tap on a row of the lists. It leads nowhere yet.
    void OnOpenTavroResource(SceneObject *row) {}

    static void Describe(TypeDescription<TavroDebugWidget> type);

protected:
    // Builds the widget when it is first shown. This isn't done earlier, as it asks the service for a lot.
    void OnStart() override;

private:
    void AddDeviceRows(const Tarrowby::DebugForm &page);
    void AddMarkingRows(const Tarrowby::DebugForm &page);
    void AddConsoleRows(const Tarrowby::DebugForm &page);
    void AddResourceRows(const Tarrowby::DebugForm &page);

    void LoadPexlarAssets();
    // Enables the controls that fit the state. While something is being changed, nothing else can be begun.
    void SetUIState(State newState);
    // Wraps a callback for an answer that may come after the game has restarted: it does nothing then.
    template <typename F>
    auto IfThere(F answer) {
        return [self = Ref<TavroDebugWidget>(this), answer](const auto &result) {
            if (self)
                answer(result);
        };
    }

    void _RefreshTavroInfo();
    void ShowTavroInfo(const std::optional<std::string> &fingerprint);
    void ShowDeviceGroups(const PexlarError &listed);
    void RequestResources(const std::optional<std::string> &fingerprint);
    void TakeResources(const std::vector<PexlarError> &answers);

    void JoinDeviceGroup(const std::string &left, const std::string &joined, bool hasLeft);
    // Whether at least one modification or A/B test is marked as allowed or blocked for this device group.
    bool IsMarked(const std::string &groupName) const;
    void TriggerConfigFingerprintUpdate();
    void UpdateMarkings(PexlarDeviceGroupMarking marking, const PexlarError &marked);
    void TellOfMarkings(const PexlarError &result);

    // Empty until the service has answered.
    const std::optional<ResourceMap> &GetResourcesForCurrentDisplayMode() const;
    void DisplayResources(const ResourceMap &resources);
    std::string RowText(const TavroResource &resource) const;

    void LogToConsole(std::string_view message, bool addTimestamp = false, bool replacePrevLine = false);
    ProgressCallback ProgressToConsole();

    Tarrowby::DebugRow tavroInfoTextField, tavroDeviceGroupDropdown, deviceGroupInput, openDeviceGroupURLButton,
        progressSpinner, refreshTavroInfoButton, resourcesHeaderText, consoleTextField;
    Ref<Button> activateModsTestsButton;
    Ref<Norvex::ListViewIcons> activeModsList, activeTestsList;

    State state = State::IdleInvalidDeviceGroup;
    ResourceDisplayMode displayMode = ResourceDisplayMode::Combined;
    // The entries of tavroFingerprintResources, followed by those of tavroReleasedInactiveResources.
    std::optional<ResourceMap> tavroCombinedViewResources = ResourceMap();
    std::optional<ResourceMap> tavroFingerprintResources, tavroAllReleasedResources, tavroReleasedInactiveResources;
    std::shared_ptr<const TavroFingerprint> currentFingerprint;
    // The newest line first.
    std::string consoleText;
    DeviceGroups tavroAPIDeviceGroups;
    std::string currentDeviceGroupName;
    // The name of the device group, as it is shown or has just been typed.
    std::string typedDeviceGroupName;
};

}
