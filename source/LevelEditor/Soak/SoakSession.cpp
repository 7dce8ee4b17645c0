/*
 * Leads a session through its enabled scenarios and keeps the games of the current level beside
 * the running totals. ResetAll comes first, because it fills the list that SetNextScenario walks
 * through with curScenarioIdx; SetNewLevel then precedes each game and AddGamePlayed stores its
 * result. SetNextScenario also swaps the stored configuration for that of the test and the
 * scenario, and answers through a callback that may run after a restart of the game. The flag
 * hadOverrides outlives the sessions, so a later one still knows that the running game has a
 * changed configuration.
 */
#include "LevelEditor/Soak/SoakSession.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Time.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Workbench/RunningGame.h"

namespace LevelEditor {

using ConfigOverrides = Norvex::LocalConfigOverrideHelper;

// Whether the running game was started with overrides of its configuration, by this test or another one.
static constinit ProcessWide<bool> hadOverrides;

// The pointer leads into scenarioList, so the next ResetAll invalidates it. It is null for index
// -1 and also after the last scenario, when the index equals the size of the list.
SessionScenario *SoakSession::currentScenario() {
    const bool hasOne = curScenarioIdx >= 0 && curScenarioIdx < numScenarios();
    return hasOne ? &scenarioList[size_t(curScenarioIdx)] : nullptr;
}

// Covers the current level, since SetNewLevel empties gameStatsList. Sums over several levels are
// in the total counters.
float SoakSession::GetSessionStat(SoakGameStats::StatType statType, AggregateType aggregateType,
                                  const AggregatableStats::Predicate<SoakGameStats> &predicate) const {
    return AggregatableStats::AggregateStat(std::span<const SoakGameStats>(gameStatsList), statType, aggregateType,
                                            predicate);
}

// The index counts enabled scenarios: if the first of three is disabled, 0 means the second. The
// argument must not be scenarioList itself, which is cleared before the copy.
void SoakSession::ResetAll(const std::vector<SessionScenario> &scenarios, int32_t scenarioIdx) {
    SetNewLevel({}, {}, true, SoakTesterDefinition::PlayMode::LiveModeAI);
    totalGamesPlayed = totalGamesWon = totalGamesLost = totalGamesWonDB = 0;
    newSession = true;
    newCycle = false;
    curScenarioIdx = scenarioIdx;
    scenarioList.clear();
    std::ranges::copy_if(scenarios, std::back_inserter(scenarioList), &SessionScenario::enabled);
}

void SoakSession::SetNewLevel(const Ref<MatchGame::AbstractLevelDefinition> &levelDef,
                              const SoakTesterLevelLoadInfo &pathInfo, bool newLevel,
                              SoakTesterDefinition::PlayMode mode) {
    // Further games of the same level skip this, so their results add up and the start time stays.
    if (newLevel) {
        gameStatsList.clear();
        isLastGameOfScenario = false;
        predictedWinRate.reset();
        timeStartedStr = ToText(DateTime::Now(), "HH:mm:ss");
    }
    curLevelDef = levelDef;
    curLevelInfo = pathInfo;
    playMode = mode;
}

// Counts the game but not its outcome; the caller adds that with the IncrementTotal methods.
void SoakSession::AddGamePlayed(SoakGameStats gameStats) {
    gameStatsList.push_back(std::move(gameStats));
    ++totalGamesPlayed;
}

// --- Scenarios ---

bool SoakSession::ChooseScenario(const SoakTesterDefinition &soakSettings, bool initialUse) {
    const bool isEndless = soakSettings.stopCondition == SoakTesterDefinition::StopConditions::Continuous;
    // The index -1 makes currentScenario return null, and SetNextScenario doesn't take this false
    // for the end of the session.
    if (soakSettings.ProcessingOnly()) {
        curScenarioIdx = -1;
        return false;
    }
    // Without scenarios, the index stays as ResetAll has set it, and the levels are still played
    // once with the test's own configuration.
    if (initialUse) {
        if (numScenarios() > 0)
            curScenarioIdx = 0;
        return true;
    }
    // With two scenarios, index 0 becomes 1 and is played; the next call makes it 2 and goes on
    // below. An index of -1 isn't raised, so a test without scenarios also ends here unless it is
    // endless.
    if (curScenarioIdx >= 0 && ++curScenarioIdx < numScenarios())
        return true;
    if (!isEndless)
        return false;
    // An index past the end becomes 0, the first scenario, while -1 stays -1.
    curScenarioIdx = std::min(curScenarioIdx, 0);
    newCycle = true;
    return true;
}

// The test's files come first, so that a scenario can replace them. If the test has A and the
// scenario has A and B, the result is the scenario's A, then B.
std::vector<ConfigOverrides::ConfigFile> SoakSession::Overrides(const SoakTesterDefinition &soakSettings) {
    std::vector<ConfigOverrides::ConfigFile> files;
    const auto add = [&](const std::vector<ConfigOverrideInfo> &overrides) {
        for (const ConfigOverrideInfo &one : overrides) {
            const std::string key = one.ConfigKey(), path = one.ConfigPath();
            if (!one.enabled || key.empty() || path.empty())
                continue;
            const ConfigOverrides::ConfigFile file{.name = key,
                                                   .path = PexlarUtils::PlaceOf(path),
                                                   .selected = true,
                                                   .enabled = true,
                                                   .format = one.fileFormat,
                                                   .text = one.configOverride->Text()};
            const auto earlier = std::ranges::find(files, key, &ConfigOverrides::ConfigFile::name);
            if (earlier == files.end())
                files.push_back(file);
            else
                *earlier = file;
        }
    };
    add(soakSettings.configOverrides);
    if (const SessionScenario *const scenario = currentScenario())
        add(scenario->configOverrides);
    return files;
}

// Leaves hadOverrides set, because the running game still uses the overrides until it restarts.
// The next SetNextScenario therefore asks for a restart even if it has no overrides itself.
void SoakSession::ForgetOverrides() {
    if (hadOverrides.Get())
        ConfigOverrides::PurgePersistedConfig();
}

void SoakSession::SetNextScenario(const SoakTesterDefinition &soakSettings, Norvex::PexlarConsoleLogger *consoleLogger,
                                  bool initialUse, const ScenarioCallback &onScenarioSet) {
    SetNextSessionCBParams answer;
    answer.stopSession = !ChooseScenario(soakSettings, initialUse);
    newScenario = curScenarioIdx >= 0;

    // Only the workbench has a player of its own, whose data may be deleted.
    const bool ownsPlayer = PexlarConfig::Instance();
    // Sessions that only check levels have no scenarios: stopSession is always true for them, but doesn't mean the end.
    const bool isOver = answer.stopSession && !soakSettings.ProcessingOnly();
    // After the last scenario the list is empty, so the step below only restores the game's own
    // configuration.
    const std::vector<ConfigOverrides::ConfigFile> overrides =
        ownsPlayer && !isOver ? Overrides(soakSettings) : std::vector<ConfigOverrides::ConfigFile>();
    if (ownsPlayer) {
        ConfigOverrides::PurgePersistedConfig();
        PexlarUtils::PurgeLocalAppData();
    }
    const SessionScenario *const scenario = currentScenario();
    std::vector<std::string> problems;
    for (const ConfigOverrides::ConfigFile &file : overrides) {
        std::vector<std::string> found;
        ConfigOverrides::PopulateLocalConfig(file, &found);
        for (const std::string &problem : found)
            problems.push_back(file.name + ": " + problem);
    }
    // One problem in one file is enough: nothing is saved then, and hasOverrides is false even if
    // other files had none.
    answer.questsActive = problems.empty();
    const bool hasOverrides = !overrides.empty() && answer.questsActive;
    // The exchange must stand first, or a true hasOverrides would skip it and leave the old flag.
    // Going from overrides to none also counts as a change; going from none to none doesn't.
    const bool changesConfiguration = std::exchange(hadOverrides.Get(), hasOverrides) || hasOverrides;
    if (ownsPlayer && answer.questsActive)
        ConfigOverrides::SavePersistedConfig(!hasOverrides || (scenario && scenario->deviceGroupMarking.enabled));
    if (consoleLogger && !problems.empty()) {
        const auto parent = consoleLogger->NewLine("Error updating local config: ", nullptr, Norvex::InfoType::Error);
        for (const std::string &problem : problems)
            consoleLogger->NewLine(problem, parent);
    }
    if (consoleLogger && scenario && !answer.stopSession) {
        for (const std::string &problem : scenario->UnknownHelp())
            consoleLogger->NewLine(problem, nullptr, Norvex::InfoType::Error);
    }
    // Captures copies, since restartGame may call this after SetNextScenario has returned.
    const auto tell = [=] {
        if (onScenarioSet)
            onScenarioSet(answer);
    };
    // Even levels played without a screen need a running game, since they use its configuration. The game notices a
    // changed configuration only when it restarts.
    const bool needsGame = !answer.stopSession && !Norvex::RootProjectContext::Instance();
    if ((changesConfiguration || needsGame) && restartGame)
        restartGame(tell);
    else
        tell();
}

}
