/*
 * Drives a bundle component through its whole life: a list of names is set, a download is
 * requested, and the frames that Step runs let the answers arrive. The fixture puts one bundle on
 * disk and serves two others, so that both present and missing content is covered. The answers
 * collect in one vector in the order of their arrival, and so the expectations build on earlier
 * ones.
 */
#include "Game/EventKit/Components/DynamicAssetBundleComponent.h"

#include "CommonSdk/LoggedLines.h"
#include "Engine/Assets/BundleFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

namespace {

struct DynamicAssetBundleTest : Norvex::BundleFixture {
    DynamicAssetBundleTest() {
        std::filesystem::create_directories(ContentLoader::Current().Root() / "here");
        Write("here/a", R"({"type": "DynamicAssetBundleComponent"})");
        Restart();
        Serve("first", {{"a.json", R"({"type": "DynamicAssetBundleComponent"})"}});
        Serve("second", {{"a.json", R"({"type": "DynamicAssetBundleComponent"})"}});
    }
    void DownloadAll() {
        bundles->TryDownloadAll([this](bool isReady) { answers.push_back(isReady); });
    }

    const Owned<DynamicAssetBundleComponent> bundles = CreateAsset<DynamicAssetBundleComponent>();
    std::vector<bool> answers;
};

TEST_F(DynamicAssetBundleTest, FetchesWhatIsMissingInOneBatch) {
    // The blank name and the second "first" are dropped, which leaves three bundles.
    bundles->Initialize({"first", "", "here", "first", "second"});
    EXPECT_THAT(bundles->GetBundleNames(), ElementsAre("first", "here", "second"));
    DownloadAll();
    DownloadAll();
    EXPECT_THAT(answers, IsEmpty());
    EXPECT_TRUE(bundles->IsBundleReady("here"));
    Step(10);
    EXPECT_THAT(answers, ElementsAre(true, true));
    // Two requests led to two downloads, not four: "here" was on disk, and the second request
    // joined the batch under way.
    EXPECT_EQ(Downloads().size(), 2u);
    DownloadAll();
    EXPECT_EQ(answers.size(), 3u) << "At once";

    Ref<DynamicAssetBundleComponent> asset;
    bundles->LoadAssetFromBundle<DynamicAssetBundleComponent>("second", "second/a",
                                                              [&](const auto &loaded) { asset = loaded; });
    Step(3);
    EXPECT_TRUE(asset);
}

TEST_F(DynamicAssetBundleTest, AMissingBundleKeepsTheEventWaiting) {
    Kelvane::CommonSdk::LoggedLines log;
    bundles->Initialize({"first", "nowhere"});
    DownloadAll();
    Step(300);
    // One missing bundle makes the whole answer false, although "first" has arrived and stays
    // ready.
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_TRUE(bundles->IsBundleReady("first"));
    EXPECT_THAT(log.Take(),
                testing::Contains("Error: [DynamicAssetBundleComponent] Failed to download bundle: nowhere"));

    // A download for a list that has been replaced reports nothing.
    bundles->Initialize({"second"});
    DownloadAll();
    bundles->Initialize({"second", "here"});
    DownloadAll();
    Step(10);
    EXPECT_THAT(answers, ElementsAre(false, true));
    bundles->Cleanup();
    DownloadAll();
    // Cleanup leaves no list to fetch, and the request is answered with false without a step.
    EXPECT_THAT(answers, ElementsAre(false, true, false));
}

}

}
