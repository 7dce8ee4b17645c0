/*
 * Plays whole levels against a guide that explains one piece at a time, and compares which piece
 * it chose in each of them. The fixture binds itself as the board's services and supplies the
 * modifiers and the counts, so areTappable and counts->tapped decide what the guide learns about
 * the player. PlayLevel makes the guide's calls in a fixed order and ends with a loss. The guide
 * carries its progress from level to level, so the expectations within a test build on each other.
 */
#include "Game/Achievements/FtueModPieceGameplayModel.h"
#include "Game/Achievements/MakeAchievement.h"
#include "Game/Achievements/ModPieceGameplayFtuePopup.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Tutorials.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

namespace Tarrowby {
namespace {

using namespace MatchGame;
using Guide = FtueModPieceGameplayModel;

// Plays levels that have four specials of each kind. They go off at a tap while areTappable is set.
struct PieceGuideTest : PlayerTest, BoardServices {
    PieceGuideTest() {
        BoardServices::Bind(this);
        Norvex::Services::Container().BindInstance<IGameplayModifierService>(modifiers);
        Norvex::Services::Container().BindInstance<IBoardStatsCollector>(counts);
        counts->spawnedOfEach = 4;
    }
    // Bind was given a pointer to this fixture, which would dangle after the fixture's end.
    ~PieceGuideTest() override { BoardServices::Bind(nullptr); }

    bool IsModifierEnabled(GameplayModifierType) const override { return areTappable; }

    static std::string Data(std::string_view more, std::string_view order = R"("BEE", "LINE_BREAKER")") {
        // Doubled braces come out of Format as single ones. The text in "more" stands in front of
        // another key, so it must be empty or end with a comma.
        return Format(R"({{{0} "surfacingOrder": [{1}], "tutorialId": "Pieces", "tappable": {{
            "BEE": ["Bee"], "BOMB_BREAKER": ["Bomb"], "RAINBOW_CAKE": ["Rainbow"], "LINE_BREAKER": ["Row", "Column"]}}}})",
                      more, order);
    }
    // Plays a level and loses it. Returns the piece that was explained in it, if the tutorial was due.
    std::string PlayLevel(Guide &guide) {
        Load(1);
        std::string piece;
        // MarkCompleted below closes the tutorial, so a later level explains something only if the
        // tutorial has been opened again by then. Otherwise the answer is an empty string.
        if (!Player().Tutorials().HasCompleted("Pieces")) {
            piece = guide.GetNextFtueForSurfacing();
            guide.SetTutorialsShown(piece);
            guide.ResetTappableLevelAttempt(piece);
            guide.CheckResurfacing(piece);
            guide.CheckInitialSurfacing();
            guide.CheckAdvanceToNextFtueMode();
            Player().Tutorials().MarkCompleted("Pieces");
        }
        Norvex::Services::Event()->Dispatch<LevelLoseEvent>();
        return piece;
    }
    std::string PlayLevels(Guide &guide, int count) {
        std::string pieces;
        // Each level adds a semicolon even if nothing was explained: ";;BEE;" means two silent
        // levels and then BEE.
        while (count-- > 0)
            pieces += PlayLevel(guide) + ";";
        return pieces;
    }

    const std::shared_ptr<GameplayModifierService> modifiers = std::make_shared<GameplayModifierService>();
    const std::shared_ptr<GivenCounts> counts = std::make_shared<GivenCounts>();
    bool areTappable = true;
};

TEST_F(PieceGuideTest, OnePieceInEachLevelAndThenWhatThePlayerNeglects) {
    const auto guide = MakeAchievement<Guide>(Data(R"("levelAttemptsTillResurface": 3, "beeNoTapsResurface": 99,)"));
    areTappable = false;
    EXPECT_EQ(PlayLevel(*guide), "");
    EXPECT_FALSE(guide->CanShowFtuePopup());
    areTappable = true;
    counts->tapped = "Row";
    EXPECT_EQ(PlayLevels(*guide, 3), "START_BOOKEND;BEE;LINE_BREAKER;");
    EXPECT_EQ(guide->FtueMode(), Guide::Mode::ReSurfacing);
    EXPECT_THAT(guide->TutorialsShown(), testing::ElementsAre("InitialSurfacing.LINE_BREAKER"));
    // BEE is explained again after three levels without a tap on one. The level with the previous explanation counts as
    // the first of them.
    EXPECT_EQ(PlayLevels(*guide, 6), ";;BEE;;;BEE;");
    counts->tapped = "Bee";
    // Row and Column both count for LINE_BREAKER, which makes eight a level: 16 after two levels
    // are too few, 24 after three are enough.
    EXPECT_EQ(PlayLevels(*guide, 4), ";;;LINE_BREAKER;") << "Twenty of them lay about in three levels";

    areTappable = false;
    // Switching the modifier off ends the guide with one last word, and switching it on again
    // doesn't revive it.
    EXPECT_EQ(PlayLevels(*guide, 3), "FORCE_END_BOOKEND;;;");
    EXPECT_EQ(guide->FtueMode(), Guide::Mode::Done);
    areTappable = true;
    EXPECT_EQ(PlayLevels(*guide, 2), ";;");
}

TEST_F(PieceGuideTest, NewBehaviorHasNoWordAtTheStartOrTheEnd) {
    const std::string all = R"("BEE", "BOMB_BREAKER", "RAINBOW_CAKE", "LINE_BREAKER")";
    const auto guide = MakeAchievement<Guide>(Data(R"("newBehavior": true, "resurfacefMax": 1,)", all));
    EXPECT_EQ(PlayLevels(*guide, 4), "BEE;BOMB_BREAKER;RAINBOW_CAKE;LINE_BREAKER;");
    // A piece is explained again when twenty of it were left untapped. LINE_BREAKER gets there first, since two kinds
    // of specials count for it.
    EXPECT_EQ(PlayLevels(*guide, 7), ";;LINE_BREAKER;;BEE;BOMB_BREAKER;RAINBOW_CAKE;");
    EXPECT_EQ(guide->FtueMode(), Guide::Mode::Done);

    const auto again = MakeAchievement<Guide>(Data(R"("newBehavior": true, "stateResetV": 1,)"));
    EXPECT_EQ(PlayLevels(*again, 2), "BEE;LINE_BREAKER;");
    areTappable = false;
    EXPECT_EQ(PlayLevel(*again), "");
    EXPECT_EQ(again->FtueMode(), Guide::Mode::Done);
}

TEST_F(PieceGuideTest, UnknownPiecesAreReported) {
    const auto guide = MakeAchievement<Guide>(Data("", R"("FORK", 5)"));
    EXPECT_EQ(TakeErrors().size(), 2u);
    guide->ResetTappableLevelAttempt("FORK");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Invalid ftue type [FORK]")));
    const auto empty = MakeAchievement<Guide>(Data("", ""), "empty");
    EXPECT_EQ(PlayLevels(*empty, 2), "START_BOOKEND;;");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("SurfacingOrder not defined in Config!")));
}

}
}
