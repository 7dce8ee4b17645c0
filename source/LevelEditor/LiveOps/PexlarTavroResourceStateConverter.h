#pragma once

#include "Engine/UI/Desktop/FilteredListView.h"
#include "Hostside/Canvas/Toggle.h"
#include "LevelEditor/LiveOps/ToolInspector.h"
#include "TavroSdk/Records/ServiceDocuments.h"

namespace LevelEditor {

class PexlarTavroResourceStateSettings final : public PexlarCommonURLSettings {
public:
    static void Describe(TypeDescription<PexlarTavroResourceStateSettings> type);
};

// Moves modifications and A/B tests from one state of their release to a neighbouring one. What reaches players that
// way has to be approved in the service's console, which this tool opens.
class PexlarTavroResourceStateConverter final : public ToolInspector {
public:
    struct StateConversionAction {
        // A pending conversion needs an approval.
        enum class ConversionType : int32_t { Normal, Pending };

        ConversionType conversionType;
        std::string_view nextState;
    };

    // The parts of the configuration that can be sent to the players.
    struct TavroRoots : Tavro::TavroPendingChanges::Roots {
        bool default_ = false, leagues = false, crm = false;

        Value ToValue() const override;
    };

    void OnRefreshTavroResources() override;
    void OnStateToggleValueChanged();
    // Does the conversion of the first button (0) or the second (1), for the selected resources. If none is selected,
    // all in the list are converted.
    void DoAction(int32_t slot);
    // Opens the pages of the selected resources.
    void OnOpenURL();

    static void Describe(TypeDescription<PexlarTavroResourceStateConverter> type);

protected:
    void PrepareView() override;

private:
    using Resources = std::vector<TavroResourcePtr>;

    std::string currentState() const;
    // The conversion that the button with this number does in this state; null if it has none.
    static const StateConversionAction *ActionOf(std::string_view state, size_t slot);

    void UpdateResourceListView();
    void UpdateStateToResourceMap();
    void UpdateStateFilterHighlights();
    void UpdateActionButtons();
    void ConvertStateNormal(const Resources &resources, const std::string &newState);
    void ConvertStatePending();
    void Tell(std::string_view message, LogLevel level = LogLevel::Error);

    Ref<Norvex::ListViewIconsWithFilter> tavroResourceListView;
    std::vector<Ref<Button>> actionButtons;
    Ref<ToggleGroup> stateToggleGroup;
    Ref<Sprite> abTestIcon;
    Ref<Sprite> modIcon;

    ResourceMap tavroResourcesDB;
    std::map<std::string, Toggle *, std::less<>> stateToggleDictionary;
    std::map<std::string, Resources, std::less<>> stateToResourcesMap;
};

}
