#pragma once

#include "Hostside/Canvas/CanvasGroup.h"
#include "LevelEditor/Inspectors/PlainInspector.h"
#include "LevelEditor/Soak/SoakTesterAutomationDefinition.h"
#include "LevelEditor/Soak/SoakTesterController.h"

#include "Engine/UI/Desktop/ListViewIcons.h"

#include <deque>

namespace LevelEditor {

// Runs soak tests without anybody's help: takes levels from a sheet in batches, runs each test on them, and writes the
// result of each row into the sheet.
class SoakTesterAutomationController final : public AbstractInspectorController, public Norvex::IWorksUnseen {
public:
    enum class State : int32_t { Stopped, StopQueued, Idle, Running, FinishedSession, Invalid = -1 };
    // The status of a row, as the sheet names it.
    enum class GSheetLevelTestStatus : int32_t { Queued, InvalidLevel, Duplicate, NotTested, Tested };
    struct TestSheetRowInfo {
        // The number of the row in the sheet, from 1 on; 0 if the sheet no longer has the row.
        int32_t rowId = 0;
        std::string levelPath;
        GSheetLevelTestStatus testStatus = GSheetLevelTestStatus::Queued;
        // The level's GUID or path, as written in the spreadsheet.
        std::string levelId;
    };

    static constexpr std::string_view COL_LEVELID = "LevelId", COL_TESTSTATUS = "Test Status";
    // The first row below the column titles, and how many new rows are taken at a time.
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
    // Returns why the test can't be run on the levels of a sheet; empty if it can.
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

    // --- Spreadsheet ---
    Routine PollForLevelsToTest();
    // Reads the sheet. Rows are recognised by their levels, as users may move, add or remove them at any time. On
    // failure, tells the user why and returns false.
    bool ReadSheet(bool takesNewRows);
    Routine UpdateTestStatus();
    // Writes all waiting results into the sheet. Returns false if that has failed.
    bool FlushStatusQueue();
    void SetStatus(const Row &row, GSheetLevelTestStatus status);
    template <typename Rows>
    void MarkNotTested(const Rows &rows);

    // --- Running the tests ---
    Routine ExecuteTests();
    void QueueLevelsFromRawBuffer();
    std::vector<std::string> AcceptLevels();
    Routine Run(Norvex::ListViewIconsItem item, std::vector<std::string> paths);
    void ShowTest(const Norvex::IconListItem &item, bool isStarting);
    void OnTestSelect(int32_t index);
    void OnSessionStatus(const ISoakStatusParams &params);

    // The template from which the inspector of each test is copied.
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
    // The sheet that is read, and all rows that were read, in the order of the sheet.
    PexlarUtils::GSheetKeyValueInfo sheet;
    std::vector<Row> rows;
    std::deque<Row> queuedLevelsRaw;
    std::vector<Row> queuedLevels;
    std::vector<Row> statusUpdateQueue;
    // The rows that are being tested, by the paths of their levels.
    std::map<std::string, Row> levelInfoLookup;
    // When this test ends, the levels are marked in the sheet as tested, or as not tested if it has failed.
    Ref<SoakTesterDefinition> finalSoakSettings;
    Routine pollForLevelsToTestRoutine, executeLevelTestsRoutine, statusUpdatesRoutine;
    Norvex::ListViewIconsItem currentListViewItem;
};

}
