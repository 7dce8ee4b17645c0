#pragma once

#include "Foundation/Describe.h"
#include "Hostside/Frames/Routine.h"

namespace LevelEditor {

class PexlarConfigInjector;

// What the game does for the workbench. The main configuration names these functions.
class PexlarProjectHelpers {
public:
    // Where the game restarts: after its objects have ended, before its services do.
    static void ProjectSpecificReset(Ref<PexlarConfigInjector> injector);
    // First thing after each start of the game, and at that of the workbench when the game isn't started.
    static void PreInitializeProject(Ref<PexlarConfigInjector> injector);
    // Once the game is there: takes it past its title, with all pets and without what would only be in a tester's way.
    static Routine InitializeProject(Ref<PexlarConfigInjector> configInjector);
    // "v1.2"
    static std::string GetGameVersion();

    static void Describe(TypeDescription<PexlarProjectHelpers> type);
};

}
