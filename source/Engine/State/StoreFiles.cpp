/*
 * Keeps texts in files so that an interrupted write still leaves a readable entry. Write puts the
 * new text into a temporary file, forces it to the device, and then Replace renames it over the
 * entry, with the previous entry kept as the backup. Read first asks Has, which may fetch the file
 * from an older folder, and turns to Recover if the entry can't be used. Marker files carry
 * deletions and clearing across restarts, and FailureNote carries failures to the next start.
 */
#include "Engine/State/StoreFiles.h"

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"

#include <cerrno>
#include <cstdio>
#include <unistd.h>

namespace Norvex {

namespace fs = std::filesystem;

namespace {

// A note in the preferences about a failure, which the next start logs.
struct FailureNote {
    // The word for the log message. The next two members are names of preferences, not the texts
    // that are kept there.
    std::string_view action;
    std::string_view key;
    std::string_view error;
    std::string_view withoutError;

    // There is one note for each action, so a later failure overwrites one that was not reported
    // yet.
    void Leave(std::string_view entry, std::string_view message) const {
        Preferences::Current().SetText(key, entry);
        Preferences::Current().SetText(error, message);
    }
    void Report(const StoreFiles::Logger &logger) const {
        Preferences &preferences = Preferences::Current();
        if (!preferences.Has(key))
            return;
        logger.Error("Failed {0} key: {1}. Error: {2}", action, preferences.GetText(key),
                     preferences.GetText(error, withoutError));
        // Deleted after logging, so that the same failure is not logged again at every start.
        preferences.Delete(key);
        preferences.Delete(error);
    }
};
constexpr FailureNote failedWrite{"write", "FileStoreFailedWrite", "FileStoreFailedWriteError", ""};
constexpr FailureNote failedRead{"read", "FileStoreFailedRead", "FileStoreFailedReadError", "None present"};

// Returns when the text is really on the disk. Otherwise a power failure could lose it after the old file was replaced.
void WriteToDevice(const fs::path &file, std::string_view text) {
    // Opening with "wb" empties a file that an interrupted write left behind.
    const std::unique_ptr<FILE, int (*)(FILE *)> stream(std::fopen(file.c_str(), "wb"), &std::fclose);
    // fflush hands the buffered bytes to the system, and only then can fdatasync wait until the
    // device has them.
    if (!stream || std::fwrite(text.data(), 1, text.size(), stream.get()) < text.size() ||
        std::fflush(stream.get()) != 0 || fdatasync(fileno(stream.get())) != 0)
        throw FileError("Cannot write " + file.string() + ": " + std::generic_category().message(errno));
    // An empty text ends here, too, so Write never turns an empty file into an entry.
    if (fs::file_size(file) == 0)
        throw FileError(Format("No contents were written to temp file '{0}'. Expected bytes to be written: {1}",
                               file.string(), text.size()));
}

// Files that can't be accessed count as missing.
bool Exists(const fs::path &file) {
    std::error_code ignored;
    return fs::exists(file, ignored);
}

bool Holds(const fs::path &file, const std::string &text) {
    std::error_code missing;
    // For a missing file, file_size returns the largest possible number, which no text has as its
    // size. Comparing sizes first also saves reading a file that can't be equal.
    if (fs::file_size(file, missing) != text.size())
        return false;
    try {
        return ReadFile(file) == text;
    } catch (const FileError &) {
        return false;
    }
}

// Data that parses but fails the check throws just like a damaged file, so Read and Recover treat
// both alike.
Dictionary ReadEntry(const fs::path &file, const StoreFiles::Check &isSound) {
    const Dictionary entry = Json::Parse(ReadFile(file)).AsDictionary();
    // Older versions stored null if there was no data, so null is checked like an empty dictionary.
    if (isSound && !isSound(entry ? entry : Dictionary()))
        throw FormatError(file.filename().string() + " lacks what it must hold");
    return entry;
}

}

// The file system and the logger are kept by reference and must outlive this object. The
// initializer of "cleared" reads "folder", so "folder" must stay declared before it.
StoreFiles::StoreFiles(Path folder, std::vector<Path> olderFolders, const gs::file::FileSystem &fileSystem,
                       const Logger &logger)
    : folder(std::move(folder)), olderFolders(std::move(olderFolders)), fileSystem(fileSystem), logger(logger) {}

void StoreFiles::CheckKey(std::string_view key) {
    // The length is given because the third character is a null, at which the string_view would
    // otherwise end. "a/b" and "a..b" are refused, "a.b" is accepted.
    constexpr std::string_view separators("/\\\0", 3);
    if (key.empty() || key.find_first_of(separators) != key.npos || key.find("..") != key.npos)
        throw ArgumentError("Not a key for a file: '" + std::string(key) + "'");
}

// Can change the disk: if neither an entry nor a usable backup is here, the last call moves the
// file in from an older folder.
bool StoreFiles::Has(const std::string &key) {
    return Exists(EntryOf(key)) || HasBackupOfLostEntry(key) || FindAlternativePaths(key);
}

bool StoreFiles::HasBackupOfLostEntry(const std::string &key) const {
    return Exists(BackupOf(key)) && !Exists(DeletionMarkOf(key));
}

Dictionary StoreFiles::Read(const std::string &key, const Check &isSound) {
    if (!Has(key))
        return nullptr;
    ErrorContext context(logger);
    context.Push("readStoreFrom(key={0}, file={1})", key, EntryOf(key).string());
    try {
        // If Has found only a backup, there is no entry to read, and Recover takes over as for a
        // damaged one.
        return ReadEntry(EntryOf(key), isSound);
    } catch (const std::exception &error) {
        return Recover(key, isSound, error.what(), context);
    }
}

Dictionary StoreFiles::Recover(const std::string &key, const Check &isSound, const std::string &problem,
                               ErrorContext &context) {
    const Path entry = EntryOf(key), backup = BackupOf(key);
    // If the damaged file can't be renamed, RestoreEntry is skipped, so that the file isn't
    // overwritten. The data from the backup is returned all the same.
    const bool isPlaceFree = SetAside(key, entry);
    try {
        const Dictionary recovered = ReadEntry(backup, isSound);
        if (isPlaceFree)
            RestoreEntry(key);
        logger.Warn("{0} store recovered with backup file {1}", key, backup.string());
        return recovered;
    } catch (const std::exception &error) {
        const std::string message =
            Format("Unable to read FileStore at path {0}: {1}, {2}", entry.string(), problem, error.what());
        failedRead.Leave(key, message);
        context.Report(message, std::current_exception());
        // With both files out of the way, the next Read doesn't fail on them again.
        SetAside(key, backup);
        return nullptr;
    }
}

// Copies the backup to the entry. The backup stays, for the next time that the entry is damaged. If the copy fails, the
// entry counts as lost, and the next read uses the backup again.
void StoreFiles::RestoreEntry(const std::string &key) const {
    try {
        WriteFile(EntryOf(key), ReadFile(BackupOf(key)));
    } catch (const FileError &error) {
        logger.Warn("{0}", error.Message());
    }
}

bool StoreFiles::SetAside(const std::string &key, const Path &file) const {
    if (!Exists(file))
        return true;
    Path place;
    // The empty place lets the loop run at least once. If damaged-1 and damaged-2 exist, it ends
    // with damaged-3. The search is needed because rename would replace an existing file without
    // an error.
    for (int number = 1; place.empty() || Exists(place); ++number)
        place = folder / Format("{0}.damaged-{1}", key, number);
    std::error_code error;
    fs::rename(file, place, error);
    return !error;
}

bool StoreFiles::IsWritable() const {
    std::error_code error;
    // A folder that doesn't exist yet would otherwise count as not writable, although Write would
    // create it.
    fs::create_directories(folder, error);
    return !error && access(folder.c_str(), W_OK) == 0;
}

bool StoreFiles::Write(const std::string &key, const std::string &json) {
    // Skips unchanged texts: many values are stored again when the player leaves the app, and each write takes a
    // millisecond or more.
    if (Holds(EntryOf(key), json))
        return true;
    ErrorContext context(logger);
    context.Push("writeStore(key={0})", key);
    std::error_code ignored;
    try {
        fs::create_directories(folder);
        WriteToDevice(TemporaryOf(key), json);
        Replace(key, context);
        // The mark may go only when the new entry is in place. Without it, an old backup of the
        // deleted entry would count as a lost entry and come back.
        fs::remove(DeletionMarkOf(key), ignored);
        return true;
    } catch (const std::exception &error) {
        const std::string message = Format("Unable to write to store ({0} MB available). Exception: {1}",
                                           fileSystem.SpaceAvailable() / 1048576, error.what());
        failedWrite.Leave(key, message);
        // exchange returns the former value, so only the first failure gets false and is reported.
        // The note above is left each time.
        if (!isFailing.exchange(true))
            context.Report(message, nullptr);
        fs::remove(TemporaryOf(key), ignored);
        return false;
    }
}

// Replaces the entry with the temporary file, and keeps the old entry as the backup. The entry is never missing in
// between.
void StoreFiles::Replace(const std::string &key, ErrorContext &context) {
    const Path entry = EntryOf(key), temporary = TemporaryOf(key), backup = BackupOf(key);
    const bool isReplacing = fs::exists(entry);
    try {
        if (isReplacing) {
            context.Step("File.Replace from:{0} to:{1} backup:{2}", temporary.string(), entry.string(),
                         backup.string());
            // Neither the hard link nor the copy below can be made while a file has the backup's
            // name. If the app stops here, the backup is gone but the entry is untouched.
            fs::remove(backup);
            std::error_code unsupported;
            // The link gives the old content a second name without copying it. The rename below
            // then moves only the entry's name to the new file: with entry A, backup B and new
            // text C, the result is entry C and backup A.
            fs::create_hard_link(entry, backup, unsupported);
            if (unsupported)
                fs::copy_file(entry, backup);
        } else {
            context.Step("File.Move from:{0} to:{1}", temporary.string(), entry.string());
        }
        // Replaces an existing entry in one step, so a reader finds either the old or the new
        // file. Without an old entry, an existing backup stays as it is.
        fs::rename(temporary, entry);
    } catch (const fs::filesystem_error &error) {
        throw FileError(Format(isReplacing ? "File.Replace error: {0}" : "File.Move error: {0}", error.what()));
    }
}

// The first older folder that has the file decides: if moving it fails, the folders after it are
// not tried.
bool StoreFiles::FindAlternativePaths(const std::string &key) {
    const Path entry = EntryOf(key), temporary = TemporaryOf(key);
    for (const Path &olderFolder : olderFolders) {
        const Path source = olderFolder / entry.filename();
        if (!Exists(source) || Exists(cleared))
            continue;
        try {
            // Copied, not renamed, since the older folder may lie on another disk.
            fs::create_directories(folder);
            // Copied under the temporary name, so that a partial copy never bears the entry's
            // name.
            fs::copy_file(source, temporary, fs::copy_options::overwrite_existing);
            fs::rename(temporary, entry);
            // Comes last, because the older file is the only complete one until the rename is
            // done.
            fs::remove(source);
            return true;
        } catch (const fs::filesystem_error &) {
            logger.Error("error trying to move file from alternative path. src:{0}, dst:{1}", source.string(),
                         entry.string(), std::current_exception());
            return false;
        }
    }
    return false;
}

bool StoreFiles::Delete(const std::string &key) {
    // The mark is written before the entry is removed. In the other order, an interruption would
    // leave a backup without a mark, and Has would take the entry for lost. Without a backup, no
    // mark is needed.
    if (Exists(BackupOf(key)) && !TouchFile(DeletionMarkOf(key))) {
        logger.Error("Cannot write {0}", DeletionMarkOf(key).string());
        return false;
    }
    const Path entry = EntryOf(key);
    std::vector<Path> files{entry, TemporaryOf(key)};
    // Copies in the older folders must go as well, or the next Has would bring the entry back.
    for (const Path &olderFolder : olderFolders)
        files.push_back(olderFolder / entry.filename());
    return Remove(files);
}

bool StoreFiles::Clear() {
    logger.Debug("Clearing Store Files That Are Saved On Disk");
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    // Written before the first file is deleted, so that entries from older folders can't return
    // even if the deletion is interrupted. If this fails, nothing is deleted.
    if (!TouchFile(cleared))
        return false;
    // The paths are collected first, so that the folder doesn't change while it is listed.
    std::vector<Path> files;
    for (const fs::directory_entry &file : fs::directory_iterator(folder, ignored))
        if (file.path() != cleared)
            files.push_back(file.path());
    return Remove(files);
}

// Goes on after a failure, to delete as much as possible. A path that doesn't exist is no error
// for remove_all, so callers may list files that might be missing.
bool StoreFiles::Remove(const std::vector<Path> &paths) {
    bool areGone = true;
    for (const Path &path : paths) {
        std::error_code error;
        fs::remove_all(path, error);
        if (error)
            logger.Error("Cannot delete {0}: {1}", path.string(), error.message());
        areGone &= !error;
    }
    return areGone;
}

void StoreFiles::ReportEarlierFailures() {
    failedWrite.Report(logger);
    failedRead.Report(logger);
}

}
