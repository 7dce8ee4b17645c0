#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Time.h"

#include <filesystem>

namespace Hostside {

// One version of a bundle. Both texts come from servers and become parts of paths and addresses.
struct BundleVersion {
    std::string name;
    std::string hash;

    // The hash is 32 hexadecimal digits; the name is plain words between slashes, none of which looks like a hash.
    bool IsValid() const;
};

// Downloaded bundles in one folder, each version as the file NAME/HASH/__data. A version is stored completely or not at
// all, and an invalid one never is.
class BundleCache {
public:
    // Makes the folder.
    explicit BundleCache(std::filesystem::path folder);

    const std::filesystem::path &Folder() const { return folder; }
    // Whether the folder exists.
    bool IsValid() const;
    // Removes versions that were stored longer ago than the delay, and then the oldest ones until the rest fits. This
    // is done now and after every Store.
    void SetLimits(TimeSpan expirationDelay, int64_t maximumAvailableStorage);

    // Empty for a version that is not valid.
    static std::filesystem::path FileOf(const std::filesystem::path &folder, const BundleVersion &version);
    bool IsVersionCached(const BundleVersion &version) const;
    // Throws a FileError if the version is not valid or can't be written.
    void Store(const BundleVersion &version, ByteView archive) const;
    void ClearVersion(const BundleVersion &version) const;
    void ClearOtherVersions(const BundleVersion &version) const;
    void Clear() const;

private:
    struct Limits {
        TimeSpan expirationDelay;
        int64_t maximumAvailableStorage;
    };

    void Prune() const;

    const std::filesystem::path folder;
    std::optional<Limits> limits;
};

// The caches of this program in the order in which they are searched. At first there is only the default one.
class Caching {
public:
    enum class Place { BeforeDefault, AfterDefault };

    // Null if there is no cache for that folder.
    static BundleCache *GetCacheByPath(const std::filesystem::path &folder);
    // The folder's cache, which is added if need be.
    static BundleCache &AddCache(const std::filesystem::path &folder, Place place);
    // Removes all caches but the default one, to which downloads then go. The files of the removed caches stay.
    static void RemoveAddedCaches();
    // The cache that downloads go to.
    static BundleCache &CurrentCacheForWriting();
    static void SetCurrentCacheForWriting(BundleCache &cache);

    // The first cache that holds the version, or null.
    static BundleCache *FindVersion(const BundleVersion &version);
    static void ClearOtherCachedVersions(const BundleVersion &version);
    static void ClearCache();
};

}

using namespace Hostside;
