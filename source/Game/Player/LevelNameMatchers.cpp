/*
 * Finds a level's number, suffix and episode by searching the stem of a file name with a regular
 * expression. FindGroups does the shared work and hands the matched texts in lower case to the two
 * Match methods, which differ in the groups they read and in where the episode comes from. The
 * results stay in the object until the next successful match.
 */
#include "Game/Player/LevelNameMatchers.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <filesystem>
#include <regex>

namespace Tarrowby {

struct LevelUtil::BaseLevelNameMatcher::Patterns {
    explicit Patterns(const char *pattern) : exact(pattern), ignoringCase(pattern, std::regex::icase) {}

    std::regex exact;
    std::regex ignoringCase;
    std::regex suffix{"(-[a-z0-9]+)?"};
};

LevelUtil::BaseLevelNameMatcher::BaseLevelNameMatcher(const char *pattern)
    : patterns(std::make_unique<Patterns>(pattern)) {}
LevelUtil::BaseLevelNameMatcher::~BaseLevelNameMatcher() = default;

int32_t LevelUtil::BaseLevelNameMatcher::LevelNumOrdinal() const { return TryParse<int32_t>(levelNum).value_or(-1); }

// The stem loses the folder and the last extension, so "maps/lv12d-b2.json" is searched as
// "lv12d-b2" and gives "12" and "-b2". An optional group that took no part gives an empty text but
// keeps its place.
std::vector<std::string> LevelUtil::BaseLevelNameMatcher::FindGroups(std::string_view name, bool ignoreCase) const {
    // Longer names don't match: no file has one, and the search takes stack for every character.
    constexpr size_t longestName = 255;
    const std::string stem = std::filesystem::path(name).stem();
    std::smatch found;
    if (stem.size() > longestName ||
        !std::regex_search(stem, found, ignoreCase ? patterns->ignoringCase : patterns->exact))
        return {};
    std::vector<std::string> groups;
    for (size_t i = 1; i < found.size(); ++i)
        groups.push_back(ToLower(found.str(i)));
    // The last group takes whatever follows, so it is checked here: "-b2" passes, "_old" rejects
    // the whole name. Lower-casing comes first, so "-B2" passes too.
    return std::regex_match(groups.back(), patterns->suffix) ? groups : std::vector<std::string>();
}

bool LevelUtil::LevelNameMatcherMainProgression::Match(std::string_view name, bool ignoreCase) {
    const std::vector<std::string> groups = FindGroups(name, ignoreCase);
    if (groups.empty())
        return false;
    levelNum = groups[0];
    suffix = groups[1];
    // The name holds no episode, so it is worked out from the number: level 16 gives "3". If the
    // number can't be parsed, the episode is empty but the match still succeeds.
    episode = LevelNumOrdinal() < 0 ? "" : ToText(GetEpisodeFromLevel(LevelNumOrdinal()));
    return true;
}

bool LevelUtil::LevelNameMatcherBiscaneWalk::Match(std::string_view name, bool ignoreCase) {
    const std::vector<std::string> groups = FindGroups(name, ignoreCase);
    if (groups.empty())
        return false;
    // For "bw3_12-a" the groups are "3", "_", "12" and "-a"; groups[1] is only the separator.
    // "bw3" matches too, with an empty level number.
    episode = groups[0];
    levelNum = groups[2];
    suffix = groups[3];
    return true;
}

}
