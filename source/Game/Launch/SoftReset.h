#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

#include <functional>

namespace Tarrowby::AppUpdate {

// Restarts the game without the player closing it. The request goes to the native side; where that answers with a scene
// that has this component, the component takes the running game down, a step in each frame, and loads the first scene.
// A GameHost does it in its own way.
class SoftReset final : public Component {
public:
    // This launch follows such a restart, or one has been asked for since.
    static bool LastLaunchWasSoftReset();
    static void PerformSoftReset(bool forceDoNoSaveState = false);

    // --- The steps of taking a game down. A frame should pass between them. ---

    // Ends all root objects but those that the system needs, and those that fit.
    static void EndObjects(const std::function<bool(const SceneObject &root)> &isKept);
    // All services, and the downloaded bundles with all that came out of them.
    static void EndServices(const Action &unloadContent);
    // What else the game has left behind in the process.
    static void ResetStatics();

    static void Describe(TypeDescription<SoftReset> type);

protected:
    void OnStart() override { StartRoutine(TearDownAndReload()); }

private:
    Routine TearDownAndReload();
};

}
