/*
 * Checks when the memory and file caches drop entries, by number, size, age and use, and what
 * happens when the disk fails them. Time moves through the stepped clock: Wait advances it and
 * then steps the executor that runs the pruning job. Deletions in memory are read from batches of
 * keys, those on disk mostly from the files themselves.
 */
#include "CommonSdk/Caches/CacheSerializers.h"
#include "CommonSdk/Caches/FileSystemCache.h"
#include "CommonSdk/Caches/MemoryCache.h"
#include "CommonSdk/LoggedLines.h"
#include "CommonSdk/SteppedExecutor.h"
#include "CommonSdk/Utils/StringUtils.h"
#include "Foundation/Text.h"

#include <gmock/gmock.h>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class CacheTest : public testing::Test {
protected:
    using TextCache = MemoryCache<std::string, std::string>;
    using NumberFiles = FileSystemCache<std::string, int32_t>;

    // The clock starts at the machine's time, since that is the time of new files.
    CacheTest() { stepped.StepAt(Clock::Machine().UnixMilliseconds()); }

    void Wait(TimeSpan time) {
        stepped.clock.Advance(time);
        stepped.Step();
    }
    void Watch(TextCache &cache) {
        // One batch becomes one string, so "bc" means that b and c went together.
        cache.OnKeysDeleted.Add([this](const std::vector<std::string> &keys) { deleted.push_back(Join("", keys)); });
    }
    NumberFiles Open(const std::filesystem::path &where) {
        return {where, StringSerializer::Instance(), JsonSerializer<int32_t>::Instance(), stepped.executor};
    }
    std::filesystem::path FileOf(std::string_view key) const {
        // Repeats the layout of the cache: a hash that begins with 0c lies in the folder 0c.
        const std::string hash = StringUtils::ToMd5(key);
        return root / hash.substr(0, 2) / hash;
    }

    SteppedExecutor stepped;
    LoggedLines logged;
    std::vector<std::string> deleted;
    // The version file stands beside the cache folder, so the random parent keeps it apart for
    // each test.
    const std::filesystem::path root = testing::TempDir() + ToText(Uuid::Random()) + "/cache";
};

}

TEST_F(CacheTest, MemoryDropsTheOldestWritesAtEverySoManyOperations) {
    TextCache cache;
    Watch(cache);
    cache.SetMaxSize(2);
    cache.SetPruneEvery(5);
    for (const char *key : {"a", "b", "c", "a"})
        cache.Put(key, key);
    EXPECT_EQ(cache.Get("b"), "b");
    // The fifth write prunes. The second write of a made it newer than b and c, and reading b did
    // not renew b, so b and c go together.
    cache.Put("d", "d");
    EXPECT_THAT(cache.Values(), ElementsAre("a", "d"));
    cache.Invalidate("b");
    cache.Invalidate("d");
    cache.InvalidateAll();
    EXPECT_THAT(deleted, ElementsAre("bc", "d", "a"));
}

TEST_F(CacheTest, MemoryCountsTheBytesOfWhatItHoldsAndIsGiven) {
    TextCache cache;
    Watch(cache);
    cache.ValueSizer = [](const std::string &value) { return int64_t(value.size()); };
    cache.ValueProvider = [](const std::string &key) { return key + key; };
    cache.SetMaxBytes(6);
    cache.SetPruneEvery(1);
    cache.Put("a", "123");
    cache.Put("a", "1234");
    EXPECT_FALSE(cache.TryGetValue("b"));
    EXPECT_EQ(cache.Get("b"), "bb");
    EXPECT_EQ(cache.Count(), 2);
    // The sum is now 4 + 2 + 7 = 13. Dropping a and b leaves 7, still above 6, so the new entry
    // goes too, all in one batch.
    cache.Put("c", "1234567");
    EXPECT_THAT(deleted, ElementsAre("abc"));
}

