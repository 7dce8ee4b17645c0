/*
 * Runs soak-test sessions from an inspector tab. Levels come from the settings' folders or from
 * another tool, a SoakTesterPlayer plays them, and its callbacks end up here as console lines,
 * summary rows and a status text. The player and this controller share one session object, from
 * which the counts and results are read. Locked marks a running session: BeginSession sets it,
 * EndSession clears it, and in between settings and levels stay as they are. OnCreated has to run
 * before Initialize, which already uses the player. Work that must wait for a later moment, such
 * as a due summary or a restart, is flagged and done in OnLateUpdate.
 */
#include "LevelEditor/Soak/SoakTesterController.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/DesktopTooltip.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/PexlarSearchUtil.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "LevelEditor/MoveAI/MoveQualityTable.h"
#include "LevelEditor/Project/IProjectInspectorManager.h"
#include "LevelEditor/Soak/PexlarIGBPanel.h"
#include "LevelEditor/Workbench/RunningGame.h"

namespace LevelEditor {

using Norvex::IconListItem;
using Norvex::InfoType;
using Items = Norvex::FilteredListViewHelper::Items;
using Report = SoakTesterDefinition::ReportTypeFlags;
using StopConditions = SoakTesterDefinition::StopConditions;
using StatType = SoakGameStats::StatType;

static std::string TimeText(const DateTime &time) { return ToText(time, "yyyy-MM-dd HH:mm:ss"); }
// The separators in the pattern are escaped so that they are copied as they stand: 1 day, 2 hours,
// 3 minutes and 4 seconds become "01.02:03:04".
static std::string DurationSince(const DateTime &start) { return ToText(DateTime::Now() - start, "dd\\.hh\\:mm\\:ss"); }

// --- Setup ---

void SoakTesterController::OnCreated() {
    // Must come before ConnectPlayer, which dereferences the new component.
    soakTesterPlayer = Host()->AddComponent<SoakTesterPlayer>();
    ConnectPlayer();
    levelPlayer->madeMoveEvent.Add(Delegate(this, &SoakTesterController::LogMove));
    levelPlayer->levelLoadedEvent.Add({this, &SoakTesterController::DoSnapshot});
    levelPlayer->statusChangeEvent.Add(Delegate(this, &SoakTesterController::LogLevelPlayerStateChange));
    // The path of the changing asset is ignored: the level player is told of a change whichever
    // asset it concerns.
    AssetStore::Current().Changing.Add({this, [this](std::string_view) { levelPlayer->OnAssetsChanging(); }});
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add(Delegate(this, &SoakTesterController::FollowMoves));
    // The tables are tied once to the row collections in reports. Later code clears and fills
    // those same collections, so the tables need no new source per session. The summary table has
    // to exist, while the other two may be absent.
    summaryDataTable->SetDataSource(reports.summaryRows);
    if (perMoveDataTable)
        perMoveDataTable->SetDataSource(reports.perMoveRows);
    if (scenarioDataTable)
        scenarioDataTable->SetDataSource(reports.scenarioRows);
}

// Hands the player everything it works with and routes its events to the methods below. The
// lambdas and the session pointer refer to this controller, so it must outlive the player's use of
// them.
void SoakTesterController::ConnectPlayer() {
    soakSession.restartGame = [this](const Action &onRestarted) { StartGame(onRestarted); };
    if (igbPanel) {
        igbPanel->ForceShuffleDelegate = Delegate(this, &SoakTesterController::ForceShuffle);
        igbPanel->ChargePowersDelegate = Delegate(this, &SoakTesterController::ChargePowers);
        igbPanel->ExitGameDelegate = Delegate(this, &SoakTesterController::ExitCurrentGame);
        igbPanel->Host()->SetActive(false);
    }
    SoakTesterPlayer &player = *soakTesterPlayer;
    player.Session = &soakSession;
    player.LevelPlayer = levelPlayer;
    player.IgbPanel = igbPanel;
    player.ConsoleLogger = consoleLogger;
    // The player moves to another level by selecting it in the list, so the selection shows the
    // level in play and OnPlayerStartLevel can scroll to it.
    player.OnSetNextLevel = [this](int32_t index) { levelListView->SetSelectedIndex(index); };
    player.OnStartLevel = [this](bool newLevel) { OnPlayerStartLevel(newLevel); };
    player.OnLevelLoad = [this](const auto &level, bool success) { OnLevelLoad(level, success); };
    player.OnStopSessionEarly = [this] { OnPlayerStoppedEarly(); };
    player.OnGameComplete = [this](const auto &level) { OnPlayerGameComplete(level); };
    player.OnScenarioSet = [this](const auto &answer, bool initial) { OnPlayerScenarioSet(answer, initial); };
    player.OnScenarioSummarize = [this] { OnScenarioSummarize(); };
    player.OnScenarioComplete = [this] { OnPlayerScenarioComplete(); };
    player.OnScenarioRepeat = [this] { OnPlayerScenarioRepeat(); };
    player.OnUpdateLevelTuningDetails = [this] { ShowLevelTuning(); };
    player.OnSessionComplete = [this] { OnPlayerSessionComplete(); };
}

void SoakTesterController::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    // The first extra parameter decides whether another tool supplies the levels through
    // InjectLevels. If it is absent or can't be read as a bool, the levels come from the settings'
    // folders. This has to be known before Refresh, whose LoadLevels depends on it.
    doLevelInjection = !extraParams.empty() && TryConvert<bool>(extraParams[0]).value_or(false);
    soakTesterPlayer->levelPage = OpenInspectors::Around(*this);
    SoakColumns::SetupColumns();
    // Unlocks before Refresh, which returns at once while a session holds the lock and would then
    // leave soakSettings unset for the two calls after it.
    SetLocked(false);
    Refresh();
    SetupStaticHeaders();
    ShowSettings();
}

