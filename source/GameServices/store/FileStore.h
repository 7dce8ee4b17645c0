#pragma once

#include "GameServices/log/ErrorContext.h"
#include "GameServices/store/AbstractFileStore.h"

#include <map>

namespace gs::store {

// One file for each value, in the data folder itself: KEY.json is the value, KEY.bak the one before, KEY.new one that
// is being written. Values are read when they are first asked for. After a failed write nothing is written until the
// app next comes to the foreground. At its first start it takes over the file of FileStoreV1. A key that could lead out
// of the folder, or to a file that holds no value, throws an ArgumentError.
class FileStore : public AbstractFileStore {
public:
    static constexpr std::string_view JSON_FILE_EXT = "json";
    static constexpr std::string_view DOT_NET_SERIALIZED_FILE_EXT = "dat";
    static constexpr int64_t FLUSH_DELAY = 1000;

    FileStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug,
              const file::FileSystem &fileSystem)
        : AbstractFileStore(sys, env, debug, fileSystem, FLUSH_DELAY) {}
    static void Describe(TypeDescription<FileStore> type);
    void OnConstructed() override;

    bool HasValue(std::string_view key) override;
    // The callback hears of every attempt to write the value, up to the one that succeeds.
    void SetValue(std::string_view key, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view key, const Callback &callback = {}) override;
    // Deletes every file of the folder that has one of the store's extensions. Other parts of the app keep their files
    // in subfolders.
    void Clear() override;

    void DeactivateStore();
    void ReactivateStore();

protected:
    virtual void WriteToFile(const Path &destination, const Value &contents);
    virtual void ReplaceFile(const Path &tempFile, const Path &storeFile, const Path &backupFile);

private:
    Path FileOf(std::string_view key, std::string_view extension = JSON_FILE_EXT) const;

    // Converts the file of the first format, if there is one, and returns its values.
    Dictionary CheckMigration();
    Dictionary ReadLegacyStore(const Path &file);
    void Migrate(const Dictionary &values);

    Value Read(std::string_view key);
    Value ReadBackup(std::string_view key, const std::exception_ptr &error);
    // Whether the file exists. If it is in an older folder, moves it here.
    bool Find(const Path &file);
    bool Move(const Path &source, const Path &destination);

    void WriteStore() override { WriteKeys(Values(), dirtyKeys); }
    bool WriteKeys(const Dictionary &values, std::vector<std::string> keys);
    bool Write(std::string_view key, const Value &value);
    void PutInPlace(std::string_view key, const Value &value);
    void Settle(const std::string &key, bool isWritten);
    void RetryAfterFailure() override;

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.store.FileStore");
    log::ErrorContext errorContext{logger};
    bool isV2 = false;
    // Whether the store is deactivated: from a failed migration until the next successful write.
    bool sentDeactivate = false;
    // The keys of changed values, in the order in which these changed.
    std::vector<std::string> dirtyKeys;
    std::map<std::string, std::vector<Callback>> dirtyKeysCallbacks;
};

}
