#pragma once

#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

namespace LevelEditor {

// The root of the workbench's scene.
class PexlarConfigInjector : public Component {
public:
    Transform *GameContextTransform() const { return gameContext.Get(); }
    Transform *GenericContextTransform() const { return genericContext.Get(); }
    EventSystem *GameContextEventSystem() const { return gameContextEventSystem.Get(); }

    // Of the game's view; the hook that prepares the game sets it.
    Ref<Camera> gameContextCamera;

    static void Describe(TypeDescription<PexlarConfigInjector> type);

private:
    Ref<PexlarConfig> config;
    Ref<Transform> gameContext;
    Ref<Transform> genericContext;
    Ref<EventSystem> gameContextEventSystem;
};

}
