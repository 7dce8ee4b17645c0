#pragma once

#include "GameServices/cache/CacheManager.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/di/Service.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/SystemServices.h"

#include <map>

namespace gs::cache {

// Keeps each asset as a file until it expires. A new asset that doesn't fit isn't kept; but then the assets that were
// read longest ago are deleted, so that later ones fit. The cache is off until the configuration's "cache" sets
// "enabled" and a "maxUsage".
class LocalCacheManager final : public di::Service, public CacheManager, public persist::Persistable {
public:
    // Seven days.
    static constexpr int64_t DEFAULT_TIMEOUT = 604'800'000;

    LocalCacheManager(configurationv2::ConfigurationV2 &config, persist::Persistence &persistence,
                      system::SystemServices &sys, file::FileSystem &fileSys)
        : config(config), persistence(persistence), sys(sys), fileSys(fileSys) {}
    void OnConstructed() override;

    bool HasAsset(const std::string &key) const override;
    int64_t CurrentUsage() const override { return currentUsage; }
    int32_t Count() const override { return int32_t(meta.Count()); }
    void GetAsset(const std::string &key) override;
    void Cache(const std::string &key, std::shared_ptr<const Bytes> bytes) override;
    void DeleteAsset(const std::string &key) override;

    uint32_t PersistableVersion() const override { return 1; }
    // Deletes expired assets, and those whose writing or deletion the end of the last run has cut short.
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<LocalCacheManager> type);

private:
    class LocalCacheAsset;

    enum class FileEvent { DeleteSuccess, DeleteFailure, ReadSuccess, ReadFailure, WriteSuccess, WriteFailure };
    using FileStep = std::function<void(const file::FileEventArgs &args)>;
    // Two callbacks that wait for a file's next event: one for success, one for failure.
    struct Wait {
        std::string path;
        FileEvent success;
        FileStep onSuccess;
        FileEvent failure;
        FileStep onFailure;
    };

    void BindForFileEvent(file::FileSystem::Event &event, FileEvent kind);
    void OnFileEvent(FileEvent kind, const file::FileEventArgs &args);

    void CheckIfEnabled();
    bool IsFresh(const std::string &key) const;
    void ReadAsset(const std::string &key);
    void OnFound(const std::string &key, const std::shared_ptr<LocalCacheAsset> &asset);
    void OnWritten(const std::string &key, const std::shared_ptr<const Bytes> &bytes, int64_t size);
    void DeleteAssetInternal(const std::string &key);
    void DeleteAll(std::vector<std::string> keys);
    void CalculateUsage();
    void CalculateWaterMarks();
    void ClearSpace();
    std::string FindLeastRecentlyUsedKey() const;
    void Save();

    configurationv2::ConfigurationV2 &config;
    persist::Persistence &persistence;
    system::SystemServices &sys;
    file::FileSystem &fileSys;
    std::shared_ptr<persist::PersistenceHandle> handle;

    bool enabled = false;
    int64_t timeout = DEFAULT_TIMEOUT;
    int64_t maxUsage = 0;
    int64_t currentUsage = 0;
    // If a new asset would bring the usage to highWaterMark, old assets are deleted down to lowWaterMark.
    int64_t highWaterMark = 0;
    int64_t lowWaterMark = 0;

    // Maps each key to its "expireAt", "readAt" and "size".
    Dictionary meta;
    // The assets that have been read or written in this run.
    std::map<std::string, std::shared_ptr<LocalCacheAsset>> assets;
    std::vector<std::string> currentWrites;
    std::vector<std::string> currentDeletes;
    std::vector<Wait> waits;
};

}
