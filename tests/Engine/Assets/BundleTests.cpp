/*
 * Runs the asset service against a test backend to check how bundles are downloaded, cached,
 * replaced and canceled, and ends with the lookup of game command adapters. Offer and Serve put
 * content on the backend and return its hash, Configure and OverrideNotes make the configuration
 * ask for it, and TextOf loads an asset and steps until it is answered. Restart builds new
 * services over the same configuration and cache, which stands for a new launch of the app. Some
 * steps only take effect after it.
 */
#include "Engine/Assets/BundleFixture.h"

#include "Engine/Assets/Bundles/AssetBundleDirectory.h"
#include "Engine/Assets/GameCommandManager.h"
#include "Foundation/Files.h"
#include "Hostside/Device/AppVersion.h"

namespace Norvex {

using StandIns::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct BundledNote : DataAsset {
    static void Describe(TypeDescription<BundledNote> type) {
        type.Base<DataAsset>().Fields<&BundledNote::text, &BundledNote::seeAlso>();
    }
    std::string text;
    // May point to an asset in another bundle, which is how the tests see whether a dependency was
    // loaded.
    Ref<BundledNote> seeAlso;
};

struct BundleTest : BundleFixture {
    BundleTest() {
        // The folder "notes" is the built-in bundle that a download can replace. The deeper folder
        // shows that names with several parts work too.
        std::filesystem::create_directories(ContentLoader::Current().Root() / "notes/deep");
        Write("notes/a", Note("plain"));
        Write("notes/deep/b", Note("plain b"));
        Restart();
    }

    static std::string Note(const std::string &text) {
        return Json::Stringify(Dictionary{{"type", "Tests.BundledNote"}, {"text", text}});
    }
    // Adds a version of the bundle "notes" to the backend, and returns its hash.
    std::string Offer(const std::string &text) {
        // The paths inside the archive leave out the bundle name: "a.json" becomes "notes/a". The
        // backend knows the bundle by its text, but it is downloaded as "notes", so the hash is
        // what leads to the right content.
        return Serve(text, {{"a.json", Note(text)}, {"deep/b.json", Note(text + " b")}});
    }
    // Replaces the whole configuration root, so settings made by an earlier Configure are gone
    // afterwards.
    void OverrideNotes(const std::string &hash) { Configure({{"b", Dictionary{{"notes", hash}}}}); }
    // A manifest with the bundles "base" and "top", which depends on "base".
    std::string ManifestOfTwo() {
        const auto entry = [&](const char *name, const std::string &note, int dependencies) {
            // Serving the bundle and describing it happen together, so the hash in the manifest
            // matches what the backend holds. A dependency value of 0 stands for none, and 1 makes
            // "top" depend on "base", the sole name in the map.
            return Dictionary{{"Name", name},
                              {"FileHash", Serve(name, {{"n.json", note}})},
                              {"Behavior", "DownloadOnDemand"},
                              {"Dependencies", dependencies},
                              {"AssetGuids", List{std::string(name) + "/n"}}};
        };
        return Json::Stringify(Dictionary{
            {"type", "AssetManifest"},
            {"AssetBundleNameMap", Dictionary{{"idToBundleName", List{"base"}}}},
            {"BundleManifests", List{entry("base", Note("base"), 0),
                                     entry("top", R"({"type": "Tests.BundledNote", "seeAlso": "base/n"})", 1)}}});
    }
    void UseManifestOfTwo() {
        Write("AssetManifest", ManifestOfTwo());
        Restart();
    }
    // Gives "none" for a failed load, "see " and the text of the other note if there is a
    // reference, or else the note's own text. The note "top/n" therefore reads "see base". The 12
    // steps have to cover any download, since the value is read right after them.
    std::string TextOf(const std::string &guid) {
        const auto loaded = assets->Load<BundledNote>(guid);
        Step(12);
        const Ref<BundledNote> note = loaded->Value();
        return !note ? "none" : note->seeAlso ? "see " + note->seeAlso->text : note->text;
    }
    static bool IsCached(const std::string &hash) { return exists(AssetBundlePath::PersistentAsset("notes", hash)); }
};

}

