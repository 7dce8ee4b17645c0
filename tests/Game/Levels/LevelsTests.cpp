/*
 * Loads level definitions and checks them by playing whole games, by driving single boards through
 * their simulators, or by comparing their data. LevelsTest runs its tests once for each share of
 * the levels; ForEachLevel loads the share's levels one by one and hands each to the test's
 * lambda. LevelAuthoringTest works on level texts instead: the guide's example, copies of it with
 * one fault each, and a tiny board written inline. Where a test drives a board itself, it injects
 * an input first, and the Resolve after it carries the input out.
 */
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/PowerDefinition.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/BlindPowers.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Game/LevelNumbers.h"
#include "Hostside/ContentFixture.h"

using namespace Tarrowby;
using namespace MatchGame;

namespace {

// The levels as they are delivered. The fixture reports whatever is wrong with their files.
struct LevelsTest : StageTest, testing::WithParamInterface<int> {
    // A level that doesn't load ends the loop, so the rest of the share goes unchecked in that
    // run. A failed ASSERT inside the lambda only leaves the lambda, and the loop goes on with the
    // next level. The trace adds the level's number to failures from either place.
    void ForEachLevel(const std::function<void(Tarrowby::LevelDefinition &level)> &check) {
        for (const int number : LevelsOfShare(GetParam())) {
            SCOPED_TRACE(Format("Level {0}", number));
            const auto level =
                ContentLoader::Current().Load<Tarrowby::LevelDefinition>(Format("levels/{0:000}", number));
            ASSERT_TRUE(level);
            check(*level);
        }
    }
};

TEST_P(LevelsTest, ArePlayedToTheirEnd) {
    ForEachLevel([](Tarrowby::LevelDefinition &level) {
        EXPECT_TRUE(level.ActiveBoardState()->Validate());
        EXPECT_TRUE(level.Check(ContentLoader::Current()));
        EXPECT_GT(level.MoveCount(), 0);
        EXPECT_EQ(level.modelPrototype.scores.size(), 3u);
        EXPECT_TRUE(std::is_sorted(level.modelPrototype.scores.begin(), level.modelPrototype.scores.end()));

        // These games have to come before SetMoveCount, which changes the same level object: they
        // run with the level's own move count, the greedy game below with 100.
        EXPECT_NO_THROW(PlayGames(level, SimplePlayer::Random, 3, 1));
        level.SetMoveCount(100);
        EXPECT_EQ(PlayGames(level, SimplePlayer::Greedy, 1, 1).wins, 1) << "With enough moves it can be won";
    });
}

TEST_P(LevelsTest, AskForWhatTheirPopupsShow) {
    ForEachLevel([](Tarrowby::LevelDefinition &level) {
        LevelSimulator game(level, {});
        // Goals are paired by their detector, not by their position in the two lists.
        const std::vector<BlockGoal> &authored = level.ActiveBoardState()->blockGoalSet.Goals();
        for (const BlockGoal &goal : game.CurrentBoard()->simulator->GetBlockGoalSet()->Goals()) {
            // The rules compute this count from the glazed cells. The level's file has to give the same number.
            if (goal.blockDetector->Detect(NameId("Glaze"), 0)) {
                EXPECT_EQ(goal.count,
                          std::ranges::find(authored, goal.blockDetector, &BlockGoal::blockDetector)->count);
            }
        }
    });
}

TEST_P(LevelsTest, SpecialsGoOffAtTheEnd) {
    ForEachLevel([](Tarrowby::LevelDefinition &level) {
        LevelSimulator game(level, {});
        Simulator &board = *game.CurrentBoard()->simulator;
        // One of each kind, beside each other in a row of the board.
        const std::array kinds{NameId("LineHorizontal"), NameId("LineVertical"), NameId("Bomb"), NameId("Rainbow")};
        // The four specials take the cells of the first four movable pieces found. The assertion
        // keeps pieces[i] within the list on a board with fewer.
        Blocks pieces;
        board.Board().GetBlocksWithName(NameId("Piece"), pieces, std::array{Properties::Key::Movable});
        ASSERT_GE(pieces.size(), kinds.size());
        for (size_t i = 0; i < kinds.size(); i++)
            board.Board().SetBlockModel(pieces[i]->cubeKey,
                                        &board.Board().GetBlockDefinition(kinds[i])->CreateModel(0, board.Board()));
        // The end of the level is only queued as an input here. Resolve sets the specials off, and
        // it has to return true before the board is searched for what is left.
        board.InjectInput<LevelEndInput>("Test", true);
        EXPECT_TRUE(board.Resolve("Test"));
        // Specials that can't move may be left, such as those under ice: the test ends the level before the ice is
        // broken.
        for (const NameId kind : kinds) {
            Blocks left;
            board.Board().GetBlocksWithName(kind, left, std::array{Properties::Key::Movable});
            EXPECT_TRUE(left.empty()) << kind.Text();
        }
    });
}

TEST_P(LevelsTest, NothingCountsBeforeTheFirstMove) {
    ForEachLevel([](Tarrowby::LevelDefinition &level) {
        // Five seeds give each level several starting boards, as a board that breaks something by
        // itself may come up with one seed and not with another.
        for (int32_t seed = 1; seed <= 5; seed++) {
            LevelSimulator game(level, {.seed = seed});
            Simulator &board = *game.CurrentBoard()->simulator;
            // Read before the entrance is injected, so that whatever the board does while it is
            // resolved would show up as a difference.
            const int32_t wanted = board.GetBlockGoalSet()->TotalGoalCount();
            board.InjectInput<GameEntranceInput>("Test", true);
            game.Resolve("Test");
            EXPECT_EQ(board.GetBlockGoalSet()->TotalGoalCount(), wanted) << "With the seed " << seed;
            EXPECT_EQ(game.GetCurrentScore(), 0) << "With the seed " << seed;
        }
    });
}

// Range leaves out its end, so the shares are numbered from 0 to sharesOfLevels - 1, and each
// number reaches LevelsOfShare through GetParam.
INSTANTIATE_TEST_SUITE_P(Shares, LevelsTest, testing::Range(0, sharesOfLevels));

using FirstLevelsTest = StageTest;

TEST_F(FirstLevelsTest, RandomMovesMostlyWinThem) {
    // The numbers are the least wins out of 100 games: 90 on the first level, about two thirds on
    // the next two.
    for (const auto &[name, wins] : {std::pair("levels/001", 90), {"levels/002", 67}, {"levels/003", 67}}) {
        const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>(name);
        EXPECT_GE(PlayGames(*level, SimplePlayer::Random, 100, 1).wins, wins) << name;
    }
}

using SimulatedLevelsTest = StageTest;

TEST_F(SimulatedLevelsTest, GoByTheBaseConfiguration) {
    const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/049");
    // Played before the services below exist. Both batches get the same arguments, so the services
    // object, which has to live until the second batch is over, is all that differs between them.
    const LevelGames unconfigured = PlayGames(*level, SimplePlayer::Random, 5, 1);
    const BaseBoardServices services;
    EXPECT_GT(PlayGames(*level, SimplePlayer::Random, 5, 1).goalsLeft.at("Sugar"), unconfigured.goalsLeft.at("Sugar"))
        << "The goal grows with what the ovens spill";
}

// Reads the example level from the designers' guide, and links the game's content into the test's folder.
struct LevelAuthoringTest : ContentTest {
    // create_symlink throws if the name is taken, so the loader's root must not yet have entries
    // named like those in the content folder.
    LevelAuthoringTest() {
        for (const auto &entry : std::filesystem::directory_iterator(content))
            std::filesystem::create_symlink(entry.path(), ContentLoader::Current().Root() / entry.path().filename());
        const std::string guide = ReadFile(content / "levels/README.md");
        // The text searched for has nine characters and the brace is the last of them, so adding 8
        // lands on the brace: a fence found at 100 makes the example start at 108. It ends just
        // before the closing fence.
        const size_t start = guide.find("```json\n{") + 8;
        example = guide.substr(start, guide.find("```", start) - start);
    }

