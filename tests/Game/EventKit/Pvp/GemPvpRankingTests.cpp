#include "Hostside/StageFixture.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"
#include "Game/EventKit/Pvp/PVPUserHash.h"
#include "Game/EventKit/Pvp/TrophyTable.h"

#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using namespace Kelvane::GemSdk;

struct Account : IPlayerInfo {
    std::string PlayerId() const override { return "me"; }
    bool HasConnectedWithFacebook() const override { return false; }
    bool HasConnectedWithAnyProvider() const override { return false; }
};

struct GemPvpRankingTest : StageTest {
    GemPvpRankingTest() { Norvex::Services::Container().BindInstance<IPlayerInfo>(std::make_shared<Account>()); }
    ~GemPvpRankingTest() override { Norvex::Services::Container().ResetServicesContainer(); }

    // "B 1>2 7, …" for each member: his place before his last move, his place, and his score. At the end the version.
    std::string Rank(GemPvpRanking &ranking, const std::map<std::string, int32_t> &scores) {
        GemUserEvent event;
        event.State = state;
        event.Event = std::make_shared<GemEvent>();
        event.Event->Pvp = GemEventPvp{3, ranksDownTies};
        event.Pvp = std::make_shared<GemUserEventPvp>();
        event.Pvp->GroupId = "g";
        for (const auto &[id, score] : scores)
            event.Pvp->Groups["g"].Users[id].Scores = std::make_shared<ScoreMap>(ScoreMap{{"wins", score}});
        (*event.Scores)["wins"] = scores.at("me");
        if (!ranking.Generate(&event, "wins"))
            return "none";
        std::string text;
        for (const auto &member : ranking.Members())
            text += Format("{0} {1}>{2} {3}, ", member.playerId, member.previous.rank, member.current.rank,
                           member.current.score);
        return text + ToText(ranking.Version());
    }

    GemUserEventState state = GemUserEventState::InProgress;
    bool ranksDownTies = false;
};

TEST_F(GemPvpRankingTest, AMoveStaysInSightUntilTheNext) {
    GemPvpRanking board({.mindsRankDownTies = true});
    EXPECT_EQ(Rank(board, {{"A", 5}, {"B", 7}, {"me", 5}}), "B 1>1 7, me 2>2 5, A 3>3 5, 1");
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(Rank(board, {{"A", 5}, {"B", 7}, {"me", 8}}), "me 2>1 8, B 1>2 7, A 3>3 5, 3");
    EXPECT_EQ(Rank(board, {{"A", 6}, {"B", 7}, {"C", 1}, {"me", 8}}), "me 2>1 8, B 1>2 7, A 3>3 6, C 4>4 1, 3");
    ranksDownTies = true;
    EXPECT_EQ(Rank(board, {{"A", 6}, {"B", 8}, {"me", 8}}), "B 2>1 8, me 1>2 8, A 3>3 6, 4");

    ranksDownTies = false;
    GemPvpRanking race({.countsAllMoves = true});
    EXPECT_EQ(Rank(race, {{"A", 5}, {"me", 5}}), "me 1>1 5, A 2>2 5, 0");
    EXPECT_EQ(Rank(race, {{"A", 6}, {"me", 5}}), "A 2>1 6, me 1>2 5, 2");
    EXPECT_EQ(Rank(race, {{"A", 6}, {"me", 5}}), "A 2>1 6, me 1>2 5, 3") << "his move is still shown";

    state = GemUserEventState::AwaitingGroup;
    EXPECT_EQ(Rank(race, {{"me", 5}}), "none");
}

TEST(PVPUserHash, ItTakesLettersNotBytes) { EXPECT_EQ(CalculatePvpUserHash("crownRace-1", "pidšárka"), 4202431672u); }

TEST(TrophyTable, TheLastEntryCountsThatFits) {
    const TrophyTable table = TrophyTable::Of(Json::Parse(R"({"trophies": [{"attempt": 1, "trophies": 5},
        {"attempt": 2, "trophies": 3}, {"attempt": 4, "trophies": 1}, {"attempt": 1, "trophies": 10,
        "levelDifficulty": "Hard"}, {"attempt": 1, "trophies": 99, "levelDifficulty": "Odd"}]})")
                                                  .AsDictionary());
    const std::tuple<int, std::optional<int32_t>, int> cases[] = {
        {0, 0, 5}, {3, 0, 3}, {9, 0, 1}, {3, 1, 10}, {1, {}, 99}};
    for (const auto &[attempt, difficulty, trophies] : cases)
        EXPECT_EQ(TrophyTable::NumberOf(table.Find(attempt, difficulty), "trophies"), trophies) << attempt;
    EXPECT_FALSE(TrophyTable::Of(nullptr).Find(1, 0));
}

}
}
