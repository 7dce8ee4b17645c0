/*
 * Works out a level's place in the game from its name. GetLevelContainer picks the name and the
 * pair of matchers by where the level's file lies, tries the BiscaneWalk form first and the main
 * form second, and fills the result from the one that matched. OtherLevelName translates the
 * identifier of a delivered level beforehand. The matchers are shared objects that keep the
 * outcome of their last Match, so it has to be read before the next one.
 */
#include "LevelEditor/Board/Checks/LevelNames.h"

#include "Engine/Assets/Bundles/AssetBundleSettings.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Levels/LevelDefinition.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor::LevelNames {

using BaseLevelNameMatcher = Tarrowby::LevelUtil::BaseLevelNameMatcher;

std::string OtherLevelName(std::string_view name) {
    constexpr std::string_view folder = "levels/", prefix = "lv";
    const bool isFile = name.starts_with(folder);
    if (!isFile && !name.starts_with(prefix))
        return {};
    name.remove_prefix(isFile ? folder.size() : prefix.size());
    // For a name that ends in digits the search gives npos, and substr would throw; the minimum
    // makes the suffix empty instead.
    const size_t end = std::min(name.find_first_not_of("0123456789"), name.size());
    const std::optional<int32_t> number = TryParse<int32_t>(name.substr(0, end));
    std::string_view suffix = name.substr(end);
    // "lv57d-rudo" splits into 57 and "d-rudo" and passes, while "lv57" is refused for want of the
    // "d".
    if (!number || (!isFile && !suffix.starts_with('d')))
        return {};
    if (isFile)
        return Format("lv{0}d{1}", *number, suffix);
    suffix.remove_prefix(1);
    return Norvex::LevelBundleUtil::GetDefaultName(*number) + std::string(suffix);
}

LevelContainerInfo GetLevelContainer(const Tarrowby::LevelDefinition *level, bool ignoreCase) {
    LevelContainerInfo info;
    if (!level)
        return info;
    const bool isDistributed = Contains(PexlarAssetDatabase::GetAssetPath(level), HouseRules::Current().paths.levels);
    const std::string delivered = isDistributed ? OtherLevelName(level->Identifier()) : "";
    // Falls back to the asset's own name if the identifier cannot be translated.
    const std::string &name = delivered.empty() ? level->Name() : delivered;
    BaseLevelNameMatcher &walk = isDistributed ? PatternMatcherDistributedBW() : PatternMatcherMasterBW();
    BaseLevelNameMatcher &main = isDistributed ? PatternMatcherDistributedMain() : PatternMatcherMasterMain();
    info.isBiscaneWalk = walk.Match(name, ignoreCase);
    const BaseLevelNameMatcher &matcher = info.isBiscaneWalk ? walk : main;
    if (!info.isBiscaneWalk && !main.Match(name, ignoreCase))
        return info;
    info.containerName = info.isBiscaneWalk ? "BW_" + matcher.Episode() : matcher.Episode();
    // A negative ordinal becomes 0, since -1 is kept for levels without a number.
    if (!info.isBiscaneWalk)
        info.levelIdx = std::max(matcher.LevelNumOrdinal(), 0);
    info.altLevelInfo = matcher.Suffix();
    return info;
}

LevelNameMatcherBiscaneWalk &PatternMatcherMasterBW() {
    static LevelNameMatcherBiscaneWalk matcher(false);
    return matcher;
}
LevelNameMatcherBiscaneWalk &PatternMatcherDistributedBW() {
    static LevelNameMatcherBiscaneWalk matcher(true);
    return matcher;
}
LevelNameMatcherMainProgression &PatternMatcherMasterMain() {
    static LevelNameMatcherMainProgression matcher(false);
    return matcher;
}
LevelNameMatcherMainProgression &PatternMatcherDistributedMain() {
    static LevelNameMatcherMainProgression matcher(true);
    return matcher;
}

}
