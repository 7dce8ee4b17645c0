/*
 * Stores downloaded bundles in folders, finds them again and deletes what is old or too much.
 * Names and hashes become paths only through BundleVersion::IsValid, on which the methods for a
 * single version rely. Caching keeps the list of caches: lookups go through it in order, while
 * downloads go to the one that forWriting points to. Errors of the file system are mostly ignored,
 * since a missing version can be downloaded again.
 */
#include "Hostside/Bundles/BundleCache.h"

#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Folders.h"

#include <list>

namespace Hostside {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view bundleFileName = "__data";

bool IsBundleHash(std::string_view text) {
    return text.size() == 32 && std::ranges::all_of(text, [](unsigned char digit) { return std::isxdigit(digit); });
}

// Without separators or a leading dot, a word can't lead out of the cache's folder: ".." fails,
// "ui-2.1" passes. A word that looks like a hash would make a bundle's folder look like a version
// of another bundle.
bool IsBundleWord(const std::string &word) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '.'; };
    return !word.empty() && word.size() <= 128 && word.front() != '.' && std::ranges::all_of(word, isPlain) &&
           !IsBundleHash(word);
}

void RemoveQuietly(const fs::path &path) {
    std::error_code ignored;
    fs::remove_all(path, ignored);
}

// The list is complete before the caller deletes anything, so no iterator walks a folder that is
// changing. A folder that can't be read gives an empty list.
std::vector<fs::path> EntriesOf(const fs::path &folder) {
    std::vector<fs::path> entries;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        entries.push_back(entry->path());
    return entries;
}

// A list, since forWriting, byDefault and the references that AddCache returns must survive
// insertions. The other two members are initialized from inOrder, which therefore has to be
// declared first.
struct AllCaches {
    std::list<BundleCache> inOrder{BundleCache(Folders::Cache() / "AssetBundles")};
    const std::list<BundleCache>::iterator byDefault = inOrder.begin();
    BundleCache *forWriting = &*byDefault;
};
constinit ProcessWide<AllCaches> allCaches;

}

bool BundleVersion::IsValid() const {
    return IsBundleHash(hash) && std::ranges::all_of(Split(name, '/'), IsBundleWord);
}

BundleCache::BundleCache(fs::path path) : folder(std::move(path)) {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
}

bool BundleCache::IsValid() const {
    std::error_code ignored;
    return fs::is_directory(folder, ignored);
}

void BundleCache::SetLimits(TimeSpan expirationDelay, int64_t maximumAvailableStorage) {
    limits = {expirationDelay, maximumAvailableStorage};
    Prune();
}

fs::path BundleCache::FileOf(const fs::path &folder, const BundleVersion &version) {
    // Lower case gives one path to a hash, however it was written: "AB..." and "ab..." are the
    // same version.
    return version.IsValid() ? folder / version.name / ToLower(version.hash) / bundleFileName : fs::path();
}

bool BundleCache::IsVersionCached(const BundleVersion &version) const {
    std::error_code ignored;
    // The empty path of an invalid version is no regular file, so the answer is false.
    return fs::is_regular_file(FileOf(folder, version), ignored);
}

void BundleCache::Store(const BundleVersion &version, ByteView archive) const {
    if (!version.IsValid())
        throw FileError("No valid name and hash of a bundle");
    WriteFile(FileOf(folder, version), archive);
    Prune();
}

void BundleCache::ClearVersion(const BundleVersion &version) const {
    if (version.IsValid())
        RemoveQuietly(FileOf(folder, version).parent_path());
}

void BundleCache::ClearOtherVersions(const BundleVersion &version) const {
    if (!version.IsValid())
        return;
    // Skips folders whose name is no hash: they belong to other bundles, whose names begin with that of this one.
    for (const fs::path &entry : EntriesOf(folder / version.name))
        if (const std::string hash = entry.filename(); IsBundleHash(hash) && !EqualsIgnoringCase(hash, version.hash))
            RemoveQuietly(entry);
}

// The folder itself stays, so the cache remains valid.
void BundleCache::Clear() const { std::ranges::for_each(EntriesOf(folder), RemoveQuietly); }

void BundleCache::Prune() const {
    if (!limits)
        return;
    // A multimap, since several files may have the same time.
    std::multimap<fs::file_time_type, fs::path, std::greater<>> newestFirst;
    std::error_code error;
    // Also finds files with longer names, which were left half written when the program was killed.
    for (fs::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        if (entry->path().filename().string().starts_with(bundleFileName) && entry->is_regular_file(error))
            newestFirst.emplace(entry->last_write_time(error), entry->path());

    const auto expired = fs::file_time_type::clock::now() -
                         std::chrono::seconds(limits->expirationDelay.Ticks() / TimeSpan::TicksPerSecond);
    // Expired files don't count towards the size. The sum only grows, so after the first file that
    // doesn't fit, all older ones go too: with a maximum of 100 and sizes 60, 30, 20 and 5, the
    // sums are 60, 90, 110 and 115, and the last two files are removed. A complete file goes with
    // its hash folder, a half-written one alone.
    int64_t size = 0;
    for (const auto &[stored, file] : newestFirst)
        if (stored < expired || (size += int64_t(fs::file_size(file, error))) > limits->maximumAvailableStorage)
            RemoveQuietly(file.filename() == bundleFileName ? file.parent_path() : file);
}

BundleCache *Caching::GetCacheByPath(const fs::path &folder) {
    auto &caches = allCaches.Get().inOrder;
    // Paths are compared as they are written, so "cache" and "./cache" count as two caches.
    const auto found = std::ranges::find(caches, folder, &BundleCache::Folder);
    return found != caches.end() ? &*found : nullptr;
}

BundleCache &Caching::AddCache(const fs::path &folder, Place place) {
    if (BundleCache *known = GetCacheByPath(folder))
        return *known;
    AllCaches &caches = allCaches.Get();
    // The new cache goes right next to the default one: adding A and then B after it gives
    // default, B, A. For a folder that is known already, the place has no effect.
    return *caches.inOrder.emplace(std::next(caches.byDefault, place == Place::AfterDefault ? 1 : 0), folder);
}

void Caching::RemoveAddedCaches() {
    AllCaches &caches = allCaches.Get();
    // This comes first, as the pointer might refer to a cache that is about to be removed, and the
    // next line keeps only the cache it points to.
    caches.forWriting = &*caches.byDefault;
    caches.inOrder.remove_if([&](const BundleCache &cache) { return &cache != caches.forWriting; });
}

BundleCache &Caching::CurrentCacheForWriting() { return *allCaches.Get().forWriting; }

// Only the address is kept, so the cache must live on, as those in the list do until
// RemoveAddedCaches.
void Caching::SetCurrentCacheForWriting(BundleCache &cache) { allCaches.Get().forWriting = &cache; }

BundleCache *Caching::FindVersion(const BundleVersion &version) {
    for (BundleCache &cache : allCaches.Get().inOrder)
        if (cache.IsVersionCached(version))
            return &cache;
    return nullptr;
}

void Caching::ClearOtherCachedVersions(const BundleVersion &version) {
    for (const BundleCache &cache : allCaches.Get().inOrder)
        cache.ClearOtherVersions(version);
}

void Caching::ClearCache() { std::ranges::for_each(allCaches.Get().inOrder, &BundleCache::Clear); }

}
