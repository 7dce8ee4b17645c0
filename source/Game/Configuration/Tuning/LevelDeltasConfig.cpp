/*
 * Changes the moves and boards of single levels through the configuration. FromObject applies a
 * new configuration at once, or keeps it until Apply is called without a value; Apply then refills
 * the tables. GetDelta first stores the chosen level's name in CurrentLevelName, on which the
 * table lookups and target checks depend. It then searches the tables for the two maps, or the
 * configuration of an active quest for the side worlds.
 */
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/ILevelProgression.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// "ren" arrives as a number but is kept as a flag: 1 or more switches it on, 0 or less off.
void BoardDelta::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("bcr", baseColorRatio, As::ConvertedText)
        .Read("dcr", dcwColorRatio, As::ConvertedText)
        .ReadWith("ren", [&](const Value &number) { rcwEnabled = ConfigReader::To<int32_t>(number) > 0; })
        .Read("colorFactory", colorFactory)
        .Read("colorFactoryDcw", colorFactoryDcw)
        .Read("oCt", objectiveCounts)
        .Read("oTy", objectiveTypes);
}

LevelDelta::LevelDelta(std::string_view key, const Value &value) {
    const ConfigReader reader(value);
    reader.Read("tb", id, As::ConvertedText).Read("moveAdjustment", moveAdjustment).Read("moveCount", moveCount);
    std::optional<std::vector<BoardDelta>> boards;
    if (!TryParse<int32_t>(key))
        reader.Read("board", boards);
    // An absent list leaves board unset, which is different from a list with no boards. The
    // elements are converted to the type that the inherited member holds.
    if (boards)
        board.emplace(boards->begin(), boards->end());
    reader.Read("levelRevisionModifier", levelRevisionModifier);
}

// --- Reading ---

// If ranges is null, keys such as "[10-20]" are stored like any other.
static void ReadDeltaSection(const ConfigReader &root, std::string_view section, LevelDeltasConfig::Deltas &deltas,
                             LevelDeltasConfig::RangeDeltas *ranges = nullptr) {
    Dictionary entries;
    root.Read(section, entries);
    // Cleared even if the section is absent, so that a new configuration replaces the old deltas
    // instead of mixing with them.
    deltas.clear();
    if (ranges)
        ranges->clear();
    for (const auto &[key, value] : entries) {
        const LevelDelta delta(key, value);
        // A key that begins with a bracket but holds no range is dropped, and so is a range that
        // is already stored: after "[10-20]", a key "[10-20] b" adds nothing. Ranges that merely
        // overlap are both kept.
        if (!ranges || !key.starts_with('['))
            deltas.emplace(key, delta);
        else if (const auto range = LevelDeltasConfig::GetLevelRangeFromString(key);
                 range && std::ranges::count(*ranges, *range, [](const auto &entry) { return entry.first; }) == 0)
            ranges->emplace_back(*range, delta);
    }
}

// Tries each dash until one has digits directly on both sides. In "[10-20]" the text before the
// dash is "[10", whose trailing digits give 10, and "20]" after it gives 20. If the text before
// the dash is all digits, find_last_not_of returns npos, and adding 1 wraps to 0, so the whole of
// it is taken.
std::optional<LevelDeltasConfig::Range> LevelDeltasConfig::GetLevelRangeFromString(std::string_view text) {
    static constexpr std::string_view digits = "0123456789";
    for (size_t dash = text.find('-'); dash != text.npos; dash = text.find('-', dash + 1)) {
        const std::string_view before = text.substr(0, dash), after = text.substr(dash + 1);
        const std::string_view first = before.substr(before.find_last_not_of(digits) + 1);
        const std::string_view last = after.substr(0, after.find_first_not_of(digits));
        if (!first.empty() && !last.empty())
            return Range(Parse<int32_t>(first), Parse<int32_t>(last));
    }
    return std::nullopt;
}

void LevelDeltasConfig::FromObject(const Value &value) {
    const bool waits = LevelMappingConfig::IsLevelChosen();
    // Without a wait this also discards a configuration kept earlier, so that a later Apply()
    // can't bring it back over the newer one.
    cachedFromObj = waits ? value : Value();
    if (!waits)
        Apply(value);
}