    // Absolute because the links above point to paths below it, and a relative target would be
    // looked up from the folder of the link.
    static inline const std::filesystem::path content = std::filesystem::absolute("content");
    std::string example;
};

TEST_F(LevelAuthoringTest, TheExampleCanBeWon) {
    const auto *level = Load<Tarrowby::LevelDefinition>("Example", example);
    ASSERT_TRUE(level && level->Check(ContentLoader::Current()));
    EXPECT_GT(PlayGames(*level, SimplePlayer::Greedy, 3, 1).wins, 0);
}

TEST_F(LevelAuthoringTest, GamesWithoutALegalMoveAreCounted) {
    // The board is a single row of two cells. All three games have to be counted as stuck,
    // although the level allows nine moves.
    const auto *level = Load<Tarrowby::LevelDefinition>("Narrow", R"({"type": "Tarrowby.LevelDefinition",
        "modelPrototype": {"movesLeft": 9}, "boardStateDefinition": "#board",
        "#board": {"type": "MatchGame.BoardStateDefinition", "boardDefinition": "board/Rules",
            "colorFactory": "board/FourColours", "definitions": ["board/Legend"],
            "boardModel": {"layers": [[], ["**"]], "tileRows": ["vv"]}}})");
    EXPECT_EQ(PlayGames(*level, SimplePlayer::Random, 3, 1).withoutLegalMove, 3);
}

