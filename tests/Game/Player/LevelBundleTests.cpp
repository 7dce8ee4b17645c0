/*
 * Checks that a level definition is found among the local files or else downloaded as a bundle,
 * and that a failed download is reported.
 */
#include "Engine/Assets/BundleFixture.h"
#include "Game/Levels/AssetServiceExtensions.h"

namespace Tarrowby {
namespace {

struct DownloadedLevel : DataAsset {
    static void Describe(TypeDescription<DownloadedLevel> type) { type.Base<DataAsset>(); }
};

struct LevelBundleTest : Norvex::BundleFixture {
    bool Finds(const std::string &name) {
        const auto level = AssetServiceExtensions::LoadLevelDefinition<DownloadedLevel>(name);
        // Loading takes some frames. A level that isn't there after 30 of them counts as not
        // found.
        Step(30);
        return level->Value() != nullptr;
    }
};

}
// The name must match "type" in the JSON below.
DESCRIBED_TYPE(DownloadedLevel, "Tests.DownloadedLevel")

TEST_F(LevelBundleTest, ALevelIsFoundWithoutItsVariantOrElseDownloaded) {
    const std::string level = R"({"type": "Tests.DownloadedLevel"})";
    Write("here", level);
    Serve("there", {{"level.json", level}});
    Restart();
    EXPECT_TRUE(Finds("here-easier"));
    EXPECT_TRUE(Finds("there"));
    EXPECT_FALSE(Finds("nowhere"));
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Bundle nowhere failed to load")));
}

}