void LevelDeltasConfig::Apply(const Value &value) {
    // The exchange empties the cache, so a kept configuration is applied once. If nothing was
    // kept, root is false and the present deltas stay.
    const ConfigReader root(value.IsNull() ? std::exchange(cachedFromObj, Value()) : value);
    if (!root)
        return;
    ReadDeltaSection(root, "dp", DefaultProgressionLevelDeltas, &DefaultProgressionRangeLevelDeltas);
    ReadDeltaSection(root, "rr", RainbowRunLevelDeltas, &RainbowRunLevelRangeDeltas);
    // The portal sections get no range table, and GetDeltaOnMap searches them only by name and
    // number, so neither ranges nor "*" work as such there.
    ReadDeltaSection(root, "nm", NewMechanicsFromPortalDPLevelDeltas);
    ReadDeltaSection(root, "rrnm", NewMechanicsFromPortalRRLevelDeltas);
}

// --- Queries ---

static std::optional<LevelDelta> DeltaUnder(const LevelDeltasConfig::Deltas &deltas, std::string_view key) {
    const auto found = deltas.find(key);
    // The empty key is excluded because CurrentLevelName is empty while no level is chosen. The
    // result is a copy, which GetLevelDelta may change without touching the table.
    return found != deltas.end() && !key.empty() ? std::optional(found->second) : std::nullopt;
}

// Unlike the tables, a quest's deltas are not combined: one under the level's number wins, and the
// bundle name is tried only if there is none. Ranges, "*" and target checks don't apply.
template <typename Quest>
std::optional<LevelDelta> LevelDeltasConfig::GetLevelDeltaFromEvent(int32_t level) {
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    const Quest *quest = quests ? quests->GetFirstActiveQuest<Quest>() : nullptr;
    if (!quest)
        return std::nullopt;
    const ConfigReader deltas = ConfigReader(quest->Config()).Section("data").Section(LEVEL_DELTAS);
    const auto under = [&](const std::string &key) {
        return deltas.Section(key) && !key.empty() ? std::optional(LevelDelta(key, *deltas.Find(key))) : std::nullopt;
    };
    const std::optional<LevelDelta> byNumber = under(ToText(level));
    return byNumber || !deltas ? byNumber : under(LevelBundleName(level));
}

std::optional<LevelDelta> LevelDeltasConfig::GetDelta(int32_t worldType, int32_t levelId) {
    const auto *levels = Services::Container().ResolveOpt<MatchGame::ILevelManager>();
    const MatchGame::AbstractLevelDefinition *chosen = levels ? levels->GetLevelDefinition() : nullptr;
    // Has to be set before the lookups below, since GetLevelDelta searches by this name and
    // CheckTarget compares with it.
    CurrentLevelName = chosen ? chosen->Identifier() : "";
    switch (worldType) {
    case WorldType::DEFAULT:
        return GetDeltaOnMap(NewMechanicsFromPortalDPLevelDeltas, DefaultProgressionLevelDeltas,
                             DefaultProgressionRangeLevelDeltas, levelId);
    // Numbers and ranges in the rainbow run's tables are therefore the places that
    // PlaceInRainbowRun returns, not level ids.
    case WorldType::RAINBOW_RUN:
        return GetDeltaOnMap(NewMechanicsFromPortalRRLevelDeltas, RainbowRunLevelDeltas, RainbowRunLevelRangeDeltas,
                             Services::Config()->Get<LevelMappingConfig>()->PlaceInRainbowRun(levelId));
    case WorldType::BISCANE_WALK:
        return GetLevelDeltaFromEvent<IBiscaneWalkQuestModel>(levelId);
    case WorldType::TIER_CHALLENGE:
        return GetLevelDeltaFromEvent<ITierChallengeQuestModel>(levelId);
    }
    return std::nullopt;
}

