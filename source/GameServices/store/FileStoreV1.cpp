/*
 * Saves the whole dictionary as a single JSON file, reading it once at construction and rewriting
 * all of it in each WriteStore. New contents go to a temporary file first, which then replaces the
 * store file while the previous version becomes the backup that Load can fall back on. Failures
 * are kept in storageFailureFlag, so that recovery can be announced.
 */
#include "GameServices/store/FileStoreV1.h"

#include "Foundation/ByteOrderMark.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/system/DeviceInfo.h"

namespace gs::store {

void FileStoreV1::OnConstructed() {
    if (Sys().DeviceInfo().Platform() == system::Platform::Web)
        throw APIError("FileStore class can only be used in non-web platforms");
    AbstractFileStore::OnConstructed();
    InitStore(Load());
}

Dictionary FileStoreV1::Load() {
    if (const Dictionary values = Read(storeFilename))
        return values;
    const Dictionary backup = Read(backupFilename);
    std::error_code ignored;
    // Puts the good backup in the place of the unreadable store file. Otherwise the next write
    // would make that file the new backup and lose the good one. A failed rename is ignored, as
    // the values are already in memory.
    if (backup)
        rename(backupFilename, storeFilename, ignored);
    return backup ? backup : Dictionary();
}

Dictionary FileStoreV1::Read(const Path &file) const {
    try {
        return Exists(file) ? ReadJson(file).AsDictionary() : nullptr;
    } catch (const Error &) {
        logger.Error("Unable to read FileStore at path {0}", file, std::current_exception());
        return nullptr;
    }
}

void FileStoreV1::WriteStore() {
    try {
        WriteText(tempFilename, data::JSON::Stringify(Values()).insert(0, ByteOrderMark));
        if (Exists(storeFilename)) {
            CheckDiskSpace(storeFilename);
            ReplaceFile(tempFilename, storeFilename, backupFilename);
        } else {
            rename(tempFilename, storeFilename);
        }
    } catch (const std::exception &) {
        // Only the first failure in a row is logged, but each one raises OnStorageFailure. The
        // first success afterwards clears the flag and raises OnStorageAvailable once.
        if (!std::exchange(storageFailureFlag, true))
            logger.Error("Unable to write to store ({0} bytes available)", fileSystem.SpaceAvailable(),
                         std::current_exception());
        return Announce(OnStorageFailure);
    }
    if (std::exchange(storageFailureFlag, false))
        Announce(OnStorageAvailable);
}

void FileStoreV1::Describe(TypeDescription<FileStoreV1> type) {
    type.Constructor<system::SystemServices &, const environment::Environment &, debug::Debug *,
                     const file::FileSystem &>();
}
DESCRIBED_TYPE(FileStoreV1, "gs.store.FileStoreV1")

}
