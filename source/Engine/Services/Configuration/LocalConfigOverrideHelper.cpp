/*
 * Lets local JSON files override the base configuration. PopulateLocalConfig places files or
 * deltas in a working copy that the whole process shares, SavePersistedConfig writes this copy to
 * the folder for persistent data, and PurgePersistedConfig deletes that file and starts over.
 * GenerateDeltaFromConfig and PopulateArchive read the base configuration anew instead, so earlier
 * overrides don't show up in their results.
 */
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/State/FileStoreV3.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Norvex {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::JSON;

namespace fs = std::filesystem;

namespace {

// Text held in the ConfigFile takes precedence over the file at its path.
Value ReadJson(const LocalConfigOverrideHelper::ConfigFile &file) {
    return Json::Parse(file.text ? *file.text : ReadFile(file.path));
}

Dictionary ReadBaseConfig() {
    return ReadBaseConfiguration(ContentLoader::Current(), LocalConfigOverrideHelper::BASE_CONFIGS_PATH);
}

struct WorkingCopy {
    Dictionary tree = ReadBaseConfig();
};
constinit ProcessWide<WorkingCopy> workingCopy;
// Not part of the WorkingCopy, since this flag is needed at every start, and the WorkingCopy reads the whole base
// configuration.
struct Updates {
    bool areDisabled = false;
};
constinit ProcessWide<Updates> updates;

fs::path PersistedConfig() {
    return FileStoreV3::FolderIn(Folders::PersistentData()) / "gs.configuration.DefaultConfiguration.json";
}

// Sets the value at a dotted path and creates missing dictionaries on the way: "game.timeScale"
// sets timeScale in game. Copies of a Dictionary share their content, so changes made through
// parent reach the caller's tree.
void Place(const Dictionary &tree, const std::string &path, const Value &value) {
    const std::vector<std::string> keys = Split(path, '.');
    Dictionary parent = tree;
    for (size_t i = 0; i + 1 < keys.size(); ++i) {
        const Value *next = parent.Find(keys[i]);
        // Another kind of value in the way isn't replaced. It is met before anything has been
        // created, so the tree is unchanged then.
        if (next && !next->IsDictionary())
            throw InvalidOperationError("There is no place for " + path + ": " + keys[i] + " is no dictionary");
        parent = UntypedDictionaryHelper::GetSubDictionary(parent, keys[i], true);
    }
    parent.Set(keys.back(), value);
}

// Logs the problem, and throws it as an error.
[[noreturn]] void RefuseDelta(const std::string &problem) {
    Console::Error(problem);
    throw FormatError(problem);
}

// Accepts [["game.timeScale", 2]] as well as the same list under the key "deltas". Items other
// than a pair that starts with a text are skipped. Pairs placed before an error stay in the tree.
void PlaceDeltas(const Dictionary &tree, Value content) {
    if (content.IsDictionary()) {
        const Value *deltas = content.AsDictionary().Find("deltas");
        if (!deltas)
            RefuseDelta("Invalid delta content");
        // Copied first, since deltas points into the dictionary that content itself holds.
        content = Value(*deltas);
    }
    if (!content.IsList())
        RefuseDelta("Invalid delta content (B)");
    for (const Value &item : content.AsList()) {
        const List change = item.IsList() ? item.AsList() : List();
        if (change.Count() == 2 && change[0].IsText())
            Place(tree, std::string(change[0].AsText()), change[1]);
    }
}

void AddFilesIn(const fs::path &folder, LocalConfigOverrideHelper::FileFormat format,
                std::vector<LocalConfigOverrideHelper::ConfigFile> &files) {
    std::error_code isMissing;
    std::vector<fs::path> paths;
    // With the error code, a missing folder gives an empty range instead of an exception.
    // Subfolders aren't entered, so the deltas don't end up among the config files.
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, isMissing))
        if (entry.is_regular_file() && entry.path().extension() == ".json")
            paths.push_back(entry.path());
    // The file system lists entries in no particular order.
    std::ranges::sort(paths);
    for (const fs::path &path : paths) {
        const bool hasContent = fs::file_size(path) > 0;
        files.push_back({path.stem().string(), path, hasContent, hasContent, format});
    }
}

}

using LocalConfigFileFormat = LocalConfigOverrideHelper::FileFormat;
DESCRIBED_ENUM(LocalConfigFileFormat, "Norvex.LocalConfigFileFormat", {"Config", LocalConfigFileFormat::Config},
               {"Delta", LocalConfigFileFormat::Delta})