// Puts the plain inspector for data assets into the settings page and shows soakSettings in it, so
// Refresh must have set them. Without a page, a configuration or an inspector for that type, the
// page is left as it is.
void SoakTesterController::ShowSettings() {
    const PexlarConfigMain *const config = editorConfig ? editorConfig->MainConfig() : nullptr;
    const AssetTypeInfo *const plain = config ? config->GetAssetTypeInfo("DataAsset") : nullptr;
    if (!settingsPage || !plain || !plain->inspector)
        return;
    // Another tool may show several tests in this inspector, one after the other, so the page of the previous test is
    // removed.
    UnRegisterAllSubAssetInspectors();
    // The old inspectors were unregistered first, so none of them is still registered when its
    // object is destroyed.
    for (Transform *const earlier : settingsPage->Children())
        Destroy(earlier->Host());
    AbstractInspectorController *const settings = Instantiate(plain->inspector.Get(), settingsPage.Get());
    settings->InitializeWithParent(soakSettings.Get(), editorConfig.Get(), this);
    RegisterSubAssetInspector(settings);
    // An edit or an undo in the embedded inspector leads back to Refresh, so the title, the
    // description and the level list follow the settings at once, unless a session is running.
    settings->OnAssetDirty.Add({this, &SoakTesterController::Refresh});
    settings->OnAssetUndoRedo.Add({this, &SoakTesterController::Refresh});
}

// A running session keeps its settings and levels.
void SoakTesterController::Refresh() {
    if (Locked)
        return;
    // The asset has to be a SoakTesterDefinition. For another type the cast gives null, and the
    // lines below dereference the result. The player and the reports keep pointers of their own,
    // so all three are changed together.
    soakSettings = dynamic_cast<SoakTesterDefinition *>(assetToEdit.Get());
    soakTesterPlayer->SoakSettings = soakSettings;
    reports.definition = soakSettings.Get();
    // The column titles only change while the table is empty, so that existing rows keep theirs until the next session.
    if (reports.summaryRows->IsEmpty())
        SetupSummaryHeaders();
    // Comes after the new settings are in place, since the folders to search are read from them.
    LoadLevels();
    if (title)
        title->SetText(soakSettings->SettingsName());
    if (description)
        description->SetText(soakSettings->description);
}

// A running session ends when its tab is closed.
void SoakTesterController::OnDestroyed() {
    // The notice is shown only while the workbench itself is still active, so closing the tab
    // brings it up but taking down the whole workbench doesn't.
    const GameBeside *const workbench = editorConfig ? editorConfig->configInjector.Get() : nullptr;
    if (Locked && MayBeLeft() && workbench && workbench->Host()->IsActiveInHierarchy())
        editorConfig->ShowNotifyAutohide("Your game is over. To look at other things while you play, use another tab",
                                         8);
    // EndSession isn't called on this path, so the time scale and the overrides it would have put
    // back are handled here.
    if (formerTimeScale)
        FrameTime::SetScale(*formerTimeScale);
    if (Locked)
        SoakSession::ForgetOverrides();
    // Calls the reports directly instead of this class's ReportToSheet, so a problem isn't
    // announced through a tab that is just closing.
    reports.ReportToSheet(true);
    AbstractInspectorController::OnDestroyed();
}

// Sets titles, widths and tooltips of a table in one go. A null table is passed over, so callers
// need not check for the optional ones. leastWidth must not exceed 220, the upper bound of the
// clamp below.
static void ShowHeaders(Norvex::PexlarDataTable *table, const SoakColumns::Columns &columns,
                        const SoakTesterDefinition &definition, int leastWidth = 64) {
    if (!table)
        return;
    // Columns that this test leaves empty are narrow.
    const auto widthOf = [&](const DataTableItem &column) {
        const bool isEmpty =
            (column.dataType == DataTableItem::ColType::ScenarioName && definition.scenarios.empty()) ||
            (column.dataType == DataTableItem::ColType::MappedLevelName && !definition.TryLevelMapping());
        // The column for the results of a check is wide, as it holds whole sentences.
        const bool isLong = column.dataType == DataTableItem::ColType::LevelValidated;
        // Nine per character plus 26, kept between leastWidth and 220. With the default of 64, a
        // title of 10 characters gets 116, one of 2 characters is raised from 44 to 64, and one of
        // 30 is cut from 296 to 220. An empty column is narrow whatever its title.
        return isEmpty ? 36 : isLong ? 700 : std::clamp(int(column.headerStr.size()) * 9 + 26, leastWidth, 220);
    };
    std::vector<std::string> headers;
    std::vector<int> widths;
    for (const DataTableItem &column : columns) {
        headers.push_back(column.headerStr);
        widths.push_back(widthOf(column));
    }
    table->SetHeaderLabels(headers, &widths);
    for (size_t i = 0; i < columns.size(); ++i) {
        // Looks up the cells after the titles were set, so that there is one for each column. A
        // cell without a tooltip component is left alone.
        if (auto *const tooltip = table->Header()->Cell(int(i))->GetComponent<Norvex::DesktopTooltip>())
            tooltip->SetText(columns[i].tooltip);
    }
}

// The columns depend on the session type, and inactive ones are dropped. The table and its summary
// definition are built from the same filtered list, so their positions match. For a session type
// without an entry both stay empty.
void SoakTesterController::SetupSummaryHeaders() {
    SoakColumns::Columns columns;
    std::vector<Norvex::PexlarSummaryDataTable::SummaryColumn> summary;
    const auto found = SoakColumns::summaryDB().find(soakSettings->sessionType);
    if (found != SoakColumns::summaryDB().end()) {
        std::ranges::copy_if(found->second, std::back_inserter(columns), &DataTableItem::active);
        for (const DataTableItem &column : columns)
            summary.push_back({.headerStr = column.headerStr, .dataType = int(column.dataType)});
    }
    ShowHeaders(summaryDataTable.Get(), columns, *soakSettings);
    summaryDataTable->SetSummaryModeDef(std::move(summary));
}

// Which columns these tables have doesn't depend on the session type, but their widths do depend
// on the settings. That is why BeginSession calls this again, and why soakSettings must be set.
void SoakTesterController::SetupStaticHeaders() {
    ShowHeaders(perMoveDataTable.Get(), SoakColumns::perMoveTableDesc(), *soakSettings);
    ShowHeaders(scenarioDataTable.Get(), SoakColumns::scenarioTableDesc(), *soakSettings, 200);
    if (moveAIDataTable)
        MoveQualityTable::SetupHeaders(*moveAIDataTable);
    const std::vector<int> tuningWidths{130, 700};
    if (levelTunings)
        levelTunings->SetHeaderLabels({"Category", "Data"}, &tuningWidths);
}