DESCRIBED_TYPE(BundledNote, "Tests.BundledNote")

TEST_F(BundleTest, ADownloadedBundleTakesThePlaceOfItsDirectoryAndIsKeptForOfflineStarts) {
    // Loaded before the override, to check later that replacing the bundle leaves assets in use
    // alone.
    const Ref<BundledNote> before = assets->LoadSync<BundledNote>(WeakReference("notes/a"));
    const std::string festive = Offer("festive");
    OverrideNotes(festive);
    // The built-in folder still has this file, but the override already hides it although nothing
    // is downloaded yet.
    EXPECT_FALSE(assets->IsAssetAvailable("notes/deep/b"));
    EXPECT_FALSE(assets->LoadSync<BundledNote>(WeakReference("notes/a"))) << "it never downloads";

    const auto all = assets->LoadAllAssetsInBundle<BundledNote>("notes");
    EXPECT_EQ(TextOf("notes/deep/b"), "festive b");
    ASSERT_EQ(all->Value().size(), 2u);
    EXPECT_EQ(all->Value()[0]->text, "festive");
    EXPECT_EQ(before->text, "plain") << "who holds the old asset keeps it";
    // The bundle and one of its assets were requested at the same time, and both were served by a
    // single download.
    EXPECT_THAT(Downloads(), ElementsAre("/cdn/android/" + AppVersion::Current() + "/notes/" + festive));

    // Without the backend, the new launch can get the text "festive" from the cache alone.
    backend.Stop();
    Restart();
    EXPECT_EQ(assets->LoadSync<BundledNote>(WeakReference("notes/a"))->text, "festive");

    backend.Start();
    OverrideNotes(Offer("summer"));
    EXPECT_EQ(TextOf("notes/a"), "festive") << "a loaded bundle stays";
    assets->ReloadAssetManifest(false);
    EXPECT_EQ(TextOf("notes/a"), "summer");
    // The cached file of the earlier version is removed once the newer one has taken its place.
    EXPECT_FALSE(IsCached(festive));
}

TEST_F(BundleTest, AFailedDownloadLeavesNothingInTheCacheAndTheBuiltInBundleInUse) {
    const std::string good = Offer("festive");
    const std::string whole = StandIns::MakeArchive({{"a.json", Note("festive")}});
    std::string damaged = whole;
    // Changes one bit and keeps the length, so a check of the size alone would not notice the
    // damage.
    damaged[45] ^= 1;
    const auto answer = [](const std::string &body) {
        return Fault::Scripted(StandIns::Answer::OfBytes(body, "application/zip"));
    };
    // The faults are a broken connection, an error status, an archive cut to 60 bytes, one with a
    // changed bit, and one with a file path that leads out of its folder. They must all end the
    // same way.
    for (const Fault &fault : {Fault::CutOff(), Fault::Status(503), answer(whole.substr(0, 60)), answer(damaged),
                               answer(StandIns::MakeArchive({{"../other/a.json", Note("evil")}}))}) {
        backend.AddFault("/cdn/", fault);
        // Setting the same hash again in each round makes the service try the download anew, even
        // though it failed in the round before.
        OverrideNotes(good);
        int failures = 0;
        const Connection counting = assets->OnBundleDownloadFailed.Add([&](const auto &, const auto &) { ++failures; });
        std::vector<std::string> bundles;
        // This caller still gets a bundle after the failed download, namely the built-in one.
        assets->GetBundleAsync("notes", [&](AssetBundle *bundle) { bundles.push_back(Require(bundle).Name()); });
        // The load that waited for the download fails with it. The next one uses the built-in
        // bundle and causes no second failure.
        EXPECT_EQ(TextOf("notes/a"), "none");
        EXPECT_EQ(TextOf("notes/a"), "plain");
        EXPECT_THAT(bundles, ElementsAre("notes"));
        EXPECT_EQ(failures, 1);
        EXPECT_FALSE(IsCached(good));
        EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Failed to download")));
        // The handler refers to the counter of this round, so it has to go before the counter
        // does.
        assets->OnBundleDownloadFailed.Remove(counting);
    }
}

