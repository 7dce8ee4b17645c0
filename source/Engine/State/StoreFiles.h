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
// its version before, KEY.new one that is just being written. Whatever interrupts a write, KEY.json is whole.
// KEY.deleted tells an entry that was deleted from one that got lost, and KEY.damaged-1 and so on keep what could not
// be read, for whoever wants to mend it by hand.
//
// What fails is logged here and noted in the preferences, so that the next start logs it too. Several threads may work
// on different keys.
class StoreFiles {
public:
    using Path = std::filesystem::path;
    using ErrorContext = gs::log::ErrorContext;
    using Logger = gs::log::Logger;
    // Whether an entry holds what it must. Without a check every dictionary does.
    using Check = Delegate<bool(const Dictionary &entry)>;

    // Entries that are missing in the folder are looked for in the older ones.
    StoreFiles(Path folder, std::vector<Path> olderFolders, const gs::file::FileSystem &fileSystem,
               const Logger &logger);

    // A key that could lead out of the folder is an ArgumentError.
    static void CheckKey(std::string_view key);

    bool Has(const std::string &key);
    // None when there is nothing to read. The backup takes the place of an entry that is damaged or lost.
    Dictionary Read(const std::string &key, const Check &isSound = {});

    bool IsWritable() const;
    // Whether the text is in place. If not, the old entry is still there. Only the first failure is logged.
    bool Write(const std::string &key, const std::string &json);
    // Everything has been written: the next failure is a first one again.
    void EndFailure() { isFailing = false; }

    // Whether it is gone. The backup stays.
    bool Delete(const std::string &key);
    bool DeleteBackup(const std::string &key) { return Remove({BackupOf(key)}); }
    bool Clear();

    // Logs what could not be written or read before the last start.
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
    // Whether it is out of the way.
    bool SetAside(const std::string &key, const Path &file) const;

    const Path folder;
    // A file that says that the older folders no longer count.
    const Path cleared = folder / "__cleared";
    const std::vector<Path> olderFolders;
    const gs::file::FileSystem &fileSystem;
    const Logger &logger;
    std::atomic<bool> isFailing = false;
};

}