// --- The levels ---

void SoakTesterController::LoadLevels() {
    // Injected levels must not be replaced by a folder search, and a running session keeps the
    // list it started with.
    if (Locked || doLevelInjection)
        return;
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    const std::string filter =
        "t:" + (config ? config->soakTesterSetup.LevelDefinitionTypeName : std::string("LevelDefinition"));
    std::vector<std::string> paths;
    for (const SearchableFolderInfo &folder : soakSettings->searchLevelDirs) {
        if (!folder.enabled || folder.itemId.empty())
            continue;
        bool hasMacro = false;
        const std::string place = PexlarUtils::ExpandPath(folder.itemId, hasMacro, soakSettings.Get());
        // Without a search text, each level asset in the folder is taken. With one, the search
        // decides, and a search that gives no result at all counts as having found nothing.
        const std::vector<std::string> found =
            folder.searchStr.empty() ? PexlarAssetDatabase::FindAssets(filter, {place})
                                     : PexlarSearchUtil::FindAssets(folder.searchStr, std::vector{place}, filter)
                                           .value_or(std::vector<std::string>());
        std::vector<std::string> ignored;
        // The pattern is a comma-separated list of words, compared in lower case with the whole
        // path, folders included. "Old, ,Test" gives "old" and "test", so
        // "Levels/OldTown/L1.asset" is left out. Empty words are skipped because an empty word is
        // found in every path and would drop all levels.
        for (const std::string &part : Split(folder.ignorePattern, ',')) {
            if (const std::string word = ToLower(Trim(part)); !word.empty())
                ignored.push_back(word);
        }
        for (const std::string &guid : found) {
            const std::string path = PexlarAssetDatabase::GUIDToAssetPath(guid);
            const std::string lower = ToLower(path);
            const bool isIgnored = std::ranges::any_of(
                ignored, [&](const std::string &word) { return lower.find(word) != std::string::npos; });
            // Folders may overlap, so a level found twice is listed once, at the place where it
            // was first found.
            if (!isIgnored && !std::ranges::count(paths, path))
                paths.push_back(path);
        }
    }
    // Refresh runs after each edit of the settings, most of which don't affect the levels. If the
    // paths and their order are the same, the list is left untouched.
    if (paths == levelPaths)
        return;
    // ShowLevels replaces the items of the list, so the user's search text is noted before and
    // applied again after.
    const std::string search = levelListView->BaseListView()->Search();
    ShowLevels(levelPaths = std::move(paths));
    levelListView->BaseListView()->Filter(search);
}

// Keeps the listed levels valid when their assets are moved or renamed. Each item's path is turned
// into an identifier and looked up in the changes; if it comes back the same, the level hasn't
// moved. Items are changed in place, so they remain the same objects. levelPaths keeps the old
// paths, so the next LoadLevels sees a difference and rebuilds the list, matching items by their
// new paths.
void SoakTesterController::FollowMoves(const PexlarAssetPostprocessor::Paths &changes) {
    for (const Norvex::ListViewIconsItem &item : *levelListView->OriginalItems()) {
        const std::string below = AssetStore::Below(std::any_cast<std::string>(item->data)).value_or("");
        const std::string identifier(ContentIndex::IdentifierOf(below));
        const std::string now = PexlarAssetPostprocessor::GuidAfter(identifier, changes);
        if (now == identifier)
            continue;
        item->data = PexlarAssetDatabase::GUIDToAssetPath(now);
        // The name is what follows the last slash: "Levels/Town/L12" gives "L12". Without a slash
        // rfind returns npos, and npos + 1 wraps to 0, so the whole text is kept.
        item->name = now.substr(now.rfind('/') + 1);
    }
    levelListView->BaseListView()->UpdateItems();
}

// Replaces the list with the levels of another tool. An empty list or a running session leaves the
// present levels in place, without telling the caller.
void SoakTesterController::InjectLevels(const std::vector<std::string> &paths) {
    if (paths.empty() || Locked)
        return;
    ShowLevels(paths);
    // A session begins at the selected level, so the first new level is selected.
    levelListView->SetSelectedIndex(0);
}

void SoakTesterController::ShowLevels(const std::vector<std::string> &paths) {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    const AssetTypeInfo *const type =
        config ? editorConfig->MainConfig()->GetAssetTypeInfo(config->soakTesterSetup.LevelDefinitionTypeName)
               : nullptr;
    // Levels that are already listed keep their items, and so stay selected.
    std::map<std::string, Norvex::ListViewIconsItem> known;
    for (const Norvex::ListViewIconsItem &item : *levelListView->OriginalItems())
        known.emplace(std::any_cast<std::string>(item->data), item);
    std::vector<Norvex::ListViewIconsItem> items;
    for (const std::string &path : paths) {
        if (const auto same = known.find(path); same != known.end()) {
            items.push_back(same->second);
            continue;
        }
        // The shown name is the file name without folder and extension, so "Levels/Town/L12.asset"
        // appears as "L12". Without a configuration or a known asset type the item has no icon.
        auto item = std::make_shared<IconListItem>(std::filesystem::path(path).stem().string(),
                                                   type ? type->icon.Get() : nullptr);
        item->iconColor = Norvex::DesktopStyle::Current().colors.dimText;
        item->data = path;
        items.push_back(std::move(item));
    }
    levelListView->SetOriginalItems(std::make_shared<Items>(std::move(items)));
    // With injected levels there is something to choose only if there is more than one. With
    // levels from folders these parts are always shown, even for an empty list.
    for (const Ref<SceneObject> &part : levelChoice)
        part->SetActive(!doLevelInjection || paths.size() > 1);
    ShowStatus();
}

// --- Starting and stopping ---

SoakTesterController *SoakTesterController::AnyAtWork() {
    // Searches the controllers on the current stage and returns the first at work, or null.
    // ValidateSession uses it to refuse a second session beside one in another tab.
    const auto all = Stage::Current().FindComponents<SoakTesterController>();
    const auto found = std::ranges::find_if(all, &SoakTesterController::IsAtWork);
    return found == all.end() ? nullptr : &**found;
}

