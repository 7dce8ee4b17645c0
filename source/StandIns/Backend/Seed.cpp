/*
 * Loads a folder of content files into memory and hands them out as resolved and checked values.
 * The constructor reads every file it can and packs the bundles first, so that marks that name a
 * bundle can be resolved later. The reading methods get a tree from Tree() and run the work on
 * each entry inside Attempt(), which turns exceptions into console reports with file and line.
 * Attempt() also notes the file and place, which NameOtherKey() needs for its reports. Files that
 * are handed out are noted in `read`, so ReportUnread() tells the truth only after all services
 * have loaded.
 */
#include "StandIns/Backend/Seed.h"

#include "CommonSdk/Data/DataError.h"
#include "CommonSdk/Data/Members.h"
#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Conversion.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Suggestions.h"
#include "Hostside/Frames/Console.h"
#include "StandIns/Backend/Database.h"
#include "StandIns/Backend/Http/Exchange.h"

#include <algorithm>
#include <unistd.h>

namespace StandIns {

using Kelvane::CommonSdk::ForEachMember;
using Kelvane::CommonSdk::NameOfKind;
using Kelvane::CommonSdk::SettingSlip;

static constexpr std::string_view treeEnding = ".json";

// Whether a link leads in a circle, or to nothing.
static bool IsAstray(const std::filesystem::directory_entry &entry) {
    // access() follows links, so it fails for a link to nothing as well as for links that lead to
    // each other. It also guards canonical() below, which throws if its path doesn't exist.
    if (!entry.is_symlink() || access(entry.path().c_str(), F_OK) != 0)
        return entry.is_symlink();
    // The added slash makes the comparison stop at whole folder names. Without it, a link in
    // /seed/ab to /seed/a would seem to lead upwards, since "/seed/ab" starts with "/seed/a".
    const auto place = [](const std::filesystem::path &path) { return canonical(path) / ""; };
    // A link leads in a circle if its target is the folder that holds it, or one above that.
    return place(entry.path().parent_path()).native().starts_with(place(entry.path()).native());
}

// Returns the contents by their paths from the folder, with forward slashes. An empty path gives
// an empty set, but a folder that doesn't exist makes the iterator throw.
static FileSet FilesBelow(const std::filesystem::path &folder) {
    FileSet files;
    if (folder.empty())
        return files;
    using std::filesystem::directory_options, std::filesystem::recursive_directory_iterator;
    const auto options = directory_options::follow_directory_symlink | directory_options::skip_permission_denied;
    for (recursive_directory_iterator entry(folder, options), end; entry != end; ++entry) {
        const std::filesystem::path &path = entry->path();
        // Skips hidden files, which editors and desktops leave there.
        if (path.filename().native().starts_with('.') || IsAstray(*entry)) {
            // `continue` alone would skip only the folder's own entry; the iterator would still go
            // down into it.
            entry.disable_recursion_pending();
            continue;
        }
        // The check of the content reports unreadable files.
        if (!entry->is_regular_file() || access(path.c_str(), R_OK) != 0)
            continue;
        const std::optional<std::string> known = FileMemory::Read(path);
        // If FileMemory can't read the file, ReadFile() tries again, and throws an error with the reason.
        files[path.lexically_relative(folder).generic_string()] = known ? *known : ReadFile(path);
    }
    return files;
}

Seed::Seed(const std::filesystem::path &folder, DateTime firstStart)
    : firstStart(firstStart), files(FilesBelow(folder)) {
    std::set<std::string> bundleNames;
    for (const auto &[name, content] : Files("bundles")) {
        // A file directly in bundles/ has no slash in its name and belongs to no bundle.
        if (const size_t slash = name.find('/'); slash != name.npos)
            bundleNames.insert(name.substr(0, slash));
    }
    for (const std::string &name : bundleNames)
        AddBundle(name, Files("bundles/" + name));
}

// Reads the whole folder again and compares names and contents, so a new, missing or changed file
// each gives false.
bool Seed::IsStillIn(const std::filesystem::path &folder) const { return FilesBelow(folder) == files; }

std::optional<Value> Seed::Tree(const std::string &name) {
    const auto file = files.find(name + std::string(treeEnding));
    if (file == files.end())
        return std::nullopt;
    // Noted before parsing, so that a file with broken JSON isn't also reported as one that
    // nothing reads.
    read.insert(file->first);
    std::optional<Value> tree;
    Attempt(name, {}, [&] { tree = Json::Parse(file->second); });
    return tree;
}

// Lists only files directly in the folder: "a.json" gives "a", while "sub/a.json" is left out. It
// goes through In(), so listing a file doesn't count as reading it.
std::vector<std::string> Seed::TreesIn(const std::string &folder) const {
    std::vector<std::string> names;
    for (const auto &[file, content] : In(folder))
        if (file.ends_with(treeEnding) && file.find('/') == file.npos)
            names.push_back(file.substr(0, file.size() - treeEnding.size()));
    return names;
}

std::vector<Seed::Member> Seed::MembersOf(const std::string &name, std::string_view key) {
    const std::optional<Value> tree = Tree(name);
    std::vector<Member> members;
    if (!tree)
        return members;
    Attempt(name, {}, [&] {
        const Dictionary file = Check(*tree);
        if (key.empty()) {
            for (const auto &[member, value] : file)
                members.push_back({{std::string(member)}, value});
            return;
        }
        const Part list[] = {{key, "a list"}};
        // The part isn't marked as needed, so a file without the key gives no members and no
        // report. An item's index is the number of members before it: the first gets the place
        // {key, "0"}.
        if (Check(file, list).Has(key))
            for (const Value &item : file[key].AsList())
                members.push_back({{std::string(key), ToText(members.size())}, item});
    });
    return members;
}

// Runs one step of reading, so that its failure is reported and the caller goes on with the next
// entry. Database errors are passed on, as they are no slips of the file. The suggestions are
// cleared for each call, or those of one entry would hide missing keys in the next.
void Seed::Attempt(const std::string &name, const std::vector<std::string> &place,
                   const std::function<void()> &action) {
    readName = name;
    readPlace = place;
    meantKeys.clear();
    try {
        action();
    } catch (const DatabaseError &) {
        throw;
    } catch (const Error &fault) {
        // If a misspelt key was reported, the right one isn't reported as missing, too.
        constexpr std::string_view needs = "It needs ";
        // Must match the words that CheckPart() uses for a missing key. From a message that ends
        // in: It needs "type", this takes "type" with its quotes and looks for it in the
        // suggestions.
        const size_t start = fault.Message().rfind(needs);
        if (start == std::string::npos || !Contains(meantKeys, fault.Message().substr(start + needs.size())))
            Report(name, fault, place);
    }
}

bool Seed::Try(Database &database, const std::string &name, const std::function<void()> &action) {
    try {
        // If the action throws, this is destroyed without Commit() before a handler below runs.
        Database::Transaction work(database);
        action();
        work.Commit();
        return true;
    } catch (const Refusal &) {
        throw;
    } catch (const DatabaseError &) {
        throw;
    } catch (const Error &fault) {
        if (reported.insert(name).second)
            Report(name, fault);
        return false;
    }
}

// Finds the line in up to two steps: the path leads to the entry or value, and the culprit, if
// there is one, to a text from there on. `name` must be a file of the seed without its ending, or
// files.at() throws.
void Seed::Report(const std::string &name, const Error &fault, std::vector<std::string> place) const {
    if (!isTelling)
        return;
    const std::string file = name + std::string(treeEnding), &text = files.at(file);
    std::string problem = fault.Message(), culprit;
    std::optional<int> line;
    if (const auto *json = dynamic_cast<const JsonError *>(&fault)) {
        line = json->Line();
        problem = json->Problem();
    } else if (const auto *own = dynamic_cast<const Fault *>(&fault)) {
        culprit = own->culprit;
        // The fault's path starts at the entry, and `place` at the root of the file. Joined,
        // {"offers", "2"} and {"price"} lead to the price of the third offer.
        place.insert(place.end(), own->path.begin(), own->path.end());
    } else if (const auto *data = dynamic_cast<const Kelvane::CommonSdk::DataError *>(&fault); data && data->Path()) {
        // Keeps the last key of a path: "a.b.price" gives price". A path without a dot stays
        // whole, since npos + 1 is 0. The closing quote keeps longer keys from matching; the
        // opening one is added in the search below.
        culprit = data->Path()->substr(data->Path()->rfind('.') + 1) + '"';
        // Cuts off the end of the message, which lists all the data around the faulty value.
        problem = data->OriginalMessage().substr(0, data->OriginalMessage().find(" Data="));
    }
    if (!line)
        line = place.empty() ? 1 : Json::LineOf(text, place);
    if (!culprit.empty()) {
        size_t start = 0;
        for (int passed = 1; passed < *line; ++passed)
            start = text.find('\n', start) + 1;
        if (const size_t end = text.find('"' + culprit, start); end != text.npos)
            *line += int(std::count(&text[start], &text[end], '\n'));
    }
    Console::ContentError(Format("backend/{0}:{1}: {2}", file, *line, problem));
}

void Seed::ReportUnread() const {
    for (const auto &[file, content] : files)
        if (file.ends_with(treeEnding) && !read.contains(file))
            Console::ContentError(Format("backend/{0}:1: Nothing reads this file", file));
}

// The files are sorted by path, so those with the prefix stand together, and the loop can end at
// the first without it. The slash in the prefix keeps "bundles2/x" out of "bundles".
FileSet Seed::In(std::string_view folder) const {
    const std::string prefix = std::string(folder) + "/";
    FileSet found;
    for (auto file = files.lower_bound(prefix); file != files.end() && file->first.starts_with(prefix); ++file)
        found[file->first.substr(prefix.size())] = file->second;
    return found;
}

FileSet Seed::Files(std::string_view folder) {
    FileSet found = In(folder);
    for (const auto &[name, content] : found)
        read.insert(std::string(folder) + "/" + name);
    return found;
}

// --- Checking entries ---

static std::string ProblemOf(const Value &value, std::string_view kind) {
    // An empty result means that the value fits.
    if (kind == "anything")
        return "";
    // The separator is what tells a list of words from a kind. A single word without it would be
    // compared with the name of the value's kind.
    if (Contains(kind, ", "))
        return value.IsText() && std::ranges::count(Split(kind, ", "), value.AsText()) > 0
                   ? ""
                   : Format("expected one of {0}", kind);
    const bool isLong = kind == "a long number";
    // 3000000000 fits into 64 bits but not into 32, so it passes as "a long number" and is too
    // large for "a number".
    const auto reads = [&] { return TryConvert<int64_t>(value) && (isLong || TryConvert<int32_t>(value)); };
    if (!(isLong || kind == "a number"))
        return NameOfKind(value) == kind ? "" : Format("expected {0}, found {1}", kind, NameOfKind(value));
    // A value of another kind passes if it can be converted to a number. Null is refused before
    // any conversion is tried.
    if (!value.IsNumber())
        return !value.IsNull() && reads() ? "" : Format("expected a number, found {0}", NameOfKind(value));
    return reads() ? "" : "the number is too large";
}

// Follows the part's path one step per call, and checks the kind where the path ends. `path` grows
// and shrinks along with it, so a fault carries the exact place.
static void CheckPart(const Value &value, std::string_view rest, const Seed::Part &part,
                      std::vector<std::string> &path) {
    const auto fail = [&](std::string problem) {
        throw Seed::Fault(SettingSlip{path, std::move(problem)}.ToString(), path);
    };
    if (rest.empty()) {
        if (std::string problem = ProblemOf(value, part.kind); !problem.empty())
            fail(std::move(problem));
        return;
    }
    const std::string_view step = rest.substr(0, rest.find('/')),
                           behind = rest.substr(std::min(step.size() + 1, rest.size()));
    const std::vector<std::string> names = Split(step, '|');
    const auto isThere = [&](const std::string &name) {
        return name == "*" ? !value.AsDictionary().IsEmpty() : value.AsDictionary().Has(name);
    };
    // Looks only at the last step, so a part is needed only where the dictionary around it exists:
    // without "a", a needed "a/b" isn't missed. One of several names is enough, and the message
    // gives the first.
    if (part.isNeeded && behind.empty() && value.IsDictionary() && std::ranges::none_of(names, isThere))
        fail(step == "*" ? "It is empty" : Format("It needs \"{0}\"", names[0]));
    ForEachMember(value, [&](std::string_view key, const Value &member) {
        if (step != "*" && std::ranges::count(names, key) == 0)
            return;
        path.emplace_back(key);
        CheckPart(member, behind, part, path);
        path.pop_back();
    });
}

// The first check makes sure that AsDictionary() fits at the end. The first wrong part throws, so
// an entry gets one such fault at a time.
Dictionary Seed::Check(const Value &entry, std::span<const Part> parts, std::vector<std::string> path) {
    CheckPart(entry, "", {"", "a dictionary"}, path);
    for (const Part &part : parts)
        CheckPart(entry, part.path, part, path);
    return entry.AsDictionary();
}

// An entry whose type is in none of the tables passes if it is a dictionary.
Dictionary Seed::Check(const Value &entry, std::span<const PartsOfType> types, const Value &type,
                       std::vector<std::string> path) {
    for (const PartsOfType &own : types)
        if (Value(own.type) == type)
            Check(entry, own.parts, path);
    return Check(entry, {}, std::move(path));
}

std::vector<std::string_view> Seed::KeysIn(std::string_view part, std::span<const Part> parts) {
    std::vector<std::string_view> keys;
    for (const Part &known : parts) {
        const size_t slash = known.path.rfind('/');
        if (known.path.substr(0, slash == known.path.npos ? 0 : slash) == part)
            keys.push_back(known.path.substr(slash + 1));
    }
    return keys;
}

// Reports without throwing, so the check goes on. It relies on the file and place that Attempt()
// has noted, so it must be called while an entry is being read.
void Seed::NameOtherKey(std::string_view key, std::span<const std::string_view> known,
                        std::vector<std::string> path) const {
    path.emplace_back(key);
    const std::string suggestion = SuggestionFrom(known, key);
    meantKeys += suggestion;
    Report(readName, Fault(Format("There is no key \"{0}\"{1}", key, suggestion), std::move(path)), readPlace);
}

void Seed::NameOtherKeys(const Value &value, const std::string &part, std::span<const Part> parts,
                         std::vector<std::string> &path) const {
    const std::vector<std::string_view> known = KeysIn(part, parts);
    // If `parts` names no keys for this part, any key is allowed in it.
    if (known.empty())
        return;
    ForEachMember(value, [&](std::string_view key, const Value &member) {
        const bool isNamed = std::ranges::count(known, key) > 0;
        // The return also skips everything below the unknown key, for which `parts` has no rows.
        if (!isNamed && std::ranges::count(known, "*") == 0)
            return NameOtherKey(key, known, path);
        path.emplace_back(key);
        NameOtherKeys(member, (part.empty() ? "" : part + "/") + std::string(isNamed ? key : "*"), parts, path);
        path.pop_back();
    });
}

Dictionary Seed::CheckAll(const Value &entry, std::span<const Part> parts) const {
    std::vector<std::string> path;
    // Must come before Check(): it collects the suggestions by which Attempt() recognises a
    // missing key as a misspelt one.
    NameOtherKeys(entry, "", parts, path);
    return Check(entry, parts);
}

// --- Bundles and marks ---

std::string Seed::AddBundle(const std::string &name, const FileSet &content) {
    // Keeps the packed archives, since packing takes long and the next start mostly has the same files.
    static thread_local std::map<FileSet, std::string> archives;
    // The content is the key, so equal bundles share an archive whatever their names. A new entry
    // starts out empty, which means that it isn't packed yet.
    std::string &archive = archives[content];
    if (archive.empty())
        archive = MakeArchive(content);
    return (bundles[name] = {archive, ToHex(Md5(archive))}).hash;
}

// Builds new lists and dictionaries on the way down and leaves the given tree as it is.
Value Seed::Resolve(const Value &tree) const {
    if (tree.IsList()) {
        const List resolved;
        for (const Value &item : tree.AsList())
            resolved.Add(Resolve(item));
        return resolved;
    }
    if (!tree.IsDictionary())
        return tree;
    const Dictionary resolved;
    for (const auto &[key, value] : tree.AsDictionary()) {
        // A mark must be the only key of its dictionary; next to others, a key with @ stays as it
        // is. The argument is passed on unresolved, so marks can't be nested.
        if (key.starts_with('@') && tree.AsDictionary().Count() == 1)
            return ResolveMark(key, value);
        resolved.Set(key, Resolve(value));
    }
    return resolved;
}

Value Seed::ResolveMark(std::string_view mark, const Value &argument) const {
    const bool isInSeconds = mark == "@afterFirstStartInSeconds";
    if (isInSeconds || mark == "@afterFirstStart") {
        const auto timeAt = [&](double seconds) {
            const DateTime time = firstStart.AddSeconds(seconds);
            return isInSeconds ? time.UnixSeconds() : time.UnixMilliseconds();
        };
        if (!argument.IsDictionary())
            return timeAt(Convert<double>(argument));
        // A series gives a list of times: from 60, every 30 and count 3 stand for 60, 90 and 120
        // seconds after the first start. A count of 0 gives an empty list.
        const Dictionary series = argument.AsDictionary();
        const List times;
        for (int32_t i = 0; i < Convert<int32_t>(series["count"]); ++i)
            times.Add(timeAt(Convert<double>(series["from"]) + i * Convert<double>(series["every"])));
        return times;
    }
    if (mark != "@bundle")
        throw Fault(Format("There is no mark {0}", mark), mark);
    // Finds only bundles added so far, so AddBundle() must run before an entry that names its
    // bundle is resolved.
    const auto bundle = bundles.find(std::string(argument.AsText()));
    if (bundle == bundles.end())
        throw Fault(Format("There is no bundle {0}", argument.AsText()), argument.AsText());
    return bundle->second.hash;
}

}
