/*
 * Subscribes to four level events on construction and passes them on as three signals, with
 * quitting and losing sharing one.
 */
#include "Game/Levels/Rounds/LevelLifeCycleManager.h"

#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

LevelLifeCycleManager::LevelLifeCycleManager() {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelLifeCycleManager::Loaded);
    // This is the event before the win, which is why listeners hear of it while the player's
    // progress is still unchanged.
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &LevelLifeCycleManager::Won);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &LevelLifeCycleManager::Lost);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &LevelLifeCycleManager::Lost);
}

void LevelLifeCycleManager::Describe(TypeDescription<LevelLifeCycleManager> type) { type.Constructor<>(); }
DESCRIBED_TYPE(LevelLifeCycleManager, "Tarrowby.LevelLifeCycleManager")

}
