#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/log/ErrorContext.h"

#include <atomic>
#include <filesystem>
#include <string>
#include <vector>

namespace Norvex {

// The files of a store: one JSON text for each key, in a folder that holds nothing else. KEY.json is the entry, KEY.bak
// its previous version, and KEY.new a version that is just being written. Whatever interrupts a write, KEY.json is
// complete. KEY.deleted marks an entry that was deleted, not lost. KEY.damaged-1 and so on are unreadable files, kept
// for repair by hand.
//
// Errors are logged, and noted in the preferences, so that the next start logs them again. Several threads may work on
// different keys.
class StoreFiles {
public:
    using Path = std::filesystem::path;
    using ErrorContext = gs::log::ErrorContext;
    using Logger = gs::log::Logger;
    // Returns whether an entry has the data that it needs. Without a check, every dictionary is accepted.
    using Check = Delegate<bool(const Dictionary &entry)>;

    // Entries that are missing in the folder are searched in the older folders.
    StoreFiles(Path folder, std::vector<Path> olderFolders, const gs::file::FileSystem &fileSystem,
               const Logger &logger);

    // Throws an ArgumentError for a key that could lead out of the folder.
    static void CheckKey(std::string_view key);

    bool Has(const std::string &key);
    // Returns null if there is nothing to read. An entry that is damaged or lost is restored from its backup.
    Dictionary Read(const std::string &key, const Check &isSound = {});

    bool IsWritable() const;
    // Returns whether the text was written. If not, the old entry still exists. Only the first of several failures is
    // logged.
    bool Write(const std::string &key, const std::string &json);
    // Called when everything was written, so that the next failure is logged.
    void EndFailure() { isFailing = false; }

    // Returns whether the entry is deleted. The backup stays.
    bool Delete(const std::string &key);
    bool DeleteBackup(const std::string &key) { return Remove({BackupOf(key)}); }
    bool Clear();

    // Logs the failures of earlier runs.
    void ReportEarlierFailures();

private:
    Path EntryOf(const std::string &key) const { return folder / (key + ".json"); }
    Path TemporaryOf(const std::string &key) const { return folder / (key + ".new"); }
    Path BackupOf(const std::string &key) const { return folder / (key + ".bak"); }
    Path DeletionMarkOf(const std::string &key) const { return folder / (key + ".deleted"); }

    void Replace(const std::string &key, ErrorContext &context);
    bool FindAlternativePaths(const std::string &key);
    bool Remove(const std::vector<Path> &paths);
    bool HasBackupOfLostEntry(const std::string &key) const;
    Dictionary Recover(const std::string &key, const Check &isSound, const std::string &problem, ErrorContext &context);
    void RestoreEntry(const std::string &key) const;
    // Renames a damaged file. Returns whether its old name is free now.
    bool SetAside(const std::string &key, const Path &file) const;

    const Path folder;
    // If this file exists, the older folders are ignored.
    const Path cleared = folder / "__cleared";
    const std::vector<Path> olderFolders;
    const gs::file::FileSystem &fileSystem;
    const Logger &logger;
    std::atomic<bool> isFailing = false;
};

}