TEST_F(BundleTest, WithoutAServerADownloadOnlyWarns) {
    OverrideNotes(Offer("festive"));
    backend.Stop();
    std::string error;
    assets->OnBundleDownloadFailed.Add([&](const std::string &, const std::string &text) { error = text; });
    std::vector<bool> outcomes;
    // The callback of a failed download may request the bundle again.
    assets->DownloadBundle("notes", [&](bool succeeded) {
        outcomes.push_back(succeeded);
        // Brings the server back inside the callback, so the second request, made before the first
        // has returned, can succeed.
        backend.Start();
        assets->DownloadBundle("notes", [&](bool again) { outcomes.push_back(again); });
    });
    Step(8);
    EXPECT_THAT(error, HasSubstr("isNetworkError = True, isHttpError = False, Error = 'No Internet Connection'"));
    EXPECT_THAT(outcomes, ElementsAre(false, true));
}

TEST_F(BundleTest, NamesAndHashesFromTheServerLeadNowhereElse) {
    const std::string hash = Offer("festive");
    // Names that climb out of the folder, begin at the root or contain a further path part, and
    // versions that can't serve as a file name.
    const std::pair<std::string, std::string> cases[] = {
        {"../out", hash}, {"/out", hash}, {"notes/" + hash, hash}, {"notes", "../../out"}, {"notes", ""}};
    for (const auto &[name, version] : cases) {
        Configure({{"b", Dictionary{{name, version}}}});
        // Starts without a value, so a callback that never comes is told apart from one that
        // reports false.
        std::optional<bool> outcome;
        assets->DownloadBundle(name, [&](bool succeeded) { outcome = succeeded; });
        Step(4);
        EXPECT_EQ(outcome, false) << name;
    }
    // The refusal comes before any request is sent, and nothing is written to the cache folder.
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_TRUE(IsEmptyDirectory(AssetBundlePath::persistent()));
    TakeErrors();
}

TEST_F(BundleTest, ADamagedFileInTheCacheIsDownloadedAgain) {
    const std::string hash = Offer("festive");
    OverrideNotes(hash);
    // Puts a file that is no complete archive where the cache expects the bundle, so the service
    // finds it there and does not download at first.
    WriteFile(AssetBundlePath::PersistentAsset("notes", hash), "PK");
    EXPECT_EQ(TextOf("notes/a"), "plain");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'notes' is null"), HasSubstr("attempting to fallback")));
    // After the new launch the damaged file no longer stands in the way, and the bundle is fetched
    // from the backend.
    Restart();
    EXPECT_EQ(TextOf("notes/a"), "festive");
}

TEST_F(BundleTest, AnAssetWaitsForWhatItsBundleDependsOnAndFailsWithIt) {
    UseManifestOfTwo();
    // Just the dependency fails. The bundle "top" itself could be downloaded, but its asset must
    // not be handed out without "base".
    backend.AddFault("/base/", Fault::Status(500));
    EXPECT_EQ(TextOf("top/n"), "none");
    EXPECT_FALSE(assets->IsLoading());
    EXPECT_EQ(TakeErrors().size(), 2u);

    // Delays the dependency, so the asset would lack its reference if the load did not wait.
    backend.AddFault("/base/", Fault::Slow(TimeSpan::FromMilliseconds(100)));
    EXPECT_EQ(TextOf("top/n"), "see base");
    assets->ReloadAssetManifest(true);
    EXPECT_EQ(TextOf("top/n"), "see base");
    Restart();
    // LoadSync never downloads, so this shows that both bundles are in the cache by now.
    EXPECT_EQ(assets->LoadSync<BundledNote>(WeakReference("top/n"))->seeAlso->text, "base");
}

