/*
 * Derives a few values from the settings of a soak test and from a level entry, and describes the
 * settings to the type description system. The helper functions only read fields, so their answers
 * follow the current settings and need no order of calls. The descriptions pair enum values with
 * texts and list the fields by member pointer. The sheet settings are described separately, and
 * enter the definition as one of its fields.
 */
#include "LevelEditor/Soak/SoakTesterDefinition.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

// Follows the mapped path if there is one, then drops the folders and the last extension:
// "Levels/Forest_12.json" gives "Forest_12". An empty path gives an empty name.
std::string SoakTesterLevelLoadInfo::BundleName() const { return std::filesystem::path(FinalPath()).stem(); }

std::string SoakTesterLevelLoadInfo::ToString() const {
    // The + binds more tightly than the ?:, so the suffix belongs to the mapped case alone.
    // "a.json" mapped to "b.json" gives "b.json (Mapped from a.json)".
    return MappedFullPath.empty() ? FullPath : MappedFullPath + " (Mapped from " + FullPath + ")";
}

bool SoakTesterDefinition::HasEnabledLocalConfigOverrides() const {
    // Generic, as it must accept both the definition and a scenario. An empty list counts as
    // having nothing enabled.
    const auto hasEnabled = [](const auto &owner) {
        return std::ranges::any_of(owner.configOverrides, &ConfigOverrideInfo::enabled);
    };
    // Scenarios are searched only if the definition itself has no enabled override. An enabled
    // override within a disabled scenario doesn't count.
    return hasEnabled(*this) || std::ranges::any_of(scenarios, [&](const SessionScenario &scenario) {
               return scenario.enabled && hasEnabled(scenario);
           });
}

std::string SoakTesterDefinition::SettingsName() const {
    // With the sheet enabled, "Daily" and the session name "Run A" give "Daily (Run A)"; otherwise
    // the session name is ignored.
    return googleSheetSoakSettings.enabled ? Name() + " (" + googleSheetSoakSettings.sessionName + ")" : Name();
}

using Session = SoakTesterDefinition::SessionType;
using Stop = SoakTesterDefinition::StopConditions;
using Mode = SoakTesterDefinition::PlayMode;
using Report = SoakTesterDefinition::ReportTypeFlags;
using MoveLog = SoakTesterDefinition::LogPerMoveFlags;
using Audio = SoakTesterDefinition::AudioMode;
// The texts are written out apart from the enumerators, so renaming an enumerator leaves its text
// as it was. A new enumerator needs an entry of its own here.
DESCRIBED_ENUM(Session, "LevelEditor.SoakSessionType", {"Standard", Session::Standard},
               {"RunUntilWin", Session::RunUntilWin}, {"TestLoadOnly", Session::TestLoadOnly},
               {"ValidateOnly", Session::ValidateOnly}, {"BlockUsageHistogram", Session::BlockUsageHistogram},
               {"RunUntilWinLite", Session::RunUntilWinLite}, {"Custom1", Session::Custom1},
               {"Custom2", Session::Custom2}, {"Custom3", Session::Custom3})
DESCRIBED_ENUM(Stop, "LevelEditor.SoakStopConditions", {"Level", Stop::Level}, {"Cycle", Stop::Cycle},
               {"Continuous", Stop::Continuous})
DESCRIBED_ENUM(Mode, "LevelEditor.SoakPlayMode", {"LiveModeAI", Mode::LiveModeAI},
               {"LiveModeManual", Mode::LiveModeManual}, {"Blind", Mode::Blind})
DESCRIBED_ENUM(Report, "LevelEditor.SoakReportTypeFlags", {"Console", Report::Console}, {"Summary", Report::Summary},
               {"PerMove", Report::PerMove}, {"ScenariosUsed", Report::ScenariosUsed},
               {"LevelTunings", Report::LevelTunings})
DESCRIBED_ENUM(MoveLog, "LevelEditor.SoakLogPerMoveFlags", {"Moves", MoveLog::Moves}, {"BoardHash", MoveLog::BoardHash},
               {"Score", MoveLog::Score})
DESCRIBED_ENUM(Audio, "LevelEditor.SoakAudioMode", {"SoundOn", Audio::SoundOn}, {"MusicOn", Audio::MusicOn})

void GoogleSheetSoakSettings::Describe(TypeDescription<GoogleSheetSoakSettings> type) {
    using Self = GoogleSheetSoakSettings;
    type.Fields<&Self::googleSheetId, &Self::timeoutSecondsLevelStarted, &Self::batchIntervalSeconds,
                &Self::maxRetryAttempts, &Self::slackServiceId, &Self::sessionName, &Self::sheetNameOverride,
                &Self::enabled>();
}
void SoakTesterDefinition::Describe(TypeDescription<SoakTesterDefinition> type) {
    using Self = SoakTesterDefinition;
    // Renaming or removing a member without changing this list fails to compile, but a new member
    // that is left out gives no error.
    type.Base<NamedAsset>()
        .Fields<&Self::description, &Self::searchLevelDirs, &Self::playSpeed, &Self::logMovesFlags,
                &Self::pauseOnMoveNums, &Self::pauseOnEveryMove, &Self::doSnapShotOnLoad, &Self::snapShotFolder,
                &Self::configOverrides, &Self::minAttemptsPerLevel, &Self::maxAttemptsPerLevel, &Self::playMode,
                &Self::seedOverride, &Self::seedOverrideAI, &Self::sessionType, &Self::stopCondition,
                &Self::shuffleLevels, &Self::shuffleLevelSeed, &Self::maximizeBlindModeSpeed, &Self::rebootDeviceOnce,
                &Self::audioMode, &Self::blockRemapping, &Self::createReportTypes, &Self::reportClearOptions,
                &Self::maxConsoleLines, &Self::maxSummaryLines, &Self::summaryUpdateStride, &Self::maxAiMoves,
                &Self::aiQuality, &Self::useStrategy, &Self::autoFirePowers, &Self::scenarios,
                &Self::googleSheetSoakSettings>();
}
DESCRIBED_TYPE(SoakTesterDefinition, "LevelEditor.SoakTesterDefinition")

}
