#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace MatchGame {
struct LevelLoadComplete;
struct LevelUnloadComplete;
}

namespace Tarrowby {

// Keeps the object with the map's sounds active, except during a level and while the player has sounds switched off.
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
