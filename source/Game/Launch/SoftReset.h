#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

#include <functional>

namespace Tarrowby::AppUpdate {

// To restart the game, call PerformSoftReset. On phones, this may load the scene "SoftReset", in which this component
// ends the running game and then loads the first scene.
class SoftReset final : public Component {
public:
    // Whether this launch follows a soft reset. Also true as soon as the next soft reset has been asked for.
    static bool LastLaunchWasSoftReset();
    static void PerformSoftReset(bool forceDoNoSaveState = false);

    // --- The steps of taking a game down. A frame should pass between them. ---

    // Ends all root objects but those that the system needs, and those that isKept accepts.
    static void EndObjects(const std::function<bool(const SceneObject &root)> &isKept);
    // Ends all services, and unloads the downloaded bundles with all that came out of them. unloadContent then unloads
    // other content.
    static void EndServices(const Action &unloadContent);
    // Resets the process-wide state that is left once the services have ended.
    static void ResetStatics();

    static void Describe(TypeDescription<SoftReset> type);

protected:
    void OnStart() override { StartRoutine(TearDownAndReload()); }

private:
    Routine TearDownAndReload();
};

}
