#pragma once

#include "Foundation/Time.h"
#include "Foundation/Value.h"
#include "StandIns/Backend/Archive.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <span>

namespace StandIns {

class Database;

// What designers give the backend: the files of content/backend/, whose README tells what they are.
//
// When the backend loads, its services turn each entry into a record. If that throws, the entry is reported with its
// line and left out, so that a slip can't make the requests of all players fail later.
class Seed {
public:
    struct Bundle {
        std::string archive;
        // The archive's MD5, in hexadecimal digits.
        std::string hash;
    };

    // A mistake in a file. Its line is found by a key or text in it, or by the path to the value.
    class Fault : public FormatError {
    public:
        explicit Fault(std::string problem, std::string_view culprit = {})
            : FormatError(std::move(problem)), culprit(culprit) {}
        Fault(std::string problem, std::vector<std::string> path)
            : FormatError(std::move(problem)), path(std::move(path)) {}
        const std::string culprit;
        // Keys and list indices from the root of the entry.
        const std::vector<std::string> path;
    };

    // A value that is read from an entry.
    struct Part {
        // Such as "rewards/*/type", where a star stands for every key or item, and "bundle|bundleData" for either.
        std::string_view path;
        // The kind of its value, such as "anything", "a text", "a number" (of 32 bits) or "a long number"; or the words
        // that are allowed, separated by ", ".
        std::string_view kind;
        bool isNeeded = false;
    };
    // Tells Check what an entry of this type should look like. A type may have several of these; then all apply.
    struct PartsOfType {
        std::string_view type;
        std::span<const Part> parts;
    };
    // Returns the entry as a dictionary. Throws a Fault if it is none, lacks a needed part, or has one of the wrong
    // kind. `path` is the entry's place, for the Fault.
    static Dictionary Check(const Value &entry, std::span<const Part> parts = {}, std::vector<std::string> path = {});
    static Dictionary Check(const Value &entry, std::span<const PartsOfType> types, const Value &type,
                            std::vector<std::string> path = {});
    // Checks the entry that is being read against a table with all of its keys. Other keys are reported, but the entry
    // still counts.
    Dictionary CheckAll(const Value &entry, std::span<const Part> parts) const;
    void NameOtherKey(std::string_view key, std::span<const std::string_view> known,
                      std::vector<std::string> path) const;
    // Returns the keys that `parts` names directly below the path `part`: for "rewards/*", the path "rewards/*/type"
    // gives "type". An empty `part` stands for the entry itself.
    static std::vector<std::string_view> KeysIn(std::string_view part, std::span<const Part> parts);

    // Reads the whole folder; without one the seed is empty.
    Seed(const std::filesystem::path &folder, DateTime firstStart);
    // Reads a few files once more, without reporting their mistakes.
    explicit Seed(FileSet files) : files(std::move(files)), isTelling(false) {}

    // Whether the folder still has the same files.
    bool IsStillIn(const std::filesystem::path &folder) const;

    // The record that make(tree) gives for NAME.json; nullopt if the file is wrong or missing.
    template <typename Make>
    auto Read(const std::string &name, Make make) {
        std::optional<std::invoke_result_t<Make &, const Value &>> record;
        if (const std::optional<Value> tree = Tree(name))
            Attempt(name, {}, [&] { record.emplace(make(Resolve(*tree))); });
        return record;
    }
    // The records that make(name, tree) gives for the JSON files in a folder, by their names without the ending.
    template <typename Make>
    auto ReadFolder(const std::string &folder, Make make) {
        std::map<std::string, std::invoke_result_t<Make &, const std::string &, const Value &>, std::less<>> records;
        for (const std::string &name : TreesIn(folder))
            if (auto record = Read(folder + "/" + name, [&](const Value &tree) { return make(name, tree); }))
                records.emplace(name, *std::move(record));
        return records;
    }
    // Returns the JSON trees in a folder by file name, without checking their keys.
    std::map<std::string, Dictionary, std::less<>> ReadFolder(const std::string &folder) {
        return ReadFolder(folder, [](auto, const Value &tree) { return Check(tree); });
    }
    // The records that make(key, tree) gives for the members of the dictionary in NAME.json.
    template <typename Make>
    auto ReadMembers(const std::string &name, Make make) {
        std::vector<std::invoke_result_t<Make &, const std::string &, const Value &>> records;
        for (const Member &member : MembersOf(name, ""))
            Attempt(name, member.place, [&] { records.push_back(make(member.place.back(), Resolve(member.tree))); });
        return records;
    }
    // Calls make(item) for each item of the list under `key` in NAME.json, and returns the results.
    template <typename Make>
    auto ReadItems(const std::string &name, std::string_view key, Make make) {
        std::vector<std::invoke_result_t<Make &, const Value &>> records;
        for (const Member &member : MembersOf(name, key))
            Attempt(name, member.place, [&] { records.push_back(make(Resolve(member.tree))); });
        return records;
    }
    // Runs an action that may fail through a mistake in NAME.json that loading could not find. If it does, undoes its
    // changes and returns false. Only the file's first such error is reported.
    bool Try(Database &database, const std::string &name, const std::function<void()> &action);

    // The files in and below a folder, by their paths from that folder.
    FileSet Files(std::string_view folder);
    const std::map<std::string, Bundle> &Bundles() const { return bundles; }
    // Reports the fault on the console, with its line in NAME.json. `place` is the path to the entry with the fault;
    // empty for the whole file.
    void Report(const std::string &name, const Error &fault, std::vector<std::string> place = {}) const;
    // Reports the JSON files that no service has read.
    void ReportUnread() const;

    // Adds a bundle as if it were a folder of bundles/. Returns its hash.
    std::string AddBundle(const std::string &name, const FileSet &content);

    // A copy of the tree with values in place of {"@afterFirstStart": SECONDS} and the other marks.
    Value Resolve(const Value &tree) const;

private:
    struct Member {
        // The path from the root of the file.
        std::vector<std::string> place;
        Value tree;
    };

    // The file's tree, still with marks such as {"@afterFirstStart": SECONDS}. nullopt if the file is missing or, which
    // is reported, if it is no JSON.
    std::optional<Value> Tree(const std::string &name);
    FileSet In(std::string_view folder) const;
    std::vector<std::string> TreesIn(const std::string &folder) const;
    // The items of the list under the key, or without a key the members of the file itself.
    std::vector<Member> MembersOf(const std::string &name, std::string_view key);
    void Attempt(const std::string &name, const std::vector<std::string> &place, const std::function<void()> &action);
    void NameOtherKeys(const Value &value, const std::string &part, std::span<const Part> parts,
                       std::vector<std::string> &path) const;
    Value ResolveMark(std::string_view mark, const Value &argument) const;

    DateTime firstStart;
    FileSet files;
    std::map<std::string, Bundle> bundles;
    bool isTelling = true;
    // The file of the entry that is being read, and its place there.
    std::string readName;
    std::vector<std::string> readPlace;
    // The keys that were suggested for misspelt ones.
    mutable std::string meantKeys;
    // The names of the files that were read, and of those for which Try() has reported an error.
    std::set<std::string, std::less<>> read, reported;
};

}
