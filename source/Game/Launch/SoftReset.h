#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby::AppUpdate {

// Restarts the game without the player closing it. The request goes to the native side; where that answers with a scene
// that has this component, the component takes the running game down, a step in each frame, and loads the first scene.
class SoftReset final : public Component {
public:
    // This launch follows such a restart, or one has been asked for since.
    static bool LastLaunchWasSoftReset();
    static void PerformSoftReset(bool forceDoNoSaveState = false);

    static void Describe(TypeDescription<SoftReset> type);

protected:
    void OnStart() override { StartRoutine(TearDownAndReload()); }

private:
    Routine TearDownAndReload();
    void DestroyOtherRoots() const;
};

}