// Collects all problems before showing them in one message, so the user can settle them together
// instead of meeting them one at a time.
bool SoakTesterController::ValidateSession() {
    std::vector<std::string> problems;
    // The search is skipped while this controller is Locked, because StartTestsWithCB also passes
    // through here to resume its own paused session, which must not count as another test.
    if (const SoakTesterController *const other = Locked ? nullptr : AnyAtWork())
        problems.push_back((other->MayBeLeft() ? "You are playing a level in " : "Another test is under way in ") +
                           editorConfig->ProjectInspectorMgr->TabOf(*other) + ": stop it first");
    if (levelListView->ItemsCount() == 0)
        problems.push_back("No levels to test in list view");
    if (soakSettings->rebootDeviceOnce && soakSettings->HasEnabledLocalConfigOverrides())
        problems.push_back("When using local config overrides, please disable \"Reboot Device Once\" setting");
    int32_t markings = 0;
    bool hasNegativeMoves = false;
    for (const SessionScenario &scenario : soakSettings->scenarios) {
        // Scenarios that are switched off can't block a session, neither by negative moves nor by
        // their markings.
        if (!scenario.enabled)
            continue;
        hasNegativeMoves |= scenario.extraMovesDB < 0;
        markings += scenario.deviceGroupMarking.enabled ? scenario.deviceGroupMarking.EnabledCount() : 0;
    }
    if (hasNegativeMoves)
        problems.push_back(
            "Negative extraMovesDB detected in scenario(s); Extra moves are only used to run Desperate Buy.");
    if (soakSettings->IsRunUntilWin() && !soakSettings->IsBlindMode())
        problems.push_back("Run Until Win Session Type is only supported when running in Blind mode");
    if (markings > 0 && UserSettingsDefinition::Instance().disableConfigUpdates)
        problems.push_back(
            "config updates disabled when trying to use device group markings; enable updates in user settings");
    if (!problems.empty())
        TellProblem(Join("\n", problems), InfoType::Warning);
    return problems.empty();
}

// Begins a session, or resumes a paused one. Both are refused if the checks fail or if the running
// session has a callback, since it then belongs to another tool.
void SoakTesterController::StartTestsWithCB(const StatusCallback &statusCallback) {
    const bool mayGoOn = ValidateSession() && !soakSessionStatusCB;
    if (mayGoOn && !Locked)
        return BeginSession(statusCallback);
    if (mayGoOn && levelPlayer->Paused()) {
        levelPlayer->PauseSession(false);
        LogLevelStats(false, false);
        ShowStatus();
    }
    // A callback is kept only by a new session. In every other case, resuming included, it is
    // answered here at once with sessionException set, so the caller doesn't wait for an end that
    // won't be reported to it.
    if (statusCallback) {
        SoakStatusSessionCompleteParams refused;
        refused.soakSetting = soakSettings.Get();
        refused.sessionException = true;
        statusCallback(refused);
    }
}

// Starts or restarts the game and calls onStarted once it is ready. The player gets this method as
// restartGame, so it can run several times in a session. Until the game is ready, isStartingGame
// makes the status say so and lets OnGameFailed end the session.
void SoakTesterController::StartGame(const Action &onStarted) {
    isStartingGame = true;
    ShowStatus();
    // If no level is played on the screen, the game is hidden, as the tables need the room.
    GameBeside &workbench = *editorConfig->configInjector;
    if (!Norvex::RootProjectContext::Instance())
        workbench.SetGameBehind(!PlaysLive());
    const Action onReady(this, [=, this] {
        // Cleared before the status is shown and before onStarted goes on, so that neither still
        // sees the game as starting.
        isStartingGame = false;
        if (!PlaysLive())
            StopAudio();
        ShowStatus();
        onStarted();
    });
    const Action onFailed = Delegate(this, &SoakTesterController::OnGameFailed);
    // Added only if it isn't there yet. Otherwise each restart would add it once more, and one
    // failure would be handled several times.
    if (!workbench.launchFailed.Has(onFailed))
        workbench.launchFailed.Add(onFailed);
    // The routine is kept because OnLateUpdate asks whether it is over, which tells a game that
    // was closed from one that is still coming up.
    gameRestart = workbench.StartRoutine(workbench.RestartProjectContext(onReady));
}

void SoakTesterController::OnGameFailed() {
    // The event belongs to the workbench and may also report launches that this controller isn't
    // waiting for; those are ignored.
    if (isStartingGame)
        EndWithProblem("The game could not start");
}

void SoakTesterController::RecalculateLevelsToPlay() {
    std::vector<SoakTesterLevelLoadInfo> levels;
    // Reads the list's current data source and not OriginalItems. BeginSession passes
    // SelectedIndex to the player right afterwards, and that index has to refer to the same order.
    for (const Norvex::ListViewIconsItem &item : *levelListView->BaseListView()->DataSource())
        levels.push_back({.FullPath = std::any_cast<std::string>(item->data), .Name = item->name});
    soakTesterPlayer->SetLevelsToPlay(std::move(levels));
}

void SoakTesterController::BeginSession(const StatusCallback &statusCallback) {
    // Locks first, so that no Refresh can change the settings or the levels while the session is
    // being set up.
    SetLocked(true);
    if (PlaysLive() && editorConfig->configInjector)
        editorConfig->configInjector->SetGameBehind(false);
    // A negative index means that nothing is selected. The session needs a level to begin with, so
    // it takes the first.
    if (levelListView->SelectedIndex() < 0)
        levelListView->SetSelectedIndex(0);
    // Comes before the levels are handed to the player, since the shuffle settings go in here. The
    // seed it returns is written to the console, where it can be read to repeat the same order.
    const int32_t seed = levelListView->CacheSelection(soakSettings->stopCondition == StopConditions::Level,
                                                       soakSettings->shuffleLevels, soakSettings->shuffleLevelSeed);
    RecalculateLevelsToPlay();
    soakTesterPlayer->SetCurrentLevelIndex(levelListView->SelectedIndex());
    ClearReports();
    LogToConsole("Session started at: " + TimeText(DateTime::Now()));
    if (soakSettings->shuffleLevels)
        LogToConsole(Format("Level list shuffle seed: {0}", seed));
    // Refresh leaves the titles alone while the summary has rows. A new session sets them in any
    // case, as its type may differ from that of the last one.
    SetupStaticHeaders();
    SetupSummaryHeaders();
    // Set before StartTests, so that the tool misses no event of the session, and only after
    // ClearReports and the headers are done.
    soakSessionStatusCB = statusCallback;
    forceNewSessionSummaryRow = true;
    soakTesterPlayer->StartTests(-1);
    levelListView->restoreCachedSelection = false;
}

