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

// Puts this device into a device group of the live configuration, and has that group get modifications and A/B tests
// which other players don't have yet. It shows what the device has got, and tells of each step.
//
// It is always about the production environment, since that is what the game plays with. Testers find it on the canvas
// of the game, and designers beside the game that runs in the workbench.
class TavroDebugWidget final : public Component {
public:
    enum class State : int32_t {
        TavroNotInitialized,
        Idle,
        // The device is in none.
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

        // Otherwise the group gets what is activated whatever the cohorts' rules say.
        bool useCohorts = false;
        bool blockMods = false;
        bool blockABTests = false;
        // What to activate, and what comes with it each time. Those for staging are only carried.
        std::string modsAndTestsStaging;
        std::string defaultModsAndTestsStaging = "wendal_debug_tool";
        std::string modsAndTestsProd;
        std::string defaultModsAndTestsProd = "Wendal - QA Debug Tools";

        static void Describe(TypeDescription<TavroDebugWidgetSettings> type);
    };

    using Mods = std::vector<PexlarDeviceGroupMarking::TavroItemInfo>;
    using ABTests = std::vector<PexlarDeviceGroupMarking::ABTestInfo>;
    // Of names, links to pages of the service's console, and "TEST:VARIANT", on lines of their own or with commas
    // between them. What begins with "-" is left out.
    static std::pair<Mods, ABTests> ParseModsAndABTests(std::string_view allResourcesRaw, bool doCohortCheck);

    // Has the game ask for its configuration too.
    void RefreshTavroInfo();
    // Leaves the present group, and joins the one of this name, which is made if there is none. "<None>" only leaves.
    void OnDeviceGroupNameChanged(const std::string &input);
    void OnOpenDeviceGroupURL();
    void OnChangedResourceDisplayMode(ResourceDisplayMode mode);
    void OnActivateModsTests();
    void OnCopyTavroInfo();
    // A table of those that are shown, with their actions.
    void OnCopyActiveModsAndTests();
    void OnCopyConsole();
    void OnClearConsole();
    void OnShowHelp() const;
    // A tap on a row of the lists. It leads nowhere yet.
    void OnOpenTavroResource(SceneObject *row) {}

    static void Describe(TypeDescription<TavroDebugWidget> type);

protected:
    // Not before somebody looks at it: it asks the service for a lot.
    void OnStart() override;

private:
    void AddDeviceRows(const Tarrowby::DebugForm &page);
    void AddMarkingRows(const Tarrowby::DebugForm &page);
    void AddConsoleRows(const Tarrowby::DebugForm &page);
    void AddResourceRows(const Tarrowby::DebugForm &page);

    void LoadPexlarAssets();
    // While something is being changed, nobody can begin anything else.
    void SetUIState(State newState);
    // For answers that may come after the game has restarted.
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
    // It has been given something, or refused it.
    bool IsMarked(const std::string &groupName) const;
    void TriggerConfigFingerprintUpdate();
    void UpdateMarkings(PexlarDeviceGroupMarking marking, const PexlarError &marked);
    void TellOfMarkings(const PexlarError &result);

    // None as long as the service hasn't told.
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
    // Those of the fingerprint come first.
    std::optional<ResourceMap> tavroCombinedViewResources = ResourceMap();
    std::optional<ResourceMap> tavroFingerprintResources, tavroAllReleasedResources, tavroReleasedInactiveResources;
    std::shared_ptr<const TavroFingerprint> currentFingerprint;
    // The newest line first.
    std::string consoleText;
    DeviceGroups tavroAPIDeviceGroups;
    std::string currentDeviceGroupName;
    // As it is shown, or has just been typed.
    std::string typedDeviceGroupName;
};

}
