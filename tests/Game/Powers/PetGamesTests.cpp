#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/ViewsModule.h"
#include "BoardPowers/PowerEvents.h"
#include "Game/LevelNumbers.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/PresentedPower.h"
#include "Game/PresentedLevel.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Hostside/StageFixture.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

#include <cstdlib>

// Plays each game twice, with the same pet, seed and moves: by the rules alone, and on a board that shows everything.
// Both have to go the same way. For more than a few moves:
//
//     PET_GAME_MOVES=30 ./test PetGames

using namespace MatchGame;
using namespace BoardPowers;

namespace Tarrowby {
namespace {

struct PetAndLevel {
    std::string_view pet;
    // From this level on, there are often pieces that charge the pet.
    int32_t firstLevel;
};
void PrintTo(const PetAndLevel &value, std::ostream *out) { *out << value.pet; }

// Here, 3 pieces are enough to charge the pet, and it acts as soon as it is charged.
struct PetGamesTest : StageTest, testing::WithParamInterface<PetAndLevel> {
    PetGamesTest() {
        Norvex::Services::Event()->AddEventHandler<PowerFinishedEvent>([this] { ++acts; });
        for (const Ref<PowerModuleDefinition> &module : power->modules) {
            if (auto *charging = dynamic_cast<ChargingModuleDefinition *>(module.Get()))
                charging->count = 3;
        }
    }

    // Plays up to this number of moves, the same on both boards. Stops early if the level is over.
    void Play(int32_t level, int32_t seed, int32_t moves) {
        // The frame rate must not matter, so each seed has another one.
        frame = TimeSpan::FromMilliseconds(100 + seed % 4 * 70);
        const Ref<LevelDefinition> definition = LevelNumbered(level);
        const BoardInit init{.seed = seed, .moveCount = definition->MoveCount(), .gameMode = definition->GameMode()};
        LevelSimulator alone(*definition, init);
        Simulator &rules = *alone.CurrentBoard()->simulator;
        const BlindPower blind(FindPetSupply(GetParam().pet), GamePowers());
        const std::unique_ptr<IGameCompanion> companion = blind.Companions()();
        companion->Enter(rules);

        const PresentedLevel shown(*definition, seed, init);
        int32_t score = 0;
        shown.Rules().onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });
        shownPower.Enter(shown.Board());

        for (const bool enters : {true, false}) {
            for (Simulator *board : {&rules, &shown.Rules()})
                board->InjectInput<GameEntranceInput>("Test", enters);
            if (enters)
                ResolveBoth(rules, shown.Board());
        }
        SimplePlayer player(SimplePlayer::Random, seed);
        for (int32_t move = 0; move < moves && !shown.IsOver() && !HasFailure(); ++move) {
            const auto choice = player.ChooseMove(rules);
            if (!choice)
                break;
            for (Simulator *board : {&rules, &shown.Rules()})
                SimplePlayer::Make(*choice, *board);
            ResolveBoth(rules, shown.Board());
            if (shown.IsOver())
                break;
            companion->OnMoveComplete(false);
            std::string used;
            companion->TryUse(used);
            LetActShown();
            ASSERT_EQ(DescribeBoard(shown.Rules().Board()), DescribeBoard(rules.Board())) << "After move " << move;
            shown.ExpectViewsInPlace();
            ASSERT_EQ(score, alone.GetCurrentScore());
        }
        shownPower.Leave();
    }

    const Ref<PowerDefinition> power = FindPetSupply(GetParam().pet).powerDefinition;
    // How often the pet has acted on the shown board. The other board, which has no views, isn't counted, as it sends
    // no PowerFinishedEvent.
    int acts = 0;

private:
    void ResolveBoth(Simulator &rules, BoardController &shown) {
        rules.Resolve("Test", &rules.CountingQueue());
        bool isShown = false;
        shown.Resolve("Test", [&](bool) { isShown = true; });
        for (int frames = 0; frames < 5000 && !isShown; ++frames)
            Step(1, frame);
        ASSERT_TRUE(isShown);
    }
    void LetActShown() {
        int waited = 0;
        for (; waited < 500 && !shownPower.HasActed(); ++waited)
            Step(1, frame);
        ASSERT_LT(waited, 500) << "It is charged, and does not act";
    }

    PresentedPower shownPower{power};
    TimeSpan frame;
};

}

TEST_P(PetGamesTest, GoAsTheRulesPlayThemAlone) {
    const BaseBoardServices services;
    const char *wanted = std::getenv("PET_GAME_MOVES");
    std::vector<int> levels = LevelNumbers();
    std::erase_if(levels, [](int level) { return level < GetParam().firstLevel; });
    for (int32_t game = 0; game < 100 && !HasFailure(); ++game) {
        const int32_t level = levels[game % levels.size()];
        SCOPED_TRACE(Format("Level {0}, game {1}", level, game));
        Play(level, game, wanted ? std::atoi(wanted) : 3);
    }
    EXPECT_GT(acts, 30) << "It has hardly acted";
}

// A missing part must not make the game hang or keep the board locked.
TEST_P(PetGamesTest, GoOnWhereAPartOfThePowerIsMissing) {
    const BaseBoardServices services;
    const auto play = [this](const std::string &missing) {
        SCOPED_TRACE(missing);
        Play(GetParam().firstLevel, 1, 2);
    };
    const std::vector<Ref<PowerModuleDefinition>> modules = power->modules;
    for (const Ref<PowerModuleDefinition> &module : modules) {
        std::erase(power->modules, module);
        play(module->Name());
        power->modules = modules;
        auto *views = dynamic_cast<ViewsModuleDefinition *>(module.Get());
        const std::vector<ViewEntry> prototypes = views ? views->viewPrototypes : std::vector<ViewEntry>();
        for (const ViewEntry &prototype : prototypes) {
            std::erase_if(views->viewPrototypes, [&](const ViewEntry &entry) { return entry.id == prototype.id; });
            play(prototype.id->Name());
            views->viewPrototypes = prototypes;
        }
    }
    TakeErrors();
}

// Such games run on other threads, perhaps while the game is starting, so they must not ask for its services.
TEST_P(PetGamesTest, AskNoServicesInTheBackground) {
    const BaseBoardServices services;
    bool isAsked = false;
    Norvex::Services::Container().BindFromMethod<Norvex::ConfigService>([&isAsked](const Type &) {
        isAsked = true;
        return nullptr;
    });
    const BlindPower blind(FindPetSupply(GetParam().pet), GamePowers());
    PlayGames(*LevelNumbered(GetParam().firstLevel), SimplePlayer::Greedy, 3, 1, 1, blind.Companions());
    EXPECT_GT(blind.UseCount(), 0);
    EXPECT_FALSE(isAsked);
}

INSTANTIATE_TEST_SUITE_P(All, PetGamesTest,
                         testing::Values(PetAndLevel{"Fox", 11}, PetAndLevel{"Owl", 24}, PetAndLevel{"Hedgehog", 37},
                                         PetAndLevel{"Frog", 58}, PetAndLevel{"Cat", 79}));

}
