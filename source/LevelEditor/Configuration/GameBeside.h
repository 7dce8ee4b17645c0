#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {
class RootProjectContext;
}

namespace LevelEditor {

// The game that runs beside the workbench, as all tools know it. What they do for long may run on this object: those
// in a tab behind another one are off, and their routines end.
class GameBeside : public Component {
public:
    // Starts the game, or ends the running one and starts it anew, out of this template or the usual one. The action
    // comes when the game is there and has been prepared.
    virtual Routine RestartProjectContext(Action completeCb = {},
                                          Ref<Norvex::RootProjectContext> rpContextTemplate = {}) = 0;
    // Tools that only need what the game offers leave the room to the project.
    virtual void SetGameBehind(bool isBehind) = 0;
    // The game's own chance to change what it starts from.
    virtual void FixupRootProjectContextTemplate() = 0;

    virtual EventSystem *GameContextEventSystem() const = 0;
    virtual Transform *GenericContextTransform() const = 0;

    // Nobody needs to wait for the game any longer. What the launch itself tells is forgotten with the game before.
    Signal<GameBeside> launchFailed;
    // Of the game's view; the hook that prepares the game sets it.
    Ref<Camera> gameContextCamera;

protected:
    void RaiseLaunchFailed() { launchFailed.Raise(); }
};

}
