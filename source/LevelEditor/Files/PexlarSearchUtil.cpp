/*
 * Parses a typed search into a tree of tokens and evaluates it to a list of GUIDs. FindAssets
 * fills in default folders and types, and Parser makes a FindToken for each word, with And or Or
 * tokens around them. Evaluation runs from the root down: words ask PexlarAssetDatabase, and
 * compound tokens merge the answers. The last valid tree is kept for the whole process, so that
 * FindAssets can fall back on it.
 */
#include "LevelEditor/Files/PexlarSearchUtil.h"

#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include <algorithm>
#include <map>
#include <unordered_set>

namespace LevelEditor {

using Token = std::shared_ptr<PexlarSearchUtil::AbstractToken>;

static constinit ProcessWide<Token> lastValidSearch;

Token &PexlarSearchUtil::LAST_VALID_SEARCH() { return lastValidSearch.Get(); }

// --- Evaluation ---

const PexlarSearchUtil::Assets &PexlarSearchUtil::FindToken::Evaluate() {
    return assetList = PexlarAssetDatabase::FindAssets(searchStr + " " + assetTypeFilters, rootSearchDirs);
}

// Merges the tokens' answers, in the order of the first one that has a value. A nullopt before
// that is skipped, and a later one counts as an empty list, which clears an AND. From {a, b} and
// {b, c}, AND leaves {b} and OR gives {a, b, c}.
PexlarSearchUtil::Assets PexlarSearchUtil::CompoundToken::Combine(const Assets &(AbstractToken::*answer)()) const {
    Assets combined;
    for (const Token &token : tokens) {
        const Assets &found = ((*token).*answer)();
        if (!combined) {
            combined = found;
            continue;
        }
        const std::vector<std::string> others = found.value_or(std::vector<std::string>());
        if (op() == Operator::AND) {
            const std::unordered_set<std::string> wanted(others.begin(), others.end());
            std::erase_if(*combined, [&](const std::string &each) { return !wanted.contains(each); });
        } else {
            const std::unordered_set<std::string> known(combined->begin(), combined->end());
            std::ranges::copy_if(others, std::back_inserter(*combined),
                                 [&](const std::string &each) { return !known.contains(each); });
        }
    }
    return combined;
}

const PexlarSearchUtil::Assets &PexlarSearchUtil::CompoundToken::Evaluate() {
    return assetList = Combine(&AbstractToken::Evaluate);
}
const PexlarSearchUtil::Assets &PexlarSearchUtil::CompoundToken::ResultingSearchCombined() {
    return searchList = Combine(&AbstractToken::ResultingSearchCombined);
}

// --- Parsing ---

namespace {

class Parser {
public:
    Parser(std::string_view text, const std::string &types, const std::vector<std::string> &folders)
        : text(text), types(types), folders(folders) {}

    // For "(bees|egg)&milk", the "|" stores Or(bees) at level 1, the ")" adds egg to it, the "&"
    // moves this group into an And at level 0, and the end of the text adds milk.
    Token Parse() {
        using Operator = PexlarSearchUtil::Operator;
        int level = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '&') {
                CloseTerm(i, level, Operator::AND);
            } else if (text[i] == '|' || text[i] == ',') {
                CloseTerm(i, level, Operator::OR);
            } else if (text[i] == '(') {
                ++level;
            } else if (text[i] == ')') {
                CloseTerm(i, level, Operator::NONE);
                // The first call has taken the word, so this one finds none and attaches the
                // finished group to an operator waiting outside: in "a&(b|c)", And(a) receives
                // Or(b, c) here.
                CloseTerm(i, --level, Operator::NONE);
            }
        }
        CloseTerm(text.size(), level, Operator::NONE);
        // A search wholly in parentheses, such as "(bees)", leaves its root at level 1, so the
        // lowest level from 0 up is used.
        const auto lowest = roots.lower_bound(0);
        return level != 0 || !hasTerms || lowest == roots.end() || lowest->first > 99 ? nullptr : lowest->second;
    }

private:
    // Returns the word between the last operator and the one at `end`. Null if there is only white space.
    Token TakeTerm(size_t end) {
        const size_t begin = std::exchange(start, end + 1);
        // An opening parenthesis doesn't end a word, so the piece can be "(bees", which is trimmed
        // to "bees".
        std::string term = begin < end ? Trim(text.substr(begin, end - begin), PexlarSearchUtil::TRIM_CHARS) : "";
        if (term.empty())
            return nullptr;
        hasTerms = true;
        // "mode=moves" becomes "l:mode=moves$", which looks up exactly this label.
        if (Contains(term, "="))
            term = "l:" + term + "$";
        return std::make_shared<PexlarSearchUtil::FindToken>(term, types, folders);
    }