// The summary, the moves, the scenarios and the console are each cleared only if the settings ask
// for it, so results of several sessions can pile up. The level tunings are cleared every time.
void SoakTesterController::ClearReports() {
    if (soakSettings->IsClearOnSessionStart(Report::Summary))
        reports.ClearSummary();
    if (soakSettings->IsClearOnSessionStart(Report::PerMove))
        reports.perMoveRows->Clear();
    if (soakSettings->IsClearOnSessionStart(Report::ScenariosUsed))
        reports.scenarioRows->Clear();
    if (soakSettings->IsClearOnSessionStart(Report::Console) && consoleLogger)
        consoleLogger->Clear();
    if (levelTunings)
        levelTunings->DataSource()->Clear();
    // Forgets the console lines of the last session. Otherwise a session that only checks levels would add its lines
    // below the last scenario's, since it starts no scenario of its own.
    scenarioLogLine = levelLogLine = gameLogLine = nullptr;
    if (consoleLogger)
        consoleLogger->SetMaxConsoleLines(soakSettings->maxConsoleLines);
}

void SoakTesterController::StopTests() {
    // Takes back a waiting StartAnew, or OnLateUpdate would start a new session as soon as this
    // one has stopped.
    startsAnew = false;
    StopTestsWithCB({});
}

// A running session may not stop at once, so a new one can't be started right here. The flag stays
// set until OnLateUpdate finds the lock released.
void SoakTesterController::StartAnew() {
    startsAnew = Locked;
    if (Locked)
        StopTestsWithCB({});
    else
        StartTests();
}

// Calls back with false if there is no session to stop. Otherwise the callback gets its answer
// when the level player has dealt with the request, which may be later; the console then says that
// the stop is queued.
void SoakTesterController::StopTestsWithCB(const std::function<void(bool)> &callback) {
    if (!Locked) {
        if (callback)
            callback(false);
        return;
    }
    const bool isQueued = levelPlayer->StopSession([=, this](bool hasStopped) {
        // Dropped before EndSession, so that the buttons are free again when the status is shown.
        // The session's callback hears nothing of this stop; only the one passed here does.
        soakSessionStatusCB = {};
        // Locked is false if the session ended by itself before it could be stopped.
        if (hasStopped && Locked) {
            LogToConsole("Session stopped!");
            // For a game on the screen, OnPlayerStoppedEarly makes the summary when the game is over.
            if (!PlaysLive())
                SummarizeLevel();
            soakTesterPlayer->EndSession();
            EndSession();
        }
        if (callback)
            callback(hasStopped);
    });
    if (isQueued)
        LogToConsole("Session stop queued!");
}

void SoakTesterController::SummarizeLevel() {
    // Without a finished game there is nothing to sum up, and the flag for a new row is kept for
    // the first summary that has content.
    if (soakSession.gamesPlayed() == 0)
        return;
    // This summary covers the one that was due, so OnLateUpdate need not make it again. The
    // exchange uses up the request for a new row, so later summaries of the same scenario don't
    // ask for another.
    needsSummary = false;
    reports.SummarizeSession(std::exchange(forceNewSessionSummaryRow, false));
    reports.SummarizePerMove();
}

// Called when the last game of a stopped session is over. A game that is shown on the screen ends later than its
// session, so the session's summary is made here.
void SoakTesterController::OnPlayerStoppedEarly() {
    if (PlaysLive()) {
        SummarizeLevel();
        // EndSession has already flushed the table by the time a game on the screen is over, so
        // the row made here needs a flush of its own.
        reports.FlushSummaryDataTableItems();
        ShowStatus();
    }
    StopAudio();
}

void SoakTesterController::ReportToSheet(bool isLast) {
    if (const std::optional<std::string> problem = reports.ReportToSheet(isLast))
        TellProblem(*problem, InfoType::Error);
}

// Puts everything back after a session, however it ended. The rows are flushed before the sheet is
// written, so that the last ones are there, and the lock is released at the end. Callers clear
// soakSessionStatusCB beforehand, as the buttons would otherwise stay disabled for a foreign
// session.
void SoakTesterController::EndSession() {
    soakSession.ForgetOverrides();
    reports.FlushSummaryDataTableItems();
    ReportToSheet(true);
    StopAudio();
    levelListView->restoreCachedSelection = true;
    SetLocked(false);
}

void SoakTesterController::PauseTests() {
    levelPlayer->PauseSession(!levelPlayer->Paused());
    LogLevelStats(false, false);
    ShowStatus();
}

void SoakTesterController::SetLocked(bool isLocked) {
    Locked = isLocked;
    levelListView->SetLocked(isLocked);
    // The exchange also empties formerTimeScale. OnLateUpdate notes the scale only when the field
    // is empty, so the next session takes the then current value and not this old one.
    if (!isLocked && formerTimeScale)
        FrameTime::SetScale(*std::exchange(formerTimeScale, {}));
    ShowStatus();
}

void SoakTesterController::StopAudio() const {
    // Without a configuration or a sound service there is nothing to mute.
    auto *const sound = editorConfig ? editorConfig->ResolveService<Norvex::SoundSettings>() : nullptr;
    if (sound) {
        sound->SetSfxOn(false);
        sound->SetMusicOn(false);
    }
}

