#include "StandIns/Backend/Seed.h"

#include "CommonSdk/Data/DataError.h"
#include "Foundation/Conversion.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/Console.h"

#include <set>

namespace StandIns {

static constexpr std::string_view treeEnding = ".json";

static FileSet ReadFolder(const std::filesystem::path &folder) {
    FileSet files;
    if (folder.empty())
        return files;
    const auto links = std::filesystem::directory_options::follow_directory_symlink;
    for (const std::filesystem::directory_entry &entry : std::filesystem::recursive_directory_iterator(folder, links)) {
        if (!entry.is_regular_file())
            continue;
        const std::optional<std::string> known = FileMemory::Read(entry.path());
        // The other one tells why it can't be read.
        files[entry.path().lexically_relative(folder).generic_string()] = known ? *known : ReadFile(entry.path());
    }
    return files;
}

Seed::Seed(const std::filesystem::path &folder, DateTime firstStart)
    : firstStart(firstStart), files(ReadFolder(folder)) {
    std::set<std::string> bundleNames;
    for (const auto &[name, content] : Files("bundles")) {
        if (const size_t slash = name.find('/'); slash != name.npos)
            bundleNames.insert(name.substr(0, slash));
    }
    for (const std::string &name : bundleNames)
        AddBundle(name, Files("bundles/" + name));
}

bool Seed::IsStillIn(const std::filesystem::path &folder) const { return ReadFolder(folder) == files; }

Value Seed::Tree(std::string_view name) const {
    const auto file = files.find(std::string(name).append(treeEnding));
    if (file == files.end())
        return {};
    try {
        return Resolve(Json::Parse(file->second));
    } catch (const Error &fault) {
        Report(name, fault);
        return {};
    }
}

void Seed::Report(std::string_view name, const Error &fault) const {
    const std::string file = std::string(name).append(treeEnding), &text = files.at(file);
    std::string problem = fault.Message(), culprit;
    int line = 1;
    if (const auto *json = dynamic_cast<const JsonError *>(&fault)) {
        line = json->Line();
        problem = json->Problem();
    } else if (const auto *own = dynamic_cast<const Fault *>(&fault)) {
        culprit = own->culprit;
        if (!own->path.empty())
            line = Json::LineOf(text, own->path);
    } else if (const auto *data = dynamic_cast<const Kelvane::CommonSdk::DataError *>(&fault); data && data->Path()) {
        culprit = data->Path()->substr(data->Path()->rfind('.') + 1) + '"';
        // It goes on with all that stands around the culprit.
        problem = data->OriginalMessage().substr(0, data->OriginalMessage().find(" Data="));
    }
    if (const size_t place = text.find('"' + culprit); !culprit.empty() && place != text.npos)
        line += int(std::count(&text[0], &text[place], '\n'));
    Console::ContentError(Format("backend/{0}:{1}: {2}", file, line, problem));
}

Dictionary Seed::Trees(std::string_view folder) const {
    const Dictionary trees;
    for (const auto &[file, content] : Files(folder)) {
        if (!file.ends_with(treeEnding) || file.find('/') != file.npos)
            continue;
        const std::string name = file.substr(0, file.size() - treeEnding.size());
        if (const Value tree = Tree(std::string(folder) + "/" + name); !tree.IsNull())
            trees.Set(name, tree);
    }
    return trees;
}

FileSet Seed::Files(std::string_view folder) const {
    const std::string prefix = std::string(folder) + "/";
    FileSet found;
    for (auto file = files.lower_bound(prefix); file != files.end() && file->first.starts_with(prefix); ++file)
        found[file->first.substr(prefix.size())] = file->second;
    return found;
}

std::string Seed::AddBundle(const std::string &name, const FileSet &content) {
    // Packing takes long, and each start has the same ones.
    static thread_local std::map<FileSet, std::string> archives;
    std::string &archive = archives[content];
    if (archive.empty())
        archive = MakeArchive(content);
    return (bundles[name] = {archive, ToHex(Md5(archive))}).hash;
}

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
        const Dictionary series = argument.AsDictionary();
        const List times;
        for (int32_t i = 0; i < Convert<int32_t>(series["count"]); ++i)
            times.Add(timeAt(Convert<double>(series["from"]) + i * Convert<double>(series["every"])));
        return times;
    }
    if (mark != "@bundle")
        throw Fault(Format("There is no mark {0}", mark), mark);
    const auto bundle = bundles.find(std::string(argument.AsText()));
    if (bundle == bundles.end())
        throw Fault(Format("There is no bundle {0}", argument.AsText()), argument.AsText());
    return bundle->second.hash;
}

}
