#pragma once

#include <deque>
#include <filesystem>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Tarrowby {

using NameSet = std::set<std::string, std::less<>>;

// How many letters have to be changed, swapped, added or taken away. Where that is more than the most that matter, it
// is any number above them.
size_t Distance(std::string_view from, std::string_view to, size_t most);
// "tier3" without its number.
std::string_view WithoutNumber(std::string_view name);

// "; did you mean ...?", if one of the names can be meant.
template <typename Names>
std::string SuggestionFrom(const Names &names, std::string_view wrong);

// All that the code or the content quotes, so that a name can be told from a misspelt one.
class KnownNames {
public:
    struct File {
        // From the content folder on.
        std::string name;
        std::string text;
        // In their order, without the quotes.
        std::vector<std::string_view> quoted;
        // With all that is reported of any file.
        std::vector<std::string> *slips = nullptr;

        bool IsIn(std::string_view folder) const;
        int LineOf(std::string_view quotedPart) const;
        void Report(int line, const std::string &problem) const;
    };

    KnownNames();

    const std::deque<File> &Files() const { return files; }
    // "levels/002.json:4: Nothing reads ...", in the order in which they were reported.
    const std::vector<std::string> &Slips() const { return slips; }
    const File *Find(std::string_view name) const;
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
    std::string Suggestion(std::string_view wrong) const;

private:
    void AddFile(const std::filesystem::path &file, const std::string &name);
    void AddUse(std::string_view name);
    void AddRewards(const File &list);

    std::deque<File> files;
    std::vector<std::string> slips;
    std::unordered_set<std::string_view> code;
    std::unordered_map<std::string_view, int> uses;
    // Of files, which the names lie in.
    std::deque<std::string> identifiers;
    std::unordered_set<std::string_view> paths;
    NameSet rewards;
};

template <typename Names>
std::string SuggestionFrom(const Names &names, std::string_view wrong) {
    const size_t most = std::max<size_t>(2, wrong.size() / 4);
    // By distance, then by length.
    std::tuple<size_t, size_t, std::string_view> nearest(most + 1, 0, "");
    for (const std::string_view name : names) {
        const size_t longer = std::max(name.size(), wrong.size()) - std::min(name.size(), wrong.size());
        if (longer <= most && name.size() > 2)
            nearest = std::min(nearest, std::tuple(Distance(wrong, name, most), longer, name));
    }
    if (std::get<0>(nearest) > most)
        return "";
    return std::string("; did you mean \"").append(std::get<2>(nearest)).append("\"?");
}

}
