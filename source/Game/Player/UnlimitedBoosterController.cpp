/*
 * Collects booster names from EnableUnlimitedBooster events until LevelUnloadComplete clears them
 * all, and answers IsActive from that set.
 */
#include "Game/Player/UnlimitedBoosterController.h"

#include "Game/Events/BoosterEvents.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

UnlimitedBoosterController::UnlimitedBoosterController() {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<EnableUnlimitedBooster>(this, &UnlimitedBoosterController::OnEnable);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &UnlimitedBoosterController::OnLevelUnloadComplete);
}

void UnlimitedBoosterController::OnEnable(EnableUnlimitedBooster &event) {
    // Enabling a booster twice leaves one entry, and one unload ends it.
    active.insert(event.boosterName);
    // Called after the insert, so the callback already finds the booster active.
    if (event.onComplete)
        event.onComplete();
}

void UnlimitedBoosterController::Describe(TypeDescription<UnlimitedBoosterController> type) { type.Constructor<>(); }
DESCRIBED_TYPE(UnlimitedBoosterController, "Tarrowby.UnlimitedBoosterController")

}
