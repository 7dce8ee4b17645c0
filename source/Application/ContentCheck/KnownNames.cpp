/*
 * Gathers the names that the code and the content's JSON files have in quotes, and judges by them
 * whether another name is known or misspelt. The constructor does all the gathering, first from
 * the code and then file by file from the content. Later calls look names up, parse a file's tree
 * on demand or collect reports. The counts and paths hold views, so the strings behind them, in
 * `files`, `identifiers` and the program's own text, must neither move nor change.
 */
#include "Application/ContentCheck/KnownNames.h"

#include "Foundation/FileMemory.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Hostside/Device/ContentFolder.h"

#include <algorithm>
#include <filesystem>

// All names in the code, one to a line, as cmake/quote-names.sh writes them.
extern const char quotedNames[];

namespace Tarrowby {

namespace fs = std::filesystem;

ContentFiles::ContentFiles() {
    FileMemory::Walk(ContentFolder(), "", [this](std::string_view prefix, const FileMemory::Folder &folder) {
        for (const FileMemory::Folder::Entry &entry : folder.entries) {
            const std::string name = std::string(prefix) + entry.name;
            int64_t changed = 0;
            if (!FileMemory::IsFile(ContentFolder() / name, &changed))
                continue;
            names.insert(name);
            // Adding up the hashes makes the sum independent of the order of the walk. It may wrap
            // around, which is well defined for unsigned numbers.
            digest += std::hash<std::string>()(name + ToText(changed));
        }
    });
}

std::string_view WithoutNumber(std::string_view name) {
    return name.substr(0, name.find_last_not_of("0123456789") + 1);
}

// The parts are views into `text`, which must outlive them. Keys and values come out alike:
// {"icon": "gem"} gives icon and gem. A part without a closing quote is dropped.
static std::vector<std::string_view> QuotedIn(std::string_view text) {
    std::vector<std::string_view> quoted;
    for (size_t start = text.find('"'); start != text.npos;) {
        size_t end = text.find('"', ++start);
        while (end != text.npos && text[end - 1] == '\\')
            end = text.find('"', end + 1);
        if (end == text.npos)
            break;
        quoted.push_back(text.substr(start, end - start));
        start = text.find('"', end + 1);
    }
    return quoted;
}

const Value &KnownNames::File::Tree() const {
    if (tree)
        return *tree;
    try {
        return tree.emplace(Json::Parse(text));
    } catch (const JsonError &error) {
        // Errors in files of these folders are reported by the code that reads them at the start.
        if (!IsIn("roots") && !IsIn("texts") && !IsIn("economy/storeitem") && !name.starts_with("backend/"))
            Report(error.Line(), error.Problem());
    }
    // An invalid file keeps an empty value as its tree, so that later calls neither parse nor
    // report it again.
    return tree.emplace();
}

bool KnownNames::File::Quotes(std::initializer_list<std::string_view> anyOf) const {
    return std::ranges::find_first_of(quoted, anyOf) != quoted.end();
}

bool KnownNames::File::IsIn(std::string_view folder) const {
    const std::string_view path = std::string_view(name).substr(0, name.find_last_of('/'));
    // The slash keeps "mylists/a.json" out of "lists". A path that ends with the folder but isn't
    // equal to it is longer, so the index is never negative.
    return path == folder || (path.ends_with(folder) && path[path.size() - folder.size() - 1] == '/');
}

std::string KnownNames::File::ListName() const {
    const fs::path path(name);
    return path.parent_path().filename() / path.stem();
}

// Needs a part of `text` itself, such as an entry of `quoted`, since it counts the line breaks
// between two addresses. A copy of the words won't do.
int KnownNames::File::LineOf(std::string_view quotedPart) const {
    return 1 + int(std::count(text.data(), quotedPart.data(), '\n'));
}

void KnownNames::File::Report(int line, const std::string &problem) const {
    names->Report(Format("{0}:{1}: {2}", name, line, problem));
}

bool KnownNames::File::HasSlips() const {
    return std::ranges::any_of(names->slips, [&](const std::string &slip) { return slip.starts_with(name + ":"); });
}

// The place is all that comes before the first ": ". A report is known by its first quoted text,
// so of two at one place that both quote "icno" first, only the earlier stays. Without quotes, the
// whole texts must match.
void KnownNames::Report(const std::string &slip) const {
    const size_t place = slip.find(": ");
    const auto nameIn = [](std::string_view text) {
        const std::vector<std::string_view> names = QuotedIn(text);
        return names.empty() ? text : names[0];
    };
    // Keeps only the first report on a name at the same place, as the checks that come first know best what was meant.
    const auto isSame = [&](const std::string &told) {
        return told.compare(0, place, slip, 0, place) == 0 && nameIn(told) == nameIn(slip);
    };
    if (std::ranges::none_of(slips, isSame))
        slips.push_back(slip);
}

KnownNames::KnownNames() {
    const std::string_view allOfCode = quotedNames;
    for (size_t start = 0, end = 0; end != allOfCode.npos; start = end + 1) {
        end = allOfCode.find('\n', start);
        const std::string_view name = allOfCode.substr(start, end - start);
        // For "Tarrowby.BadgesDemo" this adds the whole name, "BadgesDemo" and "Tarrowby". For
        // "tier1" it also adds "tier", by which IsInCode() knows "tier3".
        for (const std::string_view part :
             {name, WithoutNumber(name), name.substr(name.find_last_of('.') + 1), name.substr(0, name.find('.'))})
            code.insert(part);
    }
    for (const std::string &name : ContentFiles().names)
        AddFile(name);
}

void KnownNames::AddFile(const std::string &name) {
    const std::string_view identifier = identifiers.emplace_back(name.substr(0, name.rfind('.')));
    AddUse(identifier);
    AddUse(identifier.substr(0, identifier.rfind('/')));
    // For "a/b/c" this adds "a/b/c", "a/b" and "a". It stops at the first path that is there
    // already, because that one's parents were added with it.
    for (size_t end = identifier.size(); end != name.npos && paths.insert(identifier.substr(0, end)).second;)
        end = identifier.rfind('/', end - 1);
    if (!name.ends_with(".json"))
        return;
    const std::string path = ContentFolder() / name;
    std::optional<std::string> text = FileMemory::Read(path, 0);
    int64_t changed = 0;
    if (!FileMemory::IsFile(path, &changed))
        return;
    if (!text) {
        slips.push_back(name + ":1: It can't be read, so the content isn't checked");
        isWhole = false;
        return;
    }
    // The limit is six times the largest file that anybody has written by hand. Names in a larger file still count as
    // known.
    if (text->size() > 500'000) {
        slips.push_back(name + ":1: It is too large to be checked");
        // The text moves into `identifiers` because there is no File to own it here, while `uses`
        // needs its letters.
        std::ranges::for_each(QuotedIn(identifiers.emplace_back(std::move(*text))),
                              [this](std::string_view quoted) { AddUse(quoted); });
        return;
    }
    File &file = files.emplace_back(File{name, std::move(*text), changed, {}, this, {}});
    // Only now is the text at its final place: moving a short string moves its letters too, which
    // would break views taken earlier. The File also keeps `this`, so the KnownNames itself must
    // not be copied or moved.
    file.quoted = QuotedIn(file.text);
    if (!file.IsIn("backend/calendar"))
        std::ranges::for_each(file.quoted, [this](std::string_view quoted) { AddUse(quoted); });
    if (file.IsIn("lists") && (name.ends_with("Rewards.json") || name.ends_with("/chests.json")))
        AddRewards(file);
}

void KnownNames::AddRewards(const File &list) {
    for (size_t i = 1; i < list.quoted.size(); ++i) {
        // A "key" defines a reward, except in {"key": "icon", "value": …} and {"key": "Coins", "quantity": …}.
        const std::string_view behind = i + 1 < list.quoted.size() ? list.quoted[i + 1] : "";
        if (list.quoted[i - 1] == "key" && behind != "value" && behind != "quantity")
            rewards.emplace(list.quoted[i]);
    }
}

// For "events/tier3" this counts "events/tier3", "events/tier" and "tier3". The views stay as
// keys, so their letters must live as long as `uses`.
void KnownNames::AddUse(std::string_view name) {
    ++uses[name];
    if (!name.empty() && std::isdigit(uint8_t(name.back())) != 0)
        ++uses[WithoutNumber(name)];
    if (const size_t separator = name.find_last_of("/#"); separator != name.npos)
        ++uses[name.substr(separator + 1)];
}

std::vector<const KnownNames::File *> KnownNames::FilesByAge() const {
    std::vector<const File *> byAge;
    for (const File &file : files)
        byAge.push_back(&file);
    std::ranges::stable_sort(byAge, {}, &File::changed);
    return byAge;
}

const KnownNames::File *KnownNames::Find(std::string_view name) const {
    const auto found = std::ranges::find(files, name, &File::name);
    return found == files.end() ? nullptr : &*found;
}

NameSet KnownNames::NamesBehind(std::string_view word, std::string_view ending) const {
    NameSet names;
    for (const File &file : files)
        for (size_t i = 1; file.name.ends_with(ending) && i < file.quoted.size(); ++i)
            if (file.quoted[i - 1] == word)
                names.emplace(file.quoted[i]);
    return names;
}

bool KnownNames::IsInCode(std::string_view name) const {
    return code.contains(name) || code.contains(WithoutNumber(name));
}

int KnownNames::UsesOf(std::string_view name) const {
    for (const std::string_view form : {name, WithoutNumber(name)})
        if (const auto found = uses.find(form); found != uses.end())
            return found->second;
    return 0;
}

bool KnownNames::IsMisspelt(std::string_view name) const {
    // A misspelt name has one use in the content itself, so only a second one makes it known. With
    // "reward" used twelve times, a single "rewar" is misspelt.
    if (IsInCode(name) || UsesOf(name) > 1)
        return false;
    // Only compares with names of more than four letters, since short names are alike by chance.
    const auto isMeant = [&](std::string_view known) { return known.size() > 4 && EditDistance(name, known, 1) <= 1; };
    return std::ranges::any_of(code, isMeant) ||
           std::ranges::any_of(uses, [&](const auto &use) { return use.second > 1 && isMeant(use.first); });
}

std::string KnownNames::Suggestion(std::string_view wrong) const {
    std::vector<std::string_view> names(code.begin(), code.end());
    for (const auto &[name, count] : uses)
        if (count > 1 && name != wrong)
            names.push_back(name);
    return SuggestionFrom(names, wrong);
}

}
