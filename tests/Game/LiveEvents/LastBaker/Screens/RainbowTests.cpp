/*
 * Checks three parts of the battle's ranking screen: the search for players around a threshold,
 * the pool of player icons, and the scroll that scales its content by height. The pages are tested
 * as plain data, while the pool and the scroll work on pieces built from JSON. Both use the same
 * icon text.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/GameFixture.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemLeaderboardPageProvider.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPerspectiveScroll.h"

namespace Tarrowby {
namespace {

using Pages = BattleLeaderboardGemLeaderboardPageProvider;
using Icon = BattleLeaderboardGemPlayerIconController;

TEST(BattleLeaderboardPagesTest, FindsWhoStandsNextToTheLine) {
    Pages pages;
    std::string id;
    // False means that no such page is stored. On a stored page the search succeeds even if nobody
    // fits, and then leaves the id empty, as for threshold 0 from above.
    EXPECT_FALSE(pages.TryGetPlayerIdNearZone(Pages::TOP, 1, true, id));
    pages.StorePage(Pages::TOP, {{.Rank = 3, .Id = "d"}, {.Rank = 1, .Id = "b"}, {.Rank = 2, .Id = "c"}});
    pages.StorePage("none", {{.Id = "x"}});
    // From above it is the worst rank up to the threshold, from below the best rank from it on, so
    // rank 2 itself answers both ways. The page was stored out of order, so the search can't rely
    // on its sequence. The first tuple is spelled out to give the list its type.
    for (const auto &[threshold, isAbove, expected] :
         {std::tuple(2, true, "c"), {2, false, "c"}, {5, true, "d"}, {0, true, ""}, {0, false, "b"}}) {
        EXPECT_TRUE(pages.TryGetPlayerIdNearZone(Pages::TOP, threshold, isAbove, id));
        EXPECT_EQ(id, expected) << threshold;
    }
    int32_t best = 0, worst = 0;
    // Here the threshold is left out: below 3 there are ranks 1 and 2, and below 1 there is
    // nobody.
    EXPECT_TRUE(pages.TryGetMinAndMaxRankForPage(Pages::TOP, 3, best, worst));
    EXPECT_EQ(std::pair(best, worst), std::pair(1, 2)) << "without the threshold itself";
    EXPECT_FALSE(pages.TryGetMinAndMaxRankForPage(Pages::TOP, 1, best, worst));
}

// Has no outer braces, so that it can be wrapped as a piece of its own or continue a child that
// already has a name and position. End lies 900 below, where the fall leads.
constexpr std::string_view icon = R"(
    "sizeDelta": [100, 100],
    "components": {"CanvasGroup": {}, "Image": {}, "PlayerIconComponent": {},
        "BattleLeaderboardGemPlayerIconController": {"mainRectTransform": ".", "playerIconComponent": ".",
            "playerIconImage": ".", "rankObj": "Rank", "canvasGroup": ".", "playerObject": "Body",
            "playerTweenEndTarget": "End"}},
    "children": [{"name": "Rank", "components": {"RectTransform": {}}}, {"name": "Body", "components": {"RectTransform": {}}},
        {"name": "End", "anchoredPosition": [0, -900], "components": {"RectTransform": {}}}])";

using RainbowTest = Norvex::PieceTest;

TEST_F(RainbowTest, AnIconThatFellIsHandedOutAgainInItsPlace) {
    Make<Icon>("{" + std::string(icon) + "}");
    auto *parent = SceneObject::New<RectTransform>("Rainbow")->GetComponent<RectTransform>();
    BattleLeaderboardGemPlayerIconPool pool(piece->GetComponent<Icon>(), parent);
    EXPECT_EQ(pool.GetOrCreate(""), nullptr);
    Icon *first = pool.GetOrCreate("a");
    auto *body = dynamic_cast<RectTransform *>(first->GetTransform()->Find("Body"));
    first->DoFallTween();
    first->FadeOut();
    StepSeconds(1);
    StepSeconds(1);
    EXPECT_NEAR(body->AnchoredPosition().y, -900, 1);

    // A frame in which nobody asks for "a" gives its icon back to the pool.
    pool.BeginFrame();
    pool.EndFrame();
    EXPECT_EQ(pool.TryGetActivePlayerIconController("a"), nullptr);
    // The same object serves the next player, so the traces of the fall and the fade have to be
    // undone, or "b" would appear 900 too low and faded.
    EXPECT_EQ(pool.GetOrCreate("b"), first);
    EXPECT_EQ(body->AnchoredPosition(), Vector2());
    EXPECT_EQ(first->CanvasGroup()->Alpha(), 1);
}

TEST_F(RainbowTest, BakersSpreadAndGrowOnTheWayDownAndNeverDrift) {
    Make<BattleLeaderboardGemPerspectiveScroll>(
        R"({"sizeDelta": [1000, 1000], "pivot": [0.5, 1], "components": {"ScrollView": {"content": "Bakers"},
            "BattleLeaderboardGemPerspectiveScroll": {"scrollRect": ".", "content": "Bakers"}},
            "children": [{"name": "Bakers", "sizeDelta": [1000, 3000], "components": {"RectTransform": {}},
                "children": [{"name": "Baker", "anchoredPosition": [100, 0], )" +
        std::string(icon) + "}]}]}");
    auto *scroll = piece->GetComponent<BattleLeaderboardGemPerspectiveScroll>();
    auto &content = Part<RectTransform>("Bakers");
    auto &baker = Part<RectTransform>("Bakers/Baker");
    // Each 500 further down adds 0.125 to the scale and half of the original x of 100 to the
    // position. Coming back to 0 must give 150 again.
    for (const auto &[y, scale, x] :
         {std::tuple(500.0f, 0.75f, 100.0f), {0, 0.875f, 150}, {-500, 1, 200}, {0, 0.875f, 150}}) {
        content.SetAnchoredPosition({0, y});
        // Sizing twice at one place must not add up: a factor of 1.5 applied to the shifted 150
        // would give 225.
        scroll->ResizeAllImmediately(false);
        scroll->ForceResizeAllImmediately();
        EXPECT_NEAR(baker.LocalScale().x, scale, 0.001f) << y;
        EXPECT_NEAR(baker.AnchoredPosition().x, x, 0.1f) << y;
    }
    // A position set from outside becomes the new original, and at this height the factor is 1.5,
    // so -40 turns into -60.
    baker.SetAnchoredPosition({-40, 0});
    scroll->ForceResizeAllImmediately();
    EXPECT_NEAR(baker.AnchoredPosition().x, -60, 0.1f) << "placed anew";
}

}
}
