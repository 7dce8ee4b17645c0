#pragma once

#include "LevelEditor/Soak/SoakTesterDefinition.h"

namespace LevelEditor {

// A soak test that is run on every level of a sheet.
struct SoakSettingInfo final : IEnablableItem {
    Ref<SoakTesterDefinition> soakSetting;
    bool enabled = true;

    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return soakSetting ? soakSetting->Name() : ""; }
    static void Describe(TypeDescription<SoakSettingInfo> type);
};

// The settings for testing the levels that a spreadsheet lists.
class SoakTesterAutomationDefinition final : public MatchGame::NamedAsset {
public:
    std::string googleSheetId;
    std::string sheetTabName;
    // How often the sheet is read, and how often results are written into it.
    int32_t pollingIntervalSec = 60;
    int32_t statusUpdateIntervalSec = 60;
    // The greatest number of levels that are tested together.
    int32_t testBatchSize = 100;
    // The tests, which are run one after the other.
    std::vector<SoakSettingInfo> soakSettings;

    static void Describe(TypeDescription<SoakTesterAutomationDefinition> type);
};

}