void SoakTesterController::OnLateUpdate() {
    AbstractInspectorController::OnLateUpdate();
    // OnPlayerScenarioRepeat only sets the flag, so however many games end within one frame, the
    // summary is made once.
    if (std::exchange(needsSummary, false)) {
        reports.SummarizeSession(std::exchange(forceNewSessionSummaryRow, false));
        reports.FlushSummaryDataTableItems();
        ShowStatus();
    }
    // The game counts as closed only when its restart routine is over, since its context may also
    // be missing while it is starting. Sessions that play no games aren't concerned.
    if (Locked && Plays() && gameRestart.IsOver() && !Norvex::RootProjectContext::Instance()) {
        // The games are dropped before the session is ended, as the game they ran in is gone.
        levelPlayer->DropGames();
        return EndWithProblem("The game was closed");
    }
    // Carries out StartAnew. The exchange is reached only when unlocked, so the request survives
    // while the old session is still stopping.
    if (!Locked && std::exchange(startsAnew, false))
        StartTests();
    if (!Locked)
        return;
    const float wanted =
        std::clamp(soakSettings->playSpeed, SoakTesterDefinition::PLAYSPEED_MIN, SoakTesterDefinition::PLAYSPEED_MAX);
    // Noted once per session, before the first change, so that SetLocked or OnDestroyed can put it
    // back.
    if (!formerTimeScale)
        formerTimeScale = Tarrowby::AnimationSpeedController::PlayersTimeScale();
    // Checked every frame, so the wanted speed is restored if something else changes the scale,
    // and an edited playSpeed takes effect during the session.
    if (FrameTime::Scale() != wanted)
        FrameTime::SetScale(wanted);
}

// --- Callbacks of SoakTesterPlayer ---

void SoakTesterController::OnPlayerStartLevel(bool newLevel) {
    if (!Locked)
        return;
    // A new level gets a console line of its own, while a further game on the same level updates
    // the existing one. In both cases the game gets a new line below it.
    LogLevelStats(newLevel, true);
    if (newLevel) {
        levelListView->ScrollTo(levelListView->SelectedIndex());
        ShowStatus();
    }
}

void SoakTesterController::OnLevelLoad(const SoakTesterLevelLoadInfo &level, bool success) {
    // The callback hears of a failed load before EndWithProblem takes it away. The tool thus gets
    // two messages: the load that failed, then the end of the session with sessionException set.
    if (soakSessionStatusCB) {
        SoakStatusLevelLoadParams params;
        params.levelPathInfo = level;
        params.succeeded = success;
        soakSessionStatusCB(params);
    }
    if (success)
        return;
    EndWithProblem("The level can't be loaded: " + level.ToString());
}

void SoakTesterController::EndWithProblem(const std::string &problem) {
    // Taken out before the session ends, so that ShowStatus frees the buttons and a callback that
    // starts another session at once doesn't have its own callback overwritten.
    const StatusCallback told = std::exchange(soakSessionStatusCB, {});
    isStartingGame = startsAnew = false;
    soakTesterPlayer->EndSession();
    EndSession();
    // Comes after EndSession, whose ShowStatus would otherwise replace the problem in the status
    // text.
    TellProblem(problem, InfoType::Error);
    TellOfEnd(told, true);
}

void SoakTesterController::TellOfEnd(const StatusCallback &told, bool hasFailed) {
    // If a request to stop the session is still waiting, it is carried out now, so that it doesn't stop the next
    // session. Then only the callback of that request is called, not `told`.
    if (levelPlayer->CheckStopSession(false) || !told)
        return;
    SoakStatusSessionCompleteParams params;
    params.soakSetting = soakSettings.Get();
    params.sessionException = hasFailed;
    told(params);
}

void SoakTesterController::OnPlayerGameComplete(const SoakTesterLevelLoadInfo &level) {
    LogGameStats();
    // The line has just received the final result. Forgetting it makes the next game write a line
    // of its own.
    gameLogLine = nullptr;
    if (soakSessionStatusCB) {
        SoakStatusLevelTestCompleteParams params;
        params.levelPathInfo = level;
        soakSessionStatusCB(params);
    }
}

void SoakTesterController::OnPlayerScenarioSet(const SetNextSessionCBParams &answer, bool initial) {
    if (initial) {
        sessionStartTime = DateTime::Now();
        // The baseline for the first game; MeasureMemory moves it on from there.
        memAtSoakStart = Device::MemoryUsage();
        reports.SummarizeScenarios(PexlarConfigBoardInspector::PreGameBoosters());
    }
    levelListView->restoreCachedSelection = true;
    if (!answer.questsActive)
        editorConfig->ShowNotifyAutohide("The configuration can't be overridden. The console tells why.", 5,
                                         Norvex::NotifySequence::None, InfoType::Warning);
    // A session that is about to stop gets no line for a scenario that won't be played.
    if (!answer.stopSession)
        LogScenario(true);
}

void SoakTesterController::OnPlayerScenarioComplete() {
    LogLevelStats(false, false);
    levelListView->restoreCachedSelection = false;
    LogScenario(false);
}

// Adds the memory that the last game has used to its statistics. Not measured for games at full speed, since they run
// at the same time.
void SoakTesterController::MeasureMemory() {
    const std::shared_ptr<const PlayConfig> &played = levelPlayer->Config();
    if (soakSession.gameStatsList.empty() || !played || played->maximizeBlindModeSpeed)
        return;
    // Each reading becomes the baseline of the next game. If usage is 500 at the start, 520 after
    // the first game and 515 after the second, they get 20 and -5, so values can be negative.
    const int64_t before = std::exchange(memAtSoakStart, Device::MemoryUsage());
    soakSession.gameStatsList.back().AddStat(StatType::MEM_USED, static_cast<float>(memAtSoakStart - before));
}

// Closes a scenario. Memory is measured first so that the value is part of the summary, and the
// game line is forgotten so that only the level's line is updated.
void SoakTesterController::OnScenarioSummarize() {
    MeasureMemory();
    gameLogLine = nullptr;
    LogLevelStats(false, false);
    soakSession.isLastGameOfScenario = true;
    needsSummary = false;
    reports.SummarizeSession(forceNewSessionSummaryRow);
    reports.SummarizePerMove();
    ReportToSheet(false);
    // Set after the summary has been made, so that the next scenario begins a row of its own while
    // this one still went where its earlier summaries did.
    forceNewSessionSummaryRow = true;
    soakSession.newSession = false;
    ShowStatus();
}

void SoakTesterController::OnPlayerScenarioRepeat() {
    // With statistics at hand the summary is left to the next OnLateUpdate. Without them the game
    // was left early, and LogGameStats notes that in the console.
    if (soakTesterPlayer->CurrentGameStats())
        needsSummary = true;
    else
        LogGameStats();
}

