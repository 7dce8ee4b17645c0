/*
 * Saves each value as a JSON file of its own and loads it into the inherited dictionary when it is
 * first asked for. SetValue only notes the key as dirty; WriteStore later passes the dirty keys
 * through WriteKeys and Write to PutInPlace, which fills a temporary file before it touches the
 * real one. At startup CheckMigration must run before InitStore, as it supplies the initial
 * dictionary. A failed write sets storageFailureFlag, which blocks WriteKeys until
 * RetryAfterFailure lifts it, and a failed migration also deactivates the store until a write
 * succeeds.
 */
#include "GameServices/store/FileStore.h"

#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/file/FileSystem.h"

#include <algorithm>

namespace gs::store {

namespace {

constexpr std::string_view migrationFlagFileName = "migrationStatus";
constexpr std::string_view tempExtension = "new";
constexpr std::string_view backupExtension = "bak";

bool IsFileKey(std::string_view key) {
    // The length is given because the last separator is a NUL character, at which a plain literal
    // would end.
    constexpr std::string_view separators("/\\\0", 3);
    // The flag file shares the folder and the extension of the values, so a value under its name
    // would pass for a finished migration. A dot is allowed: the key "a.b" gives the file
    // "a.b.json".
    return !key.empty() && key.find_first_of(separators) == key.npos && key != migrationFlagFileName &&
           !key.starts_with("gsFileStore");
}

void CheckFileKey(std::string_view key) {
    if (!IsFileKey(key))
        throw ArgumentError("Not a key for a file: '" + std::string(key) + "'");
}

void RemoveIfPossible(const std::filesystem::path &file) {
    // The overload with an error code doesn't throw, so cleanup inside a catch block can't replace
    // the error being handled.
    std::error_code ignored;
    remove(file, ignored);
}

// Keeps one message on the error context for as long as a scope lasts. The destructor takes it off
// on every way out, exceptions included, so pushes and pops stay paired. The context must outlive
// the frame.
class ErrorFrame {
public:
    template <typename... Arguments>
    ErrorFrame(log::ErrorContext &context, std::string_view message, const Arguments &...arguments) : context(context) {
        context.Push(message, arguments...);
    }
    ~ErrorFrame() { context.Pop(); }

private:
    log::ErrorContext &context;
};

}

std::filesystem::path FileStore::FileOf(std::string_view key, std::string_view extension) const {
    return Sys().PersistentDataPath() / Format("{0}.{1}", key, extension);
}

// --- Startup and migration ---

void FileStore::OnConstructed() {
    if (!Sys().CanStoreFiles())
        throw APIError("FileStore class can only be used on mobile platforms or Windows/OSX");
    AbstractFileStore::OnConstructed();
    // Values() is still null while CheckMigration runs, so the migration works on a dictionary of
    // its own.
    InitStore(CheckMigration());
}

Dictionary FileStore::CheckMigration() {
    const Path legacyFlag = FileOf(migrationFlagFileName, DOT_NET_SERIALIZED_FILE_EXT);
    // Either form of the flag counts. The older one is removed only after its replacement has been
    // written, so a failure between the two steps can't cause a second migration.
    isV2 = Exists(legacyFlag) || Exists(FileOf(migrationFlagFileName));
    if (Exists(legacyFlag) && Write(migrationFlagFileName, "v2"))
        RemoveIfPossible(legacyFlag);
    if (isV2)
        return {};

    for (const std::string_view extension : {JSON_FILE_EXT, backupExtension}) {
        // A file that is missing or can't be parsed gives null, and the loop goes on to the next
        // one. The values are returned even if Migrate fails, so this run can still use them from
        // memory.
        if (const Dictionary values = ReadLegacyStore(WholeStoreFile(extension))) {
            Migrate(values);
            return values;
        }
    }
    Migrate({});
    // There was nothing to take over, so the store counts as converted even if the flag could not
    // be written; the next start then simply looks again.
    isV2 = true;
    return {};
}

Dictionary FileStore::ReadLegacyStore(const Path &file) {
    if (!Exists(file))
        return nullptr;
    const ErrorFrame frame(errorContext, "readLegacyStore({0} - {1} bytes)", file.string(),
                           Sys().GetFileInfoLength(file));
    try {
        errorContext.Step("parsing Json");
        return ReadJson(file).AsDictionary();
    } catch (const Error &) {
        errorContext.Report("Unable to read FileStore at path " + file.string(), std::current_exception());
        return nullptr;
    }
}

void FileStore::Migrate(const Dictionary &values) {
    const ErrorFrame frame(errorContext, "Beginning Migration");
    std::vector<std::string> keys = data::Data::GetKeys(values);
    // One unusable key would make every attempt at migration fail if it were kept, so such values
    // are left out with a warning.
    if (std::erase_if(keys, [](const std::string &key) { return !IsFileKey(key); }) > 0)
        logger.Warn("Values whose keys can name no file are not taken over");
    if (!WriteKeys(values, keys)) {
        errorContext.Report("Failed Migration! Halted transition and kept at store V1.  Failed to write new store "
                            "files, most likely due to out of space on device.",
                            nullptr);
        return DeactivateStore();
    }
    errorContext.Step("Migration Step: Write new files for storev2, completed");
    errorContext.Step("Migration Step: Create completed migration file");
    // The flag comes last, as it vouches for all the files before it. Without it the next start
    // repeats the whole migration from the old file, which is still there.
    if (!Write(migrationFlagFileName, "v2"))
        return errorContext.Report("Failed Migration! Halted transition and kept at store V1.  Couldnt write completed "
                                   "migration file.  most likely due to out of space",
                                   nullptr);
    errorContext.Step("Migration Step: created migration flag file Completed.");
    isV2 = true;
}

// --- Values ---

bool FileStore::HasValue(std::string_view key) {
    CheckFileKey(key);
    if (Values().Has(key))
        return true;
    // Loads the value into the dictionary, from which AbstractStore::GetValue then takes it.
    // Absence isn't remembered: a key without a file is looked up on disk at each call. A file
    // that holds a JSON null counts as no value.
    const Value value = Read(key);
    if (!value.IsNull())
        Values().Set(key, value);
    return !value.IsNull();
}

void FileStore::SetValue(std::string_view key, Value value, const Callback &callback) {
    CheckFileKey(key);
    // A key is listed once, at the place of its first change, while its callbacks add up. After
    // setting "a", "b" and "a" again, one write saves the latest "a" and answers both of its
    // callbacks, then "b" follows.
    if (std::ranges::find(dirtyKeys, key) == dirtyKeys.end())
        dirtyKeys.emplace_back(key);
    if (callback)
        dirtyKeysCallbacks[std::string(key)].push_back(callback);
    AbstractStore::SetValue(key, std::move(value));
}

void FileStore::DelValue(std::string_view key, const Callback &) {
    CheckFileKey(key);
    // The backup must go too: if the key were set again and its new file became unreadable,
    // ReadBackup would bring the deleted value back.
    for (const std::string_view extension : {backupExtension, tempExtension, JSON_FILE_EXT})
        RemoveIfPossible(FileOf(key, extension));
    std::erase(dirtyKeys, key);
    // Callbacks that still wait for a write of this key are dropped without being called.
    dirtyKeysCallbacks.erase(std::string(key));
    AbstractStore::DelValue(key);
}

void FileStore::Clear() {
    // The dots belong here, since extension() returns them. The migration flag ends in ".json" and
    // is deleted as well, so the next start goes through the migration again.
    constexpr std::string_view extensions[] = {".json", ".new", ".bak", ".bck", ".dat"};
    logger.Debug("Clearing Store Files That Are Saved On Disk");
    if (Sys().PersistentDataPath().empty())
        logger.Error("Sys.PersistentDataPath is empty or null");
    std::error_code ignored;
    // With the error code, a folder that can't be opened gives an empty range instead of an
    // exception.
    for (const auto &file : std::filesystem::directory_iterator(Sys().PersistentDataPath(), ignored)) {
        if (file.is_regular_file(ignored) && std::ranges::count(extensions, file.path().extension().string()) > 0)
            RemoveIfPossible(file.path());
    }
    dirtyKeys.clear();
    AbstractStore::Clear();
}

// --- Reading ---

Value FileStore::Read(std::string_view key) {
    const Path legacyFile = FileOf(key, DOT_NET_SERIALIZED_FILE_EXT), file = FileOf(key);
    // Find may first bring the file over from an older folder. A value that exists only in the
    // ".dat" format is logged and then treated as missing.
    if (!Find(file)) {
        if (Find(legacyFile))
            logger.Error("Unable to read FileStore at path {0} : its format is not supported", legacyFile);
        return {};
    }
    const ErrorFrame frame(errorContext, "readStoreFrom(key={0}, file={1} - {2} bytes)", key, file.string(),
                           Sys().GetFileInfoLength(file));
    try {
        return ReadJson(file);
    } catch (const Error &) {
        return ReadBackup(key, std::current_exception());
    }
}

// Moves the backup over the unreadable file and reads that, so the key falls back to its previous
// value. Without a backup the first error is reported and the result is null. After a recovery
// there is no backup until the next write makes one.
Value FileStore::ReadBackup(std::string_view key, const std::exception_ptr &error) {
    const Path file = FileOf(key), backup = FileOf(key, backupExtension);
    const auto report = [&](std::string_view message, const std::exception_ptr &cause) {
        errorContext.Report(Format(message, file.string(), log::ErrorContext::FormatError(cause)), cause);
    };
    if (!Move(backup, file)) {
        report("Unable to read FileStore at path {0} : {1}", error);
        return {};
    }
    errorContext.Step("{0} store recovered with backup file {1}", key, backup.string());
    report("Unable to read FileStore at path {0}, attempting to read backup : {1}", error);
    try {
        return ReadJson(file);
    } catch (const Error &) {
        report("Unable to read FileStore via backup at path {0} : {1}", std::current_exception());
        return {};
    }
}

bool FileStore::Find(const Path &file) {
    if (Exists(file))
        return true;
    // The first folder that has the file decides. If the move from there fails, the search stops,
    // so a copy from a later folder can't take its place.
    for (const Path &folder : Sys().AlternativePersistentDataPaths()) {
        const Path source = folder / file.filename();
        if (!Exists(source))
            continue;
        if (Move(source, file))
            return true;
        logger.Error("error trying to move file from alternative path. src:{0}, dst:{1}", source, file);
        break;
    }
    return false;
}

bool FileStore::Move(const Path &source, const Path &destination) {
    // A missing source is an expected case, for instance a value that never had a backup, so it is
    // noted as a step and not reported as an error.
    if (!Exists(source)) {
        errorContext.Step("File.Move src file:{0} doesn't exists", source.string());
        return false;
    }
    errorContext.Step("File.Move from:{0} to:{1}", source.string(), destination.string());
    try {
        std::error_code error;
        rename(source, destination, error);
        // Copies the file if it can't be renamed, since the destination may be on another device.
        if (error) {
            // The source is removed only after the copy is complete; an exception in WriteFile
            // leaves it where it was.
            WriteFile(destination, ReadFile(source));
            remove(source);
        }
        return true;
    } catch (const std::exception &) {
        errorContext.Report("File.Move error:", std::current_exception());
        return false;
    }
}

// --- Writing ---

bool FileStore::WriteKeys(const Dictionary &values, std::vector<std::string> keys) {
    if (storageFailureFlag) {
        logger.Warn("Attempting to save when our store is in failure (no write) mode, player should have been warned");
        return false;
    }
    // Stops at the first failure: with "a", "b" and "c", if "b" fails, "a" is settled, "b" stays
    // dirty and "c" isn't tried. The keys are passed by value because Settle erases from dirtyKeys
    // during this loop.
    return std::ranges::all_of(keys, [&](const std::string &key) {
        // Skips a value that a callback has deleted.
        if (!values.Has(key))
            return true;
        const bool isWritten = Write(key, Value(values[key]));
        // A migration passes the old file's values instead. Settling those would forget a newer
        // change to the same key that has yet to be written.
        if (values == Values())
            Settle(key, isWritten);
        return isWritten;
    });
}

// Forgets a written key before it calls the callbacks, since they may set the value again.
void FileStore::Settle(const std::string &key, bool isWritten) {
    // Works on a copy because a callback may set or delete this key and so change the list in the
    // map. After a failure the originals stay there for the next attempt.
    const std::vector<Callback> callbacks = dirtyKeysCallbacks[key];
    if (isWritten) {
        std::erase(dirtyKeys, key);
        dirtyKeysCallbacks.erase(key);
    }
    for (const Callback &callback : callbacks) {
        // An exception from one callback must not keep the others from being told, nor stop the
        // remaining writes.
        try {
            callback(isWritten);
        } catch (...) {
            logger.Error("ERRE", std::current_exception());
        }
    }
}

bool FileStore::Write(std::string_view key, const Value &value) {
    const ErrorFrame frame(errorContext, "writeStore(key={0})", key);
    try {
        PutInPlace(key, value);
    } catch (const std::exception &) {
        // PutInPlace can fail with a partial temporary file on disk, which would go on taking up
        // space.
        RemoveIfPossible(FileOf(key, tempExtension));
        if (!sentDeactivate) {
            storageFailureFlag = true;
            errorContext.Report(Format("Unable to write to store ({0} bytes available)", fileSystem.SpaceAvailable()),
                                std::current_exception());
        }
        Announce(OnStorageFailure);
        return false;
    }
    // Any successful write proves that the storage works again, which ends a deactivation.
    if (sentDeactivate)
        ReactivateStore();
    return true;
}

// If anything fails, the key's file stays as it was.
void FileStore::PutInPlace(std::string_view key, const Value &value) {
    const Path file = FileOf(key), temp = FileOf(key, tempExtension);
    WriteToFile(temp, value);
    // Even an empty dictionary or a null takes some characters in JSON, so a file of zero bytes
    // means that the contents were lost. This is checked before the good file is replaced.
    if (file_size(temp) == 0)
        throw FileError(Format("No contents were written to temp file '{0}'. Expected bytes to be written: {1}",
                               temp.string(), data::JSON::Stringify(value).size()));
    // An existing file becomes the backup. A first write has no previous version, so the temporary
    // file is simply moved.
    if (Exists(file)) {
        errorContext.Step("checkDiskSpace");
        CheckDiskSpace(file);
        ReplaceFile(temp, file, FileOf(key, backupExtension));
    } else if (!Move(temp, file)) {
        throw FileError("Cannot write " + file.string());
    }
}

void FileStore::WriteToFile(const Path &destination, const Value &contents) {
    WriteText(destination, data::JSON::Stringify(contents));
}

void FileStore::ReplaceFile(const Path &tempFile, const Path &storeFile, const Path &backupFile) {
    errorContext.Step("File.Replace from:{0} to:{1} backup:{2}", tempFile.string(), storeFile.string(),
                      backupFile.string());
    Foundation::ReplaceFile(tempFile, storeFile, backupFile);
}

// --- Failure ---

void FileStore::RetryAfterFailure() {
    // WriteKeys refuses to write while the flag is set, so it must be lifted before the migration
    // as well as before the flush.
    storageFailureFlag = false;
    if (!isV2)
        CheckMigration();
    // Flushes only once the migration is complete: without its flag, the next start would write
    // the old file's values over newer ones. The result of CheckMigration is ignored because the
    // values in memory may already be newer.
    if (isV2)
        Flush();
}

void FileStore::DeactivateStore() {
    // Both flags are set before the event, so its handlers see the final state.
    storageFailureFlag = sentDeactivate = true;
    logger.Error("Store was deactivated");
    Announce(OnStorageDeactivated);
}

void FileStore::ReactivateStore() {
    logger.Error("Store was reactivated");
    storageFailureFlag = sentDeactivate = false;
    Announce(OnStorageReactivated);
}

void FileStore::Describe(TypeDescription<FileStore> type) {
    type.Constructor<system::SystemServices &, const environment::Environment &, debug::Debug *,
                     const file::FileSystem &>();
}
DESCRIBED_TYPE(FileStore, "gs.store.FileStore")

}
