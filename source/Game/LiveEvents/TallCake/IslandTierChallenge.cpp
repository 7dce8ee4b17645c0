/*
 * Loads the tier challenge's world: it fills the level lists, loads the unlocked level if that
 * belongs to this episode, and then has the cake redrawn.
 */
#include "Game/LiveEvents/TallCake/IslandTierChallenge.h"

#include "Game/Events/LiveEvents.h"
#include "Game/Levels/Sources/IslandLevels.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

Routine IslandTierChallenge::Load(int32_t theId) {
    SetId(theId);
    PopulateLevelLists();
    co_await LoadLevels();
}

Routine IslandTierChallenge::LoadLevels() {
    if (LevelProgression().UnlockedEpisode() == Id())
        co_await islandLevels->LoadLevel(LevelProgression().UnlockedLevel());
    // Sent after the wait for the level, and also when no level was loaded, so the cake is redrawn
    // in both cases.
    Services::Event()->Dispatch<TierChallengeCakeUpdateEvent>();
    co_await Yielders::YieldNull();
}

Routine IslandTierChallenge::EnterFlow() { co_await Yielders::YieldNull(); }

void IslandTierChallenge::Describe(TypeDescription<IslandTierChallenge> type) { type.Base<BaseLevelIsland>(); }
DESCRIBED_TYPE(IslandTierChallenge, "Tarrowby.IslandTierChallenge")

}