TEST_F(BundleTest, ADownloadStopsWhenAllWhoAskedHaveWithdrawn) {
    UseManifestOfTwo();
    // Leaves two requests without an answer, one for "top" and one for its dependency, so neither
    // download can end by itself.
    backend.AddFault("/cdn/", Fault::Silent(), 2);
    const auto first = assets->Load<BundledNote>("top/n");
    const auto waiter = assets->LoadBundlesAsync({"top", "notes"});
    // Withdraws the load of the asset, but the second caller still wants "top". The download goes
    // on, and neither of the two is answered yet.
    assets->CancelBundleDownloadByAsset("top/n");
    Step(5);
    EXPECT_FALSE(first->HasValue() || waiter->IsOver());
    // Nobody is left who wants the bundle, so the load is answered with null and the waiting ends.
    assets->CancelBundleDownloadByBundle("top");
    Step(3);
    EXPECT_FALSE(first->Value());
    EXPECT_TRUE(waiter->IsOver());
    EXPECT_FALSE(assets->IsLoading()) << "the dependency has stopped too";
}

TEST_F(BundleTest, TheQueueKeepsItsLimitAndLetsTheUrgentGoFirst) {
    Configure({{"maxSimultaneousDownloads", 1}});
    Restart();
    for (const char *name : {"one", "two", "three"}) {
        Serve(name, {{"n.json", Note(name)}});
        EXPECT_TRUE(assets->FireAndForgetBundleDownload(name));
    }
    // Keeps the single slot busy for a second, so "two" and "three" are still in the queue when
    // "three" is asked for again.
    backend.AddFault("/one/", Fault::Slow(TimeSpan::FromSeconds(1)));
    Step(10);
    EXPECT_TRUE(assets->DownloadPotentiallyUnknownBundle("three", [](bool succeeded) { EXPECT_TRUE(succeeded); }));
    EXPECT_EQ(Downloads().size(), 1u);
    Step(70);
    // The second request moved "three" ahead of "two", which had been queued earlier. The running
    // download of "one" was not interrupted.
    EXPECT_THAT(Downloads(), ElementsAre(HasSubstr("/one/"), HasSubstr("/three/"), HasSubstr("/two/")));

    Restart();
    EXPECT_FALSE(assets->DoesManifestKnowAboutBundle("two"));
    // By now "two" is in the cache and the call answers false. Its asset can be loaded within one
    // step although the manifest doesn't know the bundle.
    EXPECT_FALSE(assets->FireAndForgetBundleDownload("two"));
    const auto note = assets->LoadAssetInBundleAsync<BundledNote>("two", "two/n");
    Step();
    EXPECT_EQ(note->Value()->text, "two");
}

TEST_F(BundleTest, AnOverrideManifestCountsOnceItIsThereButNotAfterAnUpdateOfTheApp) {
    const std::string manifest = Replace(ManifestOfTwo(), "DownloadOnDemand", "DownloadAutomatically");
    // The manifest travels as a bundle too, and the configuration names it by a prefix and its
    // hash.
    Configure({{"mo", "manifest_override_" + Serve("manifest", {{"any.json", manifest}})}});
    Step(4);
    // The manifest has arrived, but the running session keeps the old one until the next start.
    EXPECT_TRUE(assets->HasManifestOverrideChangeAvailable());
    EXPECT_FALSE(assets->IsValidAssetGuid("top/n"));
    Restart();
    Step(6);
    EXPECT_EQ(assets->GetAllDlcBundleManifests().size(), 2u);
    // The override adds its bundles to the built-in ones and doesn't push them out.
    EXPECT_TRUE(assets->IsAssetAvailable("top/n") && assets->IsAssetAvailable("notes/a"));
    EXPECT_FALSE(assets->HasManifestOverrideChangeAvailable());

    // Makes the next start look like the first one after an update of the app, so an override
    // fetched under the former version is left unused.
    Preferences::Current().SetText("LAST_LAUNCHED_VERSION", "0.9");
    Restart();
    EXPECT_FALSE(assets->IsValidAssetGuid("top/n"));
    Restart();
    // Takes the override out of the configuration. The manifest in use stays for this session, and
    // its withdrawal counts as an available change.
    Configure({});
    EXPECT_TRUE(assets->IsValidAssetGuid("top/n") && assets->HasManifestOverrideChangeAvailable());
}

