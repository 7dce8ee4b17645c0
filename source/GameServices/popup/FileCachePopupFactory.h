#pragma once

#include "GameServices/cache/CacheManager.h"
#include "GameServices/popup/BasePopupFactory.h"

#include <set>

namespace gs::popup {

// For platforms without a downloader: fetches the popups' pictures itself. Once they are stored on disk, only those in
// use stay in memory. Throws a DataError for a file that was never passed to updateFileCache.
class FileCachePopupFactory final : public BasePopupFactory {
public:
    static void Describe(TypeDescription<FileCachePopupFactory> type);

    PopupFactory &init(system::SystemServices &newSystem, cache::CacheManager &newCache, dlc::DLC &dlc,
                       net::Network &network) override;
    // Fetches the files that are new or have failed.
    void updateFileCache(const std::vector<std::string> &files) override;
    // Whether none of the files has failed to load. Files that are still loading count as valid.
    bool filesValid(const std::vector<std::string> &files) override;
    bool filesLoaded(const std::vector<std::string> &files) override;
    // Whether none of the files is still being downloaded.
    bool filesFetched(const std::vector<std::string> &files) const;
    void unloadFile(const std::string &address) override;

protected:
    void OnCreated() override;
    // Throws a DataError if the file is not loaded.
    Object *LoadedFile(const std::string &address) override;
    void LoadFile(const std::string &address) override;

private:
    struct Status {
        static constexpr std::string_view loading = "loading";
        // The file is on the disk, but not in memory.
        static constexpr std::string_view cached = "cached";
        static constexpr std::string_view ok = "ok";
        static constexpr std::string_view error = "error";
    };

    void Fetch(const std::string &address);
    Routine Download(std::string address);
    void StoreLater(const std::string &address, const std::shared_ptr<const Bytes> &bytes);
    void ReadFromCache(const std::string &address);
    void OnFound(const std::string &address, const cache::CacheEventArgs &args);
    void Decode(const std::string &address, const Bytes &bytes);
    std::string StatusOf(const std::string &address) const;
    void SetStatus(const std::string &address, std::string_view status);

    Ref<cache::CacheManager> cache;
    bool created = false;
    // The keys are the files' URLs.
    std::map<std::string, Owned<Texture2D>, std::less<>> fileCache;
    std::set<std::string, std::less<>> fileInUse;
    std::map<std::string, std::string, std::less<>> fileStatus;
};

}
