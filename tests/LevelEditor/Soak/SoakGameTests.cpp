/*
 * Plays blind games directly on SoakGames, without a scene or a session, and checks their
 * statistics. InitFor describes a game, Play queues one copy of it per seed and takes the results
 * until none is left, and Table turns them into text that can be compared as a whole.
 * PrepareDefinitions has to run before the games are added, because the threads then share the
 * same level and settings. The tests rely on Take handing out results in the order of Add,
 * whichever game is finished first.
 */
#include "LevelEditor/Soak/SoakGame.h"

#include "Foundation/Format.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/FrozenLevels.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::Each;

namespace LevelEditor {
namespace {

using StatType = SoakGameStats::StatType;

struct SoakGamesTest : FrozenLevels, testing::Test {
    template <typename T>
    static const T *Load(const std::string &identifier) {
        return ContentLoader::Current().Load<T>(identifier).Get();
    }

    // Sets what a game can't do without and leaves the rest at its defaults; the tests then change
    // single fields. The level has to be loaded before its game mode can be read.
    SoakGameInit InitFor(int32_t number) const {
        SoakGameInit init;
        init.level = Load<MatchGame::AbstractLevelDefinition>(Format("levels/{0:000}", number));
        init.aiSettings = Load<MoveAISettings>("pexlar/move-ai/Settings");
        init.availableBoardMovesHelperDefinition =
            Load<MatchGame::AvailableBoardMovesHelperDefinition>("help/Moves#Finder");
        init.aiQuality = MoveAISettings::AIQuality::High;
        init.gameMode = init.level->GameMode();
        return init;
    }

    // Plays games with the seeds from 1 on.
    static std::vector<SoakGameStats> Play(const SoakGameInit &init, int32_t count, int32_t threads) {
        MatchGame::BlindGame::PrepareDefinitions(init);
        SoakGames games(threads);
        for (int32_t seed = 1; seed <= count; ++seed) {
            // Each game needs its own copy, as the seeds are written into it. The definitions it
            // points to remain shared.
            auto own = std::make_shared<SoakGameInit>(init);
            own->seed = own->seedAI = seed;
            games.Add(std::move(own));
        }
        std::vector<SoakGameStats> results;
        // Take waits for the next game and returns null once none is left, which ends the loop.
        while (const std::shared_ptr<SoakGameStats> stats = games.Take())
            results.push_back(*stats);
        return results;
    }
    static std::string Table(const std::vector<SoakGameStats> &games) {
        std::string table;
        for (const SoakGameStats &game : games) {
            for (int32_t stat = 0; stat < int32_t(StatType::Count); ++stat) {
                // The time to play differs from run to run and would spoil the comparison.
                // Everything else, including the error text, must be the same.
                if (StatType(stat) != StatType::TIME_TO_PLAY)
                    table += ToText(game.GetStat(StatType(stat))) + ' ';
            }
            table += game.errorString + '\n';
        }
        return table;
    }
    static int32_t Wins(const std::vector<SoakGameStats> &games) {
        return static_cast<int32_t>(std::ranges::count_if(games, &SoakGameStats::gameWon));
    }

