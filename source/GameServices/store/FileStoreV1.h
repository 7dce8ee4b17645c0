#pragma once

#include "GameServices/store/AbstractFileStore.h"

namespace gs::store {

// The first format: all values in one JSON file, with a backup of the file's previous version.
class FileStoreV1 : public AbstractFileStore {
public:
    static constexpr int64_t FLUSH_DELAY = 100;

    FileStoreV1(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug,
                const file::FileSystem &fileSystem)
        : AbstractFileStore(sys, env, debug, fileSystem, FLUSH_DELAY) {}
    static void Describe(TypeDescription<FileStoreV1> type);
    void OnConstructed() override;

private:
    Dictionary Load();
    // Null if the file is missing or cannot be read.
    Dictionary Read(const Path &file) const;
    void WriteStore() override;
    void RetryAfterFailure() override { Flush(); }

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.store.FileStoreV1");
    const Path storeFilename = WholeStoreFile("json");
    const Path tempFilename = WholeStoreFile("new");
    const Path backupFilename = WholeStoreFile("bck");
};

}
