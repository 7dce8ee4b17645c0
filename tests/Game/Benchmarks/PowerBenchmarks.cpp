/*
 * Measures what a pet costs: in the frames of a resting level, when its power is activated, and in
 * games played without views. The first two share RestingLevel, which launches the game, enters
 * level 10 and waits until the board takes a swap. The third launches no game, and passes the
 * companions of a BlindPower to PlayGames instead. Comparisons use ThreadMilliseconds and end up
 * in counters, while the activation is timed by the benchmark's own clock.
 */
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "Game/Benchmarks/RunningGame.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Flow/GameController.h"
#include "Game/LevelNumbers.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Player/User.h"
#include "Game/Powers/BlindPowers.h"
#include "Game/Powers/PowerManagerService.h"
#include "Game/PresentedLevel.h"
#include "Game/UI/CanvasViewType.h"
#include "MatchGame/Levels/LevelGames.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"

#include <benchmark/benchmark.h>

#include <functional>

namespace Tarrowby {

namespace {

using BoardPowers::PowerManagerDefinition;
using Norvex::ServiceRef;
using Norvex::Services;

// A level that waits for the player's move, with a pet and its power beside the board.
class RestingLevel {
public:
    explicit RestingLevel(std::string_view pet) {
        // The member game has launched with 0 frames, so this is registered before PlayUntil plays
        // the first one.
        Norvex::RootProjectContext::OnAppInitialized().Add([] {
            Services::Config()->Get<GameConfig>()->TutorialEnabled = false;
            ServiceRef<Norvex::ITutorialManager>()->SetEnabled(false);
            ServiceRef<User>()->SetUnlockedLevel(10);
        });
        PlayUntil([] {
            const auto *flow = Services::Container().ResolveOpt<GameController>();
            return flow && flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
        });
        supply->key = supply->powerDefinition = FindPetSupply(pet).powerDefinition;
        definition->supplyDefinitions = {supply.get()};
        definition->modules = GamePowers().modules;
        // Set before PlayLevel, so that the level starts with this pet as its only supply.
        dynamic_cast<PowerManagerService &>(*ServiceRef<IPowerManagerService>()).SetManager(definition->Create());

        ServiceRef<GameController>()->PlayLevel(10);
        PlayUntil([] {
            const Norvex::AbstractPopup *popup = Services::Popup()->CurrentPopup();
            return popup && popup->Config()->type == CanvasViewType::PRE_LEVEL && popup->IsShowing();
        });
        Services::Popup()->CurrentPopup()->Affirmative();
        PlayUntil(
            [] { return ServiceRef<InputControllerService>()->InputController().InputState() == InputState::SWAP; });
        // Lets 300 more frames pass, so that movement left over from the start of the level is not
        // measured.
        PlayFrames(300);
    }

    // Needs a living RestingLevel, whose constructor sets the manager.
    static BoardPowers::IPowerManager &Powers() { return *ServiceRef<IPowerManagerService>()->Manager(); }

private:
    // Checks before each frame, so a condition that already holds plays none. After 3000 frames in
    // vain it throws, so that a stuck game ends the run instead of hanging it.
    static void PlayUntil(const std::function<bool()> &isSo) {
        for (int frames = 0; !isSo(); ++frames) {
            if (frames == 3000)
                throw InvalidOperationError("The game is stuck");
            PlayFrames(1);
        }
    }

    // The order of these members matters: game comes first, so it is launched before the assets
    // are created and quits after they are gone. The definition refers to the supply, and is
    // destroyed before it.
    const RunningGame game{0};
    const Owned<BoardPowers::InfiniteSupplyDefinition> supply =
        CreateAsset<BoardPowers::InfiniteSupplyDefinition>("Pet");
    const Owned<PowerManagerDefinition> definition = CreateAsset<PowerManagerDefinition>("Powers");
};

// How much longer a frame takes while a pet waits beside the board, in microseconds: at most 10.
void WaitingPet(benchmark::State &state) {
    const RestingLevel level("Fox");
    const auto measure = [] {
        // Disturbances only add time, so the least of ten runs is the steadiest figure. A run of
        // 600 ms for 300 frames gives 2000 microseconds a frame.
        double least = std::numeric_limits<double>::max();
        for (int run = 0; run < 10; ++run) {
            const double start = ThreadMilliseconds();
            PlayFrames(300);
            least = std::min(least, (ThreadMilliseconds() - start) / 300 * 1000);
        }
        return least;
    };
    for (auto _ : state) {
        const double with = measure();
        // Both measurements use the same level, so their difference is the pet's share. The pet
        // does not come back afterwards, which is why this benchmark has a single iteration.
        RestingLevel::Powers().DeactivateActivePowers();
        const double without = measure();
        state.counters["frame"] = without;
        state.counters["pet"] = with - without;
    }
}
BENCHMARK(WaitingPet)->Iterations(1)->Unit(benchmark::kMillisecond);

// Activates a pet's power at the start of a level, in at most 5 ms.
void ActivatePet(benchmark::State &state) {
    const RestingLevel level("Fox");
    auto &levels = dynamic_cast<LevelManager &>(*ServiceRef<MatchGame::ILevelManager>());
    for (auto _ : state) {
        state.PauseTiming();
        RestingLevel::Powers().DeactivateActivePowers();
        // Gives the deactivation a frame to finish while the clock is stopped, so that only
        // ActivateUsablePowers is timed.
        PlayFrames(1);
        const auto board = std::make_shared<BoardPowers::LivePowersBoardCommunicator>(*levels.GetBoardController());
        state.ResumeTiming();
        RestingLevel::Powers().ActivateUsablePowers(board);
    }
}
BENCHMARK(ActivatePet)->Iterations(200)->Unit(benchmark::kMicrosecond);

// How fast games without views are when a pet is in the level, compared to those without a pet: at least 0.8.
void BlindGamesWithPet(benchmark::State &state, const char *pet, int32_t number) {
    const MatchGame::AbstractLevelDefinition &level = *MatchGame::LevelNumbered(number);
    const BlindPower power(FindPetSupply(pet), GamePowers());
    // Both sides play with the same level, player and numbers; only the companions differ, and {}
    // means none.
    const auto play = [&](const MatchGame::GameCompanions &companions) {
        const double start = ThreadMilliseconds();
        MatchGame::PlayGames(level, MatchGame::SimplePlayer::Greedy, 50, 1, 1, companions);
        return ThreadMilliseconds() - start;
    };
    double with = 0, without = 0;
    for (auto _ : state) {
        // The two kinds take turns in each round, so that a change in the machine's speed affects
        // both sums.
        without += play({});
        with += play(power.Companions());
    }
    // If the games take 80 ms without the pet and 100 ms with it, the speed is 0.8.
    state.counters["speed"] = without / with;
}
BENCHMARK_CAPTURE(BlindGamesWithPet, Fox, "Fox", 11)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BlindGamesWithPet, Owl, "Owl", 24)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BlindGamesWithPet, Hedgehog, "Hedgehog", 37)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BlindGamesWithPet, Frog, "Frog", 58)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BlindGamesWithPet, Cat, "Cat", 79)->Unit(benchmark::kMillisecond);

}

}
