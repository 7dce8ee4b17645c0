#include "Game/Events/TrackedEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(AppInitEndEvent, "Tarrowby.AppInitEndEvent")
DESCRIBED_TYPE(GameAchievementEvent, "Tarrowby.GameAchievementEvent")
DESCRIBED_TYPE(RoundEndEvent, "Tarrowby.RoundEndEvent")
DESCRIBED_TYPE(TBGameItemBuyEvent, "Tarrowby.TBGameItemBuyEvent")

}
