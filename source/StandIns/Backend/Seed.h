#pragma once

#include "Foundation/Time.h"
#include "Foundation/Value.h"
#include "StandIns/Backend/Archive.h"

#include <filesystem>

namespace StandIns {

// What designers give the backend: the files of content/backend/, whose README tells what they are.
class Seed {
public:
    struct Bundle {
        std::string archive;
        // The archive's MD5, in hexadecimal digits.
        std::string hash;
    };

    // Something that a file says wrongly, with what shows the line: a key or text in it, or the way to the value.
    class Fault : public FormatError {
    public:
        explicit Fault(std::string problem, std::string_view culprit = {})
            : FormatError(std::move(problem)), culprit(culprit) {}
        Fault(std::string problem, std::vector<std::string> path)
            : FormatError(std::move(problem)), path(std::move(path)) {}
        const std::string culprit;
        // Keys and list indices from the root of the file's tree.
        const std::vector<std::string> path;
    };

    // Reads all of it; without a folder the seed is empty.
    Seed(const std::filesystem::path &folder, DateTime firstStart);

    // Whether the folder still has the same files.
    bool IsStillIn(const std::filesystem::path &folder) const;

    // The tree of NAME.json, or null. A file that is wrong is reported, and counts as missing.
    Value Tree(std::string_view name) const;
    // The trees of the JSON files in a folder, by their names without the ending.
    Dictionary Trees(std::string_view folder) const;
    // The files in and below a folder, named from there.
    FileSet Files(std::string_view folder) const;

    const std::map<std::string, Bundle> &Bundles() const { return bundles; }
    // On the console, with the line of NAME.json.
    void Report(std::string_view name, const Error &fault) const;

    // As if it were a folder of bundles/. Answers its hash.
    std::string AddBundle(const std::string &name, const FileSet &content);

    // A copy of the tree with values in place of {"@afterFirstStart": SECONDS} and the other marks.
    Value Resolve(const Value &tree) const;

private:
    Value ResolveMark(std::string_view mark, const Value &argument) const;

    const DateTime firstStart;
    FileSet files;
    std::map<std::string, Bundle> bundles;
};

}