TEST_F(CacheTest, TheJobGoesOnAfterAFailureAndEndsWithDispose) {
    TextCache cache(stepped.executor);
    Watch(cache);
    cache.OnKeysDeleted.Add([](const auto &) { throw Error("careless handler"); });
    cache.SetMaxAge(TimeSpan::FromSeconds(10));
    cache.SetPruneFrequency(TimeSpan::FromSeconds(4));
    cache.Put("a", "");
    // At exactly 10 seconds a is not too old yet, but at 15 it is. b, written at 15, goes at 26,
    // although the handler threw when a went.
    Wait(TimeSpan::FromSeconds(10));
    EXPECT_TRUE(cache.ContainsKey("a"));
    Wait(TimeSpan::FromSeconds(5));
    cache.Put("b", "");
    Wait(TimeSpan::FromSeconds(11));
    cache.Put("c", "");
    cache.Dispose();
    Wait(TimeSpan::FromHours(1));
    EXPECT_THAT(deleted, ElementsAre("a", "b"));
}

TEST_F(CacheTest, FilesOutliveTheCacheButNotAnotherLayout) {
    Open(root).Put("a", 1);
    EXPECT_EQ(ReadFile(FileOf("a")), "1");
    // Neither a foreign file nor the files of an inner cache may be counted.
    WriteFile(root / ".companion", "");
    Open(root / "inner").Put("b", 2);
    EXPECT_EQ(Open(root).Count(), 1);
    EXPECT_EQ(Open(root).Get("a"), 1);

    // Another version makes the next cache start empty and write its own version.
    WriteFile(root.parent_path() / ".cache.version", "0");
    EXPECT_FALSE(Open(root).ContainsKey("a"));
    EXPECT_EQ(ReadFile(root.parent_path() / ".cache.version"), "1");
}

TEST_F(CacheTest, FilesArePrunedByUseSizeAndAge) {
    NumberFiles cache = Open(root);
    const auto left = [&] {
        Wait(TimeSpan::FromMinutes(6));
        std::string keys;
        for (const char *key : {"a", "b", "c", "d"})
            keys += std::filesystem::exists(FileOf(key)) ? key : "";
        return keys;
    };
    cache.SetUseLastAccessTime(true);
    for (const char *key : {"a", "b", "c", "d"})
        cache.Put(key, 100);
    // Makes a the latest used, so b is the first to go.
    cache.Get("a");
    cache.SetMaxSize(3);
    EXPECT_EQ(left(), "acd");
    // Each file holds "100", three bytes, so there is room for two.
    cache.SetMaxStorageBytes(6);
    EXPECT_EQ(left(), "ad");
    cache.Get("d");
    // After the next wait, d was last used 6 minutes ago and a 18, so only a is over the limit.
    cache.SetMaxAge(TimeSpan::FromMinutes(10));
    EXPECT_EQ(left(), "d");
    // Without a Step nothing is pruned: d, now unused for 11 minutes, is still there until Get
    // finds it too old.
    stepped.clock.Advance(TimeSpan::FromMinutes(5));
    EXPECT_TRUE(cache.ContainsKey("d"));
    EXPECT_EQ(cache.Get("d"), 0);
    EXPECT_EQ(cache.Count(), 0);
}

TEST_F(CacheTest, WhatTheDiskSpoilsOrRefusesIsAMiss) {
    NumberFiles cache = Open(root);
    cache.Put("a", 1);
    WriteFile(FileOf("a"), "{");
    EXPECT_EQ(cache.Get("a"), 0);
    EXPECT_FALSE(std::filesystem::exists(FileOf("a")));

    // A folder in the place of the file makes the write fail.
    std::filesystem::create_directories(FileOf("b"));
    cache.Put("b", 2);
    EXPECT_FALSE(cache.ContainsKey("b"));

    // The version file is no folder, so nothing can be created below it.
    NumberFiles disabled = Open(root.parent_path() / ".cache.version" / "below");
    disabled.Put("c", 3);
    EXPECT_EQ(disabled.Get("c"), 0);
    EXPECT_THAT(logged.Take(),
                ElementsAre(HasSubstr("reading a cache entry for key 'a'"),
                            HasSubstr("writing a cache entry for key 'b'"), HasSubstr("caching will be disabled")));
}

}
