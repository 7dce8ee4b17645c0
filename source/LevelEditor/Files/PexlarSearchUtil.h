#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace LevelEditor {

// What users type to find assets: words joined by "&" and "|", which group from the left, and parentheses. A word such
// as "mode=moves" looks a label up.
//
//     (bees|egg)&milk
class PexlarSearchUtil {
public:
    enum class Operator { NONE, FIND, OR, AND };
    // The GUIDs that were found; nullopt if there was no valid search.
    using Assets = std::optional<std::vector<std::string>>;

    class AbstractToken {
    public:
        virtual ~AbstractToken() = default;
        virtual Operator op() const = 0;
        virtual void AddToken(std::shared_ptr<AbstractToken> tok) = 0;
        // Returns the GUIDs that the search finds, and keeps them in assetList.
        virtual const Assets &Evaluate() = 0;
        // Returns the search's words themselves, such as "bees" and "egg" for "bees|egg", without looking them up.
        // Words joined by "&" are lost: "a&b" gives none.
        virtual const Assets &ResultingSearchCombined() = 0;

        Assets assetList, searchList;
    };

    // By default searches all folders and types that the user may see.
    static Assets FindAssets(std::string_view searchStr, std::optional<std::vector<std::string>> rootDirs = {},
                             std::string assetTypeOverride = {});
    // Returns the search as a tree of tokens, or null if a parenthesis is missing or there is no word.
    static std::shared_ptr<AbstractToken> ParseSearchStr(std::string_view searchStr,
                                                         const std::string &assetTypeFilters,
                                                         const std::vector<std::string> &rootDirs);
    // The last valid search. It stays in use while the user is still typing a new one.
    static std::shared_ptr<AbstractToken> &LAST_VALID_SEARCH();

    static constexpr std::string_view TRIM_CHARS = "()|& ";
    static constexpr std::string_view OR_DELIMITERS = "\n\r,";

    class FindToken final : public AbstractToken {
    public:
        FindToken(std::string searchStr, std::string assetTypeFilters, std::vector<std::string> rootSearchDirs)
            : searchStr(std::move(searchStr)), assetTypeFilters(std::move(assetTypeFilters)),
              rootSearchDirs(std::move(rootSearchDirs)) {}

        Operator op() const override { return Operator::FIND; }
        void AddToken(std::shared_ptr<AbstractToken>) override {}
        const Assets &Evaluate() override;
        const Assets &ResultingSearchCombined() override { return searchList = std::vector{searchStr}; }

        std::string searchStr, assetTypeFilters;
        std::vector<std::string> rootSearchDirs;
    };

    class CompoundToken : public AbstractToken {
    public:
        void AddToken(std::shared_ptr<AbstractToken> tok) override { tokens.push_back(std::move(tok)); }
        const Assets &Evaluate() override;
        const Assets &ResultingSearchCombined() override;

        std::vector<std::shared_ptr<AbstractToken>> tokens;

    private:
        Assets Combine(const Assets &(AbstractToken::*answer)()) const;
    };
    class AndToken final : public CompoundToken {
        Operator op() const override { return Operator::AND; }
    };
    class OrToken final : public CompoundToken {
        Operator op() const override { return Operator::OR; }
    };
};

}
