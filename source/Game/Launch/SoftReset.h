#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

#include <functional>

namespace Tarrowby::AppUpdate {

// Restarts the game without the player closing it, by a request to the native side. If that then loads a scene with
// this component, the component ends the running game, a step in each frame, and loads the first scene. A GameHost
// restarts the game in its own way.
class SoftReset final : public Component {
public:
    // Whether this launch follows a soft reset. Also true as soon as the next soft reset has been asked for.
    static bool LastLaunchWasSoftReset();
    static void PerformSoftReset(bool forceDoNoSaveState = false);

    // --- The steps of taking a game down. A frame should pass between them. ---

    // Ends all root objects but those that the system needs, and those that isKept accepts.
    static void EndObjects(const std::function<bool(const SceneObject &root)> &isKept);
    // Ends all services, and the downloaded bundles with all that came out of them.
    static void EndServices(const Action &unloadContent);
    // Resets all other process-wide state of the game.
    static void ResetStatics();

    static void Describe(TypeDescription<SoftReset> type);

protected:
    void OnStart() override { StartRoutine(TearDownAndReload()); }

private:
    Routine TearDownAndReload();
};

}
