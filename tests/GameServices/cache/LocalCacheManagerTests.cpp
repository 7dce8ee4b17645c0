/*
 * Runs the local asset cache on real files and checks expiry, eviction, disabling and recovery
 * from unfinished writes. The cache reports through events, so Outcome turns a call and its pair
 * of events into one text that a test can compare. It also leaves the reported asset in a field,
 * which later lines of a test use to read the lifetime or delete the asset.
 */
#include "GameServices/cache/CacheManager.h"

#include "Foundation/Files.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/configuration/Configuration.h"

#include <thread>

namespace gs::cache {
namespace {

struct LocalCache : GSClientTest {
    LocalCache() {
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        descriptor.Set("config0", Tree("{__gs:{cache:{enabled:true,maxUsage:1000,timeout:60000}}}"));
    }

    CacheManager &Manager() { return Service<CacheManager>(); }
    // Makes the call, and returns what the first of the two events reports: an error, or the size of the asset. Waits
    // in real time, as files are read in real time.
    std::string Outcome(CacheManager::Event &success, CacheManager::Event &failure, const std::function<void()> &call) {
        const Target listener;
        std::optional<CacheEventArgs> heard;
        // Files may be handled on other threads, but the events have to arrive on the thread that
        // made the call. The handler writes to locals of Outcome, so it must not run after Outcome
        // returns.
        const auto hear = [&, main = std::this_thread::get_id()](const CacheEventArgs &args) {
            EXPECT_EQ(std::this_thread::get_id(), main);
            heard = args;
        };
        success.Add({&listener, hear});
        failure.Add({&listener, hear});
        call();
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        // The steps are tiny so that the client's clock hardly moves during the real wait, and
        // assets don't expire meanwhile.
        while (!heard && std::chrono::steady_clock::now() < limit)
            Step(1, TimeSpan::FromTicks(100));
        // Throws if neither event came within the 60 seconds.
        asset = heard.value().Asset;
        return heard->Error ? MessageOf(heard->Error) : asset ? ToText(asset->Data().size()) : "missing";
    }
    std::string Cache(const std::string &key, size_t size) {
        return Outcome(Manager().AssetCacheSuccess, Manager().AssetCacheFailure,
                       [&] { Manager().Cache(key, std::make_shared<Bytes>(size)); });
    }
    std::string Get(const std::string &key) {
        return Outcome(Manager().AssetFound, Manager().AssetMissing, [&] { Manager().GetAsset(key); });
    }
    static std::filesystem::path Folder() { return Folders::PersistentData() / "assets"; }

    // Replaced by each call of Outcome, and null if the event carried no asset.
    std::shared_ptr<CacheAsset> asset;
};

TEST_F(LocalCache, KeepsAssetsUntilTheyExpire) {
    ASSERT_TRUE(Start());
    EXPECT_EQ(Cache("../a b", 10), "10");
    // The slash and the space are escaped, so a key can't lead out of the folder.
    EXPECT_TRUE(exists(Folder() / "..%2Fa%20b"));
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Get("../a b"), "10");
    EXPECT_EQ(Manager().CurrentUsage(), 10);

    // One millisecond past the lifetime: a TTL of 59000 gives 59.001 seconds.
    StepSeconds(double(asset->TTL() + 1) / 1000);
    EXPECT_EQ(Get("../a b"), "missing");
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Manager().Count(), 0);
    EXPECT_TRUE(IsEmptyDirectory(Folder()));
}

TEST_F(LocalCache, MakesRoomByWhatWasReadLongestAgo) {
    ASSERT_TRUE(Start());
    for (const char *key : {"a", "b", "c"}) {
        Cache(key, 300);
        // Keeps the times of use apart, so that the order of eviction is certain.
        Wait(0.1);
    }
    Get("a");
    // 900 of 1000 are in use, and reaching exactly 1000 is already refused. The refused call still
    // evicts "b", the longest unread since "a" was just read, so the same call succeeds when
    // repeated.
    EXPECT_EQ(Cache("d", 100), "FileSystem does not have enough space");
    EXPECT_TRUE(Manager().HasAsset("a") && !Manager().HasAsset("b") && Manager().HasAsset("c"));
    EXPECT_EQ(Cache("d", 100), "100");
    // This is "d", the last one reported: 600 + 100 - 100 leaves 600.
    asset->Del();
    EXPECT_EQ(Manager().CurrentUsage(), 600);

    Service<configuration::Configuration>().SetOverlay(Tree("{__gs:{cache:{enabled:false}}}"));
    EXPECT_TRUE(IsEmptyDirectory(Folder()));
    EXPECT_EQ(Get("a"), "Cache is disabled");
}

TEST_F(LocalCache, ForgetsWritesThatFailedOrWereCutShort) {
    ASSERT_TRUE(Start());
    // Called without Outcome, so nothing waits for the write before the restart.
    Manager().Cache("a", std::make_shared<Bytes>(10));
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Manager().Count(), 0);
    EXPECT_TRUE(IsEmptyDirectory(Folder()));

    const RecordedLog log;
    // A folder in the place of the file makes opening it fail.
    create_directories(Folder() / "b");
    EXPECT_THAT(Cache("b", 10), testing::StartsWith("Cannot open"));
    EXPECT_EQ(Manager().Count(), 0);
}

}
}
