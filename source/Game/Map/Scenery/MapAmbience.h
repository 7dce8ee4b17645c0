#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace MatchGame {
struct LevelLoadComplete;
struct LevelUnloadComplete;
}

namespace Tarrowby {

// Keeps the object with the sounds of the map active only while they should be heard: not while the island lies behind
// a level, and not from the moment at which the player switches sounds off.
class MapAmbience final : public Component {
public:
    static void Describe(TypeDescription<MapAmbience> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;
    void OnLevelLoaded(MatchGame::LevelLoadComplete &) { isInLevel = true; }
    void OnLevelUnloaded(MatchGame::LevelUnloadComplete &) { isInLevel = false; }

    Ref<SceneObject> sounds;
    bool isInLevel = false;
};

}
