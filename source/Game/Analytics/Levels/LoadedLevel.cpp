/*
 * Finds the level being played and its figures for analytics. Nothing is cached, so each call
 * looks up the services again.
 */
#include "Game/Analytics/Levels/LoadedLevel.h"

#include "Game/Analytics/Levels/LevelAnalyticsEventsHandler.h"
#include "Game/Levels/LevelStateManager.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::ServiceRef;

bool LoadedLevel::IsThere() { return LevelStateManager::IsInLevel(); }

Simulator *LoadedLevel::Simulator() {
    const ServiceRef<ILevelManager> levels;
    // Manager, controller and board may each be missing, and a gap at any step ends in null.
    IBoardController *const controller = levels ? levels->GetBoardController() : nullptr;
    BoardController *const board = controller ? controller->CurrentBoard() : nullptr;
    return board ? &board->GetSimulator() : nullptr;
}

// Returns a reference, so callers have no null to test, unlike with Simulator().
const LevelAnalyticsEventsHandler &LoadedLevel::Figures() {
    return Require(ServiceRef<IAnalyticsEventHandler>()->GetAdapter<LevelAnalyticsEventsHandler>(),
                   "handler of level analytics");
}

}
