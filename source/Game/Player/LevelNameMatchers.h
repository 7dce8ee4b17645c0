#pragma once

#include "Game/Player/LevelUtil.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Tarrowby {

// Finds a level's episode, number and suffix in the name of its file. Each kind of level has two patterns: one for the
// names that designers give, and one for the short names of the delivered files.
class LevelUtil::BaseLevelNameMatcher {
public:
    virtual ~BaseLevelNameMatcher();

    // Whether the pattern is found anywhere in the name, without its folder and extension. If not, the results of the
    // last match stay.
    virtual bool Match(std::string_view name, bool ignoreCase) = 0;

    // In lower case. The suffix is empty, or a dash with letters and digits.
    const std::string &Episode() const { return episode; }
    const std::string &LevelNum() const { return levelNum; }
    const std::string &Suffix() const { return suffix; }
    // -1 if LevelNum is no number.
    int32_t LevelNumOrdinal() const;

protected:
    // The last group of the pattern is the suffix.
    explicit BaseLevelNameMatcher(const char *pattern);
    // The texts that the pattern's groups have matched; empty if the name doesn't match.
    std::vector<std::string> FindGroups(std::string_view name, bool ignoreCase) const;

    std::string episode;
    std::string levelNum;
    std::string suffix;

private:
    struct Patterns;
    const std::unique_ptr<const Patterns> patterns;
};

class LevelUtil::LevelNameMatcherMainProgression final : public BaseLevelNameMatcher {
public:
    static constexpr const char *regexStr_source = R"(Level(\d+)Definition(.*)?)";
    static constexpr const char *regexStr_destination = R"(lv(\d+)d(.*)?)";

    explicit LevelNameMatcherMainProgression(bool destination)
        : BaseLevelNameMatcher(destination ? regexStr_destination : regexStr_source) {}
    bool Match(std::string_view name, bool ignoreCase) override;
};

class LevelUtil::LevelNameMatcherBiscaneWalk final : public BaseLevelNameMatcher {
public:
    static constexpr const char *regexStr_source = R"(LevelsConfigPW_(\d+)(_)?(\d+)?(.*)?)";
    static constexpr const char *regexStr_destination = R"(bw(\d+)(_)?(\d+)?(.*)?)";

    explicit LevelNameMatcherBiscaneWalk(bool destination)
        : BaseLevelNameMatcher(destination ? regexStr_destination : regexStr_source) {}
    bool Match(std::string_view name, bool ignoreCase) override;
};

}
