#include "Game/Events/HudEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(LevelHudOpenedEvent, "Tarrowby.LevelHudOpenedEvent")
DESCRIBED_TYPE(LevelHudClosedEvent, "Tarrowby.LevelHudClosedEvent")
DESCRIBED_TYPE(HapticsReintegrationCompletedEvent, "Tarrowby.HapticsReintegrationCompletedEvent")
DESCRIBED_TYPE(IslandCanvasShowEvent, "Tarrowby.IslandCanvasShowEvent")

}
