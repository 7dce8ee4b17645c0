/*
 * Two listeners subscribe to the event service as they are constructed. From then on, each state
 * change moves the current value to the previous one and stores the new. The flow's watcher then
 * passes both names to analytics and, on mobile, the log context to Crashlytics. The board's
 * watcher only keeps its numbers for readers, until the unloading of a level clears them.
 */
#include "Game/Flow/StateWatchers.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/StateActions.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Native/CrashReporter.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using Norvex::Services;

GameControllerStateWatcher::GameControllerStateWatcher() {
    Services::Event()->AddEventHandler<EnterGameControllerState>(this, &GameControllerStateWatcher::OnEnterState);
}

void GameControllerStateWatcher::OnEnterState(EnterGameControllerState &event) {
    // Entering "Wait for Input" after "Map" leaves "Map" as the previous name. This comes first,
    // since the analytics parameters below are built from both members.
    previousStateName = std::exchange(currentStateName, event.StateName);
    // Without a client the parameters are skipped, but the names above are kept all the same.
    if (const auto client = Services::Client())
        client->Analytics().PushGlobalParameter(
            {{"pState", WithoutSpaces(previousStateName)}, {"cState", WithoutSpaces(currentStateName)}});
    if (const Norvex::ServiceRef<Norvex::ILogContextHandler> context; Hostside::Platform::IsMobile && context)
        Norvex::FirebaseCrashlytics::SetCustomKey("context", context->GetContext());
}

LevelInputStateWatcher::LevelInputStateWatcher() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::InputStateChangeEvent>(this, &LevelInputStateWatcher::OnInputStateChange);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &LevelInputStateWatcher::OnLevelUnloaded);
}

void LevelInputStateWatcher::OnInputStateChange(MatchGame::InputStateChangeEvent &event) {
    // After the changes 0 to 1 and 1 to 2, previous holds {0, 1} and current {1, 2}.
    previous = std::exchange(current, {event.InputStateFrom, event.InputStateTo});
}

void GameControllerStateWatcher::Describe(TypeDescription<GameControllerStateWatcher> type) { type.Constructor<>(); }
void LevelInputStateWatcher::Describe(TypeDescription<LevelInputStateWatcher> type) { type.Constructor<>(); }
DESCRIBED_TYPE(GameControllerStateWatcher, "Tarrowby.GameControllerStateWatcher")
DESCRIBED_TYPE(LevelInputStateWatcher, "Tarrowby.LevelInputStateWatcher")

}