    const MatchGame::BaseBoardServices services;
};

// Claims at each request that a power is active, so the game never gets to its next move. The name
// is handed back because the error message of the game mentions it.
struct EndlessPowers final : MatchGame::IGameCompanion {
    void Enter(MatchGame::Simulator &) override {}
    Outcome TryUse(std::string &name) override {
        name = "Endless";
        return Outcome::Active;
    }
    void OnMoveComplete(bool) override {}
    std::vector<std::string> Names() const override { return {"Endless"}; }
};

}

TEST_F(SoakGamesTest, GoTheSameOnAnyNumberOfThreads) {
    const SoakGameInit init = InitFor(31);
    const std::string alone = Table(Play(init, 6, 1));
    EXPECT_EQ(Table(Play(init, 6, 4)), alone);
}

TEST_F(SoakGamesTest, BeginAnewWhenWhatTheyArePlayedByChanges) {
    const SoakGameInit init = InitFor(31);
    const std::string undisturbed = Table(Play(init, 6, 2));
    MatchGame::BlindGame::PrepareDefinitions(init);
    SoakGames games(2);
    for (int32_t seed = 1; seed <= 6; ++seed) {
        auto own = std::make_shared<SoakGameInit>(init);
        own->seed = own->seedAI = seed;
        games.Add(std::move(own));
    }
    // One result is taken before the interruption and kept. The other five count as open again,
    // even if some were finished already, and are played from their start after GoOnAnew. Together
    // they must give the same table as an undisturbed run.
    std::vector<SoakGameStats> results{*games.Take()};
    games.Interrupt();
    EXPECT_EQ(games.Count(), 5);
    games.GoOnAnew();
    while (const std::shared_ptr<SoakGameStats> stats = games.Take())
        results.push_back(*stats);
    EXPECT_EQ(Table(results), undisturbed);
}

// These 36 games only show that the AI plays reasonably: SimplePlayer::Greedy wins 79 % of them, too. The benchmark
// WinRates compares the two players over all levels.
TEST_F(SoakGamesTest, AreMostlyWon) {
    int32_t wins = 0;
    // Twelve levels with three seeds each make the 36 games, of which two thirds must be won.
    for (const int32_t number : {7, 12, 15, 23, 33, 41, 48, 53, 61, 68, 76, 95}) {
        SCOPED_TRACE(number);
        const std::vector<SoakGameStats> games = Play(InitFor(number), 3, 0);
        EXPECT_THAT(games, Each(testing::Field(&SoakGameStats::errorString, "")));
        wins += Wins(games);
    }
    EXPECT_GE(wins, 24) << "Of 36";
}

TEST_F(SoakGamesTest, LastAsLongAsTheyMay) {
    SoakGameInit init = InitFor(105);
    // Random moves are meant to lose this level, so that the game uses up all its moves and the
    // counts below can be compared exactly.
    init.aiQuality = MoveAISettings::AIQuality::Random;
    const SoakGameStats lost = Play(init, 1, 1)[0];
    const auto moves = static_cast<float>(init.level->MoveCount());
    EXPECT_EQ(lost.GetStat(StatType::GAME_LOST), 1);
    EXPECT_EQ(lost.GetStat(StatType::MOVES_MADE), moves);
    EXPECT_EQ(lost.GetStat(StatType::MOVES_LEFT), 0);
    EXPECT_GT(lost.GetStat(StatType::GOALS_LOSS), 0);
    EXPECT_EQ(lost.perMoveStats.size(), size_t(moves));

    init.extraMoves = 5;
    const SoakGameStats longer = Play(init, 1, 1)[0];
    // The extra moves are added to MOVES_MADE but kept out of MOVES_MADE_EXCLUDING_EXTRA. With a
    // level of 20 moves these would be 25 and 20.
    EXPECT_EQ(longer.GetStat(StatType::MOVES_MADE), moves + 5);
    EXPECT_EQ(longer.GetStat(StatType::MOVES_MADE_EXCLUDING_EXTRA), moves);
    EXPECT_EQ(longer.GetStat(StatType::DB_EXTRA_MOVES_MADE), 5);

    // The moves of a booster count as the level's own.
    init.addPreGameBoosters = [](MatchGame::Simulator &board) {
        board.SetCurrentMoveCount(board.CurrentMoveCount() + 5);
    };
    const SoakGameStats helped = Play(init, 1, 1)[0];
    // The booster's five moves and the five extra ones add up. For a level of 20 moves, 30 are
    // made in all, and 25 of them count as the level's own.
    EXPECT_EQ(helped.GetStat(StatType::MOVES_MADE), moves + 10);
    EXPECT_EQ(helped.GetStat(StatType::MOVES_MADE_EXCLUDING_EXTRA), moves + 5);
    EXPECT_EQ(helped.GetStat(StatType::LEVEL_MOVES), moves + 5);
    // Moves are numbered from 0, so moves + 4 is the last of the moves + 5 that belong to the
    // level. The loss is thus measured before the extra moves, which may still reach some goals.
    EXPECT_EQ(helped.GetStat(StatType::GOALS_LOSS),
              helped.GetMoveStats(int32_t(moves) + 4)->GetStat(SoakMoveStats::StatType::GOALS_LEFT));

    init.addPreGameBoosters = {};
    init.extraMoves = 0;
    init.isUntilWon = true;
    init.maxMoves = 8;
    const SoakGameStats tooLong = Play(init, 1, 1)[0];
    EXPECT_TRUE(tooLong.maxMovesReached);
    // The limit is noticed only once it has been passed, so with 8 allowed a ninth move is made.
    EXPECT_EQ(tooLong.GetStat(StatType::MOVES_MADE), 9);

    init.isOnlyLoaded = true;
    const SoakGameStats loaded = Play(init, 1, 1)[0];
    EXPECT_TRUE(loaded.gameWon());
    // No move was counted, so the statistic still has its initial -1 and not 0.
    EXPECT_EQ(loaded.GetStat(StatType::MOVES_MADE), -1);
}

// Extra moves aren't used if the last move wins.
TEST_F(SoakGamesTest, CanBeWonWithTheLastMove) {
    SoakGameInit init = InitFor(2);
    // With its strategy, the AI would play differently when it has fewer moves.
    init.useAIStrategy = false;
    const SoakGameStats quick = Play(init, 1, 1)[0];
    ASSERT_TRUE(quick.gameWon());
    // First finds out how many moves the win takes, then gives the level exactly that many. The
    // same seeds then win with the very last move.
    const auto needed = static_cast<int32_t>(quick.GetStat(StatType::MOVES_MADE));
    // A copy, so that the loaded level keeps its own number of moves for other games. It must live
    // until the game below has been played.
    const Owned<Tarrowby::LevelDefinition> shorter = CopyOf(*Load<Tarrowby::LevelDefinition>("levels/002"));
    shorter->modelPrototype.movesLeft = needed;
    init.level = shorter.get();
    init.extraMoves = 5;
    // Each move that is left would add a million points.
    init.movesLeftScores = {0, 1'000'000, 2'000'000, 3'000'000, 4'000'000, 5'000'000};
    const SoakGameStats won = Play(init, 1, 1)[0];
    EXPECT_EQ(won.GetStat(StatType::MOVES_MADE), needed);
    EXPECT_EQ(won.GetStat(StatType::GAME_WON), 1);
    EXPECT_EQ(won.GetStat(StatType::GAME_WON_DB), -1);
    EXPECT_EQ(won.GetStat(StatType::MOVES_LEFT), 0);
    // The list is indexed by the moves left, so five extra moves left over would bring five
    // million points. A score below one million shows that none was paid.
    EXPECT_LT(won.GetStat(StatType::SCORE), 1'000'000);
    // Pieces that go off after the win, for the moves left, don't count as broken by a move.
    constexpr auto broken = SoakMoveStats::StatType::PIECES_BROKEN;
    // The quick game may have had moves left that set off pieces after the win, while the shorter
    // one had none. Equal numbers show that those pieces are kept apart.
    EXPECT_EQ(quick.perMoveStats.back().GetStat(broken), won.perMoveStats.back().GetStat(broken));
}

TEST_F(SoakGamesTest, AreLostWhenTheyCannotGoOn) {
    SoakGameInit init = InitFor(2);
    // A function rather than an object, so that each game can make a companion of its own.
    init.companions = [] { return std::make_unique<EndlessPowers>(); };
    const SoakGameStats endless = Play(init, 1, 1)[0];
    EXPECT_EQ(endless.errorString, MatchGame::BlindGame::TellOfEndless("Endless"));
    EXPECT_EQ(endless.GetStat(StatType::GAME_LOST), 1);

    // Without this the endless power would end the next game before the lack of moves could.
    init.companions = {};
    // No move can be found without this.
    init.availableBoardMovesHelperDefinition = nullptr;
    const SoakGameStats stuck = Play(init, 1, 1)[0];
    EXPECT_TRUE(stuck.noValidMoveFound);
    EXPECT_EQ(stuck.GetStat(StatType::GAME_LOST), 1);
}

// Shows that clearing the games doesn't wait for them to be played out. The games are made so long
// that none can finish by itself: random moves, played until won, with a limit of 100,000.
TEST_F(SoakGamesTest, EndWithinAMove) {
    struct CountingPowers final : MatchGame::IGameCompanion {
        explicit CountingPowers(std::atomic<int> &moves) : moves(moves) {}
        void Enter(MatchGame::Simulator &) override {}
        Outcome TryUse(std::string &) override { return Outcome::None; }
        void OnMoveComplete(bool) override {
            ++moves;
            moves.notify_one();
        }
        std::atomic<int> &moves;
    };
    // Declared before the games, whose companions refer to it, and so destroyed after them.
    std::atomic<int> moves = 0;
    SoakGameInit init = InitFor(15);
    init.isUntilWon = true;
    init.maxMoves = 100'000;
    init.aiQuality = MoveAISettings::AIQuality::Random;
    init.level = Load<MatchGame::AbstractLevelDefinition>("levels/105");
    init.companions = [&moves] { return std::make_unique<CountingPowers>(moves); };
    MatchGame::BlindGame::PrepareDefinitions(init);
    SoakGames games(2);
    for (int32_t i = 0; i < 5; ++i)
        games.Add(std::make_shared<SoakGameInit>(init));
    // Blocks until the count is no longer 0, so at least one game is in the middle of its moves
    // when the games are held.
    moves.wait(0);
    games.Hold(true);
    const int whenHeld = moves;
    EXPECT_EQ(games.TryTake(), nullptr);
    games.Clear();
    // Each thread may complete the move it is in, but must not begin another. With two threads, at
    // most two moves are added after the count was read.
    EXPECT_LE(moves, whenHeld + games.ThreadCount());
    EXPECT_EQ(games.Count(), 0);
    // With no games left, Take returns null at once instead of waiting for a result.
    EXPECT_EQ(games.Take(), nullptr);
}

}
