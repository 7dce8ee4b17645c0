#pragma once

#include "Game/Debug/DebugCanvasView.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// The strip that opens the developers' tools. It is always on the screen, but its buttons only while the tools are
// enabled. It also creates the tools' menus, which lie over everything and don't scale with the window.
class MainDebugCanvasView final : public DebugCanvasView {
public:
    // It can't be hidden.
    void HideView() override {}

    void OpenMenu();
    void ToggleCanvas();
    void Play();

    static void Describe(TypeDescription<MainDebugCanvasView> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnRootCanvasViewChanged() { Host()->SetActive(true); }

    Ref<SceneObject> menus;
    Ref<Transform> controls;
};

}
