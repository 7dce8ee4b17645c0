#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

#include <functional>

namespace Tarrowby::AppUpdate {

// Restarts the game without the player closing it, by a request to the native side. If the native side then loads a
// scene with this component, the component takes the running game down, a step in each frame, and loads the first
// scene. A GameHost restarts the game in its own way.
class SoftReset final : public Component {
public:
    // Whether this launch follows a soft reset, or another has been asked for since.
    static bool LastLaunchWasSoftReset();
    static void PerformSoftReset(bool forceDoNoSaveState = false);

    // --- The steps of taking a game down. A frame should pass between them. ---

    // Ends all root objects but those that the system needs, and those that isKept accepts.
    static void EndObjects(const std::function<bool(const SceneObject &root)> &isKept);
    // Ends all services, and the downloaded bundles with all that came out of them.
    static void EndServices(const Action &unloadContent);
    // Resets what else the game has left behind in the process.
    static void ResetStatics();

    static void Describe(TypeDescription<SoftReset> type);

protected:
    void OnStart() override { StartRoutine(TearDownAndReload()); }

private:
    Routine TearDownAndReload();
};

}
