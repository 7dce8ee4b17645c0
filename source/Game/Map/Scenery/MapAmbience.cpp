/*
 * Switches the map's sounds on and off by checking on every update. The level events only set
 * isInLevel; OnUpdate combines it with the player's sound setting, so a change of either takes
 * effect at the next update.
 */
#include "Game/Map/Scenery/MapAmbience.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

void MapAmbience::OnCreated() {
    Norvex::Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &MapAmbience::OnLevelLoaded);
    Norvex::Services::Event()->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &MapAmbience::OnLevelUnloaded);
}

void MapAmbience::OnUpdate() {
    if (sounds)
        sounds->SetActive(!isInLevel && Norvex::Services::Sound()->SoundOn());
}

void MapAmbience::Describe(TypeDescription<MapAmbience> type) { type.Base<Component>().Fields<&MapAmbience::sounds>(); }

DESCRIBED_TYPE(MapAmbience, "Tarrowby.MapAmbience")

}
