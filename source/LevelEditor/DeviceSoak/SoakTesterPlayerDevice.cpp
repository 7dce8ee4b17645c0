/*
 * Turns a search text into the list of levels for a soak test, and loads those levels when their
 * turn comes. SetLevelsToPlay splits the text into terms, AddTerm makes level numbers of them or
 * puts special names in levelsNotPlayed, and the finished list goes to the base class. For a text
 * with "all", levelsNotPlayed is instead the queue of levels still to come, and GetNextLevelIndex
 * repeats the search without clearing to move one name from it into the list.
 * LastLevelWhenPlayingAll tells the two modes apart.
 */
#include "LevelEditor/DeviceSoak/SoakTesterPlayerDevice.h"

#include "Engine/Assets/Bundles/AssetBundleSettings.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Frames/Console.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/PexlarSearchUtil.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

namespace LevelEditor {

using Norvex::LevelBundleUtil;
using Norvex::Services;
using Tarrowby::AssetServiceExtensions;
using Tarrowby::LevelUtil;
using Runner = SoakTesterPlayerDevice;

static Norvex::TypedLogger &RunnerLog() { return Services::GetLogger<Runner>(); }

// --- Level names ---

static SoakTesterLevelLoadInfo InfoOf(const std::string &name) {
    // LevelNumOrdinal reads what the last Match found, so Match has to run first. A name without a
    // number gets -1.
    auto &numbered = PexlarProjectHelpers::PatternMatcherDistributedMain();
    const bool hasNumber = numbered.Match(PexlarProjectHelpers::OtherLevelName(name), true);
    return {.FullPath = name, .Name = name, .Number = hasNumber ? numbered.LevelNumOrdinal() : -1};
}

int32_t Runner::GetNumberFromString(std::string_view text) {
    static constexpr std::string_view digits = "0123456789";
    // Without a digit, min turns npos into the whole length, so the text becomes empty and the
    // result 0. "lv12d-b" is cut to "12d-b" and then to "12".
    text.remove_prefix(std::min(text.find_first_of(digits), text.size()));
    return TryParse<int32_t>(text.substr(0, text.find_first_not_of(digits))).value_or(0);
}

template <typename T>
void Runner::ShuffleLevels(std::vector<T> &list) const {
    // A seed of -1 stands for no fixed seed: each call then draws a new one.
    const int32_t seed = SoakSettings->shuffleLevelSeed;
    RandomGenerator random(seed == -1 ? PexlarUtils::GenerateRandomSeed() : seed);
    ShuffleList(list, random);
}

// --- Searching for levels ---

static int32_t HighestLevel() {
    const auto *const config = Services::Config()->Get<Tarrowby::GameConfig>();
    return config ? LevelUtil::GetMaxLevel(config->MaxEpisodes()) : 0;
}

bool Runner::SetLevelsToPlay(const std::string &newSearchStr, bool clear) {
    searchStr = newSearchStr;
    std::vector<SoakTesterLevelLoadInfo> list = LevelsToPlay();
    if (clear) {
        levelsNotPlayed.clear();
        list.clear();
        SoakTesterPlayer::SetLevelsToPlay({});
        // Ends the mode for all levels, so that the names are gathered anew below instead of going
        // on with the old queue.
        LastLevelWhenPlayingAll = 0;
    }
    if (ContainsIgnoringCase(searchStr, SEARCH_STRING_ALL)) {
        if (!PlayingAllLevels())
            GatherAllLevelBundleNames();
        TryAddNextLevelWhilePlayingAll(list);
    } else {
        const auto terms = PexlarSearchUtil::ParseSearchStr(searchStr, std::string(LEVEL_ASSET_TYPE),
                                                            {std::string(LEVEL_ASSET_BUNDLE_PATH)});
        if (!terms) {
            RunnerLog().Error("Soak Test had invalid search string!");
            return false;
        }
        std::vector<int32_t> levels;
        for (const std::string &term : terms->ResultingSearchCombined().value_or(std::vector<std::string>()))
            AddTerm(term, levels);
        if (SoakSettings->shuffleLevels)
            ShuffleLevels(levels);
        for (const int32_t level : levels)
            list.push_back(InfoOf(LevelBundleUtil::GetDefaultName(level)));
        // Special names come after the numbered levels; shuffling the whole list then mixes the
        // two kinds.
        std::ranges::transform(levelsNotPlayed, std::back_inserter(list), &InfoOf);
        if (SoakSettings->shuffleLevels)
            ShuffleLevels(list);
    }
    const bool hasLevels = !list.empty();
    SoakTesterPlayer::SetLevelsToPlay(std::move(list));
    if (!hasLevels)
        Console::Log("No more levels to play!");
    return hasLevels;
}

// Adds the levels of one term to `levels`, or its special name to levelsNotPlayed. A term without
// "epid", "lv" or "bw" is passed over without a message.
void Runner::AddTerm(const std::string &term, std::vector<int32_t> &levels) {
    // Both ends are included, and a number already in the list is not added again: 3 to 6 added to
    // a list with 5 gives 5, 3, 4, 6. If `first` is above `last`, nothing is added.
    const auto add = [&](int32_t first, int32_t last) {
        // A 32-bit `level` would overflow if `last` is INT32_MAX.
        for (int64_t level = first; level <= last; ++level) {
            if (level < 1)
                Console::Log(Format("Soak Tester couldn't load level: {0}.", term));
            else if (!std::ranges::count(levels, level))
                levels.push_back(int32_t(level));
        }
    };
    const auto standsLater = [&](char c) { return term.find(c, 1) != std::string::npos; };
    const int32_t number = GetNumberFromString(term);
    if (Contains(term, "epid")) {
        // A term without digits, or with too many, has the number 0 and is refused here too.
        if (number < 1 || number > 100'000)
            Console::Log(Format("Soak Tester couldn't load levels from episode: {0}.", term));
        else
            add(LevelUtil::GetMinLevel(number), LevelUtil::GetMaxLevel(number));
    } else if (Contains(term, "lv")) {
        // "lv10>lv20" is split at index 4 into 10 and 20. If the highest level is 15, the range
        // ends there and has six levels.
        if (standsLater(LEVEL_RANGE_DELIMITER)) {
            const size_t delimiter = term.find(LEVEL_RANGE_DELIMITER, 1);
            add(GetNumberFromString(term.substr(0, delimiter)),
                std::min(GetNumberFromString(term.substr(delimiter + 1)), HighestLevel()));
        } else if (standsLater('-')) {
            // The number alone would lose the variant, so the whole name is kept, or the other
            // name that the helpers have for it.
            const std::string file = PexlarProjectHelpers::OtherLevelName(term);
            levelsNotPlayed.push_back(file.empty() ? term : file);
        } else {
            add(number, number);
        }
    } else if (Contains(term, "bw")) {
        levelsNotPlayed.push_back(term);
    }
}

// --- All levels ---

void Runner::GatherAllLevelBundleNames() {
    std::vector<std::string> names;
    // With level mapping, default names are enough, since LoadLevel maps them later. Otherwise the
    // list holds what the bundles contain.
    if (SoakSettings->TryLevelMapping()) {
        for (int32_t level = 1; level <= HighestLevel(); ++level)
            names.push_back(LevelBundleUtil::GetDefaultName(level));
    } else {
        names = AvailableLevels();
    }
    if (SoakSettings->shuffleLevels)
        ShuffleLevels(names);
    // Counted before `names` is moved away. With no names it stays 0, so the next search gathers
    // again.
    LastLevelWhenPlayingAll = static_cast<int32_t>(names.size());
    levelsNotPlayed = std::move(names);
}

// All levels in the bundles on this device.
std::vector<std::string> Runner::AvailableLevels() const {
    std::vector<std::string> names;
    const auto addBundle = [&names](const std::string &bundle) {
        if (!Services::Asset()->IsBundleAvailable(bundle))
            return;
        for (const std::string &guid : Services::Asset()->GetBundleManifest(bundle)->AssetGuids) {
            const Type *const type = PexlarAssetDatabase::GetMainAssetTypeFromGUID(guid);
            // An asset of unknown type counts as a level. One that is in several bundles is listed
            // once.
            const bool isLevel = !type || type->DerivesFrom(Type::Of<Tarrowby::LevelDefinition>());
            if (isLevel && !std::ranges::count(names, guid))
                names.push_back(guid);
        }
    };
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    const PexlarConfigMain *const config = workbench ? workbench->MainConfig() : nullptr;
    if (!config)
        return names;
    for (const auto &bundle : config->bundleBuildInfos) {
        // From a bucket size of 1 on, the bundle is split, and its parts have the numbers 1 to 5
        // after the name. addBundle passes over parts that are not available.
        if (bundle.bundleBucketSize < 1)
            addBundle(bundle.bundleName);
        else
            for (int32_t bucket = 1; bucket <= MAX_BUNDLE_BUCKETS; ++bucket)
                addBundle(bundle.bundleName + ToText(bucket));
    }
    return names;
}

// Adds the next level to play, and keeps only the one before it, which was played last. Clears the list if no level is
// left.
void Runner::TryAddNextLevelWhilePlayingAll(std::vector<SoakTesterLevelLoadInfo> &levels) {
    if (levelsNotPlayed.empty())
        return levels.clear();
    levels.push_back(InfoOf(levelsNotPlayed.front()));
    levelsNotPlayed.erase(levelsNotPlayed.begin());
    // With A and B in the list, adding C makes three, so A is dropped and B and C stay.
    if (levels.size() > 2)
        levels.erase(levels.begin());
}

int32_t Runner::GetNextLevelIndex(bool &cycleEnded) {
    if (PlayingAllLevels()) {
        if (!SetLevelsToPlay(searchStr, false)) {
            cycleEnded = true;
            return 0;
        }
        // The list has changed, so the old index no longer fits. Once the list has two levels,
        // index 0 is the one played last, and the base class chooses from there.
        SetCurrentLevelIndex(0);
    }
    return SoakTesterPlayer::GetNextLevelIndex(cycleEnded);
}

// --- The session ---

void Runner::SetNextScenario(bool, const SoakSession::ScenarioCallback &onScenarioSet) {
    if (onScenarioSet)
        onScenarioSet({});
}

void Runner::LoadLevel(SoakTesterLevelLoadInfo &levelLoadInfo, const std::function<void(bool)> &onLevelLoaded) {
    // The callback reports whether there is a current level, so one left from before would make a
    // failed load look like a success.
    SetCurrentLevel({});
    // Only default names are mapped to other levels. Any other name is a variant that the tester has asked for.
    if (levelLoadInfo.Name == LevelBundleUtil::GetDefaultName(levelLoadInfo.Number))
        TryLevelMapping(levelLoadInfo);
    // The name is taken after the mapping, which may have changed it. A definition with a
    // different name does not become the current level.
    const auto take = [this, onLevelLoaded,
                       name = levelLoadInfo.BundleName()](const Ref<Tarrowby::LevelDefinition> &level) {
        if (level && level->Name() == name)
            SetCurrentLevel(level);
        if (onLevelLoaded)
            onLevelLoaded(bool(CurrentLevel()));
    };
    AssetServiceExtensions::LoadLevelDefinition<Tarrowby::LevelDefinition>(levelLoadInfo.FinalPath())
        ->WithValue({this, take});
}

void Runner::Describe(TypeDescription<SoakTesterPlayerDevice> type) { type.Base<SoakTesterPlayer>(); }
DESCRIBED_TYPE(SoakTesterPlayerDevice, "LevelEditor.SoakTesterPlayerDevice")

}
