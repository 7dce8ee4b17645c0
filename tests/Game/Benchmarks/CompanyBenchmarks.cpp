/*
 * Measures the frames of whole turns in the running game, with everything that stands beside the
 * board. LevelInCompany launches the game and goes through the map and the popup before the level
 * until the player may move. TurnsInCompany then lets a random player make moves through posted
 * touches until the level counts as over. It collects the time of each frame from all turns, and
 * makes its counters from that list.
 */
#include "Game/Benchmarks/RunningGame.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Player/User.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Presentation/BoardController.h"

#include "BoardPowers/IPowerManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/Input.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <numeric>

namespace Tarrowby {

namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// A level in the running game, with the chef and a pet beside its board.
class LevelInCompany {
public:
    explicit LevelInCompany(int32_t level) {
        // The game member already exists here, but no frame has been played by this constructor.
        // The handler has to be added before the first PlayUntil, as the settings must hold before
        // the map is reached.
        Norvex::RootProjectContext::OnAppInitialized().Add([level] {
            Services::Config()->Get<GameConfig>()->TutorialEnabled = false;
            ServiceRef<Norvex::ITutorialManager>()->SetEnabled(false);
            // A popup that comes by itself could cover the one that is awaited below, and
            // PlayUntil would give up.
            Services::Config()->Get<PopupSequenceConfig>()->FromObject(
                Dictionary{{"MapIdle", Dictionary{{"limitPerExecution", true}}},
                           {"PreLevel", Dictionary{{"limitPerExecution", true}}}});
            ServiceRef<User>()->SetUnlockedLevel(level);
        });
        PlayUntil([] {
            // In the first frames there may be no controller yet, so it is looked up in a way that
            // allows for null.
            const auto *flow = Services::Container().ResolveOpt<GameController>();
            return flow && flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
        });
        ServiceRef<GameController>()->PlayLevel(level);
        PlayUntil([] {
            const Norvex::AbstractPopup *popup = Services::Popup()->CurrentPopup();
            // The right popup must also have finished appearing before it is answered.
            return popup && popup->Config()->type == CanvasViewType::PRE_LEVEL && popup->IsShowing();
        });
        Services::Popup()->CurrentPopup()->Affirmative();
        PlayUntil([] { return IsPlayersTurn(); });
        // Without the pet or the chef, the frames would have less to do, and the figures would
        // look better than they are.
        if (ServiceRef<IPowerManagerService>()->Manager()->ActivePowers().empty() || !SceneObject::Find("Chef"))
            throw InvalidOperationError("Somebody is missing beside the board");
        PlayFrames(120);
    }

    // Makes a move, and returns how many milliseconds each frame of the turn took.
    std::vector<double> MakeMove(MatchGame::SimplePlayer &player) {
        // An empty result means that no move was found, which ends the caller's loop. Any other
        // turn has at least three times, one for each touch.
        std::vector<double> times;
        const auto move = player.ChooseMove(Board().GetSimulator());
        if (!move)
            return times;
        // Turns the cell into a point on the screen and posts the touch there, as a finger would.
        // A frame follows each phase, so that the game sees them one after the other. Only the
        // frame is timed, not the posting.
        const auto touch = [&](TouchPhase phase, const Vector2Int &cell) {
            Hostside::Input::PostTouch(
                phase, Camera::Main()->WorldToScreenPoint(Board().View().GetWorldPosition({cell, 0})).XY());
            times.push_back(TimeOfFrame());
        };
        touch(TouchPhase::Began, (*move)[0]);
        touch(TouchPhase::Moved, (*move)[1]);
        touch(TouchPhase::Ended, (*move)[1]);
        // The end of the level is checked too, since the game may then not return to the state in
        // which it takes swaps.
        while (!IsPlayersTurn() && !IsOver())
            times.push_back(TimeOfFrame());
        return times;
    }
    static bool IsOver() {
        // One remaining move already counts as the end, so the caller's loop doesn't spend the
        // last one.
        return Board().GetCurrentMoveCount() <= 1 || Board().GetSimulator().GetBlockGoalSet()->IsComplete();
    }

private:
    static MatchGame::BoardController &Board() {
        return *ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->CurrentBoard();
    }
    static bool IsPlayersTurn() {
        return ServiceRef<InputControllerService>()->InputController().InputState() == MatchGame::InputState::SWAP;
    }
    static double TimeOfFrame() {
        const double start = ThreadMilliseconds();
        PlayFrames(1);
        return ThreadMilliseconds() - start;
    }
    static void PlayUntil(const std::function<bool()> &isSo) {
        // The condition is checked before each frame, so nothing is played if it holds already.
        // After 3000 frames in vain, the exception ends a wait that could go on forever.
        for (int frames = 0; !isSo(); ++frames) {
            if (frames == 3000)
                throw InvalidOperationError("The game is stuck");
            PlayFrames(1);
        }
    }

    const RunningGame game{0};
};

// Plays whole levels with random moves, without drawing. Even in the largest cascade no frame may take longer than 4
// ms.
void TurnsInCompany(benchmark::State &state) {
    std::vector<double> all;
    for (auto _ : state) {
        // The launch and the way to the level are part of the benchmark's own time. The counters
        // below cover only the frames of turns.
        LevelInCompany level(int32_t(state.range(0)));
        // The fixed seed makes the player's choices repeatable.
        MatchGame::SimplePlayer player(MatchGame::SimplePlayer::Random, 1);
        while (!LevelInCompany::IsOver()) {
            const std::vector<double> turn = level.MakeMove(player);
            if (turn.empty())
                break;
            all.insert(all.end(), turn.begin(), turn.end());
        }
    }
    // Puts the longest frame first. Times of 5, 4 and 3 ms give a longestFrame of 5, an over4ms of
    // 1 and a frame of 4. If no move was made, at(0) throws.
    std::ranges::sort(all, std::greater());
    state.counters["longestFrame"] = all.at(0);
    state.counters["over4ms"] = double(std::ranges::count_if(all, [](double time) { return time > 4; }));
    state.counters["frame"] = std::accumulate(all.begin(), all.end(), 0.0) / double(all.size());
    state.counters["frames"] = double(all.size());
}
BENCHMARK(TurnsInCompany)->ArgName("level")->Arg(12)->Arg(42)->Arg(70)->Iterations(1)->Unit(benchmark::kMillisecond);

}

}
