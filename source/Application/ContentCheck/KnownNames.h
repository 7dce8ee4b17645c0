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

// The files that the game can find in its content.
struct ContentFiles {
    ContentFiles();

    // Paths within the content folder.
    std::set<std::string> names;
    // Changes whenever a file changes, comes or goes.
    uint64_t digest = 0;
};

// Removes the number at the end: "tier3" becomes "tier".
std::string_view WithoutNumber(std::string_view name);

// All names that the code or the content has in quotes, by which misspelt ones are found.
class KnownNames {
public:
    struct File {
        // The file's path within the content folder.
        std::string name;
        std::string text;
        // When the file was last changed, in nanoseconds of the disk's clock.
        int64_t changed = 0;
        // The quoted texts in their order, without the quotes.
        std::vector<std::string_view> quoted;
        // The KnownNames that holds this File, and collects the reports about it.
        const KnownNames *names = nullptr;

        // The file's parsed JSON, or null if it is invalid. The file is parsed only once.
        const Value &Tree() const;
        bool IsIn(std::string_view folder) const;
        bool Quotes(std::initializer_list<std::string_view> anyOf) const;
        // The list that gathers this file's entries, such as "lists/popups", if the file is part of one.
        std::string ListName() const;
        int LineOf(std::string_view quotedPart) const;
        void Report(int line, const std::string &problem) const;
        bool HasSlips() const;

        mutable std::optional<Value> tree;
    };

    KnownNames();

    const std::deque<File> &Files() const { return files; }
    // The files with the ones that were changed last at the end. Where two files don't go together, the later one is
    // reported: it is what the designer works on, maybe a copy of the other.
    std::vector<const File *> FilesByAge() const;
    // False if a file couldn't be read. Names that only this file has would then look unknown in others.
    bool IsWhole() const { return isWhole; }
    // The reported slips in their order, such as "levels/002.json:4: Nothing reads ...".
    const std::vector<std::string> &Slips() const { return slips; }
    void Report(const std::string &slip) const;
    const File *Find(std::string_view name) const;
    // All names in quotes that come right after this word, in files whose paths end with `ending`.
    NameSet NamesBehind(std::string_view word, std::string_view ending = "") const;
    // The paths of all files, without their extensions, and of all folders.
    const std::unordered_set<std::string_view> &Paths() const { return paths; }
    // The keys of all rewards.
    const NameSet &Rewards() const { return rewards; }

    // Whether the name is in the code. A number at its end doesn't matter: "tier3" is known if "tier1" is.
    bool IsInCode(std::string_view name) const;
    bool Has(std::string_view name) const { return IsInCode(name) || UsesOf(name) > 0; }
    // How often the name is in the content outside the calendar.
    int UsesOf(std::string_view name) const;
    // Whether the name is unknown, but one letter away from a known one.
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
    // Owns strings that `uses` and `paths` refer to, such as the paths of files.
    std::deque<std::string> identifiers;
    std::unordered_set<std::string_view> paths;
    NameSet rewards;
};

}
