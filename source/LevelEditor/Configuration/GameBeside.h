#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {
class RootProjectContext;
}

namespace LevelEditor {

// The tools' interface to the game that runs beside the workbench. Tools may run long routines on this object, since
// routines on their own objects end when their tab is hidden.
class GameBeside : public Component {
public:
    // Starts the game or restarts it, from this template or the usual one. completeCb is called when the game is ready.
    virtual Routine RestartProjectContext(Action completeCb = {},
                                          Ref<Norvex::RootProjectContext> rpContextTemplate = {}) = 0;
    // Hides the game while it goes on, for tools that don't need to show it. False shows it again.
    virtual void SetGameBehind(bool isBehind) = 0;
    // Lets the game's hook change the template from which the game starts.
    virtual void FixupRootProjectContextTemplate() = 0;

    virtual EventSystem *GameContextEventSystem() const = 0;
    virtual Transform *GenericContextTransform() const = 0;

    // Raised when the game can't start. Unlike the signals of the launch itself, this one keeps its listeners when the
    // game restarts.
    Signal<GameBeside> launchFailed;
    // The camera of the game's view. The hook that prepares the game sets it.
    Ref<Camera> gameContextCamera;

protected:
    void RaiseLaunchFailed() { launchFailed.Raise(); }
};

}
