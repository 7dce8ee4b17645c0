#pragma once

#include "Foundation/Value.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/log/ErrorContext.h"

#include <filesystem>
#include <string>
#include <vector>

namespace Norvex {

// The files of a store: one JSON text for each key, in a folder that holds nothing else. KEY.json is the entry, KEY.bak
// its version before, KEY.new one that is just being written. Whatever interrupts a write, KEY.json is whole.
//
// What fails is logged here and noted in the preferences, so that the next start logs it too. Several threads may work
// on different keys.
class StoreFiles {
public:
    using Path = std::filesystem::path;
    using ErrorContext = gs::log::ErrorContext;
    using Logger = gs::log::Logger;

    // Entries that are missing in the folder are looked for in the older ones.
    StoreFiles(Path folder, std::vector<Path> olderFolders, const gs::file::FileSystem &fileSystem,
               const Logger &logger);

    // A key that could lead out of the folder is an ArgumentError.
    static void CheckKey(std::string_view key);

    bool Has(const std::string &key);
    // None when there is nothing to read. An entry that cannot be read is replaced by its backup; when that is broken
    // too, the entry is deleted.
    Dictionary Read(const std::string &key);
    // Whether the text is in place. If not, the old entry is still there.
    bool Write(const std::string &key, const std::string &json);
    // Whether it is gone. The backup stays.
    bool Delete(const std::string &key);
    bool Clear();

    // Logs what could not be written or read before the last start.
    void ReportEarlierFailures();

private:
    Path EntryOf(const std::string &key) const { return folder / (key + ".json"); }
    Path TemporaryOf(const std::string &key) const { return folder / (key + ".new"); }
    Path BackupOf(const std::string &key) const { return folder / (key + ".bak"); }

    void Replace(const std::string &key, ErrorContext &context);
    bool FindAlternativePaths(const std::string &key);
    bool Remove(const std::vector<Path> &paths);
    bool Recover(const std::string &key, ErrorContext &context);

    const Path folder;
    // A file that says that the older folders no longer count.
    const Path cleared = folder / "__cleared";
    const std::vector<Path> olderFolders;
    const gs::file::FileSystem &fileSystem;
    const Logger &logger;
};

}
