/*
 * Checks levels and episodes against the values in HouseRules and reports what breaks them through
 * AssertValidator. ValidateAsset takes an asset of any class and passes it to the check for that
 * class. A level's check covers its own values and its active board, then hands the sub-assets
 * back to ValidateAsset, so the two call each other. An episode's check loads its levels in order,
 * checks them one by one and compares the tallies at the end. AssertValidator returns true when
 * the condition has failed, which callers use to leave out steps that depend on it.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Engine/Assets/Bundles/AssetBundleSettings.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Text.h"
#include "Game/Levels/Movers/Climber.h"
#include "Game/Levels/Movers/Collectible.h"
#include "Game/Player/LevelUtil.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/Plugins/ValidationResult.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;
using Norvex::InfoType;

bool Editing::AssertValidator(bool condition, const std::string &message, InfoType infoType) {
    return PexlarUtils::AssertValidator(condition, message, infoType);
}

// The last score serves as the top score. An empty list counts as a top score of 0, and passes
// only if lowestTopScore is not above 0.
static void CheckScores(const std::vector<int32_t> &scores, const std::string &level) {
    const HouseRules::Levels &rules = HouseRules::Current().levels;
    const int32_t top = scores.empty() ? 0 : scores.back();
    if (Editing::AssertValidator(top >= rules.lowestTopScore, "(" + level + ") Invalid scores"))
        return;
    for (size_t i = 0; i < scores.size(); ++i) {
        if (Editing::AssertValidator(scores[i] >= rules.lowestScore,
                                     Format("({0}) Score too low: {1}", level, scores[i])))
            break;
        // The gap is the step from the previous score as a share of the top score. For 1000, 1200
        // and 5000 the second gap is 200 / 5000 = 0.04; with a smallestScoreGap of 0.05 it is
        // reported, and 250 is given as the needed gap. The first score has no predecessor and
        // gets the full share of 1. Subtracting in 64 bits prevents an overflow.
        const float gap = i == 0 ? 1 : float(int64_t(scores[i]) - scores[i - 1]) / float(top);
        if (Editing::AssertValidator(
                gap >= rules.smallestScoreGap,
                Format("({0}) Cur score not high enough to prevent UI overlap; cur:{1} needed gap:{2:0.##}", level,
                       scores[i], float(top) * rules.smallestScoreGap)))
            break;
    }
    // Starts below zero so that a first score of 0 passes. Equal neighbours pass too. After a
    // report the comparison goes on from the score just seen, so 100, 50, 70 gives one message,
    // for 50.
    int32_t previous = -1;
    for (const int32_t score : scores) {
        Editing::AssertValidator(score >= previous, Format("({0}) Cur score less than prev score: prev({1}) cur({2})",
                                                           level, previous, score));
        previous = score;
    }
}

// Each sub-asset must be used, and be valid itself.
static void CheckSubAssets(const Tarrowby::LevelDefinition &level) {
    const std::string &name = level.Name();
    const auto subAssets = PexlarUtils::GetSubAssetMap<DataAsset>(&level);
    const HouseRules::Levels &rules = HouseRules::Current().levels;
    const bool hasMechanics = std::ranges::any_of(subAssets, [](const auto &entry) {
        return dynamic_cast<const AlternateShapeSetConfigDefinition *>(entry.second.Get()) != nullptr;
    });
    Editing::AssertValidator(hasMechanics || !rules.needsMechanicsConfig,
                             "(" + name + ") new mechanics config not added", InfoType::Warning);
    PexlarUtils::ReferencingAssets references;
    if (!subAssets.empty())
        PexlarUtils::CacheReferencingAssets(&level, references);
    for (const auto &[subName, asset] : subAssets) {
        // Board states skip both checks below; ValidateLevelDef checks the active one itself.
        if (dynamic_cast<const BoardStateDefinition *>(asset.Get()))
            continue;
        Editing::AssertValidator(references.contains(asset.Get()),
                                 "(" + name + ":" + subName + "): Unreferenced Sub-Asset");
        // A sub-asset whose class has no check passes without a message, since the returned value
        // is not used.
        Editing::ValidateAsset(*asset, name);
    }
}

static void CheckTags(const Tarrowby::LevelDefinition &level, const LevelContainerInfo &container) {
    const HouseRules::Levels &rules = HouseRules::Current().levels;
    // One of the three conditions is enough to make tags a must. An empty taggedSuffix or a
    // negative tagsFromLevel switches its condition off, and a level without a number, with
    // levelIdx -1, cannot meet the last one.
    const bool isTagged = container.isBiscaneWalk ||
                          (!rules.taggedSuffix.empty() && Contains(container.altLevelInfo, rules.taggedSuffix)) ||
                          (rules.tagsFromLevel >= 0 && container.levelIdx >= rules.tagsFromLevel);
    if (!container.HasData() || !isTagged)
        return;
    const std::vector<std::string> &tags = level.levelTypeTags;
    Editing::AssertValidator(!tags.empty(), "(" + level.Name() + "): Level Type Tag not set");
    Editing::AssertValidator(tags.size() < 2 || !Includes(tags, "_Unspecified_"),
                             "(" + level.Name() +
                                 "): Level Type Tag 'Unspecified' is set but other tags are present. Please remove "
                                 "'Unspecified' tag.");
}

void Editing::ValidateLevelDef(const Tarrowby::LevelDefinition &level) {
    const std::string &name = level.Name();
    const Tarrowby::LevelModel &model = level.modelPrototype;
    const HouseRules::Levels &rules = HouseRules::Current().levels;
    const LevelContainerInfo container = LevelNames::GetLevelContainer(&level, false);
    // Levels without a number have to keep all rules.
    const auto isDue = [&](int32_t fromLevel) {
        // A negative fromLevel turns the rule off for every level. With 20, level 19 is exempt
        // while level 20 has to obey.
        return fromLevel >= 0 && (container.levelIdx < 0 || container.levelIdx >= fromLevel);
    };

    const std::string &eventLevels = HouseRules::Current().paths.eventLevels;
    const bool isOfEvent = !eventLevels.empty() && Contains(PexlarAssetDatabase::GetAssetPath(&level), eventLevels);
    AssertValidator(container.ValidateData() || isOfEvent, "(" + name + ") Not valid level name", InfoType::Warning);
    AssertValidator(model.movesLeft >= rules.fewestMoves,
                    Format("({0}) Not enough moves: {1}, at least {2}", name, model.movesLeft, rules.fewestMoves));
    AssertValidator(level.levelHash != 0 || !rules.needsHash, "(" + name + ") level hash not set");
    AssertValidator(model.difficulty > 0 || !rules.needsDifficulty,
                    Format("({0}) Difficulty too low: {1}", name, model.difficulty));
    if (rules.needsMusic) {
        const std::string music = level.musicDefinition ? level.musicDefinition->Name() : "";
        // The game mode has to appear somewhere in the music's name, upper or lower case aside.
        // Without music the first operand already fails, and the message says so.
        AssertValidator(level.musicDefinition && Contains(ToLower(music), ToLower(model.gameMode)),
                        level.musicDefinition
                            ? "Incorrect music set. GameMode(" + model.gameMode + "), Music(" + music + ")"
                            : "Music Definition not set.");
    }
    CheckScores(model.scores, name);
    AssertValidator(!isDue(rules.boostersFromLevel) || std::ssize(model.boosters) == rules.boosters,
                    Format("({0}) Incorrect IGB #: {1}", name, model.boosters.size()));
    AssertValidator(!isDue(rules.pregameBoostersFromLevel) ||
                        std::ssize(model.pregameBoosters) == rules.pregameBoosters,
                    Format("({0}) Incorrect PGB #: {1}", name, model.pregameBoosters.size()));
    const Ref<BoardStateDefinition> board = level.ActiveBoardState();
    // The negation means that no problem was found, so the board is dereferenced only once it is
    // known to exist. After a missing board the later checks still run.
    if (!AssertValidator(bool(board), "(" + name + ") Null boardStateDefinition!"))
        ValidateBoardStateDef(*board, name);
    AssertValidator(!isDue(rules.petsFromLevel) || !model.suggestedPets.suggested.empty(),
                    "(" + name + ") No suggested pets info set", InfoType::Error);
    CheckSubAssets(level);
    CheckTags(level, container);
}

// --- Episodes ---

namespace {

// Holds the tallies for one pass over one episode. They start at zero and are not reset, so each
// object is good for one call of Run.
class EpisodeCheck {
public:
    explicit EpisodeCheck(const Tarrowby::EpisodeHeaderDefinition &episode)
        : episode(episode), range(Tarrowby::LevelUtil::GetEpisodeLevelRange(episode.mapId)) {}

    void Run() {
        bool hasFailed = false;
        for (const int32_t number : episode.levelIds) {
            // The try block is inside the loop so that a level that cannot be loaded, or has an
            // unknown indicator, does not keep the levels after it from being checked.
            try {
                CheckLevel(number);
            } catch (const Error &error) {
                hasFailed = true;
                Editing::AssertValidator(false, Format("EXCEPTION on Level (levelDefPath): {0}", error.Message()));
            }
        }
        // After an exception the tallies may lack a level, and comparing them would report
        // shortages that only follow from the first error.
        if (!hasFailed)
            CheckCounts();
    }

private:
    // In the order of LevelModel::difficultyIndicator.
    enum Indicator { Normal, Hard, Extreme, IndicatorCount };

    static Tarrowby::LevelDefinition &Load(int32_t number) {
        const std::string bundle = Norvex::LevelBundleUtil::GetDefaultName(number);
        const std::vector<std::string> paths = PexlarAssetDatabase::GetAssetPathsFromAssetBundle(bundle);
        // If the bundle has no paths, its name is the GUID of the level's file.
        const Ref<DataAsset> asset = PexlarAssetDatabase::LoadMainAssetAtPath(
            paths.empty() ? PexlarAssetDatabase::GUIDToAssetPath(bundle) : paths.front());
        if (auto *const level = dynamic_cast<Tarrowby::LevelDefinition *>(asset.Get()))
            return *level;
        throw MissingReferenceError("There is no level " + bundle);
    }

    void CheckLevel(int32_t number) {
        const Tarrowby::LevelDefinition &level = Load(number);
        const Tarrowby::LevelModel &model = level.modelPrototype;
        // Must come before the tally, as the indicator is used as an array index. With three
        // indicators, 0 to 2 pass and 3 throws.
        if (model.difficultyIndicator < 0 || model.difficultyIndicator >= IndicatorCount)
            throw OutOfRangeError(
                Format("Level {0} has the unknown difficulty indicator {1}", number, model.difficultyIndicator));
        ++indicators[size_t(model.difficultyIndicator)];
        ++gameModes[model.gameMode];
        Editing::ValidateLevelDef(level);
        // Cadence, place and the range of level numbers matter only for world type 0.
        if (episode.worldType != 0)
            return;
        const std::vector<int32_t> &cadence = rules.cadence;
        if (!cadence.empty()) {
            // The cadence holds the expected difficulty for each place in the episode. With 10
            // entries it covers places 0 to 9, so an eleventh level throws instead of reading past
            // the end.
            if (place >= std::ssize(cadence))
                throw OutOfRangeError("Cadence check failed!");
            Editing::AssertValidator(model.difficulty == cadence[size_t(place)],
                                     Format("Incorrect cadence: levelIdx({0}); difficulty({1}); expected({2})", place,
                                            model.difficulty, cadence[size_t(place)]));
        }
        ++place;
        Editing::AssertValidator(
            number >= range.first && number <= range.second,
            Format("Incorrect levelId: {0}; expected between {1} to {2}", number, range.first, range.second),
            InfoType::Error);
    }

    // A negative number for hard or extreme levels turns that rule off.
    void CheckCounts() const {
        Editing::AssertValidator(rules.hardLevels < 0 || indicators[Hard] == rules.hardLevels,
                                 Format("Error: Only {0} Hard indicators", indicators[Hard]));
        Editing::AssertValidator(rules.extremeLevels < 0 || indicators[Extreme] == rules.extremeLevels,
                                 Format("Error: Only {0} Extreme indicators", indicators[Extreme]));
        // Runs over the expected modes, so a listed mode that no level has counts as 0, while a
        // mode that occurs but is not listed goes unreported.
        for (const auto &[gameMode, expected] : rules.gameModes) {
            const auto found = gameModes.find(gameMode);
            const int32_t count = found == gameModes.end() ? 0 : found->second;
            Editing::AssertValidator(
                count == expected,
                Format("Incorrect gameMode #: mode({0}); count({1}); expected({2})", gameMode, count, expected));
        }
        // Both ends belong to the range: from 21 to 40 there are 40 - 21 + 1 = 20 levels.
        const int32_t due = range.second - range.first + 1;
        Editing::AssertValidator(episode.worldType != 0 || std::ssize(episode.levelIds) == due,
                                 Format("Incorrect number of levels: {0}; expected {1}", episode.levelIds.size(), due),
                                 InfoType::Error);
    }

    const Tarrowby::EpisodeHeaderDefinition &episode;
    const std::pair<int32_t, int32_t> range;
    const HouseRules::Episodes &rules = HouseRules::Current().episodes;
    std::array<int32_t, IndicatorCount> indicators{};
    std::map<std::string, int32_t> gameModes;
    int32_t place = 0;
};

}

void Editing::ValidateEpisodeHeaderDef(const Tarrowby::EpisodeHeaderDefinition &episode) {
    EpisodeCheck(episode).Run();
}

// --- Checks by asset type ---

// Runs the check if it fits the asset's type. Errors in a sub-asset also name its parent.
template <auto check>
static bool TryCheck(const DataAsset &asset, const std::string &parentAssetName) {
    // T is deduced from the first parameter of the check, so each check names its asset class by
    // its signature. It therefore has to take the asset and the parent's name, in that order, and
    // return void.
    const auto run = [&]<typename T>(void (*validate)(const T &, const std::string &)) {
        const T *const own = dynamic_cast<const T *>(&asset);
        if (own)
            validate(*own, parentAssetName);
        return own != nullptr;
    };
    return run(check);
}

// The result tells whether the class is known, not whether the asset passed. Levels and episodes
// are handled apart, as their checks take no parent name and do not fit TryCheck.
bool Editing::ValidateAsset(const DataAsset &asset, const std::string &parentAssetName) {
    if (const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(&asset))
        return ValidateLevelDef(*level), true;
    if (const auto *const episode = dynamic_cast<const Tarrowby::EpisodeHeaderDefinition *>(&asset))
        return ValidateEpisodeHeaderDef(*episode), true;
    // The fold over || stops at the first check whose class fits, so at most one runs. If one
    // listed class derived from another, the derived one would have to stand first.
    const auto tryAll = [&]<auto... checks>() { return (TryCheck<checks>(asset, parentAssetName) || ...); };
    return tryAll.operator()<&Editing::ValidateBoardStateDef, &Editing::ValidateRandomBMF,
                             &Editing::ValidateIntervalBMF, &Editing::ValidateSpawnerBMF, &Editing::ValidateBMFList,
                             &Editing::ValidateSequenceBMF, &Editing::ValidateObjectiveBMF, &Editing::ValidateSimpleBMF,
                             &Editing::ValidateConveyorBeltDef, &Editing::ValidateFactoriesDef,
                             &Editing::ValidateGoalContainerDef, &Editing::ValidateRotateBreakerDef>() ||
           // These types have nothing to check.
           dynamic_cast<const AlternateShapeSetConfigDefinition *>(&asset) ||
           dynamic_cast<const Tarrowby::ClimberConfigDefinition *>(&asset) ||
           dynamic_cast<const Tarrowby::CollectibleConfigDefinition *>(&asset);
}

}