// Goes from the most specific delta to the most general. A delta rejected for its target counts as
// not found, so the search goes on: if "15" was written for another level, level 15 can still get
// "[10-20]", and failing that "*", which is not checked.
std::optional<LevelDelta> LevelDeltasConfig::GetDeltaOnMap(const Deltas &throughPortal, const Deltas &usual,
                                                           const RangeDeltas &ranges, int32_t level) const {
    const auto *portal = Services::Container().ResolveOpt<INewPiecesOpenPortalBehaviorController>();
    std::optional<LevelDelta> delta;
    if (portal && portal->IsNewMechanicsActiveThroughPortal())
        delta = GetLevelDelta(throughPortal, level);
    if (!delta)
        delta = GetLevelDelta(usual, level);
    if (!delta)
        delta = GetLevelDeltaFromRange(ranges, level);
    return delta ? delta : DeltaUnder(usual, ANY);
}

// If a level has one delta by its name and another by its number, adds up their moveAdjustment, and takes moveCount
// from the one by number.
std::optional<LevelDelta> LevelDeltasConfig::GetLevelDelta(const Deltas &deltas, int32_t level) const {
    std::optional<LevelDelta> byName = DeltaUnder(deltas, CurrentLevelName);
    // The name mapped to the number is only a substitute, and must agree with the chosen level;
    // otherwise the delta of a different level would be used.
    if (!byName) {
        const std::string name = LevelBundleName(level);
        if (CheckTarget(name, "(GetLevelDelta) Incorrect target level C"))
            byName = DeltaUnder(deltas, name);
    }
    const std::optional<LevelDelta> byNumber = DeltaUnder(deltas, ToText(level));
    if (!byNumber || !CheckTarget(byNumber->id, "(GetLevelDelta) Incorrect target level A"))
        return byName;
    if (!byName)
        return byNumber;
    // For example, moveAdjustment 2 by name and -1 by number give 1. All else, such as board and
    // id, stays as in the delta by name; one under a number has no board.
    byName->moveAdjustment += byNumber->moveAdjustment;
    byName->moveCount = byNumber->moveCount;
    return byName;
}

std::optional<LevelDelta> LevelDeltasConfig::GetLevelDeltaFromRange(const RangeDeltas &ranges, int32_t level) const {
    for (const auto &[range, delta] : ranges) {
        // Both ends belong to the range. The first range with the level ends the search even if
        // its target is wrong; a later overlapping range isn't tried.
        if (level >= range.first && level <= range.second)
            return CheckTarget(delta.id, "(GetLevelDeltaFromRange) Incorrect target level") ? std::optional(delta)
                                                                                            : std::nullopt;
    }
    return std::nullopt;
}

std::string LevelDeltasConfig::LevelBundleName(int32_t level) {
    return ServiceRef<ILevelProgressionManager>()->GetLevelBundleMapping(level);
}

bool LevelDeltasConfig::ValidateTargetLevel(std::string_view bundleName) const {
    return bundleName.empty() || CurrentLevelName.empty() || bundleName == CurrentLevelName;
}

bool LevelDeltasConfig::CheckTarget(const std::string &name, std::string_view label) const {
    if (ValidateTargetLevel(name))
        return true;
    // A variant of the level is no error: the event that chose it, such as the magic bowl, may have ended since.
    if (!CurrentLevelName.starts_with(name + '-'))
        Services::GetLogger<LevelDeltasConfig>().Error("{0}: {1} vs {2}", label, name, CurrentLevelName);
    // A variant is refused as well, only without a log entry: "levels/057" doesn't match the
    // chosen "levels/057-b". The dash in the test above keeps "levels/05" from passing as the stem
    // of "levels/057".
    return false;
}

// GetLevelDeltaFromEvent uses the same constant for the section in a quest's data, so changing it
// moves both.
void LevelDeltasConfig::Describe(TypeDescription<LevelDeltasConfig> type) {
    type.Mark(ConfigRootAttribute{std::string(LEVEL_DELTAS)});
}
DESCRIBED_TYPE(LevelDeltasConfig, "Tarrowby.LevelDeltasConfig")
DESCRIBED_TYPE(ConfigRootHandler<LevelDeltasConfig>, "Tarrowby.LevelDeltasConfigHandler")

}