TEST_F(LevelAuthoringTest, AFaultNamesItsLineAndTheLevelIsRefused) {
    // Each row gives a text from the guide's example, its faulty replacement, and a part of the
    // message expected for it. The first text must stay in the example, so a change to the guide
    // may need one here.
    const struct {
        std::string right, wrong, told;
    } faults[] = {{"1****1", "1**?*1", "a letter that stands for nothing: ?"},
                  {"vvvvvv", "vvxvvv", "a letter that stands for nothing: x"},
                  {"..xx..", "..xx...", "The row has 7 cells, the others 6"},
                  {"SpoonBooster", "SpoonBoster", "no booster \"SpoonBoster\""},
                  {"count", "cuont", "cuont"},
                  {"FourColours", "NoColours", "board/NoColours"}};
    for (int number = 0; const auto &[right, wrong, told] : faults) {
        const size_t place = example.find(right);
        const auto line = std::count(example.begin(), example.begin() + place, '\n') + 1;
        // Every fault gets a name of its own, such as Faulty0, since the message is expected to
        // begin its location with that name.
        const std::string name = Format("Faulty{0}", number++);
        const auto *level =
            Load<Tarrowby::LevelDefinition>(name, std::string(example).replace(place, right.size(), wrong));
        EXPECT_FALSE(level->Check(ContentLoader::Current())) << wrong;
        // AllOf within Contains asks for the location and the reason in one and the same message,
        // not spread over two.
        EXPECT_THAT(TakeErrors(),
                    testing::Contains(testing::AllOf(testing::HasSubstr(Format("{0}.json:{1}: ", name, line)),
                                                     testing::HasSubstr(told))));
    }
}

struct LevelListTest : StageTest {
    // The food that charges the pet.
    static const BlockDetector &FoodOf(const DataAsset &pet) {
        // Searches the modules of the pet's power in order, and the first charging module decides.
        // A pet without one ends in the exception below, which fails the test instead of passing
        // the pet over.
        for (const auto &module : FindPetSupply(pet.Name()).powerDefinition->modules) {
            if (const auto *charging = dynamic_cast<const BoardPowers::ChargingModuleDefinition *>(module.Get()))
                return *charging->blockDetector;
        }
        throw MissingReferenceError(pet.Name());
    }
};

TEST_F(LevelListTest, EachLevelSuggestsPetsThatItFeeds) {
    using Pieces = BlockModelFactoryDefinitionOf<RandomBlockModelFactory>;
    for (const int number : LevelNumbers()) {
        const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>(Format("levels/{0:000}", number));
        // The cast to a reference throws std::bad_cast if a level's colour factory is of another
        // kind.
        const auto &pieces = dynamic_cast<const Pieces &>(*level->ActiveBoardState()->colorFactory).prototype.blocks;
        const std::vector<SuggestedPet::PetData> &pets = level->modelPrototype.suggestedPets.suggested;
        // The first pet comes at level 11.
        EXPECT_EQ(pets.empty(), number < 11)
            << "The modelPrototype of level " << number << " needs \"suggestedPets\", as its neighbours have";
        for (const SuggestedPet::PetData &pet : pets) {
            const BlockDetector &food = FoodOf(*pet.definition);
            // One piece that the food detector accepts is enough, whatever its weight.
            EXPECT_TRUE(std::ranges::any_of(pieces,
                                            [&](const RandomBlockModelFactory::BlockWeight &piece) {
                                                // Only the first variant of each piece is tried.
                                                return bool(food.Detect(piece.block.blockDefinition->Id(),
                                                                        piece.block.FirstVariantIndex()));
                                            }))
                << pet.definition->Name() << " on level " << number;
        }
    }
}

TEST(LevelModelTest, StarsAndBoosters) {
    Tarrowby::LevelDefinition level;
    level.modelPrototype.scores = {1000, 2000, 3000};
    // A threshold counts as reached at exactly its score: 999 gives no star, 1000 gives one, and
    // 2500 stays at two until 3000.
    for (const auto &[score, stars] : {std::pair(999, 0), {1000, 1}, {2500, 2}, {3000, 3}})
        EXPECT_EQ(level.modelPrototype.GetStarsWithScore(score), stars);
    // Star counts outside 1 to 3 give 0, so 4 doesn't fall back to the score for three stars.
    for (const auto &[stars, score] : {std::pair(-1, 0), {0, 0}, {3, 3000}, {4, 0}})
        EXPECT_EQ(level.modelPrototype.GetScoreWithStars(stars), score);

    level.modelPrototype.pregameBoosters = {"BombBreakerBooster", "ColumnBreakerBooster"};
    level.modelPrototype.boosters = {"SpoonBooster", "PlusTwoMovesBooster"};
    for (const char *allowed : {"BeeBooster", "ColumnBreakerBooster", "SpoonBooster"})
        EXPECT_TRUE(level.IsBoosterAllowedInLevel(allowed)) << allowed;
    // ColumnBreakerBooster was allowed above, while BombBreakerBooster stood beside it in the
    // list, and is refused once it stands alone. PlusTwoMovesBooster is refused although the
    // level's boosters still name it.
    level.modelPrototype.pregameBoosters = {"ColumnBreakerBooster"};
    for (const char *refused : {"", "ColumnBreakerBooster", "PlusTwoMovesBooster", "Other"})
        EXPECT_FALSE(level.IsBoosterAllowedInLevel(refused)) << refused;
}

}