TEST_F(BundleTest, TheCacheIsClearedAtTheFirstLaunchAndOnceForEachVersion) {
    const std::string hash = Offer("festive");
    // Plants a file in the cache, runs the check made at launch and tells whether the file is
    // still there.
    const auto survivesLaunch = [&] {
        WriteFile(AssetBundlePath::PersistentAsset("notes", hash), "PK");
        AssetService::ClearBundleCacheIfNecessary();
        return IsCached(hash);
    };
    EXPECT_FALSE(survivesLaunch());
    EXPECT_TRUE(survivesLaunch());
    AssetService::ClearBundleCacheNextLaunch();
    EXPECT_FALSE(survivesLaunch());
    AssetService::ClearBundleCacheNextLaunch();
    // The cache was already cleared on request for this version, so a second request has no
    // effect.
    EXPECT_TRUE(survivesLaunch());
}

TEST_F(BundleTest, ACacheWithLimitsForgetsTheOldest) {
    BundleCache &cache = AssetBundleDirectory::SetupTransientBundleCache();
    const std::string hash(32, 'a');
    for (const auto &[name, days] : {std::pair("expired", 15), {"old", 2}, {"young", 1}}) {
        cache.Store({name, hash}, "12345");
        const std::filesystem::path file = BundleCache::FileOf(cache.Folder(), {name, hash});
        // Sets the time of the last write back, as the cache judges the age of an entry by it.
        last_write_time(file, last_write_time(file) - std::chrono::days(days));
    }
    // With 15 days "expired" is already gone under the limits that the cache was set up with,
    // while 2 days are still fine.
    EXPECT_TRUE(!Caching::FindVersion({"expired", hash}) && Caching::FindVersion({"old", hash}));
    std::filesystem::path halfWritten = BundleCache::FileOf(cache.Folder(), {"young", hash});
    halfWritten += ".half";
    WriteFile(halfWritten, "123");
    last_write_time(halfWritten, last_write_time(halfWritten) - std::chrono::days(3));
    // Old and young hold 5 bytes each, and 10 is more than the limit of 9, so the older one goes.
    // The half-written file goes as well, although its 3 days are below the 14.
    cache.SetLimits(TimeSpan::FromDays(14), 9);
    EXPECT_TRUE(!Caching::FindVersion({"old", hash}) && Caching::FindVersion({"young", hash}));
    EXPECT_FALSE(exists(halfWritten));
}

TEST(GameCommandManagerTest, FindsTheAdapterOfAClassBeforeOneThatDerivesFromIt) {
    struct Tuning : AbstractGameCommandAdapter {};
    struct LevelTuning : Tuning {};
    struct Gifts : AbstractGameCommandAdapter {};
    const Owned<LevelTuning> derived = CreateAsset<LevelTuning>();
    Owned<Tuning> exact = CreateAsset<Tuning>();
    // The derived adapter comes first in the list on purpose: taking the first one that fits would
    // return it instead of the exact match.
    const GameCommandManager manager({{{&Type::Of<LevelTuning>(), derived.get()}, {&Type::Of<Tuning>(), exact.get()}}});
    EXPECT_EQ(manager.GetAdapter<Tuning>(), exact.get());
    // Destroys the exact adapter while the manager still lists it. The lookup has to notice this
    // and fall back to the derived one.
    exact.reset();
    EXPECT_EQ(manager.GetAdapter<Tuning>(), derived.get());
    EXPECT_EQ(manager.GetAdapter<Gifts>(), nullptr);
}

}
