#pragma once

#include "Hostside/Canvas/CanvasGroup.h"
#include "LevelEditor/Inspectors/PlainInspector.h"
#include "LevelEditor/Soak/SoakTesterAutomationDefinition.h"
#include "LevelEditor/Soak/SoakTesterController.h"

#include "Engine/UI/Desktop/ListViewIcons.h"

#include <deque>

namespace LevelEditor {

// Nobody needs to be there: it takes the levels from a sheet in batches, runs each of its soak tests on them, and
// writes into the sheet what has become of each row.
class SoakTesterAutomationController final : public AbstractInspectorController, public Norvex::IWorksUnseen {
public:
    enum class State : int32_t { Stopped, StopQueued, Idle, Running, FinishedSession, Invalid = -1 };
    // What stands in the sheet.
    enum class GSheetLevelTestStatus : int32_t { Queued, InvalidLevel, Duplicate, NotTested, Tested };
    struct TestSheetRowInfo {
        // In the sheet, from 1 on; 0 once it has gone from there.
        int32_t rowId = 0;
        std::string levelPath;
        GSheetLevelTestStatus testStatus = GSheetLevelTestStatus::Queued;
        // As the sheet names the level.
        std::string levelId;
    };

    static constexpr std::string_view COL_LEVELID = "LevelId", COL_TESTSTATUS = "Test Status";
    // Under the names of the columns, and how many new ones are taken at a time.
    static constexpr int32_t START_ROW_NUM = 2, GSHEET_READ_ROWS = 500;

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    bool OnSave() override;

    // --- Buttons ---
    void StartAutomation();
    void StopAutomation();
    bool IsAtWork() const override { return controllerState != State::Invalid && controllerState != State::Stopped; }
    bool MayEndWithItsTab() const override { return true; }
    bool HasResults() const override { return !rows.empty(); }

    State ControllerState() const { return controllerState; }
    // Why it can't be run on a sheet; empty where it can.
    static std::string ValidateSettings(const SoakTesterDefinition *soakSetting);

    static void Describe(TypeDescription<SoakTesterAutomationController> type);

protected:
    void OnDestroyed() override;

private:
    using Row = std::shared_ptr<TestSheetRowInfo>;

    void ChangeState(State newState, bool showNotification = true);
    void ShowNotification(const std::string &message, Norvex::InfoType infoType = Norvex::InfoType::Normal);
    void ShowSoakSettings();
    void SetIcon(const Norvex::ListViewIconsItem &item, const Ref<Sprite> &icon);
    void StopRoutines();

    // The sheet
    Routine PollForLevelsToTest();
    // Somebody may sort the sheet, add rows and remove some at any time: they are known by their levels. False, and the
    // user has been told why, where it can't be read.
    bool ReadSheet(bool takesNewRows);
    Routine UpdateTestStatus();
    // Whether the sheet has all of it now.
    bool FlushStatusQueue();
    void SetStatus(const Row &row, GSheetLevelTestStatus status);
    template <typename Rows>
    void MarkNotTested(const Rows &rows);

    // The tests
    Routine ExecuteTests();
    void QueueLevelsFromRawBuffer();
    std::vector<std::string> AcceptLevels();
    Routine Run(Norvex::ListViewIconsItem item, std::vector<std::string> paths);
    void ShowTest(SoakTesterDefinition &test);
    void OnSessionStatus(const ISoakStatusParams &params);

    // Each test gets a copy.
    Ref<SoakTesterController> soakController;
    Ref<SoakTesterController> shownTest;
    Ref<Norvex::ListViewIcons> soakSettingsListView;
    Ref<Label> statusText;
    Ref<Selectable> startButton;
    Ref<Selectable> stopButton;
    Ref<Sprite> completedSettingsIcon;
    Ref<Sprite> soakSettingsIcon;
    Ref<PlainInspector> settingsInspector;
    Ref<CanvasGroup> settingsGroup;

    Ref<SoakTesterAutomationDefinition> automationSettings;
    State controllerState = State::Invalid;
    // The one that is watched, and all rows that were read, in its order.
    PexlarUtils::GSheetKeyValueInfo sheet;
    std::vector<Row> rows;
    std::deque<Row> queuedLevelsRaw;
    std::vector<Row> queuedLevels;
    std::vector<Row> statusUpdateQueue;
    // Those that are tested now, by their paths.
    std::map<std::string, Row> levelInfoLookup;
    // When this one is done, so are the levels.
    Ref<SoakTesterDefinition> finalSoakSettings;
    Routine pollForLevelsToTestRoutine, executeLevelTestsRoutine, statusUpdatesRoutine;
    Norvex::ListViewIconsItem currentListViewItem;
};

}
