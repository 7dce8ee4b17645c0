#pragma once

#include "Foundation/Suggestions.h"
#include "Foundation/Value.h"

#include <deque>
#include <initializer_list>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Tarrowby {

using NameSet = std::set<std::string, std::less<>>;

// What the game can find in its content.
struct ContentFiles {
    ContentFiles();

    // From the content folder on.
    std::set<std::string> names;
    // Another one after each change, and when a file comes or goes.
    uint64_t digest = 0;
};

// "tier3" without its number.
std::string_view WithoutNumber(std::string_view name);

// All that the code or the content quotes, so that a name can be told from a misspelt one.
class KnownNames {
public:
    struct File {
        // From the content folder on.
        std::string name;
        std::string text;
        // In their order, without the quotes.
        std::vector<std::string_view> quoted;
        // They keep what is reported.
        const KnownNames *names = nullptr;

        // Null if it is no JSON, which is reported. It is parsed only once.
        const Value &Tree() const;
        bool IsIn(std::string_view folder) const;
        bool Quotes(std::initializer_list<std::string_view> anyOf) const;
        // That under which its entries are gathered if it is a part of a list: "lists/popups".
        std::string ListName() const;
        int LineOf(std::string_view quotedPart) const;
        void Report(int line, const std::string &problem) const;
        bool HasSlips() const;

        mutable std::optional<Value> tree;
    };

    KnownNames();

    const std::deque<File> &Files() const { return files; }
    // What can't be read may hold what others name.
    bool IsWhole() const { return isWhole; }
    // "levels/002.json:4: Nothing reads ...", in the order in which they were reported.
    const std::vector<std::string> &Slips() const { return slips; }
    void Report(const std::string &slip) const;
    const File *Find(std::string_view name) const;
    // What stands behind each of the words, in all files or in those whose names end so.
    NameSet NamesBehind(std::string_view word, std::string_view ending = "") const;
    // Of files of any kind, without their endings, and of folders.
    const std::unordered_set<std::string_view> &Paths() const { return paths; }
    // The keys of all that can be paid.
    const NameSet &Rewards() const { return rewards; }

    // Names that differ by their number are one name: "tier3" is known where "tier1" is.
    bool IsInCode(std::string_view name) const;
    // In the code, or in the content without the calendar.
    bool Has(std::string_view name) const { return IsInCode(name) || UsesOf(name) > 0; }
    // In the content without the calendar.
    int UsesOf(std::string_view name) const;
    // Unknown, while one letter makes a known name of it.
    bool IsMisspelt(std::string_view name) const;
    std::string Suggestion(std::string_view wrong) const;

private:
    void AddFile(const std::string &name);
    void AddUse(std::string_view name);
    void AddRewards(const File &list);

    std::deque<File> files;
    bool isWhole = true;
    mutable std::vector<std::string> slips;
    std::unordered_set<std::string_view> code;
    std::unordered_map<std::string_view, int> uses;
    // Of files, which the names lie in.
    std::deque<std::string> identifiers;
    std::unordered_set<std::string_view> paths;
    NameSet rewards;
};

}
