/*
 * Runs the soak tester's inspection commands: level details in a dialog, a picture of a loaded
 * level, the tuning table, and actions on the game in play. Work that spans several frames runs in
 * coroutines started with StartRoutine(), so the user can close a dialog or change the selection
 * between their steps. Details that the project supplies come through
 * PexlarConfigSoakTester::Call(), and an answer is used only if it holds text and no error.
 */
#include "LevelEditor/Soak/SoakTesterController.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/Texture.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/MoveAI/MoveQualityTable.h"
#include "LevelEditor/Soak/PexlarIGBPanel.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Simulator.h"

// The commands of SoakTesterController that show details of the levels and of the running game.
namespace LevelEditor {

using Norvex::DialogSettings;

// --- The levels ---

void SoakTesterController::ShowLevelInfo() {
    if (levelListView->SelectedIndices().empty())
        editorConfig->ShowNotifyAutohide("Select level(s) to show info");
    else
        StartRoutine(AsyncShowLevelInfo());
}

Routine SoakTesterController::AsyncShowLevelInfo() {
    const std::string ok(DialogSettings::BUTTON_OK);
    // Shared with the button's delegate, which may run between the steps of this coroutine or
    // after its end. A local bool captured by reference could be gone by then.
    const auto isClosed = std::make_shared<bool>(false);
    DialogSettings settings;
    settings.title = "Level Information";
    settings.message = "";
    settings.actions = {{ok, Delegate<bool()>([isClosed] { return *isClosed = true; })}};
    settings.focusButton = ok;
    settings.keyboardButtonNameMapping = {{KeyCode::Return, ok}, {KeyCode::Escape, ok}};
    settings.canvas = PexlarUtils::TopmostCanvas(GetTransform());
    const Norvex::DesktopDialog *const dialog =
        PexlarUtils::ShowDialog(settings, editorConfig->MainConfig()->uiSettings.infoListDialogTemplate.Get());
    const Ref<Norvex::PexlarConsoleLogger> console =
        dialog->GetComponentInChildren<Norvex::DialogInfoList>(true)->ConsoleLogger();
    console->Clear();

    // Copies the selected items first: the loop below waits a frame after each level, and the
    // selection could change in the meantime.
    std::vector<Norvex::ListViewIconsItem> levels;
    for (const int index : levelListView->SelectedIndices())
        levels.push_back((*levelListView->BaseListView()->DataSource())[size_t(index)]);
    for (const Norvex::ListViewIconsItem &level : levels) {
        // The user may also have closed the dialog by its cross.
        if (*isClosed || !console)
            co_return;
        const std::string path = std::any_cast<std::string>(level->data);
        // Builds nested lines: the level's name, the path below it, and the details below the
        // path. If the call fails or returns no text, the first two remain.
        const Line pathLine = console->NewLine(path, console->NewLine(level->name));
        const PexlarError info = PexlarConfigSoakTester::Call(&PexlarConfigSoakTester::RPCs::getLevelInfo, {path});
        if (info.NoError() && info.data.IsText())
            console->NewLine(std::string(info.data.AsText()), pathLine);
        // With one level per frame, the window stays responsive during a long selection, and the
        // dialog can be closed before the next check.
        co_await NextFrame();
    }
}

void SoakTesterController::CopySummary() {
    summaryDataTable->CopySingleToClipboard();
    editorConfig->ShowNotifyAutohide("Copied");
}

// --- Snapshots and tuning ---

void SoakTesterController::DoSnapshot(const MatchGame::AbstractLevelDefinition &level) {
    StartRoutine(TakeSnapshot(Ref<const MatchGame::AbstractLevelDefinition>(&level)));
}

// The Ref is taken by value, so the coroutine's frame has its own copy during the waits; a
// reference parameter could dangle after the first one.
Routine SoakTesterController::TakeSnapshot(Ref<const MatchGame::AbstractLevelDefinition> level) {
    co_await NextFrame();
    if (!soakSettings || !soakSettings->doSnapShotOnLoad)
        co_return;
    bool hasMacro = false;
    // A folder with a macro is used as expanded. One without is placed in the user's sandbox; if
    // that gives no path, the folder is empty and the check below reports it.
    std::string folder = PexlarUtils::ExpandPath(soakSettings->snapShotFolder, hasMacro, soakSettings.Get());
    if (!hasMacro)
        folder = PexlarUtils::CombineUserSandboxPath(soakSettings->snapShotFolder).value_or("");
    if (folder.empty()) {
        editorConfig->ShowNotifySticky("Please set user sandbox in Settings");
        co_return;
    }
    // This call may choose another folder for the level. Without an answer in text, the folder
    // from above stays in use.
    const PexlarError renamed =
        PexlarConfigSoakTester::Call(&PexlarConfigSoakTester::RPCs::soakRenameScreenshotDir,
                                     {folder, ToValue(const_cast<MatchGame::AbstractLevelDefinition *>(level.Get()))});
    if (renamed.NoError() && renamed.data.IsText())
        folder = renamed.data.AsText();
    const std::filesystem::path place = PexlarUtils::PlaceOf(folder);
    std::error_code error;
    // With an error code, this doesn't throw, and a folder that already exists is no error.
    std::filesystem::create_directories(place, error);
    if (error) {
        editorConfig->ShowNotifyAutohide("Can't create output directory: " + error.message());
        co_return;
    }
    // Waits a second: then the board is visible, and no move has been made yet.
    co_await WaitForSeconds(1);
    try {
        WriteFile(place / (soakSession.curLevelInfo.BundleName() + ".png"), Texture2D::OfScreen()->EncodeToPng());
    } catch (const Error &problem) {
        editorConfig->ShowNotifyAutohide("Can't write the level's picture: " + problem.Message());
    }
}

// Joins all lines, as the row of a table shows only one.
static std::string OnOneLine(const std::string &details) {
    // Blank lines are dropped, but the others keep their indentation, because Trim() serves only
    // for the test.
    std::vector<std::string> lines = Split(details, '\n');
    std::erase_if(lines, [](const std::string &line) { return Trim(line).empty(); });
    return Join("; ", lines);
}

// Rebuilds the tuning table from the current simulator. If the report type is off or there is no
// simulator, `rows` stays empty and the table is emptied.
void SoakTesterController::ShowLevelTuning() {
    if (!levelTunings)
        return;
    std::vector<Norvex::PexlarDataTableRow> rows;
    const auto add = [&](const std::string &category, const std::string &details) {
        // A reference into the map, so a new row is stored there, too. Each category keeps its row
        // object from one call to the next; only the fields are replaced.
        std::shared_ptr<Norvex::PexlarDataTableItem> &row = levelTuningDataItems[category];
        if (!row)
            row = std::make_shared<Norvex::PexlarDataTableItem>();
        row->fields.clear();
        for (const std::string &text : {category, OnOneLine(details)})
            row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(text));
        rows.push_back(row);
    };
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    MatchGame::Simulator *const simulator = levelPlayer->BoardSimulator();
    if (soakSettings->IsCreateReportType(SoakTesterDefinition::ReportTypeFlags::LevelTunings) && simulator && config) {
        add("Simulator", simulator->GetTuningDetails());
        for (const auto &definition : config->soakTesterSetup.tuningMechanics) {
            const MatchGame::Mechanic &mechanic = simulator->GetMechanic(*definition);
            // A mechanic without details gets no row, while the simulator's row is added even if
            // its text is empty.
            if (const std::string details = mechanic.TuningDetails(); !details.empty())
                add(definition->Name(), details);
        }
    }
    levelTunings->DataSource()->Replace(std::move(rows));
}

// --- The running game ---

void SoakTesterController::CalculateMoveQuality() {
    // Null and empty differ here: null brings the hint to pause, while an empty list leaves the
    // table as it was, without a message.
    const auto qualities = levelPlayer->GetMoveDebugInfo();
    if (!qualities) {
        if (editorConfig)
            editorConfig->ShowNotifyAutohide("Use while paused");
        return;
    }
    if (!moveAIDataTable || qualities->empty())
        return;
    MoveQualityTable::Show(*moveAIDataTable, *qualities);
}

void SoakTesterController::ForceShuffle() {
    static constexpr std::string_view context = "SoakTesterController.ShuffleBoardPlayMode()";
    LiveGame *const game = levelPlayer->Live();
    // The request is dropped, not queued, if there is no live game or it takes no gestures at the
    // moment.
    if (game && game->TakesGestures())
        game->ForceShuffle(context);
}

void SoakTesterController::ChargePowers() {
    PexlarConfigSoakTester::Call(&PexlarConfigSoakTester::RPCs::soakChargePowers, {});
}

void SoakTesterController::ExitCurrentGame() {
    if (Locked && soakTesterPlayer->StopTests(true, false))
        LogToConsole("Session stop queued!");
}

}