Dictionary LocalConfigOverrideHelper::BaseConfig() { return workingCopy.Get().tree; }

std::vector<LocalConfigOverrideHelper::ConfigFile> LocalConfigOverrideHelper::LoadLocalConfigFiles(bool includeDeltas) {
    std::vector<ConfigFile> files;
    const fs::path folder = Folders::Content() / LOCAL_CONFIGS_PATH;
    AddFilesIn(folder, FileFormat::Config, files);
    if (includeDeltas)
        AddFilesIn(folder / "tavroDeltas", FileFormat::Delta, files);
    return files;
}

// A Config file replaces the whole value at the path that its name gives: game.json sets "game",
// and a.b.json sets b within a. The message of an Error goes to output, if there is one, and the
// caller gets no exception.
void LocalConfigOverrideHelper::PopulateLocalConfig(const ConfigFile &file, std::vector<std::string> *output) {
    try {
        const Value content = ReadJson(file);
        if (file.format == FileFormat::Delta)
            PlaceDeltas(BaseConfig(), content);
        else if (content.IsDictionary() || content.IsList())
            Place(BaseConfig(), file.name, content);
        else
            throw FormatError("Expected an object or a list");
    } catch (const Error &error) {
        if (output)
            output->push_back(error.Message());
    }
}

bool LocalConfigOverrideHelper::DisablesUpdates() { return updates.Get().areDisabled; }

void LocalConfigOverrideHelper::SavePersistedConfig(bool isUpdated) {
    updates.Get().areDisabled = !isUpdated;
    const Dictionary persisted{
        {"version", 0}, {"config", BaseConfig()}, {"oob", 0}, {"labels", List()}, {"!v!", 1},
    };
    WriteFile(PersistedConfig(), JSON::Stringify(persisted));
}

void LocalConfigOverrideHelper::PurgePersistedConfig() {
    fs::remove(PersistedConfig());
    // A fresh WorkingCopy reads the base configuration again; trees that BaseConfig() returned
    // before keep the old content.
    workingCopy.Get() = {};
    updates.Get() = {};
}

std::string LocalConfigOverrideHelper::GenerateDeltaFromConfig(const ConfigFile &file, bool ignoreBase) {
    const Value content = ReadJson(file);
    const Value base = Data::OptPath<Value>(Value(ReadBaseConfig()), Value(), file.name);
    Value before = ignoreBase ? Value(Dictionary()) : base;
    if (ignoreBase && base.IsDictionary() && content.IsDictionary()) {
        // Only the first section that is also in the base configuration is changed value by value. All others are set
        // as a whole.
        for (const auto &[key, value] : content.AsDictionary()) {
            // For a base of {"speeds": {"x": 1}} and a file with {"caps": {"y": 3}, "speeds":
            // {"x": 2}}, caps is passed over and before becomes {"speeds": {}}.
            if (!UntypedDictionaryHelper::GetSubDictionary(base.AsDictionary(), key, false))
                continue;
            before.AsDictionary().Set(key, Dictionary());
            break;
        }
    }
    return JSON::Stringify(Data::GetDelta({{file.name, before}}, {{file.name, content}}));
}

std::string LocalConfigOverrideHelper::ConvertDeltaToConfigJsonFormat(const std::string &deltaString) {
    const Dictionary tree = Data::ApplyDeltaInPlace(Dictionary(), JSON::Parse<List>(deltaString));
    // Only the first top-level entry counts, and its key is dropped: {"game": {"timeScale": 2}}
    // becomes {"timeScale": 2}. An empty tree, or a first entry that is no dictionary, gives null.
    const Value first = tree.IsEmpty() ? Value() : Value((*tree.begin()).value);
    return JSON::Stringify(first.IsDictionary() ? first : Value(), true);
}

void LocalConfigOverrideHelper::PopulateArchive() {
    const fs::path archive = Folders::Content().parent_path() / CONFIGS_ARCHIVE_PATH;
    for (const auto &[key, value] : ReadBaseConfig()) {
        // Empty sections get no file; null and single values do.
        if ((value.IsDictionary() && value.AsDictionary().IsEmpty()) || (value.IsList() && value.AsList().IsEmpty()))
            continue;
        // Checked before the key becomes the name of a folder.
        StoreFiles::CheckKey(key);
        WriteFile(archive / key / "default.json", JSON::StringifyWithOrder(value, true));
    }
}

}