    // Returns the search in the parentheses that have just been closed, and removes it from `roots`. `level` is the
    // level outside them.
    Token TakeDeeper(int level) {
        const auto deeper = roots.find(level + 1);
        return deeper == roots.end() ? nullptr : roots.extract(deeper).mapped();
    }

    void CloseTerm(size_t end, int level, PexlarSearchUtil::Operator op) {
        const Token term = TakeTerm(end);
        // Only the first word of a level becomes its root. Adding it to itself further down does
        // nothing, because a FindToken ignores AddToken.
        if (term)
            roots.try_emplace(level, term);
        const auto known = roots.find(level);
        const Token root = known == roots.end() ? nullptr : known->second;
        if (op == PexlarSearchUtil::Operator::NONE) {
            // Without a root here, a closed group stays in `roots` until a later operator fetches
            // it.
            if (const Token added = !root ? nullptr : term ? term : TakeDeeper(level))
                root->AddToken(added);
            return;
        }
        Token compound;
        if (op == PexlarSearchUtil::Operator::AND)
            compound = std::make_shared<PexlarSearchUtil::AndToken>();
        else
            compound = std::make_shared<PexlarSearchUtil::OrToken>();
        // The word belongs to the operator before it: in "a&b|c", b joins And(a) before the Or
        // takes that And as its first token.
        if (root && term)
            root->AddToken(term);
        if (const Token first = root ? root : TakeDeeper(level))
            compound->AddToken(first);
        roots.insert_or_assign(level, compound);
    }

    const std::string_view text;
    const std::string &types;
    const std::vector<std::string> &folders;
    std::map<int, Token> roots;
    size_t start = 0;
    bool hasTerms = false;
};

}

Token PexlarSearchUtil::ParseSearchStr(std::string_view searchStr, const std::string &assetTypeFilters,
                                       const std::vector<std::string> &rootDirs) {
    return Parser(searchStr, assetTypeFilters, rootDirs).Parse();
}

PexlarSearchUtil::Assets PexlarSearchUtil::FindAssets(std::string_view searchStr,
                                                      std::optional<std::vector<std::string>> rootDirs,
                                                      std::string assetTypeOverride) {
    const PexlarConfigMain *const config = PexlarConfigMain::InUse();
    if (!rootDirs)
        rootDirs = config ? config->GetAvailableRootDirectories() : std::vector<std::string>();
    Token &last = LAST_VALID_SEARCH();
    // A text of up to two UTF-16 units, or an empty list of folders, also drops the last search,
    // so its results don't come back.
    if (rootDirs->empty() || Utf16Length(searchStr) <= 2) {
        last = nullptr;
        return {};
    }
    if (assetTypeOverride.empty() && config) {
        for (const AssetTypeInfo *type : config->GetInspectableAssets(AssetEditCapability::Searchable))
            assetTypeOverride += type->AssetFilterStr() + " ";
    }
    std::string text(searchStr);
    std::ranges::replace_if(text, [](char c) { return Contains(OR_DELIMITERS, {&c, 1}); }, '|');
    // If the new text can't be parsed, the last tree is evaluated again, with the folders and
    // types it was made with rather than those of this call.
    if (const Token token = ParseSearchStr(text, assetTypeOverride, *rootDirs))
        last = token;
    return last ? last->Evaluate() : Assets();
}

}
