/*
 * Reads the debug page for adverts as a tester would, by the text and the colour of its labels.
 * GlobalViews writes a record of views into the player's stats, builds a new page from it and
 * returns the one line of interest, with " blocks" added if it is red. The record's age is
 * reckoned from "now", so the game's clock must be set to the same value first.
 */
#include "Game/Adverts/AdsConfigInfoWidget.h"
#include "Game/Adverts/AdvertsFixture.h"
#include "Game/Debug/DebugPage.h"

namespace Tarrowby {
namespace {

struct AdvertToolsTest : AdvertsTest {
    // The tool's line for a placement that allows five adverts an hour. All five have been played, the last one so many
    // seconds ago.
    std::string GlobalViews(int32_t secondsAgo) {
        const auto &views = Record().GlobalAdViews();
        views["reward"].SetViews(5);
        views["reward"].SetTimestamp(now - secondsAgo);
        const DebugPage page("AdsWidget");
        for (const Label *label : page.root.GetComponentsInChildren<Label>())
            if (label->Text().starts_with("rewardViews Per Interval: "))
                return label->Text() + (label->Color() == Color::Red ? " blocks" : "");
        return "";
    }

    static constexpr int64_t now = 1750000000;
};

TEST_F(AdvertToolsTest, APlacementTellsWhatHoldsItsAdvertsBack) {
    Configure(R"({"globalLimits": {"reward": {"timeInterval": 3600, "viewsPerInterval": 5}}, "placements": {"OOL":
        {"active": true, "default": {"properties": {"data": {}}}}}})");
    SetTime(now);
    EXPECT_TRUE(DebugPage("AdsWidget").Has("Current Placement: None"));
    EXPECT_EQ(GlobalViews(100), "") << "nobody has asked the placement yet";
    adverts->SetPlacement("OOL", true);
    // With an interval of 3600 seconds, views that are 4000 seconds old no longer count, while
    // those from 100 seconds ago fill the limit.
    EXPECT_EQ(GlobalViews(4000), "rewardViews Per Interval: 0/5");
    EXPECT_EQ(GlobalViews(100), "rewardViews Per Interval: 5/5 blocks");
    EXPECT_EQ(AdsConfigInfoWidget::FormatPropertyValue(Json::Parse(R"({"steps": [1, true, null], "name": "bun"})")),
              "{ steps: [ 1, True, null ], name: bun }");
}

}
}