void SoakTesterController::OnPlayerSessionComplete() {
    LogToConsole("Session completed at " + TimeText(DateTime::Now()) +
                 "; Duration (d.hh.mm:ss): " + DurationSince(sessionStartTime));
    const StatusCallback told = std::exchange(soakSessionStatusCB, {});
    EndSession();
    TellOfEnd(told, false);
}

// --- The console ---

SoakTesterController::Line SoakTesterController::LogToConsole(const std::string &text, const Line &parent,
                                                              InfoType type, bool force) {
    // Returns null if the console report is switched off or there is no console. Callers may keep
    // that null: SetLine ignores it, and LogGameStats writes nothing without a level line.
    // Problems are forced through, whatever the settings say.
    const bool isWanted = force || (soakSettings && soakSettings->IsCreateReportType(Report::Console));
    return isWanted && consoleLogger ? consoleLogger->NewLine(text, parent, type) : nullptr;
}

// Shows a problem in three places, of which the console keeps it. The status text lasts only until
// the next ShowStatus, so callers that also refresh the status must do that first.
void SoakTesterController::TellProblem(const std::string &text, InfoType type) {
    LogToConsole(text, nullptr, type, true);
    if (editorConfig)
        editorConfig->ShowNotifyAutohide(text, 5, Norvex::NotifySequence::None, type);
    if (status)
        status->SetText(text);
}

void SoakTesterController::SetLine(const Line &line, const std::string &text) {
    if (line && consoleLogger)
        consoleLogger->ChangeLineText(line, text);
}

void SoakTesterController::TellWhatIsInForce(const SessionScenario &scenario) {
    // The allowed items are taken from the Production environment's last device group update.
    // Missing labels are passed on as an empty list.
    const PexlarTavroManager::DeviceGroupUpdateArtifacts &update =
        PexlarTavroManager::For(PexlarTavroManager::EnvironmentType::Production)->deviceGroupUpdateArtifacts();
    const SessionScenario::AllowedItems allowed{update.modsAllowed, update.abTestsAllowed};
    const auto [environment, labels] = PexlarUtils::GetTavroInfo();
    reports.UpdateScenarioSummary(scenario, labels.value_or(std::vector<std::string>()), allowed);
}

void SoakTesterController::LogScenario(bool isStart) {
    const SessionScenario *const scenario = soakSession.currentScenario();
    if (!scenario) {
        // Without a scenario the levels that follow have no parent line and stand at the top level
        // of the console.
        scenarioLogLine = nullptr;
    } else if (isStart) {
        scenarioStartTime = DateTime::Now();
        scenarioLogLine =
            LogToConsole(Format("Scenario started at {0}: {1}", TimeText(scenarioStartTime), scenario->name));
        TellWhatIsInForce(*scenario);
    } else {
        // Rewrites the line from the start of the scenario, now with its duration, instead of
        // adding a second one.
        SetLine(scenarioLogLine, Format("Scenario started at {0} (Duration: {1}): {2}", TimeText(scenarioStartTime),
                                        DurationSince(scenarioStartTime), scenario->name));
    }
}

// Writes the level's counts, either as a new line below the scenario or over the existing one. The
// game's line is written along with it if a game begins or if one is already shown; otherwise it
// is left out.
void SoakTesterController::LogLevelStats(bool isNewLine, bool isNewGame) {
    if (!soakSettings->IsCreateReportType(Report::Console))
        return;
    const std::string text =
        Format("{0}: StartedAt:{1}; Played:{2}; Won:{3}; Lost:{4}; WonDB:{5}", soakSession.curLevelInfo.ToString(),
               soakSession.timeStartedStr, soakSession.gamesPlayed(), soakSession.numGamesWon(),
               soakSession.numGamesLost(), soakSession.numGamesWonDB());
    if (isNewLine)
        levelLogLine = LogToConsole(text, scenarioLogLine);
    else
        SetLine(levelLogLine, text);
    if (isNewGame)
        gameLogLine = nullptr;
    if (isNewGame || gameLogLine)
        LogGameStats();
}

void SoakTesterController::LogGameStats() {
    if (!levelLogLine)
        return;
    const SoakTesterPlayer::Stats &stats = soakTesterPlayer->CurrentGameStats();
    std::string text;
    if (!stats) {
        text = Format("{0}: Current game exited!", soakSession.gamesPlayed());
    } else {
        const bool isOver = stats->gameComplete();
        // The number of the game in play is one more than the games finished: with 3 finished, the
        // fourth shows 3 + 1 = 4. Once it is over the count includes it, so nothing is added and
        // it stays 4. A negative number of moves is shown as 0.
        text = Format("{0}, {1} ({2}) - Seed:{3}; SeedAI:{4}; ({5}/{6}) ", soakSession.gamesPlayed() + !isOver,
                      Convert<std::string>(Value(soakSession.playMode)), Convert<std::string>(Value(stats->aiQuality)),
                      stats->seed, stats->seedAI, ToText(std::max(stats->GetStat(StatType::MOVES_MADE), 0.0F)),
                      ToText(stats->GetStat(StatType::LEVEL_MOVES)));
        // gameWonDB is asked before gameWon, so that such a win is named as its own kind.
        text += !isOver              ? levelPlayer->StatusString()
                : stats->gameWonDB() ? "Result:Won(DB)"
                : stats->gameWon()   ? "Result:Won"
                                     : "Result:Lost";
        text += stats->noValidMoveFound ? "; No valid move found!" : "";
        text += stats->maxMovesReached ? "; Max moves reached without winning!" : "";
    }
    if (gameLogLine) {
        SetLine(gameLogLine, text);
    } else {
        gameLogLine = LogToConsole(text, levelLogLine);
        // A new game line also clears the error line, so each game can report its error once, and
        // later updates of the same game don't repeat it.
        errorLogLine = nullptr;
    }
    if (stats && !stats->errorString.empty() && !errorLogLine)
        errorLogLine = LogToConsole(stats->errorString, gameLogLine, InfoType::Error);
}

