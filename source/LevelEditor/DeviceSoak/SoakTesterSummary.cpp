/*
 * Collects tab-separated lines in summaryBuilder, which OnCopySummary puts on the clipboard. For
 * games, LogSummaryHeader writes the column names and LogGameStats the cells, both chosen by the
 * session type, so a column has to be changed in both. The check of level mappings is a chain of
 * its own: BeginValidation has GatherLevelLoadOps fill levelLoadOps, ValidateLevels starts the
 * loads, and OnLevelValidated writes a line for each result. That method also counts
 * levelsToValidate down, and the last result calls EndValidation.
 */
#include "LevelEditor/DeviceSoak/SoakTesterDebugWidget.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"

// Writes the results of a soak test in the game, for testers to copy: a line for each game, or for each level if the
// test only checks that the levels exist.
namespace LevelEditor {

using namespace Tarrowby;
using Norvex::ServiceRef;
using Norvex::Services;
using SoakWidget = SoakTesterDebugWidget;
using StatType = SoakGameStats::StatType;
using Session = SoakTesterDefinition::SessionType;

// --- Game results ---

void SoakWidget::LogSummaryHeader() {
    switch (currentSoakTest->sessionType) {
    case Session::TestLoadOnly:
        summaryBuilder += "Level Number\tMapped Level\tBase Moves\tFinal Moves\tLVL DLT Move Count\tLVL DLT Move Adj\t"
                          "EHD Move Mod\tWS Mod\tLosses Mod\n";
        break;
    case Session::RunUntilWinLite:
        summaryBuilder += "Level Number\tMapped Level\tBase Moves\tMoves Made\tAI Quality\tResult\tNotes\n";
        break;
    // These four columns fit the lines that OnLevelValidated writes, not those of LogGameStats.
    case Session::Custom1:
        summaryBuilder += "World Type\tLevel Index\tLevel Bundle\tStatus\n";
        break;
    default:
        summaryBuilder += "Level Number\tMapped Level\tBase Moves\tFinal Moves\tMoves Made\tGame Num\tAI Quality\tSeed"
                          "\tSeedAI\tResult\tNotes\n";
    }
}

std::string SoakWidget::GetCurrentGameResult(const SoakGameStats &stats) const {
    // The order matters: an unfinished game shows the status of the level player, and a game for
    // which both gameWonDB and gameWon hold is shown as "Won(DB)".
    return !stats.gameComplete() ? levelPlayer->StatusString()
           : stats.gameWonDB()   ? "Won(DB)"
           : stats.gameWon()     ? "Won"
                                 : "Lost";
}

static std::string GetCurrentGameExtraInfo(const SoakGameStats &stats) {
    return std::string(stats.noValidMoveFound ? "; No valid move found!" : "") +
           (stats.maxMovesReached ? "; Max moves reached without winning!" : "");
}

void SoakWidget::LogGameStats() {
    const SoakTesterLevelLoadInfo &level = soakSession.curLevelInfo;
    const Stats &stats = soakTesterPlayer->CurrentGameStats();
    if (!stats) {
        summaryBuilder += Format("{0}: Current game exited!\n", soakSession.gamesPlayed());
        return;
    }
    std::vector<std::string> cells{ToText(level.Number), level.BundleName()};
    const auto add = [&](std::initializer_list<StatType> wanted) {
        for (const StatType stat : wanted)
            cells.push_back(ToText(stats->GetStat(stat)));
    };
    const std::string quality = Convert<std::string>(Value(stats->aiQuality));
    const std::string result = GetCurrentGameResult(*stats), notes = GetCurrentGameExtraInfo(*stats);
    // A load without a known result counts as failed too. The line then ends after the error,
    // which stands in the third column.
    if (!level.LevelLoaded.value_or(false)) {
        cells.emplace_back("Error Loading!");
    } else if (currentSoakTest->sessionType == Session::TestLoadOnly) {
        add({StatType::LEVEL_MOVES_ORIGINAL, StatType::LEVEL_MOVES, StatType::TUNING_LVLDELTA_MOVE_COUNT,
             StatType::TUNING_LVLDELTA_MOVE_ADJ, StatType::TUNING_EHD_MOVE_MODIFIER,
             StatType::TUNING_EHD_MOVE_WINSTREAK_MODIFIER, StatType::TUNING_EHD_MOVE_LOSSES_MODIFIER});
    } else if (currentSoakTest->sessionType == Session::RunUntilWinLite) {
        add({StatType::LEVEL_MOVES_ORIGINAL, StatType::MOVES_MADE});
        cells.insert(cells.end(), {quality, result, notes, ""});
    } else {
        add({StatType::LEVEL_MOVES_ORIGINAL, StatType::LEVEL_MOVES, StatType::MOVES_MADE});
        // A running game is not in gamesPlayed yet, so one is added: after four finished games,
        // the one being played has the number 5.
        cells.insert(cells.end(), {ToText(soakSession.gamesPlayed() + !stats->gameComplete()), quality,
                                   ToText(stats->seed), ToText(stats->seedAI), result, notes});
    }
    summaryBuilder += Join("\t", cells) + "\n";
}

void SoakWidget::OnCopySummary() const {
    Device::SetClipboard(summaryBuilder);
    Console::Log(currentStatus == SoakStatus::Playing
                     ? Format("Results copied (Games played: {0})", soakSession.totalGamesPlayed)
                     : "Results copied");
}

// --- Names of levels ---

static constexpr std::string_view defaultProgression = "Default Progression", rainbowRun = "Riruriz Ida";
// If the rainbow run has no level with a certain number, this text and the number stand in place of the level's name.
static constexpr std::string_view missingInRun = "Missing RR Idx: ";

// The first entry with a key wins and later ones are dropped without a message. GatherLevelLoadOps
// relies on this to fill gaps without replacing what the config lists.
void SoakWidget::AddLevelLoadOp(std::string key, std::string_view worldType, std::string bundle) {
    if (std::ranges::count(levelLoadOps, key, &LevelLoadOp::key))
        return;
    // Names that begin with "lv" are replaced by the helpers' other name, if there is one. Other
    // texts, such as missingInRun with its number, stay as they are.
    if (const std::string file = PexlarProjectHelpers::OtherLevelName(bundle);
        bundle.starts_with("lv") && !file.empty())
        bundle = file;
    levelLoadOps.push_back({std::move(key), std::string(worldType), std::move(bundle)});
}

// Adds an event's levels to levelLoadOps, numbered from 1 across all tiers.
template <typename Quest>
void SoakWidget::AddLevelPools(std::string_view typeName) {
    static constexpr int32_t tiers = 5;
    const ServiceRef<Norvex::IQuestModelManager> quests;
    Quest *const active = quests ? quests->template GetFirstActiveQuest<Quest>() : nullptr;
    // An active quest is preferred, and the first quest of this type is the fallback. Without the
    // quest service both are null, and the loop below adds nothing.
    const Quest *const quest = active || !quests ? active : quests->template GetFirstQuest<Quest>();
    int32_t number = 0;
    for (int32_t tier = 1; quest && tier <= tiers; ++tier) {
        // A tier without a pool counts as empty. With three levels in tier 1 and two in tier 2,
        // the second tier gets the numbers 4 and 5.
        const List pool = quest->GetLevelPool(tier);
        for (const Value &name : pool ? pool : List())
            AddLevelLoadOp(Format("{0}_{1}", typeName, ++number), typeName, Convert<std::string>(name));
    }
}

bool SoakWidget::GatherLevelLoadOps() {
    levelLoadOps.clear();
    const auto *const mapping = Services::Config()->Get<LevelMappingConfig>();
    if (!mapping) {
        Log().Error("LevelMappingConfig is not set, cannot validate level mappings!");
        return false;
    }
    // The entries of the config have to come first, because the loops further down add the same
    // keys again for whatever is not listed.
    for (const auto &[level, bundle] : mapping->DefaultProgression)
        AddLevelLoadOp("dp" + level, defaultProgression, bundle);
    int32_t lastOfRun = 0;
    for (const auto &[index, bundle] : mapping->RainbowRunProgression) {
        AddLevelLoadOp("rr" + index, rainbowRun, bundle);
        // An index that is not a number counts as 0, so it does not move the end of the run.
        lastOfRun = std::max(lastOfRun, TryParse<int32_t>(index).value_or(0));
    }
    const ServiceRef<User> player;
    const int32_t lastLevel = player ? player->MaxLevel() : 0;
    // Covers the levels up to the player's highest that the progression does not list, with the
    // bundle that the mapping gives for them. Without a user there are none.
    for (int32_t level = 1; level <= lastLevel; ++level)
        AddLevelLoadOp("dp" + ToText(level), defaultProgression,
                       mapping->GetLevelBundleMapping(WorldType::DEFAULT, ToText(level)));
    // If the run lists 1, 2 and 4, then lastOfRun is 4 and just "rr3" is new here, so it gets the
    // text for a missing level.
    for (int32_t index = 1; index <= lastOfRun; ++index)
        AddLevelLoadOp("rr" + ToText(index), rainbowRun, std::string(missingInRun) + ToText(index));
    AddLevelPools<BiscaneWalkQuestModel>("BiscaneWalkQuestModel");
    AddLevelPools<TierChallengeQuestModel>("TierChallengeQuestModel");
    return true;
}

void SoakWidget::OnValidateLevelMappings() {
    if (StateCanChangeSoakTest())
        BeginValidation();
}

void SoakWidget::BeginValidation() {
    // Without a config, the status has not been changed yet, so restoring the game state is
    // enough.
    if (!GatherLevelLoadOps())
        return RestoreGameStateFromBeforeTest();
    // Status and count have to be set before the routine starts: OnLevelValidated ignores results
    // in any other status and ends the check when the count reaches 0.
    SetStatus(SoakStatus::Validating);
    levelsToValidate = levelLoadOps.size();
    // With no levels, no result would come in to end the check, so it ends here.
    if (levelLoadOps.empty()) {
        Console::Log("No level load operations found for validation!");
        return EndValidation();
    }
    StartRoutine(ValidateLevels());
}

Routine SoakWidget::ValidateLevels() {
    static constexpr size_t perFrame = 50;
    for (size_t begun = 0; begun < levelLoadOps.size();) {
        // A copy, because the result may come in frames later, when the entry in levelLoadOps
        // could be gone.
        const LevelLoadOp level = levelLoadOps[begun];
        // If there is no level with this number, `bundle` has the text missingInRun instead of a name. Nothing is
        // loaded then.
        if (level.bundle.starts_with(missingInRun))
            OnLevelValidated(level, false);
        else
            AssetServiceExtensions::LoadLevelDefinition<Tarrowby::LevelDefinition>(level.bundle)
                ->WithValue({this, [this, level](const Ref<Tarrowby::LevelDefinition> &definition) {
                                 OnLevelValidated(level, bool(definition));
                             }});
        // Spreads the start of the loads over frames, without waiting for their results: 120
        // levels are begun as 50, 50 and 20.
        if (++begun % perFrame == 0)
            co_await NextFrame();
    }
}

void SoakWidget::OnLevelValidated(const LevelLoadOp &level, bool isFound) {
    // Drops results that come in after the check has ended or given way to another status.
    if (currentStatus != SoakStatus::Validating)
        return;
    // The lines stand in the order in which results come in, which can differ from the order of
    // levelLoadOps.
    summaryBuilder +=
        Format("{0}\t{1}\t{2}\t{3}\n", level.worldType, level.key, level.bundle, isFound ? "FOUND" : "NOT FOUND");
    statusText = Format("Validating... {0} remaining", --levelsToValidate);
    HandleUI();
    if (levelsToValidate > 0)
        return;
    EndValidation();
    // Set after EndValidation, so that this text is the one that remains.
    statusText = "Validation complete!";
}

void SoakWidget::EndValidation() {
    RestoreGameStateFromBeforeTest();
    SetStatus(SoakStatus::Inactive);
}

}
