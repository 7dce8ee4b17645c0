/*
 * Tests the levels that an online sheet lists and writes the results back into its status column.
 * StartAutomation starts three routines: one reads new rows into queuedLevelsRaw, one moves them
 * in batches to queuedLevels and runs the enabled tests on them, and one writes the rows waiting
 * in statusUpdateQueue. The queues share the same row objects, so a status that changes while a
 * row waits is written in its latest form. controllerState keeps the parts in step: a batch begins
 * in Idle, and the end of a session, reported to OnSessionStatus, lets the next test begin.
 */
#include "LevelEditor/Soak/SoakTesterAutomationController.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include <algorithm>

namespace LevelEditor {

using AutomationState = SoakTesterAutomationController::State;
using Status = SoakTesterAutomationController::GSheetLevelTestStatus;
using Norvex::InfoType;
using Norvex::ListViewIconsItem;

// --- Starting and stopping ---

static PexlarUtils::GSheetKeyValueInfo ColumnsOf(const SoakTesterAutomationDefinition &settings) {
    // The level is the key and its status the single value. StartAutomation compares the result
    // with the previous sheet to see whether waiting results still belong to it.
    PexlarUtils::GSheetKeyValueInfo info;
    info.sheetId = settings.googleSheetId;
    info.tabName = settings.sheetTabName;
    info.keyColName = SoakTesterAutomationController::COL_LEVELID;
    info.valColNames = {std::string(SoakTesterAutomationController::COL_TESTSTATUS)};
    info.rawColumnStart = "A";
    info.rawColumnEnd = "ZZ";
    return info;
}

void SoakTesterAutomationController::Initialize(DataAsset *asset, PexlarConfig *config,
                                                const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    settingsInspector->InitializeWithParent(assetToEdit.Get(), config, this);
    RegisterSubAssetInspector(settingsInspector.Get());
    // soakController is the first inspector shown and also the pattern that ShowTest copies for
    // further tests.
    shownTest = soakController;
    soakSettingsListView->SetReselecting(true);
    soakSettingsListView->Selected.Add({this, &SoakTesterAutomationController::OnTestSelect});
    OnAssetDirty.Add({this, &SoakTesterAutomationController::Refresh});
    OnAssetUndoRedo.Add({this, &SoakTesterAutomationController::Refresh});
    Refresh();
    // Another call during a run keeps the state that the routines depend on.
    if (controllerState == AutomationState::Invalid)
        ChangeState(AutomationState::Stopped, false);
}

// During a run the list stays as it is, because Run changes the icons of its items. ExecuteTests
// builds it anew for each batch.
void SoakTesterAutomationController::Refresh() {
    automationSettings = dynamic_cast<SoakTesterAutomationDefinition *>(assetToEdit.Get());
    if (controllerState == AutomationState::Invalid || controllerState == AutomationState::Stopped)
        ShowSoakSettings();
}

bool SoakTesterAutomationController::OnSave() { return settingsInspector->OnSave(); }

// The routines stop first, and the last write happens here because none of them is left to do it.
// Levels in queuedLevelsRaw need no mark: their rows haven't been announced as queued in the sheet
// yet.
void SoakTesterAutomationController::OnDestroyed() {
    StopRoutines();
    MarkNotTested(queuedLevels);
    for (const auto &[path, row] : levelInfoLookup)
        MarkNotTested(std::vector{row});
    FlushStatusQueue();
    AbstractInspectorController::OnDestroyed();
}

void SoakTesterAutomationController::StartAutomation() {
    if (controllerState != AutomationState::Stopped)
        return;
    ChangeState(AutomationState::Idle);
    if (!pollForLevelsToTestRoutine.IsOver())
        return;
    PexlarUtils::GSheetKeyValueInfo wanted = ColumnsOf(*automationSettings);
    // Waiting results go to the old sheet before it is replaced. What can't be written is dropped,
    // since those rows don't belong to the new sheet. If the sheet is the same, the queue stays
    // and PollForLevelsToTest writes it first.
    if (wanted.sheetId != sheet.sheetId || wanted.tabName != sheet.tabName) {
        FlushStatusQueue();
        statusUpdateQueue.clear();
    }
    sheet = std::move(wanted);
    pollForLevelsToTestRoutine = StartRoutine(PollForLevelsToTest());
    executeLevelTestsRoutine = StartRoutine(ExecuteTests());
    statusUpdatesRoutine = StartRoutine(UpdateTestStatus());
}

// Levels that haven't been tested yet are tested after the next start.
void SoakTesterAutomationController::StopAutomation() {
    // The write comes last, so that it includes the marks that were set before this is called. If
    // it fails, the rows stay in statusUpdateQueue for the next start.
    const auto stop = [this] {
        StopRoutines();
        queuedLevelsRaw.clear();
        queuedLevels.clear();
        levelInfoLookup.clear();
        ChangeState(AutomationState::Stopped);
        FlushStatusQueue();
    };
    // The levels are marked before stop() empties the queue. In states other than Idle and Running
    // the call does nothing.
    if (controllerState == AutomationState::Idle) {
        MarkNotTested(queuedLevels);
        stop();
    } else if (controllerState == AutomationState::Running) {
        // Run goes on blinking in this state until the test has really stopped. queuedLevels is
        // empty here, because AcceptLevels has taken the whole batch, so the accepted levels are
        // the ones to mark.
        ChangeState(AutomationState::StopQueued);
        for (const auto &[path, row] : levelInfoLookup)
            MarkNotTested(std::vector{row});
        shownTest->StopTestsWithCB([=, this](bool) {
            stop();
            // stop() has ended the routine of Run, which therefore can't set the icon any more.
            if (currentListViewItem)
                SetIcon(std::exchange(currentListViewItem, nullptr), soakSettingsIcon);
        });
    }
}

void SoakTesterAutomationController::StopRoutines() {
    for (Routine *const routine : {&pollForLevelsToTestRoutine, &executeLevelTestsRoutine, &statusUpdatesRoutine}) {
        routine->Stop();
        *routine = nullptr;
    }
}

// Setting the current state again has no effect and shows no message. The names come from the
// enum's description at the end of this file.
void SoakTesterAutomationController::ChangeState(AutomationState newState, bool showNotification) {
    if (newState == controllerState)
        return;
    const auto nameOf = [](AutomationState state) { return Convert<std::string>(Value(state)); };
    if (showNotification)
        ShowNotification(nameOf(controllerState) + " -> " + nameOf(newState));
    controllerState = newState;
    if (statusText)
        statusText->SetText(nameOf(newState));
    if (startButton)
        startButton->SetInteractable(newState == AutomationState::Stopped);
    // These are the two states that StopAutomation handles.
    if (stopButton)
        stopButton->SetInteractable(newState == AutomationState::Idle || newState == AutomationState::Running);
    if (settingsGroup)
        settingsGroup->SetInteractable(newState == AutomationState::Stopped);
}

void SoakTesterAutomationController::ShowNotification(const std::string &message, InfoType infoType) {
    if (editorConfig)
        editorConfig->ShowNotifyAutohide("(AutoSoak): " + message, 3, Norvex::NotifySequence::None, infoType);
}

// --- The soak tests ---

std::string SoakTesterAutomationController::ValidateSettings(const SoakTesterDefinition *soakSetting) {
    // An empty text means that the test can be used. Run waits for the end of the session, which a
    // Continuous test wouldn't reach by itself, since ChooseScenario starts it over after the last
    // scenario.
    if (!soakSetting)
        return "Null soak settings";
    return soakSetting->stopCondition == SoakTesterDefinition::StopConditions::Cycle
               ? ""
               : "invalid stopCondition; only \"Cycle\" is supported";
}

// finalSoakSettings ends up as the last usable test of the list. OnSessionStatus waits for that
// one before it gives the levels their result, so the order of the settings matters.
void SoakTesterAutomationController::ShowSoakSettings() {
    finalSoakSettings = nullptr;
    std::vector<ListViewIconsItem> items;
    for (const SoakSettingInfo &info : automationSettings->soakSettings) {
        if (!info.enabled)
            continue;
        if (const std::string problem = ValidateSettings(info.soakSetting.Get()); !problem.empty()) {
            Norvex::Services::GetLogger<SoakTesterAutomationController>().Error("Skipping {0}: {1}", info.ItemId(),
                                                                                problem);
            continue;
        }
        // Looked up for the first usable test and then shared by the whole list. Run compares
        // against this icon to make the items blink.
        if (!soakSettingsIcon && editorConfig && editorConfig->MainConfig()) {
            const AssetTypeInfo *const type = editorConfig->MainConfig()->GetAssetTypeInfo(info.soakSetting.Get());
            soakSettingsIcon = type ? type->icon : nullptr;
        }
        // ShowTest and OnSessionStatus cast the std::any back to Ref<SoakTesterDefinition>; with
        // another type the cast would throw.
        items.push_back(
            std::make_shared<Norvex::IconListItem>(info.ItemId(), soakSettingsIcon.Get(), std::any(info.soakSetting)));
        items.back()->iconColor = Norvex::DesktopStyle::Current().colors.dimText;
        finalSoakSettings = info.soakSetting;
    }
    if (soakSettingsListView)
        soakSettingsListView->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
}

// The list shares the item and can't notice a change inside it, so it has to be told.
void SoakTesterAutomationController::SetIcon(const ListViewIconsItem &item, const Ref<Sprite> &icon) {
    item->icon = icon;
    soakSettingsListView->DataSource()->OnChanged();
}

// --- Spreadsheet ---

Routine SoakTesterAutomationController::PollForLevelsToTest() {
    // Reads the setting at each pause and waits at least one second, so an interval of 0 doesn't
    // make the routine spin.
    const auto pause = [this] {
        return WaitForSecondsRealtime(static_cast<float>(std::max(automationSettings->pollingIntervalSec, 1)));
    };
    // The remaining results of the last run are written into the sheet first. Otherwise, their levels would be tested
    // again.
    while (!FlushStatusQueue())
        co_await pause();
    // With no known rows, the next reading takes the sheet's rows as new. This is how levels left
    // over from a stopped run are queued again.
    rows.clear();
    while (true) {
        ReadSheet(true);
        co_await pause();
    }
}

// Rows with a result aren't tested again, unless a user empties their status and restarts the automation.
bool SoakTesterAutomationController::ReadSheet(bool takesNewRows) {
    // Brings the known rows up to date with the sheet and, if takesNewRows is true, queues new
    // ones. FlushStatusQueue passes false, as it needs just the current row numbers. Returns false
    // after a problem, which leaves the known rows unchanged.
    std::vector<TestSheetRowInfo> found;
    bool hasStatuses = true;
    const auto add = [&](const std::string &level, const Dictionary &values, int32_t row) {
        const Value *const cell = values.Find(COL_TESTSTATUS);
        hasStatuses = cell;
        // A missing or unknown status counts as Queued, and so does NotTested. Thus a level whose
        // test was interrupted is tested after the next start, while Tested, Duplicate and
        // InvalidLevel are kept.
        const auto known = cell ? ParseEnum<Status>(cell->AsText()).value_or(Status::Queued) : Status::Queued;
        found.push_back(
            {.rowId = row, .testStatus = known == Status::NotTested ? Status::Queued : known, .levelId = level});
    };
    std::optional<std::string> problem =
        PexlarUtils::ProcessGSheetKeyValueData(sheet, add, {}, false, false, START_ROW_NUM).first;
    // Adds the column for the results if the sheet doesn't have it.
    if (!problem && !hasStatuses)
        problem = PexlarUtils::AppendGSheetRows(sheet, {std::string(COL_TESTSTATUS)}, {});
    if (problem) {
        ShowNotification(*problem, InfoType::Error);
        return false;
    }
    // Rows are matched by level and not by number, because users may insert or move rows
    // meanwhile. If A was in row 2 and B in row 3, and X is inserted above them, A gets 3, B gets
    // 4 and X is new. Rows with the same level are matched in their order.
    std::map<std::string, std::deque<Row>> known;
    for (const Row &row : std::exchange(rows, {})) {
        // A row that isn't found again keeps 0, and FlushStatusQueue doesn't write it.
        row->rowId = 0;
        known[row->levelId].push_back(row);
    }
    int32_t taken = 0;
    for (TestSheetRowInfo &each : found) {
        std::deque<Row> &same = known[each.levelId];
        if (!same.empty()) {
            same.front()->rowId = each.rowId;
            rows.push_back(same.front());
            same.pop_front();
        } else if (takesNewRows && taken++ < GSHEET_READ_ROWS) {
            // At most GSHEET_READ_ROWS new rows get here in one reading. The rest aren't added to
            // the known rows, so a later reading still finds them new. The sheet may name a level
            // by its GUID or by its path: an unknown GUID is tried as a path, which AcceptLevels
            // checks.
            const std::string path = PexlarAssetDatabase::GUIDToAssetPath(each.levelId);
            each.levelPath = path.empty() ? each.levelId : path;
            rows.push_back(std::make_shared<TestSheetRowInfo>(std::move(each)));
            queuedLevelsRaw.push_back(rows.back());
        }
    }
    return true;
}

Routine SoakTesterAutomationController::UpdateTestStatus() {
    while (true) {
        co_await WaitForSecondsRealtime(static_cast<float>(std::max(automationSettings->statusUpdateIntervalSec, 1)));
        // The result can be ignored, since after a failure the queue stays and the next interval
        // tries again.
        FlushStatusQueue();
    }
}

// Returns true if nothing is left to write. After a failure the queue is kept whole.
bool SoakTesterAutomationController::FlushStatusQueue() {
    if (statusUpdateQueue.empty())
        return true;
    // Updates the row numbers just before writing, so that a result doesn't land beside another
    // level.
    if (!ReadSheet(false))
        return false;
    // A row may be in the queue several times, for example as Queued and later as Tested. Both
    // entries point to the same object, so the map holds one text for it, the latest.
    std::map<int32_t, std::string> texts;
    for (const Row &row : statusUpdateQueue) {
        if (row->rowId > 0)
            texts[row->rowId] = Convert<std::string>(Value(row->testStatus));
    }
    if (const auto problem = PexlarUtils::UpdateGSheetColumn(sheet, std::string(COL_TESTSTATUS), texts)) {
        ShowNotification(*problem, InfoType::Error);
        return false;
    }
    statusUpdateQueue.clear();
    return true;
}

// Queues the row itself and not a copy of its status, so a change made before the next write
// replaces this one.
void SoakTesterAutomationController::SetStatus(const Row &row, Status status) {
    row->testStatus = status;
    statusUpdateQueue.push_back(row);
}

// Touches rows that are still Queued, so results such as Duplicate or Tested survive a stop. It is
// a template because the callers pass different containers.
template <typename Rows>
void SoakTesterAutomationController::MarkNotTested(const Rows &rows) {
    for (const Row &row : rows) {
        if (row->testStatus == Status::Queued)
            SetStatus(row, Status::NotTested);
    }
}

// --- Running the tests ---

void SoakTesterAutomationController::QueueLevelsFromRawBuffer() {
    // Fills the batch up to its size: with 3 levels waiting and a size of 5, two more are taken. A
    // size of 0 takes none.
    while (!queuedLevelsRaw.empty() && std::ssize(queuedLevels) < automationSettings->testBatchSize) {
        queuedLevels.push_back(queuedLevelsRaw.front());
        queuedLevelsRaw.pop_front();
        // Lets the sheet show that the level has been picked up.
        statusUpdateQueue.push_back(queuedLevels.back());
    }
}

// Empties queuedLevels and returns the paths to play, with their rows in levelInfoLookup. For a
// batch of A, A and a path that can't be loaded, it returns A alone; the second A becomes a
// Duplicate and the last an InvalidLevel. Duplicates are found within one batch, as the lookup is
// cleared each time.
std::vector<std::string> SoakTesterAutomationController::AcceptLevels() {
    std::vector<std::string> accepted;
    levelInfoLookup.clear();
    for (const Row &row : std::exchange(queuedLevels, {})) {
        if (levelInfoLookup.contains(row->levelPath)) {
            SetStatus(row, Status::Duplicate);
        } else if (!PexlarAssetDatabase::LoadAssetAtPath<MatchGame::AbstractLevelDefinition>(row->levelPath)) {
            SetStatus(row, Status::InvalidLevel);
        } else if (row->testStatus != Status::Queued) {
            // The sheet already had a result for this row, so it is kept and the level isn't
            // played.
            statusUpdateQueue.push_back(row);
        } else {
            accepted.push_back(row->levelPath);
            levelInfoLookup[row->levelPath] = row;
        }
    }
    return accepted;
}

Routine SoakTesterAutomationController::ExecuteTests() {
    while (true) {
        QueueLevelsFromRawBuffer();
        // The batch is filled in any state but begins only in Idle.
        if (queuedLevels.empty() || controllerState != AutomationState::Idle) {
            co_await WaitForSecondsRealtime(1);
            continue;
        }
        ShowNotification(Format("Testing next batch of {0} Levels", queuedLevels.size()));
        const std::vector<std::string> paths = AcceptLevels();
        // Needs no pause, because the batch has been used up: the next round takes other levels or
        // waits above.
        if (paths.empty())
            continue;
        // Gives the items their normal icons back and sets finalSoakSettings for this batch.
        ShowSoakSettings();
        const std::vector<ListViewIconsItem> tests = soakSettingsListView->DataSource()->Items();
        // Each test plays the whole batch before the next one starts.
        for (const ListViewIconsItem &test : tests)
            co_await Run(test, paths);
        currentListViewItem = nullptr;
        ChangeState(AutomationState::Idle);
        co_await WaitForSecondsRealtime(1);
    }
}

// Shows the test in an inspector of its own, which stays while others are shown. A test that starts takes over what has
// changed in its file, unless its settings have unsaved changes: then it uses these.
void SoakTesterAutomationController::ShowTest(const Norvex::IconListItem &item, bool isStarting) {
    SoakTesterDefinition &test = *std::any_cast<Ref<SoakTesterDefinition>>(item.data);
    const auto known = GetComponentsInChildren<SoakTesterController>(true);
    const auto own = std::ranges::find_if(known, [&](const auto *each) { return each->IsEditing(&test); });
    shownTest = own != known.end() ? *own : Instantiate(soakController, soakController->GetTransform()->Parent());
    for (const SoakTesterController *const each : known)
        each->Host()->SetActive(each == shownTest);
    // A new copy isn't in the list gathered above, so the loop hasn't shown it.
    shownTest->Host()->SetActive(true);
    if (own == known.end() || (isStarting && !shownTest->Dirty()))
        shownTest->Initialize(&test, editorConfig.Get(), {true});
}

// A running test stays in sight, because it would stand still if its inspector were hidden.
void SoakTesterAutomationController::OnTestSelect(int32_t index) {
    if (!shownTest->IsAtWork())
        ShowTest(*(*soakSettingsListView->DataSource())[index], false);
}

// Runs the test on these levels. Its icon blinks until the test is over.
Routine SoakTesterAutomationController::Run(ListViewIconsItem item, std::vector<std::string> paths) {
    currentListViewItem = item;
    // Set before waiting for other tests, so that the automation can be stopped during the wait.
    ChangeState(AutomationState::Running);
    if (SoakTesterController::AnyAtWork())
        ShowNotification("Waits for the end of the test in another tab");
    while (SoakTesterController::AnyAtWork())
        co_await WaitForSecondsRealtime(1);
    ShowTest(*item, true);
    shownTest->InjectLevels(paths);
    shownTest->StartTestsWithCB([this](const ISoakStatusParams &params) { OnSessionStatus(params); });
    // OnSessionStatus ends this loop by setting FinishedSession. StopQueued must keep it going,
    // since the test is still at work then.
    while (controllerState == AutomationState::Running || controllerState == AutomationState::StopQueued) {
        SetIcon(item, item->icon == soakSettingsIcon ? completedSettingsIcon : soakSettingsIcon);
        co_await WaitForSecondsRealtime(1);
    }
    SetIcon(item, completedSettingsIcon);
}

// Reports on single levels are ignored; the end of the session is what counts here.
void SoakTesterAutomationController::OnSessionStatus(const ISoakStatusParams &params) {
    const auto *const complete = dynamic_cast<const SoakStatusSessionCompleteParams *>(&params);
    if (!complete)
        return;
    ChangeState(AutomationState::FinishedSession);
    // With two tests T1 and T2, the end of T1 just lets Run return so that T2 can start. The
    // levels get their status after T2.
    if (std::any_cast<Ref<SoakTesterDefinition>>(currentListViewItem->data) != finalSoakSettings)
        return;
    // Emptying the lookup keeps a later stop from handling these levels again. The statuses reach
    // the sheet with the next write of UpdateTestStatus.
    for (const auto &[path, row] : std::exchange(levelInfoLookup, {}))
        SetStatus(row, complete->sessionException ? Status::NotTested : Status::Tested);
}

// The names of Status are written into the sheet and parsed again by ReadSheet. If one were
// renamed, cells with the old text would count as Queued and their levels would be tested again.
DESCRIBED_ENUM(AutomationState, "LevelEditor.SoakAutomationState", {"Stopped", AutomationState::Stopped},
               {"StopQueued", AutomationState::StopQueued}, {"Idle", AutomationState::Idle},
               {"Running", AutomationState::Running}, {"FinishedSession", AutomationState::FinishedSession},
               {"Invalid", AutomationState::Invalid})
DESCRIBED_ENUM(Status, "LevelEditor.SoakSheetLevelTestStatus", {"Queued", Status::Queued},
               {"InvalidLevel", Status::InvalidLevel}, {"Duplicate", Status::Duplicate},
               {"NotTested", Status::NotTested}, {"Tested", Status::Tested})

void SoakSettingInfo::Describe(TypeDescription<SoakSettingInfo> type) {
    type.Fields<&SoakSettingInfo::soakSetting, &SoakSettingInfo::enabled>();
}
void SoakTesterAutomationDefinition::Describe(TypeDescription<SoakTesterAutomationDefinition> type) {
    using Self = SoakTesterAutomationDefinition;
    type.Base<NamedAsset>()
        .Fields<&Self::googleSheetId, &Self::sheetTabName, &Self::pollingIntervalSec, &Self::statusUpdateIntervalSec,
                &Self::testBatchSize, &Self::soakSettings>();
}
DESCRIBED_TYPE(SoakTesterAutomationDefinition, "LevelEditor.SoakTesterAutomationDefinition")
void SoakTesterAutomationController::Describe(TypeDescription<SoakTesterAutomationController> type) {
    using Self = SoakTesterAutomationController;
    type.Base<AbstractInspectorController>()
        .Fields<&Self::soakController, &Self::soakSettingsListView, &Self::statusText, &Self::startButton,
                &Self::stopButton, &Self::completedSettingsIcon, &Self::settingsInspector, &Self::settingsGroup>()
        .Methods<&Self::StartAutomation, &Self::StopAutomation>();
}
DESCRIBED_TYPE(SoakTesterAutomationController, "LevelEditor.SoakTesterAutomationController")

}