void SoakTesterController::LogMove(const MoveEventInfo &move) {
    const SoakTesterPlayer::Stats &stats = soakTesterPlayer->CurrentGameStats();
    // Without statistics the move counts as number 0, which pauseOnMoveNums is then compared with.
    const auto moves = static_cast<int32_t>(stats ? std::max(stats->GetStat(StatType::MOVES_MADE), 0.0F) : 0);
    if (gameLogLine && !soakSettings->logMovesFlags.empty()) {
        using Log = SoakTesterDefinition::LogPerMoveFlags;
        // Builds the line from the parts that the settings ask for. Move 12 from 3,4 to 3,5 with a
        // score of 250, with moves and score switched on, reads "12: [3,4] -> [3,5] (250)".
        std::string text = ToText(moves);
        if (move.moveContext != MoveEventInfo::Context::Normal)
            text += move.moveContext == MoveEventInfo::Context::IGB ? " (IGB)" : " (Power)";
        if (soakSettings->IsLogPerMoveInfo(Log::Moves)) {
            if (move.move)
                text += Format(": [{0},{1}] -> [{2},{3}]", move.move->vector0.x, move.move->vector0.y,
                               move.move->vector1.x, move.move->vector1.y);
            text += move.infoStr.empty() ? "" : " [" + move.infoStr + "]";
        }
        if (soakSettings->IsLogPerMoveInfo(Log::BoardHash))
            text += " [" + move.boardHashInfo + "]";
        if (soakSettings->IsLogPerMoveInfo(Log::Score))
            text += Format(" ({0})", move.score);
        LogToConsole(text, gameLogLine);
    }
    if (gameLogLine)
        LogGameStats();
    if (PlaysLive())
        ShowStatus();
    // PauseTests switches between paused and running, so this relies on moves being made only
    // while the session isn't paused.
    if (soakSettings->pauseOnEveryMove || std::ranges::count(soakSettings->pauseOnMoveNums, moves) > 0)
        PauseTests();
}

void SoakTesterController::LogLevelPlayerStateChange(LevelPlayer &, EControllerState) {
    if (gameLogLine)
        LogGameStats();
    if (PlaysLive())
        ShowStatus();
}

// Gives, for example, "12 of 25 moves, 5 bought". The first number leaves out extra moves, a
// negative count appears as 0, and the last part is dropped if nothing was bought.
static std::string MovesOf(const SoakGameStats &game) {
    const float bought = game.GetStat(StatType::DB_EXTRA_MOVES_MADE);
    return Format("{0} of {1} moves", std::max(game.GetStat(StatType::MOVES_MADE_EXCLUDING_EXTRA), 0.0F),
                  game.GetStat(StatType::LEVEL_MOVES)) +
           (bought > 0 ? Format(", {0} bought", bought) : "");
}

// Derives the buttons and the text from the present state alone, so it can be called after any
// change and in any order. The buttons are set even if there is no status label.
void SoakTesterController::ShowStatus() {
    const bool isPaused = levelPlayer && levelPlayer->Paused();
    // A session with a callback belongs to another tool, which alone may start and stop it.
    const bool isOwned = bool(soakSessionStatusCB);
    // Start also resumes a paused session, so it is enabled then too.
    if (startButton)
        startButton->SetInteractable(!isOwned && (!Locked || isPaused));
    // While paused, resuming is left to the start button. For a session owned by another tool that
    // button is disabled, so pause stays enabled and resumes it instead.
    if (pauseButton)
        pauseButton->SetInteractable(Locked && (!isPaused || isOwned));
    if (stopButton)
        stopButton->SetInteractable(Locked && !isOwned);
    if (!status)
        return;
    // Sessions that only load or check levels have no wins to report, so they count levels instead
    // of games.
    const bool countsGames = Plays() && soakSettings->sessionType != SoakTesterDefinition::SessionType::TestLoadOnly;
    const int32_t played = soakSession.totalGamesPlayed;
    const int32_t won = soakSession.totalGamesWon + soakSession.totalGamesWonDB;
    // Gives "one game, won" for a single win, and "1,200 games, 300 of them won" for larger
    // numbers. Wins of both kinds are added together.
    const std::string games = !countsGames  ? Format(played == 1 ? "{0:N0} level" : "{0:N0} levels", played)
                              : played == 1 ? won == 1 ? "one game, won" : "one game, lost"
                                            : Format("{0:N0} games, {1:N0} of them won", played, won);
    // A game on the screen takes a while, so its moves are shown.
    const SoakTesterPlayer::Stats &game = soakTesterPlayer->CurrentGameStats();
    const std::string progress = PlaysLive() && game ? MovesOf(*game) : games;
    const std::string idle = levelListView->ItemsCount() == 1 ? "Ready" : "Mark levels, then start";
    // The order of the cases matters: a game that is starting is named before a pause, and the
    // level is only shown when neither applies. Without a session, the last result stays visible
    // until the next one begins.
    status->SetText(!Locked          ? soakSession.totalGamesPlayed > 0 ? "Done: " + games : idle
                    : isStartingGame ? "Starting the game"
                    : isPaused       ? "Paused after " + progress
                               : (countsGames ? "Playing " : "Checking ") + soakSession.curLevelInfo.BundleName() +
                                     ": " + progress);
}

void SoakTesterController::Describe(TypeDescription<SoakTesterController> type) {
    using Self = SoakTesterController;
    // Makes these members known by description. The code above assigns none of the listed fields,
    // so they have to be filled in before OnCreated runs; those it uses without a null check, such
    // as levelListView, levelPlayer and summaryDataTable, are required.
    type.Base<AbstractInspectorController>()
        .Fields<&Self::levelListView, &Self::levelPlayer, &Self::igbPanel, &Self::consoleLogger,
                &Self::summaryDataTable, &Self::perMoveDataTable, &Self::scenarioDataTable, &Self::moveAIDataTable,
                &Self::levelTunings, &Self::title, &Self::description, &Self::status, &Self::startButton,
                &Self::pauseButton, &Self::stopButton, &Self::settingsPage, &Self::levelChoice>()
        .Methods<&Self::StartTests, &Self::StopTests, &Self::PauseTests, &Self::ShowLevelInfo,
                 &Self::CalculateMoveQuality, &Self::CopySummary, &Self::ExitCurrentGame>();
}
DESCRIBED_TYPE(SoakTesterController, "LevelEditor.SoakTesterController")

}
