/*
 * Registers the workbench's hot keys when the component starts, and passes each action on to the
 * injector above it or to the game's frame.
 */
#include "LevelEditor/Start/WorkbenchKeys.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "LevelEditor/Start/PexlarConfigInjector.h"
#include "LevelEditor/Workbench/GameFrame.h"

namespace LevelEditor {

void WorkbenchKeys::OnStart() {
    PexlarHotKeyManager *const manager = keys->Create(Host());
    // The handler is given by name, so this text must match the method listed in Describe.
    manager->RegisterContextAction(context, {{.funcName = "HandleHotKey"}, this});
    manager->ActivateContext(context);
}

void WorkbenchKeys::HandleHotKey(const std::string &actionData) {
    auto *const workbench = GetComponentInParent<PexlarConfigInjector>();
    if (actionData == "Play")
        workbench->StartGame();
    else if (actionData == "Settings")
        workbench->ShowUserSettings();
    else if (auto *const game = workbench->GetComponentInChildren<GameFrame>(); game && actionData == "Turn")
        game->Rotate();
}

void WorkbenchKeys::Describe(TypeDescription<WorkbenchKeys> type) {
    type.Base<Component>().Fields<&WorkbenchKeys::keys>().Methods<&WorkbenchKeys::HandleHotKey>();
}
DESCRIBED_TYPE(WorkbenchKeys, "LevelEditor.WorkbenchKeys")

}
